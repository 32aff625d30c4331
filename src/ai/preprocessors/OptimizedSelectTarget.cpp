/*
 * Makes the periodic choice of a target and keeps the state that goes with it. ReadSettings takes
 * the settings from the script instance and creates the event handler, which Preprocess then uses
 * without a test. Preprocess asks SelectBestTarget for a candidate, stores its name, has the
 * handler watch it, optionally makes it the ship's own target, and starts to tell the nodes if the
 * name has changed. While that telling is unfinished, further steps only continue it and choose
 * nothing.
 */
#include "ai/preprocessors/OptimizedSelectTarget.h"

#include "ai/preprocessors/PreprocessorSettings.h"
#include "script/PyEmbed_State.h"
#include "ships/ShipClass.h"
#include "world/objects/ObjectGroup.h"
#include "world/sets/SetClass.h"

// Seconds of game time between two choices.
constexpr float CHOICE_INTERVAL = 5;
constexpr float IDLE_CHOICE_INTERVAL = 45;

// Reading from the script and saving both go through this list, so a setting added here takes part
// in both.
template <class Visit> void OptimizedSelectTarget::VisitSettings(Visit visit)
{
    visit("sCurrentTarget", currentTarget);
    visit("lAdditionalSetTargetAITrees", additionalTrees);
    visit("fUpdateTime", updateTime);
    visit("bSetShipTarget", setsShipTarget);
    visit("bCallSetTargetFuncsWithNoTarget", tellsOfNoTarget);
    visit("bCallSetTargetFunctions", callsSetTargetFunctions);
    visit("bUpdatingTargetInfo", isTelling);
    visit("bIgnoreSensors", ignoresSensors);
    visit("eNoTargetPreprocessStatus", noTargetStatus);
    visit("eNoTargetNoShipTargetPreprocessStatus", noTargetNoShipTargetStatus);
    visit("fDistanceFactor", factors.distance);
    visit("fInFrontFactor", factors.inFront);
    visit("fIsTargetFactor", factors.isTarget);
    visit("fShieldFactor", factors.shield);
    visit("fWeaponsFactor", factors.weapons);
    visit("fHullFactor", factors.hull);
    visit("fDamageFactor", factors.damage);
    visit("fPriorityFactor", factors.priority);
    visit("fPopularityFactor", factors.popularity);
    visit("sReplacementSetTargetModule", replacementModule);
    visit("sReplacementSetTargetFunction", replacementFunction);
}

void OptimizedSelectTarget::ReadSettings(const ScriptRef& instance)
{
    const SettingsReader read(instance);
    VisitSettings(read);
    bool watchesFirstTarget = false;
    read("bUpdateInfoOnCodeAISet", watchesFirstTarget);
    targetGroupObject = PyEmbed_GetAttr(instance.Get(), "pTargetGroup");
    targetGroup = SettingsReader::ToObject<ObjectGroup>(targetGroupObject);

    eventHandler = std::make_unique<OSTEventHandler>(*this);
    if (targetGroup)
        eventHandler->WatchGroup(*targetGroup);
    if (ShipClass* const ship = GetShip())
        eventHandler->WatchShip(*ship);
    // The lookup needs the name that VisitSettings has read above. It yields null if no such
    // object is in the ship's set.
    if (watchesFirstTarget)
        eventHandler->WatchTarget(FindCurrentTarget());
}

ObjectGroup* OptimizedSelectTarget::GetTargetGroup() const { return targetGroup; }

OptimizedSelectTarget::PreprocessStatus OptimizedSelectTarget::Preprocess(double deadline)
{
    if (!BeginStep())
        return lastStatus;
    if (isTelling) {
        CallSetTargetFunctions(deadline);
        // Makes the next step due at once, either to go on telling or, if this call has finished,
        // to choose again.
        nextUpdateTime = gameClock.gameTime;
        return lastStatus = PS_SKIP_ACTIVE;
    }

    // This has to precede CallSetTargetFunctions, which sets it to 0 when a telling begins. The
    // next step is then due at once instead of in 5 seconds.
    updateTime = CHOICE_INTERVAL;
    ObjectClass* const target = SelectBestTarget();
    // Must be worked out before the name is overwritten. Without a target, it is a change only if
    // there was one before.
    const bool hasChanged = target ? !IsCurrentTarget(*target) : currentTarget.has_value();
    currentTarget = target ? target->GetName() : nullptr;
    eventHandler->WatchTarget(target);
    if (setsShipTarget)
        SetShipTarget(target);
    if (hasChanged)
        CallSetTargetFunctions(deadline);

    nextUpdateTime = gameClock.gameTime + updateTime;
    if (isTelling)
        return lastStatus = PS_SKIP_ACTIVE;
    if (currentTarget)
        return lastStatus = PS_NORMAL;
    // Replaces the time set above, as there is nothing to attack.
    nextUpdateTime = gameClock.gameTime + IDLE_CHOICE_INTERVAL;
    const bool hasShipTarget = GetShip() && GetShip()->GetTarget();
    return lastStatus = static_cast<PreprocessStatus>(hasShipTarget ? noTargetStatus : noTargetNoShipTargetStatus);
}

bool OptimizedSelectTarget::IsCurrentTarget(const ObjectClass& object) const
{
    // An object without a name is never the current target.
    return currentTarget && object.GetName() && *currentTarget == object.GetName();
}

ObjectClass* OptimizedSelectTarget::FindCurrentTarget() const
{
    const SetClass* const set = GetShip() ? GetShip()->GetContainingSet() : nullptr;
    return set && currentTarget ? set->GetClassObjectByName<ObjectClass>(*currentTarget) : nullptr;
}

// Setting the present target again would reset the target subsystem.
void OptimizedSelectTarget::SetShipTarget(ObjectClass* target) const
{
    // Null is passed on without comparison; only a real target is checked against the present one.
    if (ShipClass* const ship = GetShip(); ship && (!target || ship->GetTarget() != target))
        ship->SetTargetObject(target);
}

void OptimizedSelectTarget::Fields(Record& record)
{
    PreprocessingAI::Fields(record);
    record.Ref(targetGroup);
    if (record.Flag(targetGroup != nullptr)) // the script object of a deleted group cannot be saved
        PyEmbed_Field(record, targetGroupObject);
    record.Owned(eventHandler);
    // Preprocess dereferences the handler, so a record without one must not load.
    if (!eventHandler)
        record.Fail();

    const SettingsRecord field(record);
    VisitSettings(field);
    // This list is no script attribute, hence the missing name. It is saved so that a telling
    // under way can continue after loading.
    field(nullptr, nodesToTell);
    record.List(
        attackers,
        [&](Attacker& attacker) {
            record.Ref(attacker.object);
            record.Values(attacker.damage);
        },
        8);
}
