/*
 * Checks how bridge characters choose among animations and spoken lines, how they are saved, how
 * lip files are made from marks, and how bones sway. The Crew fixture plays the current game and
 * gives the character bare actions, which a test ends by hand. Its references to them turn null
 * once an action is destroyed, which is how the tests see that something was dropped. Each Tick
 * advances the clock, delivers events and then updates the character, so an action's done event is
 * known before the next choice. The tests of lip files and bones work without the fixture.
 */
#include "bridge/BridgeClasses.h"
#include "bridge/crew/CharacterAction.h"
#include "bridge/crew/CharacterClass.h"
#include "bridge/crew/CharacterSpeakingQueue.h"
#include "bridge/crew/RotateBonesController.h"
#include "engine/animation/NiKeyframeController.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/streams/RKBufferStream.h"
#include "models/animation/RKAnimNode.h"
#include "models/animation/RKAnimationManagerClass.h"
#include "platform/files/File.h"
#include "tests/framework/EventProgram.h"
#include "tests/platform/TestFolder.h"
#include "world/WorldClasses.h"
#include "world/sets/CurrentGame.h"

#include <numbers>

namespace {

std::vector<const ClassRecord*> CrewClasses()
{
    // A character's record can name classes of the world as well as those of the bridge, so both
    // lists are entered.
    std::vector<const ClassRecord*> classes(WorldClasses().begin(), WorldClasses().end());
    classes.insert(classes.end(), BridgeClasses().begin(), BridgeClasses().end());
    return classes;
}

// A character without a model or scripts. Its animations and lines are plain actions, which play until they are ended.
class Crew : public EventProgram, CurrentGame {
protected:
    Crew() : EventProgram(CrewClasses()) { CurrentGame::Set(this); }
    ~Crew() override
    {
        // The character and the ship go first, while the action manager and the current game they
        // may turn to still exist. The clock is global and is reset for the next test.
        character = nullptr;
        ship = nullptr;
        g_kRKActionManager.Shutdown();
        CurrentGame::Set(nullptr);
        gameClock = {};
    }
    ObjectClass* GetPlayer() const override { return ship.get(); }

    void Tick()
    {
        // The time moves before the events are handled, so events and character see the same
        // moment.
        gameClock.gameTime += 0.1f;
        g_kEventManager.ProcessEvents();
        character->Update(gameClock.gameTime);
    }
    ObjRef<RKAction> Animate(CharacterAnimationType type, const char* target = nullptr)
    {
        const ObjRef<RKAction> action = new RKAction;
        // The character takes the action over and may destroy it at once, in which case the
        // returned reference is already null.
        character->SetCurrentAnimation(action, type, 0, target);
        return action;
    }
    ObjRef<RKAction> Speak(std::int32_t priority)
    {
        const ObjRef<RKAction> line = new RKAction;
        // As with animations, a line that is refused is destroyed, and the caller gets a null
        // reference.
        character->AddSoundToQueue(line, priority, 0);
        return line;
    }
    static const char* StateOf(const RKAction* action)
    {
        // A null reference counts as ended, so an action that is merely completed but still
        // referred to by the character reads as waiting.
        return !action ? "ended" : action->IsPlaying() ? "plays" : "waits";
    }

    std::unique_ptr<ObjectClass> ship = std::make_unique<ObjectClass>();
    std::unique_ptr<CharacterClass> character = std::make_unique<CharacterClass>();
};

TEST_F(Crew, ANewAnimationMeetsAnOlderOne)
{
    // The outcome gives the older animation first, then the newer. A second breathing or
    // interruptable animation is dropped while one plays, but other types can push an older one
    // out. Turning back cancels a turn that still waits only if both name the same target:
    // "Captain" ends the two, no target leaves both waiting. Once the turn plays, the way back has
    // to wait for it. A type that does not exist waits and ends nothing.
    const struct Case {
        CharacterAnimationType older;
        bool isPlaying;
        CharacterAnimationType newer;
        const char* newTarget; // the older one's is "Captain"
        const char* outcome;
    } cases[] = {
        {CAT_BREATHE, true, CAT_BREATHE, nullptr, "plays ended"},
        {CAT_BREATHE, true, CAT_INTERRUPTABLE, nullptr, "ended waits"},
        {CAT_INTERRUPTABLE, true, CAT_INTERRUPTABLE, nullptr, "plays ended"},
        {CAT_INTERRUPTABLE, false, CAT_TURN, nullptr, "ended waits"},
        {CAT_NON_INTERRUPTABLE, true, CAT_TURN, nullptr, "plays waits"},
        {CAT_TURN, false, CAT_TURN_BACK, "Captain", "ended ended"},
        {CAT_TURN, false, CAT_TURN_BACK, nullptr, "waits waits"},
        {CAT_TURN, true, CAT_TURN_BACK, "Captain", "plays waits"},
        {CAT_GLANCE, false, CAT_GLANCE_BACK, "Captain", "ended ended"},
        {CAT_GLANCE, false, CAT_GLANCE_BACK, "Door", "waits waits"},
        {CAT_GLANCE, true, CAT_NON_INTERRUPTABLE, nullptr, "ended waits"},
        {CAT_GLANCE, true, static_cast<CharacterAnimationType>(99), nullptr, "plays waits"},
    };
    for (const Case& line : cases) {
        SCOPED_TRACE(&line - cases);
        // A fresh character for each case, so that nothing waits from the one before.
        character = std::make_unique<CharacterClass>();
        const ObjRef<RKAction> older = Animate(line.older, "Captain");
        // The tick is what starts the older animation; without it the newer one meets it still
        // waiting.
        if (line.isPlaying)
            Tick();
        const ObjRef<RKAction> newer = Animate(line.newer, line.newTarget);
        EXPECT_EQ(StateOf(older) + std::string(" ") + StateOf(newer), line.outcome);
    }
}

TEST_F(Crew, ATurnedCharacterPlaysOnlyWhatCannotBeInterrupted)
{
    const ObjRef<RKAction> turn = Animate(CAT_TURN, "Captain");
    const ObjRef<RKAction> glance = Animate(CAT_GLANCE, "Door"), gesture = Animate(CAT_INTERRUPTABLE);
    Tick();
    turn->Completed();
    // The first tick brings the news that the turn has ended, and what had queued up behind it is
    // thrown away, not played to someone facing elsewhere.
    Tick(), Tick();
    EXPECT_FALSE(glance || gesture);
    EXPECT_STREQ(character->GetTurnTowardsLocation(), "Captain");

    const ObjRef<RKAction> flinch = Animate(CAT_NON_INTERRUPTABLE);
    // The turn back is asked for after the flinch and waits for it, so the flinch still plays
    // while the character is turned.
    character->TurnBack();
    Tick();
    EXPECT_STREQ(StateOf(flinch), "plays");
    flinch->Completed();
    Tick(), Tick();
    EXPECT_EQ(character->GetTurnTowardsLocation(), nullptr);
    EXPECT_FALSE(character->IsAnimating());
}

TEST_F(Crew, LinesPlayByPriority)
{
    const ObjRef<RKAction> remark = Speak(CSP_SPONTANEOUS);
    EXPECT_FALSE(Speak(7)) << "a priority that does not exist is spontaneous, and he has something to say already";
    EXPECT_STREQ(StateOf(remark), "waits");
    // Either of these is more urgent than a remark, which is dropped instead of waiting. The
    // critical line then plays first although it was queued last.
    const ObjRef<RKAction> normal = Speak(CSP_NORMAL), critical = Speak(CSP_MISSION_CRITICAL);
    EXPECT_FALSE(remark);
    Tick();
    EXPECT_STREQ(StateOf(critical), "plays");
    EXPECT_STREQ(StateOf(normal), "waits");

    critical->Abort(); // which sends no done event
    // Without an event, the character must notice by itself that the line is gone, or the normal
    // one would wait forever.
    EXPECT_FALSE(character->IsSpeaking());
    Tick();
    EXPECT_STREQ(StateOf(normal), "plays");
    EXPECT_EQ(character->GetLastTalkTime(), gameClock.gameTime);
}

TEST_F(Crew, EachSpeaksWhetherOthersDoOrNot)
{
    // A second character with its own queue: its remark plays while the first one is talking.
    CharacterClass mate;
    const ObjRef<RKAction> line = Speak(CSP_NORMAL), next = Speak(CSP_NORMAL), remark = new RKAction;
    mate.AddSoundToQueue(remark, CSP_SPONTANEOUS, 0);
    mate.Update(gameClock.gameTime);
    Tick();
    EXPECT_EQ(StateOf(line) + std::string(" ") + StateOf(remark), "plays plays");
    // Ten minutes pass while the first line still plays. The next one is not too old for that and
    // keeps its place.
    gameClock.gameTime += 600;
    Tick();
    EXPECT_STREQ(StateOf(next), "waits") << "only remarks are dropped";

    character->ClearAnimations();
    // The question covers all characters, and the mate's remark is still playing.
    EXPECT_TRUE(CharacterClass::IsSomeoneSpeaking());
    remark->Completed();
    EXPECT_FALSE(CharacterClass::IsSomeoneSpeaking());
}

TEST_F(Crew, TheDoneEventOfAClearedLineDoesNotEndTheNextOne)
{
    // The line is started and then cleared, which leaves its done event in the queue.
    Speak(CSP_NORMAL);
    Tick();
    character->ClearAnimations();
    const ObjRef<RKAction> first = Speak(CSP_NORMAL), second = Speak(CSP_NORMAL);
    // The first new line must already be playing when the old event comes in with the next tick.
    // Taking that event for its own would end it and start the second.
    character->Update(gameClock.gameTime); // before the event arrives
    Tick();
    EXPECT_STREQ(StateOf(first), "plays");
    EXPECT_STREQ(StateOf(second), "waits");
}

TEST_F(Crew, ARecordThatIsCutShortIsRefused)
{
    // Fills the character's lists one by one, so that the cuts below fall into every kind of entry
    // and not just into empty lists.
    character->SetName("Helm");
    character->ReplaceBodyAndHead(nullptr, nullptr);
    character->GetFace().AddImage("SpeakA", "mouth.tga");
    character->GetFace().AddExpression({}, 1, 2);
    character->AddAnimation("WheelBreathe", "Crew.Breathe");
    character->AddRandomAnimation("Crew.Work", CharacterClass::BOTH, 2, false);
    character->AddPositionZoom("Wheel", 0.4f, "Helm");
    Animate(CAT_TURN, "Captain"), Animate(CAT_NON_INTERRUPTABLE), Speak(CSP_NORMAL), Speak(CSP_NORMAL);
    Tick();
    std::vector<char> bytes(4096);
    RKBufferStream saved(bytes.data(), static_cast<std::int32_t>(bytes.size()));
    ASSERT_TRUE(character->Serialize(saved));
    const std::int32_t length = saved.GetPos();
    character = nullptr;
    // Events left by the character are handled now; otherwise they could still be counted as
    // objects below and vanish during the loop.
    g_kEventManager.ProcessEvents();

    const std::size_t objectsBefore = RKObject::GetObjectCount();
    // Tries every shorter beginning of the record. A cut one must give no character and leave no
    // object behind, which the count shows. The last round has the full length, so its character
    // stays for the checks after the loop.
    for (std::int32_t cut = 1; cut <= length; ++cut) {
        RKBufferStream stream(bytes.data(), cut);
        character.reset(RKObject::LoadObject<CharacterClass>(stream));
        ASSERT_EQ(character != nullptr, cut == length) << cut;
        ASSERT_TRUE(character || RKObject::GetObjectCount() == objectsBefore) << cut;
    }
    RKObject::DropPendingFixups();
    EXPECT_EQ(character->GetPositionZoom("Wheel"), 0.4f);
    EXPECT_TRUE(character->IsGoingToAnimate());
}

TEST(CharacterActions, PartsOfALineFollowTheWholeName)
{
    const TestFolder folder;
    const auto writeMarks = [](const char* file, char sign) { // one mark of 15 frames, at 30 a second
        std::string header(256, '\0'), mark(20, '\0');
        // The mark ends at frame 15, which is half a second at 30 a second, and its text has 6
        // characters: "0x004" and the sign. With the signs 1, 2 and 3 the texts are 0x0041 to
        // 0x0043, the codes of A, B and C.
        header[24] = 30, mark[8] = 15, mark[16] = 6;
        return ReplaceFile(file, header + "PMRK" + mark + "0x004" + sign);
    };
    // Sorted as text, part10 would come before part2. The signs show that the parts are joined by
    // number, after the file with the whole name.
    ASSERT_TRUE(writeMarks("x part10.lwv", '3') && writeMarks("x part2.lwv", '2') && writeMarks("x.lwv", '1'));
    CharacterAction::ConvertFolderLWVs(".");

    RKFileStream lips;
    ASSERT_TRUE(lips.Open("x.LIP", "rb"));
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(lips.ReadID(), 2 + i); // A, B, C
        // Each part starts where the one before ended: at 0, 0.5 and 1 second, each lasting half a
        // second.
        EXPECT_EQ(lips.ReadFloat(), 0.5f * static_cast<float>(i));
        EXPECT_EQ(lips.ReadFloat(), 0.5f);
    }
    EXPECT_TRUE(lips.Eof());
}

// -- The small motions of bones ---------------------------------------------------------------------------------------

NiPointer<RKAnimNode> MakeSkeleton(const char* boneName, NiKeyframeData* keys = nullptr)
{
    // A model with a single bone, which is thus child 0, where DegreesTurned looks for it.
    const NiPointer<RKAnimNode> model = new RKAnimNode;
    auto* bone = new NiNode;
    bone->SetName(boneName);
    model->AttachChild(bone);
    const NiPointer<NiKeyframeController> keyframes = new NiKeyframeController;
    keyframes->SetTarget(bone);
    keyframes->SetData(keys);
    return model;
}

float DegreesTurned(RKAnimNode& model)
{
    // Follows a direction between two axes, so a turn about x or z moves it by only about 0.71 of
    // its angle, and one about the diagonal itself not at all. The bone must start unrotated for
    // this to measure the motion alone.
    const NiPoint3 diagonal = NiPoint3(1, 0, 1).Unitized();
    return (model.GetChildAt(0)->GetRotation() * diagonal).AngleTo(diagonal) * 180 / std::numbers::pi_v<float>;
}

TEST(BoneMotions, NeitherPileUpNorStop)
{
    const NiPointer<RKAnimNode> model = MakeSkeleton("Bip01 Spine1"); // the first bone, with fewer motions than a head
    const NiPointer<RotateBonesController> motions = new RotateBonesController;
    motions->SetTarget(model);
    motions->StartNow();
    for (int period = 0; period < 20; ++period) {
        float largest = 0;
        for (int tick = 1; tick <= 100; ++tick) {
            // Each period covers 10 s in steps of a tenth, and time runs on through all 20. The
            // largest turn has to be the same in each: growth would mean that offsets add up, a
            // drop that the motion dies out.
            model->Update(static_cast<float>(100 * period + tick) / 10);
            largest = std::max(largest, DegreesTurned(*model));
        }
        // Half a degree times 0.71 gives the 0.35.
        EXPECT_NEAR(largest, 0.35f, 0.05f) << period; // half a degree, about an axis at 45 degrees to the diagonal
    }
}

TEST(BoneMotions, DoNotCountTwiceWhenAnAnimationBlendsIn)
{
    const NiPointer<NiKeyframeData> atRest = new NiKeyframeData;
    // Two equal keys without any rotation, so whatever turn is measured later comes from the
    // motions.
    atRest->rotations = {{0, {}}, {5, {}}};
    g_kAnimationManager.MapDefaultAnimation(MakeSkeleton("Bip01 L Clavicle", atRest), "Rest");
    const NiPointer<RKAnimNode> model = MakeSkeleton("Bip01 L Clavicle");
    const NiPointer<RotateBonesController> motions = new RotateBonesController;
    motions->SetTarget(model);
    motions->StartNow();
    model->Update(1);
    EXPECT_NEAR(DegreesTurned(*model), 3, 0.01f);
    model->SetExclusiveAnimation("Rest", 1, false, {});
    // The blend has barely begun and starts from a bone that is already turned by 3 degrees. If
    // that turn were taken as part of the pose and added again, the bone would stand near 6.
    model->Update(1.01f);
    EXPECT_NEAR(DegreesTurned(*model), 3, 0.05f);
    // The manager is shared by the whole program, so the mapped animation must not outlive the
    // test.
    g_kAnimationManager.ClearAnimations();
}

} // namespace
