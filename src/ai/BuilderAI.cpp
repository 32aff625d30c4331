/*
 * Builds a tree of AIs block by block by calling functions of a script module. Each step takes
 * block names off the front of a queue, calls the block's function with the ship, the AIs of
 * earlier blocks and stored script objects, and remembers the resulting AI by its ID. When the
 * queue runs empty, the last AI becomes the contained one and the tables are emptied. Until then
 * finished parts may have no holder, so the destructor and the recording code find them through
 * those IDs.
 */
#include "ai/BuilderAI.h"

#include "framework/objects/Record.h"
#include "script/PyEmbed_State.h"
#include "world/objects/PhysicsObjectClass.h"

#include <algorithm>
#include <limits>

BuilderAI::BuilderAI(PhysicsObjectClass* owner_, const char* name_, std::string moduleName_)
    : PreprocessingAI(owner_, name_), moduleName(std::move(moduleName_))
{}

BuilderAI::~BuilderAI()
{
    for (ArtificialIntelligence* tree : GetLooseTrees())
        tree->Destroy();
}

void BuilderAI::AddAIBlock(const std::string& block, const std::string& function)
{
    // Adding a name again resets its entry, including the built ID, and queues the name once more.
    blocks[block] = {function, {}, {}};
    pendingBlocks.push_back(block);
}

void BuilderAI::AddDependency(const std::string& block, const std::string& earlierBlock)
{
    if (Block* const found = blocks.Find(block))
        found->dependencies.push_back(earlierBlock);
}

void BuilderAI::AddDependencyObject(const std::string& block, const std::string& objectName, ScriptRef object)
{
    if (Block* const found = blocks.Find(block)) {
        found->objectNames.push_back(objectName);
        // Blocks that use the same object name share the latest object. The swap moves a replaced
        // object into the parameter, so it is released only after the new entry is in place.
        std::swap(objects[objectName], object);
    }
}

BuilderAI::PreprocessStatus BuilderAI::Preprocess(double deadline)
{
    if (!HasBlocksToBuild()) {
        if (!contained)
            return PS_DONE;
        if (!BeginStep())
            return lastStatus;
        nextUpdateTime = std::numeric_limits<float>::max();
        return PS_NORMAL;
    }
    // The time is checked after a block, so a call builds at least one block and does not
    // interrupt it. With a deadline of 5 and blocks ending at 3 and 7, both are built and the loop
    // stops at 7.
    do {
        // The name leaves the queue before the script runs, since a block added meanwhile could
        // move the strings of the vector.
        const std::string blockName = std::move(pendingBlocks.front());
        pendingBlocks.erase(pendingBlocks.begin());
        ArtificialIntelligence* const node = BuildBlock(blockName);
        if (!node)
            return PS_DONE;
        // The script may have queued more blocks or destroyed this builder, so both are checked
        // after the build.
        if (pendingBlocks.empty() && !IsDestroyed()) {
            SetContainedAI(node);
            blocks.Clear();
            const auto released = std::exchange(objects, {}); // finalizers must not find the table half cleared
        }
    } while (HasBlocksToBuild() && gameClock.GetTimeSinceFrameStart() < deadline);
    return PS_SKIP_ACTIVE;
}

// Returns null if the block fails.
ArtificialIntelligence* BuilderAI::BuildBlock(const std::string& blockName)
{
    const Block* const block = blocks.Find(blockName);
    const auto arguments = block ? CollectArguments(*block) : std::nullopt;
    if (!arguments)
        return nullptr;
    const ScriptRef tuple = ScriptCalls::ToScript(ScriptCalls::Pack(*arguments));
    const ScriptRef result = PyEmbed_CallFunction<ScriptRef>(moduleName, block->function, ScriptRest{tuple.Get()});
    ArtificialIntelligence* node = ScriptCalls::Result<ArtificialIntelligence*>(result).value_or(nullptr);
    // A tree that holds this builder is refused, because containing it would close a loop.
    if (!node || node->IsDestroyed() || node->Contains(*this))
        return nullptr;
    node = node->Optimize();
    // Looked up afresh, since the scripts called above may have changed the table.
    blocks[blockName].builtID = node->GetID();
    return node;
}

// Returns nothing if a dependency is missing or has not been built.
std::optional<std::vector<ScriptRef>> BuilderAI::CollectArguments(const Block& block)
{
    std::vector<ScriptRef> arguments{ScriptCalls::ToScript(ScriptCalls::Pack(GetObject()))};
    for (const std::string& dependency : block.dependencies) {
        const Block* const earlier = blocks.Find(dependency);
        // Blocks keep an ID instead of a pointer, because an AI can be gone by the time a later
        // block asks for it.
        ArtificialIntelligence* const node = earlier ? GetAIByID(earlier->builtID) : nullptr;
        if (!node)
            return {};
        arguments.push_back(node->CreateScriptObject());
    }
    for (const std::string& objectName : block.objectNames) {
        const ScriptRef* const object = objects.Find(objectName);
        if (!object)
            return {};
        arguments.push_back(*object);
    }
    return arguments;
}

// The parts of an unfinished tree that only this builder knows of: the roots above its blocks' AIs, each once, except
// for those that a script has meanwhile given to the scheduler.
std::vector<ArtificialIntelligence*> BuilderAI::GetLooseTrees() const
{
    std::vector<ArtificialIntelligence*> trees;
    for (const auto& [blockName, block] : blocks) {
        ArtificialIntelligence* const node = GetAIByID(block.builtID);
        ArtificialIntelligence* const root = node ? &node->GetRoot() : nullptr;
        // If block C adopted the AIs of A and B, all three lead to the same root, which the search
        // lets in once.
        if (root && !root->HasHolder() && !root->Contains(*this) && std::ranges::find(trees, root) == trees.end())
            trees.push_back(root);
    }
    return trees;
}

void BuilderAI::Fields(Record& record)
{
    const auto textField = [&](std::string& text) { record.Text(text); };
    PreprocessingAI::Fields(record);
    record.Text(moduleName);
    record.List(pendingBlocks, textField, 4);
    record.Map(blocks, [&](Block& block) {
        record.Text(block.function);
        record.Values(block.builtID);
        record.List(block.dependencies, textField, 4);
        record.List(block.objectNames, textField, 4);
    });
    record.Map(objects, [&](ScriptRef& object) { PyEmbed_Field(record, object); }, 0);

    // The blocks record only IDs, so the trees behind them are recorded here. The pointers need
    // not be kept, as they can be found again by ID.
    std::vector<ArtificialIntelligence*> trees = GetLooseTrees();
    record.List(trees, [&](ArtificialIntelligence*& tree) { TreeFields(record, tree); });
}
