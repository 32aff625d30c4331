#pragma once

#include "ai/PreprocessingAI.h"
#include "engine/math/NiPoint3.h"
#include "framework/containers/HashMap.h"

class ObjectClass;
class PhaserSystem;
class ShipSubsystem;
class TorpedoSystem;
class WeaponSystem;

// The built-in form of the script preprocessor "FireScript". It keeps a list of weapon systems firing at one named
// object while the contained AI flies the ship, and is done when that object is not in the ship's set.
//
// It takes a step every 0.1 s, alternating between two kinds. One checks the range and the line of fire and chooses the
// subsystem to aim at; the other gives each weapon system its order. A ship that is in neither the friendly nor the
// enemy group of the mission has no friends, and fires through anything.
//
// Every setting defaults to "no". To fire at all, the node must be enabled and have a range, and it must either find a
// subsystem to aim at or be allowed to attack without one.
//
// The sources are split by subject: _Subsystems (what to aim at), _Weapons (whether each system fires) and _Torpedoes
// (restraint and the choice of ammunition).
class OptimizedFireScript final : public PreprocessingAI {
    NI_CLASS(OptimizedFireScript, PreprocessingAI)
    using PreprocessingAI::PreprocessingAI;
    AIType GetAIType() const override { return AIType::FIRE_SCRIPT; }
    ScriptRef GetPreprocessingInstance() override { return CreateScriptObject(); }

    // The nodes below learn which kinds of weapon are in use through their external function "UsingWeaponType".
    void AddWeaponSystem(WeaponSystem& system);
    void RemoveAllWeaponSystems();
    std::vector<WeaponSystem*> GetWeapons() const;

    void SetEnabled(bool on);
    void SetTarget(const char* newTarget); // null for none; also the external function "SetTarget"

    // These concern the list of subsystem classes to attack.
    bool HasSubsystemTargets() const { return !ignoresSubsystemTargets && !subsystemTargets.empty(); }
    void IgnoreSubsystemTargets() { ignoresSubsystemTargets = true; }
    void RestoreSubsystemTargets() { ignoresSubsystemTargets = false; }

    ShipSubsystem* GetTargetSubsystem() const; // as last chosen; null for none

    bool CallExternalFunction(const std::string& function, const ScriptRef& argument) override;

private:
    struct Score {
        std::int32_t generation = 0;
        float value = 0;
    };
    // What one firing step is about. All three are in use (see ObjectInUse) for as long as the step lasts.
    struct Shot {
        ShipClass& ship;
        ObjectClass& target;
        ShipSubsystem* subsystem; // may be null

        NiPoint3 GetAimPoint() const; // in world space
        NiPoint3 PredictAimPoint(float projectileSpeed) const;
    };

    template <class Visit> void VisitSettings(Visit visit);
    void ReadSettings(const ScriptRef& instance) override;
    PreprocessStatus Preprocess(double deadline) override;
    void LostFocus() override;
    void Fields(Record& record) override;
    void ScoreFields(Record& record);

    ObjectClass* GetTargetObject() const;
    template <class Visit> void ForEachWeaponSystem(Visit visit);
    void Aim(const ShipClass& ship, ObjectClass& target);
    void Fire(const Shot& shot);
    bool EvaluateFiring(const ShipClass& ship, const ObjectClass& target) const;
    void StopFiringAll();
    void CallUsingWeaponType();

    // _Subsystems
    ShipSubsystem* ChooseSubsystemTarget(const ShipClass& ship, const ShipClass& target);
    bool IsSpared(const ShipSubsystem& subsystem) const;
    ShipSubsystem* PickListedSubsystem(const ShipClass& target) const;
    ShipSubsystem* AutoChooseSubsystem(const ShipClass& ship, const ShipClass& target);
    void ForgetScoresExcept(const std::vector<ShipSubsystem*>& candidates);
    void RefreshScores(const ShipClass& ship, std::vector<ShipSubsystem*>& candidates);
    float ScoreSubsystem(const ShipClass& ship, const ShipSubsystem& subsystem) const;

    // _Weapons
    void FireWeaponSystem(WeaponSystem& system, const Shot& shot);
    bool PrepareWeaponSystem(WeaponSystem& system, const Shot& shot);
    bool PreparePhasers(PhaserSystem& phasers, const Shot& shot);
    bool SmartPhaserTest(const PhaserSystem& phasers, const Shot& shot) const;
    bool IsAimedAtTarget(WeaponSystem& system, const Shot& shot) const;

    // _Torpedoes
    bool PrepareTorpedoes(TorpedoSystem& torpedoes, const Shot& shot);
    bool ShouldHoldFire(const TorpedoSystem& torpedoes, const Shot& shot) const;
    void ChooseTorpedoType(TorpedoSystem& torpedoes, const Shot& shot) const;

    bool isEnabled = false;
    OptionalText targetName;
    float maxFiringRange = 0;
    std::vector<ObjRef<WeaponSystem>> weaponSystems;
    bool mustTellWeapons = false; // "UsingWeaponType" is due
    bool isAimed = false;         // the next step fires

    std::vector<std::int32_t> subsystemTargets; // class types, the most wanted first
    bool ignoresSubsystemTargets = false;
    bool choosesSubsystems = false;    // by score, when there is no list
    bool choosesInPlaceOfHull = false; // by score, when the ship's own target subsystem is a hull
    bool attacksDisabled = false;      // false means "disable, but do not kill", and restrains the torpedoes
    bool attacksWithoutSubsystem = false;
    bool disablesFirst = false; // prefers subsystems that still work
    ObjRef<ShipSubsystem> targetSubsystem;
    HashMap<std::int32_t, Score> scores; // by subsystem ID; its order decides ties
    std::int32_t generation = 0;         // every candidate is scored once in each

    float fireDotThreshold = 0; // the least cosine between an aimed weapon and the predicted target
    bool changesPhaserPower = false, usesHighPower = false;
    bool hasSmartPhasers = false;
    float phaserEagerness = 0; // 0 to 1; rises while the phasers fire, so that they do not break off at once
    float eagernessTime = gameClock.gameTime;
    bool choosesTorpedoes = false;
    bool dumbFiresTorpedoes = false;
    bool areTorpedoesHeld = false;
    std::int32_t tractorBeamMode = 0;
};
