/*
 * Gives tests known art to measure by: each test places its own icons, while the glyphs from '!'
 * to '~' are 8 x 16 pixels, 'i' only 4 wide, a blank 4 and a tab stop 40.
 */
#pragma once

#include "tests/platform/TestFolder.h"
#include "tests/ui/UIProgram.h"

#include "engine/images/NiRawImageData.h"
#include "ui/drawing/RKFontGroup.h"

// The toolkit with a group of icons and a font. All is cut from one texture of 64 x 64 pixels.
class ArtProgram : public UIProgram {
protected:
    void SetUp() override
    {
        UIProgram::SetUp();
        NiRawImageData(NiRawImageData::FORMAT_RGBA, 64, 64).WritePng("art.png");
        // Comes before AddIconGroup, as the manager hands out no group whose name is not
        // registered. The group is filled here, not by a script.
        g_kIconManager.RegisterIconGroup("Art", "none", "none");
        art = new RKIconGroup("Art");
        art->LoadIconTexture("art.png");
        g_kIconManager.AddIconGroup(art);

        font = new RKFontGroup("Test", 16);
        font->LoadIconTexture("art.png");
        for (std::int32_t letter = '!'; letter <= '~'; ++letter)
            font->SetIconLocation(letter, 0, 0, 0, letter == 'i' ? 4 : 8, 16);
        font->SetIconLocation(WC_CURSOR, 0, 0, 0, 2, 16);
        font->SetSpaceWidth(4);
        font->SetTabWidth(40);
    }
    void TearDown() override
    {
        UIProgram::TearDown();
        g_kIconManager.ForgetAll();
    }

    TestFolder folder;
    RKIconGroup* art = nullptr;
    NiPointer<RKFontGroup> font;
};
