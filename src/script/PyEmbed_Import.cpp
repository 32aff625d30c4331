#include <Python.h>

#include "script/PyEmbed_Import.h"

#include "platform/files/File.h"
#include "platform/files/Path.h"
#include "script/HostScripts.h"
#include "script/RKPythonModule.h"
#include "script/binding/ScriptFunction.h"
#include "script/sandbox/SecureLevel.h"

#include <algorithm>
#include <marshal.h>

static std::vector<std::string> residentNames, residentPrefixes;

static bool IsScriptModule(PyObject* module)
{
    return PyModule_Check(module) && CallHostScript("is_script_module", module).Get() == Py_True;
}

static PyObject* LoadedModule(const ScriptName& name)
{
    return PyDict_GetItemWithError(PyImport_GetModuleDict(), name.Get());
}

static bool IsDummy(PyObject* module)
{
    static const ScriptName dummy("__dummy__");
    return PyModule_Check(module) && PyDict_GetItemWithError(PyModule_GetDict(module), dummy.Get());
}

// The module table keeps the module, so our own reference goes at once.
static PyObject* Reported(const ScriptName& name, ScriptRef imported)
{
    return PyEmbed_CheckError() || !imported ? nullptr : LoadedModule(name);
}

// -- What the importer may do with files: read modules, and keep their compiled form beside them ----------------------

// Scripts can reach these two functions, so they trust no argument.

static std::optional<std::string> ReadGameModule(const std::string& path)
{
    return IsPythonFileName(path) && IsInsideGameFolder(path) ? ReadFile(path) : std::nullopt;
}

static PyObject* ReadModuleFile(PyObject*, PyObject* name)
{
    const auto contents = ReadGameModule(std::string(ScriptConvert::Utf8Of(name)));
    if (!contents)
        Py_RETURN_NONE;
    return PyBytes_FromStringAndSize(contents->data(), static_cast<Py_ssize_t>(contents->size()));
}

// Compiles a source file, keeps the code beside it behind the given header, and returns the code.
static PyObject* CompileModuleFile(PyObject*, PyObject* arguments)
{
    constexpr Py_ssize_t headerSize = 16;
    constexpr int marshalVersion = 2; // later ones share objects by their reference counts, so their bytes vary
    const char *path, *header;
    Py_ssize_t size;
    if (!PyArg_ParseTuple(arguments, "sy#", &path, &header, &size))
        return nullptr;
    const auto source = std::string_view(path).ends_with(".py") ? ReadGameModule(path) : std::nullopt;
    if (!source || source->find('\0') != source->npos || size != headerSize)
        return PyErr_Format(PyExc_ImportError, "%s is no module of this program", path);

    ScriptRef code = ScriptRef::Take(Py_CompileString(source->c_str(), path, Py_file_input));
    const ScriptRef bytes = ScriptRef::Take(code ? PyMarshal_WriteObjectToString(code.Get(), marshalVersion) : nullptr);
    if (!bytes)
        return nullptr;
    // A folder that cannot be written just costs time at the next start.
    ReplaceFile(std::string(path) + 'c',
                std::string(header, headerSize)
                    .append(PyBytes_AS_STRING(bytes.Get()), static_cast<std::size_t>(PyBytes_GET_SIZE(bytes.Get()))));
    return code.Release();
}

// Made by the build; see tools/CMakeLists.txt.
static PyObject* ReadOwnScripts(PyObject*, PyObject*)
{
    return ScriptCodes::NewText(ReadFile("data/OwnScripts.txt").value_or(""));
}

bool PyEmbed_HasModule(const ScriptName& name)
{
    const SecureScope secure;
    return CallHostScript("is_script_name", name.Get()).Get() == Py_True;
}

PyObject* PyEmbed_ImportModule(const ScriptName& name)
{
    if (PyObject* loaded = LoadedModule(name))
        return loaded;
    const SecureScope secure;
    // By its absolute name, whichever script is running: a plain import would look for a sibling first.
    const ScriptRef leaf = ScriptRef::Take(Py_BuildValue("(s)", "__name__"));
    return Reported(name,
                    ScriptRef::Take(PyImport_ImportModuleLevelObject(name.Get(), nullptr, nullptr, leaf.Get(), 0)));
}

PyObject* PyEmbed_ImportAnew(const ScriptName& name)
{
    return LoadedModule(name) ? PyEmbed_ReloadModule(name) : PyEmbed_ImportModule(name);
}

PyObject* PyEmbed_ReloadModule(const ScriptName& name)
{
    PyObject* loaded = LoadedModule(name);
    if (!loaded || !PyModule_Check(loaded) || IsDummy(loaded))
        return loaded;
    const SecureScope secure;
    return Reported(name, ScriptRef::Take(PyImport_ReloadModule(loaded)));
}

void PyEmbed_UnloadModule(const ScriptName& name)
{
    if (LoadedModule(name))
        PyDict_DelItem(PyImport_GetModuleDict(), name.Get());
    PyErr_Clear();
}

std::vector<std::string> PyEmbed_GetLoadedModuleNames()
{
    std::vector<std::string> names;
    PyObject *key, *module;
    for (Py_ssize_t i = 0; PyDict_Next(PyImport_GetModuleDict(), &i, &key, &module);)
        if (PyModule_Check(module))
            names.emplace_back(ScriptConvert::Utf8Of(key));
    return names;
}

std::vector<std::string> PyEmbed_GetScriptModuleNames()
{
    std::vector<std::string> names;
    const ScriptRef table = ScriptRef::Take(PyDict_Copy(PyImport_GetModuleDict()));
    PyObject *key, *module;
    for (Py_ssize_t i = 0; PyDict_Next(table.Get(), &i, &key, &module);)
        if (IsScriptModule(module) && PyEmbed_HasAttr(module, "__file__"))
            names.emplace_back(ScriptConvert::Utf8Of(key));
    return names;
}

// The interpreter looks a package's parent up in the table whenever it needs the package's path, and fails without it.
static bool HasLoadedSubmodule(const std::string& package)
{
    PyObject* key;
    for (Py_ssize_t i = 0; PyDict_Next(PyImport_GetModuleDict(), &i, &key, nullptr);)
        if (const std::string_view name = ScriptConvert::Utf8Of(key);
            name.starts_with(package) && name.substr(package.size()).starts_with('.'))
            return true;
    return false;
}

// Or a mission that somebody looked into would begin the next game as it was.
static void ForgetConsoleImports(const std::vector<std::string>& kept)
{
    PyObject* const names = PyModule_GetDict(PyImport_AddModule("__main__"));
    const ScriptRef items = ScriptRef::Take(PyDict_Items(names));
    for (Py_ssize_t i = 0; i < PyList_GET_SIZE(items.Get()); ++i) {
        PyObject* const item = PyList_GET_ITEM(items.Get(), i);
        PyObject *const name = PyTuple_GET_ITEM(item, 0), *const module = PyTuple_GET_ITEM(item, 1);
        const char* const moduleName = IsScriptModule(module) ? PyModule_GetName(module) : nullptr;
        if (moduleName && !std::binary_search(kept.begin(), kept.end(), moduleName))
            PyDict_DelItem(names, name);
    }
}

void PyEmbed_UnloadModulesExcept(std::span<const std::string> names)
{
    const SecureScope secure;
    std::vector<std::string> kept(names.begin(), names.end());
    std::sort(kept.begin(), kept.end());
    ForgetConsoleImports(kept);
    PyObject* table = PyImport_GetModuleDict();

    // Modules refer to each other, so unloading one may free the next; repeat until nothing changes. The collector
    // breaks cycles between the passes.
    for (bool removed = true; removed;) {
        removed = false;
        RKPythonModule::Get().CollectAll();
        const ScriptRef items = ScriptRef::Take(PyDict_Items(table));
        for (Py_ssize_t i = 0; i < PyList_GET_SIZE(items.Get()); ++i) {
            PyObject* item = PyList_GET_ITEM(items.Get(), i);
            PyObject *key = PyTuple_GET_ITEM(item, 0), *module = PyTuple_GET_ITEM(item, 1);
            const std::string name(ScriptConvert::Utf8Of(key));
            if (std::binary_search(kept.begin(), kept.end(), name) || !IsScriptModule(module) ||
                HasLoadedSubmodule(name))
                continue;
            // Held by the table, by our list, and by its package: that last one can go.
            const std::size_t dot = name.rfind('.');
            if (dot != name.npos && Py_REFCNT(module) == 3) {
                PyObject* package = PyDict_GetItemString(table, name.substr(0, dot).c_str());
                PyObject* members = package && PyModule_Check(package) ? PyModule_GetDict(package) : nullptr;
                if (members && PyDict_GetItemString(members, name.c_str() + dot + 1) == module)
                    PyDict_DelItemString(members, name.c_str() + dot + 1);
            }
            if (Py_REFCNT(module) < 3 && PyDict_DelItem(table, key) == 0)
                removed = true;
        }
    }
    PyErr_Clear();
}

void PyEmbed_ReceiveModules(const std::map<std::string, std::string>& modules)
{
    std::vector<ScriptName> loaded;
    for (const auto& [name, compiled] : modules) {
        const ScriptName known = name;
        const ScriptRef bytes =
            ScriptRef::Take(PyBytes_FromStringAndSize(compiled.data(), static_cast<Py_ssize_t>(compiled.size())));
        if (CallHostScript("receive_module", known.Get(), bytes.Get()).Get() == Py_True && LoadedModule(known))
            loaded.push_back(known);
    }
    PyEmbed_ForgetFolders();
    for (const ScriptName& name : loaded) // now that they can import each other
        PyEmbed_ReloadModule(name);
}

void PyEmbed_DropReceivedModules()
{
    const ScriptRef own = CallHostScript("drop_received_modules");
    PyEmbed_CheckError();
    PyEmbed_ForgetFolders();
    for (Py_ssize_t i = 0; own && i < PyList_GET_SIZE(own.Get()); ++i)
        PyEmbed_ReloadModule(std::string(ScriptConvert::Utf8Of(PyList_GET_ITEM(own.Get(), i))));
}

void PyEmbed_SetResidentModules(std::vector<std::string> names, std::vector<std::string> prefixes)
{
    residentNames = std::move(names);
    residentPrefixes = std::move(prefixes);
}

bool PyEmbed_IsResidentModule(std::string_view name)
{
    return std::find(residentNames.begin(), residentNames.end(), name) != residentNames.end() ||
           std::any_of(residentPrefixes.begin(), residentPrefixes.end(),
                       [&](const std::string& prefix) { return name.starts_with(prefix); });
}

bool PyEmbed_InstallImporter()
{
    static PyMethodDef functions[] = {
        {"read_module_file", ReadModuleFile, METH_O, nullptr},
        {"compile_module_file", CompileModuleFile, METH_VARARGS, nullptr},
        {"read_own_scripts", ReadOwnScripts, METH_NOARGS, nullptr},
    };
    return RunHostScripts(functions, ResolvePath("Scripts").c_str());
}

void PyEmbed_ForgetFolders()
{
    CallHostScript("forget_folders");
    PyEmbed_CheckError();
}
