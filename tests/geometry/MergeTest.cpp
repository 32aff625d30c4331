/*
 * Builds small models from textured egg shapes, merges them and checks how many shapes remain and
 * where their vertices end up. Shapes are joined by texture, and those without one are dropped. A
 * model may also be a single shape, and a merge that would grow too large is left as separate
 * shapes.
 */
#include "engine/images/NiImage.h"
#include "geometry/MergeModelShapes.h"
#include "tests/geometry/RoundHull.h"

#include <gtest/gtest.h>

namespace {

// Gives the round hull texture coordinates, one per vertex, by rebuilding it from copied arrays.
// The mesh has 2 x size x size triangles, so size 8 makes 128 of them on 81 vertices. A null
// texture leaves the property off.
NiPointer<NiTriShape> MakePart(int size, const char* texture)
{
    const NiPointer<NiTriShape> plain = MakeRoundHull(size, size);
    NiVertexArrays arrays = plain->GetData()->GetArrays();
    arrays.textures.resize(arrays.vertices.size());
    const std::span<const NiTriangle> triangles = std::as_const(*plain->GetData()).GetTriangles();
    NiPointer<NiTriShape> part = new NiTriShape(std::move(arrays), {triangles.begin(), triangles.end()});
    if (texture)
        part->AttachProperty(new NiTextureProperty(NiPointer<NiImage>(new NiImage(texture))));
    return part;
}

// Two nacelles share their geometry; both are where they were, in one shape, and the node keeps its place.
TEST(Merge, ShapesOfOneTextureBecomeOne)
{
    const NiPointer<NiNode> parent = new NiNode, model = new NiNode, arm = new NiNode;
    const NiPointer<NiTriShape> port = MakePart(8, "Hull.tga"), starboard = MakePart(8, "Hull.tga");
    starboard->SetData(port->GetData());
    // Turn, shift and scale all differ from the port side, so the shared vertices are right in the
    // merged shape only if each part's own transform was applied to them.
    arm->SetLocal({NiMatrix3::ZRotation(1), {7, 0, 0}, 2});
    arm->AttachChild(starboard);
    model->AttachChild(port);
    model->AttachChild(arm);
    model->AttachChild(MakePart(8, "Glass.tga"));
    model->AttachChild(MakePart(8, nullptr)); // without texture: it goes
    parent->AttachChild(model);
    // World transforms have to be up to date before the vertices are read for comparison.
    parent->Update(0);
    const std::vector<NiPoint3> before = starboard->GetWorldVertices();

    const NiPointer<NiNode> merged = MergeModelShapes(*model);
    EXPECT_EQ(parent->GetChildAt(0), model);
    EXPECT_EQ(merged->GetName(), "Scene Root");
    ASSERT_EQ(merged->GetChildCount(), 2);
    auto* joined = NiDynamicCast<NiTriShape>(merged->GetChildAt(0));
    const std::vector<NiPoint3> after = joined->GetWorldVertices();
    ASSERT_EQ(after.size(), 2 * before.size());
    // The port part comes first with 81 vertices, so starboard's vertex i is found at 81 + i.
    for (std::size_t i = 0; i < before.size(); ++i)
        EXPECT_LT((after[before.size() + i] - before[i]).Length(), 1e-4f);
}

TEST(Merge, AModelOfOneShapeKeepsIt)
{
    const NiPointer<NiNode> parent = new NiNode;
    const NiPointer<NiTriShape> shape = MakePart(8, "Hull.tga");
    parent->AttachChild(shape);
    EXPECT_EQ(MergeModelShapes(*shape)->GetChildCount(), 1);
}

// Together the two parts would have 2 x 151 x 151 = 45,602 vertices, which 16 bits can still
// number, but 90,000 triangles, which they cannot. So the triangle count has to be watched as well
// as the vertex count.
TEST(Merge, NoShapeGetsTooLarge)
{
    const NiPointer<NiNode> model = new NiNode;
    for (int i = 0; i < 2; ++i)
        model->AttachChild(MakePart(150, "Hull.tga")); // 45,000 triangles each
    const NiPointer<NiNode> merged = MergeModelShapes(*model);
    EXPECT_EQ(merged->GetChildCount(), 2);
}

} // namespace
