/*
 * Carries calls from Python into C++ and the answers back. Function objects and fields both lead
 * to CallScriptLine, which reads the arguments into an array of ScriptValue, keeps framework
 * objects in use, runs the line's stub and converts its result. ScriptConvert translates single
 * values both ways, and a Keeper holds the temporary Python objects that converted values point
 * into. Failure shows as null or false with a Python error set; inside stubs the exception
 * ScriptErrorSet says the same.
 */
#include "script/binding/ScriptFunction.h"

#include "framework/objects/ObjRef.h"
#include "framework/objects/Ownership.h"
#include "platform/files/Path.h"
#include "script/ScriptRef.h"
#include "script/binding/ScriptClasses.h"
#include "script/binding/Shadows.h"

#include <structmember.h>

#include <cmath>
#include <stdexcept>

// The bytearray holds a copy of the four bytes in the machine's own order, so a script that
// changes it does not change the value here.
PyObject* ScriptCodes::NewMemory(std::uint32_t value)
{
    return PyByteArray_FromStringAndSize(reinterpret_cast<const char*>(&value), sizeof value);
}

// In Latin-1 each byte is one character of the same number. Any byte sequence can therefore be
// decoded, and ToBytes gives the same bytes back.
PyObject* ScriptCodes::NewText(std::string_view text)
{
    return PyUnicode_DecodeLatin1(text.data(), static_cast<Py_ssize_t>(text.size()), nullptr);
}

PyObject* ScriptCodes::NewAddressText(const void* address)
{
    // The address comes without a class, so the text gets a type name that stands for none.
    static constexpr NiRTTI anything{"void"};
    return Shadows::NewPointerText(address, anything);
}

PyObject* ScriptCodes::NewValue(const ScriptValue& value, const ScriptType& type)
{
    return ScriptConvert::ToScript(value, type, true);
}

PyObject* ScriptCodes::NewTuple(std::size_t size)
{
    PyObject* tuple = PyTuple_New(static_cast<Py_ssize_t>(size));
    // Runs inside stubs, where RunStub catches the exception and finds the error already set.
    return tuple ? tuple : throw ScriptErrorSet();
}

// An RKObject supplies its own Python object; any other value is converted as a result would be.
void ScriptCodes::SetItem(PyObject* tuple, std::size_t index, const ScriptValue& value, const ScriptType& type)
{
    const bool isObject = type.kind == ScriptKind::OBJECT && value.object && type.type->IsKindOf(RKObject::ms_RTTI);
    PyObject* item =
        isObject ? static_cast<RKObject*>(value.object)->GetPythonObject() : ScriptConvert::ToScript(value, type, true);
    // The tuple takes over the reference, and None fills the slot if the item could not be made.
    // An error set on the way stays set, and RunStub finds it after the stub.
    PyTuple_SET_ITEM(tuple, static_cast<Py_ssize_t>(index), item ? item : Py_NewRef(Py_None));
}

std::size_t ScriptCodes::CountItems(PyObject* sequence)
{
    const Py_ssize_t count = PySequence_Size(sequence);
    // A negative size means that the object has no length, and Python has set the error.
    return count >= 0 ? static_cast<std::size_t>(count) : throw ScriptErrorSet();
}

ScriptValue ScriptCodes::GetItem(PyObject* sequence, std::size_t index, const ScriptType& type)
{
    const ScriptRef item = ScriptRef::Take(PySequence_GetItem(sequence, static_cast<Py_ssize_t>(index)));
    ScriptValue value;
    ScriptConvert::Keeper keeper;
    return item && ScriptConvert::FromScript(item.Get(), type, value, keeper) ? value : throw ScriptErrorSet();
}

namespace ScriptConvert {
// Relies on the number kinds standing together in ScriptKind, between BOOL and DOUBLE.
// ReadArguments uses this to decide in which of its two passes an argument is read.
static bool IsNumber(ScriptKind kind) { return kind >= ScriptKind::BOOL && kind <= ScriptKind::DOUBLE; }

// Whole numbers take fractions too, cut off. What 32 bits can hold, signed or not, wraps to the width of the field.
static bool ToWholeNumber(PyObject* object, ScriptKind kind, std::int64_t& number)
{
    constexpr std::int64_t lowest = -2147483648LL, highest = 4294967295LL;
    if (PyFloat_Check(object)) {
        const double real = PyFloat_AS_DOUBLE(object);
        // The limits lie one further out, because the cast cuts the fraction off: 4294967295.5
        // passes and becomes 4294967295. Written as a negation, the test also refuses NaN, for
        // which every comparison is false.
        if (!(real > lowest - 1.0 && real < highest + 1.0)) {
            PyErr_SetString(PyExc_OverflowError, "number out of range");
            return false;
        }
        number = static_cast<std::int64_t>(real);
    } else {
        if (!PyLong_Check(object)) {
            PyErr_Format(PyExc_TypeError, "an integer is required, not %s", Py_TYPE(object)->tp_name);
            return false;
        }
        int overflow = 0;
        // Beyond 64 bits this call reports through the overflow flag and sets no Python error, so
        // the error is set below for both cases.
        number = PyLong_AsLongLongAndOverflow(object, &overflow);
        if (overflow || number < lowest || number > highest) {
            PyErr_SetString(PyExc_OverflowError, "number out of range");
            return false;
        }
    }
    // The range check above allows more than the narrow kinds hold, and the casts wrap the rest:
    // 300 becomes 44 as UINT8, 40000 becomes -25536 as INT16 and 4294967295 becomes -1 as INT32. A
    // BOOL is judged after the fraction is gone, so 0.5 counts as false.
    switch (kind) {
    case ScriptKind::BOOL: number = number != 0; break;
    case ScriptKind::INT8: number = static_cast<std::int8_t>(number); break;
    case ScriptKind::UINT8: number = static_cast<std::uint8_t>(number); break;
    case ScriptKind::INT16: number = static_cast<std::int16_t>(number); break;
    case ScriptKind::UINT16: number = static_cast<std::uint16_t>(number); break;
    case ScriptKind::INT32: number = static_cast<std::int32_t>(number); break;
    default: number = static_cast<std::uint32_t>(number); break;
    }
    return true;
}

static bool ToRealNumber(PyObject* object, ScriptKind kind, double& real)
{
    real = PyFloat_CheckExact(object) ? PyFloat_AS_DOUBLE(object) : PyFloat_AsDouble(object);
    // -1 is also a valid number, so only a set error tells a failed conversion from it.
    if (real == -1 && PyErr_Occurred())
        return false;
    // A FLOAT is tested after narrowing: 1e39 is finite as a double but not as a float, and is
    // refused.
    if (kind == ScriptKind::FLOAT ? std::isfinite(static_cast<float>(real)) : std::isfinite(real))
        return true;
    PyErr_SetString(PyExc_ValueError, "a finite number is required");
    return false;
}

// Text as bytes, one a character; what one byte cannot hold becomes the character 1.
static bool ToBytes(PyObject* object, std::string_view& bytes, Keeper& keeper)
{
    // Bytes and narrow texts are viewed in place, without a copy, so the view lasts only as long
    // as the Python object.
    if (PyBytes_Check(object)) {
        bytes = {PyBytes_AS_STRING(object), static_cast<std::size_t>(PyBytes_GET_SIZE(object))};
        return true;
    }
    const auto length = static_cast<std::size_t>(PyUnicode_GET_LENGTH(object));
    // Python stores a text in this form when all its characters are below 256, so the stored bytes
    // are already the wanted ones.
    if (PyUnicode_KIND(object) == PyUnicode_1BYTE_KIND) {
        bytes = {reinterpret_cast<const char*>(PyUnicode_1BYTE_DATA(object)), length};
        return true;
    }
    PyObject* narrow = PyBytes_FromStringAndSize(nullptr, static_cast<Py_ssize_t>(length));
    if (!narrow)
        return false;
    // The keeper takes the new object over, so the view given back outlives this function.
    keeper.Keep(narrow);
    char* to = PyBytes_AS_STRING(narrow);
    for (std::size_t i = 0; i < length; ++i) {
        const Py_UCS4 character = PyUnicode_READ_CHAR(object, static_cast<Py_ssize_t>(i));
        // One byte is written for each character, so length and positions stay the same: a text of
        // "a" and a character of number 8364 becomes "a" and the byte 1.
        to[i] = character < 256 ? static_cast<char>(character) : '\1';
    }
    bytes = {to, length};
    return true;
}

static bool ToCharacter(PyObject* object, std::int64_t& number, Keeper& keeper)
{
    std::string_view bytes;
    if ((PyUnicode_Check(object) || PyBytes_Check(object)) && ToBytes(object, bytes, keeper) && bytes.size() == 1) {
        // The element is a char, so where char is signed, characters above 127 give negative
        // numbers. ToScript casts back to char and gets the same character.
        number = bytes[0];
        return true;
    }
    PyErr_SetString(PyExc_TypeError, "a text of one character is required");
    return false;
}

// None is refused here. Kinds that allow it test for it before they call this.
static bool ToText(PyObject* object, std::string_view& bytes, Keeper& keeper)
{
    if (PyUnicode_Check(object) || PyBytes_Check(object))
        return ToBytes(object, bytes, keeper);
    PyErr_Format(PyExc_TypeError, "Expected None or string, %s found", Py_TYPE(object)->tp_name);
    return false;
}

// The view lies in the script's own bytearray, so what C++ writes is there for the script after
// the call. It holds only while the bytearray is not resized.
static bool ToMemory(PyObject* object, std::size_t least, std::span<std::uint8_t>& memory)
{
    if (!PyByteArray_Check(object)) {
        PyErr_Format(PyExc_TypeError, "a bytearray to fill is required, not %s", Py_TYPE(object)->tp_name);
        return false;
    }
    memory = {reinterpret_cast<std::uint8_t*>(PyByteArray_AS_STRING(object)),
              static_cast<std::size_t>(PyByteArray_GET_SIZE(object))};
    if (memory.size() >= least)
        return true;
    PyErr_Format(PyExc_ValueError, "the bytearray must hold %zu bytes", least);
    return false;
}

// The view points to the UTF-8 form that the Python text keeps with itself, so it lasts as long as
// the text. Null, other objects and texts that cannot be encoded give an empty view and leave no
// error.
std::string_view Utf8Of(PyObject* text)
{
    Py_ssize_t size = 0;
    const char* bytes = text && PyUnicode_Check(text) ? PyUnicode_AsUTF8AndSize(text, &size) : nullptr;
    if (!bytes) {
        PyErr_Clear();
        return "";
    }
    return {bytes, static_cast<std::size_t>(size)};
}

// The kind decides which member of the value is set, and the caller must read the same one. Texts
// and memory point into the Python object or into the keeper, so both must last as long as the
// value is used.
bool FromScript(PyObject* object, const ScriptType& type, ScriptValue& value, Keeper& keeper, bool takesSentinels)
{
    switch (type.kind) {
    case ScriptKind::FLOAT:
    case ScriptKind::DOUBLE: return ToRealNumber(object, type.kind, value.real);
    case ScriptKind::CHARACTER: return ToCharacter(object, value.number, keeper);
    // None becomes a null pointer, which is different from an empty text. The length is lost here,
    // so a zero byte inside the text ends it for C++ code that reads up to the zero.
    case ScriptKind::TEXT: {
        value.text = nullptr;
        std::string_view bytes;
        if (object == Py_None)
            return true;
        if (!ToText(object, bytes, keeper))
            return false;
        value.text = bytes.data();
        return true;
    }
    // None is refused, unlike for TEXT. The path is judged while arguments are read, so a refused
    // one ends the call with an OSError before the stub runs.
    case ScriptKind::PATH: {
        std::string_view bytes;
        if (!ToText(object, bytes, keeper))
            return false;
        if (!IsWritableByScripts(bytes)) {
            PyErr_SetString(PyExc_OSError, IsInsideGameFolder(bytes) ? "a data file cannot replace a script"
                                                                     : "scripts write inside the game folder only");
            return false;
        }
        value.text = bytes.data();
        return true;
    }
    case ScriptKind::BYTES:
    // The length stays with the bytes, so zero bytes inside survive, and None gives an empty view.
    // For KEPT this is only the first half: ReadArguments turns the view into a kept text later.
    case ScriptKind::KEPT: value.bytes = {}; return object == Py_None || ToText(object, value.bytes, keeper);
    // Takes either a number itself or a pointer to a cell. The cells that ToScript makes are 64
    // bits wide, and the whole width is read here.
    case ScriptKind::CELL:
        if (PyLong_Check(object))
            return ToWholeNumber(object, ScriptKind::INT32, value.number);
        void* cell;
        if (Shadows::ToPointer(object, type.type, cell) && cell) {
            value.number = *static_cast<const std::int64_t*>(cell);
            return true;
        }
        PyErr_Format(PyExc_TypeError, "Type error. Expected _p_%s", type.type->name);
        return false;
    case ScriptKind::OBJECT:
    // Both kinds let null through at this point. ReadArguments refuses it afterwards where the
    // line demands an object.
    case ScriptKind::REFERENCE:
        if (Shadows::ToPointer(object, type.type, value.object, takesSentinels))
            return true;
        PyErr_Format(PyExc_TypeError, "Type error. Expected _p_%s", type.type->name);
        return false;
    // None means that the caller does not want the value and reaches the stub as null. Otherwise
    // the bytearray must have room for the width that the type states.
    case ScriptKind::RECEIVER: {
        value.object = nullptr;
        std::span<std::uint8_t> memory;
        if (object == Py_None)
            return true;
        if (!ToMemory(object, type.width, memory))
            return false;
        value.object = memory.data();
        return true;
    }
    case ScriptKind::MEMORY: return ToMemory(object, 0, value.memory);
    // The reference is borrowed from the caller's arguments.
    case ScriptKind::SCRIPT:
    case ScriptKind::REST: value.script = object; return true;
    default: return ToWholeNumber(object, type.kind, value.number);
    }
}

PyObject* ToScript(const ScriptValue& value, const ScriptType& type, bool shadows, bool owned)
{
    switch (type.kind) {
    case ScriptKind::NOTHING: Py_RETURN_NONE;
    case ScriptKind::FLOAT:
    case ScriptKind::DOUBLE: return PyFloat_FromDouble(value.real);
    case ScriptKind::CHARACTER: {
        const char character = static_cast<char>(value.number);
        return ScriptCodes::NewText({&character, 1});
    }
    case ScriptKind::TEXT:
        if (!value.text)
            Py_RETURN_NONE;
        return ScriptCodes::NewText(value.text);
    case ScriptKind::BYTES: return ScriptCodes::NewText(value.bytes);
    // The stub's reference goes to the caller as it is, so the stub has to return a new one.
    case ScriptKind::SCRIPT: return value.script;
    // A copy belongs to its shadow, so the case sets the ownership and goes on as for any object.
    // Its address is entered first when the table can tell the class of an object.
    case ScriptKind::COPY: {
        const ScriptClass* table = ScriptClasses::FindTable(*type.type);
        if (table && table->classOf)
            LivingAddresses::Add(value.object, table->classOf);
        owned = true;
        [[fallthrough]];
    }
    case ScriptKind::OBJECT:
        return shadows ? Shadows::NewShadow(value.object, *type.type, owned)
                       : Shadows::NewPointerText(value.object, *type.type);
    // The number gets a place of its own on the heap, and scripts get the address as a pointer
    // text, even where shadows are wanted. Given back as an argument, it is read by the CELL case
    // of FromScript.
    case ScriptKind::CELL: {
        auto* cell = new std::int64_t(value.number);
        Shadows::Lend(cell, *type.type, nullptr);
        return Shadows::NewPointerText(cell, *type.type);
    }
    default: // scripts see all whole numbers signed
        // An unsigned 4294967295 is seen as -1. Given back for a UINT32, -1 wraps to 4294967295
        // again, so nothing is lost.
        return PyLong_FromLong(static_cast<std::int32_t>(value.number));
    }
}

} // namespace ScriptConvert

namespace {

// A callable that Python sees, in one of two sorts: with a line it runs a table entry, without one
// it runs a class function on its type. Objects are made by PyObject_New, which does not construct
// the members, so NewFunction and its callers must assign those that will be read.
struct FunctionObject {
    PyObject_HEAD
    vectorcallfunc call;
    // Owned by the object and released in DeallocFunction.
    PyObject* name;
    // Points into the UTF-8 form kept by the name object and is valid as long as that is.
    const char* text; // the same
    bool shadows;
    const ScriptFunction* line; // null: `run` with the class
    ClassFunction run;
    const NiRTTI* type;
    // Read only when there is no line: the format gives the allowed counts, the rest answers
    // questions about types.
    ClassFunctionSignature signature;
};

} // namespace

// The argument list as a Python format string, for error messages: "OO|ii".
static std::string FormatOf(const ScriptFunction& line)
{
    std::string format;
    // The bar goes in front of the first optional argument. If all are required, the loop ends
    // before reaching that place and there is no bar.
    for (int i = 0; i < line.count; ++i) {
        if (i == line.required)
            format += '|';
        switch (line.types[i + 1].kind) {
        case ScriptKind::BOOL:
        case ScriptKind::INT32:
        case ScriptKind::UINT32: format += 'i'; break;
        case ScriptKind::INT16:
        case ScriptKind::UINT16: format += 'h'; break;
        case ScriptKind::INT8:
        case ScriptKind::UINT8: format += 'b'; break;
        case ScriptKind::CHARACTER: format += 'c'; break;
        case ScriptKind::FLOAT: format += 'f'; break;
        case ScriptKind::DOUBLE: format += 'd'; break;
        default: format += 'O'; break;
        }
    }
    return format;
}

// The index counts arguments from 0, while entry 0 of the types is the result, hence the shift by
// one. An optional OBJECT may always be null, because null can be its default.
static bool RefusesNull(const ScriptFunction& line, int index)
{
    const ScriptKind kind = line.types[index + 1].kind;
    return kind == ScriptKind::REFERENCE || (kind == ScriptKind::OBJECT && line.refusesNone && index < line.required);
}

static void SetDefault(const ScriptFunction& line, Py_ssize_t index, ScriptValue& value)
{
    // Only optional arguments have defaults, so counting starts at the first of them: with two
    // required, the argument at index 3 uses defaults[1] and bit 1 of the variables.
    const ScriptDefault& given = line.defaults[index - line.required];
    if (line.variables >> (index - line.required) & 1) {
        // A set bit means that the default is whatever object a C++ pointer variable points to at
        // the time of the call. The pointer is copied as bytes, since the type it is declared with
        // is not known here.
        std::memcpy(&value.object, given.variable, sizeof value.object);
        return;
    }
    switch (line.types[index + 1].kind) {
    case ScriptKind::FLOAT:
    case ScriptKind::DOUBLE: value.real = given.real; break;
    case ScriptKind::TEXT:
    case ScriptKind::PATH: value.text = given.text; break;
    // A string_view must not be built from a null pointer, so a missing text becomes an empty
    // view.
    case ScriptKind::BYTES: value.bytes = given.text ? given.text : std::string_view(); break;
    case ScriptKind::MEMORY: value.memory = {}; break;
    // Borrowed like a passed argument, so no reference is counted.
    case ScriptKind::SCRIPT: value.script = Py_None; break;
    default: value.number = given.number; break;
    }
}

// Returns false so that ReadArguments can set the error and leave in one statement. With limits 1
// and 2 and three given, the message says "at most 2 arguments; 3 given".
static bool WrongCount(const char* name, Py_ssize_t least, Py_ssize_t most, Py_ssize_t given)
{
    const Py_ssize_t wanted = given < least ? least : most;
    PyErr_Format(PyExc_TypeError, "%s requires %s %zd argument%s; %zd given", name,
                 least == most   ? "exactly"
                 : given < least ? "at least"
                                 : "at most",
                 wanted, wanted == 1 ? "" : "s", given);
    return false;
}

// The object whose function is called, when it is one of the framework's.
static RKObject* CalledObject(const ScriptFunction& line, const ScriptValue* values)
{
    // The object of a method is its first argument and has the kind REFERENCE. Null for free
    // functions and for objects outside the framework; values[0] must have been read before.
    const bool isObject = line.count && line.types[1].kind == ScriptKind::REFERENCE && line.types[1].isRKObject;
    return isObject ? static_cast<RKObject*>(values[0].object) : nullptr;
}

// Numbers first, then texts and objects, each in order: so the count and the kinds are right before anything is looked
// up.
static bool ReadArguments(const char* name, const ScriptFunction& line, PyObject* const* arguments, Py_ssize_t given,
                          ScriptValue* values, ScriptConvert::Keeper& keeper)
{
    const bool takesRest = line.count && line.types[line.count].kind == ScriptKind::REST;
    // A REST argument comes last and takes everything from its place on as a tuple. With a count
    // of 3 and five arguments given, two are read normally and the tuple gets three.
    if (takesRest) {
        const Py_ssize_t before = line.count - 1;
        // The given count is passed as the upper limit too, so that it differs from the lower one
        // and the message reads "at least".
        if (given < before)
            return WrongCount(name, before, given, given);
        PyObject* rest = PyTuple_New(given - before);
        if (!rest)
            return false;
        // The keeper holds the tuple during the call, and the value only borrows it.
        keeper.Keep(rest);
        for (Py_ssize_t i = before; i < given; ++i)
            PyTuple_SET_ITEM(rest, i - before, Py_NewRef(arguments[i]));
        values[before].script = rest;
        // Lowered so that the loops below leave alone the arguments that are already in the tuple.
        given = before;
    } else if (given < line.required || given > line.count) {
        return WrongCount(name, line.required, line.count, given);
    }
    // If an object and a number after it are both wrong, the script hears about the number.
    for (const bool numbers : {true, false})
        for (Py_ssize_t i = 0; i < given; ++i)
            if (const ScriptType& type = line.types[i + 1]; ScriptConvert::IsNumber(type.kind) == numbers)
                if (!ScriptConvert::FromScript(arguments[i], type, values[i], keeper, line.takesSentinels))
                    return false;
    // REST was filled above and has no default, so it is taken off the end.
    for (Py_ssize_t i = given; i < line.count - takesRest; ++i)
        SetDefault(line, i, values[i]);
    // Runs after the defaults are set, so that they are checked as well. Argument 0 comes first,
    // which means the called object is known not to be null before a text is kept for it.
    for (int i = 0; i < line.count; ++i) {
        const ScriptKind kind = line.types[i + 1].kind;
        // A line may let sentinels through the conversion, but where an object is demanded they
        // count as null.
        if (RefusesNull(line, i) && (!values[i].object || IsNoObject(values[i].object))) {
            PyErr_Format(PyExc_TypeError, "%s: null object", name);
            return false;
        }
        // The view in bytes ends with the call, while this kind of text has to outlast it. The
        // stub gets the kept text instead, stored with the called object if there is one.
        if (kind == ScriptKind::KEPT)
            values[i].text = Shadows::KeepText(CalledObject(line, values), values[i].bytes);
    }
    return true;
}

// No C++ exception may propagate through the interpreter.
static bool RunStub(ScriptFunction::Stub stub, const ScriptValue* values, ScriptValue& result)
{
    // The two special exceptions derive from std::exception, so their handlers must come before
    // the general one. ScriptErrorSet needs no action, as whoever threw it has set the Python
    // error.
    try {
        stub(values, result);
    } catch (const ScriptCodes::ScriptErrorSet&) {
    } catch (const std::out_of_range& error) {
        PyErr_SetString(PyExc_IndexError, error.what());
    } catch (const std::invalid_argument& error) {
        PyErr_SetString(PyExc_ValueError, error.what());
    } catch (const std::exception& error) {
        PyErr_SetString(PyExc_RuntimeError, error.what());
    }
    // Asking Python, not just the handlers, also catches an error that a stub left behind and
    // returned normally, for example from SetItem.
    return !PyErr_Occurred();
}

static PyObject* RunLine(const ScriptFunction& line, const ScriptValue* values, bool shadows)
{
    ScriptValue result;
    if (!RunStub(line.stub, values, result))
        return nullptr;

    const ScriptType& answer = line.types[0];
    bool owned = line.owned;
    if (answer.kind == ScriptKind::OBJECT && result.object) {
        // A new object is entered by address if its table can tell its class, unless it is already
        // known there. The shadow becomes its owner if the line says so or the class has the flag
        // DIES_WITH_SHADOW; otherwise the object outlives its shadow.
        if (owned || line.form == ScriptFunction::Form::CREATE) {
            const ScriptClass* table = ScriptClasses::FindTable(*answer.type);
            if (table && table->classOf && !LivingAddresses::Find(result.object))
                LivingAddresses::Add(result.object, table->classOf);
            owned |= table && (table->flags & DIES_WITH_SHADOW);
        } else { // a value inside an object lives as long as that does
            // Names the called object as the one the value lies in. A function without one passes
            // null.
            Shadows::Lend(result.object, *answer.type,
                          line.count && line.types[1].kind == ScriptKind::REFERENCE ? values[0].object : nullptr);
        }
    }
    return ScriptConvert::ToScript(result, answer, shadows, owned);
}

// The call may run scripts that delete its arguments. Those from `first` on are kept until it has returned. One step of
// the recursion guards one object, so a call without any costs nothing.
static PyObject* RunWithArgumentsInUse(const ScriptFunction& line, const ScriptValue* values, bool shadows, int first)
{
    // Each level finds the next framework object, guards it in its own frame and leaves the rest
    // to a further call. With objects at 0 and 2 of three arguments, the levels start at 0, 1 and
    // 3, and the last one runs the line. The answer is converted before the guards end, so an
    // argument that comes back as the result still exists then.
    for (int i = first; i < line.count; ++i)
        if (line.types[i + 1].isRKObject) {
            const ObjectInUse inUse(static_cast<RKObject*>(values[i].object));
            return RunWithArgumentsInUse(line, values, shadows, i + 1);
        }
    return RunLine(line, values, shadows);
}

// Shared by function objects and fields. The name is used for error messages only. A line may not
// have more than MOST_ARGUMENTS arguments, as the values lie in a fixed block on the stack.
PyObject* CallScriptLine(const char* name, const ScriptFunction& line, std::span<PyObject* const> arguments,
                         bool shadows)
{
    // Set as far as the line has arguments.
    alignas(ScriptValue) std::byte place[ScriptFunction::MOST_ARGUMENTS * sizeof(ScriptValue)];
    auto* values = reinterpret_cast<ScriptValue*>(place);
    // Lasts until the answer is a Python object, so the texts and the tuple that the values point
    // to are there while the stub runs.
    ScriptConvert::Keeper keeper;
    if (!ReadArguments(name, line, arguments.data(), static_cast<Py_ssize_t>(arguments.size()), values, keeper))
        return nullptr;
    return RunWithArgumentsInUse(line, values, shadows, 0);
}

static PyObject* CallFunctionObject(PyObject* self, PyObject* const* arguments, std::size_t count, PyObject* keywords)
{
    const auto& function = *reinterpret_cast<const FunctionObject*>(self);
    // Python may pass an empty tuple of names, which is no keyword argument.
    if (keywords && PyTuple_GET_SIZE(keywords))
        return PyErr_Format(PyExc_TypeError, "%s takes no keyword arguments", function.text);
    // The count can carry a flag bit of the vectorcall protocol, which this takes off.
    const Py_ssize_t given = PyVectorcall_NARGS(count);
    if (function.line)
        return CallScriptLine(function.text, *function.line, {arguments, static_cast<std::size_t>(given)},
                              function.shadows);

    const std::string_view wanted = function.signature.format;
    // Each letter of the format is one argument, and those after the bar are optional. "O" gives 1
    // and 1; "|l" gives 0 and 1, since the bar itself is subtracted from the length. Without a
    // bar, find returns npos and the size is taken.
    const auto least = static_cast<Py_ssize_t>(std::min(wanted.find('|'), wanted.size()));
    const auto most = static_cast<Py_ssize_t>(wanted.size()) - (wanted.find('|') != wanted.npos);
    if (given < least || given > most) {
        WrongCount(function.text, least, most, given);
        return nullptr;
    }
    return function.run(*function.type, arguments, given, function.shadows);
}

// An instance of a type made at run time holds a reference to that type. It is released last,
// because the type's own tp_free is still needed to free the object.
static void DeallocFunction(PyObject* self)
{
    PyTypeObject* type = Py_TYPE(self);
    Py_XDECREF(reinterpret_cast<FunctionObject*>(self)->name);
    type->tp_free(self);
    Py_DECREF(type);
}

// In a class these bind to the instance by themselves.
static PyObject* BindFunction(PyObject* self, PyObject* instance, PyObject*)
{
    // Reached through an instance, the function becomes a bound method that passes the instance as
    // first argument. Reached through the class, it stays as it is.
    return instance && instance != Py_None ? PyMethod_New(self, instance) : Py_NewRef(self);
}

static PyObject* GetFunctionName(PyObject* self, void*)
{
    return Py_NewRef(reinterpret_cast<FunctionObject*>(self)->name);
}
// Pickle looks for the name from ReduceFunction in this module, so it has to be the one whose
// namespace holds the function.
static PyObject* GetFunctionModule(PyObject* self, void*)
{
    return PyUnicode_FromString(reinterpret_cast<FunctionObject*>(self)->shadows ? "App" : "Appc");
}
static PyObject* GetFunctionFormat(PyObject* self, void*)
{
    const auto& function = *reinterpret_cast<const FunctionObject*>(self);
    // Table lines have no stored format, so it is worked out at each request.
    return PyUnicode_FromString(function.line ? FormatOf(*function.line).c_str() : function.signature.format);
}
// What a script has to pass, or gets: the name of a class or of a Python type.
static const char* ScriptTypeName(const ScriptType& type)
{
    // Whole numbers of every width are int to a script, and so are cells, which accept a number
    // directly.
    switch (type.kind) {
    case ScriptKind::NOTHING: return "None";
    case ScriptKind::CHARACTER: return "char";
    case ScriptKind::FLOAT:
    case ScriptKind::DOUBLE: return "float";
    case ScriptKind::TEXT:
    case ScriptKind::BYTES:
    case ScriptKind::PATH:
    case ScriptKind::KEPT: return "str";
    case ScriptKind::OBJECT:
    case ScriptKind::REFERENCE:
    case ScriptKind::COPY: return type.type->name;
    case ScriptKind::RECEIVER:
    case ScriptKind::MEMORY: return "bytearray";
    case ScriptKind::SCRIPT: return type.type ? type.type->name : "object";
    case ScriptKind::REST: return "...";
    default: return "int";
    }
}

static PyObject* GetArgumentTypes(PyObject* self, void*)
{
    const auto& function = *reinterpret_cast<const FunctionObject*>(self);
    if (!function.line)
        return Py_BuildValue("(s)", ScriptTypeName(function.signature.argument));
    PyObject* names = PyTuple_New(function.line->count);
    // If the tuple could not be made, the loop is skipped and null goes back with Python's error.
    for (int i = 0; names && i < function.line->count; ++i)
        PyTuple_SET_ITEM(names, i, PyUnicode_FromString(ScriptTypeName(function.line->types[i + 1])));
    return names;
}

static bool TakesNone(const ScriptType& type)
{
    // REFERENCE is missing because ReadArguments refuses null for it, and PATH because ToText
    // refuses None.
    switch (type.kind) {
    case ScriptKind::OBJECT:
    case ScriptKind::TEXT:
    case ScriptKind::BYTES:
    case ScriptKind::KEPT:
    case ScriptKind::RECEIVER: return true;
    default: return false;
    }
}

// For each argument whether it may be None.
static PyObject* GetTakesNone(PyObject* self, void*)
{
    const auto& function = *reinterpret_cast<const FunctionObject*>(self);
    // The format N hands the new reference over to the tuple, where O would add a second one.
    if (!function.line)
        return Py_BuildValue("(N)", PyBool_FromLong(TakesNone(function.signature.argument)));
    PyObject* answers = PyTuple_New(function.line->count);
    // The kind alone is not enough: a required OBJECT refuses None when its line says so.
    for (int i = 0; answers && i < function.line->count; ++i)
        PyTuple_SET_ITEM(answers, i,
                         PyBool_FromLong(TakesNone(function.line->types[i + 1]) && !RefusesNull(*function.line, i)));
    return answers;
}

static PyObject* GetResultType(PyObject* self, void*)
{
    const auto& function = *reinterpret_cast<const FunctionObject*>(self);
    return PyUnicode_FromString(ScriptTypeName(function.line ? function.line->types[0] : function.signature.result));
}

// Saved by name, like any function of a module.
static PyObject* ReduceFunction(PyObject* self, PyObject*) { return GetFunctionName(self, nullptr); }
static PyObject* ReprFunction(PyObject* self)
{
    return PyUnicode_FromFormat("<program function %U>", reinterpret_cast<FunctionObject*>(self)->name);
}

// The type is made at the first request and then kept, so all function objects share it.
static PyTypeObject* FunctionType()
{
    static PyTypeObject* type = nullptr;
    if (type)
        return type;
    // Static, since the finished type keeps pointers into this table and into the one of methods.
    static PyGetSetDef attributes[] = {
        {"__name__", GetFunctionName, nullptr, nullptr, nullptr},
        {"__qualname__", GetFunctionName, nullptr, nullptr, nullptr},
        {"__module__", GetFunctionModule, nullptr, nullptr, nullptr},
        {"format", GetFunctionFormat, nullptr, nullptr, nullptr},
        {"argument_types", GetArgumentTypes, nullptr, nullptr, nullptr},
        {"takes_none", GetTakesNone, nullptr, nullptr, nullptr},
        {"result_type", GetResultType, nullptr, nullptr, nullptr},
        {nullptr, nullptr, nullptr, nullptr, nullptr},
    };
    static PyMethodDef methods[] = {{"__reduce__", ReduceFunction, METH_NOARGS, nullptr},
                                    {nullptr, nullptr, 0, nullptr}};
    // Tells Python where in the object the call pointer lies. It must match the position of that
    // member, which offsetof ensures.
    static PyMemberDef members[] = {
        {"__vectorcalloffset__", T_PYSSIZET, offsetof(FunctionObject, call), READONLY, nullptr},
        {nullptr, 0, 0, 0, nullptr},
    };
    // Calls that arrive with a tuple go through PyVectorcall_Call, which uses the same pointer, so
    // both ways end in CallFunctionObject.
    static PyType_Slot slots[] = {
        {Py_tp_dealloc, reinterpret_cast<void*>(DeallocFunction)},
        {Py_tp_call, reinterpret_cast<void*>(PyVectorcall_Call)},
        {Py_tp_descr_get, reinterpret_cast<void*>(BindFunction)},
        {Py_tp_repr, reinterpret_cast<void*>(ReprFunction)},
        {Py_tp_getset, attributes},
        {Py_tp_methods, methods},
        {Py_tp_members, members},
        {0, nullptr},
    };
    // The method descriptor flag lets Python call obj.f(x) with the object as first argument,
    // without making a bound method for it. That is right only as long as BindFunction does the
    // same.
    static PyType_Spec spec = {"App.Function", sizeof(FunctionObject), 0,
                               Py_TPFLAGS_DEFAULT | Py_TPFLAGS_HAVE_VECTORCALL | Py_TPFLAGS_METHOD_DESCRIPTOR, slots};
    type = reinterpret_cast<PyTypeObject*>(PyType_FromSpec(&spec));
    return type;
}

// -- Fields -----------------------------------------------------------------------------------------------------------

namespace {

// A descriptor that stands in a class of App and turns reading and writing of an attribute into
// calls of the line and of its setter.
struct FieldObject {
    PyObject_HEAD
    const ScriptFunction* line;
    // An owned reference to the full name, used in error messages.
    PyObject* name;
};

} // namespace

static void DeallocField(PyObject* self)
{
    PyTypeObject* type = Py_TYPE(self);
    Py_XDECREF(reinterpret_cast<FieldObject*>(self)->name);
    type->tp_free(self);
    Py_DECREF(type);
}

static PyObject* GetField(PyObject* self, PyObject* instance, PyObject*)
{
    const auto& field = *reinterpret_cast<const FieldObject*>(self);
    // Asked through the class there is no object to read from, so the field itself is returned.
    if (!instance || instance == Py_None)
        return Py_NewRef(self);
    // The instance is the only argument of the getter, so the address of the pointer serves as an
    // array of one. Shadows are always wanted, because fields are made for App only.
    return CallScriptLine(PyUnicode_AsUTF8(field.name), *field.line, {&instance, 1}, true);
}

static int SetField(PyObject* self, PyObject* instance, PyObject* given)
{
    const auto& field = *reinterpret_cast<const FieldObject*>(self);
    // Python calls the same slot for del, with a null value.
    if (!given) {
        PyErr_Format(PyExc_AttributeError, "%U cannot be deleted", field.name);
        return -1;
    }
    PyObject* const arguments[] = {instance, given};
    // The setter gets the object and the new value, like a method with one argument. Its answer is
    // of no interest; null means that an error is set, which the slot reports as -1.
    PyObject* done = CallScriptLine(PyUnicode_AsUTF8(field.name), *field.line->setter, arguments, true);
    Py_XDECREF(done);
    return done ? 0 : -1;
}

static PyTypeObject* FieldType()
{
    static PyTypeObject* type = nullptr;
    if (type)
        return type;
    // With both get and set present, Python asks the field before the instance's own dictionary,
    // so an assignment reaches C++ and cannot be hidden by an attribute of the same name.
    static PyType_Slot slots[] = {
        {Py_tp_dealloc, reinterpret_cast<void*>(DeallocField)},
        {Py_tp_descr_get, reinterpret_cast<void*>(GetField)},
        {Py_tp_descr_set, reinterpret_cast<void*>(SetField)},
        {0, nullptr},
    };
    static PyType_Spec spec = {"App.Field", sizeof(FieldObject), 0, Py_TPFLAGS_DEFAULT, slots};
    type = reinterpret_cast<PyTypeObject*>(PyType_FromSpec(&spec));
    return type;
}

// Sets what both sorts of function have in common. The line starts as null, which marks a class
// function until NewScriptFunction stores one; run, type and signature are left to
// NewClassFunction.
static FunctionObject* NewFunction(const std::string& name, bool shadows)
{
    auto* function = PyObject_New(FunctionObject, FunctionType());
    if (function) {
        function->call = CallFunctionObject;
        function->name = PyUnicode_InternFromString(name.c_str());
        // Has to follow the name, since it points into that object.
        function->text = PyUnicode_AsUTF8(function->name);
        function->shadows = shadows;
        function->line = nullptr;
    }
    return function;
}

PyObject* NewScriptFunction(const ScriptFunction& line, const std::string& name, bool shadows)
{
    FunctionObject* function = NewFunction(name, shadows);
    // Only the address is kept, so the line must outlive the function object.
    if (function)
        function->line = &line;
    return reinterpret_cast<PyObject*>(function);
}

PyObject* NewClassFunction(ClassFunction run, const ClassFunctionSignature& signature, const NiRTTI& type,
                           const std::string& name, bool shadows)
{
    FunctionObject* function = NewFunction(name, shadows);
    // The signature is copied, but the type is kept by address and must stay.
    if (function)
        function->run = run, function->signature = signature, function->type = &type;
    return reinterpret_cast<PyObject*>(function);
}

// The caller gets a new reference. As with functions, the line itself is not copied.
PyObject* NewScriptField(const ScriptFunction& line, const std::string& name)
{
    auto* field = PyObject_New(FieldObject, FieldType());
    if (!field)
        return nullptr;
    field->line = &line;
    field->name = PyUnicode_InternFromString(name.c_str());
    return reinterpret_cast<PyObject*>(field);
}
