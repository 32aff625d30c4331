/*
 * Reports each move of a bone to its skins and unbinds them when it is destroyed.
 */
#include "engine/scene/NiBone.h"

#include "engine/animation/NiSkinController.h"
#include "engine/objects/NiCloneMap.h"

NiBone::~NiBone()
{
    while (!skins.empty())
        skins.back()->Forget(*this);
}

void NiBone::OnMoved()
{
    for (NiSkinController* skin : skins)
        skin->OnBoneMoved();
}

NI_CREATE_CLONE(NiBone)
