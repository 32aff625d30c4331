#pragma once

#include "framework/RKModule.h"
#include "framework/objects/ClassTable.h"
#include "widgets/FocusNavigation.h"
#include "widgets/InterfaceSounds.h"

#include <cstdint>

class Record;
class RKFontGroup;

// The module of the game's interface: cursor visibility, button clicks, keyboard navigation between widgets, and
// re-layout after a change of resolution. Scripts know it as g_kInterfaceModule.
class InterfaceModule : public RKModule, public FocusNavigation {
public:
    static constexpr ClassRecord ms_RTTI{{"InterfaceModule", nullptr}};

    const char* GetName() const override { return "game interface"; }
    void Initialize() override;
    void PostInitialize() override;
    void Update() override;
    void Purge() override;
    void Terminate() override {}

    // Shows or hides the cursor according to what is on the screen. Call it after every change of that.
    static void DoTheRightThing();
    // Dispatches the three events after which the interface has the icons, sizes and positions of the current display
    // mode.
    static void AnnounceNewScreen(std::int32_t oldResolutionIndex);

    void PlayClickSound() { InterfaceSounds::RequestBeep(); } // once in this frame
    void Mute() { InterfaceSounds::SetMuted(true); }
    void UnMute() { InterfaceSounds::SetMuted(false); }

    // What the interface keeps outside its objects, for saved games.
    static void StaticFields(Record& record);
    static bool FixupStatics();

    static void SwitchFonts(const RKFontGroup* from, RKFontGroup* to); // of all texts
};

extern InterfaceModule g_kInterfaceModule;
