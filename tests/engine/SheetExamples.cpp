/*
 * Supplies a table of small scenes, each with a sentence that says what must be seen, a function
 * that fills a cell and, where the cell's own drawing is not enough, a function that draws it.
 * GetSheetExamples hands the table out; the helpers above it make images, squares and materials.
 * Several draw functions fetch their shapes by child index, so the order of the `Add` calls in the
 * matching build function must be kept. Those that set an accumulator, a render target or a
 * texture size cap take it away again at their end, so that it does not reach into later drawing.
 */
#include "tests/engine/SheetExamples.h"

#include "engine/animation/NiSkinController.h"
#include "engine/images/NiImage.h"
#include "engine/images/NiRawImageData.h"
#include "engine/math/NiQuaternion.h"
#include "engine/meshes/NiLines.h"
#include "engine/meshes/NiParticles.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/meshes/NiTriShapeDynamicData.h"
#include "engine/meshes/NiTriangles.h"
#include "engine/renderer/NiAlphaAccumulator.h"
#include "engine/renderer/NiRenderTarget.h"
#include "engine/scene/NiBillboardNode.h"
#include "engine/scene/NiBone.h"
#include "engine/scene/NiLODNode.h"
#include "engine/scene/NiLight.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

using Cell = SheetCell;
using Example = SheetExample;
using Alpha = NiAlphaProperty;
using Colors = NiVertexColorProperty;
using Mode = NiTextureModeProperty;

// -- What the pictures are made of ------------------------------------------------------------------------------------

NiPointer<NiImage> Image(int width, int height, const std::vector<std::uint32_t>& pixels) // 0xRRGGBBAA
{
    NiRawImageData picture(NiRawImageData::FORMAT_RGBA, width, height);
    // The bytes are written in one run from the first row on, so the rows must follow each other
    // without gaps and `pixels` must hold width * height values.
    std::uint8_t* to = picture.GetRow(0);
    // Takes the highest byte first: 0xE02020FF is stored as E0, 20, 20, FF, which is red, green,
    // blue, alpha.
    for (const std::uint32_t pixel : pixels)
        for (int shift = 24; shift >= 0; shift -= 8)
            *to++ = static_cast<std::uint8_t>(pixel >> shift);
    return NiImage::Create(std::move(picture));
}
NiPointer<NiImage> FourColors(std::uint32_t topLeft = 0xE02020FF)
{
    // Red and green above, blue and near white below. Four different corners tell a flipped image
    // from a turned one.
    return Image(2, 2, {topLeft, 0x20C020FF, 0x2040F0FF, 0xF0F0F0FF});
}
// Black and white pixels by turns, the outermost ones red.
NiPointer<NiImage> Grid(int size)
{
    std::vector<std::uint32_t> pixels;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // The red rim shows whether the outermost pixels are cut off or drawn twice. The
            // pixels inside alternate, so that any reading between two of them turns them grey.
            const bool edge = !x || !y || x == size - 1 || y == size - 1;
            pixels.push_back(edge ? 0xFF0000FF : (x + y) % 2 ? 0xFFFFFFFF : 0x000000FF);
        }
    return Image(size, size, pixels);
}

NiPointer<NiRawImageData> Checks(int size, int check)
{
    const NiPointer<NiRawImageData> picture = new NiRawImageData(NiRawImageData::FORMAT_RGB, size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // Whole-number division gives the column and row of the check. With checks of 8, pixel
            // (9, 0) has 1 + 0 = 1 and is light, pixel (9, 9) has 1 + 1 = 2 and is dark.
            const bool light = (x / check + y / check) % 2;
            const std::uint8_t pixel[4] = {light ? std::uint8_t{255} : std::uint8_t{30},
                                           light ? std::uint8_t{230} : std::uint8_t{60}, 90, 255};
            // A pixel takes four bytes in this format too, so the step is 4 * x and the last byte
            // is filled with 255.
            std::copy_n(pixel, 4, picture->GetRow(y) + 4 * x);
        }
    return picture;
}

// Draws each shape at once and without lights, all black but for its glow maps.
class GlowAccumulator : public NiAccumulator {
public:
    // These three take the place of the shape's own vertex colour, material and texture properties
    // while it is drawn. A NiMultiTextureProperty is not among them, so the glow maps of the shape
    // stay in force.
    GlowAccumulator()
        : properties{new Colors(Colors::SOURCE_IGNORE, Colors::LIGHTING_E), new NiMaterialProperty,
                     new NiTextureProperty}
    {}

    bool RegisterObject(NiGeometry& shape, float) override
    {
        const NiEffectState* const lights = renderer->GetEffectState();
        // Exchanges each property with the one in the renderer's state that has the same type.
        // Calling it a second time puts both sides back, so the two calls must stay paired around
        // the drawing.
        const auto swap = [this] {
            for (NiPointer<NiProperty>& property : properties)
                std::swap(property, renderer->ChangePropertyState()[property->GetType()]);
        };
        swap();
        // Without an accumulator `Submit` draws at once; with this one still set, the shape would
        // be handed back to `RegisterObject` again. The lights go too, since an unlit shape shows
        // what glows and nothing else.
        renderer->SetAccumulator(nullptr), renderer->SetEffectState(nullptr);
        renderer->Submit(shape);
        renderer->SetEffectState(lights), renderer->SetAccumulator(this);
        swap();
        return true;
    }

private:
    NiPointer<NiProperty> properties[3];
};

// A square that faces the camera with its image upright.
NiTriShape* Square(float left, float bottom, float right, float top, float y = 0,
                   const std::vector<NiColorA>& colors = {})
{
    // The corners run from the lower left counter-clockwise as seen from -y, where the camera
    // stands, so both triangles show their front. v is 1 at the bottom because v = 0 is the top
    // row of an image. The result has no owner until it is added to a cell or node or put into a
    // NiPointer.
    return new NiTriShape({.vertices = {{left, y, bottom}, {right, y, bottom}, {right, y, top}, {left, y, top}},
                           .normals = std::vector<NiPoint3>(4, {0, -1, 0}),
                           .colors = colors,
                           .textures = {{0, 1}, {1, 1}, {1, 0}, {0, 0}}},
                          {{{0, 1, 2}}, {{0, 2, 3}}});
}
NiMaterialProperty* Glowing(const NiColor& color, float alpha = 1)
{
    auto* material = new NiMaterialProperty;
    // Emissive colour needs no light, so a cell can show a plain colour without setting one up.
    material->emissive = color, material->alpha = alpha;
    return material;
}
// Without filtering, an image of two by two pixels shows as four plain fields; otherwise they
// would run into each other.
Mode* Sharp() { return new Mode(Mode::WRAP_S_WRAP_T, Mode::FILTER_NEAREST); }
constexpr NiColor RED{0.9f, 0.2f, 0.2f}, GREEN{0.2f, 0.8f, 0.3f}, BLUE{0.2f, 0.3f, 0.9f}, GREY{0.5f, 0.5f, 0.5f};

// Covers the cell so that blending has dark, middle and bright to work on.
void AddStripes(Cell& cell)
{
    const NiColor stripes[] = {{0, 0, 0}, {0.5f, 0.25f, 0}, {0.2f, 0.5f, 0.8f}, {1, 1, 1}};
    for (int i = 0; i < 4; ++i) {
        // Four bands of 0.5 fill the height from -1 to 1. At y = 0.1 they lie just behind the
        // squares at y = 0 that are blended over them.
        const float bottom = -1 + 0.5f * static_cast<float>(i);
        cell.Add(Square(-1, bottom, 1, bottom + 0.5f, 0.1f), {Glowing(stripes[i])});
    }
}

Example Blending(const char* shows, Alpha::Factor source, Alpha::Factor destination)
{
    // Captures by value, because the function runs long after the arguments of Blending are gone.
    return {shows, [=](Cell& cell) {
                AddStripes(cell);
                for (int i = 0; i < 3; ++i) {
                    const float left = -0.85f + 0.6f * static_cast<float>(i);
                    // The three squares have alpha 0.25, 0.625 and 1 from left to right. With
                    // source alpha and its inverse, the red of the first over the white stripe is
                    // 0.8 * 0.25 + 1 * 0.75 = 0.95.
                    const float alpha = 0.25f + 0.375f * static_cast<float>(i);
                    cell.Add(Square(left, -0.9f, left + 0.5f, 0.9f),
                             {Glowing({0.8f, 0.6f, 0.2f}, alpha), new Alpha(source, destination)});
                }
            }};
}

// Each column another source, above with all light, below with the emissive colour alone.
void SourcesAndLighting(Cell& cell)
{
    NiDirectionalLight* const light = cell.Add(new NiDirectionalLight);
    // Turns the light to shine along y, away from the camera and onto the squares, whose normals
    // point along -y.
    light->SetRotation(NiMatrix3(NiPoint3(0, 1, 0), NiPoint3(0, 0, 1), NiPoint3(1, 0, 0)));
    light->SetAmbient({0.2f, 0.2f, 0.2f});
    light->AttachAffectedNode(cell.scene);
    AddStripes(cell);
    // The casts below rely on the order of the enumerators: 0 to 2 are ignore, emissive, ambient
    // and diffuse; lighting 0 is emissive alone and goes below, 1 is all light and goes above.
    for (int source = 0; source < 3; ++source)
        for (int lighting = 0; lighting < 2; ++lighting) {
            const float left = -0.9f + 0.62f * static_cast<float>(source), bottom = lighting ? 0.05f : -0.95f;
            // The lower corners have alpha 1 and the upper ones 0.3, while the material has 0.6. A
            // square that fades toward its top takes alpha from its vertices, an even one takes it
            // from the material.
            NiTriShape* const square = Square(left, bottom, left + 0.55f, bottom + 0.9f, 0,
                                              {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 0.3f}, {1, 1, 0, 0.3f}});
            auto* const material = new NiMaterialProperty;
            material->emissive = {0.3f, 0, 0.3f}, material->diffuse = {0.2f, 0.7f, 0.7f}, material->alpha = 0.6f;
            cell.Add(square,
                     {material, new Alpha(Alpha::ALPHA_SRCALPHA, Alpha::ALPHA_INVSRCALPHA),
                      new Colors(static_cast<Colors::Source>(source), static_cast<Colors::Lighting>(lighting))});
        }
}

// A floor of squares that leads away from the camera.
void FoggyFloor(Cell& cell)
{
    for (int i = 0; i < 12; ++i) {
        // The tiles start 3 apart and are 2.5 long, so gaps of 0.5 remain. The last one starts at
        // y = 31, which is 35 in front of the camera at y = -4 and thus past the fog end of 34.
        const float y = -2 + 3 * static_cast<float>(i);
        auto* const tile =
            new NiTriShape({.vertices = {{-1, y, -0.6f}, {1, y, -0.6f}, {1, y + 2.5f, -0.6f}, {-1, y + 2.5f, -0.6f}}},
                           {{{0, 1, 2}}, {{0, 2, 3}}});
        cell.Add(tile, {Glowing(i % 2 ? RED : GREEN)});
    }
    cell.scene->AttachProperty(new NiFogProperty({0.6f, 0.7f, 1}, 0.8f));
    cell.camera->SetFogEnd(34);
}

// The two squares of a billboard seen by two cameras, one draw after the other without an update in between.
Example Billboard(const char* shows, NiBillboardNode::Mode mode)
{
    return {shows,
            [=](Cell& cell) {
                auto* const node = cell.Add(new NiBillboardNode(mode));
                // Its y leads upward in the picture.
                node->SetRotation(NiMatrix3::XRotation(-1.2f) * NiMatrix3::ZRotation(0.3f));
                for (const float offset : {0.0f, 0.75f}) {
                    NiTriShape* const square = Square(-0.3f, -0.3f, 0.3f, 0.3f);
                    // Its front looks along z, as that of a billboard's child does.
                    square->GetData()->Transform({NiMatrix3::XRotation(1.5707963f), {}, 1});
                    square->SetTranslation({offset / 2, offset, 0});
                    square->AttachProperty(new NiTextureProperty(FourColors()));
                    node->AttachChild(square);
                }
                node->AttachProperty(Glowing(NiColor::WHITE));
                node->AttachProperty(Sharp());
            },
            [](Cell& cell) {
                const NiViewport whole = cell.camera->GetViewport();
                const float middle = (whole.left + whole.right) / 2;
                // Half as wide as it is high, to suit the half of the cell that each camera gets.
                cell.camera->SetFrustum({-0.4f, 0.4f, 0.8f, -0.8f, 0.5f, 100});
                cell.camera->SetTranslation({0, -1.7f, 0});
                cell.camera->SetViewport({whole.left, middle, whole.top, whole.bottom});
                cell.Draw();
                const NiPointer<NiCamera> other = new NiCamera;
                other->SetFrustum(cell.camera->GetFrustum());
                other->SetViewport({middle, whole.right, whole.top, whole.bottom});
                other->SetScene(cell.scene), other->SetRenderer(cell.renderer);
                other->SetTranslation({-1.4f, -0.7f, 0.7f});
                // Looks at the node from the side with a tilted up direction, so that turning
                // toward the camera's place and turning into the plane of its picture give
                // different results.
                other->LookAt({}, {0.3f, 0, 1});
                // This camera is not part of the scene, so the update inside the cell's drawing
                // does not reach it. Updating it alone leaves the billboard as the first drawing
                // left it; the node must turn for the second camera while it is drawn.
                other->Update(0);
                other->Clear(NiRenderer::CLEAR_ALL);
                other->Draw();
            }};
}

// A triangle whose blue corner leans toward the camera, in a node that is turned.
void Turned(Cell& cell, const NiMatrix3& rotation, float x)
{
    const NiPointer<NiNode> node = cell.Add(new NiNode);
    node->SetTranslation({x, 0, 0}), node->SetRotation(rotation);
    node->AttachProperty(new Colors(Colors::SOURCE_EMISSIVE, Colors::LIGHTING_E));
    for (const bool back : {false, true}) { // two sides: each triangle twice
        // The second winding reverses the first. Once the node is turned either side may face the
        // camera, and back faces are not drawn, so both are needed to see the triangle from any
        // side.
        const NiTriangle front{{0, 1, 2}}, behind{{0, 2, 1}};
        node->AttachChild(new NiTriShape({.vertices = {{-0.25f, 0, -0.35f}, {0.3f, 0, -0.35f}, {0.15f, -0.5f, 0.5f}},
                                          .colors = {{1, 0.2f, 0.2f}, {0.2f, 1, 0.2f}, {0.3f, 0.3f, 1}}},
                                         {back ? behind : front}));
    }
}

// -- The pictures, each made and, where that is special, drawn --------------------------------------------------------

void Windings(Cell& cell)
{
    const std::vector<NiPoint3> corners = {{-0.9f, 0, -0.8f}, {-0.1f, 0, -0.8f}, {-0.5f, 0, 0.8f}};
    cell.Add(new NiTriangles({.vertices = corners}), {Glowing(RED)});
    // The same triangle with two corners exchanged, which makes it clockwise from the camera.
    // Nothing may appear in the right half; any green there means that back faces are drawn.
    cell.Add(new NiTriangles({.vertices = {corners[0], corners[2], corners[1]}}), {Glowing(GREEN)})
        ->SetTranslation({1, 0, 0});
}

void UprightImage(Cell& cell)
{
    cell.Add(Square(-0.9f, -0.9f, 0.9f, 0.9f), {new NiTextureProperty(FourColors()), Glowing(NiColor::WHITE), Sharp()});
}

void UprightTarget(Cell& cell)
{
    // The first square has no image yet: DrawUprightTarget gives it the target's texture. The
    // second holds the image that is drawn into the target.
    cell.Add(Square(-0.9f, -0.9f, 0.9f, 0.9f), {new NiTextureProperty, Glowing(NiColor::WHITE), Sharp()});
    cell.Add(Square(-0.9f, -0.9f, 0.9f, 0.9f, -0.1f),
             {new NiTextureProperty(FourColors()), Glowing(NiColor::WHITE), Sharp()});
}

void DrawUprightTarget(Cell& cell)
{
    const NiPointer<NiRenderTarget> target = cell.renderer->CreateRenderTarget(32, 32);
    const NiViewport place = cell.camera->GetViewport();
    NiAVObject *const outer = cell.scene->GetChildAt(0), *const inner = cell.scene->GetChildAt(1);
    // A failed ASSERT_TRUE returns from this function at once, so nothing is drawn to the screen
    // in place of the target.
    ASSERT_TRUE(cell.renderer->SetRenderTarget(target));
    // A default viewport covers the whole target; the cell's place on the screen means nothing
    // there and is put back before the second drawing.
    cell.camera->SetViewport({});
    outer->SetHidden(true), inner->SetHidden(false);
    cell.Draw();
    ASSERT_TRUE(cell.renderer->SetRenderTarget(nullptr));
    cell.camera->SetViewport(place);
    outer->GetProperty<NiTextureProperty>()->SetImage(target->GetTexture());
    outer->SetHidden(false), inner->SetHidden(true);
    cell.Draw();
    // Lets go of the target's texture, so that the shape, which outlives this function, does not
    // keep it.
    outer->GetProperty<NiTextureProperty>()->SetImage(nullptr);
}

void ExactQuad(Cell& cell)
{
    // The corners given here do not matter, since DrawExactQuad writes new ones. The image is 8
    // pixels smaller than the cell, which leaves a rim of 4 on each side.
    cell.Add(Square(0, 0, 1, 1), {new NiTextureProperty(Grid(Cell::SIZE - 8)), Glowing(NiColor::WHITE)});
}

void DrawExactQuad(Cell& cell)
{
    const auto width = static_cast<float>(cell.renderer->GetScreenWidth());
    const auto height = static_cast<float>(cell.renderer->GetScreenHeight());
    // The quad is to start at pixel 4 of the cell, and 4 - 0.5 = 3.5. With this half pixel the
    // centre of each screen pixel meets the centre of an image pixel; without it the reads fall
    // between two.
    const float left = (static_cast<float>(cell.left) + 3.5f) / width;
    const float top = (static_cast<float>(cell.top) + 3.5f) / height;
    const float right = left + (Cell::SIZE - 8) / width, bottom = top + (Cell::SIZE - 8) / height;
    auto* const shape = static_cast<NiTriShape*>(cell.scene->GetChildAt(0));
    const std::span vertices = shape->GetData()->GetVertices();
    // Screen space counts upward from the bottom, whereas `top` and `bottom` are measured from the
    // top of the screen, hence 1 minus each.
    vertices[0] = {left, 1 - bottom, 1}, vertices[1] = {right, 1 - bottom, 1};
    vertices[2] = {right, 1 - top, 1}, vertices[3] = {left, 1 - top, 1};
    // The vertices were written in place, and the renderer takes the new ones over once they are
    // announced.
    shape->GetData()->MarkChanged();
    cell.camera->Clear(NiRenderer::CLEAR_ALL);
    // Begun without a camera, so 0 to 1 spans the whole screen. That is why the corners were
    // divided by the screen's size and include the cell's place.
    cell.renderer->BeginFrame();
    cell.renderer->BeginScreenSpace();
    cell.renderer->Draw(*shape);
    cell.renderer->EndScreenSpace();
    cell.renderer->EndFrame();
}

void FullQuad(Cell& cell)
{
    auto* const square = new NiTriShape(
        {.vertices = {{0, 0, 1}, {1, 0, 1}, {1, 1, 1}, {0, 1, 1}}, .textures = {{0, 1}, {1, 1}, {1, 0}, {0, 0}}},
        {{{0, 1, 2}}, {{0, 2, 3}}});
    // The image has as many pixels as the cell, but the quad is not moved by half a pixel, so
    // neighbours mix and the pattern turns grey. Clamping keeps reads at the rim from taking in
    // the opposite side.
    cell.Add(square,
             {new NiTextureProperty(Grid(Cell::SIZE)), Glowing(NiColor::WHITE), new Mode(Mode::CLAMP_S_CLAMP_T)});
}

void DrawFullQuad(Cell& cell)
{
    cell.camera->Clear(NiRenderer::CLEAR_ALL);
    // Begun with the camera, 0 to 1 spans its viewport, here the cell. The quad therefore needs no
    // place of its own, unlike the one in DrawExactQuad.
    cell.renderer->BeginFrame(cell.camera);
    cell.renderer->BeginScreenSpace();
    cell.renderer->Draw(static_cast<NiTriShape&>(*cell.scene->GetChildAt(0)));
    cell.renderer->EndScreenSpace();
    cell.renderer->EndFrame();
}

void PlainImage(Cell& cell)
{
    // The square merely carries the image and is not drawn itself. The image is 20 pixels smaller
    // than the cell, so starting 10 in from the left and top centres it.
    cell.Add(Square(-1, -1, 1, 1), {new NiTextureProperty(Grid(Cell::SIZE - 20)), Glowing(GREY)});
}

void DrawPlainImage(Cell& cell)
{
    cell.camera->Clear(NiRenderer::CLEAR_ALL);
    cell.renderer->DrawImage(*cell.scene->GetChildAt(0)->GetProperty<NiTextureProperty>()->GetImage(), cell.left + 10,
                             cell.top + 10);
}

void ApplyModes(Cell& cell)
{
    AddStripes(cell);
    for (const bool highlight : {false, true}) {
        // The image's alpha falls from top to bottom: 0xFF, 0xC0, 0x80, 0. With modulate the
        // stripes behind come through more and more and cover the lowest quarter; with highlight
        // all four rows look alike.
        NiTriShape* const square =
            cell.Add(Square(-0.9f, -0.9f, -0.1f, 0.9f),
                     {new NiTextureProperty(Image(1, 4, {0xFF8080FF, 0xFF8080C0, 0xFF808080, 0xFF808000})),
                      Glowing(NiColor::WHITE), new Alpha(Alpha::ALPHA_SRCALPHA, Alpha::ALPHA_INVSRCALPHA),
                      new Mode(Mode::WRAP_S_WRAP_T, Mode::FILTER_NEAREST,
                               highlight ? Mode::APPLY_HIGHLIGHT : Mode::APPLY_MODULATE)});
        square->SetTranslation({highlight ? 1.0f : 0.0f, 0, 0});
    }
}

void Maps(Cell& cell)
{
    using Multi = NiMultiTextureProperty;
    const Multi::Slot slots[] = {Multi::DARK, Multi::GLOW, Multi::GLOW_ALPHA, Multi::GLOSS};
    for (int i = 0; i < 4; ++i) {
        const float left = -0.95f + 0.48f * static_cast<float>(i);
        auto* const maps = new Multi;
        // The alphas differ as well, 0xFF, 0xFF, 0x80 and 0x40, so that the glow alpha column
        // differs from the plain glow column in its lower half.
        maps->maps[slots[i]].image = Image(2, 2, {0xFF0000FF, 0x00FF00FF, 0x8080FF80, 0xFFFFFF40});
        maps->maps[slots[i]].filter = Mode::FILTER_NEAREST;
        maps->maps[slots[i]].textureSet = 1; // the shape has one set only
        cell.Add(Square(left, -0.9f, left + 0.44f, 0.9f),
                 {Glowing({0.4f, 0.6f, 0.4f}), maps, new Colors(Colors::SOURCE_IGNORE, Colors::LIGHTING_E)});
    }
    // Index 3 is the gloss square because the loop above adds the four squares before any light
    // joins the scene.
    NiAVObject* const glossy = cell.scene->GetChildAt(3);
    glossy->AttachProperty(new NiHighlightProperty(0.5f));
    auto* const sun = cell.Add(new NiDirectionalLight);
    sun->SetRotation(NiMatrix3(NiPoint3(0, 1, 0), NiPoint3(0, 0, 1), NiPoint3(1, 0, 0)));
    // The light is given to the gloss square alone. The other three columns stay unlit and show
    // their maps on the emissive colour.
    sun->AttachAffectedNode(glossy);
}

void DrawFogInTwoPasses(Cell& cell)
{
    const NiFrustum whole = cell.camera->GetFrustum();
    NiFrustum part = whole;
    // The far part from 12 on is drawn first, then the near part up to 12.5. The overlap of 0.5
    // leaves no gap between them. Fog must go by the distance from the camera, for if it went by
    // the frustum's range a seam would show.
    part.m_fNear = 12;
    cell.camera->SetFrustum(part);
    cell.Draw();
    part = whole, part.m_fFar = 12.5f;
    cell.camera->SetFrustum(part);
    // Depths of two different frustums cannot be compared, so the depth is cleared in between
    // while the colours of the far part stay.
    cell.Draw(NiRenderer::CLEAR_DEPTH);
    cell.camera->SetFrustum(whole);
}

void CloneWithOtherImage(Cell& cell)
{
    NiTriShape* const original = cell.Add(Square(-0.9f, -0.5f, 0, 0.5f),
                                          {new NiTextureProperty(FourColors()), Glowing(NiColor::WHITE), Sharp()});
    // A clone has its own copies of the properties. If the texture property were shared, the image
    // set on the copy below would turn the original's top left corner yellow as well.
    const NiPointer<NiObject> clone = original->Clone();
    auto* const copy = cell.Add(static_cast<NiTriShape*>(clone.Get()));
    copy->SetTranslation({0.95f, 0, 0});
    copy->GetProperty<NiTextureProperty>()->SetImage(FourColors(0xFFFF00FF));
}

void BlendingInTwoPasses(Cell& cell)
{
    const struct {
        float y, shift;
        NiColor color;
    } squares[] = {// not in their order
                   {1, 0.15f, RED},
                   {8, 0.45f, GREEN},
                   {6, 0.3f, BLUE},
                   {0, 0, NiColor::WHITE}};
    for (const auto& [y, shift, color] : squares) {
        NiTriShape* const square =
            cell.Add(Square(-0.8f, -0.8f, 0.3f, 0.3f),
                     {Glowing(color, 0.7f), new Alpha(Alpha::ALPHA_SRCALPHA, Alpha::ALPHA_INVSRCALPHA)});
        // The camera stands at y = -4, so a square at y = 8 is 12 away, three times as far as one
        // at y = 0, and gets the scale (4 + 8) / 4 = 3. The shift grows by the same factor, which
        // keeps the steps in the picture even.
        const float size = (4 + y) / 4; // looks equally large wherever it stands
        square->SetScale(size), square->SetTranslation({shift * size, y, shift * size});
    }
}

void DrawBlendingInTwoPasses(Cell& cell)
{
    cell.renderer->SetAccumulator(new NiAlphaAccumulator);
    // The first pass starts at 7 and takes green and blue, 12 and 10 away; the second ends at 7
    // and takes red and white, 5 and 4 away. The sides stay the same for both near planes, since
    // they are given per unit of distance.
    cell.camera->SetFrustum({-0.25f, 0.25f, 0.25f, -0.25f, 7, 100});
    cell.Draw();
    cell.camera->SetFrustum({-0.25f, 0.25f, 0.25f, -0.25f, 0.5f, 7});
    // Keeps the colours of the far pass, over which the near squares are blended.
    cell.Draw(NiRenderer::CLEAR_DEPTH);
    cell.renderer->SetAccumulator(nullptr);
}

void EqualDepth(Cell& cell)
{
    float shift = -0.4f;
    for (const NiColor& color : {RED, GREEN, BLUE}) {
        auto* const blend = new Alpha(Alpha::ALPHA_SRCALPHA, Alpha::ALPHA_INVSRCALPHA);
        // Blue is added last, yet must be drawn first because it takes no part in the sorting. Red
        // and green, equally far away, follow in the order of the scene.
        blend->SetNoSorting(color == BLUE);
        cell.Add(Square(-0.5f, -0.5f, 0.5f, 0.5f), {Glowing(color, 0.7f), blend})->SetTranslation({shift, 0, shift});
        shift += 0.3f;
    }
}

void DrawEqualDepth(Cell& cell)
{
    cell.renderer->SetAccumulator(new NiAlphaAccumulator);
    cell.Draw();
    cell.renderer->SetAccumulator(nullptr);
}

void MatrixTurns(Cell& cell)
{
    Turned(cell, NiMatrix3::XRotation(0.7f), -0.65f);
    Turned(cell, NiMatrix3::YRotation(0.7f), 0);
    Turned(cell, NiMatrix3::ZRotation(0.7f), 0.65f);
}

void QuaternionTurns(Cell& cell)
{
    // The same angle and axes as in MatrixTurns, so each triangle must lean the opposite way to
    // the one in that cell.
    Turned(cell, NiQuaternion::FromAngleAxis(0.7f, NiPoint3::UNIT_X).ToMatrix(), -0.65f);
    Turned(cell, NiQuaternion::FromAngleAxis(0.7f, NiPoint3::UNIT_Y).ToMatrix(), 0);
    Turned(cell, NiQuaternion::FromAngleAxis(0.7f, NiPoint3::UNIT_Z).ToMatrix(), 0.65f);
}

void Lamps(Cell& cell)
{
    // The wall has four corners and no vertices between them, so the pools of light in its middle
    // show only if light is worked out for each pixel.
    auto* const wall = cell.Add(Square(-1, -1, 1, 1), {new NiMaterialProperty});
    wall->GetProperty<NiMaterialProperty>()->diffuse = NiColor::WHITE;
    auto* const point = cell.Add(new NiPointLight);
    point->SetTranslation({-0.4f, -0.4f, 0.4f}), point->SetDiffuse(RED), point->SetAttenuation(0.3f, 0, 2);
    auto* const spot = cell.Add(new NiSpotLight);
    spot->SetTranslation({0.4f, -1, -0.4f});
    // Shines along y, straight at the wall from 1 in front of it.
    spot->SetRotation(NiMatrix3(NiPoint3(0, 1, 0), NiPoint3(0, 0, 1), NiPoint3(1, 0, 0)));
    spot->SetDiffuse(BLUE), spot->SetAngle(0.4f), spot->SetAttenuation(1, 0, 0);
    auto* const ambient = cell.Add(new NiAmbientLight);
    ambient->SetAmbient({0.1f, 0.3f, 0.1f});
    // The three lights have different types, and a braced list in a loop needs a single one, hence
    // the casts.
    for (NiLight* light : {static_cast<NiLight*>(point), static_cast<NiLight*>(spot), static_cast<NiLight*>(ambient)})
        light->AttachAffectedNode(wall);
}

void LinesAndWires(Cell& cell)
{
    // Each flag joins its point with the next, the last one with the first. The 0 leaves a gap
    // between the third and the fourth point; the final 1 closes the way from the fifth back to
    // the first.
    cell.Add(
        new NiLines({.vertices = {{-0.9f, 0, 0}, {-0.1f, 0, 0}, {-0.1f, 0, 0.8f}, {-0.5f, 0, 0.4f}, {-0.9f, 0, 0.8f}}},
                    {1, 1, 0, 1, 1}),
        {Glowing(GREEN)});
    cell.Add(Square(0.1f, -0.8f, 0.9f, 0.8f), {Glowing(RED), new NiWireframeProperty(true)});
}

void Particles(Cell& cell)
{
    auto* const node = cell.Add(new NiNode);
    // Spreads the particles but does not enlarge them: the first moves from (-0.3, 0, 0.2) to
    // (-0.6, 0, 0.4), while the size stays 0.25.
    node->SetScale(2);
    auto* const particles = new NiParticles({.vertices = {{-0.3f, 0, 0.2f}, {0.3f, 0, 0.2f}, {0, 2, -0.3f}, {0, 0, 0}},
                                             .colors = {{1, 1, 1}, {1, 0.5f, 0.5f}, {1, 1, 1}, {1, 1, 1}}},
                                            0.25f);
    // The fourth particle, at the origin, is inactive, so the middle of the cell must stay empty.
    particles->GetData()->SetActiveCount(3);
    particles->AttachProperty(new NiTextureProperty(FourColors()));
    particles->AttachProperty(Sharp());
    particles->AttachProperty(new Colors(Colors::SOURCE_EMISSIVE, Colors::LIGHTING_E));
    node->AttachChild(particles);
}

void LevelsOfDetail(Cell& cell)
{
    for (int i = 0; i < 4; ++i) {
        auto* const node = cell.Add(new NiLODNode);
        node->ranges = {{0, 10}, {10, 20}, {20, 30}};
        // The levels differ in shape and colour: the full square is red, the lower half green and
        // the left half blue.
        node->AttachChild(Square(-1, -1, 1, 1));
        node->AttachChild(Square(-1, -1, 1, 0));
        node->AttachChild(Square(-1, -1, 0, 1));
        for (int level = 0; level < 3; ++level)
            node->GetChildAt(level)->AttachProperty(Glowing(level == 0 ? RED : level == 1 ? GREEN : BLUE));
        const float distance = 3.5f + 3 * static_cast<float>(i);
        // Distances are taken in the node's own units, so they are divided by this scale: 3.5,
        // 6.5, 9.5 and 12.5 become 8.75, 16.25, 23.75 and 31.25. The first three fall into one
        // range each, the last lies beyond 30.
        node->SetScale(0.4f);
        // The offsets grow with the distance, which puts the four nodes in the four quarters of
        // the picture however far away they are.
        node->SetTranslation(
            {(i % 2 ? 0.5f : -0.5f) * distance / 4, distance - 4, (i / 2 ? -0.5f : 0.5f) * distance / 4});
    }
}

void LeftOut(Cell& cell)
{
    for (int i = 0; i < 3; ++i) {
        auto* const node = cell.Add(new NiNode);
        const float left = -0.9f + 0.62f * static_cast<float>(i);
        node->AttachChild(Square(left, -0.8f, left + 0.5f, 0.8f));
        node->AttachProperty(Glowing(i == 0 ? RED : i == 1 ? GREEN : BLUE));
    }
    cell.scene->GetChildAt(0)->SetHidden(true);
}

void DrawLeftOut(Cell& cell)
{
    cell.renderer->ClearCullMarks();
    // The mark is fetched after the clearing, so that it is the one in force for this drawing. Red
    // is hidden and green is marked, which leaves blue alone.
    cell.scene->GetChildAt(1)->SetCullMark(cell.renderer->GetCullMark());
    cell.Draw();
}

void ExactCopy(Cell& cell)
{
    auto* const node = cell.Add(new NiNode);
    node->SetRotation(NiMatrix3::ZRotation(1));
    node->SetTranslation({0.1f, 0.3f, 0});
    // Both squares have the same corners and the same parent, so their depths must come out equal
    // to the last bit. If they did not, the added image would show in specks or not at all.
    node->AttachChild(Square(-1, -1, 1, 1)), node->AttachChild(Square(-1, -1, 1, 1));
    node->GetChildAt(0)->AttachProperty(Glowing({0.5f, 0.3f, 0}));
    node->GetChildAt(1)->AttachProperty(new Alpha(Alpha::ALPHA_ONE, Alpha::ALPHA_ONE));
    node->GetChildAt(1)->AttachProperty(new NiTextureProperty(FourColors()));
    node->GetChildAt(1)->AttachProperty(Glowing(GREY));
}

void BentStrip(Cell& cell)
{
    std::vector<NiPoint3> vertices;
    std::vector<NiTriangle> triangles;
    std::vector<NiSkinController::Influence> influences(2);
    for (std::uint16_t i = 0; i < 9; ++i) {
        // Nine rows run from z = -0.9 to 0.7. The weight of the second bone rises from 0 to 1 with
        // them, and the two weights of a vertex add up to 1: in row 2 they are 0.75 and 0.25.
        const float z = -0.9f + 0.2f * static_cast<float>(i), upper = static_cast<float>(i) / 8;
        for (const float x : {-0.2f, 0.2f})
            vertices.push_back({x, 0, z});
        for (std::uint16_t side = 0; side < 2; ++side) {
            const auto vertex = static_cast<std::uint16_t>(2 * i + side);
            influences[0].weights.push_back({vertex, 1 - upper}), influences[1].weights.push_back({vertex, upper});
        }
        // Row i holds the vertices 2 * i and 2 * i + 1, and two triangles join it to the row
        // above. The ninth row has none above it, so it is left out. The casts are needed because
        // sums of short integers are int.
        if (const auto at = static_cast<std::uint16_t>(2 * i); i < 8) {
            triangles.push_back({{at, static_cast<std::uint16_t>(at + 1), static_cast<std::uint16_t>(at + 3)}});
            triangles.push_back({{at, static_cast<std::uint16_t>(at + 3), static_cast<std::uint16_t>(at + 2)}});
        }
    }
    auto* const strip = cell.Add(new NiTriShape({.vertices = vertices}, triangles), {Glowing(GREEN)});
    const NiPointer<NiSkinController> skin = new NiSkinController(influences);
    skin->SetTarget(strip);
    for (int i = 0; i < 2; ++i)
        skin->SetBone(i, cell.Add(new NiBone));
    // The first bone keeps its place, so the foot of the strip stays where it is and the rest
    // bends more the higher it lies.
    skin->GetBone(1)->SetRotation(NiMatrix3::YRotation(0.9f));
}

void ClampModes(Cell& cell)
{
    for (int clamp = 0; clamp < 4; ++clamp) {
        NiTriShape* const square = cell.Add(Square(-0.9f, 0.1f, -0.1f, 0.9f),
                                            {new NiTextureProperty(FourColors()), Glowing(NiColor::WHITE),
                                             new Mode(static_cast<Mode::Clamp>(clamp), Mode::FILTER_NEAREST)});
        // Stretches 0 to 1 to -1 to 2, so the image itself fills the middle third each way and the
        // rest shows what the mode does beyond its edges.
        for (NiPoint2& at : square->GetData()->GetTextures())
            at = at * 3 - NiPoint2{1, 1};
        square->SetTranslation({clamp % 2 ? 1.0f : 0.0f, 0, clamp / 2 ? -1.0f : 0.0f});
    }
}

void Filters(Cell& cell)
{
    // The default applies to whatever is created while it is set, so it is taken back right after
    // this one image.
    NiImage::SetMipMapDefault(true);
    const NiPointer<NiImage> image = NiImage::Create(std::move(*Checks(64, 8)), true);
    NiImage::SetMipMapDefault(false);
    for (int filter = 0; filter < 3; ++filter) { // three walls that lean away: four times as far at the top
        const float left = -0.95f + 0.65f * static_cast<float>(filter), right = left + 0.6f;
        NiTriShape* const wall =
            cell.Add(Square(0, 0, 1, 1), {new NiTextureProperty(image), Glowing(NiColor::WHITE),
                                          new Mode(Mode::WRAP_S_WRAP_T, static_cast<Mode::Filter>(filter))});
        const std::span vertices = wall->GetData()->GetVertices();
        // The upper corners are 16 away and the lower ones 4. Multiplied by 4, the upper x and z
        // hide this, so the wall looks upright in the picture while its checks shrink toward the
        // top.
        vertices[0] = {left, 0, -0.9f}, vertices[1] = {right, 0, -0.9f};
        vertices[2] = {4 * right, 12, 3.6f}, vertices[3] = {4 * left, 12, 3.6f};
        const std::span at = wall->GetData()->GetTextures();
        at[0] = {0, 3}, at[1] = {0.5f, 3}, at[2] = {2, 0}, at[3] = {0, 0};
    }
}

void SecondTextureSet(Cell& cell)
{
    const NiPointer<NiTriShape> square = Square(-0.9f, -0.9f, 0.9f, 0.9f);
    NiVertexArrays arrays = square->GetData()->GetArrays();
    // The sets follow one another in a single list: the first four entries belong to set 0, these
    // four to set 1. They run to 2, so a map that uses them repeats twice each way.
    for (const NiPoint2& at : {NiPoint2{0, 2}, {2, 2}, {2, 0}, {0, 0}})
        arrays.textures.push_back(at);
    auto* const maps = new NiMultiTextureProperty;
    // The final 1 picks the second set. Read with the first set, the map would darken the square
    // as one large pattern of two by two fields in place of four by four.
    maps->maps[NiMultiTextureProperty::DARK] = {Image(2, 2, {0xFFFFFFFF, 0x808080FF, 0x404040FF, 0xC0C0C0FF}),
                                                Mode::WRAP_S_WRAP_T, Mode::FILTER_NEAREST, 1};
    cell.Add(new NiTriShape(arrays, {{{0, 1, 2}}, {{0, 2, 3}}}),
             {new NiTextureProperty(FourColors()), Glowing(NiColor::WHITE), Sharp(), maps});
}

void SizeCap(Cell& cell)
{
    for (const bool ignores : {false, true}) {
        const NiPointer<NiImage> image = NiImage::Create(std::move(*Checks(32, 4)));
        image->SetIgnoresSizeCap(ignores);
        // Both images have 32 pixels a side with checks of 4. Under a cap of 4 the left one is
        // halved three times, 32, 16, 8, 4, too few pixels for its eight checks a side; the right
        // one keeps them.
        cell.Add(Square(ignores ? 0.05f : -0.9f, -0.45f, ignores ? 0.9f : -0.05f, 0.45f),
                 {new NiTextureProperty(image), Glowing(NiColor::WHITE), Sharp()});
    }
}

void DrawSizeCap(Cell& cell)
{
    cell.renderer->SetTextureSizeCap(4);
    cell.Draw();
    cell.renderer->SetTextureSizeCap(0);
}

void Changes(Cell& cell)
{
    cell.Add(Square(-0.9f, -0.9f, -0.1f, 0.9f),
             {new NiTextureProperty(FourColors()), Glowing(NiColor::WHITE), Sharp()});
}

void DrawChanges(Cell& cell)
{
    auto* const square = static_cast<NiTriShape*>(cell.scene->GetChildAt(0));
    NiImage& image = *square->GetProperty<NiTextureProperty>()->GetImage();
    // Changes the third byte of the first pixel, its blue, and moves all vertices by `step`. Both
    // are announced, for otherwise the renderer could go on drawing the old ones.
    const auto change = [&](std::uint8_t blue, float step) {
        image.GetPixels()[2] = blue, image.Changed();
        for (NiPoint3& vertex : square->GetData()->GetVertices())
            vertex += {step, 0, step * 0.2f};
        square->GetData()->MarkChanged();
    };
    cell.Draw();
    change(255, 1);
    // Clears the depth alone, so the first square remains on the left and the cell shows the
    // states before and after the change side by side.
    cell.Draw(NiRenderer::CLEAR_DEPTH);
    // Sets blue back to the 0x20 of FourColors and moves the vertices back, so that another
    // drawing starts from the same state.
    change(0x20, -1);
}

void ActivePart(Cell& cell)
{
    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    for (std::uint16_t i = 0; i < 5; ++i) {
        const float left = -0.9f + 0.36f * i;
        for (const NiPoint3& corner : {NiPoint3(left, 0, -0.5f), {left + 0.3f, 0, -0.5f}, {left + 0.15f, 0, 0.5f}})
            arrays.vertices.push_back(corner), arrays.colors.push_back({0.2f * i, 1 - 0.2f * i, 0.5f});
        // Each triangle has three vertices of its own, so the first n triangles need exactly the
        // first 3 * n vertices.
        triangles.push_back({{static_cast<std::uint16_t>(3 * i), static_cast<std::uint16_t>(3 * i + 1),
                              static_cast<std::uint16_t>(3 * i + 2)}});
    }
    cell.Add(new NiTriShape(new NiTriShapeDynamicData(arrays, triangles)),
             {new Colors(Colors::SOURCE_EMISSIVE, Colors::LIGHTING_E)});
}

void DrawActivePart(Cell& cell)
{
    auto* const data =
        static_cast<NiTriShapeDynamicData*>(static_cast<NiTriShape*>(cell.scene->GetChildAt(0))->GetData());
    data->SetActive(15, 5);
    cell.Draw();
    // Draws all five first and then three with 3 * 3 = 9 vertices. The second drawing clears the
    // first, so the two triangles on the right must be gone.
    data->SetActive(9, 3);
    cell.Draw();
}

void FarAway(Cell& cell)
{
    // Between 32768 and 65536 a float moves in steps of 1/256, about 0.004. Corners worked out in
    // world space would be rounded to that and the square would look bent, so its place must be
    // taken relative to the camera before the corners are added.
    const NiPoint3 far(40000, -50000, 60000);
    NiTriShape* const square = cell.Add(Square(-0.7f, -0.7f, 0.7f, 0.7f),
                                        {new NiTextureProperty(FourColors()), Glowing(NiColor::WHITE), Sharp()});
    square->SetRotation(NiMatrix3::YRotation(0.5f)), square->SetTranslation(far);
    cell.camera->SetTranslation(far + NiPoint3(0, -4, 0));
}

void Glow(Cell& cell)
{
    auto* const maps = new NiMultiTextureProperty;
    // White with full alpha above, orange with 0x40, about a quarter, below. The lower half must
    // glow more faintly, since this map adds by its alpha.
    maps->maps[NiMultiTextureProperty::GLOW_ALPHA].image = Image(1, 2, {0xFFFFFFFF, 0xFF800040});
    cell.Add(Square(-0.9f, -0.9f, 0.3f, 0.3f), {new NiTextureProperty(FourColors()), Glowing(NiColor::WHITE), maps});
    cell.Add(Square(-0.3f, -0.3f, 0.9f, 0.9f, -0.1f),
             {new NiTextureProperty(FourColors()), Glowing(NiColor::WHITE), maps});
    // Has no glow map, so it must come out black and cover what lies behind it. Any green means
    // that its own material was used.
    cell.Add(Square(0.2f, -0.8f, 0.9f, -0.1f, -0.2f), {Glowing(GREEN)});
}

void DrawGlow(Cell& cell)
{
    cell.renderer->SetAccumulator(new GlowAccumulator);
    cell.Draw();
    cell.renderer->SetAccumulator(nullptr);
}

void OffCentre(Cell& cell)
{
    cell.Add(Square(-0.9f, -0.9f, 0.9f, 0.9f),
             {new NiTextureProperty(FourColors()), new Colors(Colors::SOURCE_EMISSIVE, Colors::LIGHTING_E), Sharp()});
    // At the squares' distance of 4 these sides reach from x = -1 to 0.2 and from z = -0.2 to 1,
    // so the upper left part of the square fills the cell.
    cell.camera->SetFrustum({-0.25f, 0.05f, 0.25f, -0.05f, 0.5f, 100});
}

void ManyLights(Cell& cell)
{
    auto* const wall = cell.Add(Square(-1, -1, 1, 1), {new NiMaterialProperty});
    // Stands in front of the wall and is given to no light, so it must stay dark though the lamps
    // are all around it.
    cell.Add(Square(-0.2f, -0.2f, 0.2f, 0.2f, -0.1f));
    for (int i = 0; i < 20; ++i) {
        auto* const light = cell.Add(new NiPointLight);
        // Five lights in each of four rows, all 0.1 in front of the wall. That makes 20 on one
        // node, four more than can shine on it, so four places must stay dark.
        light->SetTranslation(
            {-0.8f + 0.4f * static_cast<float>(i % 5), -0.1f, 0.8f - 0.5f * static_cast<float>(i / 5)});
        light->SetAttenuation(0.5f, 0, 60), light->SetAmbient({0, 0.3f, 0.6f});
        light->AttachAffectedNode(wall);
    }
}

} // namespace

const std::vector<SheetExample>& GetSheetExamples()
{
    // Built at the first call and kept until the program ends, so the returned reference stays
    // valid. Some titles read on from the entry before, such as "and of a target", so entries
    // cannot be moved one by one.
    static const std::vector<SheetExample> examples = {
        {"front faces are counter-clockwise, back faces are not drawn", Windings},
        {"v = 0 is the top row of an image", UprightImage},
        {"and of a target", UprightTarget, DrawUprightTarget},
        {"screen space: a quad moved by -0.5 pixel shows each pixel of its image", ExactQuad, DrawExactQuad},
        {"screen space: 0 to 1 fills the camera's viewport and reads between the pixels", FullQuad, DrawFullQuad},
        {"an image pixel by pixel", PlainImage, DrawPlainImage},
        Blending("blend source alpha, inverse source alpha", Alpha::ALPHA_SRCALPHA, Alpha::ALPHA_INVSRCALPHA),
        Blending("blend source alpha, one", Alpha::ALPHA_SRCALPHA, Alpha::ALPHA_ONE),
        Blending("blend one, one", Alpha::ALPHA_ONE, Alpha::ALPHA_ONE),
        Blending("blend inverse destination colour, one", Alpha::ALPHA_INVDESTCOLOR, Alpha::ALPHA_ONE),
        {"sources by columns: ignore, emissive, ambient and diffuse; above lit, below not", SourcesAndLighting},
        {"mode modulate on the left, highlight on the right leaves the image's alpha out", ApplyModes},
        {"maps by columns: dark multiplies, glow adds, glow alpha adds by its alpha, gloss multiplies a highlight",
         Maps},
        {"fog in one pass", FoggyFloor},
        {"fog over two passes looks the same", FoggyFloor, DrawFogInTwoPasses},
        Billboard("billboards turned toward the place of two cameras", NiBillboardNode::ALWAYS_FACE_CAMERA),
        Billboard("about their own y only", NiBillboardNode::ROTATE_ABOUT_UP),
        Billboard("and into the plane of the picture", NiBillboardNode::RIGID_FACE_CAMERA),
        {"a clone gets another image, the original keeps its own", CloneWithOtherImage},
        {"blended shapes in two depth passes: far ones stay behind near ones", BlendingInTwoPasses,
         DrawBlendingInTwoPasses},
        {"of equal depth the first in the scene is the first drawn, but one without sorting comes before them",
         EqualDepth, DrawEqualDepth},
        {"turns by the matrices about x, y, z", MatrixTurns},
        {"quaternions turn the other way", QuaternionTurns},
        {"a red point light, a blue spot light and an ambient one on a wall", Lamps},
        {"joined points, the last with the first; triangles as lines", LinesAndWires},
        {"particles keep their size in a scaled node", Particles},
        {"levels of detail by distance, in the node's own units; the last is beyond its range", LevelsOfDetail},
        {"hidden and marked nodes are left out", LeftOut, DrawLeftOut},
        {"a copy lies exactly on its shape", ExactCopy},
        {"a strip bent by two bones", BentStrip},
        {"clamp both ways, s, t, repeat", ClampModes},
        {"filters nearest, bilinear, trilinear of an image with mip-maps", Filters},
        {"the dark map reads the second set of texture coordinates", SecondTextureSet},
        {"images larger than the cap are halved, but for those that ignore it", SizeCap, DrawSizeCap},
        {"changed pixels and vertices show once they are announced", Changes, DrawChanges},
        {"only the active part of dynamic data is drawn", ActivePart, DrawActivePart},
        {"far from the origin a turned square looks as it does near it", FarAway},
        {"an accumulator draws with properties of its own: black but for what glows", Glow, DrawGlow},
        {"an off-centre frustum shows that part of the view; without vertex colours they count as white", OffCentre},
        {"of more than 16 lights those attached nearest shine, and they reach only what they were given", ManyLights},
    };
    return examples;
}
