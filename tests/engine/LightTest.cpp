/*
 * Checks which lights reach which nodes, and how the links between them follow detaching,
 * destruction and cloning. LitNode keeps the effect state it is handed during an update, so a test
 * can compare its lights at any later moment. Attaching or detaching does not change that state by
 * itself; an update has to pass it down first.
 */
#include "engine/scene/NiLight.h"
#include "engine/scene/NiNode.h"

#include <gtest/gtest.h>

namespace {

using Lights = std::vector<NiLight*>;

class LitNode : public NiNode {
    NI_CLASS(LitNode, NiNode)

    void SetEffects(NiEffectState& state) override { effects = &state; }
    // Before the first update there is no state, which counts as no lights.
    Lights Reaching() const { return effects ? effects->GetLights() : Lights(); }

    NiPointer<NiEffectState> effects;
};

TEST(Light, LightsTheDescendantsOfItsNodes)
{
    const NiPointer<NiNode> root = new NiNode;
    const NiPointer<LitNode> ship = new LitNode, turret = new LitNode, other = new LitNode;
    root->AttachChild(ship), root->AttachChild(other), ship->AttachChild(turret);
    const NiPointer<NiLight> sun = new NiDirectionalLight, lamp = new NiPointLight;
    NiPointer<NiLight> flash = new NiPointLight;
    sun->AttachAffectedNode(root), lamp->AttachAffectedNode(ship), flash->AttachAffectedNode(turret);
    lamp->AttachAffectedNode(turret), lamp->AttachAffectedNode(turret);
    EXPECT_EQ(turret->Reaching(), Lights());
    root->UpdateEffects();
    EXPECT_EQ(turret->Reaching(), Lights({flash, lamp, sun})); // nearest first, each once
    EXPECT_EQ(ship->Reaching(), Lights({lamp, sun}));
    EXPECT_EQ(other->Reaching(), Lights({sun}));

    // The stored states still list the sun. Updating the turret renews its own state only, so
    // `other` keeps the sun even afterwards.
    sun->DetachAffectedNode(root);
    EXPECT_EQ(other->Reaching(), Lights({sun}));
    turret->UpdateProperties();
    EXPECT_EQ(other->Reaching(), Lights({sun}));
    EXPECT_EQ(turret->Reaching(), Lights({flash, lamp}));

    flash = nullptr; // a light that is gone leaves at once
    EXPECT_EQ(turret->Reaching(), Lights({lamp}));
    EXPECT_EQ(turret->GetLights(), Lights({lamp}));
    root->DetachChild(ship);
    {
        // The node dies at the end of this block and has to vanish from the lamp's list by itself.
        // The ship stays in it, though it has left the tree.
        LitNode gone;
        lamp->AttachAffectedNode(&gone);
    }
    EXPECT_EQ(lamp->GetAffectedNodes(), std::vector<NiAVObject*>({ship, turret}));
}

TEST(Light, ClonedWithItsNodes)
{
    const NiPointer<NiNode> root = new NiNode, node = new NiNode, outside = new NiNode;
    const NiPointer<NiSpotLight> light = new NiSpotLight;
    root->AttachChild(node), root->AttachChild(light);
    // One node lies outside the cloned tree and one inside: the copy must keep the first and swap
    // the second for its clone, in the same order.
    light->AttachAffectedNode(outside), light->AttachAffectedNode(node);
    light->SetAngle(0.3f), light->SetAttenuation(1, 2, 3), light->SetDimmer(0.5f);
    const NiPointer<NiObject> clone = root->Clone();
    const auto& children = static_cast<NiNode&>(*clone).GetChildren();
    const auto* const copy = NiDynamicCast<NiSpotLight>(children[1].Get());
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->GetAffectedNodes(), std::vector<NiAVObject*>({outside, children[0]}));
    EXPECT_EQ(copy->GetAngle(), 0.3f);
    EXPECT_EQ(copy->GetQuadratic(), 3);
    EXPECT_EQ(copy->GetDimmer(), 0.5f);
    EXPECT_EQ(light->GetAffectedNodes(), std::vector<NiAVObject*>({outside, node}));
}

} // namespace
