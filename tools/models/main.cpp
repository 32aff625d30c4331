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
    const HullSource* sources[] = {&lampwright, &snuffer, &lighthall, &sedge};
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
        const Made &a = made.front(), &b = made.size() > 1 ? *std::next(made.begin()) : a, &c = made.back();
        const std::vector<SketchThing> one{{&a.mesh, &a.skin, {}}};
        NiPoint3 low = a.mesh.points[0], high = low;
        for (const NiPoint3& p : a.mesh.points)
            for (int i = 0; i < 3; ++i)
                low[i] = std::min(low[i], p[i]), high[i] = std::max(high[i], p[i]);
        const NiPoint3 middle = (low + high) * 0.5f, half = (high - low) * 0.5f;
        const float R = half.Length();
        const auto view = [&](NiPoint3 from, float fill, NiPoint3 sun, float sunlight = 1, float ambient = 0.1f, NiPoint3 up = {0, 0, 1}) {
            SketchView v;
            v.target = middle; v.eye = middle + from.Unitized() * (R * 4); v.slope = 0.25f / fill * 0.62f; v.sun = sun; v.sunlight = sunlight; v.ambient = ambient; v.up = up;
            return v;
        };
        SketchPicture sheet(1920, 2160);
        const int w = 960, h = 540;
        sheet.Paste(Sketch(one, view({0.6f, 0.75f, 0.35f}, 1, {0.9f, 0.35f, 0.8f}), w, h), 0, 0);
        sheet.Paste(Sketch(one, view({0.6f, -0.75f, 0.35f}, 1, {0.9f, -0.3f, 0.8f}), w, h), w, 0);
        sheet.Paste(Sketch(one, view({0, 0, 1}, 1, {0.5f, 0.4f, 0.9f}, 1, 0.1f, {1, 0, 0}), w, h), 0, h);
        sheet.Paste(Sketch(one, view({1, 0, 0}, 1, {0.9f, 0.4f, 0.8f}), w, h), w, h);
        sheet.Paste(Sketch(one, view({0.6f, 0.6f, 0.4f}, 2.6f, {0.9f, 0.35f, 0.8f}), w, h), 0, 2 * h);
        sheet.Paste(Sketch(one, view({0.6f, 0.75f, 0.35f}, 1, {0.9f, 0.35f, 0.8f}, 0, 0.02f), w, h), w, 2 * h);
        SketchView levels = view({0.6f, 0.75f, 0.35f}, 0.6f, {0.9f, 0.35f, 0.8f});
        const NiPoint3 aside = NiPoint3(-0.75f, 0.6f, 0).Unitized() * R;
        sheet.Paste(Sketch({{&b.mesh, &b.skin, aside * 0.9f}, {&c.mesh, &c.skin, aside * -0.9f}}, levels, w, h), 0, 3 * h);
        sheet.Paste(Sketch(one, view({0.5f, -0.8f, 0.25f}, 2.2f, {0.9f, -0.3f, 0.8f}), w, h), w, 3 * h);
        // outlines at 64 pixels
        int at = 8;
        for (const NiPoint3 from : {NiPoint3(0.6f, 0.75f, 0.35f), NiPoint3(1, 0, 0.1f), NiPoint3(0.1f, 0, 1), NiPoint3(0.5f, -0.8f, 0.3f)}) {
            sheet.Paste(Sketch(one, view(from, 1, {0.9f, 0.35f, 0.8f}), 64, 64), at, 3 * h + 8);
            at += 72;
        }
        std::printf("  sheet %.2f s\n", Seconds() - t);
        sheet.Save(Format("/tmp/%s.png", source->name).c_str());
        Sketch(one, view({0.62f, 0.72f, 0.38f}, 1.05f, {0.75f, 0.35f, 0.8f}, 1, 0.08f), 1280, 720).Save(Format("/tmp/%s-beauty.png", source->name).c_str());
        if (argc > 2) {
            SketchPicture flat(a.skin.size, a.skin.size);
            for (std::size_t i = 0; i < a.skin.texels.size(); ++i) {
                flat.pixels[i * 3] = a.skin.texels[i].r / 255.0f, flat.pixels[i * 3 + 1] = a.skin.texels[i].g / 255.0f, flat.pixels[i * 3 + 2] = a.skin.texels[i].b / 255.0f;
            }
            flat.Save(Format("/tmp/%s-skin.png", source->name).c_str());
        }
    }
}
