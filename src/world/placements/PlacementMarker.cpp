/*
 * Builds the arrows that stand for placements and lets many of them share one geometry. One shape
 * per colour set is cached when it is first asked for, and Create wraps its data in a new object
 * with the same properties. Changing colours therefore means switching to another shape's data.
 * MakeUnlit supplies the properties, for these arrows as well as for line shapes.
 */
#include "world/placements/PlacementMarker.h"

#include "models/ImageManagerClass.h"

namespace PlacementMarker {
static NiPointer<NiTriangles> sharedShapes[COLOR_SETS];

static NiPointer<NiTriangles> BuildArrow(Colors colors)
{
    enum Corner { TIP, TOP, LEFT, RIGHT, RIDGE };
    // Forward is +y and up is +z: the tip lies at y = 10 and the top of the fin at z = 3.
    constexpr NiPoint3 positions[] = {{0, 10, 0}, {0, 0, 3}, {-1, 0, 0}, {1, 0, 0}, {0, 1, 1}};
    constexpr Corner triangles[][3] = {{TIP, RIGHT, LEFT},  {LEFT, RIGHT, TOP},  {LEFT, TOP, RIDGE},
                                       {RIGHT, RIDGE, TOP}, {RIGHT, TIP, RIDGE}, {TIP, LEFT, RIDGE}};
    struct Palette {
        NiColorA tip, body, top;
    };
    constexpr Palette palettes[COLOR_SETS] = {
        {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}},
        {{1, 0, 1}, {1, 1, 0}, {0, 1, 1}},
        {{0.5f, 0, 0}, {0.5f, 0.5f, 0}, {0, 0, 0.5f}},
    };

    const Palette& palette = palettes[colors];
    NiVertexArrays arrays;
    for (const auto& triangle : triangles) {
        // Corners are repeated for each triangle rather than indexed, so six triangles give 18
        // vertices.
        for (const Corner corner : triangle) {
            arrays.vertices.push_back(positions[corner]);
            arrays.colors.push_back(corner == TIP ? palette.tip : corner == TOP ? palette.top : palette.body);
        }
        arrays.textures.insert(arrays.textures.end(), {{0, 0}, {1, 1}, {0, 1}});
    }
    const NiPointer<NiTriangles> arrow = new NiTriangles(std::move(arrays));
    MakeUnlit(*arrow);
    return arrow;
}

static const NiTriangles& GetSharedShape(Colors colors)
{
    // Building a shape fetches an image, so the image manager must be ready by the first request.
    if (!sharedShapes[colors])
        sharedShapes[colors] = BuildArrow(colors);
    return *sharedShapes[colors];
}

NiPointer<NiTriangles> Create(Colors colors)
{
    const NiTriangles& shared = GetSharedShape(colors);
    const NiPointer<NiTriangles> marker = new NiTriangles(shared.GetData());
    // The property objects themselves are shared, so changing one through a marker would change
    // the other markers of that colour set.
    for (NiProperty* property : shared.GetProperties())
        marker->AttachProperty(property);
    return marker;
}

// Only the geometry data is exchanged; the marker keeps its transform and properties.
void SetColors(NiTriangles& marker, Colors colors) { marker.SetData(GetSharedShape(colors).GetData()); }

void FreeSharedShapes()
{
    // This drops only the cache's own references, and a later request builds the shape again.
    for (NiPointer<NiTriangles>& shape : sharedShapes)
        shape = nullptr;
}

void MakeUnlit(NiAVObject& shape)
{
    using VertexColors = NiVertexColorProperty;
    // The vertex colours act as light that the shape gives off, and only that part is shown, so
    // the lights of the scene add nothing.
    shape.AttachProperty(new VertexColors(VertexColors::SOURCE_EMISSIVE, VertexColors::LIGHTING_E));
    const NiPointer<NiMaterialProperty> material = new NiMaterialProperty;
    material->ambient = material->diffuse = NiColor::WHITE;
    shape.AttachProperty(material);
    shape.AttachProperty(new NiTextureProperty(g_kImageManager.GetImage("data/Textures/White.tga")));
    shape.AttachProperty(new NiTextureModeProperty);
    shape.UpdateProperties();
}

} // namespace PlacementMarker
