#pragma once

#include "app/settings/GraphicsModeInfo.h"
#include "engine/objects/LivingAddresses.h"
#include "framework/objects/ObjRef.h"
#include "framework/texts/RKString.h"

class RKLocalizationDatabase;

// What the graphics menu and its scripts keep between the steps of a change of mode. There is one, for the whole run.
struct GraphicsMenuInfo {
    static constexpr ClassRecord ms_RTTI{{"GraphicsMenuInfo", nullptr}};

    static GraphicsMenuInfo& Get();

    bool m_bDataWasChanged = false;
    bool m_bModeWasChanged = false;
    bool m_bWeAreCanceling = false; // the old mode comes back
    bool m_bWeAreUndoing = false;   // the last one that worked does
    bool m_bDetect = true;          // menus show what runs, not what was chosen
    GraphicsModeInfo m_kUndoMode;   // applied last without a fault
    GraphicsModeInfo m_kOldMode;    // before the last change
    ObjRef<RKObject> m_pSizeToggle, m_pColorDepthToggle, m_pApplyButton;
    LivingRef<RKLocalizationDatabase> ms_pDatabase; // while the menu exists
    RKString m_kSavedTitle;
    ObjRef<RKObject> ms_pGraphicsMenu;
};
