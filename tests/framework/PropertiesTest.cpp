/*
 * Checks how named property templates, the sets that ships keep for each hardpoint, and the saved
 * form of both work together. A template registered with the global manager can be replaced or
 * removed while sets still use it; reference counts decide when it really goes. The fixture
 * compares the number of objects before and after a test, so a reference that is not given back
 * makes the test fail. The last test covers the names and strings in written scripts.
 */
#include "framework/FrameworkClasses.h"
#include "framework/objects/Record.h"
#include "framework/properties/RKModelPropertyManager.h"
#include "framework/properties/RKModelPropertySet.h"
#include "framework/streams/RKBufferStream.h"
#include "framework/texts/ScriptWriter.h"

#include <gtest/gtest.h>

namespace {

constexpr std::int32_t CT_TEST_HULL = 50001, CT_TEST_POWER = 50002;

// Can be made by its number, so a set can give each ship a copy with a strength of its own.
class TestHull : public RKModelProperty {
    RK_CLASS(TestHull, RKModelProperty, CT_TEST_HULL, Creatable{})

    explicit TestHull(std::int32_t id = 0) : RKModelProperty(id) {}
    // The same function serves saving and loading, so the order of the values is the format: those
    // of the base come first.
    void Fields(Record& record) override
    {
        RKModelProperty::Fields(record);
        record.Values(strength);
    }
    float strength = 0;
};
// As some bases are: never made by its number.
class TestPower : public RKModelProperty {
    // Without Creatable no copy can be made, so a set has to use the property itself.
    RK_CLASS(TestPower, RKModelProperty, CT_TEST_POWER)
    using RKModelProperty::RKModelProperty;
};

class ModelProperties : public testing::Test {
protected:
    ModelProperties()
    {
        static constexpr const ClassRecord* own[] = {&TestHull::ms_RTTI, &TestPower::ms_RTTI};
        ClassTable::Clear();
        EXPECT_TRUE(ClassTable::Add(FrameworkClasses()) && ClassTable::Add(own));
        before = RKObject::GetObjectCount();
    }
    ~ModelProperties() override
    {
        // Templates hold references to their properties. They must go before the count is
        // compared, or they would look like leaks.
        manager.ClearLocalTemplates();
        manager.ClearGlobalTemplates();
        EXPECT_EQ(RKObject::GetObjectCount(), before);
    }

    // The new hull comes with a reference for its maker. Registering it hands that to the manager;
    // a hull that is never registered needs a DecRefCount, as the loose plate below gets.
    static TestHull* MakeHull(const char* name, float strength)
    {
        auto* const hull = RKModelProperty::Create<TestHull>(name);
        hull->strength = strength;
        return hull;
    }
    // Gives -1 when the hardpoint has no list or does not hold exactly one property, so a property
    // that was added beside the old one instead of replacing it shows up too. The one found must
    // be a TestHull.
    static float StrengthAt(const RKModelPropertySet& set, const char* hardpoint)
    {
        RKModelPropertyList* const list = set.GetPropertyList(hardpoint);
        if (!list || list->RKGetNumItems() != 1)
            return -1;
        list->RKBeginIteration();
        return Cast<TestHull>(list->RKGetNext()->GetProperty())->strength;
    }

    RKModelPropertyManager& manager = g_kModelPropertyManager;
    std::size_t before = 0;
};

TEST_F(ModelProperties, ShipsKeepWhatTheyHaveWhenTemplatesGo)
{
    TestHull* const hull = MakeHull("Hull", 100);
    manager.RegisterLocalTemplate(*hull);
    manager.RegisterLocalTemplate(*hull); // again: it stays, once
    const auto ship = std::make_unique<RKModelPropertySet>(), other = std::make_unique<RKModelPropertySet>();
    ship->AddToSet("Bow", hull), other->AddToSet("Bow", hull);
    // Changes the template after the ships took it. They keep their 100, since each has its own
    // copy.
    hull->strength = 5;
    EXPECT_EQ(StrengthAt(*ship, "Bow"), 100);
    // Names of hardpoints depend on case, names of templates do not: "hull" finds "HULL" below.
    EXPECT_FALSE(ship->GetPropertyList("bow"));

    manager.RegisterLocalTemplate(*MakeHull("HULL", 200)); // takes its place
    EXPECT_EQ(manager.FindByName("hull", true)->GetName().GetCString(), "HULL");
    EXPECT_FALSE(manager.IsLocalTemplate(hull));
    const ObjRef<RKModelProperty> first(hull);
    EXPECT_TRUE(first.Get()); // two ships have it
    // The ships' entries still refer to their original template, so it outlives both its
    // replacement and this call.
    hull->Destroy();
    EXPECT_TRUE(first.Get());

    RKModelProperty* const second = manager.FindByName("Hull", true);
    // Has the same name as the property already at the bow, so it replaces it: the list still
    // holds one, now with 200. The other ship keeps the first hull alive.
    ship->AddToSet("Bow", second);
    EXPECT_EQ(StrengthAt(*ship, "Bow"), 200);
    EXPECT_TRUE(manager.RemoveTemplate(true, *second, true));
    EXPECT_FALSE(manager.FindByName("Hull", true));
    EXPECT_EQ(StrengthAt(*ship, "Bow"), 200);
    // The second hull is no template any more, but the entry in the first ship keeps it alive, so
    // it can still be added. Doing so drops the last entry that refers to the first hull.
    other->AddToSet("Bow", ship->GetPropertyList("Bow") ? second : nullptr);
    EXPECT_FALSE(first.Get()); // the last one has let go
}

TEST_F(ModelProperties, APropertyWithoutCopiesIsUsedItself)
{
    auto* const power = RKModelProperty::Create<TestPower>("Reactor");
    manager.RegisterGlobalTemplate(*power);
    // The same name with another type does not push the reactor out; the lookup by name and type
    // tells them apart.
    manager.RegisterGlobalTemplate(*RKModelProperty::Create<TestHull>("Reactor"));
    EXPECT_EQ(manager.FindByNameAndType("reactor", CT_TEST_POWER), power);
    RKModelPropertySet ship;
    ship.AddToSet("Core", power);
    // Asking for the type of the base also finds properties of derived classes; asking for another
    // derived type gives an empty list, not null.
    const std::unique_ptr<RKModelPropertyList> all = ship.GetPropertiesByType(RKModelProperty::ms_RTTI.type);
    EXPECT_EQ(all->RKGetNumItems(), 1);
    EXPECT_EQ(ship.GetPropertiesByType(CT_TEST_HULL)->RKGetNumItems(), 0);
}

TEST_F(ModelProperties, SetsAndTemplatesComeBackAsTheyWere)
{
    TestHull* const hull = MakeHull("Hull", 100);
    manager.RegisterGlobalTemplate(*hull);
    TestHull* const loose = MakeHull("Plate", 7); // no template: the ships' records carry it
    RKBufferStream saved;
    saved.OpenBuffer(10000);
    std::int32_t shipID = 0;
    {
        RKModelPropertySet ship;
        ship.AddToSet("Bow", hull), ship.AddToSet("Stern", loose);
        ship.AddToSet("Core", RKModelProperty::Create<TestPower>("Reactor"));
        ship.GetPropertyList("Bow")->RKBeginIteration();
        // Makes the bow use the template itself instead of a copy, a state that must survive
        // saving.
        ship.GetPropertyList("Bow")->RKGetNext()->UseOriginalTemplate();
        shipID = ship.GetObjID();
        // Gives back the maker's reference. From here on the ship alone keeps the plate.
        loose->DecRefCount();
        // The ship is written before the templates, so its link to the hull can be connected only
        // after both are read. The reactor cannot be made from a record, yet the ship that has one
        // must still load.
        ASSERT_TRUE(ship.Serialize(saved) && manager.SaveToStream(saved));
        RKModelPropertyList* const core = ship.GetPropertyList("Core"); // its script lets go of it too
        core->RKBeginIteration();
        core->RKGetNext()->GetProperty()->DecRefCount();
    }
    manager.ClearGlobalTemplates();
    // Nothing of the old state is left, so what is found below can come only from the stream.
    EXPECT_EQ(RKObject::GetObjectCount(), before);

    RKBufferStream again(saved.GetBuffer(), saved.GetPos());
    const std::unique_ptr<RKModelPropertySet> ship(RKObject::LoadObject<RKModelPropertySet>(again));
    // The order matters: the ship, then the templates, and then the fixup that joins them.
    ASSERT_TRUE(ship && manager.LoadFromStream(again) && RKObject::FixupAll());
    EXPECT_EQ(ship->GetObjID(), shipID);
    EXPECT_EQ(StrengthAt(*ship, "Bow"), 100);
    EXPECT_EQ(StrengthAt(*ship, "Stern"), 7);
    RKModelPropertyList* const bow = ship->GetPropertyList("Bow");
    bow->RKBeginIteration();
    const RKModelPropertyInstance* const instance = bow->RKGetNext();
    // Still shared with the manager after loading: had the bow become a copy, these pointers would
    // differ.
    EXPECT_EQ(instance->GetProperty(), manager.FindByName("Hull"));
    EXPECT_EQ(instance->GetProperty(), instance->GetOriginalTemplate());
}

TEST_F(ModelProperties, WrittenScriptsAreValidWhateverTheNameIs)
{
    // In a variable, spaces vanish, a leading digit gets an underscore before it, and other
    // characters that a name cannot have become underscores. In a string, quotes and backslashes
    // are escaped, and line breaks and bytes beyond ASCII are written as \x with two hex digits.
    const struct {
        const char *name, *script;
    } cases[] = {
        {"Phaser 1", "Phaser1 = App.TestHull_Create(\"Phaser 1\")\n\n"},
        {"5\" gun\\\n\xE9", "_5_gun___ = App.TestHull_Create(\"5\\\" gun\\\\\\x0A\\xE9\")\n\n"},
    };
    for (const auto& test : cases)
        EXPECT_EQ(ScriptWriter::Variable(test.name) + " = App.TestHull_Create(" + ScriptWriter::Quote(test.name) +
                      ")\n\n",
                  test.script);
}

} // namespace
