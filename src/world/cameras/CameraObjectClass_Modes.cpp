/*
 * Keeps the stack of modes and decides which one steers the camera. GetCurrentCameraMode starts at
 * the top of the stack and follows the named fallbacks while modes are invalid, asking a script
 * for those that do not exist yet. Every switch runs through MakeCurrent, which pairs Deactivate
 * with Activate.
 */
#include "world/cameras/CameraObjectClass.h"
#include "script/PyEmbed.h"

#include <algorithm>

// By whom a camera is steered.

void CameraObjectClass::MakeCurrent(CameraMode* mode)
{
    // Modes are resolved many times in a frame; without this each call would activate the mode
    // again.
    if (mode == currentMode)
        return;
    if (CameraMode* old = currentMode) {
        old->Deactivate();
        // Not touched when there was no current mode, so passing null first, as PushCameraMode
        // does, still leaves the mode before it here.
        previousMode = old;
    }
    currentMode = mode;
    if (mode)
        mode->Activate();
}

void CameraObjectClass::PushCameraMode(CameraMode* mode)
{
    if (!mode)
        return;
    modeStack.emplace_back(mode);
    MakeCurrent(nullptr); // one that is pushed again starts anew
    MakeCurrent(mode);
}

void CameraObjectClass::PopCameraMode(const char* modeName)
{
    const auto place = std::find_if(modeStack.rbegin(), modeStack.rend(), [modeName](const CameraModeRef& mode) {
        return !modeName || (mode && mode->GetName() && std::string_view(modeName) == mode->GetName());
    });
    if (place == modeStack.rend())
        return;
    // Deactivated before the erase, which may drop the last reference and delete the mode.
    if (*place == currentMode)
        MakeCurrent(nullptr);
    // A reverse iterator points one past its element: for the top of three modes,
    // next(place).base() is index 2.
    modeStack.erase(std::next(place).base());
    if (!currentMode && !modeStack.empty())
        MakeCurrent(modeStack.back());
}

CameraMode* CameraObjectClass::GetCurrentCameraMode(bool resolve)
{
    while (!modeStack.empty() && !modeStack.back())
        modeStack.pop_back(); // it was destroyed all the same
    if (modeStack.empty())
        return nullptr;
    ObjRef<CameraMode> mode = modeStack.back().Get(); // the script that makes a fallback may delete it
    if (!resolve)
        return mode;
    for (std::size_t steps = 0; !mode->IsValid(); ++steps) {
        const std::string* fallback = mode->GetName() ? modeHierarchy.Find(std::string_view(mode->GetName())) : nullptr;
        // With A falling back to B and B to A there are two entries; after two steps the search is
        // at A again and gives up with the top mode.
        if (fallback && steps == modeHierarchy.GetCount()) { // the fallbacks form a cycle of invalid modes
            mode = GetCurrentCameraMode(false);
            break;
        }
        // The name is copied because the script may add fallbacks and so disturb the table it lies
        // in.
        CameraMode* const next =
            fallback && !failedModes.contains(*fallback) ? GetNamedCameraMode(std::string(*fallback).c_str()) : nullptr;
        // The last mode then becomes current although it is invalid, so callers that need a valid
        // one must check.
        if (!next)
            break;
        mode = next;
    }
    MakeCurrent(mode);
    return mode;
}

CameraMode* CameraObjectClass::GetNamedCameraMode(const char* modeName)
{
    if (!modeName)
        return nullptr;
    if (const CameraModeRef* known = namedModes.Find(std::string_view(modeName)); known && *known)
        return *known;
    const std::optional<CameraMode*> made = PyEmbed_CallFunction<CameraMode*>("CameraModes", modeName, this);
    if (!made) {
        // Only the fallback search skips failed names; a direct call asks the script again.
        failedModes.emplace(modeName);
        return nullptr;
    }
    AddNamedCameraMode(modeName, *made);
    return *made;
}

void CameraObjectClass::AddNamedCameraMode(const char* modeName, CameraMode* mode)
{
    if (!modeName || !mode)
        return;
    namedModes[std::string_view(modeName)] = mode;
    failedModes.erase(modeName);
    // The stack and the fallback table find a mode by this name, so it must match the key.
    mode->SetName(modeName);
}

void CameraObjectClass::AddModeHierarchy(const char* modeName, const char* fallbackName)
{
    if (modeName && fallbackName)
        modeHierarchy[std::string_view(modeName)] = fallbackName;
}

void CameraObjectClass::Zoom(float amount)
{
    if (CameraMode* mode = GetCurrentCameraMode())
        mode->Zoom(amount);
}

void CameraObjectClass::UpdateTransitionPath(BezierCurve& curve)
{
    if (CameraMode* mode = GetCurrentCameraMode())
        mode->UpdateTransitionPath(curve);
}

void CameraObjectClass::GetDesiredOrientation(NiPoint3& forward, NiPoint3& up)
{
    if (CameraMode* mode = GetCurrentCameraMode())
        mode->GetDesiredOrientation(forward, up);
}
