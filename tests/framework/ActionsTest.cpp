/*
 * Plays sequences, sound actions and condition actions on a test clock and compares the signs they
 * leave in the string `heard` with the expected ones. A sign is written when a step starts or when
 * an action's end event arrives, and RunUntil returns those that came during its call as
 * "signs@time". Sounds go to OneHorn, a substitute player that logs its calls, and conditions are
 * switched by hand. The saved-game tests write a running scene to memory, delete it, load it at
 * another real time and let it go on.
 */
#include "framework/actions/ActionSounds.h"
#include "framework/actions/RKConditionAction.h"
#include "framework/actions/RKSequence.h"
#include "framework/actions/RKSoundAction.h"
#include "framework/streams/RKBufferStream.h"
#include "tests/framework/PlayedActions.h"

namespace {

using Actions = PlayedActions;

TEST_F(Actions, ASequencePlaysEachMemberInItsTime)
{
    auto* sequence = WithEnd(new RKSequence, '!');
    auto* first = At('a');
    sequence->AddAction(first);
    sequence->AddAction(Open('b'), first, 1.0f);
    sequence->AddAction(At('c'), nullptr, 0.5f);
    // The delay counts from the member added last, here c at 0.5. As -3 would lie before that, it
    // counts as none and d comes together with c; e then follows at 0.5 + 0.25 = 0.75.
    sequence->AppendAction(At('d'), -3.0f);
    sequence->AppendAction(At('e'), 0.25f);
    ASSERT_EQ(sequence->GetNumActions(), 5);
    const ObjRef<RKAction> open = sequence->GetAction(1);
    sequence->Play();
    EXPECT_EQ(heard, "a");
    // A member that has ended keeps its place as a null, which callers have to expect. An index
    // equal to the count throws instead.
    EXPECT_EQ(sequence->GetAction(0), nullptr);
    EXPECT_THROW(sequence->GetAction(5), std::out_of_range);
    EXPECT_EQ(RunUntil(3), "cd@0.5 e@0.75 b@1 ");
    EXPECT_TRUE(open->IsPartOfSequence(sequence));
    // b started at 1 and does not end by itself, so the sequence is still open at 3 and ends with
    // this call.
    open->Completed();
    EXPECT_EQ(RunUntil(3), "!@3 ");
}

TEST_F(Actions, ASequenceWithoutOpenMembersIsOver)
{
    WithEnd(new RKSequence, '1')->Play();
    WithEnd(new RKSequence, '2')->Skip();
    auto* sequence = WithEnd(new RKSequence, '3');
    sequence->AddAction(At('a'));
    // Deleted outside the sequence's control, the member must not be waited for: Play ends the
    // sequence at once.
    delete sequence->GetAction(0);
    sequence->Play();
    // What cannot become a member of it: itself, what holds it, and what should follow a stranger.
    sequence = WithEnd(new RKSequence, '4');
    auto* outer = new RKSequence;
    outer->AddAction(sequence);
    (new RKSequence)->AddAction(sequence); // the only one that it knows from now on
    auto* stranger = Open('x');
    sequence->AddAction(sequence);
    // This would close a circle and has to be refused, although `sequence` by now knows another
    // holder than `outer`.
    sequence->AddAction(outer);
    sequence->AddAction(At('b'), stranger);
    EXPECT_EQ(sequence->GetNumActions(), 0);
    outer->Play();
    EXPECT_EQ(RunUntil(0), "1234@0 ");
}

// How a scene ends that is in full swing decides what is still heard of it.
TEST_F(Actions, EndingASceneEndsAllItsSteps)
{
    struct Case {
        const char* name;
        void (*end)(RKSequence* inner, RKAction* open);
        const char* heard;
    };
    // 1, 2 and 3 are the ends of the inner members, s that of the inner sequence and o that of the
    // outer one's other member. Completing completes the members too, even c, which has not
    // started: "123s". Skipping gives the sequence's own end alone.
    const Case cases[] = {
        {"complete", [](RKSequence* inner, RKAction*) { inner->Completed(); }, "123s"},
        {"skip", [](RKSequence* inner, RKAction*) { inner->Skip(); }, "s"},
        {"abort a member", [](RKSequence*, RKAction* open) { open->Abort(); }, "o"},
        {"skip all", [](RKSequence*, RKAction*) { g_kRKActionManager.SkipEvents(); }, "1"},
        {"kill", [](RKSequence*, RKAction*) { g_kRKActionManager.KillActions(); }, "s"},
        {"kill a group", [](RKSequence*, RKAction*) { g_kRKActionManager.KillActions("Briefing"); }, ""},
        {"abort all", [](RKSequence*, RKAction*) { g_kRKActionManager.GlobalAbort(); }, ""},
    };
    for (const Case& way : cases) {
        SCOPED_TRACE(way.name);
        auto* outer = new RKSequence;
        auto* inner = WithEnd(new RKSequence, 's');
        auto* open = WithEnd(Open('a'), '1');
        // The one member marked skippable, and the only one whose end is heard after SkipEvents.
        open->SetSkippable(true);
        outer->AddAction(inner);
        outer->AddAction(WithEnd(Open('z'), 'o'));
        inner->AddAction(open);
        inner->AddAction(WithEnd(Lasting(5), '2'));
        // Due one second after a step that lasts five, so it is still waiting when the scene is
        // ended at time 0.
        inner->AppendAction(WithEnd(At('c'), '3'), 1.0f);
        g_kRKActionManager.RegisterAction(open);
        g_kRKActionManager.RegisterAction(inner->GetAction(1), "Briefing");
        g_kRKActionManager.RegisterAction(inner->GetAction(2), "Debriefing");
        outer->Play();
        RunUntil(0);
        // Drops the signs of the start, so that the comparison covers the ending alone.
        heard.clear();
        way.end(inner, open);
        g_kEventManager.ProcessEvents();
        EXPECT_EQ(heard, way.heard);
        // Some ways leave actions playing, such as z after the inner sequence is completed.
        // Actions are purged before events and set up after them, and the next row starts without
        // leftovers.
        RKActionModule::Get().Purge();
        EventModule::Get().Purge();
        EventModule::Get().PostInitialize();
        RKActionModule::Get().PostInitialize();
    }
}

// -- Sounds -----------------------------------------------------------------------------------------------------------

// Knows "horn" and plays one copy after the other.
class OneHorn : public ActionSounds {
public:
    // Only one may exist at a time: the destructor takes out whatever player is set, even a newer
    // one.
    OneHorn() { Set(this); }
    ~OneHorn() override { Set(nullptr); }

    bool Has(const char* name) const override { return std::string_view(name) == "horn"; }
    // Returns 0 on failure, otherwise a new handle counted up from 1, so that the handle of an
    // earlier call no longer counts as playing. The letter is logged before the failure, which
    // makes a refused attempt visible.
    std::int32_t Play(const Request& request, RKEvent* end) override
    {
        heard += request.isLooping ? 'L' : 'P';
        if (isBroken)
            return 0;
        endEvent = end;
        isPlaying = true;
        return ++handle;
    }
    void Seek(std::int32_t, float) override { heard += '>'; }
    void Stop(std::int32_t sound) override
    {
        // An outdated handle or a second Stop does nothing; otherwise the point would be logged
        // again and the end event of a newer sound sent too early.
        if (!IsPlaying(sound))
            return;
        heard += '.';
        isPlaying = false;
        g_kEventManager.AddEvent(std::exchange(endEvent, {}));
    }
    void DropEndEvent(std::int32_t sound) override
    {
        // The sound plays on, but its Stop will have no event left to send.
        if (IsPlaying(sound))
            endEvent = {};
    }
    bool IsPlaying(std::int32_t sound) const override { return isPlaying && sound == handle; }

    std::int32_t handle = 0;
    bool isBroken = false;

private:
    EventRef endEvent;
    bool isPlaying = false;
};

TEST_F(Actions, ASoundActionEndsOnceHoweverItsSoundEnds)
{
    struct Case {
        const char* name;
        void (*end)(RKSoundAction* action, OneHorn& horn);
        const char* heard;
    };
    const Case cases[] = {
        {"to its end", [](RKSoundAction*, OneHorn& horn) { horn.Stop(horn.handle); }, ".!"},
        {"skipped", [](RKSoundAction* action, OneHorn&) { action->Skip(); }, ".!"},
        {"skipped twice", [](RKSoundAction* action, OneHorn&) { action->Skip(), action->Skip(); }, ".!"},
        {"completed", [](RKSoundAction* action, OneHorn&) { action->Completed(); }, ".!"},
        {"killed", [](RKSoundAction*, OneHorn&) { g_kRKActionManager.KillActions(); }, "."},
        {"played again",
         [](RKSoundAction* action, OneHorn& horn) {
             // Playing again stops the first sound, and its end event is processed while the
             // second one sounds. It must not end the action, so "!" comes only after the blank.
             action->Play();
             g_kEventManager.ProcessEvents();
             heard += ' ';
             horn.Stop(horn.handle);
         },
         ".P .!"},
        {"restarted",
         [](RKSoundAction* action, OneHorn&) {
             action->Restart(2);
             action->Completed();
         },
         ".P>.!"},
        {"unplayable",
         [](RKSoundAction* action, OneHorn& horn) {
             // The old sound is stopped, the attempt is logged and fails, and the action ends
             // instead of waiting for a sound that never began.
             horn.isBroken = true;
             action->Play();
         },
         ".P!"},
    };
    for (const Case& way : cases) {
        SCOPED_TRACE(way.name);
        OneHorn horn;
        auto* action = WithEnd(new RKSoundAction("horn"), '!');
        g_kRKActionManager.RegisterAction(action);
        action->Play();
        EXPECT_TRUE(action->IsPlaying());
        heard.clear();
        way.end(action, horn);
        g_kEventManager.ProcessEvents();
        EXPECT_EQ(heard, way.heard);
    }
    OneHorn horn;
    // An unknown name ends the action on Play, and Skip also ends one that has not been played.
    WithEnd(new RKSoundAction("whistle"), '1')->Play();
    WithEnd(new RKSoundAction("horn"), '2')->Skip();
    // A loop cannot go on alone.
    auto* loop = new RKSoundAction("horn", RKSAF_LOOPING | RKSAF_ALLOW_SOUND_TO_CONTINUE_PLAYING_WHEN_STOPPED);
    loop->Play();
    loop->Completed();
    auto* free = new RKSoundAction("horn", RKSAF_ALLOW_SOUND_TO_CONTINUE_PLAYING_WHEN_STOPPED);
    free->Play();
    free->Completed();
    EXPECT_EQ(RunUntil(0), "12@0 ");
    // The handle is that of the last Play, made by `free`, so its sound outlives the action.
    EXPECT_TRUE(horn.IsPlaying(horn.handle));
}

// -- Conditions -------------------------------------------------------------------------------------------------------

class Switch : public RKCondition {
    RK_CLASS(Switch, RKCondition, CT_CONDITION_SCRIPT, Creatable{})
    using RKCondition::RKCondition;
};

TEST_F(Actions, AConditionActionWaitsForItsConditions)
{
    auto* door = new Switch;
    auto* key = new Switch;
    auto* both = WithEnd(new RKConditionAction, 'b');
    auto* doorAlone = WithEnd(new RKConditionAction, 'd');
    auto* early = WithEnd(new RKConditionAction, 'e');
    WithEnd(new RKConditionAction, 'n')->Play(); // nothing to wait for
    for (auto* action : {both, doorAlone}) {
        action->AddCondition(door);
        action->AddCondition(door);
        action->AddCondition(key);
    }
    std::string combinations;
    // Setting the function asks it at once for all combinations, from the highest down: three
    // entries give 7 to 0. The first condition added is the lowest bit, so with door, door, key
    // the value 3 = 1 + 2 means door on and key off.
    doorAlone->SetEvaluationFunction([&](std::size_t conditions, std::uint32_t combination) {
        combinations += Format("%zu:%u ", conditions, combination);
        return static_cast<std::int8_t>(combination == 3);
    });
    EXPECT_EQ(combinations, "3:7 3:6 3:5 3:4 3:3 3:2 3:1 3:0 ");
    // The answer was given for no conditions at all. The key added afterwards makes it void, and
    // the action ends when the key is on.
    early->SetEvaluationFunction([](std::size_t, std::uint32_t) { return std::int8_t{0}; }); // about nothing yet
    early->AddCondition(key);
    door->SetStatus(true); // they do not play yet
    door->SetStatus(false);
    both->Play();
    doorAlone->Play();
    early->Play();
    // Ending in the middle of the news: the last one who lets go takes the condition along.
    const ObjRef<RKCondition> doorRef = door, keyRef = key;
    // `doorAlone` sees combination 3 and ends, but `both` still needs the two conditions. Once the
    // key is on too, the remaining actions end and both references turn null.
    door->SetStatus(true);
    EXPECT_TRUE(doorRef && keyRef);
    key->SetStatus(true);
    EXPECT_FALSE(doorRef || keyRef);
    EXPECT_EQ(RunUntil(0), "ndbe@0 ");
}

// -- Saved games ------------------------------------------------------------------------------------------------------

class SavedActions : public PlayedActions {
protected:
    // The base constructor empties the class table, so the record can be added only after it.
    // Loading needs it to create the conditions.
    SavedActions() { EXPECT_TRUE(ClassTable::Add(conditions)); }

    std::int32_t SaveAndForget()
    {
        RKBufferStream stream(memory.data(), static_cast<std::int32_t>(memory.size()));
        EXPECT_TRUE(Save(stream));
        Forget();
        return stream.GetPos();
    }
    bool LoadSome(std::int32_t length)
    {
        RKBufferStream stream(memory.data(), length);
        // Bytes left over count as a failure just like missing ones.
        return Load(stream) && stream.Eof();
    }
    // In a program that began at another time.
    void Resume(std::int32_t length)
    {
        ASSERT_TRUE(LoadSome(length));
        startOfRealTime += 1000;
        // The clock is set before the real-time timers are shifted by its real time, and the
        // actions resume last, when the times are right.
        SetTime(gameClock.gameTime);
        g_kRealtimeTimerManager.ShiftTimes(gameClock.realTime);
        g_kRKActionManager.ResumeAfterLoad();
    }

    static constexpr const ClassRecord* conditions[] = {&Switch::ms_RTTI};
    std::vector<char> memory = std::vector<char>(10000);
};

TEST_F(SavedActions, GoOnWhereTheyStood)
{
    const auto begin = [this] {
        SetTime(0);
        auto* scene = WithEnd(new RKSequence, '!');
        scene->AddAction(WithEnd(Lasting(1), '1'));
        scene->AppendAction(At('b'), 0.5f);
        auto* inPause = WithEnd(Lasting(0.75f), '2');
        inPause->SetUseRealTime(true);
        scene->AppendAction(inPause);
        scene->AppendAction(At('c'));
        scene->AddAction(At('d'), nullptr, 2.75f);
        scene->Play();
    };
    // The first step ends at 1, b follows 0.5 later, the real-time step runs from 1.5 to 2.25 and
    // c comes right after it. d counts from the start and ends the scene at 2.75.
    const std::string whole = "1@1 b@1.5 2c@2.25 d!@2.75 ";
    begin();
    EXPECT_EQ(RunUntil(4), whole);
    // The moments are the start, the middle and the end of the first step, the wait for b, the
    // real-time step, and the time when only d is left.
    for (const float saved : {0.0f, 0.5f, 1.0f, 1.25f, 2.0f, 2.5f}) {
        SCOPED_TRACE(saved);
        begin();
        const std::string before = RunUntil(saved);
        Resume(SaveAndForget());
        EXPECT_EQ(before + RunUntil(4), whole);
    }
}

TEST_F(SavedActions, KeepWhatTheyWaitFor)
{
    OneHorn horn;
    WithEnd(new RKSoundAction("horn"), 's')->Play();
    auto* lights = new Switch;
    auto* dark = WithEnd(new RKConditionAction, 'd');
    dark->AddCondition(lights);
    lights->SetStatus(true);
    // With a single condition `on` is 1 or 0, so the action ends when the lights go out.
    dark->SetEvaluationFunction([](std::size_t, std::uint32_t on) { return static_cast<std::int8_t>(!on); });
    dark->Play();
    for (const char* group : {"Briefing", "Debriefing"})
        g_kRKActionManager.RegisterAction(WithEnd(Lasting(0.5f), group[0]), group);
    // The pointer dies with Forget, but the loaded condition bears the same number.
    const std::int32_t lightsID = lights->GetObjID();
    const std::size_t before = RKObject::GetObjectCount();
    const std::int32_t size = SaveAndForget();
    const std::size_t empty = RKObject::GetObjectCount();

    horn.Stop(horn.handle); // it has not come back
    Resume(size);
    EXPECT_EQ(RKObject::GetObjectCount(), before - 1);
    g_kRKActionManager.KillActions("Briefing");
    // Ends `dark`. The count below shows that the action, its event and the condition are gone.
    RKObject::GetObjectByID<RKCondition>(lightsID)->SetStatus(false);
    g_kEventManager.ProcessEvents();
    EXPECT_EQ(RunUntil(0), "");
    EXPECT_EQ(RKObject::GetObjectCount(), empty + 3) << "the debriefing, its event, and that of the lost sound";
    Forget();

    // Each shorter length has to be refused, and Forget must then clear away whatever was already
    // loaded.
    for (std::int32_t length = 0; length < size; ++length) {
        ASSERT_FALSE(LoadSome(length)) << length << " of " << size << " bytes";
        Forget();
        ASSERT_EQ(RKObject::GetObjectCount(), empty) << length;
    }
}

TEST_F(SavedActions, MayHaveMoreConditionsThanATruthTable)
{
    auto* const door = new Switch;
    auto* const open = new RKConditionAction;
    // The loop includes the bound, which makes one condition more than a table can have, the same
    // door each time.
    for (std::size_t i = 0; i <= TruthTable::MOST_CONDITIONS; ++i)
        open->AddCondition(door);
    open->SetEvaluationFunction([](std::size_t, std::uint32_t) { return std::int8_t{1}; });
    EXPECT_TRUE(LoadSome(SaveAndForget()));
    Forget();
}

} // namespace
