/*
 * Turns placements into lines of Python that act on the variable `kThis`. The header assigns
 * `kThis`, the transform and the calls work on it, and the footer updates and releases it, so they
 * have to be written in that order. Orientations are first brought to digits that survive loading;
 * `WriteLink` stands apart and looks up both of its objects itself.
 */
#include "world/placements/PlacementText.h"

#include "framework/texts/ScriptWriter.h"
#include "platform/Format.h"
#include "world/placements/PlacementObject.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace PlacementText {
// The vector that a script gets when it reads the written numbers.
static NiPoint3 ReadBack(NiPoint3 vector)
{
    for (int axis = 0; axis < 3; ++axis) {
        const std::string text = ScriptWriter::Number(vector[axis]);
        double value = 0;
        // Parsing to double and then narrowing follows the script, as Python floats are doubles.
        // Parsing straight to float could round differently. The parser also ignores the locale.
        std::from_chars(text.data(), text.data() + text.size(), value);
        vector[axis] = static_cast<float>(value);
    }
    return vector;
}

namespace {

// Equality compares the numbers exactly, which is how `Settle` notices a repeat. `GetNumbers`
// gives it a fixed order for choosing among several.
struct Orientation {
    NiPoint3 forward, up;
    bool operator==(const Orientation&) const = default;
    std::array<float, 6> GetNumbers() const { return {forward.x, forward.y, forward.z, up.x, up.y, up.z}; }
};

} // namespace

// Loading normalizes the rounded vectors and makes them perpendicular, which may change their last digit. So rounding
// and loading are repeated until the digits recur. About one orientation in a hundred then alternates between two
// spellings; always taking the smaller one keeps its text stable too.
static Orientation Settle(const Orientation& exact)
{
    constexpr std::size_t MAX_ROUNDS = 16; // four are enough in practice
    std::vector<Orientation> seen{{ReadBack(exact.forward), ReadBack(exact.up)}};
    while (seen.size() < MAX_ROUNDS) {
        const NiMatrix3 loaded = BaseObjectClass::MakeAlignedRotation(seen.back().forward, seen.back().up);
        const Orientation next{ReadBack(loaded.GetCol(1)), ReadBack(loaded.GetCol(2))};
        // The entries from the first match to the end form the loop; earlier ones only led into
        // it. If A, B, C is followed by B again, the choice is between B and C, and starting from
        // either gives the same answer.
        if (const auto cycle = std::ranges::find(seen, next); cycle != seen.end())
            return *std::ranges::min_element(cycle, seen.end(), {}, &Orientation::GetNumbers);
        seen.push_back(next);
    }
    return seen.back();
}

static void WriteVectorCall(ScriptWriter& script, std::string_view function, const NiPoint3& vector)
{
    WriteCall(script, function, {vector.x, vector.y, vector.z});
}

void WritePlacementHeader(ScriptWriter& script, const PlacementObject& placement, const char* label)
{
    const std::string name = ScriptWriter::Quote(placement.GetName());
    const std::string model = ScriptWriter::Quote(placement.GetModelName());
    script.Line(Format("\t# %s %s", label, name.c_str()));
    // The class name becomes part of the function name, as in `App.PlacementObject_Create`.
    // `sSetName` stays unquoted because it is a variable of the generated function.
    script.Line(
        Format("\tkThis = App.%s_Create(%s, sSetName, %s)", placement.GetClassName(), name.c_str(), model.c_str()));
}

void WritePlacementFooter(ScriptWriter& script, const PlacementObject& placement)
{
    // The update has to follow the setters: a waypoint, for one, rebuilds its curve in it from its
    // position and speed.
    script.Line("\tkThis.Update(0)");
    script.Line("\tkThis = None");
    script.Line("\t# End position " + ScriptWriter::Quote(placement.GetName()));
    script.Line();
}

void WriteTransform(ScriptWriter& script, const BaseObjectClass& object)
{
    // Only the orientation is settled, since `AlignToVectors` is the step that alters numbers on
    // loading.
    const Orientation orientation = Settle({object.GetWorldForward(), object.GetWorldUp()});
    WriteVectorCall(script, "kThis.SetTranslateXYZ", object.GetTranslate());
    script.Line("\tkForward = App.RKPoint3()");
    WriteVectorCall(script, "kForward.SetXYZ", orientation.forward);
    script.Line("\tkUp = App.RKPoint3()");
    WriteVectorCall(script, "kUp.SetXYZ", orientation.up);
    script.Line("\tkThis.AlignToVectors(kForward, kUp)");
}

void WriteCall(ScriptWriter& script, std::string_view function, std::initializer_list<float> arguments)
{
    std::string list;
    for (const float argument : arguments)
        list += (list.empty() ? "" : ", ") + ScriptWriter::Number(argument);
    script.Line("\t" + std::string(function) + "(" + list + ")");
}

// Integers have their own overload because a float cannot hold all of them: 16777217 would be
// written as 16777216.
void WriteCall(ScriptWriter& script, std::string_view function, std::int32_t argument)
{
    script.Line("\t" + std::string(function) + "(" + std::to_string(argument) + ")");
}

bool WriteLink(ScriptWriter& script, const PlacementObject& from, const PlacementObject& to)
{
    // Both names are tested before the first line is written, so a failure leaves no half-written
    // block.
    if (!from.GetName() || !to.GetName())
        return false;
    const std::string fromName = ScriptWriter::Quote(from.GetName()), toName = ScriptWriter::Quote(to.GetName());
    const auto lookUp = [](const std::string& name) {
        return "App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, " + name + ") )";
    };
    script.Line("\t# Attaching object " + toName + " after " + fromName + "...");
    script.Line("\tkThis = " + lookUp(fromName));
    script.Line("\tkPrevious = " + lookUp(toName));
    // `kPrevious` holds the later waypoint in spite of its name: the call puts it behind `kThis`,
    // which makes `to` the next one after `from`.
    script.Line("\tkThis.InsertAfterObj( kPrevious )");
    script.Line("\tkThis = kPrevious = None");
    return true;
}

} // namespace PlacementText
