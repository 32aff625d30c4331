/*
 * Draws a field of streaks as one mesh with four vertices per trail. Advance moves the trails
 * toward negative y and puts those that leave back at the front. PreDisplay then sorts them for
 * the camera and writes the corners, so the vertices hold no usable shape before it has run. Trail
 * positions are in the node's own space.
 */
#include "ships/warp/WarpTrailNode.h"

#include "engine/meshes/NiTriShapeDynamicData.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiProperty.h"
#include "platform/Random.h"

#include <cmath>

constexpr float FIELD_HALF_WIDTH = 30, FIELD_HALF_LENGTH = 100, LENGTHWISE_JITTER = 10;

static float RandomOffset(float limit)
{
    return static_cast<float>(Random::Draw()) * 2 * limit / Random::LARGEST - limit;
}

static NiPoint3 PlaceTrail(bool spread)
{
    const float x = RandomOffset(FIELD_HALF_WIDTH);
    const float jitter = RandomOffset(LENGTHWISE_JITTER);
    // New trails enter between 90 and 110 once the jitter is added; a spread field fills -110 to
    // 110.
    const float y = spread ? RandomOffset(FIELD_HALF_LENGTH) : FIELD_HALF_LENGTH;
    return {x, y + jitter, RandomOffset(FIELD_HALF_WIDTH)};
}

static NiTriShapeData* NewTrailQuads(std::size_t count)
{
    NiVertexArrays arrays;
    arrays.vertices.resize(count * 4);
    arrays.colors.assign(count * 4, NiColorA(1, 1, 1, 1));
    std::vector<NiTriangle> triangles;
    for (std::size_t quad = 0; quad < count; ++quad) {
        // Indices have 16 bits, so 16384 quads are the most that fit. Quad 1 uses vertices 4 to 7.
        const auto corner = [quad](std::size_t i) { return static_cast<std::uint16_t>(quad * 4 + i); };
        arrays.textures.insert(arrays.textures.end(), {NiPoint2(0, 0), NiPoint2(1, 0), NiPoint2(1, 1), NiPoint2(0, 1)});
        triangles.push_back({{corner(0), corner(1), corner(2)}});
        triangles.push_back({{corner(0), corner(2), corner(3)}});
    }
    return new NiTriShapeDynamicData(std::move(arrays), std::move(triangles));
}

WarpTrailNode::WarpTrailNode(std::int32_t count, bool spread, const Look& look)
    : halfWidth(look.halfWidth), length(look.length), trails(static_cast<std::size_t>(count))
{
    for (Trail& trail : trails)
        trail.position = PlaceTrail(spread);
    SetData(NewTrailQuads(trails.size()));
    const NiPoint3 farCorner(FIELD_HALF_WIDTH, FIELD_HALF_LENGTH + LENGTHWISE_JITTER + length, FIELD_HALF_WIDTH);
    // Fixed, because PreDisplay keeps rewriting the vertices. With a length of 1.25 the corner is
    // (30, 111.25, 30) and the radius about 119.
    SetFixedBound({{}, farCorner.Length()});

    AttachProperty(new NiTextureProperty(look.texture));
    AttachProperty(new NiTextureModeProperty(NiTextureModeProperty::CLAMP_S_CLAMP_T));
    AttachProperty(
        new NiVertexColorProperty(NiVertexColorProperty::SOURCE_EMISSIVE, NiVertexColorProperty::LIGHTING_E));
    AttachProperty(new NiZBufferProperty(true, false));
    AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA, NiAlphaProperty::ALPHA_INVSRCALPHA));
}

void WarpTrailNode::Advance(float seconds)
{
    constexpr float speed = 30;
    int placementsLeft = 50; // The others wait for a later update.
    for (Trail& trail : trails) {
        trail.position.y -= speed * seconds;
        // The count drops just for trails past the end, as the others fail the first test. If 60
        // are past it, 10 keep moving and wait for the next call.
        if (trail.position.y <= -FIELD_HALF_LENGTH && placementsLeft-- > 0)
            trail.position = PlaceTrail(false);
    }
}

// An insertion sort, because the order hardly changes from one frame to the next.
void WarpTrailNode::SortBackToFront(const NiPoint3& viewDirection)
{
    for (std::size_t i = 0; i < trails.size(); ++i) {
        const Trail trail{trails[i].position, trails[i].position.Dot(viewDirection)};
        std::size_t slot = i;
        // Farthest first, as blending needs. The trails before this slot already have their new
        // depth, so old and new depths are not mixed.
        for (; slot > 0 && trails[slot - 1].depth < trail.depth; --slot)
            trails[slot] = trails[slot - 1];
        trails[slot] = trail;
    }
}

bool WarpTrailNode::PreDisplay(NiCamera& camera)
{
    SortBackToFront(GetWorld().rotation.TransposeTimes(camera.GetWorldDirection()));
    const NiPoint3 eye = GetWorld().ApplyInverse(camera.GetWorldLocation()), ahead(0, length, 0);
    NiPoint3* corner = GetData()->GetVertices().data();
    for (const Trail& trail : trails) {
        const NiPoint3& tail = trail.position;
        // At right angles to both the trail and the line to the eye, so the quad turns about its
        // length to face the camera. An eye 10 above the tail in z gives (10, 0, 0), then
        // (halfWidth, 0, 0).
        const NiPoint3 right = NiPoint3(eye.z - tail.z, 0, tail.x - eye.x).Unitized() * halfWidth;
        *corner++ = tail - right;
        *corner++ = tail + right;
        *corner++ = tail + right + ahead;
        *corner++ = tail - right + ahead;
    }
    GetData()->Revise();
    return true;
}
