/*
 * Builds script setters and getters at compile time from a list of property rows. Accessors
 * expands the list, and Setter and Getter choose by the member's type how a value crosses to the
 * script: pairs and points are set as separate floats, texts as C strings, and other types as
 * themselves.
 */
#pragma once

#include "engine/math/NiPoint2.h"
#include "framework/math/RKColorA.h"
#include "framework/properties/RKModelProperty.h"
#include "framework/texts/OptionalText.h"
#include "script/binding/ScriptTable.h"
#include "ships/properties/FiringArc.h"

#include <array>
#include <cmath>

// Turns the rows of a ship property (PropertyRow.h) into script functions.
namespace PropertyAccessors {

// The argument reader refuses numbers and points that are not finite, but it does not look at colours.
constexpr bool IsFinite(const auto&) { return true; }
// One test covers four channels, because a NaN or an infinity in any of them makes the sum NaN or
// infinite.
inline bool IsFinite(const RKColorA& color) { return std::isfinite(color.r + color.g + color.b + color.a); }

// `T` is the member's type, and `Arguments` are what a script passes for it.
template <class Property, auto Member, class T, class... Arguments> void Set(Property& property, Arguments... arguments)
{
    // If any argument is refused the member keeps its old value, and the script is not told.
    if ((IsFinite(arguments) && ...))
        property.*Member = T{arguments...};
}

template <class Property, auto Member> auto Get(const Property& property)
{
    // The property is const here, so the type compared has to be a const reference; a plain
    // OptionalText would never match.
    if constexpr (std::is_same_v<decltype(property.*Member), const OptionalText&>)
        return (property.*Member).Get();
    else
        return property.*Member;
}

template <class Property, auto Member>
void GetPair(const Property& property, Receiver<float> first, Receiver<float> second)
{
    // Unpacking by position serves both NiPoint2 and AngleRange, whose members have different
    // names.
    const auto [a, b] = property.*Member;
    first = a;
    second = b;
}

template <class Property, class Row>
using FieldType = std::remove_cvref_t<decltype(std::declval<Property>().*Row::MEMBER)>;

template <class T> inline constexpr bool IS_PAIR = std::is_same_v<T, NiPoint2> || std::is_same_v<T, AngleRange>;

// Being a variable and not a local, the joined name outlives the call, so the table can keep a
// pointer to its text.
template <FieldName Prefix, class Row> inline constexpr auto NAME = Prefix + Row::NAME;

template <class Property, class Row, class T = FieldType<Property, Row>> constexpr ScriptFunction Setter()
{
    const char* const name = NAME<"Set", Row>.text;
    if constexpr (IS_PAIR<T>)
        return method<&Set<Property, Row::MEMBER, T, float, float>>(name);
    else if constexpr (std::is_same_v<T, NiPoint3>)
        return method<&Set<Property, Row::MEMBER, T, float, float, float>>(name);
    else if constexpr (std::is_same_v<T, OptionalText>)
        return method<&Set<Property, Row::MEMBER, T, const char*>>(name);
    else
        return method<&Set<Property, Row::MEMBER, T, T>>(name);
}

// A bool row named X gets SetX and IsX; other rows get SetX and GetX.
template <class Property, class Row, class T = FieldType<Property, Row>> constexpr ScriptFunction Getter()
{
    if constexpr (IS_PAIR<T>)
        return method<&GetPair<Property, Row::MEMBER>>(NAME<"Get", Row>.text);
    else if constexpr (std::is_same_v<T, bool>)
        return method<&Get<Property, Row::MEMBER>>(NAME<"Is", Row>.text);
    else
        return method<&Get<Property, Row::MEMBER>>(NAME<"Get", Row>.text);
}

// The setters and getters of some rows, followed by further table entries.
template <class Property, class... Row> constexpr auto Accessors(PropertyRows<Row...>, auto... more)
{
    // Three rows and two further entries give 2 * 3 + 2 = 8 elements: setters, then getters, then
    // the rest.
    return std::array<ScriptFunction, 2 * sizeof...(Row) + sizeof...(more)>{Setter<Property, Row>()...,
                                                                            Getter<Property, Row>()..., more...};
}

// Joins two row lists; only the types matter, so the result is an empty object.
template <class... A, class... B> constexpr PropertyRows<A..., B...> operator+(PropertyRows<A...>, PropertyRows<B...>)
{
    return {};
}

} // namespace PropertyAccessors
