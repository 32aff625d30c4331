#pragma once

#include "ships/subsystems/RepairView.h"
#include "ui/RKPane.h"

#include <span>
#include <vector>

class HXButton;
class HXSubPane;
class ShipSubsystem;

// The player's repair work in three sections: the subsystems that the teams are working on, those that wait, and those
// that are destroyed. A click on a waiting subsystem sends a team there; a click on one under repair takes its team
// away. The ship's repair subsystem drives the pane through the RepairView interface. There is one at a time.
class EngRepairPane : public RKPane, public RepairView {
    RK_CLASS(EngRepairPane, RKPane, CT_ENG_REPAIR_PANE, Creatable{}, OwnHandlers{})

    enum Child : std::int32_t {
        REPAIR_AREA_LABEL,
        REPAIR_AREA,
        WAITING_AREA_LABEL,
        WAITING_AREA,
        DESTROYED_AREA_LABEL,
        DESTROYED_AREA,
        DIVIDER,
        DIVIDER_2
    };

    explicit EngRepairPane(std::int32_t id) : RKPane(id) {} // for loads
    EngRepairPane(float width, float height, std::int32_t teams);
    ~EngRepairPane() override;

    static EngRepairPane* GetRepairPane() { return dynamic_cast<EngRepairPane*>(RepairView::Get()); }

    HXButton* GetSubsystemButton(const ShipSubsystem* subsystem) const; // in any section
    void ResizeToContents(); // stacks the sections; the menus and the window around the pane follow

    void Clear() override;
    void Show(RepairSubsystem& system) override;
    void Refresh() override;

    void Resize(float width, float height, bool update = true) override;
    void UpdateCompletelyVisible() override;
    void LayoutChanged() override { ResizeToContents(); }
    void Layout() override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    struct Entry {
        ObjRef<ShipSubsystem> subsystem;
        ObjRef<HXButton> button;
    };

    HXSubPane* GetSection(Child section) const;
    void AddEntry(ShipSubsystem& subsystem, HXButton* button);
    bool FillSection(Child section, std::span<const ObjRef<ShipSubsystem>> subsystems);
    bool TrimSection(Child section, std::size_t count);
    bool UpdateDestroyed();
    void MoveFocusBy(std::int32_t step);

    void HandleSetPlayer(RKEvent* event);
    void HandleKeyboard(RKEvent* event);
    void HandleSelectOption(RKEvent* event);

    std::int32_t numRepairTeams = 0;
    ObjRef<RepairSubsystem> repairSubsystem;
    std::vector<Entry> entries;
};
