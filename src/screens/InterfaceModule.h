#pragma once

#include "framework/RKModule.h"
#include "framework/objects/ClassTable.h"

#include <cstdint>

class RKEvent;
class RKFontGroup;
class RKPane;
class RKUIObject;

// The game's interface as a whole: the pointer, the click of buttons, keys that walk over widgets, and the new layout
// after a change of resolution. Scripts know it as g_kInterfaceModule.
class InterfaceModule : public RKModule {
public:
    static constexpr ClassRecord ms_RTTI{{"InterfaceModule", nullptr}};

    const char* GetName() const override { return "game interface"; }
    void Initialize() override;
    void PostInitialize() override;
    void Update() override;
    void Purge() override;
    void Terminate() override {}

    // Shows the pointer or hides it, whatever is on the screen. Everybody who changes that calls it.
    static void DoTheRightThing();

    void PlayClickSound() { isClickPending = true; } // once in this frame
    void Mute() { isMuted = true; }
    void UnMute() { isMuted = false; }

    // -- Widgets that the keyboard can reach; `mask` are states (RKUIO_*) that they must have -------------------------
    static bool IsUIElement(const RKUIObject* object, std::int32_t mask);
    static bool HasUIElement(const RKUIObject* object, std::int32_t mask); // it is one, or has one in it
    static RKUIObject* GetFirstUIElement(const RKPane* pane, std::int32_t mask);
    static RKUIObject* GetLastUIElement(const RKPane* pane, std::int32_t mask);
    static RKUIObject* GetNextUIElement(const RKPane* pane, std::int32_t mask); // from the focus on
    static RKUIObject* GetPrevUIElement(const RKPane* pane, std::int32_t mask);
    static void ForceFocusOnObject(RKUIObject* object); // all the way down from the top

    static void SwitchFonts(const RKFontGroup* from, RKFontGroup* to); // of all texts

private:
    bool isMuted = false;
    bool isClickPending = false;
};

extern InterfaceModule g_kInterfaceModule;
