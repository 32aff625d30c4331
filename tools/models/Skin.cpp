#include "tools/models/Skin.h"

#include "engine/math/NiMatrix3.h"
#include "tools/models/Parallel.h"

#include <cstdio>
#include <cstdlib>

// Corners of a cell are numbered by bits: x 1, y 2, z 4. Its twelve edges are numbered axis * 4 + bits of the start
// corner on the two other axes, the next axis first.
namespace skin {

using std::size_t;

constexpr int NONE = -1;

static constexpr int Next(int axis) { return (axis + 1) % 3; }
static constexpr int Last(int axis) { return (axis + 2) % 3; }
static constexpr int StartCorner(int edge)
{
    const int axis = edge / 4;
    return (edge & 1) << Next(axis) | (edge >> 1 & 1) << Last(axis);
}

// The four edges round a face, in turn, each between two of its corners.
struct Face {
    int corner[4], edge[4];
};
static constexpr Face MakeFace(int axis, int side)
{
    const int b = Next(axis), c = Last(axis), base = side << axis;
    // On axis b the start bits are (c, axis), on axis c they are (axis, b).
    return {{base, base | 1 << b, base | 1 << b | 1 << c, base | 1 << c},
            {b * 4 + 0 + side * 2, c * 4 + side + 2, b * 4 + 1 + side * 2, c * 4 + side}};
}
constexpr Face faces[6] = {MakeFace(0, 0), MakeFace(0, 1), MakeFace(1, 0),
                           MakeFace(1, 1), MakeFace(2, 0), MakeFace(2, 1)};

// The pieces of surface in a cell: for each crossed edge the number of its piece.
struct Pieces {
    std::int8_t ofEdge[12];
    std::int8_t count = 0;
};

// `joined` has a bit for each face on which two inside corners that only touch at a diagonal are joined, not parted.
static Pieces FindPieces(int inside, int joined)
{
    std::int8_t link[12][2];
    std::fill_n(&link[0][0], 24, std::int8_t{NONE});
    const auto connect = [&](int a, int b) {
        link[a][link[a][0] != NONE] = static_cast<std::int8_t>(b);
        link[b][link[b][0] != NONE] = static_cast<std::int8_t>(a);
    };
    for (int f = 0; f < 6; ++f) {
        int crossed[4], count = 0;
        for (int i = 0; i < 4; ++i)
            if ((inside >> faces[f].corner[i] & 1) != (inside >> faces[f].corner[(i + 1) % 4] & 1))
                crossed[count++] = faces[f].edge[i];
        if (count == 2)
            connect(crossed[0], crossed[1]);
        if (count == 4) { // edge i leads from corner i to the next: corner 0 stands between the last and the first
            const bool firstAlone = ((inside >> faces[f].corner[0] & 1) != 0) != ((joined >> f & 1) != 0);
            connect(crossed[0], crossed[firstAlone ? 3 : 1]);
            connect(crossed[2], crossed[firstAlone ? 1 : 3]);
        }
    }
    Pieces pieces;
    std::fill_n(pieces.ofEdge, 12, std::int8_t{NONE});
    for (int e = 0; e < 12; ++e) {
        if (link[e][0] == NONE || pieces.ofEdge[e] != NONE)
            continue;
        for (int at = e; at != NONE;) {
            pieces.ofEdge[at] = pieces.count;
            const int a = link[at][0], b = link[at][1];
            at = pieces.ofEdge[a] == NONE ? a : pieces.ofEdge[b] == NONE ? b : NONE;
        }
        ++pieces.count;
    }
    return pieces;
}

struct Crossing {
    NiPoint3 place, normal;
};

struct Cell {
    int x, y, z;
    int inside = 0, joined = 0;
    int firstVertex = 0;
    Pieces pieces;
    Crossing crossing[3]; // on the three edges that start at the cell's lowest corner
};

class Skinner {
public:
    Skinner(const Field& field_, const BoundingBox& bounds, float size_)
        : field(field_), size(size_), grid(field, bounds, size)
    {}

    Mesh Run()
    {
        FindCells();
        PartTouchingPieces();
        PlaceVertices();
        Connect();
        return std::move(mesh);
    }

private:
    void FindCells()
    {
        const int last[] = {grid.GetPoints(0) - 1, grid.GetPoints(1) - 1, grid.GetPoints(2) - 1};
        for (int z = 0; z <= last[2]; ++z)
            for (int y = 0; y <= last[1]; ++y)
                for (int x = 0; x <= last[0]; x += y % last[1] && z % last[2] ? last[0] : 1)
                    if (grid.At(x, y, z) < 0) {
                        const NiPoint3 p = grid.Place(x, y, z);
                        std::fprintf(stderr, "The shape leaves its bounds at %g, %g, %g.\n", static_cast<double>(p.x),
                                     static_cast<double>(p.y), static_cast<double>(p.z));
                        std::exit(1);
                    }
        std::vector<std::vector<Cell>> layers(static_cast<size_t>(grid.GetPoints(2) - 1));
        Parallel(grid.GetPoints(2) - 1, [&](int z) {
            for (int y = 0; y + 1 < grid.GetPoints(1); ++y)
                for (int x = 0; x + 1 < grid.GetPoints(0); ++x) {
                    int inside = 0;
                    for (int corner = 0; corner < 8; ++corner)
                        inside |= (grid.At(x + (corner & 1), y + (corner >> 1 & 1), z + (corner >> 2)) < 0) << corner;
                    if (inside != 0 && inside != 255)
                        layers[static_cast<size_t>(z)].push_back({x, y, z, inside, 0, 0, FindPieces(inside, 0), {}});
                }
        });
        number.assign(grid.GetPointCount(), NONE);
        for (const std::vector<Cell>& layer : layers)
            for (const Cell& cell : layer) {
                number[grid.Index(cell.x, cell.y, cell.z)] = static_cast<int>(cells.size());
                cells.push_back(cell);
            }
    }
    Cell* CellAt(int x, int y, int z)
    {
        if (x < 0 || y < 0 || z < 0)
            return nullptr;
        const int n = number[grid.Index(x, y, z)];
        return n == NONE ? nullptr : &cells[static_cast<size_t>(n)];
    }

    // Where two cells would be tied together twice across one face, four triangles would share an edge. Joining that
    // face's corners the other way splits the piece in both cells.
    void PartTouchingPieces()
    {
        for (Cell& cell : cells)
            for (int axis = 0; axis < 3; ++axis) {
                const Face &here = faces[axis * 2 + 1], &there = faces[axis * 2];
                Cell* other = CellAt(cell.x + (axis == 0), cell.y + (axis == 1), cell.z + (axis == 2));
                if (!other || !AllOnePiece(cell, here) || !AllOnePiece(*other, there))
                    continue;
                cell.joined |= 1 << (axis * 2 + 1);
                other->joined |= 1 << (axis * 2);
                cell.pieces = FindPieces(cell.inside, cell.joined);
                other->pieces = FindPieces(other->inside, other->joined);
            }
    }
    static bool AllOnePiece(const Cell& cell, const Face& face)
    {
        const int piece = cell.pieces.ofEdge[face.edge[0]];
        return piece != NONE &&
               std::all_of(face.edge, face.edge + 4, [&](int e) { return cell.pieces.ofEdge[e] == piece; });
    }

    void PlaceVertices()
    {
        constexpr int batch = 512;
        const int batches = static_cast<int>((cells.size() + batch - 1) / batch);
        const auto forEach = [&](const auto& work) {
            Parallel(batches, [&](int b) {
                for (size_t i = static_cast<size_t>(b) * batch;
                     i < std::min(cells.size(), static_cast<size_t>(b + 1) * batch); ++i)
                    work(cells[i]);
            });
        };
        forEach([&](Cell& cell) {
            for (int axis = 0; axis < 3; ++axis)
                if ((cell.inside & 1) != (cell.inside >> (1 << axis) & 1))
                    cell.crossing[axis] = Cross(cell, axis);
        });
        int vertices = 0;
        for (Cell& cell : cells) {
            cell.firstVertex = vertices;
            vertices += cell.pieces.count;
        }
        mesh.points.resize(static_cast<size_t>(vertices));
        forEach([&](Cell& cell) {
            for (int piece = 0; piece < cell.pieces.count; ++piece)
                mesh.points[static_cast<size_t>(cell.firstVertex + piece)] = Meet(cell, piece);
        });
    }

    // Where the surface crosses the edge that leads from the cell's lowest corner along an axis.
    Crossing Cross(const Cell& cell, int axis) const
    {
        const NiPoint3 start = grid.Place(cell.x, cell.y, cell.z);
        const auto at = [&](float t) {
            NiPoint3 p = start;
            p[axis] += t * size;
            return p;
        };
        float low = 0, high = 1;
        float atLow = grid.At(cell.x, cell.y, cell.z);
        float atHigh = grid.At(cell.x + (axis == 0), cell.y + (axis == 1), cell.z + (axis == 2));
        float t = 0.5f;
        for (int step = 0; step < 6; ++step) {
            t = std::clamp(atLow / (atLow - atHigh), 0.05f,
                           0.95f); // false position, kept off the ends so that it never sticks
            t = low + (high - low) * t;
            const float value = field(at(t));
            if (std::abs(value) < size * 1e-3f)
                break;
            const bool sameAsLow = (value < 0) == (atLow < 0);
            (sameAsLow ? low : high) = t;
            (sameAsLow ? atLow : atHigh) = value;
        }
        return {at(t), shape::Normal(field, at(t), size * 0.02f)};
    }

    // The place nearest to all tangent planes of the piece's crossings, inside the cell. Directions in which the planes
    // say little are left at the crossings' mean.
    NiPoint3 Meet(const Cell& cell, int piece)
    {
        Crossing crossings[12];
        int count = 0;
        for (int e = 0; e < 12; ++e)
            if (cell.pieces.ofEdge[e] == piece) {
                const int start = StartCorner(e);
                crossings[count++] =
                    CellAt(cell.x + (start & 1), cell.y + (start >> 1 & 1), cell.z + (start >> 2))->crossing[e / 4];
            }
        NiPoint3 mean;
        for (int i = 0; i < count; ++i)
            mean += crossings[i].place / static_cast<float>(count);
        NiMatrix3 planes;
        NiPoint3 offset;
        for (int i = 0; i < count; ++i) {
            const NiPoint3& n = crossings[i].normal;
            for (int r = 0; r < 3; ++r)
                planes.SetRow(r, planes.GetRow(r) + n * n[r]);
            offset += n * n.Dot(crossings[i].place - mean);
        }
        float strength[3];
        NiPoint3 axis[3];
        planes.EigenSolveSymmetric(strength, axis);
        const float strongest = std::max({strength[0], strength[1], strength[2]});
        NiPoint3 place = mean;
        for (int i = 0; i < 3; ++i)
            if (strength[i] > strongest * 0.05f)
                place += axis[i] * (axis[i].Dot(offset) / strength[i]);
        const NiPoint3 low = grid.Place(cell.x, cell.y, cell.z);
        for (int i = 0; i < 3; ++i)
            place[i] = std::clamp(place[i], low[i], low[i] + size);
        return place;
    }

    // Each crossed edge of the grid ties the four cells round it together.
    void Connect()
    {
        for (Cell& cell : cells)
            for (int axis = 0; axis < 3; ++axis) {
                const bool inside = cell.inside & 1;
                if (inside == ((cell.inside >> (1 << axis) & 1) != 0))
                    continue;
                std::int32_t quad[4];
                constexpr int back[4][2] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
                for (int i = 0; i < 4; ++i) {
                    int at[3] = {cell.x, cell.y, cell.z};
                    at[Next(axis)] -= back[i][0], at[Last(axis)] -= back[i][1];
                    const Cell& neighbour = *CellAt(at[0], at[1], at[2]);
                    quad[i] = neighbour.firstVertex + neighbour.pieces.ofEdge[axis * 4 + back[i][0] + back[i][1] * 2];
                }
                if (!inside)
                    std::swap(quad[1], quad[3]);
                AddQuad(quad);
            }
    }
    // Along the diagonal that bends the two halves less.
    void AddQuad(const std::int32_t (&q)[4])
    {
        const auto bend = [&](const Mesh::Triangle& a, const Mesh::Triangle& b) {
            return mesh.FaceNormal(a).Unitized().Dot(mesh.FaceNormal(b).Unitized());
        };
        const Mesh::Triangle a{q[0], q[1], q[2]}, b{q[0], q[2], q[3]}, c{q[1], q[2], q[3]}, d{q[1], q[3], q[0]};
        const bool first = bend(a, b) >= bend(c, d);
        mesh.triangles.push_back(first ? a : c);
        mesh.triangles.push_back(first ? b : d);
    }

    const Field& field;
    const float size;
    const DistanceGrid grid;
    std::vector<int> number; // of the cell whose lowest corner it is
    std::vector<Cell> cells;
    Mesh mesh;
};

} // namespace skin

Mesh SkinOf(const Field& field, const BoundingBox& bounds, float cell)
{
    return skin::Skinner(field, bounds, cell).Run();
}
