#pragma once

#include "framework/actions/RKCondition.h"
#include "framework/objects/ObjRef.h"

#include <cstdint>
#include <vector>

// An observer of conditions. It is the second base class of an object, which includes it in its own `Fields`.
class RKConditionHandler {
public:
    static constexpr ClassRecord ms_RTTI{{"RKConditionHandler", nullptr}};

    RKConditionHandler() = default;
    virtual ~RKConditionHandler();
    RKConditionHandler(const RKConditionHandler&) = delete;
    RKConditionHandler& operator=(const RKConditionHandler&) = delete;

    virtual void ConditionChanged(RKCondition* /*condition*/) {}
    virtual void AddCondition(RKCondition* condition);
    virtual void RemoveCondition(RKCondition* condition); // removes every occurrence

    void Fields(Record& record);

protected:
    using Conditions = std::vector<ObjRef<RKCondition>>;
    const Conditions& GetConditions() const { return conditions; } // in the order in which they were added
    std::uint32_t GetCombination() const;                          // bit i: whether the i-th one is true

private:
    friend class RKCondition;

    void LetGo();

    Conditions conditions;
    Conditions subscriptions; // all that point to this handler, including those that a script connected with AddHandler
};
