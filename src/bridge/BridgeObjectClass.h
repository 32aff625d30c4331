#pragma once

#include "bridge/DimmableTextures.h"
#include "framework/objects/Ownership.h"
#include "world/objects/ObjectClass.h"

class EffectEmitterProperty;
class EmitterController;
class NiCamera;
class NiGeometryData;
class RKDimmerController;
class RKModelProperty;
class RKModelPropertySet;
struct NiViewport;

// The room itself. It follows the player's ship: alert levels change its light, and hits shake the camera, throw the
// crew about and make a script show damage at the emitter points of its property set.
//
// It looks for these nodes in its model, and does without those that are missing:
//   "Normal", "Gamma"            light maps and vertex colours that darken at red alert but keep their highlights
//   "Dim Maps", "Dim Material"   light maps that go out at red alert, and a material whose emission falls
//   "Red On GlowAlpha"           textures that always glow by their alpha
//   "Red Off GlowAlpha"          the same, but they go out at red alert
//   "Blinking GlowAlpha"         the same, but only at red alert, with the pulse of the alert light
//   "VEXILs"                     the material of the console displays
//   "Windows"                    shapes of glass in openings, through which one sees what lies outside the ship: panes
//                                of four vertices each
//
// One unit is 2.5 cm. The room must stand at the origin, unrotated: emitter points are compared with world positions.
class BridgeObjectClass : public ObjectClass {
    RK_CLASS(BridgeObjectClass, ObjectClass, CT_BRIDGE_OBJECT, Creatable{}, OwnHandlers{},
             ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit BridgeObjectClass(std::int32_t id = 0);
    ~BridgeObjectClass() override;
    static BridgeObjectClass* Create(const char* fileName); // null if the file holds no model

    void Update(float time) override;
    void SetContainingSet(SetClass* set) override;

    // -- Alerts -------------------------------------------------------------------------------------------------------
    void GoToGreenAllert();
    void GoToYellowAllert();                 // a red light pulses
    void GoToRedAllert();                    // and the room is dark
    void ShowAlertLevel(std::int32_t level); // one of ShipClass; other values change nothing

    // Where the windows appear in a camera's view, without those that do not.
    std::vector<NiViewport> FindWindows(const NiCamera& eye) const;

    // -- Console displays ---------------------------------------------------------------------------------------------
    void TurnVEXILsOn() { SetDisplayState(DisplayState::ON); }
    void TurnVEXILsOff() { SetDisplayState(DisplayState::OFF); }
    void FlickerVEXILs(float seconds); // then they are as they were before

    // -- Hits ---------------------------------------------------------------------------------------------------------
    RKModelPropertySet* GetPropertySet() const;
    // The emitter of that name, whatever its case and type. Without a name, a random property of the type.
    RKModelProperty* GetHardpointProperty(std::int32_t type, const char* emitterName) const;
    // Attaches the effect at an emitter that is chosen in the same way, and returns its name; nothing if there is none.
    std::optional<std::string> CreateEffect(EmitterController& controller, std::int32_t type, const char* textureName,
                                            const char* emitterName);
    // The crew react to sparks or an explosion at that emitter. Without a name, everybody reacts to a plain hit.
    void DoCrewReactions(const char* emitterName);

    void Fields(Record& record) override;
    static ClassHandlers Handlers();

private:
    enum class DisplayState : std::int32_t { ON, FLICKERING, OFF };
    static constexpr float RED_ALERT_LIGHT_LEVEL = 0.4f;

    // A change of the light level, which runs while time is left.
    struct Ramp {
        float timeLeft = 0, duration = 0; // seconds
        float from = 1, to = 1;
    };
    struct GammaShape {
        NiPointer<NiGeometryData> data;
        std::vector<std::array<std::uint8_t, 3>> originalColors;
    };

    bool LoadModel(const char* fileName);
    void HookPlayerShip(RKEventHandlerObject& ship);
    void PlayerChanged(RKEvent* event);

    // _Alert
    void SetupBridgeModel();
    void CreateAlertLight();
    void TurnAlertGlowOn();
    void TurnAlertGlowOff();
    void SetLightLevel(float seconds, float target);
    void UpdateLightLevel(float dt);
    void ApplyLightLevel();
    void UpdateBlinkingGlow();
    void SetDisplayState(DisplayState state);
    void UpdateFlicker(float dt);
    void HandleChangeAlertLevel(RKEvent* event);

    // _Hits
    struct Reaction;
    static NiPointer<NiNode> CreateEmitterNode(const EffectEmitterProperty& emitter);
    void MakeCrewReact(const Reaction& reaction, NiPoint3 origin);
    void DoCrewReactionsByStrength(bool hard);
    void CreateEffectHandler(RKEvent* event);

    OptionalText modelFile;
    Owned<RKModelPropertySet> propertySet;
    float lastHullEffectTime = 0; // seconds of game time

    bool redAlert = false;
    float lightLevel = 1, blinkingGlowLevel = 0;
    Ramp ramp;
    DisplayState displayState = DisplayState::ON, stateAfterFlicker = DisplayState::ON;
    float flickerTimeLeft = 0;

    NiPointer<NiLight> alertLight;
    NiPointer<RKDimmerController> alertPulse;
    NiPointer<NiMaterialProperty> displayMaterial, dimMaterial; // may be null
    NiPointer<NiAVObject> windows;                              // the same
    std::vector<GammaShape> gammaShapes;
    DimmableTextures normalTextures, dimTextures, redOffGlowTextures, blinkingGlowTextures;
};
