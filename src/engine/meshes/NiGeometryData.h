#pragma once

#include "engine/math/NiBound.h"
#include "engine/math/NiColor.h"
#include "engine/math/NiPoint2.h"
#include "engine/math/NiTransform.h"
#include "engine/objects/NiObject.h"
#include "engine/objects/NiRevision.h"
#include "engine/renderer/NiRendererData.h"

#include <memory>
#include <span>
#include <vector>

class NiGeometry;

// Vertex attribute arrays. An array is either empty or has one entry per vertex; `textures` has that many for each UV
// set, one set after another.
struct NiVertexArrays {
    std::vector<NiPoint3> vertices{}, normals{};
    std::vector<NiColorA> colors{};
    std::vector<NiPoint2> textures{};
};

// The vertex data of a shape. It is reference counted: clones and copies of a shape share it, so a shape whose vertices
// are to change must get its own data first.
//
// The arrays can be written at any time, their lengths stay. Afterwards call one of
//  - `Revise`: upload again at the next draw;
//  - `MarkChanged`: the same, and the bound is worked out again. Until then a bound set by hand stays.
class NiGeometryData : public NiObject {
    NI_CLASS(NiGeometryData, NiObject)

    static constexpr int MOST_VERTICES = 65535;
    static constexpr int MOST_TEXTURE_SETS = 16;

    NiGeometryData() = default;
    explicit NiGeometryData(NiVertexArrays arrays);

    int GetVertexCount() const { return static_cast<int>(arrays.vertices.size()); }
    // How many vertices are drawn, counted from the first. Only dynamic data draws fewer than all.
    int GetActiveVertexCount() const { return activeVertices; }

    std::span<NiPoint3> GetVertices() { return arrays.vertices; }
    std::span<const NiPoint3> GetVertices() const { return arrays.vertices; }
    std::span<NiPoint3> GetNormals() { return arrays.normals; } // empty when there are none, like all that follow
    std::span<const NiPoint3> GetNormals() const { return arrays.normals; }
    std::span<NiColorA> GetColors() { return arrays.colors; }
    std::span<const NiColorA> GetColors() const { return arrays.colors; }
    int GetTextureSetCount() const { return textureSets; }
    std::span<NiPoint2> GetTextures(int set = 0) { return {arrays.textures.data() + SetStart(set), SetSize(set)}; }
    std::span<const NiPoint2> GetTextures(int set = 0) const
    {
        return {arrays.textures.data() + SetStart(set), SetSize(set)};
    }
    const NiVertexArrays& GetArrays() const { return arrays; } // to copy from

    void Revise() { revision.Raise(); }
    void MarkChanged();
    void ResetRevision() { revision.Reset(), rendererData.reset(); } // forgets what was uploaded
    NiRevision GetRevision() const { return revision; }

    // In model space, around the active vertices unless it was set by hand.
    const NiBound& GetBound() const;
    void SetBound(const NiBound& bound);

    // The primitive that the renderer draws: triangle or line lists, indexed or not, or a camera-facing square at each
    // vertex.
    enum class Primitive { TRIANGLES, LINES, SQUARES };
    struct Drawing {
        Primitive primitive;
        int count; // of indices, or of vertices where there are no indices
        const std::uint16_t* indices = nullptr;
    };
    virtual Drawing GetDrawing() const { return {Primitive::TRIANGLES, activeVertices - activeVertices % 3}; }

    void Transform(const NiTransform& transform); // transforms vertices and normals

    void Fields(NiStream& stream) override;

    mutable std::unique_ptr<NiRendererData> rendererData;

protected:
    int activeVertices = 0;
    NiVertexArrays arrays;

private:
    friend class NiGeometry;

    std::size_t SetStart(int set) const { return static_cast<std::size_t>(set) * arrays.vertices.size(); }
    std::size_t SetSize(int set) const { return set < textureSets ? arrays.vertices.size() : 0; }

    int textureSets = 0;
    NiRevision revision;
    mutable bool boundIsKnown = false;
    mutable NiBound bound;
    std::vector<NiGeometry*> shapes; // that have this data
};
