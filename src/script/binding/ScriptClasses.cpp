/*
 * Builds the namespaces of the modules Appc and App from one set of static tables. The Add
 * functions in Bindings fill the tables and must have run before MakeAppc, which also enters the
 * class records and then puts every function, constant and the globals object under its full name.
 * FillApp repeats this with shadows switched on and makes one Python class per type, taking the
 * methods from the names it has just put. The Python functions keep the addresses of the table
 * lines, so the arrays handed to Bindings must live as long as the interpreter.
 */
#include "script/binding/ScriptClasses.h"

#include "engine/objects/FlatTable.h"
#include "framework/objects/RKObject.h"
#include "script/binding/Bindings.h"
#include "script/binding/ScriptFunction.h"
#include "script/binding/Shadows.h"

#include <deque>
#include <string>
#include <unordered_map>
#include <vector>

namespace ScriptClasses {
namespace {

using Form = ScriptFunction::Form;

// The list of classes keeps the order of addition, byType finds a table by the address of its type
// record, and types also holds classes without a table. The keys of types are views of the names
// in the records.
struct Tables {
    std::deque<ScriptClass> kept; // keeps their addresses stable
    std::vector<const ScriptClass*> classes;
    FlatTable<const ScriptClass*> byType;
    std::unordered_map<std::string_view, const NiRTTI*> types;
    std::vector<const ScriptFunction*> functions;
    std::vector<std::pair<const char*, std::int32_t>> numbers;
    std::vector<std::pair<const char*, double>> reals;
};

} // namespace

static Tables scriptTables;

// Enters a type together with its bases. When a name is already known, emplace reports false and
// the climb ends, as its bases were entered with it. RKPoint3, for example, brings in NiPoint3,
// and a later NiPoint3 stops at once.
static void EnterType(const NiRTTI* type)
{
    for (; type && scriptTables.types.emplace(type->name, type).second; type = type->base)
        if (type->secondBase)
            EnterType(type->secondBase);
}

// Scripts pass on objects of classes that have no table.
static void EnterTypes(std::span<const ScriptFunction> functions)
{
    // Entry 0 of the types is the result and entries 1 to count are the arguments, hence the loop
    // runs up to and including count. A line without types is skipped.
    for (const ScriptFunction& line : functions)
        for (int i = 0; line.types && i <= line.count; ++i)
            if (const ScriptKind kind = line.types[i].kind;
                kind == ScriptKind::OBJECT || kind == ScriptKind::REFERENCE || kind == ScriptKind::COPY)
                EnterType(line.types[i].type);
}

// Steals the reference. False when there is none.
static bool Put(PyObject* names, const std::string& name, PyObject* value)
{
    // The dictionary takes a reference of its own, so the given one is released whether or not
    // this succeeds. A null value comes from a maker that failed and has set the error.
    const bool ok = value && PyDict_SetItemString(names, name.c_str(), value) == 0;
    Py_XDECREF(value);
    return ok;
}

// -- Functions that every class gets automatically --------------------------------------------------------------------

static RKObject* CastObject(RKObject* object, const ClassRecord& type)
{
    // The sentinels are no objects, so they have to be sorted out before GetClass is called.
    return object && !IsNoObject(object) && object->GetClass().IsKindOf(type) ? object : nullptr;
}

// PyErr_Format returns null, so a caller can set the error and leave in one statement.
static PyObject* ExpectedType(const NiRTTI& type)
{
    return PyErr_Format(PyExc_TypeError, "Type error. Expected _p_%s", type.name);
}

static PyObject* NewResult(void* object, const NiRTTI& type, bool shadows)
{
    return shadows ? Shadows::NewShadow(object, type) : Shadows::NewPointerText(object, type);
}

// The count of arguments is not looked at here, because CallFunctionObject has compared it with
// the signature. A null address does nothing, like delete in C++.
static PyObject* DeleteObject(const NiRTTI& type, PyObject* const* given, Py_ssize_t, bool)
{
    void* address;
    if (!Shadows::ToPointer(*given, &type, address))
        return ExpectedType(type);
    if (address) {
        if (Shadows::IsShadow(*given)) // the mark goes first, or the value is freed twice
            reinterpret_cast<ScriptShadow*>(*given)->owned = false;
        Shadows::Destroy(address, type);
    }
    Py_RETURN_NONE;
}

// A failed cast is no error: null, a sentinel and an object of another class all give the result
// for null. The error is kept for arguments that are no RKObject.
static PyObject* CastToClass(const NiRTTI& type, PyObject* const* given, Py_ssize_t, bool shadows)
{
    void* address;
    if (!Shadows::ToPointer(*given, &RKObject::ms_RTTI, address, true))
        return ExpectedType(RKObject::ms_RTTI);
    // The downcast holds because PutCommonFunctions gives this function only to types derived from
    // RKObject, whose type records are ClassRecords.
    const auto& record = static_cast<const ClassRecord&>(type);
    return NewResult(CastObject(static_cast<RKObject*>(address), record), SeenType(record), shadows);
}

static PyObject* MakeWithID(const NiRTTI& type, PyObject* const* given, Py_ssize_t count, bool shadows)
{
    ScriptValue id;
    ScriptConvert::Keeper keeper;
    if (count && !ScriptConvert::FromScript(*given, {ScriptKind::INT32}, id, keeper))
        return nullptr;
    const auto number = static_cast<std::int32_t>(id.number);
    // An ID can name one living object only, so a negative number or one in use is refused before
    // anything is created.
    if (number < 0 || RKObject::GetObjectByID(number))
        return PyErr_Format(PyExc_ValueError, "the object ID %d is not free", number);
    return NewResult(static_cast<const ClassRecord&>(type).create(number), type, shadows);
}

// XPtr(text): an instance of X for an object that exists.
static PyObject* ShadowFromText(const NiRTTI& type, PyObject* const* given, Py_ssize_t, bool)
{
    void* address;
    if (!Shadows::ToPointer(*given, &type, address, true))
        return ExpectedType(type);
    // A null address gives an instance that stands for no object instead of an error.
    return address ? Shadows::NewShadow(address, type) : Shadows::NewEmptyShadow(type);
}

// Each line of the result reads as "not wanted, or put successfully", and the first failure ends
// the chain. A type X that is no RKObject and has no table gets nothing in Appc and only XPtr in
// App.
static bool PutCommonFunctions(PyObject* names, const NiRTTI& type, bool shadows)
{
    const auto put = [&](const std::string& name, ClassFunction run, const ClassFunctionSignature& signature) {
        return Put(names, name, NewClassFunction(run, signature, type, name, shadows));
    };
    const std::string name = type.name;
    const ScriptClass* table = FindTable(type);
    const bool isObject = type.IsKindOf(RKObject::ms_RTTI);
    // The downcast is valid for RKObject types only, so isObject has to be tested first.
    // Singletons and classes flagged NOT_MADE_BY_ID get no maker even if their record could create
    // one.
    const bool isMadeByID = isObject && static_cast<const ClassRecord&>(type).create &&
                            !(table && (table->flags & (SINGLETON | NOT_MADE_BY_ID)));
    const ScriptType own{ScriptKind::OBJECT, &type}, any{ScriptKind::OBJECT, &RKObject::ms_RTTI};
    return (!(isObject || table) || put("delete_" + name, DeleteObject, {"O", own, {ScriptKind::NOTHING}})) &&
           (!isObject || put(name + "_Cast", CastToClass, {"O", any, own})) &&
           (!isMadeByID || put("new_" + name, MakeWithID, {"|l", {ScriptKind::INT32}, own})) &&
           (!shadows || put(name + "Ptr", ShadowFromText, {"O", own, own}));
}

// -- Everything by its whole name -------------------------------------------------------------------------------------

static PyObject* ConstantOf(const ScriptFunction& line)
{
    // A constant has no arguments to default, so its line carries the value in the first default.
    return PyLong_FromLong(static_cast<std::int32_t>(line.defaults[0].number));
}

static bool PutLine(PyObject* names, const std::string& className, const ScriptFunction& line, bool shadows)
{
    const std::string whole = className + "_" + line.name;
    switch (line.form) {
    case Form::SAVED:
    case Form::SAVED_BESIDE: return true;
    case Form::CONSTANT: return Put(names, whole, ConstantOf(line));
    // PutAll puts the common functions first, so this constructor replaces a new_ function made
    // from MakeWithID under the same name.
    case Form::CREATE: return Put(names, "new_" + className, NewScriptFunction(line, "new_" + className, shadows));
    // One line stands for two functions: the line itself reads the field and its setter line
    // writes it. A field line therefore needs a setter.
    case Form::FIELD:
        return Put(names, whole + "_get", NewScriptFunction(line, whole + "_get", shadows)) &&
               Put(names, whole + "_set", NewScriptFunction(*line.setter, whole + "_set", shadows));
    default: return Put(names, whole, NewScriptFunction(line, whole, shadows));
    }
}

static bool PutAll(PyObject* names, bool shadows)
{
    // The order matters where names meet, since a later entry replaces an earlier one: common
    // functions, lines of classes, free functions, then constants.
    for (const auto& [name, type] : scriptTables.types)
        if (!PutCommonFunctions(names, *type, shadows))
            return false;
    for (const ScriptClass* table : scriptTables.classes)
        for (const ScriptFunction& line : table->functions)
            if (!PutLine(names, table->type->name, line, shadows))
                return false;
    for (const ScriptFunction* line : scriptTables.functions)
        if (!Put(names, line->name, NewScriptFunction(*line, line->name, shadows)))
            return false;
    for (const auto& [name, number] : scriptTables.numbers)
        if (!Put(names, name, PyLong_FromLong(number)))
            return false;
    for (const auto& [name, number] : scriptTables.reals)
        if (!Put(names, name, PyFloat_FromDouble(number)))
            return false;
    return true;
}

// -- The classes of App -----------------------------------------------------------------------------------------------

static PyObject* MakeClass(const NiRTTI& type, std::unordered_map<const NiRTTI*, PyObject*>& classes, PyObject* names)
{
    // A base shared by several classes is made once. Otherwise two classes derived from it would
    // inherit from two different Python classes.
    if (const auto it = classes.find(&type); it != classes.end())
        return it->second;
    // Python needs the bases before the class, so the recursion makes them first. A type without a
    // base derives from the common shadow type.
    PyObject* base =
        type.base ? MakeClass(*type.base, classes, names) : reinterpret_cast<PyObject*>(Shadows::ShadowType());
    PyObject* second = type.secondBase ? MakeClass(*type.secondBase, classes, names) : nullptr;
    if (!base || (type.secondBase && !second))
        return nullptr;

    PyObject* members = PyDict_New();
    const std::string name = type.name;
    bool ok = Put(members, "__module__", PyUnicode_FromString("App"));
    if (const ScriptClass* table = FindTable(type))
        for (const ScriptFunction& line : table->functions) {
            // Methods are the very function objects that PutAll put into the namespace, so it must
            // have run before. The lookup lends its reference and Put steals one, hence the extra
            // reference; a missing name arrives as null and fails in Put.
            if (line.form == Form::METHOD)
                ok &=
                    Put(members, line.name, Py_XNewRef(PyDict_GetItemString(names, (name + "_" + line.name).c_str())));
            else if (line.form == Form::FIELD)
                ok &= Put(members, line.name, NewScriptField(line, name + "_" + line.name));
            else if (line.form == Form::CONSTANT)
                ok &= Put(members, line.name, ConstantOf(line));
        }
    // Its own constructor or none: a base's would make an object of the base.
    PyObject* maker = PyDict_GetItemString(names, ("new_" + name).c_str());
    // Function objects bind to an instance when reached through one. The static method prevents
    // that, so the maker does not get the new instance as an extra first argument.
    ok &= Put(members, "__new_object__", maker ? PyStaticMethod_New(maker) : Py_NewRef(Py_None));
    auto* classType = reinterpret_cast<PyObject*>(Shadows::ClassOfClasses());
    // Calling the metaclass with name, bases and members does what a class statement does in
    // Python.
    PyObject* scriptClass = nullptr;
    if (ok)
        scriptClass = second ? PyObject_CallFunction(classType, "s(OO)O", type.name, base, second, members)
                             : PyObject_CallFunction(classType, "s(O)O", type.name, base, members);
    Py_XDECREF(members);
    if (!scriptClass)
        return nullptr;
    // Callers borrow the reference stored here; FillApp adds another for the namespace.
    classes[&type] = scriptClass;
    Shadows::SetClassOf(type, scriptClass);
    return scriptClass;
}

static PyObject* FillAppFromScript(PyObject*, PyObject* names) { return FillApp(names) ? Py_NewRef(Py_None) : nullptr; }

// Finds the table of exactly this type; a table of a base does not count.
const ScriptClass* FindTable(const NiRTTI& type)
{
    const ScriptClass* const* table = scriptTables.byType.Find(reinterpret_cast<std::uintptr_t>(&type));
    return table ? *table : nullptr;
}

// Climbs the first bases until the name equals the script name, compared by its characters. If a
// class gives its base's name as script name, the base's record is returned; if no name fits, the
// climb ends at the root.
const NiRTTI& SeenType(const ClassRecord& type)
{
    const NiRTTI* seen = &type;
    while (seen->base && seen->name != std::string_view(type.GetScriptName()))
        seen = seen->base;
    return *seen;
}

const NiRTTI* FindType(std::string_view name)
{
    if (const auto it = scriptTables.types.find(name); it != scriptTables.types.end())
        return it->second;
    // Number cells are not entered by EnterTypes, so they are looked up in their own list.
    for (const NiRTTI* number : cellTypes)
        if (name == number->name)
            return number;
    return nullptr;
}

PyObject* MakeAppc()
{
    static PyMethodDef methods[] = {
        {"FillApp", FillAppFromScript, METH_O, "Fills the namespace of the module App."},
        {nullptr, nullptr, 0, nullptr},
    };
    static PyModuleDef definition{
        PyModuleDef_HEAD_INIT, "Appc", nullptr, -1, methods, nullptr, nullptr, nullptr, nullptr};
    // This has to come before PutAll, so that classes known only by their record get their common
    // functions too.
    for (const ClassRecord* record : ClassTable::GetAll())
        EnterType(record);
    PyObject* module = PyModule_Create(&definition);
    if (!module)
        return nullptr;
    PyObject* names = PyModule_GetDict(module);
    // With false the functions return pointer texts, as the shadow classes do not exist yet.
    if (Put(names, "globals", NewLinkedGlobals(false)) && PutAll(names, false))
        return module;
    Py_DECREF(module);
    return nullptr;
}

bool FillApp(PyObject* names)
{
    if (!PyDict_Check(names)) {
        PyErr_SetString(PyExc_TypeError, "a module's namespace is required");
        return false;
    }
    if (!Put(names, "globals", NewLinkedGlobals(true)) || !PutAll(names, true))
        return false;
    std::unordered_map<const NiRTTI*, PyObject*> classes;
    // The order of this map is arbitrary, which does no harm because MakeClass makes missing bases
    // itself.
    for (const auto& [name, type] : scriptTables.types) {
        PyObject* scriptClass = MakeClass(*type, classes, names);
        if (!scriptClass || !Put(names, std::string(name), Py_NewRef(scriptClass)))
            return false;
    }
    // Comes last, since reading the linked objects makes shadows, and by now SetClassOf has been
    // called for each entered type.
    return PutLinkedGlobals(names);
}

} // namespace ScriptClasses

namespace Bindings {

using ScriptClasses::scriptTables;

void AddClass(const ScriptClass& given)
{
    // Only the table is copied. Its functions are a span, so the lines stay where the caller has
    // them.
    const ScriptClass& table = scriptTables.kept.emplace_back(given);
    scriptTables.classes.push_back(&table);
    scriptTables.byType.Set(reinterpret_cast<std::uintptr_t>(table.type), &table);
    ScriptClasses::EnterType(table.type);
    ScriptClasses::EnterTypes(table.functions);
}

void AddFunctions(std::span<const ScriptFunction> functions)
{
    ScriptClasses::EnterTypes(functions);
    // Stores the addresses of the caller's lines, not copies.
    for (const ScriptFunction& line : functions)
        scriptTables.functions.push_back(&line);
}

void AddConstants(std::span<const std::pair<const char*, std::int32_t>> constants)
{
    // The pairs are copied, but the names in them remain pointers to the caller's texts.
    scriptTables.numbers.insert(scriptTables.numbers.end(), constants.begin(), constants.end());
}

void AddConstants(std::span<const std::pair<const char*, double>> constants)
{
    scriptTables.reals.insert(scriptTables.reals.end(), constants.begin(), constants.end());
}

} // namespace Bindings
