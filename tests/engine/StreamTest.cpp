/*
 * Builds one scene tree with many kinds of node, mesh, property, light and controller, and checks
 * that files bring it back unchanged. MakeEverything makes the tree, Save writes it through an
 * NiStream, and Describe turns a tree into text, so that two trees can be compared as two strings.
 * Other tests load damaged copies of the file, look for images along the texture path, and try to
 * save graphs that must be refused. Tests share the static texture path and the count of living
 * objects, so a test that changes the path puts it back, and counts are compared while the same
 * trees are alive.
 */
#include "engine/animation/NiFlipController.h"
#include "engine/animation/NiFloatController.h"
#include "engine/animation/NiKeyframeController.h"
#include "engine/animation/NiKeyframeData.h"
#include "engine/animation/NiSkinController.h"
#include "engine/animation/NiVisController.h"
#include "engine/images/NiRawImageData.h"
#include "engine/meshes/NiLines.h"
#include "engine/meshes/NiParticles.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/meshes/NiTriShapeDynamicData.h"
#include "engine/meshes/NiTriangles.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiBillboardNode.h"
#include "engine/scene/NiBone.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiLODNode.h"
#include "engine/scene/NiLight.h"
#include "engine/scene/NiNode.h"
#include "engine/scene/NiPick.h"
#include "platform/Format.h"
#include "platform/files/Folder.h"
#include "tests/engine/Damage.h"
#include "tests/platform/TestFolder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

namespace {

// -- A tree of every kind ---------------------------------------------------------------------------------------------

NiPointer<NiImage> WriteImage(const std::string& fileName)
{
    NiRawImageData picture(NiRawImageData::FORMAT_RGB, 2, 2);
    std::fill_n(picture.GetRow(0), 16, std::uint8_t{200});
    picture.WritePng(fileName);
    return NiImage::Create(fileName);
}

// Three vertices with a normal and a colour each, and as many texture coordinates as the sets
// need. With no sets the texture list stays empty.
NiVertexArrays Corner(int sets = 1)
{
    NiVertexArrays arrays{{{0, 0, 0}, {0, 2, 0}, {0, 0, 3}},
                          {{1, 0, 0}, {0.6f, 0.8f, 0}, {0, 1, 0}},
                          {{1, 0, 0, 1}, {0, 1, 0, 0.5f}, {0, 0, 1, 0}},
                          {}};
    // The sets follow one another in a single list: two sets give six coordinates, whose first
    // number runs from 0 to 1.25, so that no two are alike and a mixed-up order shows.
    for (int i = 0; i < 3 * sets; ++i)
        arrays.textures.push_back({static_cast<float>(i) * 0.25f, 1});
    return arrays;
}

// The parent keeps the new object alive; the plain pointer returned is good only as long as the
// tree is.
template <class T, class... Arguments> T* Hang(NiNode& parent, const char* name, Arguments&&... arguments)
{
    T* const object = new T(std::forward<Arguments>(arguments)...);
    object->SetName(name);
    parent.AttachChild(object);
    return object;
}

// Fields get unusual values, so that one lost on the way and left at its default changes the
// description. The caller must hold the returned root, for the plain pointers used here own
// nothing. The image is written to the current folder.
NiPointer<NiNode> MakeEverything()
{
    const NiPointer<NiImage> image = WriteImage("hull.png");
    const NiPointer<NiNode> root = new NiNode;
    root->SetName("Scene Root");
    root->SetFixedBound({{1, 2, 3}, 400});

    Hang<NiNode>(*root, "gone");
    NiNode* const moved = Hang<NiNode>(*root, "moved");
    root->DetachChildAt(0); // leaves a hole
    // The axis has length one, as 0.36 + 0.64 = 1.
    moved->SetLocal({NiMatrix3::Rotation(0.5f, {0.6f, 0.8f, 0}), {4, 5, 6}, 2});
    moved->SetVelocity({7, 8, 9});
    moved->SetHidden(true);
    moved->AddExtraData(new NiExtraData);

    const std::vector<NiTriangle> triangle{{{0, 1, 2}}};
    NiTriShape* const shape = Hang<NiTriShape>(*root, "shape", Corner(2), triangle);
    // Two shapes with one data object: after loading they must share it again and not have a copy
    // each.
    Hang<NiTriShape>(*root, "shares data", shape->GetData());
    auto* const dynamic = new NiTriShapeDynamicData(Corner(), triangle);
    // Fewer than the three vertices and one triangle that exist, so the active counts must be
    // stored apart from the list sizes.
    dynamic->SetActive(2, 0);
    Hang<NiTriShape>(*root, "dynamic", dynamic);
    Hang<NiTriangles>(*root, "triangles", Corner());
    Hang<NiLines>(*root, "lines", Corner(0), std::vector<std::uint8_t>{1, 0, 1});
    Hang<NiParticles>(*root, "particles", Corner(0), 0.75f);

    Hang<NiSwitchNode>(*root, "switch")->SetIndex(-1);
    Hang<NiLODNode>(*root, "levels")->ranges = {{0, 10}, {10, 200}};
    Hang<NiBillboardNode>(*root, "billboard", NiBillboardNode::ROTATE_ABOUT_UP);
    NiBone* const bone = Hang<NiBone>(*root, "bone");
    const NiTransform rest{NiMatrix3::Identity(), {0, 0, 1}, 2};
    // The first bone has two weighted vertices. The second has none and is never set, so an empty
    // weight list and a missing bone are saved too.
    auto* const skin = new NiSkinController({{rest, {{0, 0.5f}, {2, 1}}}, {rest, {}}});
    skin->SetBone(0, bone);
    // Setting the target is also what lets the object find its controller: Description reaches
    // controllers through GetControllers of their target.
    skin->SetTarget(shape);

    auto* const alpha = new NiAlphaProperty(NiAlphaProperty::ALPHA_ONE, NiAlphaProperty::ALPHA_SRCCOLOR);
    auto* const fog = new NiFogProperty({0.1f, 0.2f, 0.3f}, 0.5f);
    auto* const material = new NiMaterialProperty;
    material->ambient = {0.1f, 0, 0}, material->diffuse = {0, 0.2f, 0}, material->specular = {0, 0, 0.3f};
    material->emissive = {0.4f, 0.5f, 0.6f}, material->shininess = 7, material->alpha = 0.25f;
    auto* const mode = new NiTextureModeProperty(NiTextureModeProperty::CLAMP_S_WRAP_T);
    mode->m_sL = 3, mode->m_sK = -4;
    auto* const maps = new NiMultiTextureProperty;
    maps->maps[NiMultiTextureProperty::GLOW] = {
        image, NiTextureModeProperty::CLAMP_S_CLAMP_T, NiTextureModeProperty::FILTER_NEAREST, 1, 5, 6};
    auto* const texture = new NiTextureProperty(image);
    for (NiProperty* property : std::initializer_list<NiProperty*>{
             alpha, fog, material, mode, maps, texture, new NiDitherProperty, new NiSpecularProperty,
             new NiWireframeProperty(true), new NiZBufferProperty(true, false),
             new NiVertexColorProperty(NiVertexColorProperty::SOURCE_EMISSIVE)})
        shape->AttachProperty(property);
    // One material under two objects must come back as one, with its controller on it.
    moved->AttachProperty(material); // shared

    auto* const ambient = Hang<NiAmbientLight>(*root, "ambient");
    ambient->SetAmbient({0.5f, 0.25f, 0});
    ambient->SetOn(false);
    Hang<NiDirectionalLight>(*root, "directional")->SetDiffuse({0, 1, 0});
    Hang<NiPointLight>(*root, "point")->SetAttenuation(1, 2, 3);
    auto* const spot = Hang<NiSpotLight>(*moved, "spot");
    spot->SetAngle(0.3f), spot->SetExponent(2), spot->SetDimmer(0.5f), spot->SetSpecular({1, 0, 1});
    // The light hangs below root, so this link points back up the tree. Saving and loading have to
    // cope with such a circle.
    spot->AttachAffectedNode(root); // stands later in the file
    spot->AttachAffectedNode(shape);

    auto* const camera = Hang<NiCamera>(*root, "camera");
    camera->SetFrustum({-0.1f, 0.2f, 0.3f, -0.4f, 5, 6});
    camera->SetViewport({0.1f, 0.9f, 0.8f, 0.2f});
    camera->SetLODAdjust(0.5f);

    auto* const keys = new NiKeyframeData;
    keys->rotations = {{0, NiQuaternion()}, {2, NiQuaternion::FromAngleAxis(1, NiPoint3::UNIT_Z)}};
    keys->positions = {{0, {1, 2, 3}}, {1.5f, {4, 5, 6}}};
    keys->scales = {{0, 1}, {3, 0.5f}};
    auto* const keyframes = new NiKeyframeController;
    keyframes->SetTarget(moved), keyframes->SetData(keys);
    keyframes->SetFrequency(2), keyframes->SetPhase(0.5f);
    keyframes->Start(1);
    auto* const visibility = new NiVisController;
    auto* const visible = new NiVisData;
    visible->keys = {{0, true}, {1, false}};
    visibility->SetTarget(shape), visibility->SetData(visible);
    auto* const fade = new NiAlphaController;
    auto* const alphas = new NiFloatData;
    alphas->keys = {{0, 1}, {4, 0}};
    fade->SetTarget(material), fade->SetData(alphas);
    fade->SetFlags(NiTimeController::CYCLE_CLAMP);
    auto* const flip = new NiFlipController;
    flip->SetTarget(texture);
    // The empty second image must keep its place in the list; it is described as "no image".
    flip->SetImages({image, nullptr}, 0.2f);
    return root;
}

// -- What a tree looks like from outside: every field that a file must bring back -------------------------------------

class Description {
public:
    // All the work is done here; the finished text is then read from the field below.
    explicit Description(const NiAVObject& root) { Add(root); }
    std::string text;

private:
    // Nine significant digits tell any two different floats apart, so equal text means equal
    // numbers. Whole numbers, flags and enumeration values come through here as well, turned into
    // floats.
    void Put(float f) { text += Format(" %.9g", f); }
    void Put(const NiPoint2& p) { Put(p.x), Put(p.y); }
    void Put(const NiPoint3& p) { Put(p.x), Put(p.y), Put(p.z); }
    void Put(const NiColor& c) { Put(c.r), Put(c.g), Put(c.b); }
    void Put(const NiColorA& c) { Put(c.Opaque()), Put(c.a); }
    void Put(const NiQuaternion& q) { Put(q.w), Put(q.x), Put(q.y), Put(q.z); }
    void Put(const NiTriangle& t) { Put(t[0]), Put(t[1]), Put(t[2]); }
    void Put(const std::string& s) { text += " \"" + s + '"'; }
    // Images are compared by file name alone, not by their pixels.
    void Put(const NiImage* image) { Put(image ? image->GetFileName() : "no image"); }
    template <class T> void Put(const NiKey<T>& key) { Put(key.time), Put(key.value); }
    // The brackets show where a list ends: an item that slips from one list into the next changes
    // the text, and an empty list still leaves a mark.
    template <class List> void PutList(const List& list)
    {
        text += " [";
        for (const auto& item : list)
            Put(item);
        text += " ]";
    }
    // Values are put from left to right. Without values it only ends the line, which is how
    // callers close a line after PutList.
    template <class... T> void Line(const T&... values) { (Put(values), ...), text += '\n'; }

    // The class of a part and its number: the same again for what is shared.
    bool Begin(const NiObject* object)
    {
        // A missing object is written as "none" and gives false, so callers may pass null and stop
        // there.
        text += object ? object->GetRTTI().name : "none";
        if (!object)
            return text += '\n', false;
        // The next number is the count so far: the first object gets 0, the second 1. An object
        // met before keeps its number, and nothing is inserted.
        const auto [known, isNew] = numbers.try_emplace(object, numbers.size());
        // A new object's line is left open for its first fields, while a repeated one is closed at
        // once: "NiNode 0" and later "NiNode 0 again".
        text += Format(" %zu", known->second) + (isNew ? "" : " again\n");
        // Callers go no deeper on false, which gives shared parts one full description.
        return isNew;
    }

    void Add(const NiAVObject& o)
    {
        if (!Begin(&o))
            return;
        Line(o.GetName(), o.IsHidden(), o.GetTranslation(), o.GetScale(), o.GetVelocity());
        // Two rows are enough for a rotation, since the third is their cross product.
        Line(o.GetRotation().GetRow(0), o.GetRotation().GetRow(1));
        if (const NiBound* bound = o.GetFixedBound())
            Line(bound->center, bound->radius);
        AddControllers(o);
        for (const auto& property : o.GetProperties())
            Add(*property);
        for (const auto& data : o.GetExtraData())
            Begin(data), Line();
        for (const NiLight* light : o.GetLights())
            Line(light->GetName());
        // These are separate questions, not alternatives: an object that is of several of these
        // classes gets the lines of each.
        if (const auto* geometry = NiDynamicCast<NiGeometry>(&o))
            Add(geometry->GetData());
        if (const auto* light = NiDynamicCast<NiLight>(&o))
            Add(*light);
        if (const auto* camera = NiDynamicCast<NiCamera>(&o)) {
            const NiFrustum& f = camera->GetFrustum();
            const NiViewport& v = camera->GetViewport();
            Line(f.m_fLeft, f.m_fRight, f.m_fTop, f.m_fBottom, f.m_fNear, f.m_fFar, v.left, v.right, v.top, v.bottom);
            Line(camera->GetLODAdjust());
        }
        if (const auto* choice = NiDynamicCast<NiSwitchNode>(&o))
            Line(choice->GetIndex());
        if (const auto* levels = NiDynamicCast<NiLODNode>(&o))
            for (const auto& range : levels->ranges)
                Line(range.near, range.far);
        if (const auto* billboard = NiDynamicCast<NiBillboardNode>(&o))
            Line(billboard->GetMode());
        // Empty slots are written too, because a child's index matters, to a switch node for
        // example.
        for (const auto& child : o.GetChildren())
            child ? Add(*child) : Line(std::string("empty slot"));
    }

    void AddControllers(const NiAnimatable& object)
    {
        for (const auto& c : object.GetControllers()) {
            Begin(c);
            // The link must hold both ways: the object lists the controller, and the controller
            // points back at this very object.
            EXPECT_EQ(c->GetTarget(), &object);
            Line(c->GetFlags(), c->GetFrequency(), c->GetPhase());
            Line(c->GetLowKeyTime(), c->GetHighKeyTime(), c->GetStartTime());
            if (const auto* keyframes = NiDynamicCast<NiKeyframeController>(c.Get())) {
                // The data is read without a check, so a controller described here must have been
                // given some.
                const NiKeyframeData& keys = *keyframes->GetData();
                PutList(keys.rotations), PutList(keys.positions), PutList(keys.scales), Line();
            } else if (const auto* visibility = NiDynamicCast<NiVisController>(c.Get())) {
                PutList(visibility->GetData()->keys), Line();
            } else if (const auto* track = NiDynamicCast<NiFloatController>(c.Get())) {
                PutList(track->GetData()->keys), Line();
            } else if (auto* skin = NiDynamicCast<NiSkinController>(c.Get())) {
                for (int i = 0; i < skin->GetBoneCount(); ++i)
                    Line(skin->GetBone(i) ? skin->GetBone(i)->GetName() : "no bone");
                // The bent vertices stand for the weights and rest positions, which are not
                // written themselves. They depend on where the bones are, so the tree must have
                // been updated first.
                PutList(skin->GetBentData()->GetVertices()), Line();
            } else if (const auto* flip = NiDynamicCast<NiFlipController>(c.Get())) {
                PutList(flip->GetImages()), Line(flip->GetSecondsPerImage());
            }
        }
    }

    void Add(const NiProperty& property)
    {
        if (!Begin(&property))
            return;
        Line(property.GetFlags());
        AddControllers(property);
        if (const auto* fog = NiDynamicCast<NiFogProperty>(&property))
            Line(fog->color, fog->depth, fog->function);
        if (const auto* m = NiDynamicCast<NiMaterialProperty>(&property))
            Line(m->ambient, m->diffuse, m->specular, m->emissive, m->shininess, m->alpha);
        if (const auto* mode = NiDynamicCast<NiTextureModeProperty>(&property))
            Line(mode->m_sL, mode->m_sK);
        if (const auto* texture = NiDynamicCast<NiTextureProperty>(&property))
            Line(texture->GetImage());
        if (const auto* colors = NiDynamicCast<NiVertexColorProperty>(&property))
            Line(colors->source, colors->lighting);
        // Every map is written, used or not, so that one restored to the wrong place is noticed.
        if (const auto* multi = NiDynamicCast<NiMultiTextureProperty>(&property))
            for (const auto& map : multi->maps)
                Line(map.image.Get(), map.clamp, map.filter, map.textureSet, map.m_sL, map.m_sK);
    }

    void Add(const NiGeometryData* data)
    {
        if (!Begin(data))
            return;
        Line(data->GetActiveVertexCount(), data->GetTextureSetCount());
        const NiVertexArrays& arrays = data->GetArrays();
        PutList(arrays.vertices), PutList(arrays.normals), PutList(arrays.colors), PutList(arrays.textures), Line();
        if (const auto* triangles = NiDynamicCast<NiTriShapeData>(data))
            PutList(triangles->GetTriangles()), Line(triangles->GetActiveTriangleCount());
        if (const auto* lines = NiDynamicCast<NiLinesData>(data))
            PutList(lines->GetJoined()), Line();
        if (const auto* particles = NiDynamicCast<NiParticlesData>(data))
            Line(particles->radius);
    }

    // Called with an object that Add for scene objects has already numbered, so it must not call
    // Begin: that would report the light as repeated and skip its fields.
    void Add(const NiLight& light)
    {
        Line(light.GetAmbient(), light.GetDiffuse(), light.GetSpecular(), light.GetDimmer(), light.IsOn());
        if (const auto* point = NiDynamicCast<NiPointLight>(&light))
            Line(point->GetConstant(), point->GetLinear(), point->GetQuadratic());
        if (const auto* spot = NiDynamicCast<NiSpotLight>(&light))
            Line(spot->GetAngle(), spot->GetExponent());
    }

    // Numbers follow the order of meeting and not the addresses, so two equal trees in different
    // memory give the same text.
    std::unordered_map<const NiObject*, std::size_t> numbers;
};

std::string Describe(NiObject* object)
{
    // The object must be a scene object, as the cast is not checked. Updating to time 0 brings
    // both trees to the same moment before they are compared.
    auto* const root = NiDynamicCast<NiAVObject>(object);
    root->Update(0);
    return Description(*root).text;
}

bool Save(const std::string& fileName, NiObject* object)
{
    NiStream stream;
    stream.AddObject(object);
    return stream.Save(fileName);
}

// -- Tests ------------------------------------------------------------------------------------------------------------

TEST(Stream, ATreeOfEveryKindComesBackTheSame)
{
    const TestFolder folder;
    const NiPointer<NiNode> root = MakeEverything();
    const std::string before = Describe(root);
    ASSERT_TRUE(Save("all.nif", root));
    EXPECT_EQ(Describe(root), before); // saving changes nothing

    // The original tree is counted too and stays alive, so the number returns to this only if the
    // loaded tree goes with its stream.
    const int living = NiObject::GetLivingCount();
    {
        NiStream stream;
        // The file was saved in small letters: finding it must not depend on case.
        ASSERT_TRUE(stream.Load("ALL.nif")) << stream.GetError();
        ASSERT_EQ(stream.GetObjectCount(), 1);
        EXPECT_EQ(Describe(stream.GetObjectAt(0)), before);
        ASSERT_TRUE(Save("again.nif", stream.GetObjectAt(0)));
    }
    EXPECT_EQ(NiObject::GetLivingCount(), living);
    EXPECT_EQ(ReadFile("again.nif"), ReadFile("all.nif"));

    // In the background: small steps, the same outcome.
    NiStream stream;
    EXPECT_FALSE(stream.StartLoad("missing.nif"));
    ASSERT_TRUE(stream.StartLoad("all.nif"));
    // Starts at one because the last call, which returns false and ends the loop, is a step as
    // well.
    std::size_t polls = 1;
    for (; stream.Poll(); ++polls)
        EXPECT_EQ(stream.GetObjectCount(), 0);
    // Steps must average less than 1024 bytes: a file of 5000 bytes gives 4 here and so needs at
    // least five polls.
    EXPECT_GT(polls, ReadFile("all.nif")->size() / 1024);
    ASSERT_EQ(stream.GetObjectCount(), 1);
    EXPECT_EQ(Describe(stream.GetObjectAt(0)), before);
}

TEST(Stream, DamagedFilesAreRefusedOrSound)
{
    const TestFolder folder;
    // The tree is a temporary that is gone after this statement, so the count below does not
    // include it.
    ASSERT_TRUE(Save("broken.nif", MakeEverything()));
    const std::string sound = *ReadFile("broken.nif");
    const int living = NiObject::GetLivingCount();
    ReadDamaged("broken.nif", sound, sound.size() * 16, [] {
        NiStream stream;
        const bool loaded = stream.Load("broken.nif");
        // Loading has two outcomes: objects and no error text, or an error text and no objects.
        EXPECT_EQ(loaded, stream.GetError().empty());
        EXPECT_EQ(loaded, stream.GetObjectCount() > 0);
        // What was not refused can be used like any other model.
        for (int i = 0; i < stream.GetObjectCount(); ++i)
            if (auto* object = NiDynamicCast<NiAVObject>(stream.GetObjectAt(i))) {
                const NiPointer<NiObject> copy = object->Clone();
                object->Update(0.5f);
                object->UpdateProperties();
                // The ray runs along x at y = 0.5, z = 0.5. That lies within the triangle of
                // Corner, as 0.5 / 2 + 0.5 / 3 is about 0.42 and below 1, so picking gets as far
                // as the triangles of an intact shape.
                NiPick(object).PickObjects({-9, 0.5f, 0.5f}, {1, 0, 0});
            }
        return stream.GetError();
    });
    // A load that breaks off halfway must also free what it had already made.
    EXPECT_EQ(NiObject::GetLivingCount(), living);
}

TEST(Stream, ImagesAreFoundAndShared)
{
    const TestFolder folder;
    for (const char* name : {"model", "model/High", "shared"})
        CreateFolders(name);
    for (const char* name : {"model/High/hull.png", "shared/hull.png", "shared/glass.png", "model/own.png"})
        WriteImage(name);
    const NiPointer<NiNode> node = new NiNode;
    for (const char* name : {"x/hull.png", "glass.png", "own.png", "nowhere.png"}) {
        auto* const child = Hang<NiNode>(*node, name);
        child->AttachProperty(new NiTextureProperty(new NiImage(name)));
    }
    ASSERT_TRUE(Save("model/a.nif", node));
    const std::string before = NiStream::GetTexturePath();
    // The order counts: hull.png is in both folders and must come from the first. The capital in
    // "Shared" differs from the folder's name, and the name found keeps the spelling given here.
    // The file's own folder is not listed, yet own.png must be found there.
    NiStream::SetTexturePath("model/High;Shared");
    NiTextureMap images;
    const auto load = [&images] {
        NiStream stream;
        stream.SetTextureMap(&images);
        EXPECT_TRUE(stream.Load("model/a.nif"));
        std::vector<NiPointer<NiImage>> found;
        // Held by counted pointers, because the stream and its tree end with this call.
        for (const auto& child : NiDynamicCast<NiNode>(stream.GetObjectAt(0))->GetChildren())
            found.emplace_back(child->GetProperty<NiTextureProperty>()->GetImage());
        return found;
    };
    const auto first = load(), second = load();
    // Put back before the checks, so the path is restored whatever they find.
    NiStream::SetTexturePath(before);
    const char* const names[] = {"model/High/hull.png", "Shared/glass.png", "model/own.png", "nowhere.png"};
    for (std::size_t i = 0; i < 4; ++i) {
        EXPECT_EQ(first[i]->GetFileName(), names[i]);
        EXPECT_EQ(first[i]->GetPixels().empty(), i == 3);
        EXPECT_EQ(first[i] == second[i], i < 3); // a missing one may turn up later
    }
    // Two loads of four names leave three entries: the second load reuses the first one's images,
    // and the missing image is not kept.
    EXPECT_EQ(images.size(), 3u);
}

// An object of no registered class.
class Unknown : public NiExtraData {
    NI_CLASS(Unknown, NiExtraData)
};

class Holder : public NiExtraData {
    NI_CLASS(Holder, NiExtraData)
    NiPointer<NiObject> held;
    float number = 0;
    // The base class's fields come first, then the link, then the number.
    void Fields(NiStream& stream) override
    {
        NiExtraData::Fields(stream);
        stream.Link(held);
        stream.Values(number);
    }
};

TEST(Stream, WhatCannotBeSavedLeavesTheOldFile)
{
    const TestFolder folder;
    // Without this, each Holder would be refused for its class, and the other reasons would not be
    // tested.
    NiStream::RegisterLoaders<Holder>();
    const NiPointer<Holder> ring = new Holder, unknown = new Holder, endless = new Holder, deep = new Holder;
    ring->held = ring;
    unknown->held = new Unknown;
    endless->number = INFINITY;
    // Each pass puts a new holder between deep and what it held: deep, A, then deep, B, A. The
    // result is a chain of 2000 below deep.
    for (int i = 0; i < 2000; ++i) {
        const NiPointer<Holder> above = new Holder;
        above->held = deep->held;
        deep->held = above;
    }
    ASSERT_TRUE(Save("old.nif", new NiNode));
    const auto old = ReadFile("old.nif");
    for (const NiPointer<Holder>& bad : {ring, unknown, endless, deep}) {
        NiStream stream;
        stream.AddObject(bad);
        EXPECT_FALSE(stream.Save("old.nif"));
        EXPECT_NE(stream.GetError().find("\"old.nif\" was not written: "), std::string::npos) << stream.GetError();
    }
    // Compared after all four failures: none of them may have touched the bytes of the earlier
    // file.
    EXPECT_EQ(ReadFile("old.nif"), old);
    EXPECT_FALSE(Save("no such folder/a.nif", new NiNode));
    // Breaks the circle; an object that holds itself would never be freed.
    ring->held = nullptr;
}

} // namespace
