#pragma once

#include "engine/scene/NiNode.h"

class NiSkinController;

// A node that skins are bound to.
class NiBone : public NiNode {
    NI_CLASS(NiBone, NiNode)

    ~NiBone() override;

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;

protected:
    void OnMoved() override;

private:
    friend class NiSkinController;
    std::vector<NiSkinController*> skins; // once for each influence that this bone has in them
};
