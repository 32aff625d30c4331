/*
 * Checks which picture file an image manager picks for each level of detail, the values of the
 * colour ramps, and the functions that change textures and geometry throughout a scene tree. The
 * pictures are written by the tests themselves, and their different widths tell which file was
 * read. The tree test builds its ship by hand and needs no files.
 */
#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiNode.h"
#include "models/ColorRamp.h"
#include "models/ImageManagerClass.h"
#include "models/ModelTree.h"
#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "tests/platform/TestFolder.h"

#include <gtest/gtest.h>

namespace {

// A Targa file of one colour.
void WritePicture(const std::string& name, int width)
{
    // An uncompressed Targa file has a header of 18 bytes, here with type 2 and 24 bits for each
    // pixel. Only the low bytes of width and height are set, so the width must stay below 256.
    std::string file(18, '\0');
    file[2] = 2, file[16] = 24;
    file[12] = static_cast<char>(width), file[14] = static_cast<char>(width);
    CreateFolders(name.substr(0, name.rfind('/')));
    ASSERT_TRUE(ReplaceFile(name, file + std::string(static_cast<std::size_t>(width * width * 3), 'x')));
}

TEST(ImageManager, TakesTheDetailThatIsAskedForAndKeepsIt)
{
    TestFolder folder;
    WritePicture("art/High/sky.tga", 64);
    WritePicture("art/Low/sky.tga", 16);
    WritePicture("art/sky.tga", 32);
    ImageManagerClass images;
    EXPECT_EQ(images.FindDetailPath("sky.tga"), "High/sky.tga");
    // With false the manager only looks among the images it already has, although the file is
    // there.
    EXPECT_FALSE(images.GetImage("art/sky.tga", false));
    const NiPointer<NiImage> high = images.GetImage("art/sky.tga");
    ASSERT_TRUE(high);
    EXPECT_EQ(high->GetWidth(), 64);
    EXPECT_EQ(high->GetFileName(), "art/High/sky.tga");

    images.SetImageDetail(ImageManagerClass::LOW);
    // An image that is already held stays in use after a change of detail; FreeAll makes the next
    // call read again.
    EXPECT_EQ(images.GetImage("art/sky.tga"), high);
    images.FreeAll();
    EXPECT_EQ(images.GetImage("art/sky.tga")->GetWidth(), 16);
    images.FreeAll();
    images.SetImageDetail(ImageManagerClass::MEDIUM); // has no such file: the plain one
    EXPECT_EQ(images.GetImage("art/sky.tga")->GetFileName(), "art/sky.tga");
    EXPECT_FALSE(images.GetImage("art/earth.tga"));
    EXPECT_FALSE(images.GetImage(nullptr));

    // What is no image is passed over, and read again by the next call.
    images.SetImageDetail(ImageManagerClass::LOW);
    for (const char* name : {"art/Low/moon.tga", "art/moon.tga"})
        ASSERT_TRUE(ReplaceFile(name, "The moon goes here."));
    EXPECT_FALSE(images.GetImage("art/moon.tga"));
    WritePicture("art/moon.tga", 32);
    EXPECT_TRUE(images.GetImage("art/moon.tga"));
}

TEST(ColorRamp, GoesFromBlackToWhite)
{
    for (int i = 0; i < 256; ++i)
        EXPECT_EQ(BuildGammaRamp(1)[static_cast<std::size_t>(i)], i);
    // Half of 255 is 127.5, which is cut, not rounded.
    EXPECT_EQ(BuildBrightnessRamp(0.5f)[255], 127);
    // A gamma of 2 takes the square root: 64 / 255 is about 0.25, its root 0.5, which gives about
    // 127.
    EXPECT_GT(BuildGammaRamp(2)[64], 120);
    // Gammas that would divide by zero or turn the curve round have to end in black.
    for (const float dark : {0.0f, -1.0f, 1e-6f})
        EXPECT_EQ(BuildGammaRamp(dark)[254], 0) << dark;
}

TEST(ModelTree, WindowsShineByTheImageOfTheirOwnShape)
{
    const NiPointer<NiNode> ship = new NiNode;
    const NiPointer<NiTriShape> hull = new NiTriShape({{{}, {}, {}}, {}, {}, {}}, {{{0, 1, 2}}}),
                                glass = new NiTriShape;
    ship->AttachChild(hull), ship->AttachChild(glass);
    const NiPointer<NiImage> skin = new NiImage("ships/High/hull_glow.tga"), other = new NiImage("other.tga");
    hull->AttachProperty(new NiTextureProperty(skin));
    glass->AttachProperty(new NiTextureProperty(other));

    ApplyGlowTextureInTree(ship, "_glow");
    // The second call must not add another property, so two remain: the texture and the
    // multitexture.
    ApplyGlowTextureInTree(ship, "_glow");
    ASSERT_TRUE(hull->GetProperty<NiMultiTextureProperty>());
    EXPECT_EQ(hull->GetProperties().size(), 2u);
    EXPECT_FALSE(glass->GetProperty<NiMultiTextureProperty>());
    // Images are chosen by a part of their name, and the glow map that came from the same image
    // changes along with the base texture.
    ReplaceTextureInTree(ship, other, "hull_");
    EXPECT_EQ(hull->GetProperty<NiTextureProperty>()->GetImage(), other);
    EXPECT_EQ(hull->GetProperty<NiMultiTextureProperty>()->maps[NiMultiTextureProperty::GLOW_ALPHA].image, other);
    RemoveGlowAlphaMapFromTree(ship);
    EXPECT_FALSE(hull->GetProperty<NiMultiTextureProperty>()->maps[NiMultiTextureProperty::GLOW_ALPHA].image);

    // Damage cut into one ship shows on that ship alone.
    const NiPointer<NiObject> clone = ship->Clone();
    auto* const copy = static_cast<NiTriShape*>(static_cast<NiNode&>(*clone).GetChildAt(0));
    EXPECT_EQ(copy->GetData(), hull->GetData());
    UniquifyGeometryInTree(static_cast<NiNode*>(clone.Get()));
    ASSERT_NE(copy->GetData(), hull->GetData());
    EXPECT_EQ(copy->GetData()->GetTriangleCount(), 1);
    const NiTriShapeData* const own = copy->GetData();
    // The copy already has its data to itself, so nothing happens unless the second argument
    // forces it.
    UniquifyGeometryInTree(copy);
    EXPECT_EQ(copy->GetData(), own);
    UniquifyGeometryInTree(copy, true);
    EXPECT_NE(copy->GetData(), own);
}

} // namespace
