/*
 * Checks the rotation maths: turning by matrix and by quaternion, getting angle and axis back,
 * inverting, solving for eigenvectors and fitting a box. The rotation tests compare where a point
 * ends up and not the axis found, because different numbers can describe the same turn. ExpectNear
 * makes that comparison by distance.
 */
#include "engine/math/NiBox.h"
#include "engine/math/NiMatrix3.h"
#include "engine/math/NiQuaternion.h"

#include <gtest/gtest.h>

#include <numbers>

namespace {

constexpr float HALF_PI = std::numbers::pi_v<float> / 2;

void ExpectNear(const NiPoint3& got, const NiPoint3& wanted, float tolerance = 1e-5f)
{
    EXPECT_LT((got - wanted).Length(), tolerance) << got.x << ' ' << got.y << ' ' << got.z;
}

// Matrices turn by minus the angle, quaternions by plus: both signs are relied on.
TEST(Rotation, MatricesAndQuaternionsKeepTheirSigns)
{
    struct {
        NiPoint3 axis, from, matrixTurnsTo;
    } const cases[] = {
        {NiPoint3::UNIT_X, {0, 1, 0}, {0, 0, -1}},
        {NiPoint3::UNIT_Y, {0, 0, 1}, {-1, 0, 0}},
        {NiPoint3::UNIT_Z, {1, 0, 0}, {0, -1, 0}},
    };
    for (const auto& c : cases) {
        ExpectNear(NiMatrix3::Rotation(HALF_PI, c.axis) * c.from, c.matrixTurnsTo);
        ExpectNear(NiQuaternion::FromAngleAxis(HALF_PI, c.axis).ToMatrix() * c.from, -c.matrixTurnsTo);
    }
}

TEST(Rotation, AngleAndAxisComeBack)
{
    const NiPoint3 axes[] = {{1, 0, 0},        {0, 1, 0},        {0.6f, 0, 0.8f},
                             {0.6f, -0.8f, 0}, {0, 0.6f, -0.8f}, {-0.48f, 0.6f, 0.64f}};
    for (const NiPoint3& axis : axes)
        for (float wanted : {0.001f, 0.5f, 2.0f, 3.1f, 2 * HALF_PI}) {
            float angle;
            NiPoint3 found;
            const NiMatrix3 rotation = NiMatrix3::Rotation(wanted, axis);
            rotation.ExtractAngleAndAxis(angle, found);
            EXPECT_NEAR(angle, wanted, 0.002f);
            // At a half turn, 2 * HALF_PI, an axis and its opposite give the same rotation, so
            // `found` may differ from `axis`; the turned points must agree all the same.
            ExpectNear(NiMatrix3::Rotation(angle, found) * NiPoint3(1, 2, 3), rotation * NiPoint3(1, 2, 3), 0.01f);

            const NiQuaternion q = NiQuaternion::FromAngleAxis(wanted, axis);
            ExpectNear(NiQuaternion::FromMatrix(q.ToMatrix()).ToMatrix() * NiPoint3(1, 2, 3),
                       q.ToMatrix() * NiPoint3(1, 2, 3), 1e-4f);
        }
}

TEST(Rotation, InverseEigenvectorsAndFittedBoxAreRight)
{
    NiMatrix3 m({2, 0.5f, 0.25f}, {0.5f, 3, -1}, {0.25f, -1, 1});
    ExpectNear(m.Inverse() * (m * NiPoint3(1, 2, 3)), {1, 2, 3});
    // With a determinant of 1e-6 the matrix counts as not invertible, and the answer is a
    // default-made matrix.
    EXPECT_EQ(NiMatrix3::Diagonal(1, 1, 1e-6f).Inverse(), NiMatrix3());

    float values[3];
    NiPoint3 vectors[3];
    m.EigenSolveSymmetric(values, vectors);
    for (int i = 0; i < 3; ++i)
        ExpectNear(m * vectors[i], vectors[i] * values[i], 1e-4f);

    const NiMatrix3 turn = NiMatrix3::Rotation(0.7f, {0.6f, 0, 0.8f});
    std::vector<NiPoint3> corners;
    // The three bits of i pick the signs, which gives the eight corners of a box with half sizes
    // 3, 2 and 1.
    for (int i = 0; i < 8; ++i)
        corners.push_back(turn * NiPoint3(i & 1 ? 3.f : -3.f, i & 2 ? 2.f : -2.f, i & 4 ? 1.f : -1.f) +
                          NiPoint3(1000, 0, 0));
    const NiBox box = NiBox::Around(corners);
    // The fitted axes may come in another order, so the product 3 * 2 * 1 = 6 is checked.
    EXPECT_NEAR(box.extent[0] * box.extent[1] * box.extent[2], 6, 0.01f);
    ExpectNear(box.center, {1000, 0, 0}, 1e-2f);
}

} // namespace
