#pragma once

#include "engine/scene/NiAVObject.h"

class NiImage;

// What is done to a model from its top down: lamps, textures, geometry of its own. The walk takes an object, then its
// children in slot order. A null tree does nothing. Properties change hands here: call `UpdateProperties` afterwards.
//
// Parts are found with `GetObjectByName`, their controllers with `FindController`.

// The walk itself.
template <class Function> void ForEachObject(NiAVObject* tree, const Function& function)
{
    if (!tree)
        return;
    function(*tree);
    for (std::size_t i = 0; i < tree->GetChildren().size(); ++i)
        ForEachObject(tree->GetChildren()[i], function);
}

// Makes textured parts shine by the alpha of their own image. With a text, only those whose image's file name has it.
void ApplyGlowTextureInTree(NiAVObject* tree, const char* text = nullptr);
void RemoveGlowAlphaMapFromTree(NiAVObject* tree);

// Puts the image wherever one stands whose file name has the text; decals keep theirs.
void ReplaceTextureInTree(NiAVObject* tree, NiImage* image, const char* text);

// Gives shapes their own copy of the geometry that they share with others, so that it can be changed. `force`: the top
// gets one even when nobody shares it.
void UniquifyGeometryInTree(NiAVObject* tree, bool force = false);

void RemovePropertyFromTree(NiAVObject* tree, int type);
void ResetGeometryRevisionInTree(NiAVObject* tree); // all of it is uploaded again

// The property of the first object of that name that has one.
NiProperty* GetPropertyOfNamedNode(NiAVObject* tree, const char* name, int type);
