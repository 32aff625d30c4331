#pragma once

#include "ships/properties/BeamStyle.h"
#include "ships/properties/FiringArc.h"

#include <initializer_list>
#include <string>

class RKFileStream;
class RKModelProperty;
class RKString;
struct NiPoint2;

// Writes the lines of a hardpoint script that fill one property, for the classes' `WriteInit`. Every text is quoted by
// the script writer, so the result is valid Python whatever the property holds.
//
//   HardpointText text(stream, "Hull", property);
//   text.Set("MaxCondition", 200.f);                 // Hull.SetMaxCondition(200.000000)
class HardpointText {
public:
    // A null `variable` stands for the property's name without its blanks.
    HardpointText(RKFileStream& stream, const char* variable, const RKModelProperty& property);

    template <class Owner> void SetRows(const Owner& owner)
    {
        Owner::Rows::ForEach(owner, [this](const char* name, const auto& value) { Set(name, value); });
    }

    void Set(const char* field, float value);
    void Set(const char* field, std::int32_t value);
    void Set(const char* field, bool value) { Set(field, std::int32_t{value}); }
    void Set(const char* field, const OptionalText& text); // writes nothing for an unset text
    void Set(const char* field, const NiPoint2& point);
    void Set(const char* field, const NiPoint3& point);
    void Set(const char* field, const AngleRange& range);

    // These first build the object in a variable of its own.
    void Set(const char* field, const RKPoint3& point);
    void Set(const char* field, const RKColorA& color);
    void Set(const char* field, const RKString& text);
    void SetArcOrientation(const FiringArc& arc);
    void SetBeamStyle(const BeamStyle& style);

    // The general forms: arguments are Python expressions, and these functions make them.
    void Call(const char* field, std::initializer_list<std::string> arguments);
    std::string Constant(const char* name) const;                    // of the property's class
    std::string NewPoint(const char* suffix, const NiPoint3& point); // writes the lines that build it
    std::string NewColor(const char* suffix, const NiColorA& color);

private:
    void Line(const std::string& line);
    void Assign(const std::string& object, const NiColorA& color);

    RKFileStream& stream;
    std::string variable;
};
