/*
 * Opens and closes a crew member's menu and moves the bridge camera along with it. MenuUp and
 * MenuDown do no work themselves: they send an ET_CHARACTER_MENU event to the character, and
 * MenuEventHandler opens or closes the menu before passing the event on. Opening also turns the
 * character to the captain and, while the bridge is on screen, aims and zooms the camera by the
 * entry of positionZooms that matches the character's location. A separate watch keeps turning the
 * active camera towards the character's head on each update.
 */
#include "bridge/crew/CharacterClass.h"

#include "bridge/BridgeSet.h"
#include "bridge/ZoomCameraObjectClass.h"
#include "bridge/crew/CharacterAction.h"
#include "framework/EventTypes.h"
#include "framework/actions/RKSequence.h"
#include "framework/events/TypedEvents.h"
#include "screens/TopWindow.h"
#include "script/PyEmbed.h"
#include "widgets/HXTopLevelMenu.h"

#include <algorithm>

static bool IsBridgeShown()
{
    const TopWindow* top = TopWindow::GetTopWindow();
    return top && top->IsBridgeVisible();
}

// -- The menu ---------------------------------------------------------------------------------------------------------

HXTopLevelMenu* CharacterClass::GetMenu() const { return menu; }
void CharacterClass::SetMenu(HXTopLevelMenu* newMenu) { menu = newMenu; }
bool CharacterClass::IsMenuUp() const { return menu && menu == HXTopLevelMenu::GetOpenMenu(); }

// A null menu must be turned away first, since it would match the first character that has no
// menu. Characters outside the bridge set are not searched.
CharacterClass* CharacterClass::GetCharacterFromMenu(const RKObject* menu)
{
    if (const SetClass* bridge = BridgeSet::FindBridge(); bridge && menu)
        for (CharacterClass* character : bridge->GetClassObjects<CharacterClass>())
            if (character->GetMenu() == menu)
                return character;
    return nullptr;
}

void CharacterClass::SetMenuEnabled(bool on)
{
    // The menu has to go down before the flag changes, because MenuEventHandler ignores closing
    // requests too once menuEnabled is false.
    if (!on)
        MenuDown();
    menuEnabled = on;
}

bool CharacterClass::CanOpenMenu() const
{
    return menu && menu->IsEnabled() && menuEnabled && !IsHidden() && !IsStateSet(CS_UI_DISABLED);
}

bool CharacterClass::MenuUp()
{
    if (!CanOpenMenu())
        return false;
    // IsMenuUp reads this object after the handlers have run, so it must outlast the event.
    const ObjectInUse inUse(this);
    SendMenuEvent(true);
    // The result tells whether the menu is really open, so a handler that refuses the event makes
    // it false.
    return IsMenuUp();
}

bool CharacterClass::MenuDown()
{
    if (!menu)
        return false;
    const ObjectInUse inUse(this);
    SendMenuEvent(false);
    return !IsMenuUp();
}

// It goes through an event so that scripts can add handlers of their own, or refuse.
void CharacterClass::SendMenuEvent(bool up)
{
    const EventRef event = NewEvent<RKBoolEvent>(ET_CHARACTER_MENU, nullptr, this, up);
    ProcessEvent(event);
}

void CharacterClass::MenuEventHandler(RKEvent* event)
{
    const auto* request = Cast<RKBoolEvent>(event);
    // A closing request skips CanOpenMenu, so a menu can still be closed while its widget is
    // disabled or CS_UI_DISABLED is set. Those states only block opening.
    if (!request || !menu || !menuEnabled || IsHidden() || (request->GetValue() && !CanOpenMenu()))
        return;
    menu->SetOwner(this);
    EndMenuTurn();
    request->GetValue() ? OpenMenu() : CloseMenu();
    CallNextHandler(event);
}

// The turn back that an earlier opening left waiting would turn the character away too soon.
void CharacterClass::EndMenuTurn()
{
    if (menuTurn)
        menuTurn->Skip();
}

void CharacterClass::OpenMenu()
{
    constexpr float attentionSpan = 5; // seconds
    menuTurn = new RKSequence;
    menuTurn->AppendAction(new CharacterAction(this, AT_TURN, CAPTAIN));
    // The turn back comes 5 seconds after the turn, even if the menu is still open, unless
    // EndMenuTurn skips the sequence first.
    menuTurn->AppendAction(new CharacterAction(this, AT_TURN_BACK), attentionSpan);
    menuTurn->Play();
    if (menu)
        menu->SetVisible();
    // The turn and the menu do not depend on the bridge being visible. Only the camera is left
    // alone.
    if (!IsBridgeShown())
        return;

    AimCameraForMenu();
    constexpr float defaultZoom = 0.7f;
    const PositionZoom* entry = FindPositionZoom(location.Get());
    if (ZoomCameraObjectClass* camera = ZoomCameraObjectClass::FindMainCamera())
        camera->ZoomIn(entry ? entry->zoom : defaultZoom);
}

void CharacterClass::CloseMenu()
{
    PyEmbed_CallFunction("BridgeHandlers", "DropOutOfManualFireMode");
    TurnBack();
    if (menu)
        menu->SetNotVisible();
    if (ZoomCameraObjectClass* camera = ZoomCameraObjectClass::FindMainCamera(); camera && IsBridgeShown())
        camera->ZoomOut();
}

// -- The camera -------------------------------------------------------------------------------------------------------

void CharacterClass::AddPositionZoom(const char* where, float zoom, const char* lookAtName)
{
    // The first entry for a place wins; adding the same place again changes nothing.
    if (where && !FindPositionZoom(where))
        positionZooms.push_back({where, zoom, lookAtName});
}

// The result points into positionZooms, so it must not be kept across AddPositionZoom, which may
// move the entries.
const CharacterClass::PositionZoom* CharacterClass::FindPositionZoom(const char* where) const
{
    const auto isThere = [where](const PositionZoom& entry) { return entry.location && *entry.location == where; };
    const auto found = where ? std::ranges::find_if(positionZooms, isThere) : positionZooms.end();
    return found != positionZooms.end() ? &*found : nullptr;
}

float CharacterClass::GetPositionZoom(const char* where) const
{
    const PositionZoom* entry = FindPositionZoom(where);
    // A place without an entry gives -1. OpenMenu needs a default of its own there and so asks
    // FindPositionZoom directly.
    return entry ? entry->zoom : -1;
}

const char* CharacterClass::GetPositionLookAtName(const char* where) const
{
    const PositionZoom* entry = FindPositionZoom(where);
    return entry ? entry->lookAtName.Get() : nullptr;
}

void CharacterClass::AimCameraForMenu()
{
    const char* lookAtName = GetPositionLookAtName(location.Get());
    if (!lookAtName)
        return LookAtMe();
    SetClass* const bridge = BridgeSet::FindBridge();
    const BaseObjectClass* object = bridge ? bridge->GetObject(lookAtName) : nullptr;
    // A character that names itself can be viewed at lookAtPoint instead of at the object, and a
    // point of all zeros counts as not set. If the named object is not found, the camera stays as
    // it is.
    if (object == this && lookAtPoint != NiPoint3() && bridge->GetActiveCamera())
        bridge->GetActiveCamera()->TurnToPoint(lookAtPoint);
    else if (object)
        bridge->LookAtObject(object);
}

void CharacterClass::LookAtMe()
{
    const ObjectInUse inUse(this);
    // Other menus are dropped, but the character's own stays: AimCameraForMenu comes here just
    // after OpenMenu has shown it.
    if (!IsMenuUp())
        PyEmbed_CallFunction("BridgeHandlers", "DropMenusTurnBack");
    if (const SetClass* set = GetContainingSet(); head && set && set->GetActiveCamera())
        set->GetActiveCamera()->TurnToPoint(head->GetWorld().translation);
}

void CharacterClass::StartCameraWatch()
{
    isWatched = true;
    watchTurnTime = 0.5f;
    PyEmbed_CallFunction("BridgeHandlers", "DropMenusTurnBack");
}

// The camera follows ever more closely.
void CharacterClass::UpdateCameraWatch(float dt)
{
    constexpr float shortestTurn = 0.15f; // seconds
    CameraObjectClass* const camera = GetContainingSet() ? GetContainingSet()->GetActiveCamera() : nullptr;
    if (!camera || !head)
        return;
    // Half of each time step is taken off, so the turn time falls from 0.5 to 0.15 after 0.7
    // seconds of updates and then stays there.
    watchTurnTime = std::max(watchTurnTime - dt / 2, shortestTurn);
    camera->LookAlong(head->GetWorld().translation - camera->GetWorldLocation(), watchTurnTime);
}
