/*
 * Turns a figure's description into a skinned model with its textures. The skin is meshed,
 * simplified and dressed; the dressed vertices are then shared out among the bones, and the
 * undressed mesh goes with its atlas to the painter. Skeleton, influences and bones are matched by
 * position in their lists, so their order must agree. Textures are written before the model file.
 */
#include "tools/models/FigureBuild.h"

#include "engine/animation/NiKeyframeController.h"
#include "engine/animation/NiSkinController.h"
#include "tools/models/ModelFile.h"
#include "tools/models/Painter.h"
#include "tools/models/Simplify.h"
#include "tools/models/Skeleton.h"
#include "tools/models/SkinFile.h"

#include <cstdio>

namespace figure_build {

using std::size_t;

// Skinning weights: the nearer a bone, the larger its weight; the three largest share the vertex.
static std::vector<NiSkinController::Influence> HoldVertices(const FigureSource& source, const DressedMesh& mesh)
{
    // One entry for each bone, even if it ends up holding nothing, because BuildFigure pairs entry
    // b with bone b.
    std::vector<NiSkinController::Influence> influences(skeleton.size());
    for (size_t b = 0; b < skeleton.size(); ++b)
        influences[b].rest.translation = -skeleton[b].joint;
    for (size_t v = 0; v < mesh.points.size(); ++v) {
        const NiPoint3& p = mesh.points[v];
        // By the place alone: where two parts meet, the vertices are doubled, and must stay together.
        const int part = source.skin.part ? source.skin.part(p) : 0;
        std::vector<std::pair<float, size_t>> holds;
        for (size_t b = 0; b < skeleton.size(); ++b) {
            // Raising the tip a little keeps the ends apart when joint and tip coincide. The added
            // 0.3 bounds the weight: where the distance is 0, the divisor is 0.3^4 = 0.0081
            // instead of 0. With the fourth power, doubling `far` leaves a sixteenth of the
            // weight.
            const float far = shape::Limb(p, skeleton[b].joint, skeleton[b].tip + NiPoint3(0, 0, 0.001f), 0) + 0.3f;
            if (const float hold = source.hold(part, p, static_cast<int>(b)); hold > 0)
                holds.emplace_back(hold / (far * far * far * far), b);
        }
        // Equal holds are ordered by bone number, so the choice of three does not depend on how
        // the sort treats ties.
        std::sort(holds.begin(), holds.end(), [](const auto& a, const auto& b) {
            return a.first != b.first ? a.first > b.first : a.second < b.second;
        });
        holds.resize(std::min<size_t>(holds.size(), 3));
        float sum = 0;
        for (const auto& [hold, b] : holds)
            sum += hold;
        // Holds of 6, 3 and 1 become 0.6, 0.3 and 0.1. If no bone holds the vertex, the loop is
        // empty and nothing is divided by the zero sum.
        for (const auto& [hold, b] : holds)
            if (hold > sum * 0.01f)
                influences[b].weights.push_back({static_cast<std::uint16_t>(v), hold / sum});
    }
    return influences;
}

} // namespace figure_build

bool BuildFigure(const FigureSource& source, const std::string& path)
{
    using namespace figure_build;
    // "a/b/Name.nif" splits into "a/b/" and "Name". Without a slash, rfind gives npos, which wraps
    // to 0 when 1 is added, and the folder is empty.
    const std::string folder = path.substr(0, path.rfind('/') + 1),
                      name = path.substr(folder.size(), path.rfind('.') - folder.size());
    const HullSource::Level& level = source.skin.levels[0];
    // An edge limit of 1e30 is in effect none, so the triangle count alone steers the
    // simplification.
    const Mesh mesh = Simplify(SkinOf(source.skin.shape, source.skin.bounds, source.skin.cell), level.triangles, 1e30f);
    std::printf("%s: %s\n", name.c_str(), Topology(mesh).Describe().c_str());
    const Atlas atlas(mesh, level.texture, 0, source.face);
    const DressedMesh dressed = atlas.Dress(mesh);

    ModelFile file(name);
    const std::vector<NiPointer<NiBone>> bones = MakeSkeleton();
    file.GetScene().AttachChild(bones[0]);
    // The first paint names the model's texture, so the source must have at least one.
    const NiPointer<NiTriShape> shape = ModelFile::MakeShape(name, dressed, source.paints[0].file);
    shape->AttachProperty(ModelFile::MakePlainMaterial());
    file.GetScene().AttachChild(shape);

    std::vector<NiSkinController::Influence> influences = HoldVertices(source, dressed);
    std::vector<NiBone*> used;
    std::size_t kept = 0;
    // Closes the gaps left by bones without weights. If bones 0, 2 and 5 hold vertices, they
    // become entries 0, 1 and 2, and `used` remembers which bones these are. `kept` is never ahead
    // of b, so no unread entry is overwritten.
    for (std::size_t b = 0; b < influences.size(); ++b)
        if (!influences[b].weights.empty()) {
            influences[kept++] = influences[b];
            used.push_back(bones[b]);
        }
    influences.resize(kept);
    const NiPointer<NiSkinController> skin(new NiSkinController(std::move(influences)));
    skin->SetFlags(skin->GetFlags() | NiSkinController::BENDS_NORMALS);
    skin->SetTarget(shape);
    // The index here is the place in the compacted list, not the bone's number in the skeleton.
    for (std::size_t i = 0; i < used.size(); ++i)
        skin->SetBone(static_cast<int>(i), used[i]);

    std::vector<std::function<Paint(const Surface&)>> paints;
    for (const FigurePaint& paint : source.paints)
        paints.push_back(paint.paint);
    const std::vector<Canvas> canvases = PaintSkins(mesh, atlas, source.skin, paints);
    bool saved = true;
    // The canvases come in the order of the paints. A failed texture does not stop the others from
    // being tried, but it does keep the model file from being written.
    for (std::size_t i = 0; i < canvases.size(); ++i)
        saved &= SaveSkin(canvases[i], Channels::COLOR, folder + source.paints[i].file);
    if (saved && file.Save(path))
        return true;
    std::fprintf(stderr, "%s cannot be written.\n", path.c_str());
    return false;
}
