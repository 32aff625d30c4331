#include "tools/models/Sheet.h"

#include "engine/NiCamera.h"
#include "engine/NiImage.h"
#include "engine/NiLight.h"
#include "engine/NiNode.h"
#include "engine/NiRawImageData.h"
#include "engine/NiRenderer.h"
#include "engine/NiStream.h"
#include "engine/NiTriShape.h"
#include "platform/Window.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>

namespace sheet {

constexpr int WIDTH = 960, HEIGHT = 540;

// What the ship's own code does to a hull: its skin's alpha says where it shines.
void LightUp(NiAVObject& object)
{
    if (auto* const texture = object.GetProperty<NiTextureProperty>(); texture && texture->GetImage()->GetFileName().find("_glow") != std::string::npos) {
        auto* const maps = new NiMultiTextureProperty;
        maps->maps[NiMultiTextureProperty::GLOW_ALPHA].image = texture->GetImage();
        object.AttachProperty(maps);
    }
    for (const NiPointer<NiAVObject>& child : object.GetChildren())
        if (child)
            LightUp(*child);
}

NiPointer<NiAVObject> Load(const std::string& file)
{
    const std::string folder = file.substr(0, file.rfind('/') + 1);
    NiStream::SetTexturePath(folder + "High/");
    NiStream stream;
    if (!stream.Load(file) || !NiDynamicCast<NiAVObject>(stream.GetObjectAt(0))) {
        std::fprintf(stderr, "%s\n", stream.GetError().c_str());
        return nullptr;
    }
    NiPointer<NiAVObject> model(NiDynamicCast<NiAVObject>(stream.GetObjectAt(0)));
    LightUp(*model);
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

    void Show(NiAVObject* model)
    {
        if (shown)
            scene->DetachChild(shown);
        shown = model;
        scene->AttachChild(model);
        scene->Update(0);
        scene->UpdateProperties();
        places.clear();
        CollectPlaces(*model);
    }
    float GetLength() const { return shown->GetWorldBound().radius * 2; }

    NiPointer<NiRawImageData> Draw(const View& view)
    {
        const NiBound& bound = shown->GetWorldBound();
        const float away = view.distance > 0 ? view.distance : bound.radius * 4;
        camera->SetTranslation(bound.center + view.from.Unitized() * away);
        camera->LookAt(bound.center, view.up);
        camera->Update(0);
        // the game's own view, or one that the model fills
        const float slope = view.distance > 0 ? 0.41f * HEIGHT / 768 : Fit() * 1.04f / view.fill, wide = slope * WIDTH / HEIGHT;
        camera->SetFrustum({-wide, wide, slope, -slope, std::max(away - bound.radius * 1.1f, away * 0.01f), away + bound.radius * 1.1f});
        sun->SetDiffuse(NiColor::WHITE * view.sunlight);
        sky->SetAmbient(NiColor::WHITE * view.ambient);
        const NiPoint3 shine = -view.sun.Unitized(), side = shine.Cross({0.1f, 0.2f, 0.9f}).Unitized();
        sun->SetRotation({shine, side, shine.Cross(side)});
        scene->Update(0);
        renderer->BeginFrame(camera);
        camera->Clear(NiRenderer::CLEAR_ALL);
        camera->Draw();
        renderer->EndFrame();
        renderer->Present();
        return renderer->TakePicture();
    }

private:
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
            slope = std::max({slope, std::abs(q.Dot(camera->GetWorldUp())) / depth, std::abs(q.Dot(camera->GetWorldRight())) / depth * HEIGHT / WIDTH});
        }
        return slope;
    }

    std::unique_ptr<Window> window;
    NiPointer<NiRenderer> renderer;
    NiPointer<NiNode> scene{new NiNode};
    NiPointer<NiCamera> camera{new NiCamera};
    NiPointer<NiDirectionalLight> sun{new NiDirectionalLight};
    NiPointer<NiAmbientLight> sky{new NiAmbientLight};
    NiPointer<NiAVObject> shown;
    std::vector<NiPoint3> places; // of its vertices
};

void Paste(const NiRawImageData& from, NiRawImageData& sheet, int x, int y, int width = WIDTH, int height = HEIGHT)
{
    const int left = (WIDTH - width) / 2, top = (HEIGHT - height) / 2;
    for (int row = 0; row < height; ++row)
        std::memcpy(sheet.GetRow(y + row) + x * 4, from.GetRow(top + row) + left * 4, static_cast<std::size_t>(width) * 4);
}

} // namespace sheet

bool DrawSheet(const std::string& picture, const std::vector<std::string>& models)
{
    using namespace sheet;
    Studio studio;
    if (!studio.Open())
        return false;
    constexpr View views[] = {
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
    constexpr int rows = std::size(views) / 2, tile = 240, strip = 180;
    const NiPointer<NiRawImageData> sheet(new NiRawImageData(NiRawImageData::FORMAT_RGB, WIDTH * 2, HEIGHT * rows + strip));
    std::memset(sheet->GetRow(0), 0, static_cast<std::size_t>(sheet->GetRowStride()) * static_cast<std::size_t>(sheet->GetHeight()));
    int x = 0;
    for (std::size_t level = 0; level < models.size(); ++level) {
        const NiPointer<NiAVObject> model = Load(models[level]);
        if (!model)
            return false;
        studio.Show(model);
        if (level == 0)
            for (int i = 0; i < rows * 2; ++i)
                Paste(*studio.Draw(views[i]), *sheet, i % 2 * WIDTH, i / 2 * HEIGHT);
        // The strip shows each change as the player sees it: before and after, at one distance.
        for (const std::size_t change : {level - 1, level})
            if (change < std::size(changes) && change + 1 < models.size()) {
                Paste(*studio.Draw({{0.6f, 0.75f, 0.35f}, 1, changes[change] * studio.GetLength()}), *sheet, x, HEIGHT * rows, tile, strip);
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
