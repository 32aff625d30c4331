/*
 * Renders models off screen and pastes the pictures into one PNG sheet. DrawSheet opens a Studio,
 * loads the first file and chooses the layout by the nodes it finds: a person, a room, or
 * otherwise a ship with its coarser levels. The Studio keeps one scene with a camera, two lights
 * and the model shown, so it must be opened first and given a model before it can draw. Its
 * drawing methods set camera and light afresh, then share one path that updates the scene, renders
 * and reads the picture back. DrawView takes the same way for a single picture.
 */
#include "tools/models/Sheet.h"

#include "engine/animation/NiSkinController.h"
#include "engine/images/NiImage.h"
#include "engine/images/NiRawImageData.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiBone.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiLight.h"
#include "engine/scene/NiNode.h"
#include "models/ModelTree.h"
#include "models/RKModelManager.h"
#include "models/animation/RKAnimationManagerClass.h"
#include "platform/Window.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <span>

namespace sheet {

constexpr int WIDTH = 960, HEIGHT = 540;
constexpr NiPoint3 WINDOW{-0.5f, 0.9f, 0.6f}; // where the light comes from that people are seen by

// On the bridge some nodes say that all below them shines.
static void LightUpBridge(NiAVObject& object)
{
    // A match ends the descent here, as the call takes in the whole tree below the node.
    if (object.GetName().find("GlowAlpha") != std::string::npos)
        return ApplyGlowTextureInTree(&object);
    for (const NiPointer<NiAVObject>& child : object.GetChildren())
        if (child)
            LightUpBridge(*child);
}

// Returns null after printing the reason, so callers need only test the pointer. The name of the
// file is also what the model is asked for by.
static NiPointer<RKAnimNode> Load(const std::string& file)
{
    const NiPointer<RKAnimNode> model = g_kModelManager.CloneModel(file.c_str());
    if (!model) {
        std::fprintf(stderr, "%s holds no model.\n", file.c_str());
        return nullptr;
    }
    ApplyGlowTextureInTree(model, "_glow"); // as the game does: the skin's alpha says where a hull shines
    LightUpBridge(*model);
    return model;
}

// One picture's camera and light. The tables below fill it by position, so the order of the fields
// matters.
struct View {
    NiPoint3 from;
    float fill = 1;     // 1 = the whole model just fits
    float distance = 0; // from its centre; 0 = as suits the picture
    NiPoint3 sun{0.8f, 0.4f, 0.8f};
    float sunlight = 1, ambient = 0.1f;
    NiPoint3 up = NiPoint3::UNIT_Z;
};

// Holds the scene and what is shown in it. A model stays attached until Show is given another.
class Studio {
public:
    bool Open()
    {
        // The 0 leaves a driver that the environment already names in force. This must come before
        // the window is opened.
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        std::string error;
        window = Window::Open("models", WIDTH, HEIGHT, false, error);
        if (window)
            renderer = NiRenderer::Create(false, WIDTH, HEIGHT);
        // A failed window leaves the renderer null as well, so one test catches both; the window
        // tells which message to print.
        if (!renderer) {
            std::fprintf(stderr, "%s\n", window ? NiRenderer::GetLastError().c_str() : error.c_str());
            return false;
        }
        NiImage::SetMipMapDefault(true);
        scene->AttachChild(sun);
        scene->AttachChild(sky);
        scene->AttachChild(camera);
        sun->AttachAffectedNode(scene);
        sky->AttachAffectedNode(scene);
        camera->SetRenderer(renderer);
        camera->SetScene(scene);
        return true;
    }
    // The scene holds the camera as a child and the camera points back to the scene; this cuts the
    // ring before the members go.
    ~Studio() { camera->SetScene(nullptr); }

    // Makes the model the one that the other methods work on. The update must come before
    // CollectPlaces, which reads world transforms, and the old places are cleared so that they do
    // not widen the next view.
    void Show(RKAnimNode* model)
    {
        if (shown && shown != model)
            scene->DetachChild(shown);
        shown = model;
        scene->AttachChild(model);
        scene->Update(0);
        scene->UpdateProperties();
        places.clear();
        CollectPlaces(*model);
    }
    // Adds a part below the model shown, ties its skin to that model's bones, then runs Show again
    // so that the bound and the places take in the part.
    void ShowMore(RKAnimNode* model)
    {
        shown->AttachChild(model);
        FollowBones(*model);
        Show(shown);
    }
    float GetLength() const { return shown->GetWorldBound().radius * 2; }

    // From a place in a room towards another.
    NiPointer<NiRawImageData> DrawInside(const NiPoint3& eye, const NiPoint3& target, float slope)
    {
        camera->SetTranslation(eye);
        camera->LookAt(target, NiPoint3::UNIT_Z);
        // The sides are slopes, half the picture's extent at distance 1, here with 1 and 2000 as
        // the near and far planes.
        camera->SetFrustum({-slope * WIDTH / HEIGHT, slope * WIDTH / HEIGHT, slope, -slope, 1, 2000});
        // A room has its light baked in, so both lights are put out for it. People get the
        // window's light, anything else a plain sun.
        if (IsPerson())
            SetLight(WINDOW, 0.8f, 0.45f);
        else
            SetLight({0.8f, 0.4f, 0.8f}, IsRoom() ? 0.0f : 1.0f, IsRoom() ? 0.0f : 0.1f);
        return TakePicture();
    }
    // Has the figure move as the animation says, from now on.
    bool Play(const std::string& file)
    {
        // The path serves as the animation's name too, here and in the calls below.
        if (!g_kAnimationManager.LoadAnimation(file.c_str(), file.c_str()))
            return false;
        length = g_kAnimationManager.GetAnimationLength(file.c_str());
        return shown->UseAnimation(file.c_str(), true, 0, {});
    }
    float length = 0; // of the animation, in seconds

    bool IsPerson() const { return shown->GetObjectByName("Bip01"); }
    bool IsRoom() const { return shown->GetObjectByName("Dim Material"); }

    NiPointer<NiRawImageData> Draw(const View& view, float time = 0)
    {
        const NiBound& bound = shown->GetWorldBound();
        // Without a distance the camera stands four radii off, far enough that the whole bound
        // lies before it.
        const float away = view.distance > 0 ? view.distance : bound.radius * 4;
        camera->SetTranslation(bound.center + view.from.Unitized() * away);
        camera->LookAt(bound.center, view.up);
        // Fit reads the camera's world axes, which are stale until this update.
        camera->Update(0);
        // the game's own view, or one that the model fills
        const float slope = view.distance > 0 ? 0.41f * HEIGHT / 768 : Fit() * 1.04f / view.fill,
                    wide = slope * WIDTH / HEIGHT;
        // Near and far planes hug the bound: at four radii they lie at 2.9 and 5.1. The floor of a
        // hundredth of the distance keeps the near plane before the camera when it stands close to
        // the bound or within it.
        camera->SetFrustum({-wide, wide, slope, -slope, std::max(away - bound.radius * 1.1f, away * 0.01f),
                            away + bound.radius * 1.1f});
        SetLight(view.sun, view.sunlight, view.ambient);
        return TakePicture(time);
    }

private:
    void SetLight(const NiPoint3& from, float sunlight, float ambient)
    {
        sun->SetDiffuse(NiColor::WHITE * sunlight);
        sky->SetAmbient(NiColor::WHITE * ambient);
        // The light shines from the given place towards the origin, so its length does not matter.
        // The slanting vector only serves to find two axes square to the beam.
        const NiPoint3 shine = -from.Unitized(), side = shine.Cross({0.1f, 0.2f, 0.9f}).Unitized();
        sun->SetRotation({shine, side, shine.Cross(side)});
    }

    NiPointer<NiRawImageData> TakePicture(float time = 0)
    {
        // This also brings the camera's new place into its world transform, which DrawInside
        // leaves to it; so it must come before the frame begins.
        scene->Update(time);
        renderer->BeginFrame(camera);
        camera->Clear(NiRenderer::CLEAR_ALL);
        camera->Draw();
        renderer->EndFrame();
        renderer->Present();
        return renderer->TakePicture();
    }

    // Skins of a part that was added follow the bones of the first.
    void FollowBones(const NiAVObject& object)
    {
        // Bones are matched by name, looked up from the model shown. The part's own skeleton no
        // longer moves its skin once this is done.
        if (auto* const skin = object.FindController<NiSkinController>())
            for (int i = 0; i < skin->GetBoneCount(); ++i)
                skin->SetBone(i, NiDynamicCast<NiBone>(shown->GetObjectByName(skin->GetBone(i)->GetName())));
        for (const NiPointer<NiAVObject>& child : object.GetChildren())
            if (child)
                FollowBones(*child);
    }
    void CollectPlaces(const NiAVObject& object)
    {
        if (const auto* shape = NiDynamicCast<NiTriShape>(&object))
            for (const NiPoint3& p : shape->GetData()->GetVertices())
                places.push_back(shape->GetWorld().Apply(p));
        for (const NiPointer<NiAVObject>& child : object.GetChildren())
            if (child)
                CollectPlaces(*child);
    }
    // The slope of the narrowest view that holds every vertex.
    float Fit() const
    {
        float slope = 0;
        for (const NiPoint3& p : places) {
            const NiPoint3 q = p - camera->GetWorldLocation();
            const float depth = q.Dot(camera->GetWorldDirection());
            // Sideways slopes are scaled to the picture's height: a vertex 32 to the right at
            // depth 90 counts as 32 / 90 * 9 / 16 = 0.2. Depth must be positive, which the
            // distance of four radii in Draw sees to.
            slope = std::max({slope, std::abs(q.Dot(camera->GetWorldUp())) / depth,
                              std::abs(q.Dot(camera->GetWorldRight())) / depth * HEIGHT / WIDTH});
        }
        return slope;
    }

    // Members go in reverse order, so the scene and the renderer are released before the window
    // they draw in.
    std::unique_ptr<Window> window;
    NiPointer<NiRenderer> renderer;
    NiPointer<NiNode> scene{new NiNode};
    NiPointer<NiCamera> camera{new NiCamera};
    NiPointer<NiDirectionalLight> sun{new NiDirectionalLight};
    NiPointer<NiAmbientLight> sky{new NiAmbientLight};
    NiPointer<RKAnimNode> shown;
    // In world space and in the pose at the last Show; an animation that plays later does not
    // change them.
    std::vector<NiPoint3> places; // of its vertices
};

static void Paste(const NiRawImageData& from, NiRawImageData& sheet, int x, int y, int width = WIDTH,
                  int height = HEIGHT)
{
    // Cuts from the middle, where the model is: 240 by 180 starts at column 360 and row 180. Both
    // images are taken to have 4 bytes a pixel, and the cut must fit into the sheet at x and y.
    const int left = (WIDTH - width) / 2, top = (HEIGHT - height) / 2;
    for (int row = 0; row < height; ++row)
        std::memcpy(sheet.GetRow(y + row) + x * 4, from.GetRow(top + row) + left * 4,
                    static_cast<std::size_t>(width) * 4);
}

constexpr int ROWS = 4, STRIP = 180; // of two views each, and below them a strip of small ones

// The other files are parts of the same person, or a movement.
static bool AddParts(Studio& studio, std::span<const std::string> files)
{
    // The path decides what a file is. A movement that fails to load ends the sheet, while a part
    // that fails is reported by Load and passed over.
    for (const std::string& file : files)
        if (file.find("/animations/") != std::string::npos) {
            if (!studio.Play(file))
                return false;
        } else if (const NiPointer<RKAnimNode> part = Load(file)) {
            studio.ShowMore(part);
        }
    return true;
}

// The light stays at the window except in the seventh view, which looks from behind and moves the
// light there too.
constexpr View PERSON_VIEWS[ROWS * 2] = {
    {{0, 1, 0.05f}, 1, 0, WINDOW, 0.8f, 0.35f},
    {{0.6f, 0.75f, 0.1f}, 1, 0, WINDOW, 0.8f, 0.35f},
    {{-0.8f, 0.5f, 0.1f}, 1, 0, WINDOW, 0.8f, 0.35f},
    {{1, 0, 0}, 1, 0, WINDOW, 0.8f, 0.35f},
    {{0.1f, 1, 0}, 2.2f, 0, WINDOW, 0.8f, 0.35f},
    {{0.55f, 0.8f, 0}, 2.2f, 0, WINDOW, 0.8f, 0.35f},
    {{-0.3f, -1, 0.2f}, 1, 0, {0.5f, -0.9f, 0.6f}, 0.8f, 0.35f},
    {{0.3f, 0.9f, 0.6f}, 1, 0, WINDOW, 0.8f, 0.35f},
};
// The third view looks straight down, so it needs another up than z, which would lie along the
// line of sight. The sixth puts the sun out and leaves a trace of ambient light, so that what
// shines by itself stands out.
constexpr View SHIP_VIEWS[ROWS * 2] = {
    {{0.6f, 0.75f, 0.35f}},
    {{0.6f, -0.75f, 0.35f}, 1, 0, {0.9f, -0.3f, 0.8f}},
    {{0, 0, 1}, 1, 0, {0.5f, 0.4f, 0.9f}, 1, 0.1f, NiPoint3::UNIT_X},
    {{1, 0, 0}},
    {{0.6f, 0.6f, 0.4f}, 3},
    {{0.6f, 0.75f, 0.35f}, 1, 0, {}, 0, 0.01f},
    {{0.5f, -0.8f, 0.25f}, 3, 0, {0.9f, -0.3f, 0.8f}},
    {{0.6f, 0.75f, -0.5f}},
};

static void DrawViews(Studio& studio, const View (&views)[ROWS * 2], NiRawImageData& sheet)
{
    for (int i = 0; i < ROWS * 2; ++i)
        Paste(*studio.Draw(views[i]), sheet, i % 2 * WIDTH, i / 2 * HEIGHT);
}

// From the side, one moment after another.
static void DrawMovement(Studio& studio, NiRawImageData& sheet)
{
    constexpr int moments = ROWS * 4;
    for (int i = 0; i < moments; ++i) {
        // Sixteen moments from near the start to near the end: a length of 2 seconds gives 0.001
        // to 1.997. This keeps a looping movement from showing its first pose again at the end.
        const float time = 0.001f + studio.length * 0.998f * static_cast<float>(i) / (moments - 1);
        const NiPointer<NiRawImageData> moment = studio.Draw({{0.9f, 0.75f, 0.1f}, 0.9f, 0, WINDOW, 0.8f, 0.45f}, time);
        // Four to a row, each the middle half of a picture, 480 wide.
        Paste(*moment, sheet, i % 4 * WIDTH / 2, i / 4 * HEIGHT, WIDTH / 2, HEIGHT);
    }
}

// From the captain's place all round, and the furniture.
static void DrawRoom(Studio& studio, NiRawImageData& sheet)
{
    constexpr NiPoint3 captain{0, 95, 66};
    const struct {
        NiPoint3 eye, target;
        float slope;
    } views[ROWS * 2] = {
        {captain, {0, -190, 66}, 0.45f},           {captain, {-190, -60, 60}, 0.5f},
        {captain, {190, -60, 60}, 0.5f},           {captain, {40, 400, 60}, 0.6f},
        {{150, 140, 110}, {-60, -120, 30}, 0.6f},  {{0, -40, 60}, {0, -130, 10}, 0.5f},
        {{-118, -80, 66}, {-118, -140, 40}, 0.5f}, {{0, -160, 60}, {0, 100, 90}, 0.7f},
    };
    for (int i = 0; i < ROWS * 2; ++i)
        Paste(*studio.DrawInside(views[i].eye, views[i].target, views[i].slope), sheet, i % 2 * WIDTH, i / 2 * HEIGHT);
}

// Each change of level as the player sees it, before and after, at one distance; then the ship as small as its class
// must still be known.
static bool DrawStrip(Studio& studio, const std::vector<std::string>& levels, NiRawImageData& sheet)
{
    constexpr float changes[] = {5, 18}; // in lengths of the model: there the next level takes over
    int x = 0;
    const auto draw = [&](const View& view, int width, int height) {
        Paste(*studio.Draw(view), sheet, x, HEIGHT * ROWS, width, height);
        x += width;
    };
    for (std::size_t level = 0; level < levels.size(); ++level) {
        const NiPointer<RKAnimNode> model = Load(levels[level]);
        if (!model)
            return false;
        studio.Show(model);
        // A level is drawn at the change that brings it and at the one that ends it. For level 0
        // the subtraction wraps to a huge number, which the first test rejects. Three levels give
        // four pictures: 0 at 5 lengths, 1 at 5 and 18, 2 at 18.
        for (const std::size_t change : {level - 1, level})
            if (change < std::size(changes) && change + 1 < levels.size())
                draw({{0.6f, 0.75f, 0.35f}, 1, changes[change] * studio.GetLength()}, 240, STRIP);
    }
    studio.Show(Load(levels[0]));
    // The fill of 64 / 960 leaves the model at most about 62 pixels wide and 35 high, so a cut of
    // 80 by 80 holds it.
    for (const NiPoint3& from : {NiPoint3(0.6f, 0.75f, 0.35f), NiPoint3(1, 0, 0.1f), NiPoint3(0.5f, -0.8f, 0.3f)})
        draw({from, 64.0f / WIDTH}, 80, 80);
    return true;
}

} // namespace sheet

bool DrawSheet(const std::string& picture, const std::vector<std::string>& models)
{
    using namespace sheet;
    // The studio must be open before a model is loaded, and it outlives the pointers declared
    // after it. The list of models must not be empty, as the first is read at once.
    Studio studio;
    const NiPointer<RKAnimNode> model = studio.Open() ? Load(models[0]) : nullptr;
    if (!model)
        return false;
    studio.Show(model);
    const NiPointer<NiRawImageData> sheet(
        new NiRawImageData(NiRawImageData::FORMAT_RGB, WIDTH * 2, HEIGHT * ROWS + STRIP));
    // Parts of the sheet that no picture covers stay black, such as the rest of the strip.
    std::memset(sheet->GetRow(0), 0,
                static_cast<std::size_t>(sheet->GetRowStride()) * static_cast<std::size_t>(sheet->GetHeight()));
    if (studio.IsPerson()) {
        if (!AddParts(studio, std::span(models).subspan(1)))
            return false;
        // A length above 0 means that one of the files was a movement; it then takes the place of
        // the still views.
        if (studio.length > 0)
            DrawMovement(studio, *sheet);
        else
            DrawViews(studio, PERSON_VIEWS, *sheet);
    } else if (studio.IsRoom()) {
        DrawRoom(studio, *sheet);
    } else {
        DrawViews(studio, SHIP_VIEWS, *sheet);
        if (!DrawStrip(studio, models, *sheet))
            return false;
    }
    return sheet->WritePng(picture);
}

bool DrawView(const std::string& picture, const std::string& file, const NiPoint3& eye, const NiPoint3& target)
{
    sheet::Studio studio;
    const NiPointer<RKAnimNode> model = studio.Open() ? sheet::Load(file) : nullptr;
    if (!model)
        return false;
    studio.Show(model);
    return studio.DrawInside(eye, target, 0.4f)->WritePng(picture);
}
