#pragma once

#include "ai/PreprocessingAI.h"
#include "ai/preprocessors/OSTEventHandler.h"
#include "framework/objects/Ownership.h"

// The built-in form of the script preprocessor "SelectTarget". It chooses which member of an object group the ship
// attacks, and passes the name to the external function "SetTarget" of every node below it. Only a change of the name
// is passed on.
//
// It chooses every 5 seconds, or every 45 seconds while there is no candidate, and at once when the group changes, when
// a member enters the set or decloaks, and when the target leaves, cloaks or dies. No event says that a member has come
// into sensor range, so a ship that must react to that has to ignore its sensors and decide by a range condition.
//
// The sources are split by subject: _Score (the choice) and _Telling (passing it on).
class OptimizedSelectTarget final : public PreprocessingAI {
    NI_CLASS(OptimizedSelectTarget, PreprocessingAI)
    using PreprocessingAI::PreprocessingAI;
    AIType GetAIType() const override { return AIType::SELECT_TARGET; }
    ScriptRef GetPreprocessingInstance() override { return CreateScriptObject(); }

    // The nodes of that tree are told the target too.
    void AddSetTargetTree(const ArtificialIntelligence* root);

    ObjectGroup* GetTargetGroup() const; // null if there was none or it has been deleted
    // `share` is the damage as a fraction of the hull's maximum condition. It is never forgotten.
    void RememberDamage(const ObjectClass& attacker, float share);

    // Returns the candidate with the highest score, the first of equals, or null if there is none.
    ObjectClass* SelectBestTarget() const;

private:
    // What each property of a candidate adds to its score. The properties range from 0 to 1, except for the last three.
    struct Factors {
        float distance = 0; // 1 within 30 units, then falling with the inverse of the distance
        float inFront = 0;  // the cosine of the bearing, so -1 astern
        float isTarget = 0;
        float shield = 0;
        float weapons = 0;
        float hull = 0;
        float damage = 0;     // what it has done to this ship
        float priority = 0;   // the item "Priority" of its info in an ObjectGroupWithInfo
        float popularity = 0; // the number of other ships that target it
    };
    struct Attacker {
        ObjRef<ObjectClass> object;
        float damage = 0;
    };

    template <class Visit> void VisitSettings(Visit visit);
    void ReadSettings(const ScriptRef& instance) override;
    PreprocessStatus Preprocess(double deadline) override;
    void Fields(Record& record) override;

    bool IsCurrentTarget(const ObjectClass& object) const;
    ObjectClass* FindCurrentTarget() const;
    void SetShipTarget(ObjectClass* target) const;

    // _Score
    bool IsCandidate(const ShipClass& ship, ObjectClass& object) const;
    float ScoreTarget(const ShipClass& ship, ObjectClass& candidate, std::int32_t popularity) const;
    float GetDamageDoneBy(const ObjectClass& object) const;

    // _Telling
    void CallSetTargetFunctions(double deadline);
    void BeginTelling();

    ObjRef<ObjectGroup> targetGroup;
    ScriptRef targetGroupObject; // a group that a script has made lives only as long as its script object
    Owned<OSTEventHandler> eventHandler;

    OptionalText currentTarget;
    std::vector<Attacker> attackers;
    float updateTime = 0; // seconds until the next choice

    bool setsShipTarget = false;
    bool ignoresSensors = false;
    std::int32_t noTargetStatus = PS_NORMAL;             // while there is no candidate, but the ship has a target
    std::int32_t noTargetNoShipTargetStatus = PS_NORMAL; // while it has none either
    Factors factors;

    bool callsSetTargetFunctions = false;
    bool tellsOfNoTarget = false;
    std::vector<std::int32_t> additionalTrees;           // AI IDs of their roots
    OptionalText replacementModule, replacementFunction; // with both, this one function is called instead of the nodes
    bool isTelling = false;
    std::vector<std::int32_t> nodesToTell; // AI IDs, the next one last
};
