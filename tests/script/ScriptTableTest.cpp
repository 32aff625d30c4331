#include "tests/script/ScriptProgram.h"

#include "engine/LivingAddresses.h"
#include "engine/NiPoint3.h"
#include "script/ScriptObject.h"

namespace {

class ScriptTable : public ScriptProgram {};

TEST_F(ScriptTable, CallsReadTheirArgumentsByTheCppSignature)
{
    struct { const char *code, *result; } const cases[] = {
        {"p = App.NiPoint3(3, 4, 0)", ""},
        {"p.Unitize()", "5.0"},
        {"round(p.x, 3)", "0.6"},
        {"p.x = 2; q = App.NiPoint3_x_get(p)", ""},
        {"q", "2.0"},
        {"App.RKString('ab').Find(App.RKString('B'))", "1"},
        {"App.RKString('ab').Find(App.RKString('B'), 0, 1)", "-1"},
        {"App.RKString('a\\u00e9\\u4e2d').GetCString() == 'a\\u00e9\\x01'", "True"},
        {"App.CT_SHIP, App.ET_MOUSE, App.HXB_DEFAULTS, App.KY_ESCAPE, App.PI", "(32776, 196609, -2147483648, 1, 3.1415927410125732)"},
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
        {"o = App.RKTemplatedAttrObject(); App.RKAttrObject_Cast(o) == o", "True"},
        {"App.RKTemplatedAttrObject_Cast(App.RKAttrObject())", "None"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Run(c.code), c.result) << c.code;
}

TEST_F(ScriptTable, ValuesDieWithTheirShadowsAndOnlyOnce)
{
    Run("App.RKPoint3_GetModelForward()");
    const std::size_t before = LivingAddresses::Count();
    EXPECT_EQ(Run("for i in range(1000): App.RKPoint3_GetModelForward()"), "");
    EXPECT_EQ(LivingAddresses::Count(), before);
    EXPECT_EQ(Run("v = App.NiPoint3(); t = v.this; App.delete_NiPoint3(v); Appc.NiPoint3_Length(t)"), "Type error. Expected _p_NiPoint3");
    EXPECT_EQ(Run("v = None"), "");
    EXPECT_EQ(LivingAddresses::Count(), before);
}

TEST_F(ScriptTable, PartsOfOtherObjectsCannotBeDeleted)
{
    NiPoint3 inside(1, 2, 3);
    ScriptObject::Lend(&inside, NiPoint3::ms_RTTI, nullptr);
    EXPECT_EQ(Run("Appc.delete_NiPoint3('" + ScriptObject::PointerText(&inside, NiPoint3::ms_RTTI) + "')"), "None");
    EXPECT_EQ(inside.z, 3);
}

} // namespace
