/*
 * Fits an oriented box to points: the eigenvectors of their covariance become the axes, and the
 * range of the points along each axis gives the centre and half extents.
 */
#include "engine/math/NiBox.h"

#include "engine/math/NiMatrix3.h"

#include <algorithm>

NiBox NiBox::Around(std::span<const NiPoint3> points)
{
    NiBox box;
    if (points.empty())
        return box;

    // Sums in double and around the mean: a hull far from its origin must not lose its shape to rounding.
    double mean[3] = {}, spread[3][3] = {};
    for (const NiPoint3& p : points)
        for (int i = 0; i < 3; ++i)
            mean[i] += p[i];
    for (double& m : mean)
        m /= static_cast<double>(points.size());
    for (const NiPoint3& p : points)
        for (int i = 0; i < 3; ++i)
            for (int j = i; j < 3; ++j)
                spread[i][j] += (p[i] - mean[i]) * (p[j] - mean[j]);
    double largest = 0;
    for (int i = 0; i < 3; ++i)
        largest = std::max(largest, spread[i][i]);

    NiMatrix3 covariance;
    // Only the upper half was summed, so it is mirrored here. Dividing by the largest diagonal
    // entry keeps values near 1 whatever the scale; if all points coincide, the matrix stays zero.
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j)
            covariance.m[i][j] = largest > 0 ? static_cast<float>(spread[std::min(i, j)][std::max(i, j)] / largest) : 0;
    float values[3];
    covariance.EigenSolveSymmetric(values, box.axis);

    const NiPoint3 middle(static_cast<float>(mean[0]), static_cast<float>(mean[1]), static_cast<float>(mean[2]));
    box.center = middle;
    for (int i = 0; i < 3; ++i) {
        float low = 3.4028235e38f, high = -low;
        for (const NiPoint3& p : points) {
            const float along = (p - middle).Dot(box.axis[i]);
            low = std::min(low, along), high = std::max(high, along);
        }
        // The mean is seldom the middle of the range: from -1 to 3 along an axis, the centre
        // shifts by 1 and the half extent is 2. Points are measured from middle, which stays fixed
        // while the centre moves.
        box.center += box.axis[i] * ((low + high) * 0.5f);
        box.extent[i] = (high - low) * 0.5f;
    }
    return box;
}
