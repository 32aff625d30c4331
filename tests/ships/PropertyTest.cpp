/*
 * Checks that ship properties keep their values on the way through scripts, text, copies and saved
 * records, and that their markers on a model follow them. Python functions defined before each
 * script test build properties with distinctive values or run the text that a property writes
 * about itself. The helpers turn a property into its script text or its record by way of real
 * files, and the tests compare those strings. The marker test stands apart: it needs no script and
 * reads vertices from the scene graph.
 */
#include "tests/script/ScriptProgram.h"

#include "engine/meshes/NiLines.h"
#include "engine/scene/NiNode.h"
#include "framework/streams/RKFileStream.h"
#include "script/PyEmbed.h"
#include "ships/properties/PropertyClasses.h"

namespace {

using Property = std::unique_ptr<RKModelProperty>;

// Calls every setter of a new property with values that no other field has. They are exact in six decimals.
constexpr char FILL_SCRIPT[] = R"(
import itertools, sys, types
ammo = sys.modules['Ammo'] = types.ModuleType('Ammo')
ammo.GetLaunchSpeed, ammo.GetLaunchSound, ammo.GetPowerCost, ammo.GetName = lambda: 19.0, lambda: 'Hiss', lambda: 7.0, lambda: None
numbers = (n + 0.125 for n in itertools.count(5))
def Filled(value, setter, count):
    getattr(value, setter)(*itertools.islice(numbers, count))
    return value
def Point(): return Filled(App.RKPoint3(), 'SetXYZ', 3)
def Arguments(p, field):
    if hasattr(p, 'Is' + field): return [not getattr(p, 'Is' + field)()]
    if field.endswith('Type'): return [1]
    if field.endswith('Color'): return [Filled(App.RKColorA(), 'SetRGBA', 4)]
    if field.endswith('Angles') or field == 'Position2D': return itertools.islice(numbers, 2)
    if field == 'FiringChainString': return [App.RKString('1;"\\\xe9')]
    if field == 'Orientation': return [Point() for i in range(3 if hasattr(p, 'GetUp') else 2)]
    old = getattr(p, 'Get' + field)()
    if isinstance(old, App.RKPoint3): return [Point()]
    if isinstance(old, App.NiPoint3): return itertools.islice(numbers, 3)
    if isinstance(old, (int, float)): return [next(numbers)]
    return [field + '")\nraise SystemExit # \\\xe9']
def Fill(className):
    p = getattr(App, className + '_Create')('Odd "1" \\ \xe9')
    for field in (name[3:] for name in dir(p) if name.startswith('Set') and not hasattr(App.RKModelProperty, name)):
        setter = getattr(p, 'Set' + field)
        if field in ('MaxShields', 'ShieldChargePerSecond', 'MaxTorpedoes', 'TorpedoScript'):
            for i in range(8):
                setter(i, 'Ammo' if field == 'TorpedoScript' else next(numbers))
        else:
            setter(*Arguments(p, field))
    return p
def Execute(text):
    names = {'App': App}
    exec(text, names)
    return next(value for value in names.values() if isinstance(value, App.RKModelProperty))
)";

class ShipProperties : public ScriptProgram {
protected:
    // Defines `Fill`, `Execute` and the `ammo` module in `__main__`, where the tests find them. An
    // empty result means that the script raised no error.
    void SetUp() override { ASSERT_EQ(Run(FILL_SCRIPT), ""); }

    // The returned pointer takes over the property that the script function made. It is empty if
    // the call gave no result, so callers test it before use.
    static Property FromScript(const char* function, const std::string& argument)
    {
        return Property(PyEmbed_CallFunction<RKModelProperty*>("__main__", function, argument).value_or(nullptr));
    }

    // The file is closed before it is read back, since text still in a buffer would be missing.
    static std::string TextOf(RKModelProperty& property)
    {
        RKFileStream file;
        EXPECT_TRUE(file.Open("Hardpoint.py", "w"));
        property.WriteScript(file);
        file.Close();
        return ReadFile("Hardpoint.py").value_or("");
    }

    // The object ID differs between a property and its copy, so the first 8 bytes have to go
    // before records can be compared. A file with fewer than 8 bytes makes `substr` throw.
    static std::string RecordOf(RKModelProperty& property)
    {
        RKFileStream file;
        EXPECT_TRUE(file.Open("Record", "wb") && property.Serialize(file));
        file.Close();
        return ReadFile("Record").value_or("").substr(8); // without the class type and the object ID
    }

    // Reads the file that the latest `RecordOf` left behind. Another call to `RecordOf` in between
    // would replace it.
    static Property LoadLastRecord()
    {
        RKFileStream file;
        EXPECT_TRUE(file.Open("Record", "rb"));
        return Property(RKObject::LoadObject<RKModelProperty>(file));
    }

    // Joins the values as they lie in memory. The type of an argument matters: 1 adds an int and
    // 1.f a float, which have different bytes. At least one value is needed.
    template <class... T> static std::string Bytes(T... values)
    {
        return (std::string(reinterpret_cast<const char*>(&values), sizeof values) + ...);
    }
};

TEST_F(ShipProperties, EveryFieldSurvivesScriptTextCopyAndSavedRecord)
{
    // The exact count makes a class that drops out of the list fail the test instead of going
    // unchecked.
    ASSERT_EQ(PropertyClasses().size(), 28u);
    for (const ClassRecord* const type : PropertyClasses()) {
        SCOPED_TRACE(type->name);
        Property original = FromScript("Fill", type->name);
        ASSERT_TRUE(original);
        const std::string text = TextOf(*original);
        const Property executed = FromScript("Execute", text), copy(original->Duplicate());
        ASSERT_TRUE(executed && copy) << text;

        // This must be the last record written before the load, and the load must come before the
        // loop, whose calls to `RecordOf` overwrite the file.
        const std::string record = RecordOf(*original);
        // The record carries the original's ID, so the original is gone before an object is made
        // from it. This also shows that the copy holds its own strings and ammo, since it is read
        // only afterwards.
        original.reset();
        const Property loaded = LoadLastRecord();
        ASSERT_TRUE(loaded);
        // The text shows what the script setters restore, the record what is saved. A field that
        // just one of them covers is still compared.
        for (RKModelProperty* const twin : {executed.get(), copy.get(), loaded.get()}) {
            EXPECT_EQ(TextOf(*twin), text);
            EXPECT_EQ(RecordOf(*twin), record);
        }
    }
}

TEST_F(ShipProperties, ScriptTextKeepsItsFormat)
{
    const std::unique_ptr<EngineProperty> engine(RKModelProperty::Create<EngineProperty>("Port Impulse"));
    // The cast puts in a bare number, which the text must give as `EP_WARP`. The variable's name
    // loses the space, but the quoted name keeps it.
    engine->engineType = static_cast<EngineProperty::Type>(5);
    EXPECT_EQ(TextOf(*engine), R"(PortImpulse = App.EngineProperty_Create("Port Impulse")

PortImpulse.SetMaxCondition(200.000000)
PortImpulse.SetCritical(0)
PortImpulse.SetTargetable(1)
PortImpulse.SetPrimary(1)
PortImpulse.SetPosition(0.000000, 0.000000, 0.000000)
PortImpulse.SetPosition2D(0.000000, 0.000000)
PortImpulse.SetRepairComplexity(1.000000)
PortImpulse.SetDisabledPercentage(0.500000)
PortImpulse.SetRadius(0.250000)
PortImpulse.SetEngineType(PortImpulse.EP_WARP)
)");

    // Each text needs to contain the given lines in one unbroken run. With 6 ammo types set, slot
    // 3 is directly followed by the count, so no more than four slots are written. The name
    // `class` is a Python keyword and `App` would hide the module, so both get an underscore as
    // variables.
    const struct {
        const char *setup, *lines;
    } cases[] = {
        {"p = App.ObjectEmitterProperty_Create('p'); p.SetEmittedObjectType(-1)",
         "p.SetPosition(pPosition)\np.SetEmittedObjectType(p.OEP_UNKNOWN)\n"},
        {"p = App.WeaponSystemProperty_Create('p'); p.SetWeaponSystemType(5)",
         "p.SetWeaponSystemType(p.WST_UNKNOWN)\n"},
        {"p = App.TorpedoSystemProperty_Create('p'); p.SetNumAmmoTypes(6)",
         "p.SetMaxTorpedoes(2, 400)\np.SetMaxTorpedoes(3, 400)\np.SetNumAmmoTypes(6)\n"},
        {"p = App.ShipProperty_Create('p')", "p.SetRotationalInertia(1.000000)\np.SetDamageResolution(15.000000)\n"},
        {"p = App.PhaserProperty_Create('p')",
         "p.SetOrientation(pForward, pUp)\np.SetWidth(1.800000)\np.SetLength(1.400000)\n"
         "p.SetArcWidthAngles(-1.963495, 1.963495)\np.SetArcHeightAngles(-0.098175, 2.356194)\n"},
        {"p = App.TractorBeamProperty_Create('p'); p.SetTextureName('a')",
         "p.SetTextureName(\"a\")\nkColor = App.RKColorA()\nkColor.SetRGBA(0.400000, 0.400000, 1.000000, 1.000000)\n"},
        {"p = App.HullProperty_Create('class')", "class_.SetMaxCondition"},
        {"p = App.HullProperty_Create('App')", "App_.SetMaxCondition"},
    };
    for (const auto& [setup, lines] : cases) {
        const Property property = FromScript("Execute", setup);
        ASSERT_TRUE(property) << setup;
        EXPECT_NE(TextOf(*property).find(lines), std::string::npos) << setup << '\n' << TextOf(*property);
    }
}

TEST_F(ShipProperties, IrregularRecordsKeepTheirLayout)
{
    ShieldProperty shield;
    shield.SetMaxShields(ShieldProperty::RIGHT_SHIELDS, 7);
    // Maximum and charge rate alternate side by side, and the right shield comes last: 1000 and 1
    // for the side before it, then 7 and 1.
    EXPECT_TRUE(RecordOf(shield).ends_with(Bytes(1000.f, 1.f, 7.f, 1.f)));

    PhaserProperty phaser;
    phaser.SetOrientation({0, 2, 0}, {0, 0, 3});
    const std::string record = RecordOf(phaser);
    // The vectors are stored at the length they were given. After up, (0, 0, 3), comes the cross
    // product of forward and up, (6, 0, 0), because 2 * 3 = 6.
    EXPECT_NE(record.find(Bytes(0.f, 0.f, 3.f, 6.f, 0.f, 0.f, 0, 0, 0.3f, 1.8f, 1.4f)), std::string::npos);
    EXPECT_TRUE(record.ends_with(std::string("phaser.tga") + '\0' + Bytes(45)));

    TorpedoSystemProperty torpedoes;
    const std::string ammo = Bytes(400, 0, 1.f, 0);
    // The leading 1 does not shorten the list: four slots of ammo follow it regardless.
    EXPECT_TRUE(RecordOf(torpedoes).ends_with(Bytes(1) + ammo + ammo + ammo + ammo));
}

TEST_F(ShipProperties, ScriptsReadWhatTheyStored)
{
    // The cases run in one interpreter and build on each other through `p` and `a`, so their order
    // matters. In the group case, 5 has bits 0 and 2 set, which means groups 1 and 3, and group 0
    // always matches here. Groups 33 and -31 would shift by 32 and -32, which a processor that
    // uses only the low five bits would take for group 1. The last case asks an ammo type whose
    // property is deleted and must get an error.
    const struct {
        const char *code, *result;
    } cases[] = {
        {"p = App.PulseWeaponProperty_Create(None); p.GetName().GetCString(), p.IsDumbfire(), p.GetFireSound(), p.GetModuleName()",
         "('', 1, None, '')"},
        {"import struct; low = bytearray(4); p.SetArcWidthAngles(2, -1); p.GetArcWidthAngles(low, None)\n"
         "struct.unpack('f', low), p.GetArcWidthAngleMax()",
         "((2.0,), -1.0)"},
        {"p.SetGroups(5); [p.IsMemberOfGroup(group) for group in (0, 1, 2, 3, 33, -31)]", "[1, 1, 0, 1, 0, 0]"},
        {"p = App.ShieldProperty_Create('s'); p.SetMaxShields(7, 1); p.GetMaxShields(7), p.GetMaxShields(p.RIGHT_SHIELDS)",
         "(0.0, 1000.0)"},
        {"p = App.TorpedoSystemProperty_Create('t'); p.SetTorpedoScript(9, 'Ammo'); p.GetTorpedoScript(9), p.GetAmmoType(9)",
         "(None, None)"},
        {"p.SetTorpedoScript(1, 'Ammo'); a = p.GetAmmoType(1); a.m_fLaunchSpeed, a.m_pcLaunchSound, a.GetPowerCost(), a.GetAmmoName()",
         "(19.0, 'Hiss', 7.0, None)"},
        {"ammo.GetLaunchSpeed = lambda: 3.0; App.TorpedoSystemProperty_Cast(p.Duplicate()).GetAmmoType(1).GetLaunchSpeed()",
         "3.0"},
        {"a.SetTorpedoScript(None); a.GetLaunchSpeed(), a.GetLaunchSound(), a.GetPowerCost()", "(1.0, None, 0.0)"},
        {"App.delete_TorpedoSystemProperty(p); a.GetLaunchSpeed()", "Type error. Expected _p_TorpedoAmmoType"},
    };
    for (const auto& [code, result] : cases)
        EXPECT_EQ(Run(code), result) << code;
    // The properties that these scripts created belong to no `Property` here, so they are deleted
    // explicitly.
    RKObject::DeleteAll<RKModelProperty>();
}

TEST(PropertyMarkers, FollowTheirPropertyAndLeaveWithIt)
{
    const NiPointer<NiNode> host = new NiNode;
    host->SetFixedBound({{}, 10});
    host->Update(0);
    // The casts are unchecked, so this may be called only while the marker is the host's first
    // child.
    const auto expectVertex = [&](int lineSet, std::size_t index, const NiPoint3& expected) {
        const auto* const marker = static_cast<NiNode*>(host->GetChildAt(0));
        const NiPoint3 vertex = static_cast<NiLines*>(marker->GetChildAt(lineSet))->GetData()->GetVertices()[index];
        EXPECT_LT((vertex - expected).Length(), 1e-4f) << "line set " << lineSet << ", vertex " << index;
    };
    constexpr float QUARTER_TURN = std::numbers::pi_v<float> / 2;

    auto phaser = std::make_unique<PhaserProperty>();
    phaser->position = {0, 0, 1};
    phaser->arcWidthAngles = phaser->arcHeightAngles = {0, QUARTER_TURN};
    // Hiding a marker that was never shown must not create one.
    phaser->ShowOnModel(false, host, host);
    EXPECT_EQ(host->GetChildCount(), 0);

    phaser->ShowOnModel(true, host, host);
    ASSERT_EQ(host->GetChildCount(), 1);
    EXPECT_TRUE(host->GetChildAt(0)->FindExtraData<DisplayModelExtraData>());
    // These corners lie 3.3 from the phaser's position at (0, 0, 1). Straight ahead is +y, a
    // quarter turn up gives z = 1 + 3.3, and a quarter turn to the side gives x = -3.3.
    expectVertex(1, 1, {0, 3.3f, 1});  // the corner straight ahead
    expectVertex(1, 3, {0, 0, 4.3f});  // raised
    expectVertex(1, 5, {-3.3f, 0, 1}); // swung to the left
    // The second outline reaches 1.8 to the right and 1.4 ahead, the default width and length.
    // Vertex 45 lies a quarter turn after vertex 0.
    expectVertex(2, 0, {1.8f, 0, 1});
    expectVertex(2, 45, {0, 1.4f, 1});

    // Hiding keeps the node in place, so the next call can show it again without adding a second
    // one.
    phaser->ShowOnModel(false, host, host);
    EXPECT_TRUE(host->GetChildAt(0)->IsHidden());
    phaser->SetOrientation({0, -1, 0}, {0, 0, 1});
    phaser->ShowOnModel(true, host, host);
    ASSERT_EQ(host->GetChildCount(), 1);
    EXPECT_FALSE(host->GetChildAt(0)->IsHidden());
    // Facing backward, the phaser has its right side toward -x, so vertex 0 changes sides. The
    // marker shown again must not be the outdated one.
    expectVertex(2, 0, {-1.8f, 0, 1});

    // The host outlives the property here, so the property has to detach its marker itself.
    phaser.reset();
    EXPECT_EQ(host->GetChildCount(), 0);
}

} // namespace
