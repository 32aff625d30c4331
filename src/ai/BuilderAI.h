#pragma once

#include "ai/PreprocessingAI.h"
#include "framework/containers/HashMap.h"

// Builds a large tree over several frames, so that giving an AI to a ship does not cause a hitch.
//
// The tree is described as blocks, which are built in the order in which they were added. A block is a function of the
// builder's module that returns one AI:
//
//   def BuildPatrol(ship, *aisOfItsDependencies, *itsDependencyObjects)
//
// The AI of the last block becomes the contained AI. If that block fails, or if there are no blocks, the builder is
// done.
class BuilderAI final : public PreprocessingAI {
    NI_CLASS(BuilderAI, PreprocessingAI)
    BuilderAI(PhysicsObjectClass* owner_, const char* name_, std::string moduleName_ = {});
    AIType GetAIType() const override { return AIType::BUILDER; }

    void AddAIBlock(const std::string& block, const std::string& function);
    // Both do nothing if the block does not exist.
    void AddDependency(const std::string& block, const std::string& earlierBlock);
    void AddDependencyObject(const std::string& block, const std::string& objectName, ScriptRef object);

    bool HasBlocksToBuild() const { return !pendingBlocks.empty() && !contained && !IsDestroyed(); }

private:
    struct Block {
        std::string function;
        std::vector<std::string> dependencies;
        std::vector<std::string> objectNames;
        std::int32_t builtID = 0; // of its AI, which later blocks adopt
    };

    ~BuilderAI() override;

    PreprocessStatus Preprocess(double deadline) override;
    ArtificialIntelligence* BuildBlock(const std::string& blockName);
    std::optional<std::vector<ScriptRef>> CollectArguments(const Block& block);
    std::vector<ArtificialIntelligence*> GetLooseTrees() const;

    void Fields(Record& record) override;

    std::string moduleName;
    std::vector<std::string> pendingBlocks;
    HashMap<std::string, Block> blocks;
    HashMap<std::string, ScriptRef> objects;
};
