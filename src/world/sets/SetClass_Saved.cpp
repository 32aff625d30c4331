/*
 * Writes a set to a saved game and rebuilds it from there. Fields runs the same sequence in both
 * directions, so its order is the layout of the record: name, background model, members, then
 * values that need the members in place, such as the active camera's name. Loaded members are
 * taken in by Adopt, without events. PostLoad must follow the fix-up, because it updates the scene
 * graph and ties objects, cameras and lights to it. DeleteMembersAtOnce empties the set without
 * events.
 */
#include "world/sets/SetClass.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiProperty.h"
#include "framework/objects/LoadPointerMap.h"
#include "framework/objects/Record.h"
#include "models/RKModelManager.h"
#include "movies/LongTask.h"
#include "platform/Format.h"
#include "sound/RKSoundManager.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/collision/ProximityManager.h"
#include "world/objects/LightObjectClass.h"
#include "world/scenery/StarSphere.h"

#include <ranges>

// A set in a saved game. Its record contains those of its members. They belong to the set as soon as they are read,
// hang themselves under their old parent nodes in the fix-up, and enter the scene in `PostLoad`.

void SetClass::Fields(Record& record)
{
    RKEventHandlerObject::Fields(record);
    if (!record.IsSaving() && !record.IsLoading())
        return record.NeededRef(starSphere);

    record.TextOrNull(ownName);
    DebugLog(Format("%s set %s\n", record.IsSaving() ? "Saving" : "Loading", ownName.value_or("").c_str()));
    record.Values(defersAdds);
    record.WideText(displayName);
    BackgroundModelFields(record);
    if (record.IsSaving() ? !SaveMembers(record.GetStream()) : !LoadMembers(record.GetStream()))
        return record.Fail();

    record.TextOrNull(regionModule);
    record.Values(updateInterval, lastUpdateTime);
    for (NiNode* root : {topRoot, roots[SCENE], roots[EFFECT], roots[BACKDROP], roots[FOREGROUND]})
        record.Identifies(root);
    // The state lives in the wireframe property, so it passes through a local; on saving, the same
    // value is simply set again.
    bool isWireframe = IsWireframe();
    record.Values(isWireframe, glowIntensity, backgroundColor);
    SetWireframe(isWireframe);
    record.NeededRef(starSphere);
    record.Values(propertiesDirty, updateEnabled);
    ProximityManagerFields(record);
    ActiveCameraFields(record);
    record.List(engineSounds, [&record](EngineSound& sound) { record.Values(sound.shipID, sound.handle); }, 8);
    // The interval test is written as a negation so that NaN fails as well as 0 or a negative
    // value.
    if (engineSounds.size() > MOST_ENGINE_SOUNDS || !(updateInterval > 0))
        record.Fail();
    BackgroundTransformFields(record);
}

void SetClass::ProximityManagerFields(Record& record)
{
    if (!record.Flag(proximityManager != nullptr))
        return;
    if (record.IsLoading())
        proximityManager = std::make_unique<ProximityManager>(this);
    RKFileStream& stream = record.GetStream();
    if (record.IsSaving() ? !proximityManager->SaveProximityChecks(stream)
                          : !proximityManager->LoadProximityChecks(stream))
        record.Fail();
}

void SetClass::ActiveCameraFields(Record& record)
{
    OptionalText cameraName = GetActiveCamera() ? GetActiveCamera()->GetName() : nullptr;
    record.TextOrNull(cameraName);
    if (record.IsLoading())
        SetActiveCamera(cameraName.Get());
}

// -- The background model, which has no record and is recreated from its file -----------------------------------------

void SetClass::BackgroundModelFields(Record& record)
{
    record.TextOrNull(backgroundModel);
    if (!backgroundModel)
        return;
    if (record.IsLoading()) {
        g_kModelManager.LoadModel(backgroundModel.Get());
        BaseObjectClass* const rebuilt = BuildBackgroundModel(backgroundModel.Get());
        // Adopt files the model under its ownName, so the name must be set before.
        rebuilt->SetName(BACKGROUND_MODEL);
        Adopt(*rebuilt, OBJECT);
        splitEnabled = false;
    }
    if (auto* model = Cast<ObjectClass>(GetObject(BACKGROUND_MODEL))) {
        model->ReplacedTextureFields(record);
        if (record.IsLoading())
            model->RefreshReplacedTextures();
    } else {
        // Reached only when saving, since loading has just rebuilt the model. The 0 takes the
        // place of the texture fields, which ReplacedTextureFields reads on loading.
        record.GetStream().WriteInt(0); // a script has deleted it
    }
}

void SetClass::BackgroundTransformFields(Record& record)
{
    if (!backgroundModel)
        return;
    const BaseObjectClass* model = GetObject(BACKGROUND_MODEL);
    // Without a model a default transform is written, so that the record keeps its layout. On
    // loading, the values read replace it before the node gets them.
    NiTransform local = model ? model->GetNode()->GetLocal() : NiTransform();
    record.Values(local.rotation, local.translation, local.scale);
    if (model && record.IsLoading())
        model->GetNode()->SetLocal(local);
}

// -- Members ----------------------------------------------------------------------------------------------------------

// For the debug log, by `Membership`.
constexpr const char* MEMBER_KINDS[] = {"", "Objects", "New Objects", "Cameras", "Lights"};

std::vector<BaseObjectClass*> SetClass::GetSavedMembers(Membership kind) const
{
    // Backdrops are set aside and put at the end in reverse: children A, B, C are saved as C, B,
    // A. The fix-up starts from the newest, A, so the nodes are appended as A, B, C again.
    std::vector<BaseObjectClass*> saved, backdrops;
    for (BaseObjectClass* member : lists[kind])
        if (IsSavedWithSet(*member))
            (kind == OBJECT && member->IsTypeOf(CT_BACKDROP) ? backdrops : saved).push_back(member);
    // Against the drawing order: the fix-up runs from the newest object to the oldest, and each appends its node.
    for (const NiAVObject* node : roots[BACKDROP]->GetChildren() | std::views::reverse)
        for (BaseObjectClass* backdrop : backdrops)
            if (backdrop->GetNode() == node)
                saved.push_back(backdrop);
    return saved;
}

// Objects follow a true each and end with a false. The other kinds are counted.
bool SetClass::SaveMembers(RKFileStream& stream) const
{
    // LoadMembers reads the kinds in this same order. Two objects give true, object, true, object,
    // false; two cameras give the count 2 and then the cameras.
    for (const Membership kind : {OBJECT, PENDING, CAMERA, LIGHT}) {
        const std::vector<BaseObjectClass*> members = GetSavedMembers(kind);
        DebugLog(Format("Saving %zu %s\n", members.size(), MEMBER_KINDS[kind]));
        if (kind != OBJECT)
            stream.WriteInt(static_cast<std::int32_t>(members.size()));
        for (BaseObjectClass* member : members) {
            if (kind == OBJECT)
                stream.WriteBool(true);
            if (!member->Serialize(stream))
                return false;
        }
        if (kind == OBJECT)
            stream.WriteBool(false);
    }
    return true;
}

template <class T> bool SetClass::LoadMember(RKFileStream& stream, Membership kind)
{
    T* const member = LoadObject<T>(stream);
    // An object that already is a member fails the load, as adopting it again would enter it in
    // the lists twice.
    if (!member || member->membership != Membership::NO_MEMBER)
        return false;
    Adopt(*member, kind);
    LongTask::Service(); // it may have read a model
    return true;
}

template <class T> bool SetClass::LoadCountedMembers(RKFileStream& stream, Membership kind)
{
    const std::int32_t count = stream.ReadCount(8);
    DebugLog(Format("Loading %d %s\n", count, MEMBER_KINDS[kind]));
    for (std::int32_t i = 0; i < count; ++i)
        if (!LoadMember<T>(stream, kind))
            return false;
    return true;
}

bool SetClass::LoadMembers(RKFileStream& stream)
{
    DebugLog("Loading Objects\n");
    while (stream.ReadBool())
        if (!LoadMember<BaseObjectClass>(stream, OBJECT))
            return false;
    return LoadCountedMembers<BaseObjectClass>(stream, PENDING) &&
           LoadCountedMembers<CameraObjectClass>(stream, CAMERA) && LoadCountedMembers<LightObjectClass>(stream, LIGHT);
}

// Takes a loaded member in without an event: it has never left.
void SetClass::Adopt(BaseObjectClass& member, Membership kind)
{
    // If two loaded members share a name, the later one gets the entry; ForgetName spares it when
    // the earlier one goes.
    if (member.ownName)
        names.insert_or_assign(*member.ownName, &member);
    // Set directly, not through SetContainingSet, which PostLoad calls once the nodes hang in
    // place.
    member.memberOf = member.containingSet = this;
    member.membership = kind;
    lists[kind].Add(member);
    if (kind != PENDING)
        classObjects.Add(member);
}

// -- After the fix-up -------------------------------------------------------------------------------------------------

void SetClass::PostLoad()
{
    // The whole tree is brought up to date first, before RestoreObject hands its objects to the
    // proximity manager.
    topRoot->UpdateEffects();
    topRoot->UpdateProperties();
    topRoot->Update(0);
    for (const Membership kind : {OBJECT, PENDING})
        for (MemberList::Walk walk(lists[kind]); BaseObjectClass* object = walk.Next();)
            RestoreObject(*object);
    for (CameraObjectClass* camera : GetCameras()) {
        camera->SetContainingSet(this);
        if (NiCamera* niCamera = camera->GetNiCamera())
            niCamera->SetScene(topRoot);
    }
    for (LightObjectClass* light : GetLights()) {
        light->SetContainingSet(this);
        light->RestoreIlluminatedObjects();
    }

    // A slot whose sound has not come back would keep its ship silent.
    std::erase_if(engineSounds,
                  [](const EngineSound& sound) { return !g_kSoundManager.GetPlayingSound(sound.handle); });
    CalcIsRendered();
    propertiesDirty = true;
}

// The proximity manager gets the object only here, when its bounds are right again.
void SetClass::RestoreObject(BaseObjectClass& object)
{
    object.SetContainingSet(this);
    auto* const visible = Cast<ObjectClass>(&object);
    if (!visible)
        return;
    visible->RefreshNode();
    // The nebula is not among the fields saved above, so it is found again by its fog, as in
    // AddObjectToSet; with several, the last one counts.
    if (visible->GetSceneFog())
        nebula = visible;
    if (proximityManager)
        proximityManager->AddObject(*visible);
}

void SetClass::DeleteMembersAtOnce()
{
    // Goes first, so that it holds no pointers to the objects deleted next.
    proximityManager = nullptr;
    // Each deletion has to take the member out of its list, as Strike does, or Last() would return
    // the dead one again.
    for (const MemberList& list : lists)
        while (const BaseObjectClass* member = list.Last())
            delete member;
}
