#pragma once

#include "engine/scene/NiNode.h"

class NiSkinController;

// A node that bends the skins of shapes.
class NiBone : public NiNode {
    NI_CLASS(NiBone, NiNode)

    ~NiBone() override;

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;

protected:
    void OnMoved() override;

private:
    friend class NiSkinController;
    std::vector<NiSkinController*> skins; // once for each place that this bone has in them
};
