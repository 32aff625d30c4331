/*
 * Gives every triangle corner its own normal by working round one vertex at a time. A first pass
 * stores unit face normals and lists the corners that touch each vertex; the second groups those
 * corners and writes each sum back under its triangle and corner number. The result therefore runs
 * parallel to the mesh's triangles, and a vertex without triangles adds nothing.
 */
#include "tools/models/Dress.h"

#include <algorithm>
#include <cmath>

// Round each vertex the faces are joined into groups across edges that bend less than about 35 degrees. A group's
// normal is the sum of its faces' normals, each weighted by its angle at the vertex.
std::vector<std::array<NiPoint3, 3>> CornerNormals(const Mesh& mesh)
{
    constexpr float crease = 0.8f;
    struct Corner {
        std::size_t triangle, corner;
    };
    std::vector<std::vector<Corner>> around(mesh.points.size());
    std::vector<NiPoint3> faces;
    for (std::size_t t = 0; t < mesh.triangles.size(); ++t) {
        faces.push_back(mesh.FaceNormal(mesh.triangles[t]).Unitized());
        for (std::size_t i = 0; i < 3; ++i)
            around[static_cast<std::size_t>(mesh.triangles[t][i])].push_back({t, i});
    }
    std::vector<std::array<NiPoint3, 3>> normals(mesh.triangles.size());
    std::vector<std::size_t> group;
    for (const std::vector<Corner>& corners : around) {
        group.resize(corners.size());
        for (std::size_t i = 0; i < corners.size(); ++i)
            group[i] = i;
        for (std::size_t i = 0; i < corners.size(); ++i)
            for (std::size_t j = 0; j < corners.size(); ++j) {
                const Mesh::Triangle &a = mesh.triangles[corners[i].triangle], &b = mesh.triangles[corners[j].triangle];
                // Triangles wind the same way, so a shared edge leaves the vertex in one and
                // enters it in the other. Round vertex 5, {5, 7, 9} and {5, 3, 7} share the edge
                // 5-7: 7 comes after 5 in the first and before it in the second.
                if (a[(corners[i].corner + 1) % 3] != b[(corners[j].corner + 2) % 3])
                    continue;
                if (faces[corners[i].triangle].Dot(faces[corners[j].triangle]) < crease)
                    continue;
                // The whole group of j is relabelled, so joins chain from face to face. The label
                // is copied first because the loop overwrites group[j].
                const std::size_t from = group[j], to = group[i];
                for (std::size_t& g : group)
                    g = g == from ? to : g;
            }
        for (std::size_t i = 0; i < corners.size(); ++i) {
            NiPoint3 sum;
            for (std::size_t j = 0; j < corners.size(); ++j) {
                if (group[j] != group[i])
                    continue;
                const Mesh::Triangle& t = mesh.triangles[corners[j].triangle];
                const NiPoint3& here = mesh.points[static_cast<std::size_t>(t[corners[j].corner])];
                const NiPoint3 a =
                    (mesh.points[static_cast<std::size_t>(t[(corners[j].corner + 1) % 3])] - here).Unitized();
                const NiPoint3 b =
                    (mesh.points[static_cast<std::size_t>(t[(corners[j].corner + 2) % 3])] - here).Unitized();
                // Weighting by angle makes the cut of a flat face irrelevant: two corners of 45
                // degrees count like one of 90. Rounding can push the dot product past 1, where
                // acos gives NaN, hence the clamp.
                sum += faces[corners[j].triangle] * std::acos(std::clamp(a.Dot(b), -1.0f, 1.0f));
            }
            normals[corners[i].triangle][corners[i].corner] = sum.Unitized();
        }
    }
    return normals;
}
