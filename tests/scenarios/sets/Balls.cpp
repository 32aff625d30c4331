// Makes the models of the scene: balls of radius 1, a white one, a red one and a black one with a glow texture.

#include "engine/images/ImageFile.h"
#include "engine/images/NiImage.h"
#include "engine/images/NiRawImageData.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiNode.h"
#include "tests/stage/Scene.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace balls {

static NiPointer<NiTriShape> MakeBall(const NiColor& color)
{
    constexpr int ROWS = 48, COLUMNS = 96;
    constexpr float pi = std::numbers::pi_v<float>;
    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    for (int row = 0; row <= ROWS; ++row)
        for (int column = 0; column <= COLUMNS; ++column) {
            const float down = pi * static_cast<float>(row) / ROWS,
                        around = 2 * pi * static_cast<float>(column) / COLUMNS;
            arrays.vertices.push_back(
                {std::cos(around) * std::sin(down), std::sin(around) * std::sin(down), std::cos(down)});
            if (row == 0 || column == 0)
                continue;
            const auto here = static_cast<std::uint16_t>(row * (COLUMNS + 1) + column);
            const auto left = static_cast<std::uint16_t>(here - 1),
                       above = static_cast<std::uint16_t>(here - COLUMNS - 1);
            triangles.push_back({{left, here, above}});
            triangles.push_back({{left, above, static_cast<std::uint16_t>(above - 1)}});
        }
    arrays.normals = arrays.vertices;
    arrays.textures.resize(arrays.vertices.size());
    NiPointer<NiTriShape> ball = new NiTriShape(std::move(arrays), std::move(triangles));
    const NiPointer<NiMaterialProperty> paint = new NiMaterialProperty;
    paint->diffuse = color;
    paint->ambient = color;
    ball->AttachProperty(paint);
    return ball;
}

static void SavePlainTexture(const char* file, std::uint8_t level)
{
    NiRawImageData image(NiRawImageData::FORMAT_RGBA, 1, 1);
    std::fill_n(image.GetRow(0), 4, level);
    if (!WriteTargaFile(file, &image))
        throw std::runtime_error("no texture can be written");
}

static void Save(const char* file, const NiColor& color, const char* texture = nullptr)
{
    const NiPointer<NiNode> top = new NiNode, scene = new NiNode;
    scene->SetName("Scene Root");
    const NiPointer<NiTriShape> ball = MakeBall(color);
    if (texture)
        ball->AttachProperty(new NiTextureProperty(NiImage::Create(texture)));
    scene->AttachChild(ball);
    top->AttachChild(scene);
    NiStream stream;
    stream.AddObject(top);
    if (!stream.Save(file))
        throw std::runtime_error("no ball can be written");
}

static Play MakeBalls(Stage&)
{
    Save("White.NIF", {1, 1, 1});
    Save("Red.NIF", {1, 0, 0});
    SavePlainTexture("Lamp_glow.tga", 0);
    SavePlainTexture("Halo.tga", 255);
    Save("Lamp.NIF", {0, 0, 0}, "Lamp_glow.tga");
    co_return;
}
static const CompiledPart makeBalls("sets", "balls", MakeBalls);
static const CompiledPart makeBallsForCameras("cameras", "balls", MakeBalls);
static const CompiledPart makeBallsForEffects("effects", "balls", MakeBalls);

} // namespace balls
