/*
 * Saves small models to disk and checks how RKModelManager reads, counts, clones and frees them,
 * at once or in steps. Load and free are paired by counts, and Purge drops models whose count has
 * come down to zero. The fixture compares the number of living engine objects before and after
 * each test, so whatever a test leaves behind makes it fail.
 */
#include "engine/meshes/NiTriShape.h"
#include "models/RKModelManager.h"
#include "platform/files/File.h"
#include "tests/platform/TestFolder.h"

#include <gtest/gtest.h>

namespace {

class ModelManagerTest : public testing::Test {
protected:
    ModelManagerTest()
    {
        for (const char* const name : {"a.NIF", "B.NIF", "ship.NIF"})
            SaveModel(name);
        // The first half of a valid file makes a model that begins well and breaks off in the
        // middle.
        std::string half = *ReadFile("ship.NIF");
        half.resize(half.size() / 2);
        ReplaceFile("cut.NIF", half);
        // Taken last, when the objects that SaveModel built are gone again.
        before = NiObject::GetLivingCount();
    }
    ~ModelManagerTest() override
    {
        // The member models is destroyed only after this body, too late for the count, so its
        // models are freed by hand. The texture path is static and would otherwise reach the next
        // test.
        models.FreeAllModels();
        EXPECT_EQ(NiObject::GetLivingCount(), before);
        NiStream::SetTexturePath("");
    }

    // Export > Scene Root > Hull, and a camera beside it.
    static void SaveModel(const char* file)
    {
        const NiPointer<NiNode> top = new NiNode, scene = new NiNode;
        scene->SetName("Scene Root");
        top->AttachChild(scene);
        const NiPointer<NiTriShape> hull = new NiTriShape({{{}, {1, 0, 0}, {0, 1, 0}}, {}, {}, {}}, {{{0, 1, 2}}});
        hull->SetName("Hull");
        hull->AttachProperty(new NiTextureProperty(new NiImage("skin.tga")));
        scene->AttachChild(hull);
        const NiPointer<NiCamera> camera = new NiCamera;
        camera->SetTranslation({1, 2, 3});
        // From {1, 2, 3} to {1, 9, 3} is straight along y, which is the direction that the clone
        // of this camera is checked for.
        camera->LookAt({1, 9, 3}, {0, 0, 1});
        camera->Update(0);
        NiStream stream;
        stream.AddObject(top), stream.AddObject(camera);
        ASSERT_TRUE(stream.Save(file));
    }
    // The picture is one pixel high, so the width alone tells the files apart.
    static void WritePicture(const std::string& file, char width)
    {
        std::string bytes(18, '\0');
        bytes[2] = 2, bytes[12] = width, bytes[14] = 1, bytes[16] = 24;
        std::filesystem::create_directories(std::filesystem::path(file).parent_path());
        ReplaceFile(file, bytes + std::string(static_cast<std::size_t>(width) * 3, 'x'));
    }
    static const NiImage* ImageOf(RKAnimNode* model)
    {
        NiAVObject* const hull = model ? model->GetObjectByName("Hull") : nullptr;
        return hull ? hull->GetProperty<NiTextureProperty>()->GetImage() : nullptr;
    }

    TestFolder folder;
    RKModelManager models;
    std::int32_t before = 0;
};

TEST_F(ModelManagerTest, ReadsEachFileOnceAndFreesWhatNobodyWants)
{
    ASSERT_TRUE(models.LoadModel("ship.NIF") && models.LoadModel("ship.NIF"));
    RKAnimNode* const ship = models.GetModel("ship.NIF");
    EXPECT_EQ(ship->GetChildAt(0)->GetName(), "Scene Root");
    // The two loads count 2, and GetModel adds nothing for a model already there. Purge therefore
    // spares it at 2 and 1 and frees it at 0; the last Unrefer then meets a model that is gone.
    for (int count = 2; count >= 0; --count) {
        models.Purge();
        EXPECT_EQ(models.IsModelLoaded("ship.NIF"), count > 0);
        models.Unrefer("ship.NIF");
    }
    models.GetModel("ship.NIF"); // counts, because it reads the file
    // The count falls to 0 and rises to 1 again before the Purge, which looks only at the present
    // count.
    models.UnreferAll("ship.NIF");
    models.Refer("ship.NIF");
    models.Purge();
    ASSERT_TRUE(models.IsModelLoaded("ship.NIF"));

    const NiPointer<RKAnimNode> clone = models.CloneModel("ship.NIF"), copy = models.CopyModel("ship.NIF");
    const auto dataOf = [](RKAnimNode* model) {
        return static_cast<NiTriShape*>(model->GetObjectByName("Hull"))->GetData();
    };
    // A clone shares the geometry of the original, while a copy has its own.
    EXPECT_EQ(dataOf(clone), dataOf(models.GetModel("ship.NIF")));
    EXPECT_NE(dataOf(copy), dataOf(clone));
    const NiPointer<NiCamera> camera = models.CloneCamera("ship.NIF");
    ASSERT_TRUE(camera);
    camera->Update(0);
    EXPECT_LT((camera->GetWorldDirection() - NiPoint3(0, 1, 0)).Length(), 1e-5f);
    // Frees the model whatever its count is; clone and copy live on through their own pointers.
    models.FreeModel("ship.NIF");
    EXPECT_FALSE(models.IsModelLoaded("ship.NIF"));
}

TEST_F(ModelManagerTest, BadFilesLeaveNothingBehind)
{
    // The null needs its cast, because all elements of the list must have one type.
    for (const char* const bad : {"missing.NIF", "cut.NIF", "", static_cast<const char*>(nullptr)}) {
        models.LoadModelIncremental(bad);
        while (models.DoIncrementalLoad()) {
        }
        // The second round shows that a failure leaves no entry that would change the next answer.
        for (int again = 0; again < 2; ++again) {
            EXPECT_FALSE(models.IsModelLoaded(bad));
            EXPECT_FALSE(models.LoadModel(bad));
            EXPECT_FALSE(models.GetModel(bad));
            EXPECT_FALSE(models.CloneModel(bad));
        }
    }
}

TEST_F(ModelManagerTest, AQueuedModelIsThereAtOnceWhenNeeded)
{
    for (const char* const name : {"a.NIF", "B.NIF", "ship.NIF", "a.NIF"})
        models.LoadModelIncremental(name);
    models.DoIncrementalLoad();
    EXPECT_FALSE(models.IsModelLoaded("a.NIF"));
    // B.NIF is still waiting in the queue, behind the unfinished a.NIF, and GetModel has to
    // complete it on the spot.
    EXPECT_TRUE(models.GetModel("B.NIF"));
    int steps = 0;
    while (models.DoIncrementalLoad())
        ++steps;
    EXPECT_GT(steps, 5);
    EXPECT_TRUE(models.IsModelLoaded("ship.NIF"));
    // Two requests count 2, so one is left and the Purge must spare the model.
    models.Unrefer("a.NIF");
    models.Purge();
    EXPECT_TRUE(models.IsModelLoaded("a.NIF")); // it was asked for twice
}

// Each ship has a skin.tga of its own.
TEST_F(ModelManagerTest, ImagesComeFromThePathThatTheLoadBeganWith)
{
    WritePicture("red/skin.tga", 1);
    WritePicture("blue/skin.tga", 2);
    models.LoadModelIncremental("a.NIF", nullptr, "red");
    models.DoIncrementalLoad();
    // Reading B.NIF in between sets another texture path while a.NIF is half read; widths 1 and 2
    // show that neither got the other's skin.
    ASSERT_TRUE(models.LoadModel("B.NIF", nullptr, "blue"));
    while (models.DoIncrementalLoad()) {
    }
    EXPECT_EQ(ImageOf(models.GetModel("a.NIF"))->GetWidth(), 1);
    EXPECT_EQ(ImageOf(models.GetModel("B.NIF"))->GetWidth(), 2);

    // Without one it does not wear the last ship's, when its own is there.
    WritePicture("High/skin.tga", 3);
    // Width 3 is the picture in High; 2 would be the blue one, from the path that is still set.
    EXPECT_EQ(ImageOf(models.GetModel("ship.NIF"))->GetWidth(), 3);
    EXPECT_EQ(NiStream::GetTexturePath(), "blue");

    for (const char* const name : {"a.NIF", "B.NIF", "ship.NIF"})
        models.UnreferAll(name);
    models.Purge();
    // The models are gone, but the manager keeps the three images, and they are the only objects
    // above the starting count.
    EXPECT_EQ(models.GetSharedTextures().size(), 3u);
    EXPECT_EQ(NiObject::GetLivingCount(), before + 3); // nothing else is left
}

} // namespace
