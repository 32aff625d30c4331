/*
 * Moves a camera through a nebula, lets wisps drift past a moving node, and cuts saved records
 * short at each length. NewCloud hands out a raw pointer: one test wraps it in Owned, another adds
 * it to a set. The record test saves through Record once and then loads from ever longer pieces of
 * the same bytes, where only the whole may succeed.
 */
#include "effects/EffectClasses.h"
#include "effects/scenery/LensFlare.h"
#include "effects/scenery/MetaNebula.h"
#include "effects/scenery/NebulaDriftController.h"
#include "effects/scenery/RKFuzzyClusterGeom.h"
#include "effects/scenery/Sun.h"
#include "engine/scene/NiCamera.h"
#include "framework/objects/LoadPointerMap.h"
#include "framework/objects/Record.h"
#include "framework/streams/RKBufferStream.h"
#include "tests/world/WorldProgram.h"
#include "world/scenery/AsteroidField.h"
#include "world/scenery/AsteroidTile.h"

#include <limits>

namespace {

class Scenery : public WorldProgram {
protected:
    Scenery() : WorldProgram(EffectClasses()) {}

    static MetaNebula* NewCloud()
    {
        auto* const cloud = new MetaNebula({{0.2f, 0.3f, 0.4f}, 150, 4, "Wisps.tga"}, "Cloud.tga");
        cloud->AddNebulaSphere({}, 600);
        return cloud;
    }
};

TEST_F(Scenery, SightShortensEvenlyOnTheWayIntoACloud)
{
    // Coming in, sight is 150 divided by the share crossed of a border 150 wide around the sphere:
    // at -720 that is 30 / 150 = 0.2, giving 750, and at -675 one half, giving 300. Facing out,
    // the border lies inside: at 525 there are 75 left to the edge at 600, again one half.
    constexpr struct {
        float x, sight;
    } cases[] = {
        {-751, std::numeric_limits<float>::max()}, {-720, 750}, {-675, 300}, {-601, 151}, {0, 150}, {525, 300}};
    const Owned<MetaNebula> cloud(NewCloud());
    const NiPointer<NiCamera> camera = new NiCamera; // looks along +x
    for (const auto& [x, sight] : cases) {
        camera->SetTranslation({x, 0, 0});
        camera->Update(0);
        EXPECT_NEAR(cloud->UpdateForCamera(*camera), sight, 0.1) << x;
    }
    // Between 610 and 400 the line runs 200 through the cloud, more than the sight of 150, from
    // whichever end. Between 900 and 500 it is longer, but only 100 of it lies inside.
    EXPECT_FALSE(cloud->IsWithinVisibility({610, 0, 0}, {400, 0, 0}));
    EXPECT_FALSE(cloud->IsWithinVisibility({400, 0, 0}, {610, 0, 0}));
    EXPECT_TRUE(cloud->IsWithinVisibility({900, 0, 0}, {500, 0, 0}));
}

TEST_F(Scenery, WispsKeepTheirPositionAndComeBackAhead)
{
    const NiPointer<NiNode> follower = new NiNode;
    const NiPointer<RKFuzzyClusterInnerGeom> cloud = new RKFuzzyClusterInnerGeom(NiColor::WHITE, nullptr);
    follower->AttachChild(cloud);
    auto* const drift = new NebulaDriftController;
    drift->SetTarget(cloud);
    drift->Start();

    // The wisps stay at 0 while the node moves on, and are half faded at a distance of 6. At 8
    // they have jumped to 15, which is 7 ahead, and are visible again a step later. After the leap
    // to 500 they return at the node itself.
    constexpr struct {
        float camera, cloud, opacity;
    } steps[] = {{3, 0, 1}, {6, 0, 0.5f}, {8, 15, 0}, {12, 15, 1}, {500, 500, 0}, {500, 500, 1}};
    NiPoint3 lastFacing;
    for (float time = 1; const auto& step : steps) {
        follower->SetTranslation({step.camera, 0, 0});
        follower->Update(time++);
        EXPECT_NEAR(cloud->GetWorld().translation.x, step.cloud, 1e-3) << step.camera;
        EXPECT_NEAR(cloud->GetOpacity(), step.opacity, 1e-3) << step.camera;
        const NiPoint3 facing = cloud->GetWorld().rotation.GetCol(0);
        // The first step has opacity 1, so lastFacing is filled in before it is ever compared.
        if (step.opacity == 0) { // it comes back showing another side
            EXPECT_LT(facing.Dot(lastFacing), 0.9f) << step.camera;
        }
        lastFacing = facing;
    }
}

TEST_F(Scenery, RecordsCutAtAnyLengthAreRefused)
{
    SetClass& set = AddSet("Region");
    set.SetProximityManagerActive(true);
    ObjectClass* const objects[] = {new Sun(10, 5, "Base.tga", "Flames.tga"), NewCloud(), new AsteroidField(0, 2),
                                    new AsteroidTile(10, 2, 1)};
    for (ObjectClass* object : objects)
        set.AddObjectToSet(object, nullptr);
    LensFlare::Create(&set)->AddFlare({.segments = 8, .texture = "Ring.tga"});
    RunFrame();

    const auto expectRefused = [](const auto& save, const auto& load) {
        // Must hold the longest record, as the position after the full save is taken for its
        // length.
        std::vector<std::uint8_t> bytes(4096);
        RKBufferStream whole(bytes.data(), static_cast<std::int32_t>(bytes.size()));
        save(whole);
        for (std::int32_t length = 0; length <= whole.GetPos(); ++length) {
            RKBufferStream cut(bytes.data(), length);
            EXPECT_EQ(load(cut), length == whole.GetPos()) << length;
        }
    };
    for (ObjectClass* object : objects) {
        SCOPED_TRACE(object->GetClassName());
        const auto load = [&object](RKFileStream& stream) {
            // A new object for each length, so nothing from an earlier partial load can help a
            // later one.
            const Owned<RKObject> loaded(object->GetClass().create(0));
            Record record(stream, Record::Task::LOAD);
            static_cast<ObjectClass&>(*loaded).Fields(record);
            return record.IsOk();
        };
        const auto save = [&object](RKFileStream& stream) {
            Record record(stream, Record::Task::SAVE);
            object->Fields(record);
        };
        expectRefused(save, load);
    }
    const auto flares = [](Record::Task task) {
        return [task](RKFileStream& stream) {
            Record record(stream, task);
            LensFlare::AllFields(record);
            return record.IsOk();
        };
    };
    expectRefused(flares(Record::Task::SAVE), flares(Record::Task::LOAD));
    // Flares and the pointer map are static state, so both are emptied for the tests that follow.
    LensFlare::DeleteAll();
    LoadPointerMap::Clear();
}

} // namespace
