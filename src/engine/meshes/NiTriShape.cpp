/*
 * Chooses between the plain mesh and the skinned one: with an NiSkinController attached, both the
 * shown data and the world bound come from it.
 */
#include "engine/meshes/NiTriShape.h"

#include "engine/animation/NiSkinController.h"
#include "engine/objects/NiCloneMap.h"

const NiTriShapeData* NiTriShape::GetShownData()
{
    NiSkinController* const skin = FindController<NiSkinController>();
    return skin ? skin->GetBentData() : GetData();
}

NiBound NiTriShape::ComputeWorldBound() const
{
    const NiSkinController* const skin = FindController<NiSkinController>();
    return skin ? skin->ComputeWorldBound() : NiGeometry::ComputeWorldBound();
}

NI_CREATE_CLONE(NiTriShape)
