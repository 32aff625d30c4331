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

namespace sheet {

constexpr int WIDTH = 960, HEIGHT = 540;
constexpr NiPoint3 WINDOW{-0.5f, 0.9f, 0.6f}; // where the light comes from that people are seen by

// On the bridge some nodes say that all below them shines.
void LightUpBridge(NiAVObject& object)
{
    if (object.GetName().find("GlowAlpha") != std::string::npos)
        return ApplyGlowTextureInTree(&object);
    for (const NiPointer<NiAVObject>& child : object.GetChildren())
        if (child)
            LightUpBridge(*child);
}

NiPointer<RKAnimNode> Load(const std::string& file)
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

struct View {
    NiPoint3 from;
    float fill = 1;     // 1 = the whole model just fits
    float distance = 0; // from its centre; 0 = as suits the picture
    NiPoint3 sun{0.8f, 0.4f, 0.8f};
    float sunlight = 1, ambient = 0.1f;
    NiPoint3 up = NiPoint3::UNIT_Z;
};

class Studio {
public:
    bool Open()
    {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        std::string error;
        window = Window::Open("models", WIDTH, HEIGHT, false, error);
        if (window)
            renderer = NiRenderer::Create(false, WIDTH, HEIGHT);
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
    ~Studio() { camera->SetScene(nullptr); }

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
        camera->SetFrustum({-slope * WIDTH / HEIGHT, slope * WIDTH / HEIGHT, slope, -slope, 1, 2000});
        if (IsPerson())
            SetLight(WINDOW, 0.8f, 0.45f);
        else
            SetLight({0.8f, 0.4f, 0.8f}, IsRoom() ? 0.0f : 1.0f, IsRoom() ? 0.0f : 0.1f);
        return TakePicture();
    }
    // Has the figure move as the animation says, from now on.
    bool Play(const std::string& file)
    {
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
        const float away = view.distance > 0 ? view.distance : bound.radius * 4;
        camera->SetTranslation(bound.center + view.from.Unitized() * away);
        camera->LookAt(bound.center, view.up);
        camera->Update(0);
        // the game's own view, or one that the model fills
        const float slope = view.distance > 0 ? 0.41f * HEIGHT / 768 : Fit() * 1.04f / view.fill,
                    wide = slope * WIDTH / HEIGHT;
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
        const NiPoint3 shine = -from.Unitized(), side = shine.Cross({0.1f, 0.2f, 0.9f}).Unitized();
        sun->SetRotation({shine, side, shine.Cross(side)});
    }

    NiPointer<NiRawImageData> TakePicture(float time = 0)
    {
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
            slope = std::max({slope, std::abs(q.Dot(camera->GetWorldUp())) / depth,
                              std::abs(q.Dot(camera->GetWorldRight())) / depth * HEIGHT / WIDTH});
        }
        return slope;
    }

    std::unique_ptr<Window> window;
    NiPointer<NiRenderer> renderer;
    NiPointer<NiNode> scene{new NiNode};
    NiPointer<NiCamera> camera{new NiCamera};
    NiPointer<NiDirectionalLight> sun{new NiDirectionalLight};
    NiPointer<NiAmbientLight> sky{new NiAmbientLight};
    NiPointer<RKAnimNode> shown;
    std::vector<NiPoint3> places; // of its vertices
};

void Paste(const NiRawImageData& from, NiRawImageData& sheet, int x, int y, int width = WIDTH, int height = HEIGHT)
{
    const int left = (WIDTH - width) / 2, top = (HEIGHT - height) / 2;
    for (int row = 0; row < height; ++row)
        std::memcpy(sheet.GetRow(y + row) + x * 4, from.GetRow(top + row) + left * 4,
                    static_cast<std::size_t>(width) * 4);
}

} // namespace sheet

bool DrawSheet(const std::string& picture, const std::vector<std::string>& models)
{
    using namespace sheet;
    Studio studio;
    if (!studio.Open())
        return false;
    constexpr View people[] = {
        {{0, 1, 0.05f}, 1, 0, WINDOW, 0.8f, 0.35f},
        {{0.6f, 0.75f, 0.1f}, 1, 0, WINDOW, 0.8f, 0.35f},
        {{-0.8f, 0.5f, 0.1f}, 1, 0, WINDOW, 0.8f, 0.35f},
        {{1, 0, 0}, 1, 0, WINDOW, 0.8f, 0.35f},
        {{0.1f, 1, 0}, 2.2f, 0, WINDOW, 0.8f, 0.35f},
        {{0.55f, 0.8f, 0}, 2.2f, 0, WINDOW, 0.8f, 0.35f},
        {{-0.3f, -1, 0.2f}, 1, 0, {0.5f, -0.9f, 0.6f}, 0.8f, 0.35f},
        {{0.3f, 0.9f, 0.6f}, 1, 0, WINDOW, 0.8f, 0.35f},
    };
    constexpr View ships[] = {
        {{0.6f, 0.75f, 0.35f}},
        {{0.6f, -0.75f, 0.35f}, 1, 0, {0.9f, -0.3f, 0.8f}},
        {{0, 0, 1}, 1, 0, {0.5f, 0.4f, 0.9f}, 1, 0.1f, NiPoint3::UNIT_X},
        {{1, 0, 0}},
        {{0.6f, 0.6f, 0.4f}, 3},
        {{0.6f, 0.75f, 0.35f}, 1, 0, {}, 0, 0.01f},
        {{0.5f, -0.8f, 0.25f}, 3, 0, {0.9f, -0.3f, 0.8f}},
        {{0.6f, 0.75f, -0.5f}},
    };
    constexpr float changes[] = {5, 18}; // in lengths of the model: there the next level takes over
    constexpr int rows = std::size(ships) / 2, tile = 240, strip = 180;
    const NiPointer<NiRawImageData> sheet(
        new NiRawImageData(NiRawImageData::FORMAT_RGB, WIDTH * 2, HEIGHT * rows + strip));
    std::memset(sheet->GetRow(0), 0,
                static_cast<std::size_t>(sheet->GetRowStride()) * static_cast<std::size_t>(sheet->GetHeight()));
    int x = 0;
    for (std::size_t level = 0; level < models.size(); ++level) {
        const NiPointer<RKAnimNode> model = Load(models[level]);
        if (!model)
            return false;
        studio.Show(model);
        if (studio.IsPerson()) // the other files are parts of the same person
            for (std::size_t i = 1; i < models.size(); ++i) {
                if (models[i].find("/animations/") != std::string::npos) {
                    if (!studio.Play(models[i]))
                        return false;
                } else if (const NiPointer<RKAnimNode> more = Load(models[i])) {
                    studio.ShowMore(more);
                }
            }
        if (studio.length > 0) { // one movement, from the side
            constexpr int moments = 16;
            for (int i = 0; i < moments; ++i) {
                const NiPointer<NiRawImageData> moment =
                    studio.Draw({{0.9f, 0.75f, 0.1f}, 0.9f, 0, WINDOW, 0.8f, 0.45f},
                                0.001f + studio.length * 0.998f * static_cast<float>(i) / (moments - 1));
                Paste(*moment, *sheet, i % 4 * WIDTH / 2, i / 4 * HEIGHT, WIDTH / 2, HEIGHT);
            }
            return sheet->WritePng(picture);
        }
        if (studio.IsRoom()) { // from the captain's place all round, and the furniture
            constexpr NiPoint3 captain{0, 95, 66};
            const struct {
                NiPoint3 eye, target;
                float slope;
            } looks[] = {
                {captain, {0, -190, 66}, 0.45f},           {captain, {-190, -60, 60}, 0.5f},
                {captain, {190, -60, 60}, 0.5f},           {captain, {40, 400, 60}, 0.6f},
                {{150, 140, 110}, {-60, -120, 30}, 0.6f},  {{0, -40, 60}, {0, -130, 10}, 0.5f},
                {{-118, -80, 66}, {-118, -140, 40}, 0.5f}, {{0, -160, 60}, {0, 100, 90}, 0.7f},
            };
            for (int i = 0; i < rows * 2; ++i)
                Paste(*studio.DrawInside(looks[i].eye, looks[i].target, looks[i].slope), *sheet, i % 2 * WIDTH,
                      i / 2 * HEIGHT);
            return sheet->WritePng(picture);
        }
        if (level == 0)
            for (int i = 0; i < rows * 2; ++i)
                Paste(*studio.Draw(studio.IsPerson() ? people[i] : ships[i]), *sheet, i % 2 * WIDTH, i / 2 * HEIGHT);
        if (studio.IsPerson())
            return sheet->WritePng(picture);
        // The strip shows each change as the player sees it: before and after, at one distance.
        for (const std::size_t change : {level - 1, level})
            if (change < std::size(changes) && change + 1 < models.size()) {
                Paste(*studio.Draw({{0.6f, 0.75f, 0.35f}, 1, changes[change] * studio.GetLength()}), *sheet, x,
                      HEIGHT * rows, tile, strip);
                x += tile;
            }
    }
    // As small as a class must still be known.
    studio.Show(Load(models[0]));
    for (const NiPoint3& from : {NiPoint3(0.6f, 0.75f, 0.35f), NiPoint3(1, 0, 0.1f), NiPoint3(0.5f, -0.8f, 0.3f)}) {
        Paste(*studio.Draw({from, 64.0f / WIDTH}), *sheet, x, HEIGHT * rows, 80, 80);
        x += 80;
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
