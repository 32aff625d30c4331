#include "app/campaign/Episode.h"
#include "bridge/crew/CharacterClass.h"
#include "framework/GameClock.h"
#include "framework/events/TypedEvents.h"
#include "screens/StationTexts.h"
#include "screens/TopWindow.h"
#include "screens/tactical/TacticalControlWindow.h"
#include "script/PyEmbed.h"
#include "widgets/HXButton.h"
#include "widgets/HXTopLevelMenu.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/sets/SetManager.h"

#include <utility>

// What an episode does on the bridge: goals and tooltips.

// -- Goals ------------------------------------------------------------------------------------------------------------

static HXMenu* FindObjectivesMenu()
{
    const TacticalControlWindow* controls = TacticalControlWindow::GetTacticalControlWindow();
    const HXMenu* commander = controls ? controls->FindMenu(GetStationText("Commander")) : nullptr;
    return commander ? commander->GetSubmenu(GetStationText("Objectives")) : nullptr;
}

void Episode::RegisterGoal(const char* key)
{
    HXMenu* objectives = key && GetDatabase() ? FindObjectivesMenu() : nullptr;
    if (!objectives)
        return;
    const RKString text = GetDatabase()->GetString(key);
    if (objectives->GetButton(text))
        return;
    const RKString line(std::string(key) + "Audio");
    objectives->AddChild(new HXButton(text, NewEvent<RKStringEvent>(ET_REPORT_GOAL_INFO, nullptr, this, line)));
}

void Episode::RemoveGoal(const char* key)
{
    if (HXMenu* objectives = key && GetDatabase() ? FindObjectivesMenu() : nullptr)
        objectives->RemoveItem(GetDatabase()->GetString(key));
}

void Episode::ReportGoalInfoHandler(RKEvent* event)
{
    const auto* request = Cast<RKStringEvent>(event);
    const SetClass* bridge = g_kSetManager.GetSet("bridge");
    if (CharacterClass* officer = request && bridge ? CharacterClass::GetObject(bridge, "XO") : nullptr)
        officer->SpeakLine(GetDatabase(), request->GetValue().GetCString().c_str());
}

// -- Tooltips ---------------------------------------------------------------------------------------------------------

// Of those whose bounds cover the middle of the view, the one whose body is nearest to it. A character's location
// would not do: it lies at the feet, which always favours who stands farther back.
static CharacterClass* PickCharacterInView(SetClass& bridge)
{
    const CameraObjectClass* eye = bridge.GetActiveCamera();
    if (!eye)
        return nullptr;
    CharacterClass* best = nullptr;
    float bestAlignment = -1;
    bridge.StartPick(0.5f, 0.5f, true);
    while (BaseObjectClass* picked = bridge.GetPickedObject()) {
        auto* character = Cast<CharacterClass>(picked);
        if (!character)
            continue;
        const NiPoint3 toBody = (character->GetWorldBound().center - eye->GetWorldLocation()).Unitized();
        if (const float alignment = toBody.Dot(eye->GetWorldForward()); alignment > bestAlignment)
            best = character, bestAlignment = alignment;
    }
    return best;
}

void Episode::UpdateToolTips()
{
    constexpr float period = 0.5f; // seconds
    if (!CharacterClass::AreToolTipsEnabled() || gameClock.gameTime <= lastToolTipCheck + period)
        return;
    lastToolTipCheck = gameClock.gameTime;
    SetClass* bridge = g_kSetManager.GetSet("bridge");
    if (!bridge)
        return;
    // Only once for each gaze: bodies move with every breath, so at the edge of one the pick would change all the time.
    const CameraObjectClass* eye = bridge->GetActiveCamera();
    const NiPoint3 gaze = eye ? eye->GetWorldForward() : NiPoint3::ZERO;
    if (std::exchange(lastGaze, gaze) != gaze ||
        (characterInView && characterInView->IsStateSet(CharacterClass::CS_UI_DISABLED))) // he walks away
        characterInView = PickCharacterInView(*bridge);
    if (const RKPane* box = characterInView ? characterInView->GetStatusBox() : nullptr; !box || !box->IsVisible())
        PyEmbed_CallFunction("BridgeHandlers", "DropCharacterToolTips");
    const TopWindow* top = TopWindow::GetTopWindow();
    if (characterInView && !HXTopLevelMenu::GetOpenMenu() && top && top->IsMouseInputAllowed())
        characterInView->ToolTip();
}
