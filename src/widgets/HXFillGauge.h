#pragma once

#include "framework/math/RKColorA.h"
#include "framework/texts/OptionalText.h"
#include "script/PyEmbed.h"
#include "ui/RKPane.h"
#include "widgets/WidgetIcons.h"

#include <optional>

// A bar that shows a value as a filled and an empty part. Every frame, while it is visible, it reads the value, its
// maximum and an "alternate colour" test: from three script functions if it has any, else from getters of the object it
// is bound to. The fill is not clamped to the maximum.
class HXFillGauge : public RKPane {
    RK_CLASS(HXFillGauge, RKPane, CT_HX_FILL_GAUGE, Creatable{}, OwnHandlers{})

    // Both vertical ones fill upwards.
    enum Direction : std::int32_t { LEFT_TO_RIGHT, RIGHT_TO_LEFT, BOTTOM_TO_TOP, TOP_TO_BOTTOM };

    // Methods of ShipSubsystem and PowerSubsystem. Saved games store these numbers.
    enum Getter : std::int32_t {
        NO_GETTER,
        CONDITION,
        MAX_CONDITION,
        COMBINED_CONDITION_PERCENTAGE,
        CONDITION_PERCENTAGE,
        IS_DISABLED,
        MAIN_BATTERY_POWER,
        MAIN_BATTERY_LIMIT,
        BACKUP_BATTERY_POWER,
        BACKUP_BATTERY_LIMIT,
        MAIN_CONDUIT_CAPACITY,
        MAX_MAIN_CONDUIT_CAPACITY,
    };

    explicit HXFillGauge(std::int32_t id = 0);
    // Without a group name it uses the widgets' icons. A tiled gauge repeats the icon's texture instead of stretching
    // it.
    HXFillGauge(std::int32_t iconNumber, const char* groupName, bool isTiled = false);
    ~HXFillGauge() override;

    RKObject* GetObject() const { return object; }
    void SetObject(RKObject* newObject) { object = newObject; }
    void SetGetters(Getter current, Getter maximum = NO_GETTER, Getter alternate = NO_GETTER)
    {
        getters = {current, maximum, alternate};
    }
    // Each function receives the bound object, or None.
    void SetPythonMethods(const char* module, const char* current, const char* maximum,
                          const char* alternate = nullptr);

    void SetFillColor(const NiColorA& color);
    void SetEmptyColor(const NiColorA& color);
    void SetAlternateColor(const NiColorA& color); // shows at the next update, as does the direction
    void SetFillDirection(std::int32_t newDirection) { direction = newDirection; }

    void UpdateGauge();
    static void UpdateAll(); // once per frame

    void Layout() override;
    void Fields(Record& record) override;

private:
    enum Child { FILL, EMPTY };

    // One source for each of the three things that a gauge reads.
    template <class T> struct Sources {
        T current{}, maximum{}, alternate{};
    };
    // A name for saved games, and ready for a call in every frame.
    struct CachedName {
        OptionalText text;
        std::optional<ScriptName> name;

        void Set(OptionalText newText);
    };
    struct Reading {
        float value = 0, maximum = 1;
        bool isAlternate = false;
    };
    // All that the icons depend on. While it stays the same, an update does nothing more.
    struct Appearance {
        float ratio, width, height;
        std::int32_t direction;
        bool isAlternate;

        bool operator==(const Appearance&) const = default;
    };

    Reading ReadScripts();
    Reading ReadGetters() const;
    void Show(const Appearance& appearance);
    void LayoutIcons();
    void TileTextures();

    ObjRef<RKObject> object;
    Sources<Getter> getters;
    CachedName scriptModule;
    Sources<CachedName> functions;
    RKColorA fillColor{1, 1, 1, 1}, emptyColor{0, 0, 0, 1}, alternateColor;
    std::int32_t direction = LEFT_TO_RIGHT;
    bool tileTexture = false;
    std::optional<Appearance> shown;
};
