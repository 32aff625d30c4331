#pragma once

#include "engine/objects/LivingAddresses.h"
#include "engine/objects/NiRTTI.h"
#include "script/ScriptRef.h"

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

class RKObject;
struct _object;

// Script bindings: one table per class, one line per function. Argument checks and conversions all follow from the C++
// signature, so that line is all there is to write:
//
//   static constexpr ScriptFunction stringFunctions[] = {
//       create<RKString, const char*>(""),               // App.RKString("text"), new_RKString
//       method<&RKString::GetLength>("GetLength"),       // s.GetLength(), RKString_GetLength
//       method<&RKString::Find>("Find", 0, false),       // the last values are defaults
//       {"NOT_FOUND", RKString::NOT_FOUND},              // RKString.NOT_FOUND, RKString_NOT_FOUND
//   };
//   AddClass(scriptClass<RKString>(stringFunctions, DIES_WITH_SHADOW)); // see Bindings.h
//
// `function<>` is for what needs no object, `field<&NiPoint3::x>("x")` for public fields (x.x, X_x_get, X_x_set). A
// lambda serves where the C++ function does not fit: method<+[](const RKString& a) { ... }>("Name").
//
// Saved games store an object by its ID and a value by its fields. A class with neither names a number or string that
// identifies its objects, and a lookup function, which may return null. Objects of all other classes load as null:
//
//       saved<&RKLocalizationDatabase::GetDatabaseName, &FindDatabase>(),
//
// What a signature means to a script:
//   numbers, bool, enumerations    a finite number (bool results are 0 or 1)
//   char                           a text of one character
//   const char*                    a text or None; it ends at its first zero
//   std::string_view, std::string  a text with its zeros
//   T*                             an object or None; a line with `.NotNull()` refuses None
//   T&                             an object, never None
//   T, const T& (result)           a copy that dies with its shadow, if T is a value
//   std::vector<T>                 a tuple, in which each object is an instance of its own class; as argument any sequence
//   std::tuple<...> (result)       a tuple
//   std::optional<T> (result)      None or a T
//   Receiver<float>                a bytearray of 4 bytes to fill; None skips
//   std::span<std::uint8_t>        a bytearray to fill
//   _object*                       any script object; as result a new reference, null after an error was set
//   ScriptRef                      any script object; an empty result is None
//   ScriptRest                     all further arguments, as a tuple
//   WritePath                      the name of a data file; refused outside the game folder, and for Python files
//   KeptText                       a text whose memory the object called may point to as long as it lives
//   const void* (result)           its address as "_..._p_void", or None
//   Cell<std::int16_t>             as argument a number; as result a pointer to one, "_..._p___int16"
//
// Other texts point into the script's own memory: what keeps one copies it.

// -- Special argument and result types --------------------------------------------------------------------------------

// A name under which a script wants a file written: relative, inside the game folder.
struct WritePath {
    const char* name;
    operator const char*() const { return name; }
};

struct ScriptRest {
    _object* tuple;
};

// Where a number goes that a function hands back through an argument.
template <class T> struct Receiver {
    void* place;
    void operator=(T value) const
    {
        if (place)
            std::memcpy(place, &value, sizeof value);
    }
};

// A number that scripts know as a pointer to one.
template <class T> struct Cell {
    T value;
};

// What the program knows as an untyped pointer: user data of a callback and the like.
struct KeptText {
    const char* address;
    operator const void*() const { return address; }
};

enum class ScriptKind : std::uint8_t {
    NOTHING,
    BOOL,
    CHARACTER,
    INT8,
    UINT8,
    INT16,
    UINT16,
    INT32,
    UINT32,
    FLOAT,
    DOUBLE,
    TEXT,
    BYTES,
    OBJECT,
    REFERENCE,
    COPY,
    CELL,
    RECEIVER,
    MEMORY,
    SCRIPT,
    REST,
    PATH,
    KEPT,
};

struct ScriptType {
    ScriptKind kind;
    const NiRTTI* type = nullptr; // of objects
    std::uint8_t width = 0;       // of what a receiver takes, in bytes
    bool isRKObject = false;
};

// One argument or result on its way.
union ScriptValue {
    constexpr ScriptValue() : number(0) {}
    std::int64_t number;
    double real;
    const char* text;
    std::string_view bytes;
    void* object;
    _object* script;
    std::span<std::uint8_t> memory;
};

// -- How C++ types are named to scripts -------------------------------------------------------------------------------

// Classes supply their own record.
template <class T> struct ScriptTypeOf {
    static constexpr const NiRTTI& type = T::ms_RTTI;
};
template <> struct ScriptTypeOf<Cell<std::int16_t>> {
    static constexpr NiRTTI type{"__int16"};
};
template <> struct ScriptTypeOf<Cell<std::int32_t>> {
    static constexpr NiRTTI type{"int"};
};
inline constexpr const NiRTTI* cellTypes[] = {&ScriptTypeOf<Cell<std::int16_t>>::type,
                                              &ScriptTypeOf<Cell<std::int32_t>>::type};

namespace ScriptCodes {

_object* NewText(std::string_view text);
_object* NewMemory(std::uint32_t value); // a bytearray that holds it
_object* NewValue(const ScriptValue& value, const ScriptType& type);

// Tuples. An element takes its value over; reading throws ScriptErrorSet when one does not fit.
struct ScriptErrorSet {};
_object* NewTuple(std::size_t size);
void SetItem(_object* tuple, std::size_t index, const ScriptValue& value, const ScriptType& type);
std::size_t CountItems(_object* sequence);
ScriptValue GetItem(_object* sequence, std::size_t index, const ScriptType& type);
_object* NewAddressText(const void* address);

template <class T>
concept HasEngineRecord = requires(const T& object) { object.GetRTTI(); };
template <class T>
concept HasClassRecord = requires(const T& object) { object.GetClass(); };
template <class T>
concept EntersItself = HasEngineRecord<T> || HasClassRecord<T>;
template <class T>
concept IsValue = !EntersItself<T> && std::is_copy_constructible_v<T>;

// A class without its own RK_CLASS or NI_CLASS has its base's record, so any object of the base would pass for one.
template <class T> consteval bool CanBeToldFromBase()
{
    if constexpr (HasClassRecord<T>)
        return std::is_same_v<decltype(&T::GetClass), decltype(std::declval<T>().GetClass()) (T::*)() const>;
    else if constexpr (HasEngineRecord<T>)
        return std::is_same_v<decltype(&T::GetRTTI), const NiRTTI& (T::*)() const>;
    else
        return true;
}

template <class T> consteval ScriptType ObjectType(ScriptKind kind)
{
    return {kind, &ScriptTypeOf<std::remove_const_t<T>>::type, 0, std::is_base_of_v<RKObject, T>};
}

template <class T> T* ObjectOf(const ScriptValue& v)
{
    static_assert(CanBeToldFromBase<std::remove_const_t<T>>(),
                  "this class has no class record: bind a lambda that takes the derived class that has one");
    return static_cast<T*>(v.object);
}

// Arithmetic on a point or matrix can overflow, so these are checked wherever they are read.
template <class T> T& Finite(T& argument)
{
    if constexpr (std::is_const_v<T> && requires { argument.IsFinite(); })
        if (!argument.IsFinite())
            throw std::invalid_argument("finite numbers are required");
    return argument;
}

template <class T> consteval ScriptKind NumberKind()
{
    if constexpr (std::is_same_v<T, bool>)
        return ScriptKind::BOOL;
    else if constexpr (std::is_same_v<T, char>)
        return ScriptKind::CHARACTER;
    else if constexpr (std::is_same_v<T, float>)
        return ScriptKind::FLOAT;
    else if constexpr (std::is_same_v<T, double>)
        return ScriptKind::DOUBLE;
    else if constexpr (std::is_enum_v<T>)
        return NumberKind<std::underlying_type_t<T>>();
    else if constexpr (sizeof(T) == 1)
        return std::is_signed_v<T> ? ScriptKind::INT8 : ScriptKind::UINT8;
    else if constexpr (sizeof(T) == 2)
        return std::is_signed_v<T> ? ScriptKind::INT16 : ScriptKind::UINT16;
    else
        return std::is_signed_v<T> ? ScriptKind::INT32 : ScriptKind::UINT32;
}

// Get: from a script's argument. Set: to a result. Default: what stands in the table for an argument left out.
template <class T> struct Code { // a value: taken by reference, returned as a copy
    static constexpr ScriptType argument{ScriptKind::REFERENCE, &ScriptTypeOf<T>::type};
    static constexpr ScriptType result{ScriptKind::COPY, &ScriptTypeOf<T>::type};
    static const T& Get(const ScriptValue& v) { return Finite(*ObjectOf<const T>(v)); }
    static void Set(ScriptValue& v, T value) { v.object = new T(std::move(value)); }
};
template <class T>
    requires(std::is_arithmetic_v<T> || std::is_enum_v<T>)
struct Code<T> {
    static constexpr ScriptType argument{NumberKind<T>()};
    static constexpr ScriptType result = argument;
    static T Get(const ScriptValue& v)
    {
        if constexpr (std::is_floating_point_v<T>)
            return static_cast<T>(v.real);
        else
            return static_cast<T>(v.number);
    }
    static void Set(ScriptValue& v, T value)
    {
        if constexpr (std::is_floating_point_v<T>)
            v.real = static_cast<double>(value);
        else
            v.number = static_cast<std::int64_t>(value);
    }
};
template <class T> struct Code<T*> {
    static constexpr ScriptType argument = ObjectType<T>(ScriptKind::OBJECT);
    static constexpr ScriptType result = argument;
    static T* Get(const ScriptValue& v) { return ObjectOf<T>(v); }
    static void Set(ScriptValue& v, T* object) { v.object = const_cast<std::remove_const_t<T>*>(object); }
};
template <class T> struct Code<T&> {
    static constexpr bool isCopied = std::is_const_v<T> && IsValue<T>; // scripts know no const
    static constexpr ScriptType argument = ObjectType<T>(ScriptKind::REFERENCE);
    static constexpr ScriptType result{isCopied ? ScriptKind::COPY : ScriptKind::OBJECT, argument.type};
    static T& Get(const ScriptValue& v) { return Finite(*ObjectOf<T>(v)); }
    static void Set(ScriptValue& v, T& object)
    {
        if constexpr (isCopied)
            v.object = new std::remove_const_t<T>(object);
        else
            v.object = const_cast<std::remove_const_t<T>*>(&object);
    }
};
template <> struct Code<const char*> {
    static constexpr ScriptType argument{ScriptKind::TEXT}, result = argument;
    static const char* Get(const ScriptValue& v) { return v.text; }
    static void Set(ScriptValue& v, const char* text) { v.text = text; }
};
template <> struct Code<std::string_view> {
    static constexpr ScriptType argument{ScriptKind::BYTES}, result = argument;
    static std::string_view Get(const ScriptValue& v) { return v.bytes; }
    static void Set(ScriptValue& v, std::string_view text) { v.bytes = text; }
};
template <> struct Code<std::string> { // the text dies with the call, so the script's own is made at once
    static constexpr ScriptType argument{ScriptKind::BYTES}, result{ScriptKind::SCRIPT};
    static std::string Get(const ScriptValue& v) { return std::string(v.bytes); }
    static void Set(ScriptValue& v, const std::string& text) { v.script = NewText(text); }
};
template <> struct Code<const std::string&> : Code<std::string> {};
template <> struct Code<const void*> {
    static constexpr ScriptType result{ScriptKind::SCRIPT};
    static void Set(ScriptValue& v, const void* address) { v.script = NewAddressText(address); }
};
template <class T> struct Code<std::vector<T>> {
    static constexpr ScriptType argument{ScriptKind::SCRIPT}, result = argument;
    static std::vector<T> Get(const ScriptValue& v)
    {
        static_assert(std::is_arithmetic_v<T> || std::is_pointer_v<T>, "texts would not outlive their element");
        std::vector<T> items(CountItems(v.script));
        for (std::size_t i = 0; i < items.size(); ++i)
            items[i] = Code<T>::Get(GetItem(v.script, i, Code<T>::argument));
        return items;
    }
    static void Set(ScriptValue& v, const std::vector<T>& items)
    {
        v.script = NewTuple(items.size());
        for (std::size_t i = 0; i < items.size(); ++i)
            SetOne<T>(v.script, i, items[i]);
    }
    template <class Item> static void SetOne(_object* tuple, std::size_t index, const Item& item)
    {
        ScriptValue value;
        Code<Item>::Set(value, item);
        SetItem(tuple, index, value, Code<Item>::result);
    }
};
template <class T> struct Code<const std::vector<T>&> : Code<std::vector<T>> {};
template <class... T> struct Code<std::tuple<T...>> {
    static constexpr ScriptType result{ScriptKind::SCRIPT};
    static void Set(ScriptValue& v, const std::tuple<T...>& items)
    {
        v.script = NewTuple(sizeof...(T));
        std::size_t i = 0;
        std::apply([&](const T&... item) { (Code<std::vector<T>>::SetOne(v.script, i++, item), ...); }, items);
    }
};
template <class T> struct Code<std::optional<T>> {
    static constexpr ScriptType result{ScriptKind::SCRIPT};
    static void Set(ScriptValue& v, const std::optional<T>& given)
    {
        ScriptValue value;
        if (given)
            Code<T>::Set(value, *given);
        v.script = NewValue(value, given ? Code<T>::result : ScriptType{ScriptKind::NOTHING});
    }
};
template <class T> struct Code<Cell<T>> {
    static constexpr ScriptType argument{ScriptKind::CELL, &ScriptTypeOf<Cell<T>>::type, sizeof(T)}, result = argument;
    static Cell<T> Get(const ScriptValue& v) { return {static_cast<T>(v.number)}; }
    static void Set(ScriptValue& v, Cell<T> cell) { v.number = static_cast<std::int64_t>(cell.value); }
};
template <class T> struct Code<Receiver<T>> {
    static constexpr ScriptType argument{ScriptKind::RECEIVER, nullptr, sizeof(T)};
    static Receiver<T> Get(const ScriptValue& v) { return {v.object}; }
};
template <> struct Code<std::span<std::uint8_t>> {
    static constexpr ScriptType argument{ScriptKind::MEMORY};
    static std::span<std::uint8_t> Get(const ScriptValue& v) { return v.memory; }
};
template <> struct Code<_object*> {
    static constexpr ScriptType argument{ScriptKind::SCRIPT}, result = argument;
    static _object* Get(const ScriptValue& v) { return v.script; }
    static void Set(ScriptValue& v, _object* object) { v.script = object; }
};
template <> struct Code<ScriptRef> {
    static constexpr ScriptType argument{ScriptKind::SCRIPT}, result = argument;
    static ScriptRef Get(const ScriptValue& v) { return ScriptRef::Share(v.script); }
    static void Set(ScriptValue& v, ScriptRef object)
    {
        v.script = object ? object.Release() : NewValue({}, {ScriptKind::NOTHING});
    }
};
template <> struct Code<ScriptRest> {
    static constexpr ScriptType argument{ScriptKind::REST};
    static ScriptRest Get(const ScriptValue& v) { return {v.script}; }
};
template <> struct Code<WritePath> {
    static constexpr ScriptType argument{ScriptKind::PATH};
    static WritePath Get(const ScriptValue& v) { return {v.text}; }
};
template <> struct Code<KeptText> {
    static constexpr ScriptType argument{ScriptKind::KEPT};
    static KeptText Get(const ScriptValue& v) { return {v.text}; }
};
template <> struct Code<void> {
    static constexpr ScriptType result{ScriptKind::NOTHING};
};
// Plain values arrive by value, whether the function takes them so or by const reference.
template <class T>
    requires(std::is_arithmetic_v<T> || std::is_enum_v<T>)
struct Code<const T&> : Code<T> {};

} // namespace ScriptCodes

// -- An entry of a table ----------------------------------------------------------------------------------------------

// The default value of an argument.
union ScriptDefault {
    std::int64_t number = 0;
    double real;
    const char* text;
    const void* variable; // where a pointer lies that is read at the call

    constexpr ScriptDefault() = default;
    constexpr ScriptDefault(std::nullptr_t) {}
    template <class T>
        requires(std::is_integral_v<T> || std::is_enum_v<T>)
    constexpr ScriptDefault(T value) : number(static_cast<std::int64_t>(value))
    {}
    constexpr ScriptDefault(double value) : real(value) {}
    constexpr ScriptDefault(const char* value) : text(value) {}
    template <class T> constexpr ScriptDefault(T* const* value) : variable(value) {}
};

struct ScriptFunction {
    using Stub = void (*)(const ScriptValue* arguments, ScriptValue& result);
    enum class Form : std::uint8_t { METHOD, FUNCTION, CREATE, FIELD, CONSTANT, SAVED, SAVED_BESIDE };
    static constexpr int MOST_ARGUMENTS = 20, MOST_DEFAULTS = 8;

    const char* name; // without that of the class; "" for the constructor
    Stub stub = nullptr;
    const ScriptFunction* setter = nullptr; // of a field; or the lookup function of `saved`
    const ScriptType* types = nullptr;      // the result's, then the arguments'
    std::uint8_t count = 0;                 // of arguments, the object included
    std::uint8_t required = 0;
    Form form = Form::FUNCTION;
    bool owned = false; // the result belongs to its shadow
    bool refusesNone = false;
    bool takesSentinels = false;
    std::uint8_t variables = 0;                 // which defaults are variables, one bit each
    ScriptDefault defaults[MOST_DEFAULTS] = {}; // of the arguments behind the required ones

    constexpr ScriptFunction(const char* name_, Form form_) : name(name_), form(form_) {}
    // A constant of the class.
    template <class T>
        requires(std::is_integral_v<T> || std::is_enum_v<T>)
    constexpr ScriptFunction(const char* name_, T value)
        : name(name_), form(Form::CONSTANT), defaults{ScriptDefault(value)}
    {}

    constexpr ScriptFunction Owned() const
    {
        ScriptFunction line = *this;
        line.owned = true;
        return line;
    }
    // For a function that takes a pointer and does not expect null, as event handlers do: None is a TypeError.
    constexpr ScriptFunction NotNull() const
    {
        ScriptFunction line = *this;
        line.refusesNone = true;
        return line;
    }
    // Its pointer arguments may be ANY_TARGET or INVALID_DESTINATION, which all other lines refuse.
    constexpr ScriptFunction TakesSentinels() const
    {
        ScriptFunction line = *this;
        line.takesSentinels = true;
        return line;
    }
};

namespace ScriptLines {

using namespace ScriptCodes;

template <class R, class... A> inline constexpr ScriptType signature[] = {Code<R>::result, Code<A>::argument...};

template <auto F, class R, class... A, std::size_t... I>
void CallFunction(const ScriptValue* a, ScriptValue& result, std::index_sequence<I...>)
{
    if constexpr (std::is_void_v<R>)
        F(Code<A>::Get(a[I])...);
    else
        Code<R>::Set(result, F(Code<A>::Get(a[I])...));
}
template <auto F, class C, class R, class... A, std::size_t... I>
void CallMethod(const ScriptValue* a, ScriptValue& result, std::index_sequence<I...>)
{
    C& object = *ObjectOf<C>(a[0]);
    if constexpr (std::is_void_v<R>)
        (object.*F)(Code<A>::Get(a[I + 1])...);
    else
        Code<R>::Set(result, (object.*F)(Code<A>::Get(a[I + 1])...));
}
template <auto F, class R, class... A> void FunctionStub(const ScriptValue* a, ScriptValue& result)
{
    CallFunction<F, R, A...>(a, result, std::index_sequence_for<A...>());
}
template <auto F, class C, class R, class... A> void MethodStub(const ScriptValue* a, ScriptValue& result)
{
    CallMethod<F, C, R, A...>(a, result, std::index_sequence_for<A...>());
}

template <class T>
inline constexpr int IsVariable = std::is_pointer_v<T> && std::is_pointer_v<std::remove_pointer_t<T>>;

template <class R, class... A, class... D>
constexpr ScriptFunction Line(const char* name, ScriptFunction::Form form, ScriptFunction::Stub stub, D... defaults)
{
    static_assert(sizeof...(A) <= ScriptFunction::MOST_ARGUMENTS && sizeof...(D) <= ScriptFunction::MOST_DEFAULTS &&
                  sizeof...(D) <= sizeof...(A));
    ScriptFunction line(name, form);
    line.stub = stub;
    line.types = signature<R, A...>;
    line.count = sizeof...(A);
    line.required = sizeof...(A) - sizeof...(D);
    int i = 0;
    ((line.variables = static_cast<std::uint8_t>(line.variables | IsVariable<D> << i),
      line.defaults[i++] = ScriptDefault(defaults)),
     ...);
    // A whole number given for a real argument becomes one here, not at each call.
    for (int k = 0; k < i; ++k) {
        const ScriptKind kind = line.types[1 + line.required + k].kind;
        constexpr bool whole[] = {false, (std::is_integral_v<D> || std::is_enum_v<D>)...};
        if ((kind == ScriptKind::FLOAT || kind == ScriptKind::DOUBLE) && whole[k + 1])
            line.defaults[k] = ScriptDefault(static_cast<double>(line.defaults[k].number));
    }
    return line;
}

template <auto F, class C, class R, class... A, class... D>
constexpr ScriptFunction MethodLine(const char* name, D... defaults)
{
    return Line<R, C&, A...>(name, ScriptFunction::Form::METHOD, &MethodStub<F, C, R, A...>, defaults...);
}
template <auto F, class C, class R, class... A, class... D>
constexpr ScriptFunction FromMember(R (C::*)(A...), const char* name, D... d)
{
    return MethodLine<F, C, R, A...>(name, d...);
}
template <auto F, class C, class R, class... A, class... D>
constexpr ScriptFunction FromMember(R (C::*)(A...) const, const char* name, D... d)
{
    return MethodLine<F, const C, R, A...>(name, d...);
}
template <auto F, class R, class... A, class... D>
constexpr ScriptFunction FromMember(R (*)(A...), const char* name, D... d)
{
    return Line<R, A...>(name, ScriptFunction::Form::METHOD, &FunctionStub<F, R, A...>, d...);
}
template <auto F, class R, class... A, class... D>
constexpr ScriptFunction FromFunction(R (*)(A...), const char* name, D... d)
{
    return Line<R, A...>(name, ScriptFunction::Form::FUNCTION, &FunctionStub<F, R, A...>, d...);
}

template <class T, class... A> T* Make(A... arguments) { return new T(arguments...); }

// A field of a class type is handed out itself, so that `light.color.r = 1` reaches the light.
template <class T> using FieldResult = std::conditional_t<std::is_class_v<T>, T&, T>;
template <auto F, class C, class T> FieldResult<T> GetField(C& object) { return object.*F; }
template <auto F, class C, class T> void SetField(C& object, const T& value) { object.*F = value; }

template <auto F, class C, class T>
inline constexpr ScriptFunction setterOf =
    Line<void, C&, const T&>("", ScriptFunction::Form::METHOD, &FunctionStub<&SetField<F, C, T>, void, C&, const T&>);

template <auto F, class C, class T> constexpr ScriptFunction FromField(T C::*, const char* name)
{
    ScriptFunction line = Line<FieldResult<T>, C&>(name, ScriptFunction::Form::FIELD,
                                                   &FunctionStub<&GetField<F, C, T>, FieldResult<T>, C&>);
    line.setter = &setterOf<F, C, T>;
    return line;
}

template <auto F> inline constexpr ScriptFunction wayBack = FromFunction<F>(F, "");
template <auto F> inline constexpr ScriptFunction wayIn = FromMember<F>(F, "");

} // namespace ScriptLines

template <auto F, class... D> constexpr ScriptFunction method(const char* name, D... defaults)
{
    return ScriptLines::FromMember<F>(F, name, defaults...);
}
template <auto F, class... D> constexpr ScriptFunction function(const char* name, D... defaults)
{
    return ScriptLines::FromFunction<F>(F, name, defaults...);
}
template <class T, class... A, class... D> constexpr ScriptFunction create(D... defaults)
{
    return ScriptLines::Line<T*, A...>("", ScriptFunction::Form::CREATE,
                                       &ScriptLines::FunctionStub<&ScriptLines::Make<T, A...>, T*, A...>, defaults...);
}
// The same by a function.
template <auto F, class... D> constexpr ScriptFunction create(D... defaults)
{
    ScriptFunction line = ScriptLines::FromFunction<F>(F, "", defaults...);
    line.form = ScriptFunction::Form::CREATE;
    return line;
}
template <auto F> constexpr ScriptFunction field(const char* name) { return ScriptLines::FromField<F>(F, name); }
// A field behind functions: field<+[](const X& x) { ... }, +[](X& x, int value) { ... }>("name").
template <auto Get, auto Set> constexpr ScriptFunction field(const char* name)
{
    ScriptFunction line = ScriptLines::FromMember<Get>(Get, name);
    line.form = ScriptFunction::Form::FIELD;
    line.setter = &ScriptLines::wayIn<Set>;
    return line;
}
template <auto Get, auto Find> constexpr ScriptFunction saved()
{
    ScriptFunction line = ScriptLines::FromMember<Get>(Get, "");
    line.form = ScriptFunction::Form::SAVED;
    line.setter = &ScriptLines::wayBack<Find>;
    return line;
}
// For what belongs to a shadow beside its object: `bool Save(_object* shadow)` and `bool Load(_object* shadow, _object*
// state)` run when the shadow is pickled and when it has been loaded; false fails the save or the load. They may write
// and read records: see PyEmbed_State.h.
template <auto Save, auto Load> constexpr ScriptFunction savedBeside()
{
    ScriptFunction line = ScriptLines::FromFunction<Save>(Save, "");
    line.form = ScriptFunction::Form::SAVED_BESIDE;
    line.setter = &ScriptLines::wayBack<Load>;
    return line;
}

// -- A table ----------------------------------------------------------------------------------------------------------

enum ScriptClassFlags : std::uint32_t {
    DIES_WITH_SHADOW = 1, // what scripts make of it belongs to its shadow: values, streams, groups, processes
    SINGLETON = 2, // belongs to the program for good: `delete_` does nothing, and there is no `new_` by object ID
    NOT_MADE_BY_ID =
        4, // its constructor by object ID serves loads only and leaves it incomplete: scripts get no such `new_`
};

struct ScriptClass {
    const NiRTTI* type;
    std::span<const ScriptFunction> functions;
    void (*destroy)(void* object); // null for a singleton
    // For value types, which do not register as live objects; null for all others.
    LivingAddresses::ClassOf classOf;
    void* (*make)(); // a value, for its fields to be loaded into
    std::uint32_t flags = 0;
};

namespace ScriptLines {
template <class T> const NiRTTI* TypeOfValue(const void*) { return &ScriptTypeOf<T>::type; }
template <class T> void Destroy(void* object)
{
    if constexpr (requires(const T& counted) { counted.GetRTTI(), counted.GetRefCount(); })
        if (static_cast<T*>(object)->GetRefCount() > 0)
            return; // it goes with its last holder
    if constexpr (requires(const T& part) { part.IsOwned(); })
        if (static_cast<T*>(object)->IsOwned())
            return;
    delete static_cast<T*>(object);
}
template <class T> void* MakeValue() { return new T(); }
} // namespace ScriptLines

template <class T> constexpr ScriptClass scriptClass(std::span<const ScriptFunction> functions, std::uint32_t flags = 0)
{
    ScriptClass table{&ScriptTypeOf<T>::type, functions, nullptr, nullptr, nullptr, flags};
    if constexpr (!ScriptLines::EntersItself<T>)
        table.classOf = &ScriptLines::TypeOfValue<T>;
    if constexpr (!ScriptLines::EntersItself<T> && std::is_default_constructible_v<T>)
        table.make = &ScriptLines::MakeValue<T>;
    if (!(flags & SINGLETON))
        table.destroy = &ScriptLines::Destroy<T>;
    return table;
}
