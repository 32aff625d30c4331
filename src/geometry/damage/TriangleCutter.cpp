/*
 * Splits triangles by damage into up to three meshes, and darkens the hull's vertices as the field
 * rises. `Begin` comes first, then `Cut` or `CutLarge` for each triangle. Both end in the same
 * walk around a triangle and differ in where its points come from: the shape's own vertices, or a
 * grid made for that one triangle. The two sources keep their crossings in one array.
 */
#include "geometry/damage/TriangleCutter.h"

#include <utility>

void TriangleCutter::Source::Reset(std::span<const float> newField)
{
    field = newField;
    // Point numbers start again with each grid, so vertices of the last one must not be found. Its
    // crossings stay in the shared array, but no list leads to them any more.
    built.assign(field.size(), MeshBuilder::NO_VERTEX);
    lastCrossings.assign(field.size(), NONE);
}

TriangleCutter::Point TriangleCutter::Source::Get(std::size_t index) const
{
    return {positions[index], normals.empty() ? NiPoint3::UNIT_X : normals[index],
            textures.empty() ? NiPoint2::ZERO : textures[index], field[index]};
}

void TriangleCutter::Begin(const NiTriShapeData& shape, std::span<const float> field, const DamageSettings& settings,
                           bool isFlat_)
{
    thresholds[HULL] = settings.innerThreshold;
    // Keeps the borders in order. With thresholds of 1 and 0.5 both lie at 1, and no value falls
    // in the rim.
    thresholds[RIM] = std::max(settings.outerThreshold, settings.innerThreshold);
    isFlat = isFlat_;
    original.positions = shape.GetVertices();
    original.normals = shape.GetNormals();
    original.textures = shape.GetTextures();
    original.Reset(field);
    crossings.clear();
    for (MeshBuilder& mesh : meshes)
        mesh.Reset();
}

// Whether the values are all untouched, all sooty, all rim or all hole.
bool TriangleCutter::IsEven(std::span<const float> field) const
{
    // Zero next to slight damage is not even, although both are hull: the soot has to fade between
    // the points.
    const auto [lowest, highest] = std::ranges::minmax(field);
    return highest <= 0 || (lowest > 0 && GetZone(lowest) == GetZone(highest));
}

void TriangleCutter::CutLarge(const NiTriangle& triangle, const TriangleGrid& grid, std::span<const float> field)
{
    if (IsEven(field))
        return Cut(triangle);

    const auto interpolate = [&grid]<class T>(std::span<const T> corners, std::vector<T>& points) {
        points.clear();
        if (!corners.empty())
            grid.ForEachPoint(corners, [&points](std::size_t, const T& value) { points.push_back(value); });
        return std::span<const T>(points);
    };
    subdivided.positions = interpolate(original.positions, gridPoints.vertices);
    subdivided.normals = interpolate(original.normals, gridPoints.normals);
    subdivided.textures = interpolate(original.textures, gridPoints.textures);
    subdivided.Reset(field);
    // At most 128 steps give 129 * 130 / 2 = 8,385 points, so their numbers fit in 16 bits.
    grid.ForEachTriangle([this](const NiTriangle& small) { Cut(subdivided, small); });
}

// The field is linear across a triangle, so its part in each zone is a convex polygon. A walk around the triangle finds
// that polygon's vertices: the corners in the zone, and the points where an edge crosses one of the zone's borders.
// Border n lies between the zones n and n + 1.
void TriangleCutter::Cut(Source& source, const NiTriangle& triangle)
{
    const int zones[] = {GetZone(source.field[triangle[0]]), GetZone(source.field[triangle[1]]),
                         GetZone(source.field[triangle[2]])};
    // Unless the damage is flat, the deep part is dropped, which leaves the hole open.
    const int last = std::min<int>(std::max({zones[0], zones[1], zones[2]}), isFlat ? DEEP : RIM);
    for (int number = std::min({zones[0], zones[1], zones[2]}); number <= last; ++number) {
        const auto zone = static_cast<Zone>(number);
        std::uint16_t polygon[5];
        std::size_t count = 0;
        for (int i = 0; i < 3; ++i) {
            const int next = i < 2 ? i + 1 : 0, step = zones[next] > zones[i] ? 1 : -1;
            if (zones[i] == zone)
                polygon[count++] = AddCorner(source, triangle[i], zone);
            // An edge may cross two borders. With corners in HULL, RIM and DEEP, the rim's polygon
            // gets border 0, the second corner, border 1, and on the way back borders 1 and 0:
            // five vertices, the most there can be.
            for (int from = zones[i]; from != zones[next]; from += step)
                if (from == zone || from + step == zone)
                    polygon[count++] =
                        AddCrossing(source, triangle[i], triangle[next], std::min(from, from + step), zone);
        }
        meshes[zone].AddPolygon({polygon, count});
    }
}

std::uint16_t TriangleCutter::AddCorner(Source& source, std::uint16_t index, Zone zone)
{
    // A corner lies in just one zone, so one index for each is enough.
    std::uint16_t& built = source.built[index];
    if (built == MeshBuilder::NO_VERTEX)
        built = AddVertex(source.Get(index), zone);
    return built;
}

std::uint16_t TriangleCutter::AddCrossing(Source& source, std::uint16_t a, std::uint16_t b, int border, Zone zone)
{
    // Always from the lower value to the higher. That also joins the two sides of a texture seam, whose vertices
    // differ.
    if (source.field[a] > source.field[b])
        std::swap(a, b);
    for (std::int32_t i = source.lastCrossings[a]; i != NONE;) {
        // The zone is part of the key because a crossing belongs to the meshes on both sides of
        // its border, with a vertex in each.
        const Crossing& known = crossings[static_cast<std::size_t>(i)];
        if (known.end == b && known.border == border && known.zone == zone)
            return known.vertex;
        i = known.previous;
    }

    const Point from = source.Get(a), to = source.Get(b);
    // The ends lie in different zones, so ordinary values never divide by zero. From 0.25 to 1.75
    // with a threshold of 1, the share is 0.5.
    const float exact = (thresholds[border] - from.field) / (to.field - from.field);
    const float share = exact > 0 ? exact : 0; // not a number where the field has overflowed
    const auto mix = [share](const auto& low, const auto& high) { return low + (high - low) * share; };
    const std::uint16_t vertex = AddVertex({mix(from.position, to.position), mix(from.normal, to.normal),
                                            mix(from.texture, to.texture), thresholds[border]},
                                           zone);
    // The new crossing becomes the head of the list at `a`, and the old head its `previous`.
    crossings.push_back({b, vertex, static_cast<std::int8_t>(border), static_cast<std::int8_t>(zone),
                         std::exchange(source.lastCrossings[a], static_cast<std::int32_t>(crossings.size()))});
    return vertex;
}

std::uint16_t TriangleCutter::AddVertex(const Point& point, Zone zone)
{
    if (zone != HULL)
        return meshes[zone].AddVertex(point.position, point.texture * DAMAGE_TEXTURE_SCALE);
    // Squared, so that soot darkens quickly: half the threshold leaves a shade of 0.25, and the
    // border itself is black.
    const float cleanness = point.field > 0 ? 1 - point.field / thresholds[HULL] : 1, shade = cleanness * cleanness;
    return meshes[HULL].AddVertex(point.position, point.texture, point.normal, {shade, shade, shade, 1});
}
