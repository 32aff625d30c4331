/*
 * Runs script text against the action classes and compares the answers as text. The fixture starts
 * the event and action modules for each test and ends them after it, while the interpreter set up
 * by ScriptProgram serves the whole suite. Names bound by one row or one Run call are therefore
 * still there for the next. The tests cover plain calls, when a script action counts as over, and
 * an action that completes inside its own Play.
 */
#include "tests/script/ScriptProgram.h"

#include "framework/actions/RKActionManager.h"
#include "framework/actions/RKActionModule.h"
#include "framework/events/EventModule.h"

namespace {

class ActionScripts : public ScriptProgram {
protected:
    ActionScripts()
    {
        // Both modules are initialised before either is post-initialised, and the destructor ends
        // them in reverse order.
        EventModule::Get().Initialize();
        RKActionModule::Get().Initialize();
        EventModule::Get().PostInitialize();
        RKActionModule::Get().PostInitialize();
    }
    ~ActionScripts() override
    {
        RKActionModule::Get().Terminate();
        EventModule::Get().Terminate();
    }
};

TEST_F(ActionScripts, SayWhatTheyAre)
{
    // The rows must keep their order, since s and a are made early and used to the end. Once a is
    // registered as 'Briefing', killing 'Other' leaves it in place, while killing 'Briefing' ends
    // it and the old a is refused with a type error.
    const struct {
        const char *lines, *answer;
    } cases[] = {
        {"App.RKAction_CreateNull()", "None"},
        {"s = App.RKSequence_Create(); s.IsSkippable(), s.IsUseRealTime(), s.IsGlobalAbortSurvivor(), s.IsPlaying()",
         "(0, 0, 0, 0)"},
        {"s.SetSkippable(5); s.SetUseRealTime(1); s.IsSkippable(), s.IsUseRealTime()", "(1, 1)"},
        {"a = App.RKSoundAction_Create('horn'); s.AddAction(a); s.GetNumActions(), s.GetAction(0) == a", "(1, True)"},
        {"a.GetSequence() == s, a.IsPartOfSequence(s), a.IsPartOfSequence(None), s.IsPartOfSequence(s)",
         "(True, 1, 1, 0)"},
        {"type(s.GetAction(1))", "the sequence has no such action"},
        {"t = App.RKTimedAction(); t.SetDuration(2); t.GetDuration(), App.RKTimedAction_Cast(s)", "(2.0, None)"},
        {"a.SetupEditControls('x'), a.ConstructDescription(None, None)", "(0, None)"},
        {"App.RKScriptAction_Create('Harbour'), App.RKScriptAction_Create(5, 'Open')", "(None, None)"},
        {"App.delete_RKActionManager(App.g_kRKActionManager); App.RKActionManager_RegisterAction(a, 'Briefing')",
         "None"},
        {"App.RKActionManager_KillActions('Other'); s.GetAction(0) == a", "True"},
        {"App.RKActionManager_KillActions('Briefing'); a.IsPlaying()", "Type error. Expected _p_RKAction"},
        {"App.RKConditionAction_Create().Play()", "None"},
        {"c = App.RKConditionAction_Create(); asked = []; c.SetEvaluationFunction(lambda *a: asked.append(a)); asked",
         "[()]"},
    };
    for (const auto& [lines, answer] : cases)
        EXPECT_EQ(Run(lines), answer) << lines;
}

// A scene goes on after whatever a script does, but for a function that is not there.
TEST_F(ActionScripts, EndAsTheirFunctionSays)
{
    // Entering __main__ as Harbour.Gate lets the action find these functions without a file.
    // IsOver looks the action up by its ID after Play, where None means it has gone. Count answers
    // 0 only if all the arguments arrive: 20 - 20.
    Run(R"(
import sys
sys.modules['Harbour.Gate'] = sys.modules['__main__']
def Answer(action, answer): return answer
def Fail(action): raise ValueError('no water')
def End(action): action.Completed(); return 1
def Count(action, *rest): return len(rest) - 20
def IsOver(*words):
    action = App.RKScriptAction_Create('Harbour/Gate', *words)
    id = action.GetObjID()
    action.Play()
    return App.RKObject_GetRKObjectPtr(id) is None
)");
    const struct {
        const char *arguments, *isOver;
    } cases[] = {
        {"'Answer', 0", "True"},   {"'Answer', None", "True"},
        {"'Answer', 0.5", "True"}, {"'Answer', 'later'", "True"},
        {"'Answer', 1", "False"},  {"'Fail'", "True"},
        {"'End'", "True"},         {"'Count', *range(20)", "True"},
        {"'Missing'", "False"},
    };
    for (const auto& [arguments, isOver] : cases)
        EXPECT_EQ(Run(std::string("IsOver(") + arguments + ")"), isOver) << arguments;
}

TEST_F(ActionScripts, MayEndWhileTheyAskForTheirSet)
{
    // GetSet completes the very action whose Play is asking for the set. It finds change because
    // Harbour is __main__ here, where Run binds its names.
    Run("import sys\nsys.modules['Harbour'] = sys.modules['__main__']\ndef GetSet(): change.Completed()");
    EXPECT_EQ(Run("change = App.ChangeRenderedSetAction_Create('Harbour'); change.Play(); change.IsPlaying()"),
              "Type error. Expected _p_RKAction");
}

} // namespace
