/*
 * Exercises the object layer: class records, IDs, references, deletion, saved records, mending of
 * references after a load, and the walk over modules. Much of what it touches is global (class
 * table, object table, next ID, waiting fixups), so the fixture refills the table before a test
 * and drops fixups after it. A load has two steps: LoadObject makes the object with its values,
 * and FixupAll connects its references once the objects they name are there.
 */
#include "tests/framework/Crate.h"

#include "framework/FrameworkClasses.h"
#include "framework/RKModule.h"
#include "framework/objects/Ownership.h"
#include "framework/streams/RKBufferStream.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

namespace {

// Borrows Crate's type number instead of having its own, so the number alone cannot tell the two
// classes apart.
class SealedCrate : public Crate {
    RK_CLASS(SealedCrate, Crate, TYPE_OF_BASE, OwnHandlersUnder<RKObject>{})
    using Crate::Crate;
};

class Objects : public testing::Test {
protected:
    void SetUp() override
    {
        // The table outlives a test, and adding a class twice is refused, so it has to be emptied
        // first.
        ClassTable::Clear();
        static constexpr const ClassRecord* crates[] = {&Crate::ms_RTTI, &SealedCrate::ms_RTTI};
        ASSERT_TRUE(ClassTable::Add(FrameworkClasses()));
        ASSERT_TRUE(ClassTable::Add(crates));
        stream.OpenBuffer(10000);
    }
    void TearDown() override { RKObject::DropPendingFixups(); }

    RKBufferStream stream;
};

TEST_F(Objects, ClassRecordsTellTypesBasesAndHandlers)
{
    const SealedCrate sealed;
    EXPECT_EQ(sealed.GetObjType(), CT_TORPEDO);
    EXPECT_TRUE(sealed.IsTypeOf(RKAttrObject::ms_RTTI.type) && sealed.IsTypeOf(RKObject::ms_RTTI.type));
    EXPECT_FALSE(sealed.IsTypeOf(CT_SHIP));
    EXPECT_EQ(sealed.GetPointerTypeName(), "_p_SealedCrate");
    // Both crates carry this number; the lookup gives the class that owns it, not the one that
    // borrowed it.
    EXPECT_EQ(ClassTable::FindByType(CT_TORPEDO), &Crate::ms_RTTI);
    EXPECT_NE(SealedCrate::ms_RTTI.handlers, Crate::ms_RTTI.handlers);
    // The handlers are placed under RKObject, so the chain passes over Crate although Crate has a
    // table of its own.
    EXPECT_EQ(SealedCrate::ms_RTTI.parentHandlers, nullptr);

    Crate crate;
    RKObject* object = &crate;
    // Payload lies at another place within a Crate than RKObject does, so the record needs a
    // function that adjusts the pointer.
    EXPECT_EQ(Crate::ms_RTTI.toSecondBase(object), static_cast<Payload*>(&crate));
    // The type number would match here; the cast must go by the class record.
    EXPECT_EQ(Cast<SealedCrate>(object), nullptr);

    static constexpr const ClassRecord* again[] = {&Crate::ms_RTTI};
    EXPECT_FALSE(ClassTable::Add(again));
}

TEST_F(Objects, IDsCountUpSkipThoseInUseAndStayOutOfThePlayersBlocks)
{
    RKObject::ResetNextID();
    const auto first = std::make_unique<RKAttrObject>();
    const std::int32_t id = first->GetObjID();
    // A given ID above the counter pulls it along: after id + 500 comes id + 501. The lower id + 5
    // does not pull it back, so id + 502 follows.
    const RKAttrObject given(id + 500);
    EXPECT_EQ(RKAttrObject().GetObjID(), id + 501);
    EXPECT_EQ(RKAttrObject(id + 5).GetObjID(), id + 5);
    EXPECT_EQ(RKAttrObject().GetObjID(), id + 502);
    // With counting off even a higher ID leaves the counter alone: id + 9000 is used, and the next
    // object still gets id + 503.
    RKObject::SetIncrementID(false);
    EXPECT_EQ(RKAttrObject(id + 9000).GetObjID(), id + 9000);
    RKObject::SetIncrementID(true);
    EXPECT_EQ(RKAttrObject().GetObjID(), id + 503);

    // An object of a player moves nothing; the last free ID below his block is followed by the first one free.
    const RKAttrObject players(RKObject::FIRST_PLAYER_ID + 3);
    // This moves the counter to the edge of the players' block, so the next ID must start over
    // from below. It cannot be id, which the first object still holds.
    const RKAttrObject last(RKObject::FIRST_PLAYER_ID - 1);
    const RKAttrObject wrapped;
    EXPECT_LT(wrapped.GetObjID(), RKObject::FIRST_PLAYER_ID);
    EXPECT_NE(wrapped.GetObjID(), id);
    // Puts the counter back, so that later tests do not start from where this one drove it.
    RKObject::ResetNextID();
}

TEST_F(Objects, ReferencesFollowTheirObjectAndIgnoreReusedIDs)
{
    auto one = std::make_unique<Crate>();
    ObjRef<Crate> ref = one.get();
    const std::int32_t id = one->GetObjID();
    one->SetObjID(id + 1000);
    EXPECT_EQ(ref.Get(), one.get());
    EXPECT_EQ(ref.GetID(), id + 1000);

    // Two objects with one ID: the later one is found, and each takes only its own entry along.
    auto twin = std::make_unique<Crate>(id + 1000);
    EXPECT_EQ(RKObject::GetObjectByID(id + 1000), twin.get());
    // The table has the twin under this ID. Removing by ID alone would take the twin's entry away
    // with the first crate.
    one.reset();
    EXPECT_EQ(RKObject::GetObjectByID(id + 1000), twin.get());
    EXPECT_FALSE(ref);
    // Gone means that it once pointed to an object which has died; none means that it never
    // pointed to one. Neither the twin nor the stranger below may revive the reference, though
    // both have its ID.
    EXPECT_TRUE(ref.IsGone());
    EXPECT_FALSE(ref.IsNone());
    const Crate stranger(id + 1000);
    EXPECT_FALSE(ref);
    EXPECT_TRUE(ObjRef<Crate>().IsNone());
}

TEST_F(Objects, DeletionSparesWhatIsOwnedAndWaitsForWhatIsInUse)
{
    Owned<RKObject> owned(new RKObject);
    const ObjRef<RKObject> object = owned.get();
    // An owner holds the object, so the request leaves it alive.
    object->RequestDestroy();
    ASSERT_TRUE(object);
    {
        const ObjectInUse outer(object);
        {
            const ObjectInUse inner(object);
            // The owner lets go while two guards are active. The end of the inner one must not
            // delete the object, since the outer one still counts; deletion comes when that ends.
            owned.reset();
        }
        EXPECT_TRUE(object);
    }
    EXPECT_FALSE(object);
}

TEST_F(Objects, RecordsComeBackWithTheirReferences)
{
    auto owner = std::make_unique<RKAttrObject>();
    owner->SetAttrInt(5, 1), owner->SetAttrValue(42, 2.5f);
    auto crate = std::make_unique<Crate>();
    crate->whole = -70000, crate->narrow = -2, crate->small = 200, crate->on = true, crate->weight = 1.5f;
    crate->place = {1, 2, 3}, crate->name = "Oats", crate->remark = "", crate->hasSeal = true, crate->seal = 0.1;
    crate->owner = owner.get(), crate->neighbour = crate.get(), crate->marks = {1, -1, 300};
    crate->lid = std::make_unique<RKAttrObject>();
    crate->lid->SetAttrValue(1, 9);
    const std::int32_t id = crate->GetObjID(), ownerID = owner->GetObjID();
    ASSERT_TRUE(crate->Serialize(stream));
    // The owner is written after the crate that refers to it, so the crate is loaded while its
    // owner is still missing.
    ASSERT_TRUE(owner->Serialize(stream));
    const std::int32_t length = stream.GetPos();
    crate.reset(), owner.reset();

    // A stranger of another class has the ID by now: it moves, and its references with it.
    const RKAttrObject stranger(id);
    const ObjRef<RKAttrObject> toStranger = &stranger;
    RKBufferStream again(stream.GetBuffer(), length);
    // The number in the record leads to Crate, which is no SealedCrate, so the typed load gives
    // nothing. The stream has moved by then and is set back for the next try.
    EXPECT_EQ(RKObject::LoadObject<SealedCrate>(again), nullptr);
    again.Seek(0, RKFileStream::FROM_START);
    crate.reset(RKObject::LoadObject<Crate>(again));
    ASSERT_TRUE(crate);
    EXPECT_EQ(crate->GetObjID(), id);
    EXPECT_EQ(toStranger.Get(), &stranger);
    EXPECT_FALSE(crate->owner);
    // A failed round keeps what it could not connect, so the same call succeeds after the owner is
    // loaded.
    EXPECT_FALSE(RKObject::FixupAll()); // the owner is not there yet
    owner.reset(RKObject::LoadObject<RKAttrObject>(again));
    EXPECT_TRUE(RKObject::FixupAll());

    EXPECT_EQ(crate->owner.GetID(), ownerID);
    EXPECT_EQ(crate->neighbour, crate.get());
    EXPECT_EQ(owner->GetAttrInt(5), 1);
    // These values show a field stored too narrowly: -70000 does not fit into 16 bits, 200 would
    // come back from a signed byte as -56, and 0.1 would change on its way through a float.
    EXPECT_EQ(crate->whole, -70000);
    EXPECT_EQ(crate->small, 200);
    // An empty remark is still a remark, and must not come back as a missing one.
    EXPECT_EQ(crate->remark, "");
    EXPECT_EQ(crate->seal, 0.1);
    EXPECT_EQ(crate->marks, (std::vector<std::int16_t>{1, -1, 300}));
    EXPECT_EQ(crate->lid->GetAttrValue(1), 9);

    // Cut off anywhere, the record makes nothing.
    crate.reset(), owner.reset();
    const std::size_t before = RKObject::GetObjectCount();
    for (std::int32_t cut = 0; cut < length; ++cut) {
        RKBufferStream part(stream.GetBuffer(), cut);
        std::unique_ptr<RKObject> loaded(RKObject::LoadObject(part));
        // The stream holds two records. If the cut lies behind the crate, the first load succeeds,
        // and the second one must fail at the owner.
        if (loaded)
            loaded.reset(RKObject::LoadObject(part));
        EXPECT_EQ(loaded, nullptr) << cut;
        EXPECT_EQ(RKObject::GetObjectCount(), before) << cut;
    }
}

TEST_F(Objects, FixupRunsNewestFirstAndFunctionsOnce)
{
    static std::string order;
    // It has no class record of its own, so it is saved as an RKAttrObject.
    struct Noted : RKAttrObject {
        explicit Noted(std::int32_t id) : RKAttrObject(id) {}
        bool CanFixupPtrs() override
        {
            order += static_cast<char>(GetObjID() % 26 + 'a');
            return ready;
        }
        bool ready = true;
    };
    order.clear();
    // A multiple of 26, so the three IDs give the letters a, b and c.
    const std::int32_t base = 26 * 100000;
    Noted a(base), b(base + 1), c(base + 2);
    for (Noted* object : {&a, &b, &c})
        object->Serialize(stream);
    stream.Seek(0, RKFileStream::FROM_START);
    // The objects are still alive under their IDs, so the records are read into them; new ones
    // would not run the function that notes the order.
    for (int i = 0; i < 3; ++i)
        ASSERT_TRUE(RKObject::LoadObject(stream));
    RKObject::AddPostLoadFunction([] {
        order += '1';
        return false;
    });
    RKObject::AddPostLoadFunction([] {
        order += '2';
        return true;
    });
    b.ready = false;
    // The first round goes c, b, a and then through the functions, which gives "cba12". It fails
    // because of b and the first function. The second round asks b alone, as the functions are
    // used up even when they return false, and the third has nothing left to do.
    EXPECT_FALSE(RKObject::FixupAll());
    b.ready = true;
    EXPECT_TRUE(RKObject::FixupAll());
    EXPECT_TRUE(RKObject::FixupAll());
    EXPECT_EQ(order, "cba12b");
}

TEST(ObjectsModules, WalkInTableOrderAndOnlyOverThoseThatStarted)
{
    static std::string log;
    struct Module : RKModule {
        Module(char name_, bool fails_ = false) : name{name_, 0}, fails(fails_) {}
        const char* GetName() const override { return name; }
        void Initialize() override
        {
            // Throws before it logs, so c counts as not started and must not appear in any later
            // walk.
            if (fails)
                throw 1;
            log += 'I', log += name;
        }
        void Flush() override { log += 'F', log += name; }
        void Purge() override { log += 'P', log += name; }
        void Terminate() override { log += 'T', log += name; }
        char name[2];
        bool fails;
    };
    Module a('a'), b('b'), c('c', true);
    RKModule* const table[] = {&a, &b, &c};
    RKModule::SetTable(table);
    EXPECT_THROW(RKModule::InitializeAll(), int);
    RKModule::FlushAndPurgeAll();
    RKModule::TerminateAll();
    RKModule::TerminateAll();
    // Starting goes forwards, the rest backwards: b before a. All are flushed before the first is
    // purged, and the second TerminateAll adds nothing.
    EXPECT_EQ(log, "IaIbFbFaPbPaTbTa");
    // The table and its modules are locals of this test, so they must not stay registered.
    RKModule::SetTable({});
}

} // namespace
