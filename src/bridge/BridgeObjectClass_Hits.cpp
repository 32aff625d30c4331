/*
 * Turns weapon hits on the player's ship into what the bridge sees of them: camera shake, crew
 * animations and a damage script. CreateEffectHandler sorts the event and hands a torpedo's
 * strength to the crew code, which picks an animation for each character by distance, side and
 * posture. A reaction can also start from a named emitter point of the model. CreateEffect finds
 * such a point, ties a particle controller to it and returns its name, which DoCrewReactions
 * accepts, so that effect and reaction can share one spot.
 */
#include "bridge/BridgeObjectClass.h"
#include "app/campaign/Game.h"
#include "bridge/ZoomCameraObjectClass.h"
#include "bridge/crew/CharacterClass.h"
#include "effects/particles/EmitterController.h"
#include "framework/GameClock.h"
#include "framework/math/Turn.h"
#include "framework/properties/RKModelPropertySet.h"
#include "platform/Random.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ships/properties/EffectEmitterProperty.h"
#include "ships/weapons/WeaponHitEvent.h"
#include "world/sets/SetClass.h"

// What a hit on the player's ship does on the bridge.

// -- Emitter points ---------------------------------------------------------------------------------------------------

RKModelProperty* BridgeObjectClass::GetHardpointProperty(std::int32_t type, const char* emitterName) const
{
    if (!propertySet)
        return nullptr;
    // A given name makes the type argument irrelevant: the search then covers the effect emitters.
    const auto list = propertySet->GetPropertiesByType(emitterName ? CT_EFFECT_EMITTER_PROPERTY : type);
    // Without a name one item is drawn at random, and the loop counts toSkip down to it. With
    // three items and a draw of 2, two are passed over and the third is returned.
    std::int32_t toSkip = emitterName ? 0 : Random::Below(static_cast<std::uint32_t>(list->RKGetNumItems()));
    for (list->RKBeginIteration(); !list->RKDoneIterating();) {
        RKModelProperty* property = list->RKGetNext()->GetProperty();
        if (emitterName ? property->GetName().CompareC(emitterName, true) == 0 : toSkip-- == 0)
            return property;
    }
    return nullptr;
}

// Emitters shoot along the x axis of their node.
NiPointer<NiNode> BridgeObjectClass::CreateEmitterNode(const EffectEmitterProperty& emitter)
{
    const NiPointer<NiNode> node = new NiNode;
    node->SetRotation(
        Turn::ToMatrix(Turn::Between(NiPoint3::UNIT_X, emitter.forward.Unitized(), emitter.right.Unitized())));
    node->SetTranslation(emitter.position);
    // The node has no parent yet, so its world transform becomes the local one set above.
    node->Update(0);
    return node;
}

std::optional<std::string> BridgeObjectClass::CreateEffect(EmitterController& controller, std::int32_t type,
                                                           const char* textureName, const char* emitterName)
{
    // No match and a match that is no effect emitter end alike: the controller stays untouched and
    // the caller gets nothing.
    const auto* emitter = Cast<EffectEmitterProperty>(GetHardpointProperty(type, emitterName));
    if (!emitter)
        return std::nullopt;
    controller.SetEmitFromObject(CreateEmitterNode(*emitter));
    controller.CreateTarget(textureName);
    controller.AttachEffect(GetNode());
    return emitter->GetName().GetCString();
}

// -- The crew ---------------------------------------------------------------------------------------------------------

// An animation is named after the character's location and what happens: "WheelHitHardStanding", "GunsReactLeft".
struct BridgeObjectClass::Reaction {
    // Stands between the location and the optional side and posture. The fly animation does
    // without it.
    const char* word;
    float reach = 1e8f;   // who is farther away does not react
    float flyReach = 0;   // who is nearer is thrown
    bool hasSide = false; // "Left" on the +x side of the emitter, else "Right"

    std::string ChooseAnimation(const CharacterClass& character, const NiPoint3& origin) const; // empty for none
};

std::string BridgeObjectClass::Reaction::ChooseAnimation(const CharacterClass& character, const NiPoint3& origin) const
{
    const RKPoint3 offset = character.GetWorldLocation() - origin;
    const float distance = offset.VectorLength();
    // Someone at exactly the reach does not react. A character without a location has no animation
    // names to build on.
    if (!character.GetLocation() || !(distance < reach))
        return {};
    const std::string location = character.GetLocation();
    // This goes before side and posture, which a thrown character's animation does not tell apart.
    // With the default flyReach of 0 nobody is thrown, as no distance is below 0.
    if (distance < flyReach)
        return location + "Fly";
    const char* side = offset.x > 0 ? "Left" : "Right";
    const bool isStanding = character.IsStateSet(CharacterClass::CS_STANDING);
    // A standing character at "Guns" with offset.x of 5 and the word "React" with a side gets
    // "GunsReactLeftStanding".
    return location + word + (hasSide ? side : "") + (isStanding ? "Standing" : "");
}

void BridgeObjectClass::DoCrewReactions(const char* emitterName)
{
    if (!emitterName)
        return DoCrewReactionsByStrength(false);
    const auto* emitter = Cast<EffectEmitterProperty>(GetHardpointProperty(CT_EFFECT_EMITTER_PROPERTY, emitterName));
    if (!emitter)
        return;
    // Sparks concern those nearer than 36. An explosion makes those nearer than 60 fly and the
    // others play "HitHard". Any other kind of emitter leaves the crew alone.
    if (emitter->IsTypeOf(CT_SPARK_EMITTER_PROPERTY))
        MakeCrewReact({.word = "React", .reach = 36, .hasSide = true}, emitter->position);
    else if (emitter->IsTypeOf(CT_EXPLODE_EMITTER_PROPERTY))
        MakeCrewReact({.word = "HitHard", .flyReach = 60}, emitter->position);
}

void BridgeObjectClass::DoCrewReactionsByStrength(bool hard)
{
    // The default reach takes in the whole room and nobody flies, so the zero origin serves merely
    // as a formal center.
    MakeCrewReact({.word = hard ? "HitHard" : "Hit"}, NiPoint3::ZERO);
}

void BridgeObjectClass::MakeCrewReact(const Reaction& reaction, NiPoint3 origin)
{
    const ShipClass* player = Game::GetCurrentPlayer();
    if (!player || player->IsDeadOrDying() || !GetContainingSet())
        return;
    std::vector<ObjRef<CharacterClass>> crew; // their animations are scripts, which may delete any of them
    for (const CharacterClass* character : GetContainingSet()->GetClassObjects<CharacterClass>())
        crew.emplace_back(character);
    for (const ObjRef<CharacterClass>& character : crew) {
        // The reference is tested anew on each pass, since the script of an earlier character may
        // have deleted this one.
        const std::string animation = character ? reaction.ChooseAnimation(*character.Get(), origin) : "";
        if (animation.empty())
            continue;
        // Stays in scope to the end of the pass, so it covers both the clearing and the playing.
        const ObjectInUse inUse(character);
        character->ClearExtraAnimations();
        if (!character->IsGoingToAnimate())
            character->PlayAnimation(animation.c_str(), -1);
    }
}

// -- Weapon hits ------------------------------------------------------------------------------------------------------

void BridgeObjectClass::CreateEffectHandler(RKEvent* event)
{
    constexpr float weakShield = 0.25f, hullEffectPeriod = 0.5f;
    const auto* hit = Cast<WeaponHitEvent>(event);
    if (!hit || !Game::GetCurrentPlayer())
        return;
    const float condition = hit->GetCondition();
    if (hit->IsHullHit()) {
        // After an effect at 10.0 a hit at 10.3 is dropped and one at 10.5 passes. Dropped hits do
        // not move the stored time, so steady fire still gives an effect about every half second.
        if (gameClock.gameTime - lastHullEffectTime < hullEffectPeriod)
            return;
        lastHullEffectTime = gameClock.gameTime;
        PyEmbed_CallFunction("Bridge.bridgeeffects", "DoHullDamage", condition);
    } else if (hit->GetWeaponType() == WeaponHitEvent::TORPEDO) {
        // A low condition makes a hard hit. At 0.2 the camera shakes with 4 and 2, the crew plays
        // "HitHard" and the damage script runs at 1.0; at 0.6 the shake is 2 and 1, the crew plays
        // "Hit" and no script is called.
        const bool hard = condition <= weakShield;
        const SetClass* set = GetContainingSet();
        // Without a set or this camera the shake is left out, but the code goes on to the crew.
        if (auto* camera = set ? set->GetClassObjectByName<ZoomCameraObjectClass>("maincamera") : nullptr)
            camera->SetShake(hard ? 4 : 2, hard ? 2 : 1);
        DoCrewReactionsByStrength(hard);
        if (condition < weakShield)
            PyEmbed_CallFunction("Bridge.bridgeeffects", "DoHullDamage", 1.0f);
    }
}
