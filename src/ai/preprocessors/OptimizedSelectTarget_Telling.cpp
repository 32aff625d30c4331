#include "ai/preprocessors/OptimizedSelectTarget.h"

constexpr int MIN_NODES_TOLD = 10; // per update, so that slow frames cannot stall the ship

void OptimizedSelectTarget::AddSetTargetTree(const ArtificialIntelligence* root)
{
    if (root)
        additionalTrees.push_back(root->GetID());
}

// A large tree is told over several updates, during which the contained AI does not run.
void OptimizedSelectTarget::CallSetTargetFunctions(double deadline)
{
    const bool hasReplacement = replacementModule && replacementFunction;
    const bool isWanted = callsSetTargetFunctions && (currentTarget || tellsOfNoTarget);
    if (!isWanted || hasReplacement) {
        isTelling = false;
        if (isWanted)
            PyEmbed_CallFunction(*replacementModule, *replacementFunction, currentTarget.Get());
        return;
    }

    if (!isTelling)
        BeginTelling();
    const ScriptRef targetName = ScriptCalls::ToScript(ScriptCalls::Pack(currentTarget.Get()));
    for (int told = 0; !nodesToTell.empty(); ++told) {
        if (told >= MIN_NODES_TOLD && gameClock.GetTimeSinceFrameStart() > deadline)
            return;
        ArtificialIntelligence* const node = GetAIByID(nodesToTell.back());
        nodesToTell.pop_back();
        if (node)
            node->CallExternalFunction("SetTarget", targetName);
    }
    isTelling = false;
    ForceDormantStatus(FDS_NORMAL);
}

void OptimizedSelectTarget::BeginTelling()
{
    std::vector<ArtificialIntelligence*> nodes;
    if (contained)
        contained->GetAllAIsInTree(nodes);
    for (const std::int32_t rootID : additionalTrees)
        if (ArtificialIntelligence* const root = GetAIByID(rootID))
            root->GetAllAIsInTree(nodes);
    nodesToTell.clear();
    for (auto node = nodes.rbegin(); node != nodes.rend(); ++node)
        nodesToTell.push_back((*node)->GetID());

    isTelling = true;
    ForceDormantStatus(FDS_FALSE); // a priority list must keep updating this node until all have been told
    updateTime = 0;
}
