#include "tools/models/HullBuild.h"

#include "engine/images/NiImage.h"
#include "engine/meshes/NiAtmosphere.h"
#include "platform/files/File.h"
#include "tools/models/ModelFile.h"
#include "tools/models/Painter.h"
#include "tools/models/Simplify.h"
#include "tools/models/SkinFile.h"

#include <cstdio>

namespace hull_build {

constexpr const char* LEVEL_NAMES[] = {"", "Mid", "Far"};

// Highlights are worked out per vertex, so the finest level has no edge over 1/25 of the length, unless so few
// triangles are wanted that even ones are longer.
static float LongestEdge(const HullSource& source, const Mesh& mesh)
{
    const NiPoint3 extent = source.bounds.high - source.bounds.low;
    float area = 0;
    for (const Mesh::Triangle& t : mesh.triangles)
        area += mesh.FaceNormal(t).Length() * 0.5f;
    const float even = std::sqrt(area / static_cast<float>(source.levels[0].triangles) * 2.31f);
    return std::max(std::max({extent.x, extent.y, extent.z}) / 25, even * 1.6f);
}

// The shape adds this colour as far as directed light falls on it.
static void MakeSunlitAdditive(NiAVObject& shape, const NiColor& color)
{
    auto* const material = new NiMaterialProperty;
    material->ambient = NiColor::BLACK;
    material->diffuse = color;
    shape.AttachProperty(material);
    shape.AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA, NiAlphaProperty::ALPHA_ONE));
    shape.AttachProperty(new NiZBufferProperty(true, false));
}

// A second skin with its normals reversed is lit where the ground is dark. It has the very vertices of the ground,
// because a shell just above them would z-fight from afar.
static NiPointer<NiTriShape> MakeTowns(DressedMesh ground, const std::string& texture)
{
    constexpr float gain = 4; // all lights are on soon after dusk

    for (NiPoint3& normal : ground.normals)
        normal = -normal;
    const NiPointer<NiTriShape> towns = ModelFile::MakeShape("Towns", ground, texture);
    MakeSunlitAdditive(*towns, NiColor::WHITE * gain);
    return towns;
}

static NiPointer<NiAtmosphere> MakeAir(const PlanetSource& planet)
{
    const NiPointer<NiAtmosphere> air = new NiAtmosphere(planet.radius, planet.radius * planet.airThickness);
    air->SetName("Air");
    MakeSunlitAdditive(*air, planet.airColor);
    air->AttachProperty(new NiVertexColorProperty(NiVertexColorProperty::SOURCE_EMISSIVE));
    return air;
}

static bool Save(const HullSource& source, const Mesh& mesh, int texture, const std::string& folder,
                 const std::string& name)
{
    DeleteFile(folder + name + "_vox.NIF"); // the game would take it for the new hull's
    const Atlas atlas(mesh, texture);
    const Canvas canvas = PaintSkin(mesh, atlas, source);
    const std::string skin = name + (source.lights == Lights::GLOW ? "_glow" : "");
    ModelFile file(name);
    const DressedMesh dressed = atlas.Dress(mesh);
    const NiPointer<NiTriShape> shape = ModelFile::MakeShape(name, dressed, skin + ".tga");
    if (source.lights == Lights::GLOW) {
        if (!SaveSkin(canvas, Channels::COLOR_AND_GLOW, folder + skin + ".tga") ||
            !SaveSkin(canvas, Channels::GLOSS, folder + skin + "_gloss.tga"))
            return false;
    } else if (!SaveSkin(canvas, Channels::COLOR, folder + skin + ".tga")) {
        return false;
    }
    shape->AttachProperty(ModelFile::MakePlainMaterial());
    file.GetScene().AttachChild(shape);
    if (source.lights == Lights::TOWNS) {
        if (!SaveSkin(canvas, Channels::LIGHTS, folder + name + "_lights.tga"))
            return false;
        file.GetScene().AttachChild(MakeTowns(dressed, name + "_lights.tga"));
    }
    if (source.planet) {
        shape->GetProperty<NiMaterialProperty>()->ambient = NiColor::WHITE * source.planet->nightBrightness;
        file.GetScene().SetFixedBound({{}, source.planet->radius});
        file.GetScene().AttachChild(MakeAir(*source.planet));
    }
    return file.Save(folder + name + ".NIF");
}

} // namespace hull_build

bool BuildHull(const HullSource& source, const std::string& file)
{
    using namespace hull_build;
    const std::string folder = file.substr(0, file.rfind('/') + 1),
                      name = file.substr(folder.size(), file.rfind('.') - folder.size());
    std::vector<Mesh> levels;
    Mesh mesh = SkinOf(source.shape, source.bounds, source.cell);
    for (const HullSource::Level& level : source.levels) {
        mesh = Simplify(mesh, level.triangles, levels.empty() ? LongestEdge(source, mesh) : 1e30f,
                        levels.size() == 2 ? source.mast : Field());
        const Topology topology(mesh);
        std::printf("%s%s: %s\n", name.c_str(), LEVEL_NAMES[levels.size()], topology.Describe().c_str());
        if (!topology.IsClosed() || topology.shells != 1) {
            std::fprintf(stderr, "%s must be one closed shell: move its grid a little or thicken what is thin.\n",
                         name.c_str());
            return false;
        }
        levels.push_back(mesh);
    }
    // The nearest level last: its file tells that all are there.
    for (std::size_t i = levels.size(); i-- > 0;)
        if (!Save(source, levels[i], source.levels[i].texture, folder, name + LEVEL_NAMES[i])) {
            std::fprintf(stderr, "%s%s cannot be written.\n", file.c_str(), LEVEL_NAMES[i]);
            return false;
        }
    return true;
}
