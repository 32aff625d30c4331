/*
 * Spreads the colours of painted texels outwards into the unpainted ones around them, one texel a
 * pass, for eight passes.
 */
#include "tools/models/Canvas.h"

#include "tools/models/Parallel.h"

#include <algorithm>

void Canvas::FillBorders(std::vector<char> painted)
{
    constexpr int rings = 8;
    for (int ring = 0; ring < rings; ++ring) {
        // A pass reads its neighbours only from these copies and writes only texels of its own
        // row, so rows can run in parallel; without them a colour would run along a whole row
        // within one pass.
        const std::vector<char> before = painted;
        const std::vector<Texel> old = texels;
        Parallel(size, [&](int y) {
            for (int x = 0; x < size; ++x) {
                const auto index = [&](int column, int row) {
                    return static_cast<std::size_t>(row) * static_cast<std::size_t>(size) +
                           static_cast<std::size_t>(column);
                };
                if (before[index(x, y)])
                    continue;
                int sum[5] = {}, count = 0;
                for (int row = std::max(y - 1, 0); row <= std::min(y + 1, size - 1); ++row)
                    for (int column = std::max(x - 1, 0); column <= std::min(x + 1, size - 1); ++column) {
                        if (!before[index(column, row)])
                            continue;
                        const Texel& t = old[index(column, row)];
                        sum[0] += t.r, sum[1] += t.g, sum[2] += t.b, sum[3] += t.glow, sum[4] += t.gloss;
                        ++count;
                    }
                if (count == 0)
                    continue;
                // The texel itself is unpainted, so at most eight neighbours count. The division
                // rounds down: 10, 20 and 25 give 18.
                const auto mean = [&](int i) { return static_cast<std::uint8_t>(sum[i] / count); };
                At(x, y) = {mean(0), mean(1), mean(2), mean(3), mean(4)};
                painted[index(x, y)] = 1;
            }
        });
    }
}
