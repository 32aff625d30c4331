/*
 * Keeps the table of living behaviour tree nodes and implements their destruction, their links and
 * their saved form. A node enters the table in its constructor and leaves it, with its subtree, as
 * soon as it is destroyed. Its memory then waits in a shared list until the outermost AICallScope
 * ends. Loading constructs nodes in the same way, under provisional IDs that are then replaced by
 * the saved ones.
 */
#include "ai/ArtificialIntelligence.h"

#include "ai/AIKinds.h"
#include "ai/AIScheduler.h"
#include "ai/PreprocessingAI.h"
#include "ai/ScriptDictionary.h"
#include "engine/objects/FlatTable.h"
#include "engine/objects/LivingAddresses.h"
#include "framework/objects/Record.h"
#include "script/PyEmbed.h"
#include "script/PyEmbed_State.h"
#include "ships/ShipClass.h"

#include <algorithm>
#include <limits>

// A damaged saved game must not be able to overflow the stack.
constexpr int MAX_LOADED_DEPTH = 500;

static FlatTable<ArtificialIntelligence*> nodesByID;
static std::int32_t nextID = 1;
static std::vector<ArtificialIntelligence*> retiredNodes; // the tops of destroyed subtrees that wait to be freed

// The step through the unsigned type keeps a negative ID from being sign-extended to a 64-bit key.
static std::uintptr_t KeyOf(std::int32_t id) { return static_cast<std::uint32_t>(id); }

static std::int32_t TakeFreeID()
{
    std::int32_t id;
    do {
        id = nextID;
        // After 2147483647 the counter returns to 1, so 0 and negative numbers are never given
        // out. The loop then passes over IDs still in use: with 7 and 8 taken, a counter at 7
        // yields 9 and stays at 10.
        nextID = id < std::numeric_limits<std::int32_t>::max() ? id + 1 : 1;
    } while (nodesByID.Find(KeyOf(id)));
    return id;
}

static const NiRTTI* ClassOfNode(const void* address)
{
    return &static_cast<const ArtificialIntelligence*>(address)->GetRTTI();
}

// -- Lifetime ---------------------------------------------------------------------------------------------------------

ArtificialIntelligence::ArtificialIntelligence(PhysicsObjectClass* owner_, const char* name_)
    : owner(owner_), id(TakeFreeID()), name(name_)
{
    nodesByID.Set(KeyOf(id), this);
    // Registers a function instead of the class itself, because a virtual call in this constructor
    // would still give the base class.
    LivingAddresses::Add(this, ClassOfNode);
}

void ArtificialIntelligence::Destroy()
{
    if (isDestroyed)
        return;
    const AICallScope call;
    Retire(); // first, so that the scripts that are told of the end cannot give the node a new holder
    LeaveHolder();
}

void ArtificialIntelligence::DestroyAll()
{
    const AICallScope call;
    // The roots are collected first, because destroying them changes the table. Sorting makes the
    // order independent of the table's layout. If scripts destroy a later root meanwhile, the call
    // scope keeps its pointer valid and the second Destroy does nothing.
    std::vector<ArtificialIntelligence*> roots;
    for (const auto& entry : nodesByID.GetEntries())
        if (entry.key && !entry.value->parent)
            roots.push_back(entry.value);
    std::ranges::sort(roots, {}, &ArtificialIntelligence::id);
    for (ArtificialIntelligence* root : roots)
        root->Destroy();
}

// The caller holds an AICallScope.
void ArtificialIntelligence::Retire()
{
    MarkDestroyed();
    // Queued even if the node was already marked, as the children of a destroyed node are when
    // that is freed.
    retiredNodes.push_back(this);
    AICallScope::hasRetiredNodes = true;
}

void ArtificialIntelligence::MarkDestroyed()
{
    if (std::exchange(isDestroyed, true))
        return;
    // From here on GetAIByID no longer finds the node, although its memory still exists.
    nodesByID.Remove(KeyOf(id));
    for (std::int32_t i = 0; ArtificialIntelligence* child = GetChild(i); ++i)
        child->MarkDestroyed();
}

// Freeing a node retires its children, and the finalizers of its scripts may retire further nodes.
void ArtificialIntelligence::FreeRetired()
{
    // The node is taken off the list before it is deleted, because the deletion can append to the
    // list. AICallScope lowers its depth only after this function, so scopes opened by finalizers
    // are nested ones and do not start a second pass.
    while (!retiredNodes.empty()) {
        ArtificialIntelligence* const node = retiredNodes.back();
        retiredNodes.pop_back();
        LivingAddresses::Remove(node);
        delete node;
    }
    AICallScope::hasRetiredNodes = false;
}

// -- Identity ---------------------------------------------------------------------------------------------------------

ArtificialIntelligence* ArtificialIntelligence::GetAIByID(std::int32_t id)
{
    ArtificialIntelligence* const* node = nodesByID.Find(KeyOf(id));
    return node ? *node : nullptr;
}

std::size_t ArtificialIntelligence::GetNodeCount() { return nodesByID.GetCount(); }

bool ArtificialIntelligence::IsAIType(AIType type) const
{
    return type == AIType::PREPROCESSING ? GetRTTI().IsKindOf(PreprocessingAI::ms_RTTI) : type == GetAIType();
}

PhysicsObjectClass* ArtificialIntelligence::GetObject() const { return owner; }
ShipClass* ArtificialIntelligence::GetShip() const { return Cast<ShipClass>(owner.Get()); }
void ArtificialIntelligence::SetObject(PhysicsObjectClass* object) { owner = object; }

ScriptRef ArtificialIntelligence::CreateScriptObject()
{
    ScriptCalls::Argument node{{ScriptKind::OBJECT, &GetRTTI()}, {}};
    node.value.object = this;
    return ScriptCalls::ToScript(node);
}

// -- The tree ---------------------------------------------------------------------------------------------------------

ArtificialIntelligence& ArtificialIntelligence::GetRoot() { return parent ? parent->GetRoot() : *this; }

bool ArtificialIntelligence::Contains(const ArtificialIntelligence& node) const
{
    // Climbs from the given node towards its root, so the cost depends on the depth and not on the
    // size of the subtree.
    return &node == this || (node.parent && Contains(*node.parent));
}

void ArtificialIntelligence::LeaveHolder()
{
    // Stopping the node can run scripts that destroy it, so the scope keeps it in memory until
    // this returns. A node without a holder is left as it is.
    const AICallScope call;
    if (parent)
        parent->ReleaseChild(*this);
    else if (isScheduled)
        AIScheduler::Get().RemoveAI(*this, false);
}

void ArtificialIntelligence::GetAllAIsInTree(std::vector<ArtificialIntelligence*>& nodes)
{
    nodes.push_back(this);
    for (std::int32_t i = 0; ArtificialIntelligence* child = GetChild(i); ++i)
        child->GetAllAIsInTree(nodes);
}

void ArtificialIntelligence::GetFocusAIs(std::vector<ArtificialIntelligence*>& nodes)
{
    if (hasFocus)
        nodes.push_back(this);
    // A child without the focus is skipped together with everything below it.
    for (std::int32_t i = 0; ArtificialIntelligence* child = GetChild(i); ++i)
        if (child->hasFocus)
            child->GetFocusAIs(nodes);
}

// -- Running ----------------------------------------------------------------------------------------------------------

void ArtificialIntelligence::Stop()
{
    TakeFocus();
    Deactivate();
}

bool ArtificialIntelligence::IsInterruptable() const
{
    // Follows the current children down from an active node, and a single false flag on that path
    // decides. An inactive node answers for itself alone.
    const ArtificialIntelligence* const child = isActive ? GetCurrentChild() : nullptr;
    return isInterruptable && (!child || child->IsInterruptable());
}

// -- External functions -----------------------------------------------------------------------------------------------

void ArtificialIntelligence::RegisterExternalFunction(const std::string& function, ScriptRef description)
{
    // The swap leaves the old description in the parameter, so it is released only after the map
    // holds the new one.
    std::swap(externalFunctions[function], description);
}

void ArtificialIntelligence::UnregisterExternalFunction(const std::string& function)
{
    // The description is released only after it has left the map, because that can run a finalizer.
    const auto removed = externalFunctions.extract(function);
}

OptionalText ArtificialIntelligence::FindExternalMethod(const std::string& function) const
{
    const auto found = externalFunctions.find(function);
    return found != externalFunctions.end() ? ScriptDictionary::GetText(found->second, "Name") : OptionalText();
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void ArtificialIntelligence::TreeFields(Record& record, ArtificialIntelligence*& node)
{
    if (record.IsLoading()) {
        node = LoadAI(record);
        return;
    }
    // The type goes ahead of the fields, because LoadAI must know which class to create before it
    // can read them.
    AIType type = node->GetAIType();
    record.Values(type);
    node->Fields(record);
}

ArtificialIntelligence* ArtificialIntelligence::LoadAI(Record& record)
{
    // Counts the nested calls that arise when a node's fields contain further nodes. With the
    // limit of 500, the levels 0 to 499 load and the next one fails the record.
    static int depth = 0;
    AIType type{};
    record.Values(type);
    const AIKind* const kind = AIKinds::Find(type);
    if (!kind || !record.IsOk() || depth >= MAX_LOADED_DEPTH) {
        record.Fail();
        return nullptr;
    }
    ArtificialIntelligence* const node = kind->create(nullptr, nullptr);
    ++depth;
    node->Fields(record);
    --depth;
    if (record.IsOk())
        return node;
    // Also disposes of the children that were read before the failure.
    node->Destroy();
    return nullptr;
}

void ArtificialIntelligence::Fields(Record& record)
{
    // The order of these calls is the layout of the saved game. The parent and `isScheduled` are
    // not recorded here.
    record.Ref(owner);
    record.TextOrNull(name);
    ExternalFunctionFields(record);
    record.Values(isActive, hasFocus, isPaused, isInterruptable);
    IDFields(record);
}

void ArtificialIntelligence::ExternalFunctionFields(Record& record)
{
    // Works on a copy, because the keys of a map are constant and could not be filled in by
    // loading.
    std::vector<std::pair<std::string, ScriptRef>> functions(externalFunctions.begin(), externalFunctions.end());
    record.List(functions, [&](auto& function) {
        record.Text(function.first);
        PyEmbed_Field(record, function.second);
    });
    if (record.IsLoading())
        externalFunctions = {functions.begin(), functions.end()};
}

// Every record carries the ID counter, so that the nodes made after a load get the IDs that they would have got
// without.
void ArtificialIntelligence::IDFields(Record& record)
{
    std::int32_t savedID = id, savedNextID = nextID;
    record.Values(savedID, savedNextID);
    if (!record.IsLoading())
        return;
    // A saved ID must be positive, below the saved counter and not in use by another node. For
    // example, a node built as 12 that reads ID 40 and counter 41 moves to 40, and the counter
    // becomes 41; ID 41 with counter 41 is refused.
    if (savedID <= 0 || savedID >= savedNextID || (savedID != id && GetAIByID(savedID)))
        return record.Fail();
    // The old entry has to go while `id` still holds its key.
    nodesByID.Remove(KeyOf(id));
    id = savedID;
    nextID = savedNextID;
    nodesByID.Set(KeyOf(id), this);
}
