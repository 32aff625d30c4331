#pragma once

#include "script/ScriptRef.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// Reads the pickles of a saved game: Python's pickle protocol 1, restricted to the opcodes that our pickler writes.
//
// The interpreter's own unpickler is not used because it calls whatever a pickle names and believes what it says about
// sizes, and a saved game may come from anybody. This one only rebuilds data. A pickle may name the game's classes and
// functions, but what may be called, and with what, is decided by `rebuild` and `set_state` in ScriptPickling.py.
class ScriptUnpickler {
public:
    explicit ScriptUnpickler(std::string text_) : text(std::move(text_)) {}

    // The next object. All share one memo, so what was shared comes back shared. Empty on failure, with a Python error
    // set.
    ScriptRef Load();

private:
    bool Execute(char opcode);
    bool PushNumberLine(bool isLong);
    bool PushGlobal();
    bool PushRemembered(std::uint32_t index);
    bool Remember(std::uint32_t index);
    bool MakeTuple(std::size_t count);
    bool Append(std::size_t count);
    bool SetItems(std::size_t count);
    bool Reduce();
    bool Build();

    // Limits to what few bytes can ask for. False once there is too much of it.
    bool Measure(_object* tuple);
    bool MayHash(_object* key);
    bool MayCopy(_object* arguments);

    // What goes past the end of the text, or of the stack, marks the pickle as damaged and reads as empty.
    std::string_view ReadBytes(std::size_t count);
    std::string_view ReadLine();
    std::uint32_t ReadNumber(std::size_t size); // little-endian
    std::size_t TakeMark();                     // returns the number of items above it
    _object* Peek(std::size_t depth);           // 0 is the top
    bool Push(_object* newReference);
    bool Drop(std::size_t count);

    std::string text;
    std::size_t position = 0;
    bool isDamaged = false;
    std::vector<ScriptRef> stack, memo;
    std::vector<std::size_t> marks;

    struct Nesting {
        int depth = 0;
        double items = 0; // at all depths, counted as often as they occur
    };
    std::unordered_map<const _object*, Nesting> nestings; // of tuples
    double hashedItems = 0;
    std::size_t copiedItems = 0;
};
