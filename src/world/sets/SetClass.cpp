#include "world/sets/SetClass.h"

#include "effects/passes/GlowAccumulator.h"
#include "engine/scene/NiProperty.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "platform/Random.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/collision/ProximityManager.h"
#include "world/objects/LightObjectClass.h"
#include "world/placements/PlacementRegistry.h"
#include "world/scenery/Backdrop.h"
#include "world/sets/CurrentGame.h"
#include "world/sets/SetManager.h"
#include "world/sets/SetSounds.h"

#include <cstring>

NiPointer<GlowAccumulator> SetClass::glowImage;

SetClass::SetClass(std::int32_t id)
    : RKEventHandlerObject(id), topRoot(new NiNode), wireframe(new NiWireframeProperty), fog(new NiFogProperty),
      lastUpdateTime(static_cast<float>(Random::Below(100)) * 0.01f) // so that not all sets fall due in one frame
{
    // In the order in which they are drawn.
    struct RootKind {
        bool depthTest, depthWrite, hidden;
    };
    constexpr RootKind kinds[ROOTS] = {
        {false, false, true},  // backdrops; hidden while there is none
        {true, true, false},   // scene
        {true, false, false},  // effects
        {false, false, false}, // foreground
    };
    for (int i = 0; i < ROOTS; ++i) {
        roots[i] = new NiNode;
        roots[i]->AttachProperty(new NiZBufferProperty(kinds[i].depthTest, kinds[i].depthWrite));
        roots[i]->SetHidden(kinds[i].hidden);
        topRoot->AttachChild(roots[i]);
    }
    const NiPointer<NiAlphaProperty> inOrder = new NiAlphaProperty;
    inOrder->SetNoSorting(true);
    roots[BACKDROP]->AttachProperty(inOrder);
    roots[SCENE]->AttachProperty(fog);
    topRoot->AttachProperty(new NiDitherProperty);
    topRoot->AttachProperty(wireframe);
    topRoot->UpdateProperties();

    pick.pickType = NiPick::PICK_FIRST;
    pick.sortType = NiPick::NO_SORT;
}

SetClass::~SetClass()
{
    if (ownName && !g_kSetManager.GetSet(*ownName)) // or the placements are those of the set that replaced this one
        g_kPlacementRegistry.DeleteSetPlacements(*this);
    RemoveBackgroundModel();
    if (ownName && !g_kSetManager.GetSet(*ownName)) // else the region belongs to the set that has taken over the name
        SetSounds::CloseRegion(GetName());
    // Objects and cameras get their exit event and die a little later; lights are deleted at once.
    while (const BaseObjectClass* object = lists[OBJECT].Last())
        DeleteObjectByID(object->GetObjID());
    while (const BaseObjectClass* object = lists[PENDING].Last())
        DeleteObjectByID(object->GetObjID());
    while (CameraObjectClass* camera = GetCameras().First()) {
        TakeOut(camera);
        if (camera != CurrentGame::Get().GetPlayerCamera()) // that one waits for the player's next set
            g_kEventManager.AddEvent(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, camera));
    }
    Backdrop::RemoveAllFromSets(this); // those that a script has put into the scene without making them members
    while (LightObjectClass* light = GetLights().First())
        delete light;
    StopEngineSounds();
}

// -- Names ------------------------------------------------------------------------------------------------------------

void SetClass::SetName(const char* newName)
{
    if (newName == GetName())
        return;
    ownName = newName;
    displayName = ownName ? MakeDisplayName(GetName()) : RKString();
}

RKString SetClass::MakeDisplayName(const char* setName)
{
    const std::string_view whole = setName ? setName : "";
    const RKLocalizationDatabase* texts = g_kLocalizationManager.Load("data/RKL/Systems.RKL");
    if (!texts)
        return whole;
    RKString shown = whole;
    const std::string_view cut = whole.substr(0, whole.find_last_not_of("0123456789 ") + 1);
    if (texts->HasString(whole))
        shown = texts->GetString(whole);
    else if (texts->HasString(cut))
        shown = texts->GetString(cut) + RKString(" ") + RKString(whole.substr(cut.size()));
    g_kLocalizationManager.Unload(texts);
    return shown;
}

int SetClass::CompareName(const char* other) const
{
    const int order = std::strcmp(other ? other : "", ownName ? GetName() : "");
    return order < 0 ? -1 : order > 0;
}
