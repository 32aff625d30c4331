#pragma once

#include <utility>

struct _object;

// An owning reference to a Python object, usable without Python.h.
class ScriptRef {
public:
    ScriptRef() = default;
    static ScriptRef Take(_object* newReference)
    {
        ScriptRef ref;
        ref.object = newReference;
        return ref;
    }
    static ScriptRef Share(_object* borrowed)
    {
        Hold(borrowed);
        return Take(borrowed);
    }
    ScriptRef(const ScriptRef& other) : object(other.object) { Hold(object); }
    ScriptRef(ScriptRef&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    ScriptRef& operator=(ScriptRef other) noexcept
    {
        std::swap(object, other.object);
        return *this;
    }
    ~ScriptRef()
    {
        if (object)
            LetGo(object);
    }

    explicit operator bool() const { return object; }
    _object* Get() const { return object; }
    _object* Release() { return std::exchange(object, nullptr); }
    bool IsNone() const;

private:
    static void Hold(_object* object);
    static void LetGo(_object* object);

    _object* object = nullptr;
};

// A weak reference to a Python object: for program objects that are owned by the very object they point to.
class WeakScriptRef {
public:
    WeakScriptRef() = default;
    // None is nothing. What cannot be followed (a number, a text) leaves an error with the interpreter.
    explicit WeakScriptRef(_object* object);

    ScriptRef Get() const; // empty once the object has gone

private:
    ScriptRef reference;
};
