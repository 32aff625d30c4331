/*
 * Creates conditions for scripts and passes activation on to the script object behind them.
 * Creation tries the table of C++ conditions first. Otherwise it makes a condition, hands it to
 * the constructor of the script class and stores the resulting instance in it. Script code can
 * delete the condition during these calls, so it is checked again before its members are used.
 */
#include <Python.h>

#include "ai/ConditionScript.h"

#include "ai/preprocessors/OptimizedTorpsReady.h"
#include "framework/objects/Record.h"
#include "script/sandbox/SecureLevel.h"

namespace {

// A condition in C++ that takes the place of a script class.
struct BuiltInCondition {
    const char* module;
    const char* className;
    RKCondition* (*create)(PyObject* arguments); // returns null to leave these arguments to the script class
};

} // namespace

constexpr BuiltInCondition builtInConditions[] = {
    {"Conditions.ConditionTorpsReady", "ConditionTorpsReady", OptimizedTorpsReady::Create},
};

static RKCondition* CreateBuiltIn(PyObject* module, PyObject* className, PyObject* arguments)
{
    // The first entry that matches both names decides. If it returns null, the search ends and the
    // script class is used.
    for (const BuiltInCondition& builtIn : builtInConditions)
        if (PyUnicode_CompareWithASCIIString(module, builtIn.module) == 0 &&
            PyUnicode_CompareWithASCIIString(className, builtIn.className) == 0)
            return builtIn.create(arguments);
    return nullptr;
}

// Errors stay pending, so that they reach the script that asked for the condition.
static ScriptRef Instantiate(PyObject* moduleName, PyObject* className, const ScriptRef& condition, PyObject* arguments)
{
    const SecureScope secure;
    const ScriptRef module = ScriptRef::Take(PyImport_Import(moduleName));
    // A failed import skips the attribute lookup, which keeps the import error pending.
    const ScriptRef scriptClass = ScriptRef::Take(module ? PyObject_GetAttr(module.Get(), className) : nullptr);
    if (!scriptClass)
        return {};
    // The condition takes the place of the two names: (module, class, 5, 7) becomes
    // class(condition, 5, 7). The values are borrowed, and the tuple and the condition's reference
    // keep them alive during the call.
    std::vector<PyObject*> values{condition.Get()};
    for (Py_ssize_t i = 2; i < PyTuple_GET_SIZE(arguments); ++i)
        values.push_back(PyTuple_GET_ITEM(arguments, i));
    return ScriptRef::Take(PyObject_Vectorcall(scriptClass.Get(), values.data(), values.size(), nullptr));
}

ScriptRef ConditionScript::Create(PyObject* arguments)
{
    const auto getName = [arguments](Py_ssize_t index) {
        PyObject* const item = index < PyTuple_GET_SIZE(arguments) ? PyTuple_GET_ITEM(arguments, index) : nullptr;
        return item && PyUnicode_Check(item) ? item : nullptr;
    };
    PyObject* const module = getName(0);
    PyObject* const className = getName(1);
    if (!module || !className) {
        PyErr_SetString(PyExc_TypeError, "Bad arguments to ConditionScript_Create(sModule, sClass, ...)");
        return {};
    }
    if (RKCondition* const builtIn = CreateBuiltIn(module, className, arguments))
        return ScriptRef::Take(builtIn->GetPythonObject());

    const ObjRef<ConditionScript> condition = new ConditionScript; // the constructor of the script may delete it
    const ScriptRef scriptObject = ScriptRef::Take(condition->GetPythonObject());
    ScriptRef instance = Instantiate(module, className, scriptObject, arguments);
    if (!instance) {
        // If the constructor has already deleted the condition, the reference is null and this
        // does nothing.
        delete condition.Get();
        return {};
    }
    if (condition)
        condition->SetInstance(std::move(instance));
    return scriptObject;
}

void ConditionScript::SetActive()
{
    RKCondition::SetActive();
    CallScript(ScriptMethods::ACTIVATE);
}

void ConditionScript::SetInactive()
{
    RKCondition::SetInactive();
    CallScript(ScriptMethods::DEACTIVATE);
}

// A condition dies at once with its last handler, which can happen during the call.
void ConditionScript::CallScript(ScriptMethods::Method method)
{
    const ObjRef<ConditionScript> self = this;
    // This reference keeps the script object alive while its method runs, even if the condition
    // dies. `self` is tested before `script` is touched again, because `script` is a member of the
    // condition. A method that fails is dropped.
    const ScriptRef instance = script.GetInstance();
    if (script.Has(method) && !PyEmbed_CallMethod(instance.Get(), ScriptMethods::GetName(method)) && self)
        script.Drop(method);
}

void ConditionScript::Fields(Record& record)
{
    RKCondition::Fields(record);
    script.Fields(record);
}
