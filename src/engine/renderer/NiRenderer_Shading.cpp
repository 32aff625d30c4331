/*
 * Turns a shape, its properties and its lights into shader values, OpenGL state and a choice of
 * program, then issues the draw call. `SetView` or `SetScreenSpace` comes first: it binds the
 * target, sets the viewport and fixes the transform. `DrawShape` then runs the setters, which fill
 * the shared `shape`, `lights`, `highlights` and `variant`, and `UseProgram` hands these over.
 * Some setters write into the fourth component of vectors that another one sets, so their order
 * matters. `DrawQuad` overwrites the same values to draw a single image, which is why `DrawImage`
 * sets up the view or screen space again afterwards.
 */
#include "engine/renderer/NiRenderer_Local.h"

#include "engine/meshes/NiGeometry.h"
#include "engine/meshes/NiParticles.h"
#include "engine/scene/NiLight.h"
#include "platform/debug/DebugOutput.h"

#include <algorithm>
#include <cmath>

// How a shape is shaded:
//
// 1. Its material gives emissive, ambient and diffuse colour and alpha; where the vertex colours are used, they take
//    the place of the emissive or of the ambient and diffuse colour, and their alpha that of the material.
// 2. Colour = emissive. On a lit shape each light adds dimmer * f * (ambient * its ambient + diffuse * its diffuse *
//    how far the surface faces it). Then it is held between 0 and 1.
// 3. The base map multiplies colour and alpha; with the mode "highlight" only the colour, for the alpha of hull images
//    is their glow mask. The dark map multiplies, the glow map adds its colour, the glow alpha map its colour * alpha.
// 4. Fog.
// 5. Where the shape has highlights, each directional light adds one, which is computed at the vertices. The gloss map
//    multiplies them. Then blending.

void NiRenderer::Local::SetView(const NiCamera& camera)
{
    uploads.Use(*target);
    state->SetViewport(GetArea(camera.GetViewport()));
    screenSpace = false;

    const auto& m = camera.GetWorldToCamera();
    const auto step = [&m](int row) { return NiPoint3(m[row][0], m[row][1], m[row][2]); };
    const NiFrustum& f = camera.GetFrustum();
    view.location = camera.GetWorldLocation(), view.direction = camera.GetWorldDirection();
    // The translation column is left out, because `SetPlace` works with positions relative to the
    // camera. Negating the second row makes y run downward.
    view.x = step(0), view.y = -step(1), view.z = step(2), view.depth = step(3);
    // The projection's own depth offset is lost with the translation column, so it is computed
    // here: near 1 and far 101 give -2 * 101 * 1 / 100 = -2.02.
    view.nearest = -2 * f.m_fFar * f.m_fNear / (f.m_fFar - f.m_fNear);
    // Clip coordinates span 2 across the frustum, so with left -0.5 and right 0.5 a particle of
    // radius 1 at depth 1 reaches 2 to either side of its centre.
    view.squareWidth = 2 / (f.m_fRight - f.m_fLeft), view.squareHeight = 2 / (f.m_fTop - f.m_fBottom);
    view.fogEnd = camera.GetFogEnd();
}

// Pixel centres lie on whole pixel positions, so everything moves half a pixel to the right and down, and a hair less
// for a full quad to cover the first column and row too.
void NiRenderer::Local::SetScreenSpace(const NiViewport& area)
{
    constexpr float halfPixel = 0.498f;
    uploads.Use(*target);
    const NiPixelArea pixels = GetArea(area);
    state->SetViewport(pixels);
    screenSpace = true;
    // In a viewport 640 wide, x = 0.5 lands at column 320.498, just short of the pixel centre at
    // 320.5. The y row is negated, so y = 1 is the top. An empty viewport counts as one pixel,
    // which avoids a division by zero.
    shape.clip[0] = {2, 0, 0, 2 * halfPixel / static_cast<float>(std::max(pixels.width, 1)) - 1};
    shape.clip[1] = {0, -2, 0, 2 * halfPixel / static_cast<float>(std::max(pixels.height, 1)) + 1};
    shape.clip[2] = {};
    shape.clip[3] = {0, 0, 0, 1};
}

void NiRenderer::Local::SetPlace(const NiTransform& world)
{
    // The rows from `SetScreenSpace` hold for all shapes drawn in it; a shape's own transform has
    // no effect there.
    if (screenSpace)
        return;
    const NiPoint3 place = world.translation - view.location;
    // Folds scale, rotation and translation into one row, since step dot (rotation * v * scale +
    // place) equals (transposed rotation * step * scale) dot v + step dot place.
    const auto row = [&](const NiPoint3& step, float start) {
        return NiVector4(world.rotation.TransposeTimes(step) * world.scale, step.Dot(place) + start);
    };
    shape.clip[0] = row(view.x, 0), shape.clip[1] = row(view.y, 0);
    shape.clip[2] = row(view.z, view.nearest), shape.clip[3] = row(view.depth, 0);
    // With the unit axes as steps the rows give the position relative to the camera along the
    // world's axes, the same space in which `SetLights` places the lamps.
    shape.place[0] = row(NiPoint3::UNIT_X, 0);
    shape.place[1] = row(NiPoint3::UNIT_Y, 0);
    shape.place[2] = row(NiPoint3::UNIT_Z, 0);
}

// Must run before `SetLights` and `SetHighlights`. It sets the fourth components of the ambient
// and diffuse colours to 0, and those two then write their counts there; when they return early,
// the 0 is already the right count.
void NiRenderer::Local::SetMaterial(const NiPropertyState& properties)
{
    const auto& material = Get<NiMaterialProperty>(properties);
    const auto source = Get<NiVertexColorProperty>(properties).source;
    const bool emissive = source == NiVertexColorProperty::SOURCE_EMISSIVE;
    shape.emissive = {emissive ? NiColor::BLACK : material.emissive, material.alpha};
    shape.ambient = {material.ambient, 0};
    shape.diffuse = {material.diffuse, 0};
    shape.vertexColor.x = emissive;
    shape.vertexColor.y = source == NiVertexColorProperty::SOURCE_AMB_DIFF;
    shape.vertexColor.z = source != NiVertexColorProperty::SOURCE_IGNORE;
}

// One light that is on makes the shape lit, even if it is ambient or finds no slot left. Without
// any, the shape shows its emissive colour alone.
void NiRenderer::Local::SetLights(const NiPropertyState& properties, const NiEffectState* effects)
{
    lightCount = 0;
    variant.isLit = false;
    if (screenSpace || !effects || Get<NiVertexColorProperty>(properties).lighting == NiVertexColorProperty::LIGHTING_E)
        return;

    NiColor ambient;
    for (const NiLight* light : effects->GetLights()) {
        if (!light->IsOn())
            continue;
        variant.isLit = true;
        const NiLight::Kind kind = light->GetKind();
        if (kind == NiLight::Kind::AMBIENT) {
            // Ambient lights are added up into one colour, so they take no slot and their number
            // is not limited.
            ambient = ambient + light->GetAmbient() * light->GetDimmer();
            continue;
        }
        // The loop goes on when the slots are full, because ambient lights may still follow.
        if (lightCount == NiShapeShader::MOST_LIGHTS)
            continue;
        NiLightValues& values = lights[lightCount++];
        values.ambient = {light->GetAmbient() * light->GetDimmer(), 1};
        values.diffuse = {light->GetDiffuse() * light->GetDimmer(), 0};
        // Values for a light without a cone: no cosine is as low as -2, so no direction falls
        // outside it. The constant term 1 above, with 0 for the linear and quadratic ones,
        // likewise means no fall-off with distance.
        values.axis = {0, 0, 0, -2};
        values.more = {};
        if (kind == NiLight::Kind::DIRECTIONAL) {
            // Reversed to point toward the light. The fourth component is 0 for a direction and 1
            // for a position.
            values.place = {-light->GetWorldDirection(), 0};
            continue;
        }
        // Whatever is neither ambient nor directional is cast without a check, so a new kind that
        // does not derive from `NiPointLight` needs its own case before this line.
        const auto& lamp = static_cast<const NiPointLight&>(*light);
        values.place = {lamp.GetWorld().translation - view.location, 1};
        values.ambient.w = lamp.GetConstant(), values.diffuse.w = lamp.GetLinear(), values.more.x = lamp.GetQuadratic();
        if (kind == NiLight::Kind::SPOT) {
            const auto& spot = static_cast<const NiSpotLight&>(lamp);
            values.axis = {spot.GetWorldDirection(), std::cos(spot.GetAngle())};
            values.more.y = spot.GetExponent();
        }
    }
    shape.ambient.w = static_cast<float>(lightCount);
    shape.ambientLight = {ambient, 0};
}

void NiRenderer::Local::SetHighlights(const NiPropertyState& properties, const NiEffectState* effects,
                                      const NiMatrix3& rotation)
{
    // The gain at or below which a light is left out: a dimmer of 0.5 and a strength of 0.05 give
    // 0.025, which is under 0.031.
    constexpr float faintest = 8.0f / 255;

    highlightCount = 0;
    variant.hasHighlights = false;
    const auto* const highlight = properties.Get<NiHighlightProperty>();
    const NiImage* const gloss = Get<NiMultiTextureProperty>(properties).maps[NiMultiTextureProperty::GLOSS].image;
    if (!highlight || !NiHighlightProperty::areShown || !gloss || !effects || screenSpace)
        return;
    for (const NiLight* light : effects->GetLights()) {
        const float gain = light->GetDimmer() * highlight->strength;
        // Halfway between the directions to the light and to the viewer. The camera's direction
        // serves for the whole shape, so one vector per light is enough. When the light shines
        // straight against the view the sum is zero and has no direction, which the length test
        // below catches.
        NiPoint3 halfway = -(light->GetWorldDirection() + view.direction);
        if (light->GetKind() != NiLight::Kind::DIRECTIONAL || !light->IsOn() || gain <= faintest ||
            halfway.Unitize() <= 0.0001f || highlightCount == NiShapeShader::MOST_LIGHTS)
            continue;
        // The transposed rotation is the inverse one; it brings the vector into the shape's own
        // axes, in which its normals are given.
        highlights[highlightCount++] = {{rotation.TransposeTimes(halfway), gain}, {light->GetDiffuse(), 0}};
    }
    variant.hasHighlights = highlightCount > 0;
    shape.diffuse.w = static_cast<float>(highlightCount);
}

void NiRenderer::Local::SetFog(const NiPropertyState& properties)
{
    const auto& fog = Get<NiFogProperty>(properties);
    // With a factor of 0 no distance produces fog, so returning early switches it off.
    shape.fog = {};
    if (screenSpace || !fog.GetFog())
        return;
    // A depth of 1 starts the fog at distance 1, and a depth of 0 only at its end. With an end of
    // 1001 and a depth of 0.5 it starts at 501, and the factor is 1 / 500. The lower limit in the
    // next line avoids a division by zero when start and end coincide.
    const float start = view.fogEnd - fog.depth * (view.fogEnd - 1);
    shape.fog = {start, 1 / std::max(view.fogEnd - start, 1e-6f), 0, 0};
    shape.fogColor = {fog.color, 0};
}

void NiRenderer::Local::SetState(const NiPropertyState& properties)
{
    // An invalid blend factor counts as GL_ONE.
    static constexpr GLenum factors[16] = {GL_ONE,
                                           GL_ZERO,
                                           GL_SRC_COLOR,
                                           GL_ONE_MINUS_SRC_COLOR,
                                           GL_DST_COLOR,
                                           GL_ONE_MINUS_DST_COLOR,
                                           GL_SRC_ALPHA,
                                           GL_ONE_MINUS_SRC_ALPHA,
                                           GL_DST_ALPHA,
                                           GL_ONE_MINUS_DST_ALPHA,
                                           GL_SRC_ALPHA_SATURATE,
                                           GL_ONE,
                                           GL_ONE,
                                           GL_ONE,
                                           GL_ONE,
                                           GL_ONE};
    const auto& alpha = Get<NiAlphaProperty>(properties);
    const auto& depth = Get<NiZBufferProperty>(properties);
    // The property's numbers index the table directly, so they must lie between 0 and 15.
    state->SetBlend(alpha.GetBlend(), factors[alpha.GetSource()], factors[alpha.GetDestination()]);
    state->SetDepth(!screenSpace && depth.GetTest(), !screenSpace && depth.GetWrite());
    state->SetWireframe(Get<NiWireframeProperty>(properties).GetWireframe());
}

void NiRenderer::Local::SetMaps(const NiPropertyState& properties, const NiGeometryData& data,
                                NiUploadedGeometry& uploaded)
{
    const auto& mode = Get<NiTextureModeProperty>(properties);
    NiImage* const image = Get<NiTextureProperty>(properties).GetImage();
    shape.vertexColor.w = mode.GetApply() != NiTextureModeProperty::APPLY_HIGHLIGHT;
    // White leaves a product unchanged, so a shape without an image keeps its plain colour.
    state->UseMap(BASE_MAP, image ? uploads.Use(*image, uploads.white) : uploads.white, mode.GetClamp(),
                  mode.GetFilter());
    uploads.SelectTextureSet(uploaded, data, BASE_MAP, 0);

    using Multi = NiMultiTextureProperty;
    const auto& maps = Get<Multi>(properties).maps;
    const bool dark = maps[Multi::DARK].image, glow = maps[Multi::GLOW].image,
               glowAlpha = maps[Multi::GLOW_ALPHA].image;
    // A dark map together with a glow alpha map has no variant of its own. It uses the one with
    // all maps, where the absent glow map is black and adds nothing.
    variant.extraMaps = glow || (dark && glowAlpha) ? NiShapeShader::ALL_EXTRA_MAPS
                        : dark                      ? NiShapeShader::DARK_ONLY
                        : glowAlpha                 ? NiShapeShader::GLOW_ALPHA_ONLY
                                                    : NiShapeShader::NO_EXTRA_MAPS;
    // The gloss image is dereferenced unchecked: `SetHighlights` sets this flag only after finding
    // the image in the same properties, so it has to run first.
    if (variant.hasHighlights)
        state->UseMap(GLOSS_MAP, uploads.Use(*maps[Multi::GLOSS].image, uploads.white),
                      NiTextureModeProperty::WRAP_S_WRAP_T, NiTextureModeProperty::FILTER_TRILERP);
    if (variant.extraMaps == NiShapeShader::NO_EXTRA_MAPS)
        return;
    // All three units are filled even if the shape has just one of the maps. An absent map gets
    // the colour that changes nothing: white where it multiplies, black where it adds.
    const auto use = [&](NiMap unit, const Multi::Map& map, GLuint none) {
        state->UseMap(unit, map.image ? uploads.Use(*map.image, none) : none, map.clamp, map.filter);
        uploads.SelectTextureSet(uploaded, data, unit, map.textureSet);
    };
    use(DARK_MAP, maps[Multi::DARK], uploads.white);
    use(GLOW_MAP, maps[Multi::GLOW], uploads.black);
    use(GLOW_ALPHA_MAP, maps[Multi::GLOW_ALPHA], uploads.black);
}

void NiRenderer::Local::UseProgram()
{
    NiShapeShader* program = GetProgram(variant).get();
    if (!program) {
        std::string error;
        // The slot is filled even on failure, so this branch runs once for each variant and a
        // shader error is not reported again at every draw.
        program = &MakeProgram(variant, error);
        if (!error.empty())
            DebugOutput(error + "\n");
    }
    program->Use(shape, {lights, static_cast<std::size_t>(lightCount)},
                 {highlights, static_cast<std::size_t>(highlightCount)});
}

void NiRenderer::DrawShape(NiGeometry& shape)
{
    const NiGeometryData* const data = shape.GetShownData();
    if (!data)
        return;
    NiUploadedGeometry& uploaded = local->uploads.Use(*data);
    const NiGeometryData::Drawing& drawing = uploaded.drawing;
    // Empty geometry leaves before any state is changed and does not count as a draw.
    if (drawing.count < 1)
        return;

    const bool squares = drawing.primitive == NiGeometryData::Primitive::SQUARES;
    // The primitive alone decides this cast, so only `NiParticlesData` may use `SQUARES`.
    const float radius = squares ? static_cast<const NiParticlesData*>(data)->radius : 0;
    const float isSquare = squares ? 1.0f : 0.0f;
    local->shape.square = {radius * local->view.squareWidth, radius * local->view.squareHeight, isSquare, 0};
    local->shape.arrays = {data->GetColors().empty() ? 0.0f : 1.0f, data->GetNormals().empty() ? 0.0f : 1.0f,
                           data->GetTextureSetCount() ? 1.0f : 0.0f, 0};
    local->SetPlace(shape.GetWorld());
    local->SetMaterial(*propertyState);
    local->SetLights(*propertyState, effectState);
    local->SetHighlights(*propertyState, effectState, shape.GetWorld().rotation);
    local->SetFog(*propertyState);
    local->SetState(*propertyState);
    local->SetMaps(*propertyState, *data, uploaded);
    // Particles and screen-space shapes are drawn whichever way their triangles wind.
    local->state->SetCulling(!local->screenSpace && !squares);
    // Comes last, since `SetLights`, `SetHighlights` and `SetMaps` each decide a part of the
    // variant that selects the program.
    local->UseProgram();

    ++statistics.draws;
    if (squares) {
        // Each particle is one instance of a four-vertex strip, so 100 particles add 200
        // triangles.
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, drawing.count);
        statistics.triangles += drawing.count * 2;
        return;
    }
    const bool lines = drawing.primitive == NiGeometryData::Primitive::LINES;
    // With an index buffer bound, the null pointer is an offset to its start. Indices of 16 bits
    // reach at most 65536 vertices.
    if (drawing.indices)
        glDrawElements(lines ? GL_LINES : GL_TRIANGLES, drawing.count, GL_UNSIGNED_SHORT, nullptr);
    else
        glDrawArrays(lines ? GL_LINES : GL_TRIANGLES, 0, drawing.count);
    // The count is that of the indices or, without them, of the vertices, so 36 make 12 triangles.
    // Lines add none.
    if (!lines)
        statistics.triangles += drawing.count / 3;
}

// The vertex shader makes a quad from four vertices without attributes, as it does for a particle.
void NiRenderer::Local::DrawQuad(NiImage& image, const NiPoint2& center, const NiPoint2& halfSize,
                                 NiTextureModeProperty::Filter filter)
{
    // Clears the transform, fog and flags of the last shape. The caller must have bound the frame
    // buffer and set the viewport, and has to set up screen space again before drawing more in it.
    shape = {};
    // Only the constant parts of the rows are set, so all four vertices start at the centre and
    // `square` spreads them.
    shape.clip[0].w = center.x, shape.clip[1].w = center.y, shape.clip[3].w = 1;
    shape.square = {halfSize.x, halfSize.y, 1, 0};
    // White times the base map is the image's own colour. The cleared `vertexColor.w` leaves the
    // map's alpha out, so the quad stays opaque.
    shape.emissive = {1, 1, 1, 1};
    state->SetBlend(false, GL_ONE, GL_ZERO);
    state->SetDepth(false, false);
    state->SetWireframe(false);
    state->SetCulling(false);
    state->UseVertexArray(noVertices);
    state->UseMap(BASE_MAP, uploads.Use(image, uploads.black), NiTextureModeProperty::CLAMP_S_CLAMP_T, filter);
    variant = {};
    lightCount = highlightCount = 0;
    UseProgram();
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
}

void NiRenderer::DrawImage(NiImage& image, int left, int top)
{
    const auto targetWidth = static_cast<float>(local->target->GetWidth());
    const auto targetHeight = static_cast<float>(local->target->GetHeight());
    const auto width_ = static_cast<float>(image.GetWidth()), height_ = static_cast<float>(image.GetHeight());
    const bool inScreenSpace = local->screenSpace;
    // Called for the target and the full viewport; `DrawQuad` replaces the transform it sets.
    local->SetScreenSpace({});
    // Has to precede the upload in `DrawQuad`, as an image halved by the cap would no longer match
    // the target pixel for pixel. The mark stays on the image.
    image.SetIgnoresSizeCap(true);
    // For an image 100 wide at column 10 of a target 640 wide, the centre is 120 / 640 - 1 =
    // -0.8125 and the half size 0.15625. The left edge is then at -0.96875, which is column 10
    // exactly.
    local->DrawQuad(image,
                    {(2 * static_cast<float>(left) + width_) / targetWidth - 1,
                     (2 * static_cast<float>(top) + height_) / targetHeight - 1},
                    {width_ / targetWidth, height_ / targetHeight}, NiTextureModeProperty::FILTER_NEAREST);
    ++statistics.draws;
    statistics.triangles += 2;

    // `SetScreenSpace` above turned this on, so it must be cleared for a caller that was neither
    // in screen space nor in a scene.
    local->screenSpace = false;
    if (inScreenSpace)
        BeginScreenSpace();
    else if (camera)
        local->SetView(*camera);
}
