/*
 * Draws textured, lit meshes into a float picture on the CPU, with helpers to combine pictures and
 * write them as PNG. Points are first projected for the whole scene, then horizontal bands of the
 * screen are filled in parallel, with a depth test per sample. Drawing happens at twice the wanted
 * width and height, and the last step averages 2 by 2 samples into a pixel. Meshes and skins are
 * only borrowed through pointers, so they must outlive the call.
 */
#include "tools/models/Sketch.h"
#include "tools/models/Parallel.h"
#include <algorithm>
#include <cmath>
#include <png.h>

// Nothing is clipped: `from` must fit wholly inside this picture at (x, y). The inner index counts
// floats, three to a pixel.
void SketchPicture::Paste(const SketchPicture& from, int x, int y)
{
    for (int j = 0; j < from.height; ++j)
        for (int i = 0; i < from.width * 3; ++i)
            pixels[static_cast<std::size_t>(((y + j) * width + x) * 3 + i)] = from.pixels[static_cast<std::size_t>(j * from.width * 3 + i)];
}
void SketchPicture::Save(const char* file) const
{
    std::vector<std::uint8_t> bytes(pixels.size());
    // Adding a half rounds to the nearest step: 0.5 gives 127.5, then 128. Values outside 0 to 1
    // are cut off here.
    for (std::size_t i = 0; i < pixels.size(); ++i)
        bytes[i] = static_cast<std::uint8_t>(std::clamp(pixels[i], 0.0f, 1.0f) * 255 + 0.5f);
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width), image.height = static_cast<png_uint_32>(height);
    image.format = PNG_FORMAT_RGB;
    png_image_write_to_file(&image, file, 0, bytes.data(), 0, nullptr);
}
SketchPicture Sketch(const std::vector<SketchThing>& things, const SketchView& view, int width, int height)
{
    constexpr int S = 2;
    const int W = width * S, H = height * S;
    // Forward, right and up of the eye. `up` need not be square to the view, but must not be
    // parallel to it, or the cross product has no direction.
    const NiPoint3 d = (view.target - view.eye).Unitized(), r = d.Cross(view.up).Unitized(), u = r.Cross(d);
    const NiPoint3 sun = view.sun.Unitized();
    // Samples per unit at distance 1: with H = 200 and a slope of 0.4 this is 250.
    const float scale = static_cast<float>(H) * 0.5f / view.slope;
    std::vector<float> big(static_cast<std::size_t>(W * H * 3), 0.012f);
    struct V { float x, y, w; };
    std::vector<std::vector<V>> projected;
    for (const SketchThing& thing : things) {
        std::vector<V>& out = projected.emplace_back();
        for (const NiPoint3& p : thing.mesh->points) {
            const NiPoint3 q = p + thing.offset - view.eye;
            const float z = q.Dot(d);
            // Keeps 1 / z instead of z because it varies linearly across the screen, so it can be
            // blended between corners. It is negative behind the eye.
            out.push_back({static_cast<float>(W) * 0.5f + q.Dot(r) / z * scale, static_cast<float>(H) * 0.5f - q.Dot(u) / z * scale, 1 / z});
        }
    }
    constexpr int band = 32;
    // A band writes only its own rows of `big` and has its own depth buffer, so the threads need
    // no lock. The count rounds up: 200 rows make 7 bands, the last of 8 rows.
    Parallel((H + band - 1) / band, [&](int b) {
        const int y0 = b * band, y1 = std::min(H, y0 + band);
        // Depths are 1 / z, so 0 means infinitely far and larger is nearer.
        std::vector<float> depth(static_cast<std::size_t>(W * band), 0.0f);
        for (std::size_t n = 0; n < things.size(); ++n) {
            const DressedMesh& m = *things[n].mesh;
            for (const Mesh::Triangle& t : m.triangles) {
                const auto i0 = static_cast<std::size_t>(t[0]), i1 = static_cast<std::size_t>(t[1]), i2 = static_cast<std::size_t>(t[2]);
                const V &a = projected[n][i0], &bb = projected[n][i1], &c = projected[n][i2];
                // A triangle with a corner behind the eye is dropped whole, not cut.
                if (a.w <= 0 || bb.w <= 0 || c.w <= 0) continue;
                const float area = (bb.x - a.x) * (c.y - a.y) - (bb.y - a.y) * (c.x - a.x);
                // Screen y points down, so triangles that run counterclockwise as seen have a
                // negative area. This drops back faces, and also flat ones, which would divide by
                // zero below.
                if (area >= 0) continue;
                const int ly = std::max(y0, static_cast<int>(std::floor(std::min({a.y, bb.y, c.y}))));
                const int hy = std::min(y1 - 1, static_cast<int>(std::ceil(std::max({a.y, bb.y, c.y}))));
                const int lx = std::max(0, static_cast<int>(std::floor(std::min({a.x, bb.x, c.x}))));
                const int hx = std::min(W - 1, static_cast<int>(std::ceil(std::max({a.x, bb.x, c.x}))));
                for (int y = ly; y <= hy; ++y)
                    for (int x = lx; x <= hx; ++x) {
                        const float px = static_cast<float>(x) + 0.5f, py = static_cast<float>(y) + 0.5f;
                        // Shares of the three corners at the sample's centre. Dividing by the
                        // signed area makes them positive inside, and they add up to 1.
                        float k0 = ((bb.x - px) * (c.y - py) - (bb.y - py) * (c.x - px)) / area;
                        float k1 = ((c.x - px) * (a.y - py) - (c.y - py) * (a.x - px)) / area;
                        float k2 = 1 - k0 - k1;
                        if (k0 < 0 || k1 < 0 || k2 < 0) continue;
                        const float w = k0 * a.w + k1 * bb.w + k2 * c.w;
                        float& z = depth[static_cast<std::size_t>((y - y0) * W + x)];
                        if (w <= z) continue;
                        z = w;
                        // Turns shares on the screen into shares on the surface. Halfway between
                        // corners at depths 1 and 3, w is 2/3 and the shares become 0.75 and 0.25,
                        // which gives depth 1.5.
                        k0 *= a.w / w, k1 *= bb.w / w, k2 *= c.w / w;
                        const NiPoint3 normal = (m.normals[i0] * k0 + m.normals[i1] * k1 + m.normals[i2] * k2).Unitized();
                        float light = view.ambient + view.sunlight * std::max(0.0f, normal.Dot(sun));
                        float colour[3] = {0.6f, 0.6f, 0.6f}, glow = 0, gloss = 0.2f;
                        if (things[n].skin) {
                            const Canvas& skin = *things[n].skin;
                            // Texel centres lie at halves, hence the shift: 0.5 on a skin of 256
                            // gives 127.5, an equal mix of texels 127 and 128.
                            const float tu = (m.texture[i0].x * k0 + m.texture[i1].x * k1 + m.texture[i2].x * k2) * static_cast<float>(skin.size) - 0.5f;
                            const float tv = (m.texture[i0].y * k0 + m.texture[i1].y * k1 + m.texture[i2].y * k2) * static_cast<float>(skin.size) - 0.5f;
                            const int iu = static_cast<int>(std::floor(tu)), iv = static_cast<int>(std::floor(tv));
                            colour[0] = colour[1] = colour[2] = 0, gloss = 0;
                            for (int q = 0; q < 4; ++q) {
                                // Bit 0 of `q` picks the right column, bit 1 the next row. The
                                // four weights add up to 1, and at the border the edge texel is
                                // repeated.
                                const float f = (q & 1 ? tu - static_cast<float>(iu) : 1 - tu + static_cast<float>(iu)) * (q & 2 ? tv - static_cast<float>(iv) : 1 - tv + static_cast<float>(iv));
                                const Canvas::Texel& e = skin.At(std::clamp(iu + (q & 1), 0, skin.size - 1), std::clamp(iv + (q >> 1), 0, skin.size - 1));
                                colour[0] += f * e.r / 255, colour[1] += f * e.g / 255, colour[2] += f * e.b / 255, glow += f * e.glow / 255, gloss += f * e.gloss / 255;
                            }
                        }
                        // Uses the middle view direction for the whole picture, not the one to
                        // this sample.
                        const NiPoint3 half = (sun - d).Unitized();
                        const float shine = view.sunlight * gloss * std::pow(std::max(0.0f, normal.Dot(half)), 18.0f) * 0.9f;
                        // Only the diffuse light is capped. Glow does not depend on the light, and
                        // the sum may exceed 1 until the samples are averaged.
                        for (int k = 0; k < 3; ++k)
                            big[static_cast<std::size_t>((y * W + x) * 3 + k)] = colour[k] * std::min(1.0f, light) + (view.glow ? colour[k] * glow : 0) + shine * (0.4f + colour[k]);
                    }
            }
        }
    });
    SketchPicture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            for (int k = 0; k < 3; ++k) {
                float sum = 0;
                // Samples are cut to 1 before averaging, so that one strong highlight cannot
                // outweigh its neighbours: 3, 0, 0, 0 gives 0.25, not 0.75.
                for (int j = 0; j < S; ++j)
                    for (int i = 0; i < S; ++i)
                        sum += std::min(1.0f, big[static_cast<std::size_t>(((y * S + j) * W + x * S + i) * 3 + k)]);
                picture.pixels[static_cast<std::size_t>((y * width + x) * 3 + k)] = sum / (S * S);
            }
    return picture;
}
