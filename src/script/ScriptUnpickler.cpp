/*
 * Rebuilds Python objects from pickled text with a small stack machine. Load reads one opcode at a
 * time and Execute carries it out: values are pushed, containers gather what lies above them, and
 * objects in the memo can be pushed again. The memo, the reading position and the running totals
 * outlive a Load, so objects must be loaded in the order in which they were written. The first
 * failure sets isDamaged for good, and every later Load then fails at once.
 */
#include <Python.h>

#include "script/ScriptUnpickler.h"

#include "script/HostScripts.h"

#include <cstring>

namespace pickle_opcode {

// By their names in Python's `pickletools`.
constexpr char MARK = '(', STOP = '.', POP = '0', POP_MARK = '1';
constexpr char NONE = 'N', BININT1 = 'K', BININT2 = 'M', BININT = 'J', INT = 'I', LONG = 'L', BINFLOAT = 'G';
constexpr char BINUNICODE = 'X', EMPTY_TUPLE = ')', TUPLE = 't', EMPTY_LIST = ']', APPEND = 'a', APPENDS = 'e';
constexpr char EMPTY_DICT = '}', SETITEM = 's', SETITEMS = 'u', GLOBAL = 'c', REDUCE = 'R', BUILD = 'b';
constexpr char BINPUT = 'q', LONG_BINPUT = 'r', BINGET = 'h', LONG_BINGET = 'j';

} // namespace pickle_opcode

static PyObject* DecodePickledText(std::string_view utf8)
{
    return PyUnicode_DecodeUTF8(utf8.data(), static_cast<Py_ssize_t>(utf8.size()), "surrogatepass");
}

ScriptRef ScriptUnpickler::Load()
{
    stack.clear();
    marks.clear();
    for (bool ok = true; ok && !isDamaged;) {
        const auto opcode = static_cast<char>(ReadNumber(1));
        // The result must be the only item, and no mark may be open. Any other STOP goes on to
        // Execute, which has no case for it and fails.
        if (opcode == pickle_opcode::STOP && stack.size() == 1 && marks.empty())
            return std::move(stack.back());
        ok = Execute(opcode);
    }
    isDamaged = true;
    if (!PyErr_Occurred())
        PyErr_SetString(PyExc_ValueError, "it is damaged");
    return {};
}

bool ScriptUnpickler::Execute(char opcode)
{
    using namespace pickle_opcode;
    switch (opcode) {
    case MARK: marks.push_back(stack.size()); return true;
    case POP: return Peek(0) && Drop(1);
    case POP_MARK: return Drop(TakeMark());

    case NONE: return Push(Py_NewRef(Py_None));
    case BININT1: return Push(PyLong_FromUnsignedLong(ReadNumber(1)));
    case BININT2: return Push(PyLong_FromUnsignedLong(ReadNumber(2)));
    case BININT: return Push(PyLong_FromLong(static_cast<std::int32_t>(ReadNumber(4))));
    case INT: return PushNumberLine(false);
    case LONG: return PushNumberLine(true);
    case BINFLOAT: {
        const std::string_view bigEndian = ReadBytes(sizeof(double));
        // A damaged read returns an empty view, from which eight bytes must not be unpacked.
        // Unlike the integers, the double has its high byte first, hence the 0.
        return !isDamaged && Push(PyFloat_FromDouble(PyFloat_Unpack8(bigEndian.data(), 0)));
    }
    case BINUNICODE: return Push(DecodePickledText(ReadBytes(ReadNumber(4))));

    case EMPTY_TUPLE: return MakeTuple(0);
    case TUPLE: return MakeTuple(TakeMark());
    case EMPTY_LIST: return Push(PyList_New(0));
    case APPEND: return Append(1);
    case APPENDS: return Append(TakeMark());
    case EMPTY_DICT: return Push(PyDict_New());
    case SETITEM: return SetItems(2);
    case SETITEMS: return SetItems(TakeMark());

    case GLOBAL: return PushGlobal();
    case REDUCE: return Reduce();
    case BUILD: return Build();

    case BINPUT: return Remember(ReadNumber(1));
    case LONG_BINPUT: return Remember(ReadNumber(4));
    case BINGET: return PushRemembered(ReadNumber(1));
    case LONG_BINGET: return PushRemembered(ReadNumber(4));
    default: return false;
    }
}

// -- Opcodes ----------------------------------------------------------------------------------------------------------

// Decimal digits. Those of a large number end with "L"; a bool is "00" or "01".
bool ScriptUnpickler::PushNumberLine(bool isLong)
{
    std::string digits(ReadLine());
    if (!isLong && (digits == "00" || digits == "01"))
        return Push(PyBool_FromLong(digits == "01"));
    if (isLong && digits.ends_with('L'))
        digits.pop_back();
    return Push(PyLong_FromString(digits.c_str(), nullptr, 10));
}

bool ScriptUnpickler::PushGlobal()
{
    const ScriptRef module = ScriptRef::Take(DecodePickledText(ReadLine()));
    const ScriptRef name = ScriptRef::Take(module ? DecodePickledText(ReadLine()) : nullptr);
    // A name that the end of the text has cut off is not looked up.
    return name && !isDamaged && Push(CallHostScript("find_named", module.Get(), name.Get()).Release());
}

// The pickler numbers the objects in the order in which it meets them.
bool ScriptUnpickler::Remember(std::uint32_t index)
{
    // The index must be the next free one: with three objects in the memo only 3 is accepted. So
    // the memo grows by one entry at a time, whatever number the text holds.
    if (index != memo.size() || !Peek(0))
        return false;
    memo.push_back(stack.back());
    return true;
}

bool ScriptUnpickler::PushRemembered(std::uint32_t index)
{
    return index < memo.size() && Push(Py_NewRef(memo[index].Get()));
}

bool ScriptUnpickler::MakeTuple(std::size_t count)
{
    PyObject* const tuple = PyTuple_New(static_cast<Py_ssize_t>(count));
    // The macro takes over the reference, so each item is released from the stack. With five items
    // there and a count of 2, stack[3] and stack[4] become items 0 and 1.
    for (std::size_t i = 0; tuple && i < count; ++i)
        PyTuple_SET_ITEM(tuple, static_cast<Py_ssize_t>(i), stack[stack.size() - count + i].Release());
    return Drop(count) && Push(tuple) && Measure(tuple);
}

// The interpreter hashes a tuple recursively and without a check of the stack. Its pickler stops at a lower depth.
bool ScriptUnpickler::Measure(PyObject* tuple)
{
    constexpr int deepestNesting = 1000;
    Nesting all{.depth = 1, .items = static_cast<double>(PyTuple_GET_SIZE(tuple))};
    for (Py_ssize_t i = 0; i < PyTuple_GET_SIZE(tuple); ++i)
        if (PyObject* const item = PyTuple_GET_ITEM(tuple, i); PyTuple_Check(item)) {
            // What MakeTuple built was measured then, so one level is enough here. A pair of
            // numbers counts 2, a pair of that pair 2 + 2 + 2 = 6, the next 14. A double holds
            // such sums without wrapping round.
            all.depth = std::max(all.depth, nestings[item].depth + 1);
            all.items += nestings[item].items;
        }
    // Replaces what a freed tuple at the same address may have left.
    nestings[tuple] = all;
    return all.depth <= deepestNesting;
}

// A few bytes can nest a tuple that takes years to hash. What scripts really save has few items that occur many times.
bool ScriptUnpickler::MayHash(PyObject* key)
{
    constexpr double mostPerByte = 20;
    // The total runs on from key to key: a text of 1000 bytes allows 20000 items. Keys that are
    // not tuples add nothing.
    if (PyTuple_Check(key))
        hashedItems += nestings[key].items;
    return hashedItems <= mostPerByte * static_cast<double>(text.size());
}

bool ScriptUnpickler::Append(std::size_t count)
{
    PyObject* const list = Peek(count);
    if (!list || !PyList_CheckExact(list))
        return false;
    // Oldest first: with a count of 3 the list lies at depth 3 and the items at 2, 1 and 0.
    for (std::size_t depth = count; depth > 0; --depth)
        if (PyList_Append(list, Peek(depth - 1)) != 0)
            return false;
    return Drop(count);
}

// Keys and values lie on the stack in turn.
bool ScriptUnpickler::SetItems(std::size_t count)
{
    PyObject* const dictionary = Peek(count);
    if (!dictionary || !PyDict_CheckExact(dictionary) || count % 2 != 0)
        return false;
    // With a count of 4 the keys lie at depths 3 and 1, their values at 2 and 0. MayHash has to
    // come before the insertion, which hashes the key.
    for (std::size_t depth = count; depth > 0; depth -= 2)
        if (!MayHash(Peek(depth - 1)) || PyDict_SetItem(dictionary, Peek(depth - 1), Peek(depth - 2)) != 0)
            return false;
    return Drop(count);
}

bool ScriptUnpickler::Reduce()
{
    PyObject* const arguments = Peek(0);
    // Where depth 1 can be reached, so can depth 0, so the arguments are not null when their type
    // is checked.
    if (!Peek(1) || !PyTuple_CheckExact(arguments) || !MayCopy(arguments))
        return false;
    ScriptRef made = CallHostScript("rebuild", Peek(1), arguments);
    // A rebuilt tuple has not passed through MakeTuple, and later checks look for its size in
    // nestings.
    if (!made || (PyTuple_Check(made.Get()) && !Measure(made.Get())))
        return false;
    return Drop(2) && Push(made.Release());
}

// What is rebuilt is a copy of its arguments, and a few bytes can ask for one more. Our pickler writes out the
// arguments of each, so all copies together are no larger than its text.
bool ScriptUnpickler::MayCopy(PyObject* arguments)
{
    for (Py_ssize_t i = 0; i < PyTuple_GET_SIZE(arguments); ++i) {
        PyObject* const argument = PyTuple_GET_ITEM(arguments, i);
        // The total is kept between calls: in a text of 100 bytes, a list of 60 items can be an
        // argument once; a second time makes 120 and fails.
        if (PyUnicode_CheckExact(argument) || PyBytes_CheckExact(argument) || PyTuple_CheckExact(argument) ||
            PyList_CheckExact(argument) || PyDict_CheckExact(argument))
            copiedItems += static_cast<std::size_t>(PyObject_Size(argument));
        for (Py_ssize_t j = 0; PyList_CheckExact(argument) && j < PyList_GET_SIZE(argument); ++j)
            if (!MayHash(PyList_GET_ITEM(argument, j))) // as a member of a set
                return false;
    }
    return copiedItems <= text.size();
}

// The state lies on top of its object. Only the state is dropped, so the object stays as the
// result.
bool ScriptUnpickler::Build() { return Peek(1) && CallHostScript("set_state", Peek(1), Peek(0)) && Drop(1); }

// -- The text and the stack -------------------------------------------------------------------------------------------

std::string_view ScriptUnpickler::ReadBytes(std::size_t count)
{
    // The difference cannot wrap round, since position never exceeds the size.
    if (count > text.size() - position) {
        isDamaged = true;
        return "";
    }
    position += count;
    return std::string_view(text).substr(position - count, count);
}

std::string_view ScriptUnpickler::ReadLine()
{
    // Without a newline the line is the rest of the text, and reading the newline then marks the
    // damage.
    const std::string_view line = ReadBytes(std::min(text.find('\n', position), text.size()) - position);
    ReadBytes(1);
    return line;
}

std::uint32_t ScriptUnpickler::ReadNumber(std::size_t size)
{
    std::uint32_t number = 0;
    const std::string_view bytes = ReadBytes(size);
    // Fills the low bytes of a little-endian number: the bytes 10 27 give 0x2710, which is 10000.
    // The size must not exceed 4. A failed read copies nothing and leaves 0.
    std::memcpy(&number, bytes.data(), bytes.size());
    return number;
}

std::size_t ScriptUnpickler::TakeMark()
{
    if (marks.empty()) {
        isDamaged = true;
        return 0;
    }
    // With five items and a mark at 3 this is 2.
    const std::size_t count = stack.size() - marks.back();
    marks.pop_back();
    return count;
}

// Nothing below the newest mark can be reached.
PyObject* ScriptUnpickler::Peek(std::size_t depth)
{
    const std::size_t reachable = stack.size() - (marks.empty() ? 0 : marks.back());
    return depth < reachable ? stack[stack.size() - 1 - depth].Get() : nullptr;
}

bool ScriptUnpickler::Push(PyObject* newReference)
{
    if (newReference)
        stack.push_back(ScriptRef::Take(newReference));
    return newReference;
}

// Does not check the count: callers have it from TakeMark or have reached that depth with Peek.
bool ScriptUnpickler::Drop(std::size_t count)
{
    stack.resize(stack.size() - count);
    return true;
}
