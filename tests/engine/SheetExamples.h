#pragma once

#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiNode.h"

#include <functional>

// One small picture of the sheet: a scene around the plane y = 0, seen from (0, -4, 0) so that -1 to 1 fills the
// picture both ways, x to the right and z upward.
struct SheetCell {
    static constexpr int SIZE = 64, COLUMNS = 10; // pixels; pictures in a row

    SheetCell() : scene(new NiNode), camera(new NiCamera)
    {
        camera->SetScene(scene);
        camera->SetFrustum({-0.25f, 0.25f, 0.25f, -0.25f, 0.5f, 100});
        camera->SetTranslation({0, -4, 0});
        camera->LookAt({}, NiPoint3::UNIT_Z);
    }

    // Where the picture lies in the frame.
    void SetPlace(NiRenderer& renderer_, int index)
    {
        renderer = &renderer_;
        left = index % COLUMNS * SIZE, top = index / COLUMNS * SIZE;
        const auto width = static_cast<float>(renderer->GetScreenWidth());
        const auto height = static_cast<float>(renderer->GetScreenHeight());
        const auto x = static_cast<float>(left), y = static_cast<float>(top);
        camera->SetRenderer(renderer);
        camera->SetViewport({x / width, (x + SIZE) / width, 1 - y / height, 1 - (y + SIZE) / height});
    }

    template <class T> T* Add(T* object, std::initializer_list<NiProperty*> properties = {})
    {
        for (NiProperty* property : properties)
            object->AttachProperty(property);
        scene->AttachChild(object);
        return object;
    }
    void Draw(int clear = NiRenderer::CLEAR_ALL)
    {
        scene->Update(0), camera->Update(0);
        camera->Clear(clear);
        renderer->BeginFrame(camera);
        camera->Draw();
        renderer->EndFrame();
    }

    NiPointer<NiRenderer> renderer;
    NiPointer<NiNode> scene;
    NiPointer<NiCamera> camera;
    int left = 0, top = 0; // in pixels
};

// What one picture shows, how its scene is made and how it is drawn.
struct SheetExample {
    const char* shows;
    std::function<void(SheetCell&)> build;
    std::function<void(SheetCell&)> draw = [](SheetCell& cell) { cell.Draw(); };
};

const std::vector<SheetExample>& GetSheetExamples();
