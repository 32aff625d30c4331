/*
 * Checks when a space camera has dust around it and whether the dust moves along. The fixture
 * draws a small texture, puts it into an icon group and adds a camera to a set; the tests then
 * flip the switches, move the camera and look for particles under the set's effect root.
 */
#include "tests/platform/TestFolder.h"
#include "tests/world/WorldProgram.h"

#include "engine/images/NiRawImageData.h"
#include "ui/drawing/RKIconManager.h"
#include "world/cameras/SpaceCamera.h"

namespace {

class SpaceDust : public WorldProgram {
protected:
    SpaceDust()
    {
        NiRawImageData(NiRawImageData::FORMAT_RGBA, 4, 4).WritePng("dust.png");
        g_kIconManager.RegisterIconGroup("EffectTextures", "Never", "Called");
        RKIconGroup* const group = g_kIconManager.CreateIconGroup("EffectTextures");
        // The dust is switched on only after its icon is in place, as it doesn't appear without
        // the texture.
        group->SetIconLocation(10, group->LoadIconTexture("dust.png"), 0, 0, 4, 4);
        g_kIconManager.AddIconGroup(group);
        SpaceCamera::SetSpaceDustInGame(true);
        set.AddCameraToSet(camera, "Eye");
    }
    ~SpaceDust() override { g_kIconManager.DeleteIconGroup("EffectTextures"); }

    static NiParticles* GetDust(const SetClass& in)
    {
        // The tests take null for "no dust", so CountSpecksInView may only be called while there
        // is some.
        return NiDynamicCast<NiParticles>(in.GetEffectRoot()->GetChildAt(0));
    }
    int CountSpecksInView() const
    {
        return static_cast<int>(
            std::ranges::count_if(GetDust(set)->GetData()->GetVertices(), [this](const NiPoint3& speck) {
                float x, y;
                return camera->GetNiCamera()->WorldToScreen(speck, x, y);
            }));
    }

    // Members are made in this order and before the constructor's body, so the folder stands when
    // dust.png is written.
    TestFolder folder;
    SetClass& set = AddSet("Harbour");
    SpaceCamera* const camera = SpaceCamera::Create("Eye");
};

TEST_F(SpaceDust, FollowsOnlyTheCameraThatIsRendered)
{
    EXPECT_EQ(CountSpecksInView(), 60);
    // The camera leaves its 60 specks behind, as its set is not the rendered one; once it is, a
    // frame brings them all back into view.
    camera->SetTranslateXYZ(0, 500, 0);
    RunFrame();
    EXPECT_EQ(CountSpecksInView(), 0);
    g_kSetManager.MakeRenderedSet("Harbour");
    RunFrame();
    EXPECT_EQ(CountSpecksInView(), 60);
}

TEST_F(SpaceDust, NeedsBothSwitchesASetAndItsTexture)
{
    SpaceCamera::SetSpaceDustInGame(false);
    EXPECT_FALSE(GetDust(set));
    camera->SetSpaceDustForCamera(false);
    SpaceCamera::SetSpaceDustInGame(true);
    EXPECT_FALSE(GetDust(set));
    camera->SetSpaceDustForCamera(true);
    EXPECT_TRUE(GetDust(set));

    SetClass& lane = AddSet("Lane");
    lane.AddCameraToSet(camera, "Eye");
    EXPECT_TRUE(!GetDust(set) && GetDust(lane));

    // Without its icon the dust can't be made when the camera enters a set again, and the switch
    // for the whole game goes off too.
    g_kIconManager.GetIconGroup("EffectTextures")->Reset();
    set.AddCameraToSet(camera, "Eye");
    EXPECT_FALSE(GetDust(set) || SpaceCamera::IsSpaceDustEnabledInGame());
}

} // namespace
