/*
 * Keeps the skins listed in a bone informed when it moves or is destroyed.
 */
#include "engine/NiBone.h"

#include "engine/NiCloneMap.h"
#include "engine/NiSkinController.h"

NiBone::~NiBone()
{
    // Runs until `skins` is empty, so `Forget` has to take an entry out of it.
    while (!skins.empty())
        skins.back()->Forget(*this);
}

void NiBone::OnMoved()
{
    for (NiSkinController* skin : skins)
        skin->OnBoneMoved();
}

NI_CREATE_CLONE(NiBone)
