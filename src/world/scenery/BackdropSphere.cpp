/*
 * Makes the mesh of a textured sphere patch and carries its settings through scripts and saved
 * games. Setters store values; `Rebuild` then asks the virtual `BuildGeometry` for a shape, which
 * picks the patch and the blending and leaves the vertices to `BuildPatch`. That takes its
 * resolution from `GetGridSize`, and both need a loaded texture. The record holds the texture's
 * name but not its image, so `FixupPtrs` fetches the image and builds the mesh again.
 */
#include "world/scenery/BackdropSphere.h"

#include "framework/objects/Record.h"
#include "framework/texts/ScriptWriter.h"
#include "models/ImageManagerClass.h"
#include "platform/Format.h"

#include <cmath>
#include <numbers>

void BackdropSphere::SetTextureFileName(const char* name)
{
    textureFile = name;
    texture = name ? g_kImageManager.GetImage(GetTextureFileName(), true, false) : nullptr;
}

void BackdropSphere::SetAlphaBlendModes(std::int32_t source, std::int32_t destination)
{
    sourceBlend = source, destinationBlend = destination;
    // A mesh that is already there changes at once, without `Rebuild`; the stored modes are what
    // `BuildGeometry` here starts from.
    if (auto* alpha = GetNiObject() ? GetNiObject()->GetProperty<NiAlphaProperty>() : nullptr)
        alpha->SetFactors(ToFactor(source), ToFactor(destination));
}

NiAlphaProperty::Factor BackdropSphere::ToFactor(std::int32_t mode)
{
    // A number outside the enumeration, such as -1, becomes ALPHA_ONE.
    const bool isKnown = mode >= 0 && mode <= NiAlphaProperty::ALPHA_SRCALPHASAT;
    return isKnown ? static_cast<NiAlphaProperty::Factor>(mode) : NiAlphaProperty::ALPHA_ONE;
}

// -- The sphere -------------------------------------------------------------------------------------------------------

void BackdropSphere::Rebuild()
{
    if (texture && !decimates)
        SetNiObject(BuildGeometry());
}

BackdropSphere::Grid BackdropSphere::GetGridSize() const
{
    const float width = static_cast<float>(std::max(texture->GetWidth(), 1));
    const float height = static_cast<float>(std::max(texture->GetHeight(), 1));
    float columns = width, rows = height;
    if (!decimates) {
        // The grid counts vertices, hence the 1 added to the squares along a side. A target of 256
        // triangles gives 128 squares and a side of about 12.3: a square texture gets 12 by 12
        // vertices, which make 242 triangles, and one twice as wide as high gets 6 by 24, which
        // make 230.
        const float side = std::sqrt(static_cast<float>(std::max(targetPolyCount, 0) / 2)) + 1;
        columns = side * height / width, rows = side * width / height;
    }
    // From a single square to what a shape can hold.
    constexpr float most = NiTriShapeData::MOST_TRIANGLES / 2;
    // Both sides shrink by the same factor, a root, so that their product falls to the limit while
    // their ratio stays.
    const float shrink = std::min(1.0f, std::sqrt(most / (columns * rows)));
    // Two vertices a side are the least, since `BuildPatch` divides by the count less 1. Columns
    // stop at half the limit to leave room for two rows.
    columns = std::clamp(columns * shrink, 2.0f, most / 2);
    rows = std::clamp(rows * shrink, 2.0f, most / columns);
    return {static_cast<int>(columns), static_cast<int>(rows)};
}

NiPointer<NiTriShape> BackdropSphere::BuildGeometry()
{
    constexpr float pi = std::numbers::pi_v<float>;
    const NiPointer<NiAlphaProperty> alpha = new NiAlphaProperty(ToFactor(sourceBlend), ToFactor(destinationBlend));
    const Patch patch{2 * pi * horizontalSpan, pi * verticalSpan, textureTiles};
    return BuildPatch(patch, *alpha, NiTextureModeProperty::FILTER_BILERP);
}

// Seen from inside. The second set of texture coordinates stays as it is when the first one is scaled.
NiPointer<NiTriShape> BackdropSphere::BuildPatch(const Patch& patch, NiAlphaProperty& alpha,
                                                 NiTextureModeProperty::Filter filter) const
{
    const auto [columns, rows] = GetGridSize();
    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const float u = static_cast<float>(column) / static_cast<float>(columns - 1);
            const float v = static_cast<float>(row) / static_cast<float>(rows - 1);
            // At u = 0.5 the azimuth is 0, which points along +y. v runs down from the pole: with
            // `down` at 90 degrees, the top row is 45 degrees from the pole and the bottom row
            // 135.
            const float azimuth = (u - 0.5f) * patch.around;
            const float fromPole = std::numbers::pi_v<float> / 2 + (v - 0.5f) * patch.down;
            const float level = std::sin(fromPole);
            arrays.normals.push_back({std::sin(azimuth) * level, std::cos(azimuth) * level, std::cos(fromPole)});
            arrays.vertices.push_back(arrays.normals.back() * radius);
            arrays.textures.push_back({u * patch.textureEnds.x, v * patch.textureEnds.y});
            if (row == 0 || column == 0)
                continue;
            // Each vertex past the first row and column closes the square above and to the left of
            // it, with two triangles that share a diagonal. Indices have 16 bits, so the grid must
            // stay within 65536 vertices.
            const auto here = static_cast<std::uint16_t>(row * columns + column);
            const auto above = static_cast<std::uint16_t>(here - columns);
            triangles.push_back({{here, above, static_cast<std::uint16_t>(here - 1)}});
            triangles.push_back({{above, static_cast<std::uint16_t>(above - 1), static_cast<std::uint16_t>(here - 1)}});
        }
    arrays.textures.insert(arrays.textures.end(), arrays.textures.begin(), arrays.textures.end());

    const NiPointer<NiTriShape> shape = new NiTriShape(std::move(arrays), std::move(triangles));
    using VertexColors = NiVertexColorProperty;
    // Only emitted light counts and vertex colours are ignored, so the white material below shows
    // the texture at its own brightness, whatever lights there are.
    shape->AttachProperty(new VertexColors(VertexColors::SOURCE_IGNORE, VertexColors::LIGHTING_E));
    alpha.SetNoSorting(true);
    shape->AttachProperty(&alpha);
    shape->AttachProperty(new NiTextureProperty(texture));
    shape->AttachProperty(new NiTextureModeProperty(NiTextureModeProperty::WRAP_S_WRAP_T, filter));
    const NiPointer<NiMaterialProperty> shining = new NiMaterialProperty;
    shining->emissive = NiColor::WHITE;
    shape->AttachProperty(shining);
    return shape;
}

// -- Script and saved games -------------------------------------------------------------------------------------------

bool BackdropSphere::WriteScriptBody(ScriptWriter& script) const
{
    Backdrop::WriteScriptBody(script);
    // Without a name the script could not build the sphere again. The lines of the base class are
    // already written by then.
    if (!textureFile)
        return false;
    const auto line = [&script](const char* call, float value) {
        script.Line(Format("\tkThis.%s(%s)", call, ScriptWriter::Number(value).c_str()));
    };
    script.Line(Format("\tkThis.SetTextureFileName(%s)", ScriptWriter::Quote(GetTextureFileName()).c_str()));
    if (decimates)
        script.Line("\tkThis.SetDecimate(1)");
    script.Line(Format("\tkThis.SetTargetPolyCount(%i)", targetPolyCount));
    line("SetHorizontalSpan", horizontalSpan);
    line("SetVerticalSpan", verticalSpan);
    line("SetSphereRadius", radius);
    line("SetTextureHTile", textureTiles.x);
    line("SetTextureVTile", textureTiles.y);
    if (detailTextureFile) {
        script.Line(
            Format("\tkThis.SetDetailTextureFileName(%s)", ScriptWriter::Quote(detailTextureFile.Get()).c_str()));
        line("SetDetailTextureHTile", detailTiles.x);
        line("SetDetailTextureVTile", detailTiles.y);
    }
    // Comes last, since the calls above only store values.
    script.Line("\tkThis.Rebuild()");
    return true;
}

void BackdropSphere::Fields(Record& record)
{
    Backdrop::Fields(record);
    record.TextOrNull(textureFile);
    record.TextOrNull(detailTextureFile);
    record.Values(horizontalSpan, verticalSpan, detailTiles.x, detailTiles.y, textureTiles.x, textureTiles.y, radius);
    record.Values(sourceBlend, destinationBlend, decimates, targetPolyCount);
}

void BackdropSphere::FixupPtrs()
{
    Backdrop::FixupPtrs();
    // A copy, because `SetTextureFileName` assigns to `textureFile` and must not read from the
    // text that it replaces. The call is virtual, so a star sphere also takes its pixel width
    // here.
    if (const OptionalText file = textureFile)
        SetTextureFileName(file.Get());
    Rebuild();
}
