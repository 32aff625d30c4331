/*
 * Turns typed field values into lines of Python and writes them to a stream. Each `Set` overload
 * formats its value as argument expressions and hands them to `Call`, which builds one setter call
 * on the script variable and sends it through `Line`. Values that scripts pass as objects need
 * extra lines first, which create and fill the object; these must precede the setter line that
 * names it.
 */
#include "ships/properties/HardpointText.h"

#include "engine/math/NiPoint2.h"
#include "framework/properties/RKModelProperty.h"
#include "framework/streams/RKFileStream.h"
#include "framework/texts/ScriptWriter.h"

constexpr auto Number = &ScriptWriter::Number;

// Joins the arguments with commas: `CallOf("Hull.SetSize", {"1", "2"})` gives `Hull.SetSize(1,
// 2)`. An empty list gives `Hull.SetSize()`.
static std::string CallOf(std::string function, std::initializer_list<std::string> arguments)
{
    const char* separator = "";
    function += '(';
    for (const std::string& argument : arguments) {
        (function += separator) += argument;
        separator = ", ";
    }
    return function + ')';
}

HardpointText::HardpointText(RKFileStream& stream_, const char* variable_, const RKModelProperty& property)
    : stream(stream_), variable(variable_ ? variable_ : ScriptWriter::Variable(property.GetName().GetCString()))
{}

void HardpointText::Set(const char* field, float value) { Call(field, {Number(value)}); }

void HardpointText::Set(const char* field, std::int32_t value) { Call(field, {std::to_string(value)}); }

void HardpointText::Set(const char* field, const OptionalText& text)
{
    if (text)
        Call(field, {ScriptWriter::Quote(text.Get())});
}

void HardpointText::Set(const char* field, const NiPoint2& point) { Call(field, {Number(point.x), Number(point.y)}); }

void HardpointText::Set(const char* field, const NiPoint3& point)
{
    Call(field, {Number(point.x), Number(point.y), Number(point.z)});
}

void HardpointText::Set(const char* field, const AngleRange& range)
{
    Call(field, {Number(range.min), Number(range.max)});
}

// For the variable `Hull` and the field `Position`, the argument writes `HullPosition =
// App.RKPoint3()` and the `SetXYZ` line while it is evaluated, so both come before
// `Hull.SetPosition(HullPosition)`.
void HardpointText::Set(const char* field, const RKPoint3& point) { Call(field, {NewPoint(field, point)}); }

void HardpointText::Set(const char* field, const RKColorA& color) { Call(field, {NewColor(field, color)}); }

void HardpointText::Set(const char* field, const RKString& text)
{
    // Named after the field alone, so properties with the same field reuse the name; a new object
    // is assigned to it each time.
    const std::string object = std::string("k") + field;
    Line(object + " = App.RKString()");
    Line(CallOf(object + ".SetString", {ScriptWriter::Quote(text.GetCString())}));
    Call(field, {object});
}

void HardpointText::SetArcOrientation(const FiringArc& arc)
{
    // A braced list is evaluated from left to right, so the forward lines come before the up
    // lines.
    Call("Orientation", {NewPoint("Forward", arc.forward), NewPoint("Up", arc.up)});
}

// The four colours share one variable.
void HardpointText::SetBeamStyle(const BeamStyle& style)
{
    const std::string color = "kColor";
    Line(color + " = App.RKColorA()");
    BeamStyle::Rows::ForEach(style, [&]<class T>(const char* field, const T& value) {
        if constexpr (std::is_same_v<T, RKColorA>) {
            // Refills the one object, so this line must stand directly before the setter call that
            // passes the colour on.
            Assign(color, value);
            Call(field, {color});
        } else {
            Set(field, value);
        }
    });
}

void HardpointText::Call(const char* field, std::initializer_list<std::string> arguments)
{
    Line(CallOf(variable + ".Set" + field, arguments));
}

// Reaches the constant through the instance: `Bay` and `OEP_PROBE` give `Bay.OEP_PROBE`.
std::string HardpointText::Constant(const char* name) const { return variable + '.' + name; }

std::string HardpointText::NewPoint(const char* suffix, const NiPoint3& point)
{
    std::string object = variable + suffix;
    Line(object + " = App.RKPoint3()");
    Line(CallOf(object + ".SetXYZ", {Number(point.x), Number(point.y), Number(point.z)}));
    return object;
}

std::string HardpointText::NewColor(const char* suffix, const NiColorA& color)
{
    std::string object = variable + suffix;
    Line(object + " = App.RKColorA()");
    Assign(object, color);
    return object;
}

void HardpointText::Assign(const std::string& object, const NiColorA& color)
{
    Line(CallOf(object + ".SetRGBA", {Number(color.r), Number(color.g), Number(color.b), Number(color.a)}));
}

void HardpointText::Line(const std::string& line) { stream.WriteCLine((line + '\n').c_str()); }
