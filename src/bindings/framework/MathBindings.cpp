/*
 * Describes colours, vectors and matrices to scripts, together with two geometry functions that
 * belong to no class. Many entries bind a C++ member directly; the others are wrappers that check
 * indexes, limit array functions to a single element, or pass results back through receivers.
 * Those checks run before the C++ code is called, and they report bad input by throwing
 * std::out_of_range. AddMathBindings registers everything and links the shared constant colours
 * and points.
 */
#include "engine/math/NiPoint2.h"
#include "engine/objects/NiStream.h"
#include "framework/math/RKColorA.h"
#include "framework/math/RKGeomUtils.h"
#include "framework/math/RKMatrix3.h"
#include "framework/math/RKPoint3.h"
#include "script/binding/Bindings.h"

#include <array>
#include <stdexcept>

// Scripts know the class by name, but no function hands them a model stream.
template <> struct ScriptTypeOf<NiStream> {
    // Gives NiStream a type record that holds only its name, which LoadBinary and SaveBinary need
    // for their stream parameter. The specialisation must stay above the tables, because it has to
    // be declared before anything uses the template for NiStream.
    static constexpr NiRTTI type{"NiStream"};
};

namespace Bindings {

// Where the C++ functions take many vectors, a script has one.
static void WantSingle(std::int32_t count)
{
    // Counts of 1, 0 and below all pass, so the callers test for exactly 1 before they touch a
    // vector. A count of 2 throws, since the second element would lie beyond the one object that
    // the script passed.
    if (count > 1)
        throw std::out_of_range("a script has no more than one vector in a place");
}

// -- Colours ----------------------------------------------------------------------------------------------------------

constexpr ScriptFunction niColorFunctions[] = {
    create<NiColor, float, float, float>(0, 0, 0),
    field<&NiColor::r>("r"),
    field<&NiColor::g>("g"),
    field<&NiColor::b>("b"),
};

// All four parts default to 0, alpha included, so a colour made from three numbers has alpha 0 and
// not 1.
constexpr ScriptFunction niColorAFunctions[] = {
    create<NiColorA, float, float, float, float>(0, 0, 0, 0),
    field<&NiColorA::r>("r"),
    field<&NiColorA::g>("g"),
    field<&NiColorA::b>("b"),
    field<&NiColorA::a>("a"),
};

// Construction takes no arguments here; scripts set the parts afterwards, one by one or all with
// SetRGBA. The same four floats can be reached as fields and through the getters and setters.
constexpr ScriptFunction rkColorAFunctions[] = {
    create<RKColorA>(),
    field<&RKColorA::r>("r"),
    field<&RKColorA::g>("g"),
    field<&RKColorA::b>("b"),
    field<&RKColorA::a>("a"),
    method<&RKColorA::GetR>("GetR"),
    method<&RKColorA::GetG>("GetG"),
    method<&RKColorA::GetB>("GetB"),
    method<&RKColorA::GetA>("GetA"),
    method<&RKColorA::SetR>("SetR"),
    method<&RKColorA::SetG>("SetG"),
    method<&RKColorA::SetB>("SetB"),
    method<&RKColorA::SetA>("SetA"),
    method<&RKColorA::SetRGBA>("SetRGBA"),
    method<&RKColorA::Copy>("Copy"),
    method<&RKColorA::ScaleRGB>("ScaleRGB"),
};

// -- Vectors ----------------------------------------------------------------------------------------------------------

constexpr ScriptFunction niPoint2Functions[] = {
    create<NiPoint2, float, float>(),
    field<&NiPoint2::x>("x"),
    field<&NiPoint2::y>("y"),
    method<&NiPoint2::Length>("Length"),
    method<&NiPoint2::SqrLength>("SqrLength"),
    method<+[](const NiPoint2& a, const NiPoint2& b) { return a.Dot(b); }>("Dot"),
    method<&NiPoint2::Unitize>("Unitize"),
};

// UnitCross is put together here from Cross and Unitized, so it leaves both inputs unchanged. For
// (2, 0, 0) and (0, 3, 0) the cross product is (0, 0, 6) and the result (0, 0, 1). Unitize, by
// contrast, is bound directly and works on the vector itself.
constexpr ScriptFunction niPoint3Functions[] = {
    create<NiPoint3, float, float, float>(),
    field<&NiPoint3::x>("x"),
    field<&NiPoint3::y>("y"),
    field<&NiPoint3::z>("z"),
    method<&NiPoint3::Length>("Length"),
    method<&NiPoint3::SqrLength>("SqrLength"),
    method<&NiPoint3::Dot>("Dot"),
    method<&NiPoint3::Unitize>("Unitize"),
    method<&NiPoint3::Cross>("Cross"),
    method<+[](const NiPoint3& a, const NiPoint3& b) { return a.Cross(b).Unitized(); }>("UnitCross"),
    method<&NiPoint3::Perpendicular>("Perpendicular"),
};

// The constructor takes no coordinates, unlike that of NiPoint3; SetXYZ supplies them. The entries
// made with function are static and are called without a point.
constexpr ScriptFunction rkPoint3Functions[] = {
    create<RKPoint3>(),
    function<&RKPoint3::GetRandomUnitVector>("GetRandomUnitVector"),
    function<&RKPoint3::GetModelForward>("GetModelForward"),
    function<&RKPoint3::GetModelBackward>("GetModelBackward"),
    function<&RKPoint3::GetModelUp>("GetModelUp"),
    function<&RKPoint3::GetModelDown>("GetModelDown"),
    function<&RKPoint3::GetModelRight>("GetModelRight"),
    function<&RKPoint3::GetModelLeft>("GetModelLeft"),
    field<&RKPoint3::x>("x"),
    field<&RKPoint3::y>("y"),
    field<&RKPoint3::z>("z"),
    method<&RKPoint3::GetX>("GetX"),
    method<&RKPoint3::GetY>("GetY"),
    method<&RKPoint3::GetZ>("GetZ"),
    method<&RKPoint3::SetX>("SetX"),
    method<&RKPoint3::SetY>("SetY"),
    method<&RKPoint3::SetZ>("SetZ"),
    method<&RKPoint3::SetXYZ>("SetXYZ"),
    method<&RKPoint3::Set>("Set"),
    method<&RKPoint3::Cross>("Cross"),
    method<&RKPoint3::UnitCross>("UnitCross"),
    method<&RKPoint3::GetAlignedComponent>("GetAlignedComponent"),
    method<&RKPoint3::GetPerpendicularComponent>("GetPerpendicularComponent"),
    method<&RKPoint3::MultMatrix>("MultMatrix"),
    method<&RKPoint3::MultMatrixLeft>("MultMatrixLeft"),
    method<&RKPoint3::Add>("Add"),
    method<&RKPoint3::Subtract>("Subtract"),
    method<&RKPoint3::Scale>("Scale"),
    method<+[](RKPoint3& point, NiStream& stream) {
        // Values serves both directions, and the stream's mode decides which. The test keeps a
        // load on a saving stream from writing the point out; the call then does nothing and
        // reports nothing.
        if (stream.IsLoading())
            stream.Values(point);
    }>("LoadBinary"),
    method<+[](RKPoint3& point, NiStream& stream) {
        // The reverse of the test in LoadBinary: on a loading stream, Values would overwrite the
        // point that was to be saved.
        if (!stream.IsLoading())
            stream.Values(point);
    }>("SaveBinary"),
    method<+[](RKPoint3& first, std::int32_t count) {
        // Throws for a count above 1 before the vector is changed.
        WantSingle(count);
        // A count of 0 leaves the vector as it is, as an empty array would.
        if (count == 1)
            first.UnitizeVector();
    }>("UnitizeVectors"),
    method<&RKPoint3::UnitizeVector>("UnitizeVector"),
    method<&RKPoint3::VectorLength>("VectorLength"),
};

// -- Matrices ---------------------------------------------------------------------------------------------------------

static int Index(std::int32_t i)
{
    // Lets 0, 1 and 2 through and throws for anything else, such as -1 or 3, so that no script can
    // reach outside the 3 by 3 entries. A throw may stand as one branch of the conditional, and
    // the type of the whole is then that of the other branch.
    return i >= 0 && i < 3 ? i : throw std::out_of_range("a matrix has rows and columns 0 to 2");
}

// TO is a pointer to one of the six conversion members, which differ only in the order of the
// axes. The table below makes one function from this template for each of them.
template <auto TO>
static bool ToEulerAngles(const RKMatrix3& matrix, Receiver<float> a, Receiver<float> b, Receiver<float> c)
{
    // The conversion writes to plain floats, so locals take the angles first and the receivers are
    // filled from them.
    float first, second, third;
    const bool isUnique = (matrix.*TO)(first, second, third);
    // Must come after the conversion, which gives the three locals their values. They are passed
    // on whatever isUnique says, so a script gets angles in both cases and has to look at the
    // result itself.
    a = first, b = second, c = third;
    return isUnique;
}

// The C++ function works on spans; a script passes one vector in and one out, and the count tells
// whether there is anything to do.
static void TransformVertices(const RKMatrix3& m, const NiPoint3& t, std::int32_t count, const NiPoint3& in,
                              NiPoint3& out)
{
    WantSingle(count);
    // Each reference becomes a span of length 1. With a count of 0 the output keeps its old value.
    if (count == 1)
        m.TransformVertices(t, {&in, 1}, {&out, 1});
}

// Takes no translation, unlike the vertices: a shift in position does not change a direction.
static void TransformNormals(const RKMatrix3& m, std::int32_t count, const NiPoint3& in, NiPoint3& out)
{
    WantSingle(count);
    if (count == 1)
        m.TransformNormals({&in, 1}, {&out, 1});
}

// Every entry that takes a row or column sends it through Index first. Rows and columns are
// returned by assigning to a point that the script supplies. Inverse and Transpose wrap their
// result in a new RKMatrix3, so that scripts get the matrix class they know and the original stays
// unchanged.
constexpr ScriptFunction rkMatrix3Functions[] = {
    create<RKMatrix3>(),
    method<+[](const RKMatrix3& m, std::int32_t i, RKPoint3& out) { out = m.GetRow(Index(i)); }>("GetRow"),
    method<+[](RKMatrix3& m, std::int32_t i, const RKPoint3& row) { m.SetRow(Index(i), row); }>("SetRow"),
    method<+[](const RKMatrix3& m, std::int32_t i, RKPoint3& out) { out = m.GetCol(Index(i)); }>("GetCol"),
    method<+[](RKMatrix3& m, std::int32_t i, const RKPoint3& column) { m.SetCol(Index(i), column); }>("SetCol"),
    method<+[](const RKMatrix3& m, std::int32_t r, std::int32_t c) { return m.GetEntry(Index(r), Index(c)); }>(
        "GetEntry"),
    method<+[](RKMatrix3& m, std::int32_t r, std::int32_t c, float value) { m.SetEntry(Index(r), Index(c), value); }>(
        "SetEntry"),
    method<&RKMatrix3::MakeZero>("MakeZero"),
    method<&RKMatrix3::MakeIdentity>("MakeIdentity"),
    method<&RKMatrix3::MakeDiagonal>("MakeDiagonal"),
    method<&RKMatrix3::MakeXRotation>("MakeXRotation"),
    method<&RKMatrix3::MakeYRotation>("MakeYRotation"),
    method<&RKMatrix3::MakeZRotation>("MakeZRotation"),
    method<&RKMatrix3::MakeRotation>("MakeRotation"),
    method<&RKMatrix3::Set>("Set"),
    method<+[](const RKMatrix3& m) { return RKMatrix3(m.Inverse()); }>("Inverse"),
    method<+[](const RKMatrix3& m) { return RKMatrix3(m.Transpose()); }>("Transpose"),
    method<+[](const RKMatrix3& m, Receiver<float> angle, Receiver<float> x, Receiver<float> y, Receiver<float> z) {
        // The angle and axis are collected in locals because the C++ function fills a float and a
        // whole point, while the script has four separate receivers.
        float a;
        NiPoint3 axis;
        m.ExtractAngleAndAxis(a, axis);
        angle = a, x = axis.x, y = axis.y, z = axis.z;
    }>("ExtractAngleAndAxis"),
    method<&RKMatrix3::MultMatrix>("MultMatrix"),
    method<&RKMatrix3::MultMatrixLeft>("MultMatrixLeft"),
    method<&ToEulerAngles<&RKMatrix3::ToEulerAnglesXYZ>>("ToEulerAnglesXYZ"),
    method<&ToEulerAngles<&RKMatrix3::ToEulerAnglesXZY>>("ToEulerAnglesXZY"),
    method<&ToEulerAngles<&RKMatrix3::ToEulerAnglesYXZ>>("ToEulerAnglesYXZ"),
    method<&ToEulerAngles<&RKMatrix3::ToEulerAnglesYZX>>("ToEulerAnglesYZX"),
    method<&ToEulerAngles<&RKMatrix3::ToEulerAnglesZXY>>("ToEulerAnglesZXY"),
    method<&ToEulerAngles<&RKMatrix3::ToEulerAnglesZYX>>("ToEulerAnglesZYX"),
    method<&RKMatrix3::FromEulerAnglesXYZ>("FromEulerAnglesXYZ"),
    method<&RKMatrix3::FromEulerAnglesXZY>("FromEulerAnglesXZY"),
    method<&RKMatrix3::FromEulerAnglesYXZ>("FromEulerAnglesYXZ"),
    method<&RKMatrix3::FromEulerAnglesYZX>("FromEulerAnglesYZX"),
    method<&RKMatrix3::FromEulerAnglesZXY>("FromEulerAnglesZXY"),
    method<&RKMatrix3::FromEulerAnglesZYX>("FromEulerAnglesZYX"),
    method<&RKMatrix3::Reorthogonalize>("Reorthogonalize"),
    method<+[](const RKMatrix3& a, const RKMatrix3& b) { return a.TransposeTimes(b); }>("TransposeTimes"),
    method<&RKMatrix3::Congruence>("Congruence"),
    method<&TransformVertices>("TransformVertices"),
    method<&TransformNormals>("TransformNormals"),
    method<+[](const RKMatrix3& m, const NiPoint3& t, std::int32_t count, const NiPoint3& inVertex, NiPoint3& outVertex,
               const NiPoint3& inNormal, NiPoint3& outNormal) {
        // The count is checked inside this first call, so a count of 2 throws before either output
        // is written.
        TransformVertices(m, t, count, inVertex, outVertex);
        // Gets the same count and matrix but not the translation t.
        TransformNormals(m, count, inNormal, outNormal);
    }>("TransformVerticesAndNormals"),
    method<+[](const RKMatrix3& m, Receiver<std::array<float, 3>> values, Receiver<std::array<float, 9>> vectors) {
        // The solver fills three values and three vectors; both are flattened afterwards, since
        // scripts receive them as plain sequences of 3 and 9 floats.
        float v[3];
        NiPoint3 e[3];
        m.EigenSolveSymmetric(v, e);
        values = {v[0], v[1], v[2]};
        // The vectors follow one another, each as x, y, z, so vector k starts at position 3k:
        // e[1].y lands at position 4. Vector k belongs with value k, and the two lists must keep
        // the same order.
        vectors = {e[0].x, e[0].y, e[0].z, e[1].x, e[1].y, e[1].z, e[2].x, e[2].y, e[2].z};
    }>("EigenSolveSymmetric"),
    saved<+[](const RKMatrix3& m) { return std::vector<float>(&m.m[0][0], &m.m[0][0] + 9); },
          +[](const std::vector<float>& entries) {
              // The matrix is made first and then overwritten entry by entry; the saving function
              // above supplies nine floats, starting at m[0][0].
              auto* m = new RKMatrix3;
              // Stops at nine entries or at the end of the list, whichever comes first. A list of
              // five sets only the first five and leaves the others as the constructor made them;
              // extra entries are ignored. Entry 5 goes to row 5 / 3 = 1 and column 5 % 3 = 2,
              // which is the row by row order used for saving.
              for (std::size_t i = 0; i < 9 && i < entries.size(); ++i)
                  m->m[i / 3][i % 3] = entries[i];
              return m;
          }>(),
};

// -- Geometry without objects -----------------------------------------------------------------------------------------

constexpr ScriptFunction geometryFunctions[] = {
    function<&RKGeomUtils::LineSphereIntersection>("RKGeomUtils_LineSphereIntersection"),
    function<+[](Receiver<float> angle, NiPoint3& axis, const NiPoint3& a, const NiPoint3& b) {
        // The C++ function returns the angle and takes the axis last, whereas scripts pass the
        // angle's receiver first, then the axis, then the two vectors. The axis is passed by
        // reference and can be filled in by the call.
        angle = RKGeomUtils::CalcAngularDifferenceSingle(a, b, axis);
    }>("RKGeomUtils_CalcAngularDifferenceSingle"),
};

// All seven classes are registered with DIES_WITH_SHADOW, unlike the managers and actions, which
// are not small values that scripts construct directly.
void AddMathBindings()
{
    AddClass(scriptClass<NiColor>(niColorFunctions, DIES_WITH_SHADOW));
    AddClass(scriptClass<NiColorA>(niColorAFunctions, DIES_WITH_SHADOW));
    AddClass(scriptClass<RKColorA>(rkColorAFunctions, DIES_WITH_SHADOW));
    AddClass(scriptClass<NiPoint2>(niPoint2Functions, DIES_WITH_SHADOW));
    AddClass(scriptClass<NiPoint3>(niPoint3Functions, DIES_WITH_SHADOW));
    AddClass(scriptClass<RKPoint3>(rkPoint3Functions, DIES_WITH_SHADOW));
    AddClass(scriptClass<RKMatrix3>(rkMatrix3Functions, DIES_WITH_SHADOW));
    // These functions have no class, so their script names carry the prefix RKGeomUtils_ to keep
    // them apart.
    AddFunctions(geometryFunctions);
    // The RKColorA names are linked to the NiColorA objects, so white and black each exist once
    // and are known under two names.
    AddLinkedGlobals({
        linkedConstant(NiColor::WHITE, "NiColor_WHITE"),
        linkedConstant(NiColor::BLACK, "NiColor_BLACK"),
        linkedConstant(NiColorA::WHITE, "NiColorA_WHITE"),
        linkedConstant(NiColorA::BLACK, "NiColorA_BLACK"),
        linkedConstant(NiPoint2::ZERO, "NiPoint2_ZERO"),
        linkedConstant(NiPoint2::UNIT_X, "NiPoint2_UNIT_X"),
        linkedConstant(NiPoint2::UNIT_Y, "NiPoint2_UNIT_Y"),
        linkedConstant(NiColorA::WHITE, "RKColorA_WHITE"),
        linkedConstant(NiColorA::BLACK, "RKColorA_BLACK"),
    });
}

} // namespace Bindings
