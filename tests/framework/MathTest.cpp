/*
 * Compares matrices, Euler angles, curves and two containers with results worked out by hand. The
 * mathematics tests allow a distance of 1e-5 where rounding can creep in and demand exact equality
 * where values must come through untouched, such as a curve's end points or a curve loaded from a
 * stream. The container tests collect the entries in walking order, because that order is part of
 * what callers get.
 */
#include "framework/containers/HashMap.h"
#include "framework/containers/SortedArray.h"
#include "framework/math/BezierCurve.h"
#include "framework/math/RKMatrix3.h"
#include "framework/streams/RKBufferStream.h"

#include <gtest/gtest.h>

#include <numbers>

namespace {

constexpr float QUARTER = std::numbers::pi_v<float> / 2;

bool Near(const NiPoint3& a, const NiPoint3& b) { return (a - b).Length() < 1e-5f; }
bool Near(const NiMatrix3& a, const NiMatrix3& b)
{
    return Near(a.GetRow(0), b.GetRow(0)) && Near(a.GetRow(1), b.GetRow(1)) && Near(a.GetRow(2), b.GetRow(2));
}

TEST(Mathematics, MatrixOperationsGiveKnownResults)
{
    RKMatrix3 turn, stretch;
    turn.MakeZRotation(QUARTER);
    stretch.MakeDiagonal(1, 2, 3);
    const RKPoint3 point(1, 2, 3);
    // The point is copied since the multiplication changes it in place. This turn takes (x, y, z)
    // as a column to (y, -x, z), but as a row to (-y, x, z).
    const auto row = [&](const NiMatrix3& m) {
        RKPoint3 p = point;
        p.MultMatrix(m);
        return p;
    };
    const auto column = [&](const NiMatrix3& m) {
        RKPoint3 p = point;
        p.MultMatrixLeft(m);
        return p;
    };
    // Order matters in the products: turn * stretch takes (1, 2, 3) by way of (1, 4, 9) to (4, -1,
    // 9), while stretch * turn goes by (2, -1, 3) to (2, -2, 9). The congruence swaps the first
    // two stretches, to 2, 1, 3. A zero axis and parallel vectors must give zero, not a division
    // by zero.
    struct {
        const char* name;
        NiPoint3 got, wanted;
    } const cases[] = {
        {"matrix times column", column(turn), {2, -1, 3}},
        {"row times matrix", row(turn), {-2, 1, 3}},
        {"product", turn.MultMatrix(stretch) * point, {4, -1, 9}},
        {"product from the left", turn.MultMatrixLeft(stretch) * point, {2, -2, 9}},
        {"transpose times", turn.TransposeTimes(stretch) * point, {-4, 1, 9}},
        {"congruence", stretch.Congruence(turn) * point, {2, 2, 9}},
        {"along", point.GetAlignedComponent({0, 0, 2}), {0, 0, 3}},
        {"across", point.GetPerpendicularComponent({0, 0, 2}), {1, 2, 0}},
        {"along nothing", point.GetAlignedComponent({0, 0, 0}), {0, 0, 0}},
        {"cross product of parallels", RKPoint3(1, 0, 0).UnitCross({2, 0, 0}), {0, 0, 0}},
        {"unit cross product", RKPoint3(3, 0, 0).UnitCross({0, 2, 0}), {0, 0, 1}},
    };
    for (const auto& c : cases)
        EXPECT_TRUE(Near(c.got, c.wanted)) << c.name << ": " << c.got.x << ' ' << c.got.y << ' ' << c.got.z;

    const NiPoint3 in[] = {point, {0, 0, 0}};
    NiPoint3 out[2];
    turn.TransformVertices({10, 0, 0}, in, out);
    EXPECT_TRUE(Near(out[0], {12, -1, 3}) && Near(out[1], {10, 0, 0}));
    // Normals take no offset and are turned the other way, as a row times the matrix.
    turn.TransformNormals(in, out);
    EXPECT_TRUE(Near(out[0], {-2, 1, 3}));
}

TEST(Mathematics, EulerAnglesComeBackInEveryOrder)
{
    using M = RKMatrix3;
    constexpr NiPoint3 X(1, 0, 0), Y(0, 1, 0), Z(0, 0, 1);
    struct {
        void (M::*from)(float, float, float);
        bool (M::*to)(float&, float&, float&) const;
        NiPoint3 axes[3];
    } const orders[] = {
        {&M::FromEulerAnglesXYZ, &M::ToEulerAnglesXYZ, {X, Y, Z}},
        {&M::FromEulerAnglesXZY, &M::ToEulerAnglesXZY, {X, Z, Y}},
        {&M::FromEulerAnglesYXZ, &M::ToEulerAnglesYXZ, {Y, X, Z}},
        {&M::FromEulerAnglesYZX, &M::ToEulerAnglesYZX, {Y, Z, X}},
        {&M::FromEulerAnglesZXY, &M::ToEulerAnglesZXY, {Z, X, Y}},
        {&M::FromEulerAnglesZYX, &M::ToEulerAnglesZYX, {Z, Y, X}},
    };
    for (const auto& order : orders) {
        RKMatrix3 matrix;
        (matrix.*order.from)(0.3f, -1.2f, 2.5f);
        // The first angle's matrix stands on the left. The middle angle -1.2 lies within a quarter
        // turn either way, so the angles are unique and can be compared themselves.
        EXPECT_TRUE(Near(matrix, M::Rotation(0.3f, order.axes[0]) * M::Rotation(-1.2f, order.axes[1]) *
                                     M::Rotation(2.5f, order.axes[2])));
        float a, b, c;
        EXPECT_TRUE((matrix.*order.to)(a, b, c));
        EXPECT_TRUE(Near(NiPoint3(a, b, c), {0.3f, -1.2f, 2.5f})) << a << ' ' << b << ' ' << c;

        // At a quarter turn the first and third axes fall together, so just their combined angle
        // is known. The function returns false and puts it into a with c at 0, and the matrices
        // are compared instead of the angles.
        for (const float middle : {QUARTER, -QUARTER}) {
            (matrix.*order.from)(0.3f, middle, 0.9f);
            EXPECT_FALSE((matrix.*order.to)(a, b, c));
            EXPECT_EQ(c, 0);
            RKMatrix3 again;
            (again.*order.from)(a, b, c);
            EXPECT_TRUE(Near(matrix, again));
        }
    }
}

TEST(Mathematics, CurvesBeginAndEndAtTheirPoints)
{
    const NiPoint3 points[] = {{0, 0, 0}, {8, 0, 0}, {8, 8, 0}, {0, 8, 8}};
    const BezierCurve curve(points);
    EXPECT_EQ(curve.Evaluate(0), points[0]);
    EXPECT_EQ(curve.Evaluate(1), points[3]);
    // (P0 + 3 P1 + 3 P2 + P3) / 8 gives (48, 32, 8) / 8. The derivative at 0 is 3 (P1 - P0).
    EXPECT_TRUE(Near(curve.Evaluate(0.5f), {6, 4, 1}));
    EXPECT_TRUE(Near(curve.Derivative(0), {24, 0, 0}));
    EXPECT_TRUE(Near(curve.Derivative(0.5f), {0, 12, 6}));
    // A curve without points gives zero; one with a single point stays there and has a zero
    // derivative.
    EXPECT_EQ(BezierCurve().Evaluate(0.5f), NiPoint3::ZERO);
    EXPECT_EQ(BezierCurve({points + 1, 1}).Evaluate(0.7f), points[1]);
    EXPECT_EQ(BezierCurve({points + 1, 1}).Derivative(0), NiPoint3::ZERO);

    RKBufferStream stream;
    stream.OpenBuffer(68);
    EXPECT_TRUE(curve.SaveToStream(stream));
    stream.Seek(0, RKFileStream::FROM_START);
    BezierCurve loaded;
    EXPECT_TRUE(loaded.LoadFromStream(stream));
    EXPECT_EQ(loaded.Evaluate(0.3f), curve.Evaluate(0.3f));
}

// The order shows in settings files and decides between equals.
TEST(Containers, HashMapWalksItsBucketsNewestFirst)
{
    HashMap<std::int32_t, int> map;
    for (const std::int32_t key : {38, 1, 75, -1, 3})
        map[key] = key;
    // Changing a value leaves its entry in place: 38, 1 and 75 share bucket 1 of 37, where 75 came
    // last and is walked first. Removing 1 from between them must not move 38, as kept shows.
    map[38] = 380;
    const int* const kept = map.Find(38);
    EXPECT_TRUE(map.Remove(1));
    EXPECT_FALSE(map.Remove(1));
    std::vector<int> order;
    for (const auto& [key, value] : map)
        order.push_back(value);
    EXPECT_EQ(order, (std::vector{75, 380, 3, -1})); // -1 as unsigned is 4294967295 = 7 modulo 37
    EXPECT_EQ(map.Find(38), kept);
    EXPECT_EQ(map.GetCount(), 4u);
}

struct Berth {
    std::int32_t number;
    std::string name;
    std::int32_t GetNumber() const { return number; }
    const char* GetName() const { return name.c_str(); }
};

TEST(Containers, SortedArraysKeepEqualKeysInOrderOfArrival)
{
    SortedArray<Berth, &Berth::GetNumber> berths;
    EXPECT_EQ(berths.Find(1), -1);
    for (const Berth& berth : {Berth{5, "a"}, Berth{3, "b"}, Berth{5, "c"}, Berth{1, "d"}})
        berths.Insert(std::make_unique<Berth>(berth));
    std::string order;
    for (std::int32_t i = 0; i < berths.GetCount(); ++i)
        order += berths.At(i)->name;
    EXPECT_EQ(order, "dbac");
    EXPECT_EQ(berths.RemoveAt(4), nullptr);
    EXPECT_EQ(berths.Remove(3)->name, "b");
    EXPECT_EQ(berths.FindEntry(3), nullptr);

    SortedArray<Berth, &Berth::GetName> names;
    for (const char* name : {"warp", "\xC9", "Bridge", "bridge"})
        names.Insert(std::make_unique<Berth>(Berth{0, name}));
    // Upper case comes before lower and bytes compare as unsigned: Bridge, bridge, warp, then 0xC9
    // at 3, which as a signed char would come first.
    EXPECT_EQ(names.Find("bridge"), 1);
    EXPECT_EQ(names.Find("\xC9"), 3);
    EXPECT_EQ(names.FindEntry("Warp"), nullptr);
}

} // namespace
