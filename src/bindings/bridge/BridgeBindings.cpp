/*
 * Exposes the bridge set, bridge objects, bridge effects, the view screen and the zoom camera to
 * scripts. Each class has a constant table that pairs script names with functions, and
 * AddBridgeBindings hands the tables to the script layer. Most entries lead straight to a member
 * function; lambdas and one function template step in where the script call has a different shape
 * from the C++ one.
 */
#include "bindings/world/ClassLookups.h"
#include "bridge/BridgeEffectAction.h"
#include "bridge/BridgeObjectClass.h"
#include "bridge/BridgeSet.h"
#include "bridge/ViewScreenObject.h"
#include "bridge/ZoomCameraObjectClass.h"
#include "effects/particles/ExplodeParticleController.h"
#include "effects/particles/SparkParticleController.h"
#include "framework/properties/RKModelPropertySet.h"
#include "script/binding/Bindings.h"
#include "widgets/HXTopLevelMenu.h"

namespace Bindings {

constexpr ScriptFunction bridgeSetFunctions[] = {
    function<+[] { return new BridgeSet; }>("Create"),  method<&BridgeSet::SetConfig>("SetConfig"),
    method<&BridgeSet::GetConfig>("GetConfig"),         method<&BridgeSet::IsSameConfig>("IsSameConfig"),
    method<&BridgeSet::SetViewScreen>("SetViewScreen"), method<&BridgeSet::GetViewScreen>("GetViewScreen"),
};

// A value after the script name stands in for the last parameter when a script leaves it out, so
// four entries here accept a call without it. Such values line up with the end of the parameter
// list, so a change to one of these signatures has to be matched here.
constexpr ScriptFunction bridgeObjectFunctions[] = {
    function<&BridgeObjectClass::Create>("Create", nullptr),
    CLASS_LOOKUPS(BridgeObjectClass),
    method<&BridgeObjectClass::GetPropertySet>("GetPropertySet"),
    method<&BridgeObjectClass::GetHardpointProperty>("GetHardpointProperty", nullptr),
    method<&BridgeObjectClass::CreateEffect>("CreateEffect", nullptr),
    method<&BridgeObjectClass::DoCrewReactions>("DoCrewReactions", nullptr),
    method<&BridgeObjectClass::FlickerVEXILs>("FlickerVEXILs"),
    method<&BridgeObjectClass::TurnVEXILsOff>("TurnVEXILsOff"),
    method<&BridgeObjectClass::TurnVEXILsOn>("TurnVEXILsOn"),
    method<&BridgeObjectClass::GoToGreenAllert>("GoToGreenAllert"),
    method<&BridgeObjectClass::GoToYellowAllert>("GoToYellowAllert"),
    method<&BridgeObjectClass::GoToRedAllert>("GoToRedAllert"),
};

// A table entry needs a function of its own and the script call carries no kind, so the kind is
// fixed as a template argument. CreateSmoke and CreateSparks therefore take the same six arguments
// and differ just in KIND.
template <BridgeEffectAction::Kind KIND>
static BridgeEffectAction* CreateBridgeEffect(float lifeTime, float emitLife, float emitFrequency,
                                              BridgeObjectClass* bridge, const char* emitterName,
                                              const char* textureName)
{
    return new BridgeEffectAction(KIND, lifeTime, emitLife, emitFrequency, bridge, emitterName, textureName);
}

// The entry name picks the template instance: CreateDebris runs CreateBridgeEffect with
// Kind::DEBRIS. GetController is published under three names for the same reason, as a script
// cannot supply a template argument; the script has to choose the entry whose controller type fits
// the effect.
constexpr ScriptFunction bridgeEffectFunctions[] = {
    function<&CreateBridgeEffect<BridgeEffectAction::Kind::PLAIN>>("Create"),
    function<&CreateBridgeEffect<BridgeEffectAction::Kind::SMOKE>>("CreateSmoke"),
    function<&CreateBridgeEffect<BridgeEffectAction::Kind::SPARKS>>("CreateSparks"),
    function<&CreateBridgeEffect<BridgeEffectAction::Kind::EXPLOSION>>("CreateExplosion"),
    function<&CreateBridgeEffect<BridgeEffectAction::Kind::DEBRIS>>("CreateDebris"),
    method<&BridgeEffectAction::GetController<EmitterController>>("GetController"),
    method<&BridgeEffectAction::GetController<SparkParticleController>>("GetSparkController"),
    method<&BridgeEffectAction::GetController<ExplodeParticleController>>("GetExplosionController"),
    method<&BridgeEffectAction::GetHardpointName>("GetHardpointName"),
};

using ViewScreen = ViewScreenObject;
// CreateNull gives a script a null pointer that still has the view screen type. The calls for the
// off texture and the static go through GetDisplay(), so a script works on the screen and needs no
// handle to its display.
constexpr ScriptFunction viewScreenFunctions[] = {
    function<&ViewScreen::Create>("Create", nullptr),
    function<+[]() -> ViewScreen* { return nullptr; }>("CreateNull"),
    CLASS_LOOKUPS(ViewScreen),
    method<&ViewScreen::SetModel>("SetModel"),
    method<&ViewScreen::SetRemoteCam>("SetRemoteCam"),
    method<&ViewScreen::GetRemoteCam>("GetRemoteCam"),
    method<&ViewScreen::ToggleRemoteCam>("ToggleRemoteCam", true),
    method<&ViewScreen::RenderingRemoteCam>("RenderingRemoteCam"),
    method<&ViewScreen::LookTowardsSpace>("LookTowardsSpace"),
    method<&ViewScreen::SetIsOn>("SetIsOn"),
    method<&ViewScreen::IsOn>("IsOn"),
    method<+[](ViewScreen& screen, const char* file) { screen.GetDisplay().SetOffTexture(file); }>("SetOffTexture"),
    method<+[](ViewScreen& screen, bool on) { screen.GetDisplay().SetStaticIsOn(on); }>("SetStaticIsOn"),
    method<+[](const ViewScreen& screen) { return screen.GetDisplay().IsStaticOn(); }>("IsStaticOn"),
    method<+[](ViewScreen& screen, float lowest, float highest) {
        // Both bounds are passed on as given, lowest first; they are neither swapped nor clamped
        // at this level.
        screen.GetDisplay().SetStaticVariation(lowest, highest);
    }>("SetStaticVariation"),
    method<+[](ViewScreen& screen, const char* group) { screen.GetDisplay().SetStaticTextureIconGroup(group); }>(
        "SetStaticTextureIconGroup"),
    method<&ViewScreen::SetMenu>("SetMenu"),
    method<&ViewScreen::GetMenu>("GetMenu"),
    method<&ViewScreen::ClearMenu>("ClearMenu"),
    method<&ViewScreen::MenuUp>("MenuUp"),
    method<&ViewScreen::MenuDown>("MenuDown"),
    method<&ViewScreen::IsMenuUp>("IsMenuUp"),
};

using ZoomCamera = ZoomCameraObjectClass;
constexpr ScriptFunction zoomCameraFunctions[] = {
    function<&ZoomCamera::Create>("Create", nullptr), CLASS_LOOKUPS(ZoomCamera),
    method<&ZoomCamera::ToggleZoom>("ToggleZoom"),    method<&ZoomCamera::IsZoomed>("IsZoomed"),
    method<&ZoomCamera::GetMinZoom>("GetMinZoom"),    method<&ZoomCamera::SetMinZoom>("SetMinZoom"),
    method<&ZoomCamera::GetMaxZoom>("GetMaxZoom"),    method<&ZoomCamera::SetMaxZoom>("SetMaxZoom"),
    method<&ZoomCamera::GetZoomTime>("GetZoomTime"),  method<&ZoomCamera::SetZoomTime>("SetZoomTime"),
    method<&ZoomCamera::SetShake>("SetShake"),        method<&ZoomCamera::GetShake>("GetShake"),
    method<&ZoomCamera::LookForward>("LookForward"),  method<&ZoomCamera::UpdateViewFrustum>("UpdateViewFrustum"),
};

void AddBridgeBindings()
{
    AddClass(scriptClass<BridgeSet>(bridgeSetFunctions));
    // The bridge object and the zoom camera are registered with this flag and the view screen is
    // not, although all three tables have Create and CLASS_LOOKUPS. The flag therefore can't be
    // worked out from a table's contents and has to be chosen for each class.
    AddClass(scriptClass<BridgeObjectClass>(bridgeObjectFunctions, NOT_MADE_BY_ID));
    AddClass(scriptClass<BridgeEffectAction>(bridgeEffectFunctions));
    AddClass(scriptClass<ViewScreen>(viewScreenFunctions));
    AddClass(scriptClass<ZoomCamera>(zoomCameraFunctions, NOT_MADE_BY_ID));
}

} // namespace Bindings
