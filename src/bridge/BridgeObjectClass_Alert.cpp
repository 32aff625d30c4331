/*
 * Turns alert levels into light and runs the console displays. SetupBridgeModel collects the
 * textures, materials and vertex colours that can change. The alert methods only set the flag, the
 * pulse and a ramp; the update steps carry these on frame by frame, and ApplyLightLevel writes the
 * light level into the model. CreateAlertLight must have run before any alert method, and the
 * model parts may be missing.
 */
#include "bridge/BridgeObjectClass.h"
#include "app/campaign/Game.h"
#include "effects/scene/RKDimmerController.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiLight.h"
#include "framework/events/TypedEvents.h"
#include "models/ModelTree.h"
#include "platform/Random.h"
#include "ships/ShipClass.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <cmath>

// The light of the room: alert levels and the console displays.

constexpr float LIGHT_CHANGE_SECONDS = 0.5f;

// -- Set-up -----------------------------------------------------------------------------------------------------------

void BridgeObjectClass::SetupBridgeModel()
{
    // LoadModel has checked the model for null before it calls this.
    NiAVObject& model = *GetNiObject();
    const auto makeGlow = [&model](const char* nodeName) {
        NiAVObject* part = model.GetObjectByName(nodeName);
        ApplyGlowTextureInTree(part);
        return part;
    };
    const auto findMaterial = [&model](const char* nodeName) {
        return static_cast<NiMaterialProperty*>(GetPropertyOfNamedNode(&model, nodeName, NiProperty::MATERIAL));
    };
    makeGlow("Red On GlowAlpha");
    redOffGlowTextures = DimmableTextures(makeGlow("Red Off GlowAlpha"));
    blinkingGlowTextures = DimmableTextures(makeGlow("Blinking GlowAlpha"));
    dimTextures = DimmableTextures(model.GetObjectByName("Dim Maps"));
    normalTextures = DimmableTextures(model.GetObjectByName("Normal"));
    dimMaterial = findMaterial("Dim Material");
    displayMaterial = findMaterial("VEXILs");
    windows = model.GetObjectByName("Windows");

    // The set-up runs for each model that is loaded, so shapes of an earlier one must not stay in
    // the list.
    gammaShapes.clear();
    ForEachObject(model.GetObjectByName("Gamma"), [this](NiAVObject& part) {
        const auto* shape = NiDynamicCast<NiTriShape>(&part);
        if (!shape || !shape->GetData())
            return;
        // The clamp comes first because converting a float outside the range of a byte is
        // undefined. The cast cuts off the fraction: 0.5 gives 127.5 and is stored as 127.
        const auto toByte = [](float value) { return static_cast<std::uint8_t>(std::clamp(value, 0.0f, 1.0f) * 255); };
        GammaShape& gammaShape = gammaShapes.emplace_back(shape->GetData());
        for (const NiColorA& color : gammaShape.data->GetColors())
            gammaShape.originalColors.push_back({toByte(color.r), toByte(color.g), toByte(color.b)});
    });
    model.UpdateProperties();

    // From the start the room looks as it will after an alert.
    ApplyLightLevel();
    blinkingGlowTextures.RemapAlpha(BuildBrightnessRamp(blinkingGlowLevel));
    SetDisplayState(displayState);
}

void BridgeObjectClass::CreateAlertLight()
{
    alertLight = new NiAmbientLight;
    alertLight->SetAmbient({0.3f, 0, 0});
    alertLight->SetOn(false);
    GetNode()->AttachChild(alertLight);

    const NiPointer<NiFloatData> pulse = new NiFloatData;
    // Pairs of time and brightness: dark until 0.5, rising to full at 0.9, held until 1.9, dark
    // again from 2.3 to 2.8, where the loop starts over. The first and last values are equal, so
    // the repeat shows no jump.
    pulse->keys = {{0, 0}, {0.5f, 0}, {0.9f, 1}, {1.9f, 1}, {2.3f, 0}, {2.8f, 0}};
    alertPulse = new RKDimmerController;
    alertPulse->SetData(pulse);
    alertPulse->SetFlags(NiTimeController::OWN_CLOCK | NiTimeController::CYCLE_LOOP);
    alertPulse->SetTarget(alertLight);
}

// The alert light shines on the whole set, so that it reaches the crew too.
void BridgeObjectClass::SetContainingSet(SetClass* set)
{
    // The old set is still known only until the base class call below. Its scene has to update its
    // effects after the light is detached, or it would keep the old list of lights.
    alertLight->DetachAllAffectedNodes();
    if (SetClass* old = GetContainingSet())
        old->GetSceneRoot()->UpdateEffects();
    ObjectClass::SetContainingSet(set);
    if (!set)
        return;
    alertLight->AttachAffectedNode(set->GetSceneRoot());
    set->GetSceneRoot()->UpdateEffects();
}

// -- Alert levels -----------------------------------------------------------------------------------------------------

void BridgeObjectClass::GoToGreenAllert()
{
    redAlert = false;
    TurnAlertGlowOff();
    SetLightLevel(LIGHT_CHANGE_SECONDS, 1);
}

void BridgeObjectClass::GoToYellowAllert()
{
    // The light pulses at this level too, but with the flag off the blinking glow textures do not
    // follow it and fade out.
    redAlert = false;
    TurnAlertGlowOn();
    SetLightLevel(LIGHT_CHANGE_SECONDS, 1);
}

void BridgeObjectClass::GoToRedAllert()
{
    redAlert = true;
    TurnAlertGlowOn();
    SetLightLevel(LIGHT_CHANGE_SECONDS, RED_ALERT_LIGHT_LEVEL);
}

void BridgeObjectClass::ShowAlertLevel(std::int32_t level)
{
    if (level == ShipClass::GREEN_ALERT)
        GoToGreenAllert();
    else if (level == ShipClass::YELLOW_ALERT)
        GoToYellowAllert();
    else if (level == ShipClass::RED_ALERT)
        GoToRedAllert();
}

void BridgeObjectClass::HandleChangeAlertLevel(RKEvent* event)
{
    const ShipClass* player = Game::GetCurrentPlayer();
    if (const auto* order = Cast<RKIntEvent>(event); order && player && event->GetDestination() == player)
        ShowAlertLevel(order->GetValue());
    // Outside the condition, so that other handlers get the event even when it is not meant for
    // the player's ship.
    CallNextHandler(event);
}

void BridgeObjectClass::TurnAlertGlowOn()
{
    // Without this the light would come on at the brightness at which an earlier pulse was
    // stopped.
    alertLight->SetDimmer(0); // where the pulse begins
    alertLight->SetOn(true);
    alertPulse->Start();
}

void BridgeObjectClass::TurnAlertGlowOff()
{
    alertLight->SetOn(false);
    alertPulse->Stop();
}

void BridgeObjectClass::UpdateBlinkingGlow()
{
    constexpr float fadePerFrame = 0.2f;
    // At red alert the glow copies the pulse. Otherwise it loses 0.2 per call, so a full glow is
    // out after about five frames whatever their length, and the clamp then holds it at 0.
    const float level = std::clamp(redAlert ? alertLight->GetDimmer() : blinkingGlowLevel - fadePerFrame, 0.0f, 1.0f);
    // The exchange stores the new level and returns the old one, so the textures are remapped only
    // when the level has changed.
    if (std::exchange(blinkingGlowLevel, level) != level)
        blinkingGlowTextures.RemapAlpha(BuildBrightnessRamp(level));
}

// -- The light level --------------------------------------------------------------------------------------------------

void BridgeObjectClass::SetLightLevel(float seconds, float target)
{
    const bool isThere = std::abs(target - lightLevel) <= 0.01f;
    // The ramp starts from the current level, so an alert that interrupts another change causes no
    // jump. Within 0.01 of the target no time is left, and UpdateLightLevel does nothing.
    ramp = {.timeLeft = isThere ? 0 : seconds, .duration = seconds, .from = lightLevel, .to = target};
}

void BridgeObjectClass::UpdateLightLevel(float dt)
{
    if (!(ramp.timeLeft > 0))
        return;
    ramp.timeLeft = std::clamp(ramp.timeLeft - dt, 0.0f, ramp.duration);
    // The fraction is the time that is left, so the target comes first. From 1 to 0.4 in 0.5
    // seconds, 0.25 seconds left give a half and a level of 0.7; at zero the result is exactly the
    // target. The duration is above zero here, as it is at least the time that was left.
    lightLevel = std::lerp(ramp.to, ramp.from, ramp.timeLeft / ramp.duration);
    ApplyLightLevel();
}

void BridgeObjectClass::ApplyLightLevel()
{
    if (dimMaterial)
        dimMaterial->emissive = {lightLevel, lightLevel, lightLevel};

    // Stretches the range from 0.4 to 1 over 0 to 1, so that these textures go out completely at
    // red alert: a level of 0.7 gives 0.5.
    const float brightness = (lightLevel - RED_ALERT_LIGHT_LEVEL) / (1 - RED_ALERT_LIGHT_LEVEL);
    const ColorRamp linear = BuildBrightnessRamp(brightness);
    redOffGlowTextures.RemapAlpha(linear);
    dimTextures.RemapColor(linear);

    const ColorRamp gamma = BuildGammaRamp(lightLevel);
    normalTextures.RemapColor(gamma);
    const auto dim = [&gamma](std::uint8_t original) { return static_cast<float>(gamma[original]) / 255; };
    for (const GammaShape& shape : gammaShapes) {
        NiColorA* color = shape.data->GetColors().data();
        // Each result is computed from the stored original, so repeated changes do not add up. The
        // pointer moves in step with the originals, which requires that the number of vertices has
        // not changed since the set-up. Alpha is kept.
        for (const auto& [red, green, blue] : shape.originalColors) {
            *color = {dim(red), dim(green), dim(blue), color->a};
            ++color;
        }
        shape.data->Revise();
    }
}

// -- Console displays -------------------------------------------------------------------------------------------------

void BridgeObjectClass::SetDisplayState(DisplayState state)
{
    // Any other state also ends a flicker, because UpdateFlicker works only while this one is
    // FLICKERING.
    displayState = state;
    if (displayMaterial)
        displayMaterial->emissive = state == DisplayState::ON ? NiColor::WHITE : NiColor::BLACK;
}

void BridgeObjectClass::FlickerVEXILs(float seconds)
{
    // A flicker during a flicker only renews the time. Storing FLICKERING as the state to return
    // to would keep the displays flickering for good.
    if (displayState != DisplayState::FLICKERING)
        stateAfterFlicker = std::exchange(displayState, DisplayState::FLICKERING);
    flickerTimeLeft = seconds;
}

void BridgeObjectClass::UpdateFlicker(float dt)
{
    // Without a display material the time does not run down either.
    if (displayState != DisplayState::FLICKERING || !displayMaterial)
        return;
    flickerTimeLeft -= dt;
    if (flickerTimeLeft <= 0)
        return SetDisplayState(stateAfterFlicker);
    // One random value for all three channels, so the displays change in brightness but not in
    // hue.
    const float grey = Random::Fraction();
    displayMaterial->emissive = {grey, grey, grey};
}
