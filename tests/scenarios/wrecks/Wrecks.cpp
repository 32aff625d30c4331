// What scripts cannot see of damageable objects: triangles drawn, splash damage, wrecks, clones and damage volumes.

#include "app/VeldanApp.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiBillboardNode.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "geometry/OBBModel.h"
#include "models/ImageManagerClass.h"
#include "models/RKModelManager.h"
#include "platform/Format.h"
#include "script/PyEmbed.h"
#include "tests/stage/GameProgram.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/lod/LODModelManager.h"
#include "world/lod/ModelInstance.h"
#include "world/objects/DamageableObject.h"
#include "world/sets/CurrentGame.h"
#include "world/sets/SetManager.h"

namespace wrecks {

// Sees everything, and notes the splash damage that it takes.
class TestShip : public DamageableObject {
    RK_CLASS(TestShip, DamageableObject, CT_SHIP)
    TestShip() : DamageableObject("Lampwright") {}

    bool CanSee(const ObjectClass& other) const override { return &other != this; }
    // Replaces the base's handling, so a victim notes the splash but is not harmed by it.
    void TakeSplash(const NiPoint3& center, float damage, float, DamageableObject*) override
    {
        // Adding 0.0f turns minus zero into zero, which keeps "-0.0" out of the log.
        splash = Format("%.1f from (%.1f, %.1f, %.1f)", damage, center.x + 0.0f, center.y + 0.0f, center.z + 0.0f);
    }
    std::string splash = "nothing";
};

// Is the current game for as long as it lives. Both constructor and destructor write the same
// setting, so two of them must not overlap.
struct TestGame : CurrentGame {
    TestGame() { Set(this); }
    ~TestGame() override { Set(nullptr); }
    ObjectClass* GetPlayer() const override { return player; }
    // Becomes null when the player is deleted, so GetPlayer does not hand out a dangling pointer.
    ObjRef<ObjectClass> player;
};

// An empty set, seen from the origin along +x.
static SetClass& ShowEmptySet()
{
    auto* const set = new SetClass;
    g_kSetManager.AddSet(set, "Range");
    set->SetProximityManagerActive(true);
    set->CreateCamera(0, 0, 0, 0, 0, 0, 1, "Camera");
    g_kSetManager.MakeRenderedSet("Range");
    // Loads the model that PlaceLampwright's ships use, so it has to come before the first of
    // them.
    PyEmbed_CallFunction("ships.Lampwright", "LoadModel");
    return *set;
}

// Moves the object first and adds it afterwards, so the set never has it at the origin. Returns
// the type it was given, which lets callers go on with TestShip's own members.
template <class T> static T* Place(SetClass& set, T* object, const char* name, const NiPoint3& position)
{
    object->SetTranslate(position);
    set.AddObjectToSet(object, name);
    return object;
}

static DamageableObject* PlaceLampwright(SetClass& set, const char* name, const NiPoint3& position)
{
    return Place(set, new DamageableObject("Lampwright"), name, position);
}

// A wreck is known by its missing name. Objects that are placed here must therefore have names, or
// they would be taken for one. Null if there is no wreck yet.
static DamageableObject* FindWreck(const SetClass& set)
{
    for (DamageableObject* object : set.GetClassObjects<DamageableObject>())
        if (!object->GetName())
            return object;
    return nullptr;
}

// Names the texture on the level's first shape. An image without pixels is one whose file was not
// found, and is marked so.
static std::string TextureOf(const ModelInstance::Level& level)
{
    const NiImage& image = *level.obbModel->GetShapes().front()->GetProperty<NiTextureProperty>()->GetImage();
    return image.GetFileName() + (image.GetPixels().empty() ? " (not found)" : "");
}

// -- Levels of detail -------------------------------------------------------------------------------------------------

static Play ShowLevels(Stage& stage)
{
    const GameProgram program(stage);
    NiRenderer::Statistics& statistics = VeldanApp::GetApp()->GetRenderer()->statistics;
    // Goes from the models with levels to the plain models and then to the images, so that each
    // kind is let go before what it is built on.
    const auto freeAll = [] {
        g_kLODModelManager.ForgetAll();
        g_kModelManager.FreeAllModels();
        g_kImageManager.FreeAll();
    };
    g_kSetManager.DeleteSet("Menu");
    SetClass& set = ShowEmptySet();
    co_yield 1.0; // a new set has its first update within a second
    statistics = {};
    co_yield 1;
    // With the set still empty, one update draws nothing but the interface. These triangles are
    // taken off each later count.
    const int interfaceTriangles = statistics.triangles;
    freeAll();
    // Counted with the caches just emptied, and again in the same state at the end, so that the
    // difference is what was left behind.
    const int engineObjects = Stage::CountEngineObjects();

    // The model is loaded while two levels are dropped, so each instance has to request files of its own.
    g_kLODModelManager.SetDropLODLevel(2);
    PyEmbed_CallFunction("ships.Lampwright", "LoadModel");
    for (const int drop : {1, 0}) {
        g_kLODModelManager.SetDropLODLevel(drop);
        PyEmbed_CallFunction("ships.Chandler", "LoadModel"); // another ship's texture path
        DamageableObject* const ship = PlaceLampwright(set, "Ship", {});
        stage.Log(Format("%d dropped, the finest level has %s", drop,
                         TextureOf(ship->GetModelInstance()->GetLevels()[0]).c_str()));
        for (const float distance : {10.0f, 30.0f, 100.0f}) {
            ship->SetTranslateXYZ(distance, 0, 0);
            // Set to zero right before a single update, so the numbers belong to that update
            // alone.
            statistics = {};
            co_yield 1;
            stage.Log(Format("    %.0f away: %d triangles", distance, statistics.triangles - interfaceTriangles));
        }
        // The first ship still stands at 100, so the two are equally far off to within a few
        // hundredths, and the uploads show how much the second shares with it.
        PlaceLampwright(set, "Second", {100, 3, 0});
        statistics = {};
        co_yield 1;
        stage.Log(Format("    a second ship takes %d uploads", statistics.uploads));
        set.DeleteObjectFromSet("Ship");
        set.DeleteObjectFromSet("Second");
    }
    // A whole number waits for updates, one with a decimal point for seconds. The deleted ships
    // get two updates to go before the caches are emptied.
    co_yield 2;
    freeAll();
    stage.Log(Format("engine objects left behind: %d", Stage::CountEngineObjects() - engineObjects));
}
static const CompiledPart showLevels("wrecks", "levels", ShowLevels);

// -- Death ------------------------------------------------------------------------------------------------------------

static std::string events;

static void NoteEvent(RKEventHandlerObject*, RKEvent* event)
{
    const std::int32_t type = event->GetEventType();
    // Die registers this for four types, so what is left after three tests is the deletion.
    events += type == ET_OBJECT_DESTROYED           ? " destroyed"
              : type == ET_EXITED_SET               ? " exited"
              : type == ET_OBJECT_CONVERTED_TO_HULK ? " converted"
                                                    : " deleted";
}

// Follows one ship through its death and its wreck to the end, then tries splash damage, a
// collision and a clone in the same set. The later ships stand well apart from one another.
static Play Die(Stage& stage)
{
    const GameProgram program(stage);
    SetClass& set = ShowEmptySet();
    TestGame game;
    game.player = Place(set, new TestShip, "Player", {0, 0, 500});

    // A reference that turns null when the ship is deleted, which the log line about its death
    // relies on.
    const ObjRef<DamageableObject> ship = PlaceLampwright(set, "Ship", {20, 0, 0});
    // Kept for comparison with the wreck's node and never followed, as the ship may be gone by
    // then.
    const NiNode* const node = ship->GetNode();
    g_kEventManager.GetHandlers().Register<&NoteEvent>("NoteEvent");
    for (const std::int32_t type :
         {ET_OBJECT_DESTROYED, ET_EXITED_SET, ET_OBJECT_CONVERTED_TO_HULK, ET_DELETE_OBJECT_PUBLIC})
        g_kEventManager.AddBroadcastHandler(type, &set, "NoteEvent", RKHandler::PROGRAM, ship);
    co_yield 1.0;
    // Speed 4 and spin 0.05 are what the wreck should take over; both are printed for it below.
    ship->SetVelocity({4, 0, 0});
    ship->SetAngularVelocity({0, 0, 0.05f}, Spin::WORLD_SPACE);
    ship->SetLifeTime(1);
    int updates = 0;
    for (; !ship->IsDead(); ++updates)
        co_yield 1;
    // Read while the ship still exists; the next update puts the wreck in its place.
    const NiPoint3 lastPosition = ship->GetWorldLocation();
    co_yield 1;
    stage.Log(Format("dead in update %d, events:%s, gone: %d", updates, events.c_str(), !ship));

    const ObjRef<DamageableObject> wreck = FindWreck(set);
    stage.Log(Format("the wreck has its node: %d, is %.2f from there, speed %.2f, spin %.3f", wreck->GetNode() == node,
                     (wreck->GetWorldLocation() - lastPosition).Length(), wreck->GetVelocity().Length(),
                     wreck->GetAngularVelocity().Length()));
    // Stopped, so that it stays exactly where it is put and does not drift over the limit.
    wreck->SetVelocity({});
    wreck->SetTranslateXYZ(-299, 0, 0);
    // Longer than the 20 seconds allowed below for going, so a wreck that is merely slow to vanish
    // isn't mistaken for one that stays. The limit lies between 299 and 301.
    co_yield 21.0;
    stage.Log(Format("299 behind the camera it stays: %d", wreck != nullptr));
    wreck->SetTranslateXYZ(-301, 0, 0);
    co_yield {[&] { return !wreck; }, 20.0};
    stage.Log("301 behind the camera it goes");

    DamageableObject* const bomb = PlaceLampwright(set, "Bomb", {50, 0, 0});
    bomb->SetSplashDamage(100, 10);
    bomb->SetLifeTime(0.1f);
    // The splash reaches 10 units. Near is 2.5 away, Mid 5 and Far 12, so Far should still say
    // "nothing".
    const TestShip* const victims[] = {Place(set, new TestShip, "Near", {52.5f, 0, 0}),
                                       Place(set, new TestShip, "Mid", {50, 0, 5}),
                                       Place(set, new TestShip, "Far", {38, 0, 0})};
    co_yield 0.5;
    for (const TestShip* victim : victims)
        stage.Log(Format("%s takes %s", victim->GetName(), victim->splash.c_str()));

    DamageableObject* const rammed = PlaceLampwright(set, "Rammed", {0, 50, 0});
    // Starts 3 units away and closes in at 1 a second. The hulls have a size of their own, so they
    // touch before the 3 seconds are over.
    PlaceLampwright(set, "Ram", {0, 47, 0})->SetVelocity({0, 1, 0});
    // Throws away the calls made so far, so that the count below covers the collision alone.
    stage.TakeCalls();
    co_yield {[&] { return !rammed->GetDamageVolumes().empty(); }, 3.0};
    stage.Log(Format("a collision dents the hull, after %td calls of the effect script",
                     std::ranges::count_if(stage.TakeCalls(), [](const std::string& call) {
                         return call.ends_with("Effects.CollisionEffect");
                     })));

    DamageableObject* const cloaked = PlaceLampwright(set, "Cloaked", {100, 0, 0});
    cloaked->BeginClonedModel();
    // Begun twice and ended once, so one begin is still open when the ship moves away.
    cloaked->BeginClonedModel();
    cloaked->EndClonedModel();
    cloaked->SetTranslateXYZ(150, 0, 0);
    co_yield 4;
    // Two short lines along z, one through the place the ship has left at x 100 and one through
    // its present place at x 150.
    stage.Log(Format("behind its clone it is hit where it was: %d, where it is: %d",
                     cloaked->LineCollides({100, 0, 5}, {100, 0, -5}),
                     cloaked->LineCollides({150, 0, 5}, {150, 0, -5})));
}
static const CompiledPart die("wrecks", "death", Die);

// -- Running lights ---------------------------------------------------------------------------------------------------

static int CountLights(const DamageableObject& ship)
{
    // Counts the billboards directly beneath the ship's node that are not hidden; a light that has
    // burnt away is hidden or gone.
    int count = 0;
    for (const NiAVObject* const child : ship.GetNode()->GetChildren())
        count += NiDynamicCast<NiBillboardNode>(child) && !child->IsHidden();
    return count;
}

static Play BurnLights(Stage& stage)
{
    const GameProgram program(stage);
    SetClass* set = &ShowEmptySet();
    // A null pointer with a type, so that the script call knows it as a text that isn't there.
    constexpr const char* none = nullptr;
    PyEmbed_CallFunction("loadspacehelper", "CreateShip", "Lampwright", set, "Ship", none, 0, 0);
    auto* ship = set->GetClassObjectByName<DamageableObject>("Ship");
    const int whole = CountLights(*ship);
    ship->AddModelDamageVolume({0.215f, -0.73f, 0.28f}, 0.3f, 4000); // the starboard light's place
    co_yield 1.0;
    const int burnt = CountLights(*ship);
    co_yield stage.SaveGame("lights.sav");
    co_yield stage.LoadGame("lights.sav");
    // Loading replaces the sets and their objects, so the old pointers are dead and both are
    // looked up again by name.
    set = g_kSetManager.GetSet("Range");
    ship = set->GetClassObjectByName<DamageableObject>("Ship");
    const int loaded = CountLights(*ship);
    ship->RemoveVisibleDamage();
    const int repaired = CountLights(*ship);
    // Made after the load, and has to last until the ship has died and its wreck is counted.
    TestGame game;
    game.player = Place(*set, new TestShip, "Player", {0, 0, 500});
    ship->SetLifeTime(0.1f);
    co_yield {[&] { return FindWreck(*set); }, 1.0};
    stage.Log(Format("lights: %d, one burnt away: %d, after a load: %d, after a refit: %d, on the wreck: %d", whole,
                     burnt, loaded, repaired, CountLights(*FindWreck(*set))));
}
static const CompiledPart burnLights("wrecks", "lights", BurnLights);

// -- Saved games ------------------------------------------------------------------------------------------------------

static Play KeepDamage(Stage& stage)
{
    const GameProgram program(stage);
    DamageableObject* ship = PlaceLampwright(ShowEmptySet(), "Ship", {20, 0, 0});
    ship->SetVisibleDamageRadiusModifier(2);
    ship->AddModelDamageVolume({}, 0.2f, 50);
    co_yield 1;
    // Three rounds, because a mistake in each would add up: if the modifier of 2 were applied anew
    // on every load, the radius would come out eight times too large.
    for (int i = 0; i < 3; ++i) {
        co_yield stage.SaveGame("damage.sav");
        co_yield stage.LoadGame("damage.sav");
    }
    ship = g_kSetManager.GetSet("Range")->GetClassObjectByName<DamageableObject>("Ship");
    for (const MetaVolume& volume : ship->GetDamageVolumes())
        stage.Log(Format("after three loads: a volume of radius %.2f and strength %.0f",
                         volume.GetRadius() * ship->GetModelInstance()->GetScale(), volume.GetStrength()));
}
static const CompiledPart keepDamage("wrecks", "volumes", KeepDamage);

} // namespace wrecks
