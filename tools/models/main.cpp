#include "platform/Format.h"
#include "tools/models/Painter.h"
#include "tools/models/Parallel.h"
#include "tools/models/Simplify.h"
#include "tools/models/Sketch.h"

#include <chrono>
#include <cstdio>
#include <cstring>
#include <list>

namespace {
double Seconds()
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
struct Made { DressedMesh mesh; Canvas skin; };
}

int main(int argc, char** argv)
{
    SetParallelThreads(3);
    const HullSource* sources[] = {&lampwright};
    for (const HullSource* source : sources) {
        if (argc > 1 && std::strcmp(argv[1], source->name) != 0)
            continue;
        double t = Seconds();
        const Mesh skin = SkinOf(source->shape, source->room, source->cell);
        std::printf("%s: skin %.2f s: %s\n", source->name, Seconds() - t, Topology(skin).Describe().c_str());
        std::list<Made> made;
        Mesh mesh = skin;
        const float length = source->room.high.y - source->room.low.y;
        for (const HullSource::Level& level : source->levels) {
            t = Seconds();
            mesh = Simplify(mesh, level.triangles, made.empty() ? length / 25 : length);
            std::printf("  level %.2f s: %s\n", Seconds() - t, Topology(mesh).Describe().c_str());
            t = Seconds();
            const Atlas atlas(mesh, level.texture);
            const double t2 = Seconds();
            made.push_back({atlas.Dress(mesh), PaintSkin(mesh, atlas, *source)});
            int used = 0;
            for (int o : atlas.owner) used += o >= 0;
            std::printf("  atlas %.2f s, %.2f texels a unit, %d%% used, paint %.2f s, %zu vertices\n", t2 - t, static_cast<double>(atlas.scale), static_cast<int>(100.0 * used / static_cast<double>(atlas.owner.size())), Seconds() - t2, made.back().mesh.points.size());
        }
        t = Seconds();
        SketchPicture sheet(1600, 2000);
        const float L = length;
        const Made &a = made.front(), &b = *std::next(made.begin()), &c = made.back();
        const std::vector<SketchThing> one{{&a.mesh, &a.skin, {}}};
        SketchView v;
        v.target = {0, 0, 0};
        v.eye = {L * 0.75f, L * 0.95f, L * 0.45f}; v.slope = 0.30f; v.sun = {0.9f, 0.5f, 0.8f};
        sheet.Paste(Sketch(one, v, 800, 500), 0, 0);
        v.eye = {L * 0.75f, -L * 0.95f, L * 0.45f}; v.sun = {0.9f, -0.3f, 0.8f};
        sheet.Paste(Sketch(one, v, 800, 500), 800, 0);
        v.eye = {0, 0, L * 1.6f}; v.up = {1, 0, 0}; v.slope = 0.21f; v.sun = {0.5f, 0.4f, 0.9f};
        sheet.Paste(Sketch(one, v, 800, 500), 0, 500);
        v.eye = {L * 1.6f, 0, 0}; v.up = {0, 0, 1}; v.sun = {0.9f, 0.4f, 0.8f};
        sheet.Paste(Sketch(one, v, 800, 500), 800, 500);
        v.eye = {L * 0.35f, L * 0.35f, L * 0.25f}; v.target = {0, L * 0.05f, 0}; v.slope = 0.3f; v.sun = {0.9f, 0.5f, 0.8f};
        sheet.Paste(Sketch(one, v, 800, 500), 0, 1000);
        v.eye = {L * 0.75f, L * 0.95f, L * 0.45f}; v.target = {}; v.sunlight = 0; v.ambient = 0.03f;
        sheet.Paste(Sketch(one, v, 800, 500), 800, 1000);
        v.sunlight = 1; v.ambient = 0.16f;
        v.eye = {L * 0.75f, L * 0.95f, L * 0.45f}; v.slope = 0.36f;
        sheet.Paste(Sketch({{&b.mesh, &b.skin, {-40, 0, 60}}, {&c.mesh, &c.skin, {40, 0, -60}}}, v, 800, 500), 0, 1500);
        v.eye = {L * 0.3f, -L * 0.7f, L * 0.15f}; v.target = {0, -L * 0.3f, 0}; v.slope = 0.3f; v.sun = {0.9f, -0.3f, 0.8f};
        sheet.Paste(Sketch(one, v, 800, 500), 800, 1500);
        std::printf("  sheet %.2f s\n", Seconds() - t);
        sheet.Save(Format("/tmp/%s.png", source->name).c_str());
        if (argc > 2) {
            SketchPicture flat(a.skin.size, a.skin.size);
            for (std::size_t i = 0; i < a.skin.texels.size(); ++i) {
                flat.pixels[i * 3] = a.skin.texels[i].r / 255.0f, flat.pixels[i * 3 + 1] = a.skin.texels[i].g / 255.0f, flat.pixels[i * 3 + 2] = a.skin.texels[i].b / 255.0f;
            }
            flat.Save(Format("/tmp/%s-skin.png", source->name).c_str());
        }
    }
}
