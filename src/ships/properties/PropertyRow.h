#pragma once

#include <algorithm>
#include <cstddef>

// Ship properties are plain tuning data: C++ code reads and writes their public members directly. Each class lists its
// fields once, in stream order, by script name and member:
//
//   using Rows = PropertyRows<PropertyRow<"BaseSensorRange", &SensorProperty::baseSensorRange>,
//                             PropertyRow<"MaxProbes", &SensorProperty::maxProbes>>;
//
// Three files derive the rest from that list, guided by the member's type:
//
//   PropertyRecords.cpp              the saved record and the copy
//   PropertyScriptLines.cpp          the line in a hardpoint script
//   ShipPropertyBindings.cpp         the script functions SetMaxProbes and GetMaxProbes ("Is" for a bool)
//
// Scripts pass an RKPoint3, RKColorA or RKString as an object. They pass an NiPoint2, NiPoint3 or AngleRange as
// separate numbers.

// A string literal that can be a template argument and be joined with another at compile time.
template <std::size_t N> struct FieldName {
    char text[N] = {};

    constexpr FieldName() = default;
    constexpr FieldName(const char (&literal)[N]) { std::copy_n(literal, N, text); }

    template <std::size_t M> constexpr FieldName<N + M - 1> operator+(const FieldName<M>& tail) const
    {
        FieldName<N + M - 1> joined;
        std::copy_n(tail.text, M, std::copy_n(text, N - 1, joined.text));
        return joined;
    }
};

template <FieldName Name, auto Member> struct PropertyRow {
    static constexpr auto NAME = Name;
    static constexpr auto MEMBER = Member;
};

template <class... Row> struct PropertyRows {
    // Calls `visit(name, field)` for each field of the property, in order.
    template <class Property, class Visit> static void ForEach(Property& property, Visit visit)
    {
        (visit(Row::NAME.text, property.*Row::MEMBER), ...);
    }
};
