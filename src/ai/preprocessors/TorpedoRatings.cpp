/*
 * Asks the script module of a torpedo type for its numbers. The constructor finds the module once
 * and keeps a reference to it. Each getter then hands a function name, built on first use, to
 * `Call`, which runs the function in a secure scope.
 */
#include <Python.h>

#include "ai/preprocessors/TorpedoRatings.h"

#include "script/PyEmbed_Import.h"
#include "script/sandbox/SecureLevel.h"
#include "ships/properties/TorpedoAmmoType.h"

#include <cmath>

TorpedoRatings::TorpedoRatings(const TorpedoAmmoType& ammo) : launchSpeed(ammo.GetLaunchSpeed())
{
    const ScriptName name = ammo.GetTorpedoScript();
    // The dictionary of loaded modules only lends its reference, hence `Share`; the result of a
    // call in `Call` is owned, hence `Take`.
    module = ScriptRef::Share(PyDict_GetItem(PyImport_GetModuleDict(), name.Get()));
    if (!module && PyEmbed_HasModule(name)) // the end of a mission unloads the modules that it has imported
        module = ScriptRef::Share(PyEmbed_ImportModule(name));
}

float TorpedoRatings::GetDamage() const
{
    static const ScriptName function = "GetDamage";
    return Call(function);
}

float TorpedoRatings::GetPowerCost() const
{
    static const ScriptName function = "GetPowerCost";
    return Call(function);
}

float TorpedoRatings::GetGuidanceLifetime() const
{
    static const ScriptName function = "GetGuidanceLifetime";
    return Call(function);
}

float TorpedoRatings::GetMaxAngularAccel() const
{
    static const ScriptName function = "GetMaxAngularAccel";
    return Call(function);
}

float TorpedoRatings::Call(const ScriptName& function) const
{
    const SecureScope secure;
    const ScriptRef result =
        ScriptRef::Take(module ? PyObject_CallMethodNoArgs(module.Get(), function.Get()) : nullptr);
    const float number = result ? static_cast<float>(PyFloat_AsDouble(result.Get())) : 0;
    // `PyFloat_AsDouble` returns -1 on failure, which could also be a real result, so the error
    // state decides. It must be cleared afterwards, or it would surface in a later, unrelated
    // Python call.
    const bool isValid = !PyErr_Occurred() && std::isfinite(number);
    PyErr_Clear();
    return isValid ? number : 0;
}
