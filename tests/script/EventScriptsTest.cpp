/*
 * Tests events, their handlers and the variable manager as scripts see them. Script text goes
 * through Run, and its last expression comes back as text to compare. The event module lives for
 * one test, but script globals last for the suite, so rows build on the objects of earlier rows.
 * Events added to the manager by a script wait in its queue until the test calls ProcessEvents.
 */
#include "tests/script/ScriptProgram.h"

#include "app/campaign/VarManagerClass.h"
#include "framework/events/EventModule.h"
#include "framework/events/RKEventManager.h"

namespace {

class EventScripts : public ScriptProgram {
protected:
    EventScripts()
    {
        EventModule::Get().Initialize();
        EventModule::Get().PostInitialize();
    }
    ~EventScripts() override { EventModule::Get().Terminate(); }
};

TEST_F(EventScripts, SayWhatTheyCarry)
{
    // Most rows use the e of the row before until one makes a new event, so they cannot be
    // reordered freely. Setters convert to the C++ type: 65535 does not fit a signed 16-bit short
    // and reads back as -1, and a bool set to 5 reads back as 1. An event pointing at a deleted
    // timer answers None instead of the old pointer.
    const struct {
        const char *lines, *answer;
    } cases[] = {
        {"e = App.RKEvent_Create(); e.GetTimestamp(), e.GetSource(), e.GetDestination(), e.GetEventType()",
         "(-1.0, None, None, 0)"},
        {"e = App.RKBoolEvent(); e.SetLogged(1); e.SetBool(5); e.GetBool(), e.IsLogged(), e.IsPrivate()", "(1, 1, 0)"},
        {"e.ToggleBool(); e.Duplicate().IsLogged(), e.GetBool()", "(1, 0)"},
        {"count = e.GetRefCount(); App.DeleteBuffer(count); count[-10:]", "_p___int16"},
        {"e = App.RKShortEvent(); e.SetShort(65535); e.GetShort()", "-1"},
        {"App.RKShortEvent_Cast(App.RKIntEvent()), App.RKEvent_Cast(e) == e, App.RKEventHandlerObject_Cast(e)",
         "(None, True, None)"},
        {"e = App.RKCharEvent(); e.SetChar('x'); e.GetChar()", "x"},
        {"e = App.RKStringEvent(); e.SetString('caf\\xe9'); e.SetString(None); s = App.RKString(); e.GetString(s); "
         "s.GetCString() == e.GetCString() == 'caf\\xe9'",
         "True"},
        {"e = App.RKObjPtrEvent(); t = App.RKTimer(); e.SetObjPtr(t); e.GetObjPtr() == t", "True"},
        {"App.delete_RKTimer(t); e.GetObjPtr()", "None"},
        {"e = App.RKVoidPtrEvent(); e.GetVoidPtr(), e.SetVoidPtr('kept'), e.GetVoidPtr()[-7:]",
         "(None, None, '_p_void')"},
        {"e.SetDestination(App.INVALID_DESTINATION); e.GetDestination() == App.INVALID_DESTINATION", "True"},
        {"e.SetSource(App.ANY_TARGET)", "Type error. Expected _p_RKObject"},
        {"App.ANY_TARGET.CallNextHandler(e)", "Type error. Expected _p_RKEventHandlerObject"},
        {"App.g_kRootWindow.ProcessEvent(None)", "RKEventHandlerObject_ProcessEvent: null object"},
        {"e = App.SetFloatVarEvent_Create(); e.GetScope(), e.GetValue()", "(None, 0.0)"},
        {"e = App.WarpEvent(); e.GetDestinationSetName(), e.GetExitPoint().x, e.GetDuration()", "(None, 0.0, 0.0)"},
        {"e = App.SortServerListEvent_Create(); e.GetSortBy(), e.IsStringField()", "(None, 1)"},
    };
    for (const auto& [lines, answer] : cases)
        EXPECT_EQ(Run(lines), answer) << lines;
}

TEST_F(EventScripts, ReachMethodsOfLivingObjectsOnly)
{
    // Hear notes a bare number and Anybody a pair, so the list shows which handler ran and in what
    // order. Vanish drops the global clerk, the last lasting reference to the object whose method
    // is running. Send with None leaves the event without a destination, so that only broadcast
    // handlers can hear it.
    Run(R"(
heard = []
class Clerk:
    def __init__(self):
        self.wrapper = App.RKPythonInstanceWrapper()
        self.wrapper.SetPyWrapper(self)
        self.wrapper.AddPythonMethodHandlerForInstance(5000, 'Hear')
    def Hear(self, event): heard.append(event.GetInt())
    def Vanish(self, event):
        global clerk
        clerk = None
def Anybody(who, event): heard.append((who, event.GetInt()))
def Send(to, value):
    event = App.RKIntEvent()
    event.SetEventType(5000)
    event.SetInt(value)
    event.SetDestination(to.wrapper if to else None)
    App.g_kEventManager.AddEvent(event)
clerk = Clerk()
)");
    // Handlers pile up from row to row. Adding Anybody a second time makes it hear event 3 twice,
    // and one removal takes away one of the two, so event 4 is heard once. In the row with Vanish
    // the list stays empty, which also means that Hear, though added earlier, does not run once
    // the clerk has gone.
    const struct {
        const char *lines, *heard;
    } cases[] = {
        {"Send(clerk, 1)", "[1]"},
        {"App.g_kEventManager.AddBroadcastPythonFuncHandler(5000, None, '__main__.Anybody'); Send(clerk, 2)",
         "[2, (None, 2)]"},
        {"App.g_kEventManager.AddBroadcastPythonFuncHandler(5000, None, '__main__.Anybody', None); Send(None, 3)",
         "[(None, 3), (None, 3)]"},
        {"App.g_kEventManager.RemoveBroadcastHandler(5000, None, '__main__.Anybody'); Send(None, 4)", "[(None, 4)]"},
        {"clerk.wrapper.AddPythonMethodHandlerForInstance(5000, 'Vanish'); Send(clerk, 5); Send(clerk, 6)",
         "[]"},                                                                           // dies while it hears
        {"clerk = Clerk(); wrapper = clerk.wrapper; Send(clerk, 7); clerk = None", "[]"}, // the wrapper outlives it
    };
    for (const auto& [lines, expected] : cases) {
        // The list is cleared in place, since the handlers append to this same global.
        Run(std::string("heard.clear(); ") + lines);
        // Delivery comes after the row's script has finished. In the last row the clerk is
        // therefore already gone when its event arrives, though its wrapper still exists.
        g_kEventManager.ProcessEvents();
        EXPECT_EQ(Run("heard"), expected) << lines;
    }
    // Globals outlive the test, so the wrapper is let go while the event module is still running.
    Run("wrapper = None");
}

TEST_F(EventScripts, SetVariablesWithoutAScript)
{
    // The rows share v and e. A float never set reads as 0.0 and a missing string as None. An
    // event whose scope is None changes nothing that the next row reads, DeleteAllVariables clears
    // the float but keeps the string 'two', and setting a string to None removes it. After
    // delete_VarManagerClass the global manager still answers.
    const struct {
        const char *lines, *answer;
    } cases[] = {
        {"v = App.g_kVarManager; v.GetFloatVariable('global', 'fLockMouse')", "0.0"},
        {"e = App.SetFloatVarEvent(); e.SetEventType(App.ET_SET_FLOAT_VAR); e.SetScope('S'); e.SetName('v'); "
         "e.SetValue(0.5); "
         "e.SetDestination(v); v.ProcessEvent(e); v.GetFloatVariable('S', 'v')",
         "0.5"},
        {"e.SetScope(None); v.ProcessEvent(e); v.SetStringVariable('S', 'v', 'two'); v.GetStringVariable('S', 'v')",
         "two"},
        {"v.DeleteAllVariables(); v.GetFloatVariable('S', 'v'), v.GetStringVariable('S', 'v')", "(0.0, 'two')"},
        {"v.SetStringVariable('S', 'v', None); v.GetStringVariable('S', 'v'), v.GetStringVariable(None, None)",
         "(None, None)"},
        {"App.delete_VarManagerClass(v); v.MakeEpisodeEventType(5) - 0x80C001", "5"},
    };
    for (const auto& [lines, answer] : cases)
        EXPECT_EQ(Run(lines), answer) << lines;
}

} // namespace
