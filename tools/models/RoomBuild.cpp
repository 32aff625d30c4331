/*
 * Builds a room's model and its textures from pieces that are given as distance functions. Each
 * piece is turned into a mesh, simplified, freed of hidden triangles, laid out in an atlas and
 * painted; then it gets its light as a light map, as vertex colours or not at all, and is hung
 * below the node of its fitting. Windows and displays follow, and the model is saved last. The
 * first file that cannot be written ends the work, and textures saved before that remain. The
 * heavy loops run in parallel, so the functions of the source must bear being called from several
 * threads at once.
 */
#include "tools/models/RoomBuild.h"

#include "engine/images/NiImage.h"
#include "tools/models/ModelFile.h"
#include "tools/models/Painter.h"
#include "tools/models/Parallel.h"
#include "tools/models/Simplify.h"
#include "tools/models/SkinFile.h"

#include <cstdio>

namespace room_build {

using std::size_t;

// The program rewrites these light maps while the light changes, so they must stay small.
constexpr int LIGHT_SIZE = 256;

// Red alert takes the light maps to a power, which leaves little of dim light. So the maps are bright, and the textures
// dark in return.
constexpr float REFLECTED = 0.82f;

// The alert light adds nothing to what is at full brightness already. So the walls stay below it by the colours of
// their vertices, and their textures are brighter in return.
constexpr float CALM_WALL = 0.7f;

// The nodes made from these are indexed by Fitting, so the names must keep the order of that
// enumeration.
constexpr const char* NODE_NAMES[] = {"Normal",           "Dim Maps",          "Gamma", "Red Off GlowAlpha",
                                      "Red On GlowAlpha", "Blinking GlowAlpha"};

// Relies on the order of the enumeration: every fitting from CHANDELIER on counts as a lamp.
static bool Shines(Fitting fitting) { return fitting >= Fitting::CHANDELIER; }

// The vertex colours take the place of the emissive colour, so they show without any light. With
// diffuse black, lamps in the scene add nothing, and `ambient` sets how much of the ambient light
// is added.
static void LightByVertexColors(NiAVObject& shape, float ambient)
{
    auto* const material = new NiMaterialProperty;
    material->ambient = NiColor::WHITE * ambient;
    material->diffuse = NiColor::BLACK;
    shape.AttachProperty(material);
    shape.AttachProperty(new NiVertexColorProperty(NiVertexColorProperty::SOURCE_EMISSIVE));
}

// Between the pulses of the alert such a lamp is dark.
static void Darken(NiAVObject& shape)
{
    auto* const material = new NiMaterialProperty;
    material->ambient = material->emissive = NiColor::WHITE * 0.15f;
    material->diffuse = NiColor::BLACK;
    shape.AttachProperty(material);
}

class Builder {
public:
    Builder(const RoomSource& source_, const std::string& file_)
        : source(source_), path(file_), folder(path.substr(0, path.rfind('/') + 1)),
          name(path.substr(folder.size(), path.rfind('.') - folder.size())),
          light([this](const NiPoint3& p) { return Solid(p, false); }, source.bounds, source.lamps), file(name)
    {}

    bool Run()
    {
        // Everything but the lamps shares this material, which darkens with the alert.
        NiPointer<NiNode> room(new NiNode);
        room->SetName("Dim Material");
        auto* const material = new NiMaterialProperty;
        material->ambient = material->emissive = NiColor::WHITE;
        material->diffuse = NiColor::BLACK;
        room->AttachProperty(material);
        file.GetScene().AttachChild(room);
        for (const char* const node : NODE_NAMES) {
            NiPointer<NiNode> made(new NiNode);
            made->SetName(node);
            room->AttachChild(made);
            nodes.push_back(made);
        }
        // Both nodes have to exist for this, so it comes after the loop. Properties of the props'
        // node then hold for the walls too.
        nodes[static_cast<size_t>(Fitting::PROPS)]->AttachChild(nodes[static_cast<size_t>(Fitting::WALLS)]);
        for (const RoomPiece& piece : source.pieces)
            if (!Add(piece))
                return false;
        std::printf("%s: %d triangles in %zu pieces\n", name.c_str(), triangles, source.pieces.size());
        AddWindows();
        return AddDisplays() && file.Save(path);
    }

private:
    // The distance from a point to the nearest piece, or 1e30 when there is none. Results up to 12
    // come from the shapes themselves; larger ones may be too small, but not too large, as long as
    // the bounds enclose the shapes.
    float Solid(const NiPoint3& p, bool withLamps) const
    {
        float nearest = 1e30f;
        for (const RoomPiece& piece : source.pieces) {
            if (Shines(piece.fitting) && !withLamps)
                continue;
            // the piece's bounding box gives a lower bound of its distance
            const BoundingBox& r = piece.source.bounds;
            const NiPoint3 middle = (r.low + r.high) * 0.5f, half = (r.high - r.low) * 0.5f;
            const float least = shape::Box(p - middle, half);
            if (least < nearest)
                nearest = std::min(nearest, least > 12 ? least : piece.source.shape(p));
        }
        return nearest;
    }

    // Takes away what lies in walls and other furniture, or outside.
    void DropHidden(Mesh& mesh) const
    {
        // Not a vector<bool>: its elements share bytes, and threads that write neighbouring ones
        // would overwrite each other's.
        std::vector<char> hidden(mesh.triangles.size());
        constexpr int batch = 256;
        // 600 triangles make three batches, the last with 88. When the count is a multiple of 256
        // the last batch is empty, which the min in the loop allows for.
        Parallel(static_cast<int>(mesh.triangles.size()) / batch + 1, [&](int b) {
            for (size_t t = static_cast<size_t>(b) * batch;
                 t < std::min(mesh.triangles.size(), static_cast<size_t>(b + 1) * batch); ++t)
                hidden[t] = IsHidden(mesh, mesh.triangles[t]);
        });
        size_t kept = 0;
        for (size_t t = 0; t < mesh.triangles.size(); ++t)
            if (!hidden[t])
                mesh.triangles[kept++] = mesh.triangles[t];
        mesh.triangles.resize(kept);
    }
    // A triangle counts as hidden only if none of the points sampled on it lies in the open. They
    // are taken along the lines from its middle to its corners and along its edges, just above the
    // surface.
    bool IsHidden(const Mesh& mesh, const Mesh::Triangle& t) const
    {
        constexpr float off = 0.5f;
        const NiPoint3 out = mesh.FaceNormal(t).Unitized() * off;
        const auto corner = [&](size_t i) { return mesh.points[static_cast<size_t>(t[i])]; };
        const NiPoint3 middle = (corner(0) + corner(1) + corner(2)) / 3;
        const auto isSeenBetween = [&](const NiPoint3& a, const NiPoint3& b) {
            // About one step for every 3 units: a line of 10 gets 3 steps and so 4 points. At
            // least one step is needed, or a line without length would divide by zero.
            const int steps = std::clamp(static_cast<int>((b - a).Length() / 3), 1, 30);
            for (int step = 0; step <= steps; ++step) {
                const NiPoint3 p = a + (b - a) * (static_cast<float>(step) / static_cast<float>(steps)) + out;
                // A point may be up to 8 outside the room. It was lifted by 0.5 and must keep more
                // than 0.15 from every piece, its own included, so a mesh that lies slightly below
                // the true surface still passes.
                if (source.inside(p) < 8 && Solid(p, true) > off * 0.3f)
                    return true;
            }
            return false;
        };
        // Drawn in by a twentieth, because the corners themselves often touch a neighbour. The
        // remainder is needed since the last edge asks for corner 3, which is corner 0.
        const auto nearCorner = [&](size_t i) { return middle + (corner(i % 3) - middle) * 0.95f; };
        for (size_t i = 0; i < 3; ++i)
            if (isSeenBetween(middle, nearCorner(i)) || isSeenBetween(nearCorner(i), nearCorner(i + 1)))
                return false;
        return true;
    }

    bool Add(const RoomPiece& piece)
    {
        const HullSource::Level& level = piece.source.levels[0];
        Mesh mesh = SkinOf(piece.source.shape, piece.source.bounds, piece.source.cell);
        mesh = Simplify(mesh, level.triangles, 1e30f);
        // This must come before the atlas, whose `owner` refers to triangles by index. Hidden ones
        // then take up no room in the texture either.
        DropHidden(mesh);
        triangles += static_cast<int>(mesh.triangles.size());

        // One texel of the light map covers 4 by 4 of a texture of 1024, so the last argument is 4
        // there; for 512 and less it is 2.
        const Atlas atlas(mesh, level.texture, std::max(level.texture / LIGHT_SIZE, 2));
        HullSource skinned = piece.source;
        const bool isWall = piece.fitting == Fitting::WALLS, isProp = piece.fitting == Fitting::PROPS;
        if (!Shines(piece.fitting))
            skinned.paint = [&paint = piece.source.paint, isWall](const Surface& s) {
                Paint dim = paint(s);
                // For walls the factor is about 1.17, which times the 0.7 of their vertices gives
                // 0.82 again, as for the other pieces that do not shine.
                dim.colour = dim.colour * (isWall ? REFLECTED / CALM_WALL : REFLECTED);
                return dim;
            };
        const Canvas canvas = PaintSkin(mesh, atlas, skinned);
        const std::string skin = name + piece.name;
        if (!SaveSkin(canvas, Shines(piece.fitting) ? Channels::COLOR_AND_GLOW : Channels::COLOR,
                      folder + skin + ".tga"))
            return false;
        const DressedMesh dressed = atlas.Dress(mesh);
        // Stays empty for fittings other than walls and props.
        std::vector<NiColorA> colors;
        if (isWall)
            colors.assign(dressed.points.size(), {CALM_WALL, CALM_WALL, CALM_WALL, 1});
        else if (isProp)
            colors = LightVertices(dressed);
        const NiPointer<NiTriShape> shape = ModelFile::MakeShape(piece.name, dressed, skin + ".tga", std::move(colors));
        // No light map dims what the alert light adds to a prop, so it takes only a little of it.
        if (isWall || isProp)
            LightByVertexColors(*shape, isWall ? 0.6f : 0.2f);
        if (piece.fitting == Fitting::ALARMS)
            Darken(*shape);
        // Another test that relies on the order of the enumeration. Walls get a light map on top
        // of their even vertex colours.
        if (piece.fitting <= Fitting::RIBS) {
            if (!SaveSkin(PaintLight(mesh, atlas, piece.source), Channels::COLOR, folder + skin + "_light.tga"))
                return false;
            auto* const maps = new NiMultiTextureProperty;
            maps->maps[NiMultiTextureProperty::DARK].image = new NiImage(skin + "_light.tga");
            shape->AttachProperty(maps);
        }
        nodes[static_cast<size_t>(piece.fitting)]->AttachChild(shape);
        return true;
    }

    std::vector<NiColorA> LightVertices(const DressedMesh& mesh) const
    {
        std::vector<NiColorA> colors(mesh.points.size());
        Parallel(static_cast<int>(colors.size()), [&](int i) {
            const auto v = static_cast<size_t>(i);
            const NiColor c = light.At(mesh.points[v], mesh.normals[v]);
            // Each call writes only its own element, so no lock is needed.
            colors[v] = {c.r, c.g, c.b, 1};
        });
        return colors;
    }

    // Bakes a piece's light map, with the UVs of its texture but fewer texels, each supersampled.
    Canvas PaintLight(const Mesh& mesh, const Atlas& atlas, const HullSource& piece) const
    {
        Canvas canvas(LIGHT_SIZE);
        std::vector<char> painted(canvas.texels.size());
        // The number of texture texels along one side of a light map texel. The atlas must be a
        // multiple of LIGHT_SIZE wide, and at least as wide, for the samples to cover it.
        const int width = atlas.size / LIGHT_SIZE;
        const Field& shape = piece.shape;
        Parallel(LIGHT_SIZE, [&](int y) {
            for (int x = 0; x < LIGHT_SIZE; ++x) {
                NiColor sum;
                int count = 0;
                for (int i = 0; i < 5; ++i) { // the middle and towards the corners
                    // With a width of 4 the samples are at (2,2), (0,3), (3,3), (0,0) and (3,0).
                    const int dx = i == 0  ? width / 2
                                   : i & 1 ? 0
                                           : width - 1,
                              dy = i == 0  ? width / 2
                                   : i > 2 ? 0
                                           : width - 1;
                    const int column = x * width + dx, row = y * width + dy;
                    const std::int32_t t = atlas.owner[static_cast<size_t>(row) * static_cast<size_t>(atlas.size) +
                                                       static_cast<size_t>(column)];
                    // Texels without a triangle have a negative owner. Samples 2 and 4 stand in
                    // only while nothing has been found, so at most three are lit for one texel.
                    if (t < 0 || (i > 0 && count > 0 && i % 2 == 0))
                        continue;
                    const NiPoint3 place =
                        atlas.PlaceAt(mesh, static_cast<size_t>(t),
                                      {static_cast<float>(column) + 0.5f, static_cast<float>(row) + 0.5f});
                    const NiPoint3 face = mesh.FaceNormal(mesh.triangles[static_cast<size_t>(t)]).Unitized(),
                                   normal = shape::Normal(shape, place, 0.4f);
                    // The shape's own normal is smoother than the flat face. Near a sharp edge it
                    // can belong to the other side, so beyond 60 degrees from the face, where the
                    // cosine is 0.5, the face's is used.
                    sum = sum + light.At(place, normal.Dot(face) > 0.5f ? normal : face);
                    ++count;
                }
                // Texels that no triangle touches stay unmarked in `painted`, which tells
                // FillBorders what is left to fill.
                if (count == 0)
                    continue;
                sum = sum * (1 / static_cast<float>(count));
                canvas.At(x, y) = {ToByte(sum.r), ToByte(sum.g), ToByte(sum.b), 0, 0};
                painted[static_cast<size_t>(y * LIGHT_SIZE + x)] = 1;
            }
        });
        canvas.FillBorders(std::move(painted));
        return canvas;
    }

    // All displays share one texture, four per row, from the top.
    bool AddDisplays()
    {
        if (source.displays.empty())
            return true;
        constexpr int across = 4, size = 2048, width = size / across;
        Canvas canvas(size);
        Parallel(size, [&](int y) {
            for (int x = 0; x < size; ++x) {
                float sum[3] = {};
                for (int i = 0; i < 4; ++i) {
                    const float px = (static_cast<float>(x % width) + (i & 1 ? 0.75f : 0.25f)) / width,
                                py = (static_cast<float>(y % width) + (i & 2 ? 0.75f : 0.25f)) / width;
                    // With cells of 512, the texel at x 600 and y 1100 is in column 1 of row 2, so
                    // it belongs to picture 9. All 16 cells are painted, so `display` must accept
                    // each number from 0 to 15, even one that no display shows. Rows run downward,
                    // hence 1 - py.
                    const Paint paint = source.display(y / width * across + x / width, px, 1 - py, 1.0f / width);
                    sum[0] += paint.colour.r, sum[1] += paint.colour.g, sum[2] += paint.colour.b;
                }
                canvas.At(x, y) = {ToByte(sum[0] / 4), ToByte(sum[1] / 4), ToByte(sum[2] / 4), 0, 0};
            }
        });
        DressedMesh mesh;
        for (const Display& display : source.displays) {
            const auto first = static_cast<std::int32_t>(mesh.points.size());
            const NiPoint3 normal = display.right.Cross(display.up).Unitized();
            // Half a texel. Kept this far inside its cell, a picture takes nothing from its
            // neighbours when the texture is filtered.
            constexpr float rim = 0.5f / width;
            for (int i = 0; i < 4; ++i) {
                const float x = i == 1 || i == 2 ? 1.0f : 0.0f, y = i >= 2 ? 1.0f : 0.0f;
                mesh.points.push_back(display.lowerLeft + display.right * x + display.up * y);
                mesh.normals.push_back(normal);
                mesh.texture.push_back(
                    {(static_cast<float>(display.picture % across) + std::clamp(x, rim, 1 - rim)) / across,
                     (static_cast<float>(display.picture / across) + std::clamp(1 - y, rim, 1 - rim)) / across});
            }
            // The indices count from the display's first corner, since all displays share one
            // mesh.
            mesh.triangles.push_back({first, first + 1, first + 2});
            mesh.triangles.push_back({first, first + 2, first + 3});
        }
        const NiPointer<NiTriShape> shape = ModelFile::MakeShape("Displays", mesh, name + "Displays.tga");
        NiPointer<NiNode> node(new NiNode);
        node->SetName("VEXILs");
        auto* const material = new NiMaterialProperty;
        material->ambient = material->diffuse = NiColor::BLACK;
        material->emissive = NiColor::WHITE;
        node->AttachProperty(material);
        node->AttachChild(shape);
        // Attached to the scene and not to "Dim Material", so the displays do not darken with the
        // alert.
        file.GetScene().AttachChild(node);
        return SaveSkin(canvas, Channels::COLOR, folder + name + "Displays.tga");
    }

    // The glass mirrors a little of the room's light, the more the nearer to the floor.
    void AddWindows()
    {
        const NiPointer<NiNode> node(new NiNode);
        node->SetName("Windows");
        // Source and destination both count in full, so the glass adds its colour to what is
        // behind it, and black leaves that unchanged.
        node->AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_ONE, NiAlphaProperty::ALPHA_ONE));
        node->AttachProperty(new NiVertexColorProperty(NiVertexColorProperty::SOURCE_EMISSIVE));
        auto* const material = new NiMaterialProperty;
        material->ambient = material->diffuse = NiColor::BLACK;
        node->AttachProperty(material);
        for (const std::vector<GlassPane>& window : source.windows) {
            NiVertexArrays arrays;
            std::vector<NiTriangle> faces;
            for (const GlassPane& pane : window) {
                const auto first = arrays.vertices.size();
                for (const NiPoint3& corner : pane.corners) {
                    // From 0 at the floor to 1 at the top of the bounds, which therefore must not
                    // be flat. Halfway up the shine is half of the full colour: 0.05, 0.04,
                    // 0.0275.
                    const float height =
                        (corner.z - source.bounds.low.z) / (source.bounds.high.z - source.bounds.low.z);
                    const NiColor shine = NiColor{0.10f, 0.08f, 0.055f} * (1 - height);
                    arrays.vertices.push_back(corner);
                    arrays.colors.push_back({shine.r, shine.g, shine.b, 1});
                }
                // Indices have 16 bits, so the panes of one window may have 65536 corners
                // together. The corners must go round the pane, because it is split along the line
                // from 0 to 2.
                const auto corner = [first](size_t i) { return static_cast<std::uint16_t>(first + i); };
                faces.push_back({{corner(0), corner(1), corner(2)}});
                faces.push_back({{corner(0), corner(2), corner(3)}});
            }
            node->AttachChild(new NiTriShape(std::move(arrays), std::move(faces)));
        }
        file.GetScene().AttachChild(node);
    }

    const RoomSource& source;
    const std::string path, folder, name;
    const RoomLight light;
    ModelFile file;
    std::vector<NiPointer<NiNode>> nodes; // by Fitting
    int triangles = 0;
};

} // namespace room_build

// Failures in writing a texture end up here too, and the message names the model in either case.
bool BuildRoom(const RoomSource& source, const std::string& file)
{
    if (room_build::Builder(source, file).Run())
        return true;
    std::fprintf(stderr, "%s cannot be written.\n", file.c_str());
    return false;
}
