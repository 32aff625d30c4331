#pragma once

#include "ai/ArtificialIntelligence.h"
#include "script/binding/Bindings.h"

// What the binding tables of AI nodes share.
namespace Bindings {

// Takes the place of `scriptClass`: a script's `delete_` must go through ArtificialIntelligence::Destroy.
template <class Node> constexpr ScriptClass aiNodeClass(std::span<const ScriptFunction> functions)
{
    return {&Node::ms_RTTI, functions, [](void* node) { static_cast<Node*>(node)->Destroy(); }, nullptr, nullptr};
}

// Nodes are returned as instances of their own class, because scripts have no casts for them.
inline ScriptRef ScriptObjectOf(ArtificialIntelligence* node)
{
    return node ? node->CreateScriptObject() : ScriptRef();
}

} // namespace Bindings
