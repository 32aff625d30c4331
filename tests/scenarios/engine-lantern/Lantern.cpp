// A lantern turns for a minute, once every four seconds. Halfway the window is closed, as for another display mode, and
// the renderer is made anew twice. Nothing of it may show in the pictures, and nothing may be left at the end.

#include "engine/NiCamera.h"
#include "engine/NiKeyframeController.h"
#include "engine/NiLight.h"
#include "engine/NiNode.h"
#include "engine/NiRenderer.h"
#include "engine/NiTriShape.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/Window.h"
#include "tests/stage/Stage.h"

#include <numbers>
#include <stdexcept>

namespace lantern {

// Eight panes, each in its own colour, around the middle.
NiPointer<NiTriShape> MakeGlass()
{
    // The panes form an octahedron. They share no corners, because each needs its own normal and
    // colour at all three: 24 vertices for 8 triangles.
    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    for (int pane = 0; pane < 8; ++pane) {
        // Each bit of the number picks the side of one axis: pane 5 is binary 101, so x = 1, y =
        // -1, z = 1.
        const float x = pane & 1 ? 1.0f : -1.0f, y = pane & 2 ? 1.0f : -1.0f, z = pane & 4 ? 1.0f : -1.0f;
        // The index of the pane's first corner, three for each pane before it: pane 3 has the
        // corners 9, 10 and 11.
        const auto first = static_cast<std::uint16_t>(arrays.vertices.size());
        const auto second = static_cast<std::uint16_t>(first + 1), third = static_cast<std::uint16_t>(first + 2);
        arrays.vertices.insert(arrays.vertices.end(), {{x, 0, 0}, {0, y, 0}, {0, 0, z}});
        NiPoint3 normal(x, y, z);
        normal.Unitize();
        arrays.normals.insert(arrays.normals.end(), 3, normal);
        // A channel is 1 on the positive side and 0.2 on the negative one, so pane 5 is {1, 0.2,
        // 1}.
        arrays.colors.insert(arrays.colors.end(), 3, {0.6f + 0.4f * x, 0.6f + 0.4f * y, 0.6f + 0.4f * z, 1});
        // Mirroring one axis reverses the order of the corners as seen from outside. The product
        // is negative after an odd number of mirrorings, and swapping two corners then turns the
        // pane's front outwards again.
        triangles.push_back(x * y * z > 0 ? NiTriangle{{first, second, third}} : NiTriangle{{first, third, second}});
    }
    NiPointer<NiTriShape> glass = new NiTriShape(std::move(arrays), std::move(triangles));
    glass->AttachProperty(new NiVertexColorProperty(NiVertexColorProperty::SOURCE_AMB_DIFF));
    return glass;
}

// Five keys, one second and 90 degrees apart. Steps below 180 degrees leave no doubt about the
// direction of the turn, and the key at 4 s has the same attitude as the one at 0 s, so the motion
// can repeat without a jump.
NiPointer<NiKeyframeController> MakeTurning()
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

// The scene and the camera are built once and need no window. Window and renderer can be replaced
// under them, which is what the scenario tries.
struct Room {
    Room() : scene(new NiNode), camera(new NiCamera)
    {
        const auto glass = MakeGlass();
        scene->AttachChild(glass);
        // No pointer to the controller is kept here; it lives on through its target.
        MakeTurning()->SetTarget(glass);
        const NiPointer<NiDirectionalLight> light = new NiDirectionalLight;
        // 0.6 and 0.8 make rows of length one (0.36 + 0.64), so this is a pure rotation.
        light->SetRotation(NiMatrix3({0.6f, 0.8f, 0}, {-0.8f, 0.6f, 0}, {0, 0, 1}));
        light->SetAmbient({0.2f, 0.2f, 0.2f});
        light->AttachAffectedNode(scene);
        scene->AttachChild(light);
        scene->UpdateProperties();
        camera->SetScene(scene);
        // 0.8 wide and 0.6 high, the same 4 to 3 as the window of 320 x 240, so nothing is
        // stretched.
        camera->SetFrustum({-0.4f, 0.4f, 0.3f, -0.3f, 1, 100});
        camera->SetTranslation({0, -5, 1});
        camera->LookAt({}, NiPoint3::UNIT_Z);
    }

    void OpenWindow()
    {
        std::string error;
        window = Window::Open("Lantern", 320, 240, false, error);
        if (!window)
            throw std::runtime_error(error);
        MakeRenderer();
    }
    void MakeRenderer()
    {
        // The camera and this room both let go of the old renderer before the new one is created.
        // Assigning the new one directly would keep the old one alive while its successor is being
        // made.
        camera->SetRenderer(nullptr);
        renderer = nullptr;
        renderer = NiRenderer::Create(false, 320, 240);
        if (!renderer)
            throw std::runtime_error(NiRenderer::GetLastError());
        renderer->SetBackgroundColor({0.05f, 0.05f, 0.15f});
        camera->SetRenderer(renderer);
    }
    void CloseWindow()
    {
        // The renderer goes before the window it draws into.
        camera->SetRenderer(nullptr);
        renderer = nullptr;
        window = nullptr;
    }
    void Draw() const
    {
        // The pose follows the clock and not the number of frames drawn, so a new renderer carries
        // on at the same point of the turn.
        const auto now = static_cast<float>(Clock::Seconds());
        scene->Update(now);
        camera->Update(now);
        camera->Clear(NiRenderer::CLEAR_ALL);
        renderer->BeginFrame(camera);
        camera->Draw();
        renderer->EndFrame();
        renderer->Present();
    }

    // Members are destroyed from the last to the first: camera and scene let go before the
    // renderer, and the window closes at the end.
    std::unique_ptr<Window> window;
    NiPointer<NiRenderer> renderer;
    NiPointer<NiNode> scene;
    NiPointer<NiCamera> camera;
};

Play Turn(Stage& stage)
{
    Room room;
    room.OpenWindow();
    Picture start;
    // 32 ticks are a second. The last tick, 1920, is included because the final comparison falls
    // on it.
    for (int tick = 0; tick <= 60 * 32; ++tick) {
        if (tick == 20 * 32)
            room.MakeRenderer();
        if (tick == 40 * 32) {
            // Opening the window makes a renderer too, so this is the second time it is made anew.
            room.CloseWindow();
            room.OpenWindow();
        }
        room.Draw();
        if (tick == 0)
            start = stage.TakePicture();
        if (tick == 10)
            stage.Expect(stage.TakePicture(), "lantern");
        if (tick == 32)
            stage.Log(Format("after a quarter: %s", stage.TakePicture().CountDifferences(start) ? "turned" : "still"));
        // 20, 40 and 60 seconds are 5, 10 and 15 whole turns, so the lantern must look as it did
        // at tick 0. At 20 and 40 seconds this is also the first picture from the new renderer.
        if (tick && tick % (20 * 32) == 0)
            stage.Log(Format("after %d s: %d pixels differ", tick / 32, stage.TakePicture().CountDifferences(start)));
        co_yield 1;
    }
}
const CompiledPart turn("engine-lantern", "play", Turn);

} // namespace lantern
