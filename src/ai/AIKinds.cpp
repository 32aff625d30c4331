/*
 * Maps node types, and the names of replaced script classes, to functions that create the matching
 * node. Both lookups search one constant table from the front and differ only in the field they
 * compare, so the first matching row wins.
 */
#include "ai/AIKinds.h"

#include "ai/BuilderAI.h"
#include "ai/ConditionalAI.h"
#include "ai/PlainAI.h"
#include "ai/PriorityListAI.h"
#include "ai/RandomAI.h"
#include "ai/SequenceAI.h"
#include "ai/preprocessors/AvoidObstacles.h"
#include "ai/preprocessors/ManagePower.h"
#include "ai/preprocessors/OptimizedFireScript.h"
#include "ai/preprocessors/OptimizedSelectTarget.h"

#include <algorithm>

// Gives the constructors one common signature, since the address of a constructor cannot be stored
// in a table.
template <class Node> static ArtificialIntelligence* Create(PhysicsObjectClass* owner, const char* name)
{
    return new Node(owner, name);
}

// AIType::NETWORK has no entry because it is never saved.
constexpr AIKind kinds[] = {
    {AIType::CONDITIONAL, Create<ConditionalAI>},
    {AIType::PLAIN, Create<PlainAI>},
    {AIType::PREPROCESSING, Create<PreprocessingAI>},
    {AIType::PRIORITY_LIST, Create<PriorityListAI>},
    {AIType::RANDOM, Create<RandomAI>},
    {AIType::SEQUENCE, Create<SequenceAI>},
    {AIType::BUILDER, Create<BuilderAI>},
    {AIType::AVOID_OBSTACLES, Create<AvoidObstacles>, "AvoidObstacles"},
    {AIType::FIRE_SCRIPT, Create<OptimizedFireScript>, "FireScript"},
    {AIType::SELECT_TARGET, Create<OptimizedSelectTarget>, "SelectTarget"},
    {AIType::MANAGE_POWER, Create<ManagePower>, "ManagePower"},
};

template <class Key> static const AIKind* FindBy(Key AIKind::* member, Key key)
{
    const AIKind* const found = std::ranges::find(kinds, key, member);
    return found != std::end(kinds) ? found : nullptr;
}

const AIKind* AIKinds::Find(AIType type) { return FindBy(&AIKind::type, type); }

const AIKind* AIKinds::FindReplacement(std::string_view scriptClass)
{
    // Kinds that replace no script class have an empty name, so an empty search would match the
    // first of them, CONDITIONAL.
    return scriptClass.empty() ? nullptr : FindBy(&AIKind::replacedClass, scriptClass);
}
