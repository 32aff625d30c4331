/*
 * Tests the table of bindings between scripts and C++ objects: how arguments and results are
 * converted, which calls are refused and with what words, and who owns the objects. Most tests are
 * rows of script and expected text that run in order in one interpreter, so a row may use names
 * bound earlier. The test of lifetimes also counts the living addresses from C++, and the last one
 * lends scripts an object that C++ owns.
 */
#include "tests/script/ScriptProgram.h"

#include "engine/math/NiPoint3.h"
#include "engine/objects/LivingAddresses.h"
#include "script/binding/Shadows.h"

namespace {

class ScriptTable : public ScriptProgram {};

// Numbers must fit their C++ type: 1 << 40 is refused, not cut short. Text is kept as one byte a
// character, so U+4E2D, which has no such byte, becomes \x01. PI shows the digits of a
// single-precision value widened to double. A pointer given as text is checked for its type and
// for a living object, and a failure comes back as an error naming the expected type.
TEST_F(ScriptTable, CallsReadTheirArgumentsByTheCppSignature)
{
    // Some rows in numbers: Unitize on (3, 4, 0) returns the old length 5 and leaves x at 3 / 5 =
    // 0.6. Find ignores case, so 'B' is at 1 in 'ab', but not within the range 0 to 1, which
    // covers the 'a' alone. The focus order takes 4 of the stream's 6 bytes, so a load from there
    // has only 2 left and answers 0. Changing a text that GetString returned does not change what
    // a later load gives.
    struct {
        const char *code, *result;
    } const cases[] = {
        {"p = App.NiPoint3(3, 4, 0)", ""},
        {"p.Unitize()", "5.0"},
        {"round(p.x, 3)", "0.6"},
        {"p.x = 2; q = App.NiPoint3_x_get(p)", ""},
        {"q", "2.0"},
        {"App.RKString('ab').Find(App.RKString('B'))", "1"},
        {"App.RKString('ab').Find(App.RKString('B'), 0, 1)", "-1"},
        {"App.RKString('a\\u00e9\\u4e2d').GetCString() == 'a\\u00e9\\x01'", "True"},
        {"App.CT_SHIP, App.ET_MOUSE, App.HXB_DEFAULTS, App.KY_ESCAPE, App.PI",
         "(32776, 196609, -2147483648, 1, 3.1415927410125732)"},
        {"Appc.RKString_Find.format", "OO|ii"},
        {"s = App.RKString('ab'); Appc.NiPoint3_Length(s.this)", "Type error. Expected _p_NiPoint3"},
        {"Appc.NiPoint3_Length('_1f_p_NiPoint3')", "Type error. Expected _p_NiPoint3"},
        {"Appc.NiPoint3_Length(None)", "NiPoint3_Length: null object"},
        {"App.RKPoint3_GetModelForward().y", "1.0"},
        {"isinstance(App.RKPoint3(), App.NiPoint3)", "True"},
        {"App.RKPoint3().Length()", "0.0"},
        {"App.RKString(5)", "Expected None or string, int found"},
        {"App.RKString().FindC('a', 'b')", "an integer is required, not str"},
        {"App.RKString().FindC('a', 1 << 40)", "number out of range"},
        {"App.RKString().FindC()", "RKString_FindC requires at least 2 arguments; 1 given"},
        {"App.NiPoint3(1, 2)", "new_NiPoint3 requires exactly 3 arguments; 2 given"},
        {"c = App.NiColor(); c.r, c.g, c.b", "(0.0, 0.0, 0.0)"},
        {"q = App.NiPoint3(0, 0, 2).Perpendicular(); q.x, q.y, q.z", "(-1.0, 0.0, 0.0)"},
        {"m = App.RKMatrix3(); m.SetEntry(0, 2, 5); v = App.RKPoint3(); m.GetCol(2, v); v.x", "5.0"},
        {"m.GetEntry(0, 3)", "a matrix has rows and columns 0 to 2"},
        {"m.MakeXRotation(0.5); a = bytearray(4); m.ExtractAngleAndAxis(a, None, None, None); import struct; "
         "round(struct.unpack('f', a)[0], 5)",
         "0.5"},
        {"m.TransformNormals(2, v, v)", "a script has no more than one vector in a place"},
        {"s = App.RKBufferStream(); s.OpenBuffer(5); s.Write('ab\\0cd', 99); s.GetBuffer()", "ab"},
        {"b = bytearray(3); t = App.RKBufferStream(); t.OpenBuffer(5); t.WriteShort(-32768); t.ReadCString('x', 1)",
         "a bytearray to fill is required, not str"},
        {"App.RKBufferStream().GetBuffer()", "None"},
        {"s = App.RKBufferStream(); s.OpenBuffer(6); order = App.FocusManager(); "
         "order.SaveToStream(s), s.GetPos(), order.LoadFromStream(s)",
         "(1, 4, 0)"},
        {"App.g_kConfigMapping.SetIntValue('A', 'b', 5); App.g_kConfigMapping.GetIntValue('A', 'b'), "
         "App.g_kConfigMapping.GetStringValue('A', 'b')",
         "(5, None)"},
        {"App.g_kConfigMapping.SaveConfigFile('../x.cfg')", "scripts write inside the game folder only"},
        {"App.g_kLocalizationManager.GetIfRegistered('none')", "None"},
        {"App.RKLocalizationDatabase_WriteSample('a.rkl'); texts = App.g_kLocalizationManager.Load('a.rkl'); "
         "texts.GetString('?').SetString('changed'); "
         "App.g_kLocalizationManager.Load('A.rkl').GetString('?').GetCString()",
         "???"},
        {"App.g_kPoolManager.WalkObjects('_1f_p_RKPMWalkObjectsFunc', '')",
         "Type error. Expected _p_RKPMWalkObjectsFunc"},
        {"App.RKPoint3().LoadBinary('_1f_p_NiStream')", "Type error. Expected _p_NiStream"},
        {"App.globals.NiColor_WHITE = App.NiColor()", "Variable NiColor_WHITE is read-only."},
        {"App.globals.INFINITE_LIFE = 'x'", "C variable 'INFINITE_LIFE'(float )"},
        {"App.globals.nothing", "Unknown C global variable"},
        {"App.ANY_TARGET.GetObjID()", "Type error. Expected _p_RKObject"},
        {"App.IsNull(None), App.IsNull(App.NiPoint3(0, 0, 0))", "(1, None)"},
        {"o = App.BaseObjectClass_Create(None); o.SetDisplayName('NULL'); o.GetDisplayName().GetCString()", "NULL"},
        {"o = App.RKAttrObject(); o.SetAttrInt(7, 42); o.GetAttrInt(7)", "42"},
        {"t = App.RKEvent_GetRefCount(App.RKEvent_Create()); App.DeleteBuffer(t); App.IsNull(t)", "1"},
        {"o = App.RKTemplatedAttrObject(); App.RKAttrObject_Cast(o) == o", "True"},
        {"App.RKTemplatedAttrObject_Cast(App.RKAttrObject())", "None"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Run(c.code), c.result) << c.code;
}

TEST_F(ScriptTable, ValuesDieWithTheirShadowsAndOnlyOnce)
{
    // One call is made and its value dropped before counting, so anything set up by a first call
    // is already part of the number.
    Run("v = App.RKPoint3_GetModelForward(); v = None");
    const std::size_t before = LivingAddresses::Count();
    // The loop drops a thousand values at once. A loop is no expression, so Run answers with empty
    // text unless there was an error.
    EXPECT_EQ(Run("for i in range(1000): App.RKPoint3_GetModelForward()"), "");
    EXPECT_EQ(LivingAddresses::Count(), before);
    // t keeps only the pointer's text. Once the object is deleted its address no longer counts as
    // living, so the text is refused and not followed.
    EXPECT_EQ(Run("v = App.NiPoint3(0, 0, 0); t = v.this; App.delete_NiPoint3(v); Appc.NiPoint3_Length(t)"),
              "Type error. Expected _p_NiPoint3");
    // The shadow v outlives the object it stood for. Letting it go must not delete the object
    // again, which would also upset the count.
    EXPECT_EQ(Run("v = None"), "");
    EXPECT_EQ(LivingAddresses::Count(), before);
}

TEST_F(ScriptTable, UnsafeCallsAreRefusedOrHarmless)
{
    // 1e300 is finite as a double but not as a float, and 3e38 scaled by 2 passes the float limit
    // of about 3.4e38, so Add refuses the infinite result. Writing to the shared white colour
    // leaves it at 1.0. Destroy does nothing to a set while the set manager holds it, and ends it
    // once removed. A script's DecRefCount does not take the event from the timer, and an event
    // whose destination was destroyed answers INVALID_DESTINATION.
    const struct {
        const char *lines, *answer;
    } cases[] = {
        {"App.RKTimer_Create().SetDelay(float('nan'))", "a finite number is required"},
        {"App.RKTimer_Create().SetDelay(1e300)", "a finite number is required"},
        {"p = App.RKPoint3(); p.x = 3e38; p.Scale(2); App.RKPoint3().Add(p)", "finite numbers are required"},
        {"App.RKIntEvent_SetInt(App.RKEvent_Create(), 1)", "Type error. Expected _p_RKIntEvent"},
        {"App.RKEventHandlerObject().ProcessEvent(None)", "RKEventHandlerObject_ProcessEvent: null object"},
        {"App.RKEvent_Create().SetSource(App.ANY_TARGET)", "Type error. Expected _p_RKObject"},
        {"App.NiColorA_WHITE.a = 0.5; App.NiColorA_WHITE.a", "1.0"},
        {"App.RKActionManager()", "scripts cannot make a RKActionManager"},
        {"App.new_RKEvent(1)", "the object ID 1 is not free"},
        {"names = []; names.append(names); App.ObjectGroup_ForceToGroup(names)", "the list of names contains itself"},
        {"s = App.SetClass_Create(); App.g_kSetManager.AddSet(s, 'a'); s.Destroy(); s.GetName()", "a"},
        {"App.g_kSetManager.RemoveSet('a'); s.Destroy(); s.GetName()", "Type error. Expected _p_SetClass"},
        {"e = App.RKEvent_Create(); t = App.RKTimer_Create(); t.SetEvent(e); e.DecRefCount(); t.GetEvent() == e",
         "True"},
        {"o = App.RKEventHandlerObject(); e.SetDestination(o); o.Destroy(); e.GetDestination() == App.INVALID_DESTINATION",
         "True"},
        {"b = App.RKBufferStream(); b.OpenBuffer(2); b.ReadDouble(); m = App.RKMessage(); m.SetDataFromStream(b); "
         "m.GetDataLength()",
         "2"},
    };
    for (const auto& [lines, answer] : cases)
        EXPECT_EQ(Run(lines), answer) << lines;
}

TEST_F(ScriptTable, PartsOfOtherObjectsCannotBeDeleted)
{
    // The point lives on the C++ stack and is only lent, so scripts may use it but do not own it.
    // A delete call on its pointer text must answer None and do nothing, or memory that was never
    // allocated on the heap would be freed.
    NiPoint3 inside(1, 2, 3);
    Shadows::Lend(&inside, NiPoint3::ms_RTTI, nullptr);
    EXPECT_EQ(Run("Appc.delete_NiPoint3('" + Shadows::PointerText(&inside, NiPoint3::ms_RTTI) + "')"), "None");
    EXPECT_EQ(inside.z, 3);
}

} // namespace
