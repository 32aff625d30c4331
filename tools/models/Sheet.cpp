#include "tools/models/Sheet.h"

#include "engine/NiCamera.h"
#include "engine/NiImage.h"
#include "engine/NiLight.h"
#include "engine/NiNode.h"
#include "engine/NiRawImageData.h"
#include "engine/NiRenderer.h"
#include "engine/NiStream.h"
#include "platform/Window.h"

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
    float fill = 1; // 1 = the whole model fits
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
    }

    NiPointer<NiRawImageData> Draw(const View& view)
    {
        const NiBound& bound = shown->GetWorldBound();
        constexpr float away = 4; // radii
        camera->SetTranslation(bound.center + view.from.Unitized() * (bound.radius * away));
        camera->LookAt(bound.center, view.up);
        const float slope = 0.17f / view.fill, wide = slope * WIDTH / HEIGHT;
        camera->SetFrustum({-wide, wide, slope, -slope, bound.radius * 0.5f, bound.radius * 8});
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
    std::unique_ptr<Window> window;
    NiPointer<NiRenderer> renderer;
    NiPointer<NiNode> scene{new NiNode};
    NiPointer<NiCamera> camera{new NiCamera};
    NiPointer<NiDirectionalLight> sun{new NiDirectionalLight};
    NiPointer<NiAmbientLight> sky{new NiAmbientLight};
    NiPointer<NiAVObject> shown;
};

void Paste(const NiRawImageData& from, NiRawImageData& sheet, int column, int row)
{
    for (int y = 0; y < HEIGHT; ++y)
        std::memcpy(sheet.GetRow(row * HEIGHT + y) + column * WIDTH * 4, from.GetRow(y), WIDTH * 4);
}

} // namespace sheet

bool DrawSheet(const std::string& picture, const std::vector<std::string>& models)
{
    using namespace sheet;
    Studio studio;
    if (!studio.Open())
        return false;
    const View views[] = {
        {{0.6f, 0.75f, 0.35f}},
        {{0.6f, -0.75f, 0.35f}, 1, {0.9f, -0.3f, 0.8f}},
        {{0, 0, 1}, 1, {0.5f, 0.4f, 0.9f}, 1, 0.1f, NiPoint3::UNIT_X},
        {{1, 0, 0}},
        {{0.6f, 0.6f, 0.4f}, 2.6f},
        {{0.6f, 0.75f, 0.35f}, 1, {}, 0, 0.01f},
        {{0.5f, -0.8f, 0.25f}, 2.4f, {0.9f, -0.3f, 0.8f}},
        {{0.6f, 0.75f, -0.5f}, 1.2f},
    };
    const int rows = (static_cast<int>(std::size(views) + models.size()) + 1) / 2;
    const NiPointer<NiRawImageData> sheet(new NiRawImageData(NiRawImageData::FORMAT_RGB, WIDTH * 2, HEIGHT * rows));
    std::memset(sheet->GetRow(0), 0, static_cast<std::size_t>(sheet->GetRowStride()) * static_cast<std::size_t>(sheet->GetHeight()));
    int place = 0;
    const auto add = [&](const View& view) {
        Paste(*studio.Draw(view), *sheet, place % 2, place / 2);
        ++place;
    };
    for (std::size_t i = 0; i < models.size(); ++i) {
        const NiPointer<NiAVObject> model = Load(models[i]);
        if (!model)
            return false;
        studio.Show(model);
        if (i == 0)
            for (const View& view : views)
                add(view);
        else
            add({{0.6f, 0.75f, 0.35f}});
    }
    return sheet->WritePng(picture);
}
