/*
 * Serves C++ variables to scripts, as attributes of the globals object and as names of the module
 * App. AddLinkedGlobals copies the entries into static storage, and reads, assignments and
 * searches go through the list and the map it fills. Reading branches on the entry's type in
 * ReadGlobal; assigning converts the value first and then runs the entry's own setter. Objects
 * enter App's namespace once, while numbers, pointers and constants are read anew at each access.
 */
#include "script/binding/LinkedGlobals.h"

#include "script/ScriptRef.h"
#include "script/binding/Bindings.h"
#include "script/binding/ScriptFunction.h"
#include "script/binding/Shadows.h"

#include <algorithm>
#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

static std::vector<const LinkedGlobal*> linkedGlobals; // in the order in which they were added
// The keys are views of the entries' name texts, not copies, so those texts must live as long as
// the map. If a name is added twice, the map finds the later entry while the list holds both.
static std::unordered_map<std::string_view, const LinkedGlobal*> globalsByName;

namespace {

// The flag decides whether objects come back as class instances or as pointer texts: true for App,
// false for Appc.
struct GlobalsObject {
    PyObject_HEAD
    bool shadows;
};

} // namespace

static const LinkedGlobal* FindByName(std::string_view name)
{
    const auto found = globalsByName.find(name);
    return found == globalsByName.end() ? nullptr : found->second;
}

// Utf8Of clears the error of a name it cannot encode, so null here comes without a Python error
// and the caller has to set one.
static const LinkedGlobal* FindGlobal(PyObject* name) { return FindByName(ScriptConvert::Utf8Of(name)); }

// Numbers have no type record, pointers may point elsewhere later, and constants are copied at
// each read. What remains keeps one address for good and can be handed out once.
static bool IsObject(const LinkedGlobal& global) { return global.type.type && !global.isPointer && !global.copy; }

// What a variable is called where scripts give it the wrong kind of value.
static const char* TypeNameOf(const LinkedGlobal& global)
{
    return global.typeName ? global.typeName : global.type.kind == ScriptKind::FLOAT ? "float" : "int";
}

static PyObject* ReadGlobal(const LinkedGlobal& global, bool shadows)
{
    if (global.type.kind == ScriptKind::FLOAT)
        return PyFloat_FromDouble(*static_cast<const float*>(global.variable));
    if (global.type.kind == ScriptKind::INT32)
        return PyLong_FromLong(*static_cast<const std::int32_t*>(global.variable));
    // The kind COPY makes ToScript mark the new shadow as the owner of the copy.
    if (global.copy) {
        ScriptValue copy;
        copy.object = global.copy(global.variable);
        return ScriptConvert::ToScript(copy, {ScriptKind::COPY, global.type.type}, shadows);
    }
    // A pointer variable is followed at each read, so scripts get the object it points to now. Any
    // other variable is itself the object.
    void* object = global.isPointer ? *static_cast<void* const*>(global.variable) : global.variable;
    // Lent without an owner, since a linked variable is not part of another script object.
    if (!global.isPointer)
        Shadows::Lend(object, *global.type.type, nullptr);
    return shadows ? Shadows::NewShadow(object, *global.type.type) : Shadows::NewPointerText(object, *global.type.type);
}

static PyObject* GetGlobalAttribute(PyObject* self, PyObject* name)
{
    if (const LinkedGlobal* global = FindGlobal(name))
        return ReadGlobal(*global, reinterpret_cast<GlobalsObject*>(self)->shadows);
    // Linked names were tried first, so a variable hides a type attribute of the same name. If
    // this lookup fails too, its AttributeError is replaced by the NameError below.
    if (PyObject* own = PyObject_GenericGetAttr(self, name))
        return own;
    PyErr_SetString(PyExc_NameError, "Unknown C global variable");
    return nullptr;
}

static int SetGlobalAttribute(PyObject*, PyObject* name, PyObject* given)
{
    const LinkedGlobal* global = FindGlobal(name);
    // A null value is the interpreter's way of asking to delete the attribute; it is answered like
    // an unknown name.
    if (!global || !given) {
        PyErr_SetString(PyExc_NameError, "Unknown C global variable");
        return -1;
    }
    if (!global->set) {
        PyErr_Format(PyExc_TypeError, "Variable %s is read-only.", global->name);
        return -1;
    }
    ScriptValue value;
    ScriptConvert::Keeper keeper;
    const bool isNumber = !global->type.type;
    if (!ScriptConvert::FromScript(given, global->taken, value, keeper, global->isPointer)) {
        // A number's conversion error is replaced by one that names the variable, such as C
        // variable 'x'(int ). For objects the error from FromScript stays.
        if (isNumber)
            PyErr_Format(PyExc_TypeError, "C variable '%s'(%s )", global->name, TypeNameOf(*global));
        return -1;
    }
    // The only pointers that scripts can set are the two sentinels. A real object there would be left dangling.
    const bool isWrongPointer = global->isPointer ? value.object && !IsNoObject(value.object) : !value.object;
    // Null passes for a pointer variable but not for an object, whose setter copies from the
    // address it gets.
    if (!isNumber && isWrongPointer) {
        PyErr_Format(PyExc_TypeError, "Type error. Expected _p_%s", global->type.type->name);
        return -1;
    }
    global->set(global->variable, value);
    return 0;
}

static PyObject* ReprGlobals(PyObject*) { return PyUnicode_FromString("<Global variables>"); }

static PyObject* PrintGlobals(PyObject*)
{
    std::string names;
    // Runs from the last entry to the first: a, b, c added in this order print as c, b, a. The
    // entry at index 0 gets no comma.
    for (std::size_t i = linkedGlobals.size(); i-- > 0;)
        names += std::string(linkedGlobals[i]->name) + (i ? ", " : "");
    return PyUnicode_FromFormat("Global variables { %s }\n", names.c_str());
}

// What the interpreter asks when a module has no such name.
static PyObject* GetModuleAttribute(PyObject*, PyObject* name)
{
    if (const LinkedGlobal* global = FindGlobal(name))
        return ReadGlobal(*global, true);
    PyErr_Format(PyExc_AttributeError, "module 'App' has no attribute '%U'", name);
    return nullptr;
}

void Bindings::AddLinkedGlobals(std::initializer_list<LinkedGlobal> globals)
{
    static std::deque<LinkedGlobal> kept; // keeps their addresses stable
    for (const LinkedGlobal& given : globals) {
        // The caller's list ends with the call, so the entry is copied before its address is
        // stored.
        const LinkedGlobal& global = kept.emplace_back(given);
        linkedGlobals.push_back(&global);
        globalsByName[global.name] = &global;
    }
}

const LinkedGlobal* FindLinkedObject(std::string_view name)
{
    const LinkedGlobal* global = FindByName(name);
    return global && IsObject(*global) ? global : nullptr;
}

const LinkedGlobal* FindLinkedObject(const void* address)
{
    // Compares the address of the variable itself, not one stored in it. If two entries share an
    // address, the first one added is found.
    const auto found = std::ranges::find_if(
        linkedGlobals, [&](const LinkedGlobal* g) { return g->variable == address && IsObject(*g); });
    return found == linkedGlobals.end() ? nullptr : *found;
}

bool PutLinkedGlobals(PyObject* names)
{
    for (const LinkedGlobal* global : linkedGlobals)
        if (IsObject(*global)) {
            // Reading once is enough: the shadow refers to the variable's own place, so later
            // changes show through it.
            const ScriptRef object = ScriptRef::Take(ReadGlobal(*global, true));
            if (!object || PyDict_SetItemString(names, global->name, object.Get()))
                return false;
        }
    // Static, because the function object made from it keeps a pointer to this definition.
    static PyMethodDef getAttribute{"__getattr__", GetModuleAttribute, METH_O, nullptr};
    return PyDict_SetItemString(names, "__getattr__", ScriptRef::Take(PyCFunction_New(&getAttribute, nullptr)).Get()) ==
           0;
}

PyObject* NewLinkedGlobals(bool shadows)
{
    static PyTypeObject* type = nullptr;
    if (!type) {
        static PyType_Slot slots[] = {
            {Py_tp_getattro, reinterpret_cast<void*>(GetGlobalAttribute)},
            {Py_tp_setattro, reinterpret_cast<void*>(SetGlobalAttribute)},
            {Py_tp_repr, reinterpret_cast<void*>(ReprGlobals)},
            {Py_tp_str, reinterpret_cast<void*>(PrintGlobals)},
            {0, nullptr},
        };
        static PyType_Spec spec = {"App.swigvarlink", sizeof(GlobalsObject), 0, Py_TPFLAGS_DEFAULT, slots};
        type = reinterpret_cast<PyTypeObject*>(PyType_FromSpec(&spec));
    }
    auto* globals = PyObject_New(GlobalsObject, type);
    // PyObject_New sets up the object header only, so the flag holds garbage until it is assigned.
    if (globals)
        globals->shadows = shadows;
    return reinterpret_cast<PyObject*>(globals);
}
