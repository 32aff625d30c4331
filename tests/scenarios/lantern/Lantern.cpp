// A lantern turns, once every four seconds, and hums for a while. What is seen and heard is what must come out, and a
// second program sees the same as the first.

#include "engine/animation/NiKeyframeController.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiLight.h"
#include "engine/scene/NiNode.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/Window.h"
#include "platform/audio/AudioClip.h"
#include "platform/audio/AudioDevice.h"
#include "platform/audio/AudioSource.h"
#include "tests/platform/SilentDevice.h"
#include "tests/stage/Director.h"
#include "tests/stage/Stage.h"

#include <numbers>
#include <stdexcept>

namespace lantern {

// Eight panes, each in its own colour, around the middle.
static NiPointer<NiTriShape> MakeGlass()
{
    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    for (int pane = 0; pane < 8; ++pane) {
        const float x = pane & 1 ? 1.0f : -1.0f, y = pane & 2 ? 1.0f : -1.0f, z = pane & 4 ? 1.0f : -1.0f;
        const auto first = static_cast<std::uint16_t>(arrays.vertices.size());
        const auto second = static_cast<std::uint16_t>(first + 1), third = static_cast<std::uint16_t>(first + 2);
        arrays.vertices.insert(arrays.vertices.end(), {{x, 0, 0}, {0, y, 0}, {0, 0, z}});
        NiPoint3 normal(x, y, z);
        normal.Unitize();
        arrays.normals.insert(arrays.normals.end(), 3, normal);
        arrays.colors.insert(arrays.colors.end(), 3, {0.6f + 0.4f * x, 0.6f + 0.4f * y, 0.6f + 0.4f * z, 1});
        triangles.push_back(x * y * z > 0 ? NiTriangle{{first, second, third}} : NiTriangle{{first, third, second}});
    }
    NiPointer<NiTriShape> glass = new NiTriShape(std::move(arrays), std::move(triangles));
    glass->AttachProperty(new NiVertexColorProperty(NiVertexColorProperty::SOURCE_AMB_DIFF));
    return glass;
}

static NiPointer<NiKeyframeController> MakeTurning()
{
    const NiPointer<NiKeyframeData> data = new NiKeyframeData;
    for (int quarter = 0; quarter <= 4; ++quarter) {
        const float angle = static_cast<float>(quarter) * std::numbers::pi_v<float> / 2;
        data->rotations.push_back({static_cast<float>(quarter), NiQuaternion::FromAngleAxis(angle, NiPoint3::UNIT_Z)});
    }
    NiPointer<NiKeyframeController> turning = new NiKeyframeController;
    turning->SetData(data);
    turning->Start();
    return turning;
}

// The lantern hangs before a camera in an open window.
class Room {
public:
    Room() : scene(new NiNode), camera(new NiCamera)
    {
        const auto glass = MakeGlass();
        scene->AttachChild(glass);
        MakeTurning()->SetTarget(glass);
        const NiPointer<NiDirectionalLight> light = new NiDirectionalLight;
        light->SetRotation(NiMatrix3({0.6f, 0.8f, 0}, {-0.8f, 0.6f, 0}, {0, 0, 1}));
        light->SetAmbient({0.2f, 0.2f, 0.2f});
        light->AttachAffectedNode(scene);
        scene->AttachChild(light);
        scene->UpdateProperties();

        std::string error;
        window = Window::Open("Lantern", 320, 240, false, error);
        renderer = NiRenderer::Create(false, 320, 240);
        if (!renderer)
            throw std::runtime_error(error + NiRenderer::GetLastError());
        renderer->SetBackgroundColor({0.05f, 0.05f, 0.15f});
        camera->SetRenderer(renderer);
        camera->SetScene(scene);
        camera->SetFrustum({-0.4f, 0.4f, 0.3f, -0.3f, 1, 100});
        camera->SetTranslation({0, -5, 1});
        camera->LookAt({}, NiPoint3::UNIT_Z);
    }

    void Draw() const
    {
        const auto now = static_cast<float>(Clock::Seconds());
        scene->Update(now);
        camera->Update(now);
        camera->Clear(NiRenderer::CLEAR_ALL);
        renderer->BeginFrame(camera);
        camera->Draw();
        renderer->EndFrame();
        renderer->Present();
    }

private:
    std::unique_ptr<Window> window;
    NiPointer<NiRenderer> renderer;
    NiPointer<NiNode> scene;
    NiPointer<NiCamera> camera;
};

static Play TurnAndHum(Stage& stage)
{
    const Room room;
    AudioDevice::Open(44100);
    WriteTone("hum.wav", PLAIN_WAV, 0.5, {440});
    AudioSource hum;
    hum.Load(AudioClip::Load("hum.wav", false));
    Picture start;
    for (int tick = 0; tick <= 4 * 32; ++tick) {
        room.Draw();
        const Picture picture = stage.TakePicture();
        if (tick == 0)
            start = picture;
        if (tick == 10)
            stage.Expect(picture, "lantern");
        if (tick == 32)
            hum.Play();
        if (tick == 100)
            stage.Keep(picture, "later");
        if (tick % 32 == 0)
            stage.Log(
                Format("%.3f %s", Clock::Seconds(), picture.CountDifferences(start) ? "turned" : "as at the start"));
        co_yield 1;
    }
    const SoundTrack& sound = stage.GetSound();
    for (const double time : {0.5, 1.25, 2.0})
        stage.Log(Format("%.3f hum %.2f", time, sound.GetLevel(440, SoundTrack::LEFT, time)));
    AudioDevice::Close();
}
static const CompiledPart turnAndHum("lantern", "first", TurnAndHum);

static Play TurnOn(Stage& stage)
{
    const Room room;
    room.Draw();
    const int differences = stage.TakePicture().CountDifferences(stage.GetKept("later"));
    stage.Log(Format("%.3f %s", Clock::Seconds(), differences ? "looks different" : "looks the same"));
    co_return;
}
static const CompiledPart turnOn("lantern", "second", TurnOn);

static Play Direct(Director& director)
{
    const Program& first = director.Start("first");
    co_yield Wait([&] { return first.HasEnded(); }, 10.0);
    // The light falls the same way when the lantern has turned once more.
    co_yield 7.125 - Clock::Seconds();
    director.Start("second");
}
static const CompiledPart direct("lantern", Direct);

} // namespace lantern
