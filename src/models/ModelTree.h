#pragma once

#include "engine/scene/NiAVObject.h"

class NiImage;

// Recursive operations on a model: glow, texture replacement, private geometry. The traversal is pre-order, children in
// slot order. A null tree is ignored. Properties are replaced here, so call `UpdateProperties` afterwards.
//
// Parts are found with `GetObjectByName`, their controllers with `FindController`.

// The traversal itself.
template <class Function> void ForEachObject(NiAVObject* tree, const Function& function)
{
    if (!tree)
        return;
    function(*tree);
    for (std::size_t i = 0; i < tree->GetChildren().size(); ++i)
        ForEachObject(tree->GetChildren()[i], function);
}

NiMultiTextureProperty& GetOrAddMultiTexture(NiAVObject& object);

// Makes textured shapes glow by the alpha of their own texture. With a text, only those whose texture's file name
// contains it.
void ApplyGlowTextureInTree(NiAVObject* tree, const char* text = nullptr);
void RemoveGlowAlphaMapFromTree(NiAVObject* tree);

// Replaces every texture whose file name contains the text, except decals.
void ReplaceTextureInTree(NiAVObject* tree, NiImage* image, const char* text);

// Gives shapes a private copy of shared geometry, so that it can be changed. `force`: the root gets one even if it is
// not shared.
void UniquifyGeometryInTree(NiAVObject* tree, bool force = false);

void RemovePropertyFromTree(NiAVObject* tree, int type);

// The property of the first object of that name that has one.
NiProperty* GetPropertyOfNamedNode(NiAVObject* tree, const char* name, int type);
