#include "bridge/BridgeSet.h"

#include "app/campaign/VarManagerClass.h"
#include "bridge/ViewScreenObject.h"
#include "framework/objects/Record.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/sets/SetManager.h"

BridgeSet::BridgeSet(std::int32_t id) : SetClass(id)
{
    SetGlowIntensity(0);
    DisableSplitRenders();
}

BridgeSet* BridgeSet::FindBridge() { return Cast<BridgeSet>(g_kSetManager.GetSet("bridge")); }

ViewScreenObject* BridgeSet::GetViewScreen() const { return viewScreen; }

void BridgeSet::SetViewScreen(ViewScreenObject* screen, const char* screenName)
{
    viewScreen = screen;
    if (screen)
        AddObjectToSet(screen, screenName);
}

CameraObjectClass* BridgeSet::GetShownCamera() const { return viewScreen ? viewScreen->GetRemoteCam() : nullptr; }

NiPointer<NiCamera> BridgeSet::GetAimingCamera(const SetClass& set) const
{
    const CameraObjectClass* shown = GetShownCamera();
    const NiPointer<NiCamera> eye = GetActiveNiCamera();
    return eye && shown && shown->GetContainingSet() == &set ? viewScreen->BuildScreenCamera(*eye) : nullptr;
}

void BridgeSet::Update(float time)
{
    const ObjectInUse inUse(this);
    radio->Update();
    SetClass::Update(time);
}

void BridgeSet::Render()
{
    UpdateSceneIfDirty();
    const NiPointer<NiCamera> eye = GetActiveNiCamera();
    if (!eye)
        return;
    const ObjectInUse inUse(this); // a script may be asked for the player's camera
    const bool isScreenDrawn = viewScreen && viewScreen->RenderScreen(*eye);
    RenderFromCamera(eye, !isScreenDrawn, true, true);
}

void BridgeSet::Fields(Record& record)
{
    SetClass::Fields(record);
    record.NeededRef(viewScreen);
    record.TextOrNull(config);
    record.Owned(radio);
    if (!radio)
        return record.Fail();
    // The variable manager is not saved, but the bridge's mouse look depends on this one.
    float lockMouse = g_kVarManager.GetFloatVariable("global", "fLockMouse");
    record.Values(lockMouse);
    if (record.IsLoading())
        g_kVarManager.SetFloatVariable("global", "fLockMouse", lockMouse);
}
