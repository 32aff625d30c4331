/*
 * Directs a list of weapon systems at one object, which is looked up by name in the ship's set
 * whenever it is needed. Preprocess alternates between Aim and Fire, and isAimed carries the turn
 * from one to the other. StopFiringAll clears that flag, so a cease-fire also sends the next step
 * back to aiming. Changes in the kinds of weapon in use only raise mustTellWeapons, and a later
 * step with a target passes them on to the other nodes. Weapons and nodes can run scripts, so
 * lists, flags and the target are read again after such calls.
 */
#include <Python.h>

#include "ai/preprocessors/OptimizedFireScript.h"

#include "ai/preprocessors/PreprocessorSettings.h"
#include "app/campaign/Mission.h"
#include "ships/ShipClass.h"
#include "ships/weapons/WeaponSystem.h"
#include "world/collision/ProximityManager.h"
#include "world/objects/ObjectGroup.h"
#include "world/sets/SetClass.h"

#include <algorithm>

// Since aiming and firing take turns, a weapon system gets a firing order about every 0.2 s: aim
// at 0.0, fire at 0.1, aim at 0.2, fire at 0.3.
constexpr float FIRING_STEP_INTERVAL = 0.1f; // seconds of game time

// The friendly group is asked first, so a ship named in both groups counts as friendly. Null
// without a mission or when neither group names the ship.
static const ObjectGroup* FindOwnSide(const ShipClass& ship)
{
    if (const Mission* const mission = Mission::GetCurrent())
        for (const ObjectGroup* side : {mission->GetFriendlyGroup(), mission->GetEnemyGroup()})
            if (side && side->IsNameInGroup(ship.GetName()))
                return side;
    return nullptr;
}

static bool IsFriendInLineOfFire(const ShipClass& ship, const ObjectClass& target)
{
    const ObjectGroup* const side = FindOwnSide(ship);
    // The set cannot be null here: Preprocess only aims at a target that GetTargetObject has found
    // in the ship's own set.
    const ProximityManager* const proximity = ship.GetContainingSet()->GetProximityManager();
    if (!side || !proximity)
        return false;
    static std::vector<ObjectClass*> onLine; // keeps its memory between calls
    const NiPoint3 start = ship.GetWorldLocation(), end = target.GetWorldLocation();
    proximity->GetLineIntersectObjects(start, end, ship.GetRadius(), onLine);
    // The two ends of the line do not block it. LineCollides comes last, so that only other ships
    // of the same side are put to that test.
    return std::ranges::any_of(onLine, [&](ObjectClass* object) {
        return object != &ship && object != &target && object->IsTypeOf(CT_SHIP) &&
               side->IsNameInGroup(object->GetName()) && object->LineCollides(start, end);
    });
}

// -- Settings ---------------------------------------------------------------------------------------------------------

template <class Visit> void OptimizedFireScript::VisitSettings(Visit visit)
{
    // ReadSettings and Fields both go through this list, so a setting added here is read from the
    // script and saved as well.
    visit("sTarget", targetName);
    visit("fMaxFiringRange", maxFiringRange);
    visit("bHighPower", usesHighPower);
    visit("bChangePowerSetting", changesPhaserPower);
    visit("bHullSelectedChooseAlternate", choosesInPlaceOfHull);
    visit("bChooseSubsystemTargets", choosesSubsystems);
    visit("bChooseTorpsWisely", choosesTorpedoes);
    visit("bSmartPhasers", hasSmartPhasers);
    visit("bEnabled", isEnabled);
    visit("bAttackDisabledSubsystems", attacksDisabled);
    visit("bAttackIfNoSubsystemsLeft", attacksWithoutSubsystem);
    visit("bCallUsingWeaponTypeFunc", mustTellWeapons);
    visit("fFireDotThreshold", fireDotThreshold);
    visit("bDumbFireTorps", dumbFiresTorpedoes);
    visit("bDisableFirst", disablesFirst);
    visit("eTractorBeamMode", tractorBeamMode);
}

void OptimizedFireScript::ReadSettings(const ScriptRef& instance)
{
    const SettingsReader read(instance);
    VisitSettings(read);
    for (const ScriptRef& item : read.GetList("lWeapons"))
        if (const WeaponSystem* const system = SettingsReader::ToObject<WeaponSystem>(item))
            weaponSystems.emplace_back(system);
    // Each class type comes with a weight, but only the order counts: a later entry is reached when the earlier ones
    // offer nothing, whatever their weights are.
    for (const ScriptRef& item : read.GetList("lTargetSubsystems")) {
        std::int32_t classType = 0;
        // The weight is parsed only because the tuple must have both parts; (7, 2.5) adds class
        // type 7. Entries of another form are skipped.
        if (float weight = 0; PyTuple_Check(item.Get()) && PyArg_ParseTuple(item.Get(), "if", &classType, &weight))
            subsystemTargets.push_back(classType);
        // A tuple that does not fit leaves a Python exception pending, which would otherwise
        // surface at some later, unrelated call.
        PyErr_Clear();
    }
}

// -- Orders from scripts ----------------------------------------------------------------------------------------------

void OptimizedFireScript::AddWeaponSystem(WeaponSystem& system)
{
    // A system of a kind that is already listed brings no news for the other nodes. The test must
    // come before the system joins the list, or it would match itself.
    mustTellWeapons |= std::ranges::none_of(
        weaponSystems, [&](const WeaponSystem* listed) { return listed && system.IsTypeOf(listed->GetClass().type); });
    weaponSystems.emplace_back(&system);
}

void OptimizedFireScript::RemoveAllWeaponSystems()
{
    const AICallScope call;
    // Must come before the list is cleared, because it walks that list to reach the weapons.
    StopFiringAll();
    mustTellWeapons |= !weaponSystems.empty();
    weaponSystems.clear();
}

std::vector<WeaponSystem*> OptimizedFireScript::GetWeapons() const
{
    std::vector<WeaponSystem*> systems(weaponSystems.begin(), weaponSystems.end());
    std::erase(systems, nullptr);
    return systems;
}

void OptimizedFireScript::SetEnabled(bool on)
{
    const AICallScope call;
    // Only the change from on to off stops the weapons; switching off twice gives no second order.
    if (std::exchange(isEnabled, on) && !on)
        StopFiringAll();
}

void OptimizedFireScript::SetTarget(const char* newTarget)
{
    const AICallScope call;
    // Must run while targetName still names the old target, because the object to cease fire on is
    // looked up by that name. The subsystem belonged to the old target too, so it is dropped.
    StopFiringAll();
    targetSubsystem = nullptr;
    targetName = newTarget;
}

bool OptimizedFireScript::CallExternalFunction(const std::string& function, const ScriptRef& argument)
{
    if (function != "SetTarget")
        return false;
    // None or no argument clears the target and text sets it. Anything else leaves it alone, yet
    // the call still counts as handled.
    if (!argument || argument.IsNone())
        SetTarget(nullptr);
    else if (const auto text = PyUnicode_Check(argument.Get()) ? ScriptCalls::ToText(argument.Get()) : std::nullopt)
        SetTarget(text->c_str());
    return true;
}

ShipSubsystem* OptimizedFireScript::GetTargetSubsystem() const { return targetSubsystem; }

// -- The step ---------------------------------------------------------------------------------------------------------

OptimizedFireScript::PreprocessStatus OptimizedFireScript::Preprocess(double)
{
    if (!BeginStep())
        return lastStatus;
    nextUpdateTime = gameClock.gameTime + FIRING_STEP_INTERVAL;
    // Without a target the flag stays raised, and the news waits for a step that has one.
    if (mustTellWeapons && GetTargetObject())
        CallUsingWeaponType();

    // Fetched only after the nodes have been called, so that the step works with whatever ship and
    // target they leave behind.
    ShipClass* const ship = GetShip();
    ObjectClass* const target = GetTargetObject();
    if (!target)
        return PS_DONE;
    // Unlike a missing target, these cases do not end the node: it idles and can go on once it is
    // enabled or given weapons.
    if (!isEnabled || weaponSystems.empty() || IsDestroyed())
        return PS_NORMAL;
    const ObjectInUse shipInUse(ship), targetInUse(target), subsystemInUse(targetSubsystem);
    if (isAimed)
        Fire({*ship, *target, targetSubsystem});
    else
        Aim(*ship, *target);
    return PS_NORMAL;
}

ObjectClass* OptimizedFireScript::GetTargetObject() const
{
    const SetClass* const set = GetShip() ? GetShip()->GetContainingSet() : nullptr;
    return set && targetName ? set->GetClassObjectByName<ObjectClass>(*targetName) : nullptr;
}

// Walks by index, because weapons run scripts, which can change the list.
template <class Visit> void OptimizedFireScript::ForEachWeaponSystem(Visit visit)
{
    // The size is read again on each pass, so the walk ends if a script clears the list, and still
    // reaches a system that a script appends.
    for (std::size_t i = 0; i < weaponSystems.size(); ++i)
        if (WeaponSystem* const system = weaponSystems[i]) {
            const ObjectInUse inUse(system);
            visit(*system);
        }
}

void OptimizedFireScript::Aim(const ShipClass& ship, ObjectClass& target)
{
    // On failure isAimed stays false, so the next step checks again instead of firing.
    if (!EvaluateFiring(ship, target))
        return StopFiringAll();
    // For an object that is not a ship no subsystem is chosen, and without one Fire needs
    // attacksWithoutSubsystem.
    if (const ShipClass* const targetShip = Cast<ShipClass>(&target))
        targetSubsystem = ChooseSubsystemTarget(ship, *targetShip);
    isAimed = true;
}

bool OptimizedFireScript::EvaluateFiring(const ShipClass& ship, const ObjectClass& target) const
{
    // Measured between the two locations, with the limit itself still in range. The line of fire
    // is only searched when the range is right.
    return (target.GetWorldLocation() - ship.GetWorldLocation()).Length() <= maxFiringRange &&
           !IsFriendInLineOfFire(ship, target);
}

void OptimizedFireScript::Fire(const Shot& shot)
{
    if (!shot.subsystem && !attacksWithoutSubsystem)
        return StopFiringAll();
    ForEachWeaponSystem([&](WeaponSystem& system) {
        if (isAimed) // unless a script has ordered a cease-fire meanwhile
            FireWeaponSystem(system, shot);
    });
    // Hands the turn back to Aim, so each volley follows a new check of range and line of fire.
    isAimed = false;
}

// A system whose target has gone would go on trying to fire, and shoot its dumb-fire weapons into the void.
void OptimizedFireScript::StopFiringAll()
{
    // Cleared first, because this may run from a script inside Fire's walk, which then skips the
    // remaining systems.
    isAimed = false;
    const ObjRef<ObjectClass> target = GetTargetObject();
    ForEachWeaponSystem([&](WeaponSystem& system) {
        if (target) {
            system.StopFiringAtTarget(target);
            return;
        }
        // Entries are brought up to date before the test, so that a system which still has other
        // targets keeps firing at them.
        system.UpdateTargetList();
        if (system.GetTargetEntries().empty())
            system.StopFiring();
    });
}

void OptimizedFireScript::CallUsingWeaponType()
{
    // Lowered before the calls, so that a change made by one of the called nodes raises it again
    // for a later step.
    mustTellWeapons = false;
    std::vector<WeaponSystem*> inUse = GetWeapons();
    // Held torpedoes are not announced as in use. PrepareTorpedoes raises the flag whenever
    // holding begins or ends, so the nodes hear of both.
    if (areTorpedoesHeld)
        std::erase_if(inUse, [](const WeaponSystem* system) { return system->IsTypeOf(CT_TORPEDO_SYSTEM); });
    const ScriptRef list = PyEmbed_MakeList(inUse);

    std::vector<ArtificialIntelligence*> nodes;
    GetAllAIsInTree(nodes);
    // The nodes are collected beforehand and one call may destroy another node, so each is tested
    // just before its turn.
    for (ArtificialIntelligence* node : nodes)
        if (!node->IsDestroyed())
            node->CallExternalFunction("UsingWeaponType", list);
}

void OptimizedFireScript::LostFocus()
{
    PreprocessingAI::LostFocus();
    StopFiringAll();
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void OptimizedFireScript::Fields(Record& record)
{
    PreprocessingAI::Fields(record);
    const SettingsRecord field(record);
    VisitSettings(field);
    field(nullptr, subsystemTargets);
    // Empty references are dropped before writing, so they take no place in the saved list.
    if (record.IsSaving())
        std::erase_if(weaponSystems, [](const WeaponSystem* system) { return !system; });
    record.List(weaponSystems, [&](ObjRef<WeaponSystem>& system) { record.Ref(system); }, 4);
    record.Values(ignoresSubsystemTargets, isAimed, areTorpedoesHeld, phaserEagerness, eagernessTime);
    record.Ref(targetSubsystem);
    ScoreFields(record);
}

void OptimizedFireScript::ScoreFields(Record& record)
{
    std::vector<std::pair<std::int32_t, Score>> entries;
    for (const auto& entry : scores)
        entries.emplace_back(entry);
    record.List(
        entries, [&](auto& entry) { record.Values(entry.first, entry.second.generation, entry.second.value); }, 12);
    record.Values(generation);
    // Inserting in reverse restores the order of the walk, which decides ties in
    // AutoChooseSubsystem. If a bucket is walked as B, A, it is saved that way; adding A and then
    // B puts B in front again.
    if (record.IsLoading())
        for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) // the newest of a bucket comes first
            scores[entry->first] = entry->second;
}
