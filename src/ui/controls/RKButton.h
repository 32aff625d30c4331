#pragma once

#include "framework/texts/OptionalText.h"
#include "ui/controls/RKButtonBase.h"

#include <optional>

// A button that shows one icon, and is as large as that. Of three that follow each other in their group the first is
// for the pressed (selected) button, the second for the enabled, the third for the disabled one.
class RKButton : public RKButtonBase {
    RK_CLASS(RKButton, RKButtonBase, 519, Creatable{}, OwnHandlers{})

    explicit RKButton(std::int32_t id = 0) : RKButtonBase(id) {}
    // Without a colour the icons keep their own.
    RKButton(const char* iconGroup, std::int32_t firstIcon, const NiColorA* color = nullptr);

    virtual void SetIcons(const char* iconGroup, std::int32_t firstIcon); // null: no icon
    virtual void SetIconColor(const NiColorA* newColor);
    virtual void UpdateIcon(bool update = true); // after a change of state
    std::int32_t GetFirstIconNum() const { return firstIconNum; }

    void ScreenResized() override;
    void Fields(Record& record) override;

protected:
    void StateSet(std::uint32_t flag, bool update) override;

private:
    OptionalText groupName;
    std::int32_t firstIconNum = 0;
    std::optional<NiColorA> color;
};
