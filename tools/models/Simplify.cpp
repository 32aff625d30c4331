/*
 * Thins out a triangle mesh by merging the two ends of an edge, cheapest first. The constructor
 * gives each corner its faces and a measure of distance to their planes; Run then queues the
 * edges, carries out the merges that pass IsAllowed, and packs what is left. Old queue entries are
 * not removed when a corner moves: they carry the ages of their ends and are thrown away when
 * those no longer match. The mesh should be closed, with its faces wound alike, since an edge is
 * offered from just one of its two faces.
 */
#include "tools/models/Simplify.h"

#include <algorithm>
#include <cmath>
#include <queue>

namespace simplify {

using std::size_t;

// The sum of squared distances to a set of planes, each weighted by its face's area.
struct Quadric {
    // The upper half of a symmetric 4 by 4 matrix; the lower half would repeat it, hence the
    // factor 2 in Error.
    double xx = 0, xy = 0, xz = 0, xw = 0, yy = 0, yz = 0, yw = 0, zz = 0, zw = 0, ww = 0;

    static Quadric Plane(const NiPoint3& n, const NiPoint3& through, double weight)
    {
        // With this w, n * p + w is the signed distance of p. The plane z = 3 with weight 2 gives
        // zz = 2, zw = -6, ww = 18, so a point at z = 5 costs 50 + 18 - 60 = 8, twice the square
        // of 2.
        const double x = n.x, y = n.y, z = n.z, w = -(x * through.x + y * through.y + z * through.z);
        return {weight * x * x, weight * x * y, weight * x * z, weight * x * w, weight * y * y,
                weight * y * z, weight * y * w, weight * z * z, weight * z * w, weight * w * w};
    }
    void operator+=(const Quadric& o)
    {
        xx += o.xx, xy += o.xy, xz += o.xz, xw += o.xw, yy += o.yy, yz += o.yz, yw += o.yw, zz += o.zz, zw += o.zw,
            ww += o.ww;
    }
    double Error(const NiPoint3& p) const
    {
        const double x = p.x, y = p.y, z = p.z;
        return xx * x * x + yy * y * y + zz * z * z + ww +
               2 * (xy * x * y + xz * x * z + yz * y * z + xw * x + yw * y + zw * z);
    }
    // False when the planes leave the place open.
    bool Best(NiPoint3& place) const
    {
        const double a = yy * zz - yz * yz, b = xz * yz - xy * zz, c = xy * yz - xz * yy;
        const double determinant = xx * a + xy * b + xz * c, trace = xx + yy + zz;
        // The trace cubed grows with the weights as the determinant does, so the test does not
        // depend on the size of the faces. Written with a negation, it refuses NaN too.
        if (!(std::abs(determinant) > 1e-4 * trace * trace * trace))
            return false;
        const double d = xx * zz - xz * xz, e = xy * xz - xx * yz, f = xx * yy - xy * xy;
        place = {static_cast<float>(-(a * xw + b * yw + c * zw) / determinant),
                 static_cast<float>(-(b * xw + d * yw + e * zw) / determinant),
                 static_cast<float>(-(c * xw + e * yw + f * zw) / determinant)};
        return true;
    }
};

struct Collapse {
    double cost;
    std::int32_t keep, drop, keepAge, dropAge;
    NiPoint3 place;

    bool operator<(const Collapse& o) const // the queue hands out the greatest
    {
        // Turned round so that the least cost comes out first. Equal costs are settled by the
        // corner numbers, which keeps the result the same from run to run.
        return cost != o.cost ? cost > o.cost : keep != o.keep ? keep > o.keep : drop > o.drop;
    }
};

class Simplifier {
public:
    Simplifier(const Mesh& mesh_, float longest_, const Field& kept)
        : mesh(mesh_), longest(longest_), corners(mesh.points.size())
    {
        // An empty field keeps nothing; otherwise corners where it is negative are barred from
        // merging.
        for (size_t v = 0; kept && v < corners.size(); ++v)
            corners[v].isKept = kept(mesh.points[v]) < 0;
        for (size_t t = 0; t < mesh.triangles.size(); ++t)
            for (const std::int32_t v : mesh.triangles[t])
                At(v).faces.push_back(static_cast<std::int32_t>(t));
        for (const Mesh::Triangle& t : mesh.triangles) {
            // The length of the face's normal serves as its weight, so big faces hold their planes
            // more firmly than small ones.
            NiPoint3 normal = mesh.FaceNormal(t);
            const float area = normal.Unitize();
            for (const std::int32_t v : t)
                At(v).quadric += Quadric::Plane(normal, Place(v), area);
        }
    }

    Mesh Run(int wanted)
    {
        for (const Mesh::Triangle& t : mesh.triangles)
            for (size_t i = 0; i < 3; ++i)
                if (t[i] < t[(i + 1) % 3])
                    Offer(t[i], t[(i + 1) % 3]);
        int left = static_cast<int>(mesh.triangles.size());
        // Can end with more triangles than wanted, when no permitted merge is left. A refused edge
        // comes back only if one of its ends takes part in a later merge.
        while (left > wanted && !queue.empty()) {
            const Collapse next = queue.top();
            queue.pop();
            if (At(next.keep).age == next.keepAge && At(next.drop).age == next.dropAge && IsAllowed(next))
                left -= Carry(next);
        }
        return Compact();
    }

private:
    struct Corner {
        std::vector<std::int32_t> faces;
        Quadric quadric;
        std::int32_t age = 0; // changes with every move; -1 once gone
        bool isKept = false;
    };

    Corner& At(std::int32_t v) { return corners[static_cast<size_t>(v)]; }
    NiPoint3& Place(std::int32_t v) { return mesh.points[static_cast<size_t>(v)]; }
    Mesh::Triangle& Face(std::int32_t t) { return mesh.triangles[static_cast<size_t>(t)]; }

    void Offer(std::int32_t a, std::int32_t b)
    {
        Quadric sum = At(a).quadric;
        sum += At(b).quadric;
        const NiPoint3 middle = (Place(a) + Place(b)) * 0.5f;
        const float length = (Place(a) - Place(b)).Length();
        Collapse offer{1e300, a, b, At(a).age, At(b).age, middle};
        NiPoint3 best;
        // Nearly parallel planes can put the best point far away, so it counts only within two
        // edge lengths of the middle.
        const bool solved = sum.Best(best) && (best - middle).Length() < length * 2;
        for (const NiPoint3& place : {solved ? best : middle, middle, Place(a), Place(b)}) {
            // Rounding can push the sum slightly below 0. On a tie the earlier place stays, so the
            // middle wins over the ends.
            const double cost = std::max(sum.Error(place), 0.0);
            if (cost < offer.cost)
                offer.cost = cost, offer.place = place;
        }
        offer.cost += 1e-7 * length * length * length * length; // flat places: short edges first, for even triangles
        queue.push(offer);
    }

    // The list comes out sorted and without doubles, as set_intersection needs it.
    void Neighbours(std::int32_t v, std::vector<std::int32_t>& out)
    {
        out.clear();
        for (const std::int32_t f : At(v).faces)
            for (const std::int32_t other : Face(f))
                if (other != v)
                    out.push_back(other);
        std::sort(out.begin(), out.end());
        out.erase(std::unique(out.begin(), out.end()), out.end());
    }

    bool IsAllowed(const Collapse& c)
    {
        if (At(c.keep).isKept || At(c.drop).isKept)
            return false;
        Neighbours(c.keep, aroundKeep);
        Neighbours(c.drop, aroundDrop);
        common.clear();
        std::set_intersection(aroundKeep.begin(), aroundKeep.end(), aroundDrop.begin(), aroundDrop.end(),
                              std::back_inserter(common));
        // More common neighbours than the two of the edge's own faces: the surface would be pinched there.
        if (common.size() != 2 || aroundKeep.size() + aroundDrop.size() < 8)
            return false;
        // Each common neighbour loses one face in the merge, and with 2 left the surface would
        // fold flat there.
        for (const std::int32_t v : common)
            if (At(v).faces.size() <= 3)
                return false;
        // Measures the edges as they would be after the merge, from the new place.
        for (const std::vector<std::int32_t>* around : {&aroundKeep, &aroundDrop})
            for (const std::int32_t v : *around)
                if (v != c.keep && v != c.drop && (Place(v) - c.place).SqrLength() > longest * longest)
                    return false;
        return KeepsItsFaces(c.keep, c.drop, c.place) && KeepsItsFaces(c.drop, c.keep, c.place);
    }
    // No face of v turns far or becomes a sliver when v moves; those shared with `other` vanish.
    bool KeepsItsFaces(std::int32_t v, std::int32_t other, const NiPoint3& place)
    {
        for (const std::int32_t f : At(v).faces) {
            const Mesh::Triangle& t = Face(f);
            if (t[0] == other || t[1] == other || t[2] == other)
                continue;
            // Taking the other two corners in the face's own order gives both normals the same
            // winding, so they can be compared.
            const size_t i = t[0] == v ? 0 : t[1] == v ? 1 : 2;
            const NiPoint3 &a = Place(t[(i + 1) % 3]), &b = Place(t[(i + 2) % 3]);
            const NiPoint3 before = (a - Place(v)).Cross(b - Place(v)), after = (a - place).Cross(b - place);
            const float longestSide = std::max({(a - b).SqrLength(), (a - place).SqrLength(), (b - place).SqrLength()});
            // The cross product is twice the area, so this compares height with longest side: a
            // side of 10 needs a height of 0.2. A face that was already thinner passes if its area
            // does not shrink.
            if (after.Length() < 0.02f * longestSide && after.Length() < before.Length())
                return false;
            // Allows a turn of up to about 72 degrees, whose cosine is 0.3.
            if (before.Dot(after) < 0.3f * before.Length() * after.Length())
                return false;
        }
        return true;
    }

    // Moves the faces of drop over to keep and returns how many vanished, which Run takes off its
    // count.
    int Carry(const Collapse& c)
    {
        int gone = 0;
        Corner &keep = At(c.keep), &drop = At(c.drop);
        for (const std::int32_t f : drop.faces) {
            Mesh::Triangle& t = Face(f);
            if (t[0] == c.keep || t[1] == c.keep || t[2] == c.keep) {
                for (const std::int32_t v : t)
                    if (v != c.drop)
                        std::erase(At(v).faces, f);
                t = {-1, -1, -1};
                ++gone;
                continue;
            }
            std::replace(t.begin(), t.end(), c.drop, c.keep);
            keep.faces.push_back(f);
        }
        drop.faces.clear();
        // Offers note ages of 0 or more, so -1 matches none of them. Raising the age of keep makes
        // its older offers stale as well, and the loop below queues new ones.
        drop.age = -1;
        keep.quadric += drop.quadric;
        ++keep.age;
        Place(c.keep) = c.place;
        Neighbours(c.keep, aroundKeep);
        for (const std::int32_t v : aroundKeep)
            Offer(std::min(c.keep, v), std::max(c.keep, v));
        return gone;
    }

    // Numbers points by their first use in a living face, so dropped corners fall away and the
    // faces keep their order.
    Mesh Compact()
    {
        Mesh result;
        std::vector<std::int32_t> place(mesh.points.size(), -1);
        for (const Mesh::Triangle& t : mesh.triangles) {
            if (t[0] < 0)
                continue;
            Mesh::Triangle& made = result.triangles.emplace_back();
            for (size_t i = 0; i < 3; ++i) {
                std::int32_t& v = place[static_cast<size_t>(t[i])];
                if (v < 0) {
                    v = static_cast<std::int32_t>(result.points.size());
                    result.points.push_back(Place(t[i]));
                }
                made[i] = v;
            }
        }
        return result;
    }

    // Must stand before corners, whose size is taken from this copy; the caller's mesh is not
    // touched.
    Mesh mesh;
    const float longest;
    std::vector<Corner> corners;
    std::priority_queue<Collapse> queue;
    std::vector<std::int32_t> aroundKeep, aroundDrop, common;
};

} // namespace simplify

Mesh Simplify(const Mesh& mesh, int triangles, float longest, const Field& kept)
{
    return simplify::Simplifier(mesh, longest, kept).Run(triangles);
}
