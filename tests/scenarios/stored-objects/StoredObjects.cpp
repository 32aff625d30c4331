// One object of each kind that lives in sets goes into a file, and another program gets the same out of it.

#include "engine/meshes/NiTriShape.h"
#include "engine/objects/NiStream.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/LoadPointerMap.h"
#include "framework/streams/RKBufferedFileStream.h"
#include "framework/texts/ScriptWriter.h"
#include "platform/Format.h"
#include "platform/files/File.h"
#include "script/PyEmbed_State.h"
#include "tests/stage/Director.h"
#include "tests/stage/GameProgram.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/LightObjectClass.h"
#include "world/objects/ObjectGroup.h"
#include "world/scenery/StarSphere.h"
#include "world/sets/SetManager.h"

namespace stored_objects {

// Rounds each coordinate to hundredths, so that tiny differences in arithmetic between the storing
// and the loading program don't show up in the log.
static std::string Text(const NiPoint3& p)
{
    // Rounding -0.001 gives minus zero, which would print as "-0"; adding 0.0f turns it into plain
    // zero.
    const auto round = [](float value) { return std::round(value * 100) / 100 + 0.0f; };
    return Format("(%g %g %g)", round(p.x), round(p.y), round(p.z));
}

// Builds one line in steps: what each object has comes first, then every cast that succeeds adds
// its own part. It is not a pure reader, for it empties a camera's stack of modes, so a second
// call on the same camera would list none.
static std::string Describe(BaseObjectClass& object)
{
    std::string line = Format("%s \"%s\" at %s looks %s scale %g%s", object.GetClassName(), object.GetName(),
                              Text(object.GetWorldLocation()).c_str(), Text(object.GetWorldForward()).c_str(),
                              object.GetScale(), object.IsHidden() ? " hidden" : "");
    if (const auto* seen = Cast<ObjectClass>(&object))
        line += Format(" flags %d hailable %d", seen->GetCollisionFlags(), seen->IsHailable());
    // A light object may have no light of its own yet, hence the second test before anything is
    // read from it.
    if (const auto* light = Cast<LightObjectClass>(&object); light && light->GetLight()) {
        // A null lamp means the light is no point light; it is then described by its direction
        // instead of by how it fades.
        const auto* lamp = NiDynamicCast<NiPointLight>(light->GetLight());
        line += Format(" %g bright, on %zu, %s", light->GetIntensity(), light->GetLight()->GetAffectedNodes().size(),
                       lamp ? Format("fades by %g", lamp->GetLinear()).c_str()
                            : ("shines " + Text(light->GetLight()->GetWorldDirection())).c_str());
    }
    if (const auto* sky = Cast<BackdropSphere>(&object))
        line += Format(" with %s, %d vertices", sky->GetTextureFileName(),
                       NiDynamicCast<NiTriShape>(sky->GetNiObject())->GetData()->GetVertexCount());
    if (auto* camera = Cast<CameraObjectClass>(&object)) {
        const NiFrustum f = camera->GetNiFrustum();
        line += Format(" sees %g %g %g %g from %g to %g, modes", f.m_fLeft, f.m_fRight, f.m_fTop, f.m_fBottom,
                       f.m_fNear, f.m_fFar);
        // The current mode is written first and popped afterwards, which brings up the one
        // beneath, until none is left.
        for (const CameraMode* mode; (mode = camera->GetCurrentCameraMode()) != nullptr; camera->PopCameraMode())
            line += Format(" %s %g %s", mode->GetName() ? mode->GetName() : "-", mode->GetAttrFloat("Distance"),
                           mode->IsActive() ? "on" : "off");
    }
    return line;
}

// Goes through the objects of the whole program, not those of one set, since the objects made here
// are in no set.
static void Log(const Stage& stage)
{
    for (BaseObjectClass* object : RKObject::GetAllObjects<BaseObjectClass>()) {
        // Describe reads places and directions in the world, so the node has to be brought up to
        // date first.
        object->UpdateNodeOnly();
        stage.Log(Describe(*object));
    }
    for (const ObjectGroup* group : RKObject::GetAllObjects<ObjectGroup>()) {
        std::string line = Format("%s of %d, at work %d", group->GetClassName(),
                                  static_cast<int>(group->GetNames().size()), group->GetNumActiveObjects());
        // The info is a script object, so Python's int turns it into a number. The 7 from
        // MakeObjects comes out as 7; a failed call shows as -1.
        if (const auto* informed = Cast<ObjectGroupWithInfo>(const_cast<ObjectGroup*>(group)))
            line += Format(", priority %d", PyEmbed_CallObject<int>(PyEmbed_GetModuleAttr("builtins", "int").Get(),
                                                                    informed->GetInfo("Taper"))
                                                .value_or(-1));
        stage.Log(line);
    }
}

template <class T> static T& Name(T* object, const char* name)
{
    object->SetName(name);
    return *object;
}

// Makes the objects and mostly drops the pointers to them: saving, logging and deleting find them
// again by class. The values differ from one another, so that a mixed-up field shows in the log.
static void MakeObjects()
{
    ObjectClass& ship = Name(new ObjectClass, "Chandler");
    ship.SetTranslateXYZ(10, 0, 5);
    ship.SetAngleAxisRotation(std::numbers::pi_v<float> / 2, 0, 0, 1);
    ship.SetCollisionFlags(ObjectClass::CFB_MEMBER_GROUP_2);
    ObjectClass& shuttle = Name(new ObjectClass, "Taper");
    shuttle.SetTranslateXYZ(0, 2, 0);
    shuttle.SetHidden(true);
    // From here on the shuttle's place counts from the ship. As the ship has made a quarter turn
    // about z, the shuttle's (0, 2, 0) lies two units from (10, 0, 5) along x, not along y.
    ship.AttachObject(&shuttle);
    ship.UpdateNodeOnly();

    auto* const sun =
        new LightObjectClass(LightObjectClass::MakeDirectionalLight({1, 0.5f, 0}, 0.7f, {1, 0, 0}, "Sun"));
    // This link from light to ship has to survive the file as well; Load brings it back in a step
    // of its own, and Describe prints how many nodes are lit.
    sun->AddIlluminatedObject(&ship);
    sun->UpdateNodeOnly();
    (new LightObjectClass(LightObjectClass::MakePointLight({1, 1, 1}, 0.4f, 10, "Lamp")))->SetTranslateXYZ(1, 2, 3);

    CameraObjectClass& camera = *CameraObjectClass::Create(1, 2, 3, 0.5f, 0, 0, 1, "Eye");
    camera.SetFrustum(-0.2f, 0.3f, 0.4f, -0.1f, 2, 5000);
    for (const float distance : {1.0f, 2.0f}) {
        auto* const mode = new CameraMode(&camera);
        mode->SetName(distance == 1 ? "Near" : "Far");
        mode->SetAttrFloat("Distance", distance);
        camera.PushCameraMode(mode);
    }

    // The cast gives both entries of the list the same type, without which the loop could not
    // deduce one.
    for (BackdropSphere* sky : {new BackdropSphere, static_cast<BackdropSphere*>(new StarSphere)}) {
        sky->SetName(sky->GetClassName());
        sky->SetTextureFileName("data/stars.tga");
        sky->Rebuild();
    }
    (new ObjectGroup)->AddName("Taper");
    auto* const targets = new ObjectGroupWithInfo;
    targets->AddName("Taper");
    // The value is a Python int, so the file has to carry script state besides the engine's own
    // objects.
    targets->SetInfoForName("Taper", PyEmbed_CallObject<ScriptRef>(PyEmbed_GetModuleAttr("builtins", "int").Get(), 7));
}

// Clears away the sets that the program has started with, as their objects would otherwise be
// stored and logged too. Events still waiting are handled before new objects are made.
static void Begin()
{
    g_kSetManager.DeleteAllSets();
    g_kEventManager.ProcessEvents();
}

// No set owns these objects, so they are deleted by class here, while the caller's GameProgram is
// still alive.
static void End()
{
    RKObject::DeleteAll<BaseObjectClass>();
    RKObject::DeleteAll<ObjectGroup>();
    LoadPointerMap::Clear();
}

static Play Store(Stage& stage)
{
    const GameProgram game(stage);
    Begin();
    MakeObjects();
    LoadPointerMap::Clear();
    RKBufferedFileStream stream;
    stream.Open("objects", "wb");
    PyEmbed_StartSave(stream);
    // The order is the file's format: camera modes, objects, groups, with the script state around
    // them. Load has to read in the same order. The first step that fails skips the rest.
    const bool ok = RKObject::SaveAll<CameraMode>(stream) && RKObject::SaveAll<BaseObjectClass>(stream) &&
                    RKObject::SaveAll<ObjectGroup>(stream) && PyEmbed_FinishSave(stream);
    stream.Close();
    stage.Log(ok ? "stored" : "not stored");
    // Logging comes after saving because Describe pops the camera modes, which would then be
    // absent from the file.
    Log(stage);
    End();
    co_return;
}
static const CompiledPart store("stored-objects", "stored", Store);

static Play Load(Stage& stage)
{
    const GameProgram game(stage);
    Begin();
    RKBufferedFileStream stream;
    stream.Open("objects", "rb");
    LoadPointerMap::Clear();
    // Stays set until pointers and lights are restored, not just while the file is read.
    localMachine.SetLoading(true);
    bool ok = PyEmbed_StartLoad(stream) && RKObject::LoadAll<CameraMode>(stream) &&
              RKObject::LoadAll<BaseObjectClass>(stream) && RKObject::LoadAll<ObjectGroup>(stream) &&
              PyEmbed_FinishLoad(stream);
    // Repeats the fixup until it succeeds, three times at most: after a first or second failure ok
    // stays true, the third makes it false and ends the loop. Nothing is fixed up if reading has
    // failed.
    for (int pass = 0; ok && pass < 3 && !RKObject::FixupAll();)
        ok = ++pass < 3;
    // Comes after the fixup, since a light can find its objects again only when stored pointers
    // have become real ones.
    for (LightObjectClass* light : RKObject::GetAllObjects<LightObjectClass>())
        light->RestoreIlluminatedObjects();
    localMachine.SetLoading(false);
    stage.Log(ok ? "loaded" : "not loaded");
    Log(stage);
    End();
    co_return;
}
static const CompiledPart load("stored-objects", "loaded", Load);

// -- The sky as a script ----------------------------------------------------------------------------------------------

static std::string Write(const SetClass& set)
{
    // A set that can't be written gives a fixed text, so callers always have something to compare
    // or store.
    ScriptWriter script;
    return Backdrop::WriteBackdropsForSet(set, script) ? script.GetText() : "cannot be written";
}

static Play WriteSky(Stage& stage)
{
    const GameProgram game(stage);
    SetClass* const region = g_kSetManager.GetSet("Menu");
    // Quotes, a backslash and a line break in the name have to be escaped in the script, or it
    // would not run or would give another name.
    region->GetObject("Dimfold")->SetName("The \"Dim\\fold\"\n");
    const std::string written = Write(*region);
    ReplaceFile("Scripts/backdrops.py", written);

    auto* const again = new SetClass;
    g_kSetManager.AddSet(again, "Again");
    PyEmbed_CallFunction("backdrops", "LoadBackdrops", again);
    stage.Log(Format("the same sky: %s", Write(*again) == written ? "yes" : "no"));
    // The count backs up the comparison, which would also say yes if both sets could not be
    // written.
    stage.Log(Format("in it: %d", again->GetObjects().GetCount()));

    auto* const bare = new SetClass;
    g_kSetManager.AddSet(bare, "Bare");
    // With no backdrops the script must still define a LoadBackdrops that Python accepts.
    ReplaceFile("Scripts/bareness.py", Write(*bare));
    stage.Log(Format("none at all: %s", PyEmbed_CallFunction("bareness", "LoadBackdrops", bare) ? "fine" : "fails"));
    co_return;
}
static const CompiledPart writeSky("stored-objects", "sky", WriteSky);

static Play Direct(Director& director)
{
    for (const char* part : {"stored", "loaded", "sky"}) {
        const Program& program = director.Start(part, {.folder = "shared"});
        // The parts share a folder and run one after the other, so "loaded" doesn't open the file
        // before "stored" has finished it.
        co_yield Wait([&program] { return program.HasEnded(); }, 60.0);
    }
}
static const CompiledPart direct("stored-objects", Direct);

} // namespace stored_objects
