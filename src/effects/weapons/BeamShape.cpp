/*
 * Keeps a beam's mesh facing whichever camera draws it. The constructor fixes the triangles and
 * the colours; positions, alpha and texture coordinates are written by each FitToCamera, which
 * asks the subclass for a profile, bends the beam away from the near plane if need be, turns its
 * open side from the viewer and fills the vertices. Draw puts the fitted transform in place only
 * while it draws. Aim must have set the length and the direction before that.
 */
#include "effects/weapons/BeamShape.h"

#include "effects/Quads.h"
#include "effects/RenderState.h"
#include "effects/passes/GlowPass.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "models/ImageManagerClass.h"

#include <algorithm>
#include <numbers>

constexpr int FEWEST_BEAM_SIDES = 4, MOST_BEAM_SIDES = 1024;

static NiMatrix3 TurnYOnto(const NiPoint3& direction)
{
    // For a direction along +y or -y the cross product vanishes. The angle is then 0 or pi, and x
    // serves as the axis because it is perpendicular to y.
    const NiPoint3 axis = direction.Cross(NiPoint3::UNIT_Y).Unitized();
    return NiMatrix3::Rotation(direction.AngleTo(NiPoint3::UNIT_Y), axis == NiPoint3::ZERO ? NiPoint3::UNIT_X : axis);
}

static NiColorA GetSideColor(const NiColorA& outer, const NiColorA& inner, int side, int sides)
{
    // Counts steps from the nearer edge. With 12 sides there are 5 steps, and sides 5 and 6 get
    // the full inner colour. With an odd count the middle side would overshoot, hence the limit of
    // 1. At least 4 sides are needed to keep the steps above zero.
    const int fromEdge = std::min(side, sides - 1 - side), steps = sides / 2 - 1;
    const float t = std::min(static_cast<float>(fromEdge) / static_cast<float>(steps), 1.0f);
    return {std::lerp(outer.r, inner.r, t), std::lerp(outer.g, inner.g, t), std::lerp(outer.b, inner.b, t), 0};
}

BeamShape::BeamShape(const BeamLook& look_, Fade fade_) : look(look_), fade(fade_)
{
    const int sides = std::clamp(look.sides, FEWEST_BEAM_SIDES, MOST_BEAM_SIDES);
    for (int side = 0; side < sides; ++side) {
        // Runs over half a circle from +x through +z to -x, so +z is the middle of the visible
        // face.
        const float angle = std::numbers::pi_v<float> * static_cast<float>(side) / static_cast<float>(sides - 1);
        sideDirections.push_back({std::cos(angle), std::sin(angle)});
    }

    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    // Vertices are laid out by layer, then ring, then side, the order in which WriteVertices fills
    // them. Twelve sides give 72 vertices a layer.
    const auto addLayer = [&](const NiColorA& outer, const NiColorA& inner) {
        const int first = static_cast<int>(arrays.colors.size());
        for (int i = 0; i < RINGS * sides; ++i)
            arrays.colors.push_back(GetSideColor(outer, inner, i % sides, sides));
        for (int side = 0; side < sides - 1; ++side)
            for (int ring = 0; ring < RINGS - 1; ++ring) {
                const int a = first + side + ring * sides, b = a + sides;
                triangles.push_back(Quads::Triangle(a, b + 1, a + 1));
                triangles.push_back(Quads::Triangle(b, b + 1, a));
            }
    };
    addLayer(look.outerShellColor, look.innerShellColor);
    addLayer(look.outerCoreColor, look.innerCoreColor);
    arrays.vertices.resize(arrays.colors.size());
    arrays.textures.resize(arrays.colors.size());
    SetData(new NiTriShapeData(std::move(arrays), std::move(triangles)));

    RenderState::SetTexture(*this, g_kImageManager.GetImage(look.textureName));
    RenderState::MakeLuminous(*this, RenderState::Blend::ADDITIVE);
    AttachProperty(new NiFogProperty);
    GlowPass::Include(*this);
}

void BeamShape::Aim(const NiPoint3& direction, float length_, float widestRadius)
{
    length = length_;
    SetRotation(TurnYOnto(direction));
    // The vertices are not written until a draw, so the bound is set from the beam's measures. A
    // length of 100 and a radius of 2 give a sphere of radius 52 around the middle.
    GetData()->SetBound({{0, length / 2, 0}, length / 2 + std::abs(widestRadius)});
    MarkBoundChanged();
}

float BeamShape::GetTaperLength() const
{
    // The maximum is applied last and wins even over a larger minimum. Length 100 and ratio 0.25
    // give 12.5; a minimum of 20 raises that to 20, and a maximum of 15 brings it down to 15.
    return std::min(std::max(0.5f * length * look.taperRatio, look.taperMinLength), look.taperMaxLength);
}

// A beam that passed through the view would be cut open by the near plane. Its hidden end is swung aside until it
// leaves at the edge of the screen. The test plane lies one unit ahead in every depth pass, so that all bend it alike.
NiTransform BeamShape::BendPastCamera(const NiCamera& camera, const Profile& profile) const
{
    NiTransform placed = GetWorld();
    const NiPoint3 start = placed.translation, end = placed.Apply({0, length, 0});
    const NiPoint3 center = camera.GetWorldLocation() + camera.GetWorldDirection();
    const float startDepth = (start - center).Dot(camera.GetWorldDirection());
    const float endDepth = (end - center).Dot(camera.GetWorldDirection());
    // Both ends on one side of the test plane mean that the beam does not cross it. Past this
    // point the depths differ in sign, so the division below can't be by zero.
    if ((startDepth < 0) == (endDepth < 0))
        return placed;

    // Depths of -3 at the start and 9 at the end put the crossing a quarter of the way along.
    const float along = startDepth / (startDepth - endDepth);
    const NiPoint3 crossing = start + (end - start) * along;
    const float clearance = std::lerp(profile.startClearance, profile.endClearance, along);
    // A crossing that is already outside a side plane by the clearance can't be seen, so the beam
    // stays straight.
    for (int plane = NiCamera::PLANE_LEFT; plane <= NiCamera::PLANE_BOTTOM; ++plane)
        if (camera.GetPlane(plane).Distance(crossing) <= -clearance)
            return placed;

    const NiFrustum& frustum = camera.GetFrustum();
    const float edge = std::max({frustum.m_fLeft, frustum.m_fRight, frustum.m_fTop, frustum.m_fBottom});
    const NiPoint3 outward = (crossing - center).Unitized();
    // A crossing in the very centre of the view has no outward direction; the beam then leaves at
    // the bottom.
    const NiPoint3 offScreen =
        crossing + (outward == NiPoint3::ZERO ? -camera.GetWorldUp() : outward) * (edge + clearance);
    // The end in front of the plane stays where it is. If that is the far end, the origin must
    // move as well, because the mesh grows from its origin and keeps its length.
    const NiPoint3 direction = (startDepth < 0 ? end - offScreen : offScreen - start).Unitized();
    placed.rotation = TurnYOnto(direction);
    if (startDepth < 0)
        placed.translation = end - direction * (length * placed.scale);
    return placed;
}

NiTransform BeamShape::FitToCamera(const NiCamera& camera)
{
    // The profile is taken before the bend, which needs its clearances.
    const Profile profile = GetProfile(GetWorld().ApplyInverse(camera.GetWorldLocation()));
    NiTransform placed = BendPastCamera(camera, profile);

    // Shifting the texture against the turn keeps it from following the camera around the beam.
    const NiPoint3 toViewer = placed.rotation.TransposeTimes(-camera.GetWorldDirection());
    // The half-tube carries perimeterTiles over 180 degrees, so a turn of 30 degrees, where x is
    // 0.5, shifts the texture by a sixth of that.
    const float shift =
        std::asin(std::clamp(toViewer.x, -1.0f, 1.0f)) * std::numbers::inv_pi_v<float> * look.perimeterTiles;

    const NiPoint3 eye = placed.ApplyInverse(camera.GetWorldLocation());
    NiPoint2 facing{eye.x, eye.z};
    const float eyeDistance = facing.Unitize();
    // Turns the mesh about its own axis until +z points at the eye, which is why the eye is passed
    // on with x = 0. From a point on the axis no turn is defined, and the rotation is kept.
    if (eyeDistance > 0)
        placed.rotation =
            placed.rotation * NiMatrix3({facing.y, 0, -facing.x}, NiPoint3::UNIT_Y, {facing.x, 0, facing.y});

    WriteVertices(profile, {0, eye.y, eyeDistance}, std::abs(toViewer.y), toViewer.z < 0 ? -shift : shift);
    return placed;
}

void BeamShape::WriteVertices(const Profile& profile, const NiPoint3& eye, float steepness, float perimeterShift)
{
    constexpr float sideOnOpacity = 0.7f;
    const float perimeterStep = look.perimeterTiles / static_cast<float>(sideDirections.size() - 1);
    NiPoint3* vertex = GetData()->GetVertices().data();
    NiColorA* color = GetData()->GetColors().data();
    NiPoint2* texture = GetData()->GetTextures().data();
    // The shell comes first and the core second, as the constructor added them.
    for (const float layerScale : {1.0f, look.coreScale})
        for (const Ring& ring : profile.rings) {
            const float radius = ring.radius * layerScale;
            NiPoint2 uv{ring.height * look.tilesPerUnit + scroll, perimeterShift};
            for (const NiPoint2 side : sideDirections) {
                const NiPoint3 position{radius * side.x, ring.height, radius * side.y};
                if (fade == Fade::BY_VERTEX)
                    steepness = std::abs((eye - position).Unitized().y);
                // The middle of a beam seen from the side gets 0.7, which squares to 0.49; seen
                // along its axis it gets 1. The factor side.y is 0 at both edges, so the outline
                // fades out.
                const float opacity = (sideOnOpacity + steepness * (1 - sideOnOpacity)) * side.y * ring.opacity;
                *vertex++ = position;
                color++->a = opacity * opacity;
                *texture++ = uv;
                uv.y += perimeterStep;
            }
        }
    GetData()->Revise();
}

void BeamShape::Draw(NiRenderer& renderer)
{
    if (!renderer.GetCamera())
        return;
    // FitToCamera starts from the world transform, so the real one is restored after the draw;
    // otherwise the next camera or pass would bend a beam that is already bent.
    const NiTransform unfitted = GetWorld();
    PlaceInWorld(FitToCamera(*renderer.GetCamera()));
    NiTriShape::Draw(renderer);
    PlaceInWorld(unfitted);
}
