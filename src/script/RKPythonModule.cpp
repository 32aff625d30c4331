/*
 * Starts, tends and stops the Python interpreter. Initialize registers the built-in modules and
 * the guard while the interpreter does not run yet, starts it, and only then connects the
 * program's hooks and installs output and importer; Terminate disconnects the hooks before it
 * finalizes. Automatic collection is switched off right after the start, so cycles wait for
 * CollectYoung or CollectAll. SparePresentObjects takes what exists at that moment out of the
 * reach of both.
 */
#include <Python.h>

#include "script/RKPythonModule.h"

#include "framework/objects/RKObject.h"
#include "script/HostFunctions.h"
#include "script/PyEmbed_Console.h"
#include "script/PyEmbed_Import.h"
#include "script/PyEmbed_State.h"
#include "script/binding/ScriptClasses.h"
#include "script/binding/Shadows.h"
#include "script/callbacks/ScriptHandlers.h"
#include "script/sandbox/NtModule.h"
#include "script/sandbox/SecureLevel.h"

#include <stdexcept>

static void Demand(PyStatus status)
{
    if (PyStatus_Exception(status))
        throw std::runtime_error(std::string("The interpreter does not start: ") +
                                 (status.err_msg ? status.err_msg : "?"));
}

static void CallCollector(const char* function)
{
    const ScriptRef collector = ScriptRef::Take(PyImport_ImportModule("gc"));
    ScriptRef::Take(PyObject_CallMethod(collector.Get(), function, nullptr));
}

static PyObject* ShadowOfObject(RKObject& object)
{
    return Shadows::NewShadow(&object, ScriptClasses::SeenType(object.GetClass()));
}

RKPythonModule& RKPythonModule::Get()
{
    static RKPythonModule module;
    return module;
}

void RKPythonModule::Initialize()
{
    PyPreConfig before;
    PyPreConfig_InitIsolatedConfig(&before);
    before.utf8_mode = 1;
#ifdef __SANITIZE_ADDRESS__
    before.allocator = PYMEM_ALLOCATOR_MALLOC; // pools of its own would look like leaks
#endif
    Demand(Py_PreInitialize(&before));
    AddHostFunctions();
    // The table of built-in modules can only be extended before the interpreter starts.
    PyImport_AppendInittab("Appc", ScriptClasses::MakeAppc);
    PyImport_AppendInittab("nt", MakeNtModule);
    SecureLevel::Guard();

    PyConfig config;
    PyConfig_InitIsolatedConfig(&config);
    config.site_import = 0;
    config.write_bytecode = 0;
    config.install_signal_handlers = 0;
    // With a fixed seed of 0 the randomization is off, and a text hashes alike in each run.
    config.use_hash_seed = 1;
    config.hash_seed = 0;
    const PyStatus status = Py_InitializeFromConfig(&config);
    // Comes before Demand, which may throw and would leave the memory of the config behind.
    PyConfig_Clear(&config);
    Demand(status);

    PyGC_Disable();
    RKObject::makePythonObject = ShadowOfObject;
    ConnectScriptHandlers();
    PyEmbed_ConnectPickling();
    if (!SecureLevel::Seal() || !FindNtFunctions() || !PyEmbed_InstallOutput() || !PyEmbed_InstallImporter())
        throw std::runtime_error("The interpreter cannot be set up for the game.");
}

void RKPythonModule::Terminate()
{
    PyEmbed_SetResidentModules({}, {});
    RKObject::makePythonObject = nullptr;
    DisconnectScriptHandlers();
    PyEmbed_DisconnectPickling();
    // Finalizing can run `__del__` methods, which are scripts.
    const SecureScope secure;
    CallCollector("unfreeze"); // or nobody would free them
    Py_FinalizeEx();
}

void RKPythonModule::SparePresentObjects()
{
    // Garbage has to go first, since the collector would not look at it again once it is frozen.
    CollectAll();
    CallCollector("freeze");
}

void RKPythonModule::CollectYoung()
{
    // Enough new objects for a look at them; the old ones wait for `CollectAll`.
    constexpr long due = 2000;
    static PyObject* const collector = PyImport_ImportModule("gc");
    static PyObject* const count = PyObject_GetAttrString(collector, "get_count");
    static PyObject* const collect = PyObject_GetAttrString(collector, "collect");
    const ScriptRef counts = ScriptRef::Take(PyObject_CallNoArgs(count));
    // The first count is that of the youngest generation: 2000 does not start a collection yet,
    // 2001 does.
    if (counts && PyLong_AsLong(PyTuple_GET_ITEM(counts.Get(), 0)) > due)
        PyEmbed_CallObject(collect, 0);
}

void RKPythonModule::CollectAll()
{
    const SecureScope secure;
    PyGC_Enable(); // or the next line does nothing
    PyGC_Collect();
    PyGC_Disable();
}
