/*
 * Checks how a face swaps images and mouth shapes, when its actions end, and how lip-sync files
 * are written and played. Small test nodes record what they are asked to do: the portrait keeps
 * its images, the head adds animation names to heard. The tests move the clock, let timers and
 * events run, and compare the text, in which '!' is an action's end and @ the time. The head also
 * holds the end callback of its animation until another replaces it or a test calls Finish.
 */
#include "framework/actions/AnimatedNode.h"
#include "framework/actions/AnimationTable.h"
#include "framework/actions/RKAnimAction.h"
#include "framework/actions/RKSequence.h"
#include "framework/faces/FaceTexture.h"
#include "framework/faces/RKPhonemeAction.h"
#include "framework/faces/RKPhonemeSequence.h"
#include "framework/streams/RKBufferStream.h"
#include "framework/streams/RKFileStream.h"
#include "platform/files/File.h"
#include "tests/framework/PlayedActions.h"
#include "tests/platform/TestFolder.h"

#include <cstring>

namespace {

// Shows the images that it was given, the last one on top.
class Portrait : public FaceTexture {
    NI_CLASS(Portrait, FaceTexture)
    void Apply() override { drawn.clear(); }
    void SetImage(const char* name) override { drawn += std::string(drawn.empty() ? "" : " ") + name; }
    // Images count as seen from here on, so a SetImage that no UpdateTarget follows stays out of
    // the comparisons. The counter shows whether a redraw took place at all.
    void UpdateTarget() override { seen = drawn, ++updates; }
    std::string drawn, seen;
    int updates = 0;
};

// Says which animation begins, and ends it when another takes its place.
class Head : public AnimatedNode {
    NI_CLASS(Head, AnimatedNode)
    void SetBlendTime(float seconds) override { blendTime = seconds; }
    bool UseAnimation(const char* name, bool, float, const End& next) override { return Begin(name, next); }
    bool SetExclusiveAnimation(const char* name, float, bool, const End& next) override { return Begin(name, next); }
    bool SetNonExclusiveAnimation(const char* name, float, bool, const End& next) override { return Begin(name, next); }
    bool SetExclusiveAnimationUseDefault(const char* name, float, bool, const End& next) override
    {
        return Begin(name, next);
    }
    void UseAnimationPosition(const char* name) override { Begin(name, {}); }

    void Finish()
    {
        // The end is emptied before the call, so a callback that begins another animation or
        // finishes the head again does not meet the same end twice.
        if (const End last = std::exchange(end, {}); last.call)
            last.call(last.argument);
    }
    float blendTime = 0;

private:
    bool Begin(const char* name, const End& next)
    {
        heard += name;
        // With the same argument the old end is dropped without a call, since the same listener
        // goes on with a new animation.
        if (next.argument != end.argument)
            Finish();
        end = next;
        return true;
    }
    End end;
};

struct Movements : AnimationTable {
    Movements() { Set(this); }
    ~Movements() override { Set(nullptr); }
    std::optional<float> GetLength(const char* name) const override
    {
        if (std::string_view(name) == "unknown")
            return {};
        return std::string_view(name) == "still" ? 0.0f : 1.0f;
    }
};

class Faces : public PlayedActions {
protected:
    Faces()
    {
        face->AddTarget(portrait, "Image");
        face->AddTarget(head, "Head");
        face->AddImageGroup("Image", "Speak");
        face->AddImageGroup("Image", "Blink");
    }
    std::string Seen() const { return portrait->seen; }

    Movements movements;
    const NiPointer<Portrait> portrait = new Portrait;
    const NiPointer<Head> head = new Head;
    const NiPointer<RKPhonemeGenerator> face = new RKPhonemeGenerator;
};

TEST_F(Faces, AnImageTakesThePlaceOfItsGroup)
{
    face->ShowImage("Image", "Scar");
    face->ShowImage("Image", "SpeakU");
    face->ShowImage("Image", "Blink1");
    face->ShowImage("Image", "SpeakA");
    EXPECT_EQ(Seen(), "Scar Blink1 SpeakA");
    face->ShowImage("Image", "Speak");
    EXPECT_EQ(Seen(), "Scar Blink1");
    face->SetOverlaysEnabled(false);
    // With overlays off, the hiding is remembered but not drawn; switching them on again redraws
    // without Blink1.
    const int updates = portrait->updates;
    face->HideImage("Image", "Blink1");
    EXPECT_EQ(portrait->updates, updates);
    face->SetOverlaysEnabled(true);
    EXPECT_EQ(Seen(), "Scar");

    // Together with a movement of the head that begins later.
    RKPhoneme surprise;
    surprise.AddPart("Image", "Blink");
    surprise.AddPart("Head", "nod", 0.25f);
    WithEnd(new RKPhonemeAction(face, surprise), '!')->Play();
    EXPECT_EQ(RunUntil(0.25f), "nod!@0.25 ");
    SetTime(0);

    // For a while only, and then only if it is still there.
    face->Apply("Image", "SpeakE", 0.5f);
    EXPECT_EQ(Seen(), "Scar SpeakE");
    RunUntil(0.25f);
    // SpeakE would go at 0.5, but SpeakA replaces it and has its own end at 0.25 + 0.5 = 0.75. The
    // earlier end must not take SpeakA away.
    face->Apply("Image", "SpeakA", 0.5f);
    EXPECT_EQ(Seen(), "Scar SpeakA");
    RunUntil(0.5f);
    EXPECT_EQ(Seen(), "Scar SpeakA");
    RunUntil(0.75f);
    EXPECT_EQ(Seen(), "Scar");
}

TEST_F(Faces, MouthsKeepInStepWithTheGame)
{
    struct Case {
        const char* name;
        // With -1 the end falls on the beginning of the last shape, at 0.5. A duration of 0.25
        // counts from there and gives 0.75, the sixth step of 0.125.
        float step, duration;
        const char* heard;
    };
    const Case cases[] = {
        {"at once at the end", 0.125f, -1, "ac-a!"}, // "-" for each step without a change
        {"with steps that pass over a shape", 0.375f, -1, "ca!"},
        {"with a duration of its own", 0.125f, 0.25f, "ac-a-!"},
    };
    face->CreateEntry("Head", "a", 0.1f);
    face->CreateEntry("Head", "b", 0.1f);
    face->CreateEntry("Head", "c", 0.1f);
    for (const Case& line : cases) {
        SCOPED_TRACE(line.name);
        SetTime(0);
        auto* mouth = new RKPhonemeSequence(face);
        mouth->SetDuration(line.duration);
        // Shapes count from 1, so these are a, c and a. In steps of 0.375 the first look finds c,
        // as a was over at 0.25, and the second at 0.75 finds the last a and the end together.
        mouth->AddEntry(1, 0, 0.25f);
        mouth->AddEntry(3, 0.25f, 0.25f);
        mouth->AddEntry(1, 0.5f, 0.5f);
        WithEnd(mouth, '!')->Play();
        heard.clear();
        for (int i = 1; i <= 8 && heard.find('!') == std::string::npos; ++i) {
            SetTime(static_cast<float>(i) * line.step);
            const std::size_t before = heard.size();
            RKPhonemeSequence::UpdateAll(line.step);
            g_kTimerManager.Update(gameClock.gameTime);
            g_kEventManager.ProcessEvents();
            if (heard.size() == before)
                heard += '-';
        }
        EXPECT_EQ(heard, line.heard);
        head->Finish();
    }
}

TEST_F(Faces, AnimationActionsEndWithTheirAnimation)
{
    struct Case {
        const char* animation;
        // Looping actions end by the clock, after the duration set or else the table's length; the
        // others wait for the head's callback.
        bool isLooping, blend;
        float duration; // 0: the animation's
        const char* heard;
        float blendTime;
    };
    const Case cases[] = {
        {"nod", true, true, 0, "nod!@1 ", 0.34f}, {"nod", true, true, 0.2f, "nod!@0.25 ", 0.15f},
        {"nod", false, true, 0.2f, "nod", 0.15f}, // until it says so itself
        {"nod", false, false, 0, "nod", 0},       {"unknown", true, true, 0, "!@0 ", 0},
        {"still", true, true, 0, "", 0.34f},
    };
    for (const Case& move : cases) {
        SCOPED_TRACE(
            Format("%s %d %d %g", move.animation, move.isLooping, move.blend, static_cast<double>(move.duration)));
        SetTime(0);
        head->blendTime = 0;
        auto* action = WithEnd(new RKAnimAction(head, move.animation, true, move.isLooping, false, move.blend), '!');
        const ObjRef<RKAction> open = action;
        if (move.duration > 0)
            action->SetDuration(move.duration);
        heard.clear();
        action->Play();
        const std::string atOnce = heard;
        EXPECT_EQ(atOnce + RunUntil(2), move.heard);
        EXPECT_FLOAT_EQ(head->blendTime, move.blendTime);
        const bool waits = std::string_view(move.heard) == "nod";
        EXPECT_EQ(open != nullptr, waits || std::string_view(move.heard).empty());
        head->Finish();
        // Finish closes the actions that waited for the head. The one of length 0 gets no call and
        // is deleted by hand below, where the pointer of the others is null.
        EXPECT_EQ(open != nullptr, std::string_view(move.heard).empty());
        delete open.Get();
        g_kEventManager.ProcessEvents();
    }
}

// -- Lip-sync files ---------------------------------------------------------------------------------------------------

std::string Number(std::uint32_t number, int bytes)
{
    std::string text;
    for (; bytes > 0; --bytes, number >>= 8)
        text += static_cast<char>(number & 255);
    return text;
}

std::string Mark(int frame, const std::string& name)
{
    // Puts the frame at offset 8 and the name's length at 16, in one byte, so a name has 255
    // characters at most.
    return std::string(8, '.') + Number(static_cast<std::uint32_t>(frame), 2) + std::string(6, '.') +
           Number(static_cast<std::uint32_t>(name.size()), 1) + std::string(3, '.') + name;
}

std::string MarkerFile(std::uint32_t rate, const std::string& marks)
{
    // The header has 24 + 4 + 228 = 256 bytes. Behind it "PMR " is a false start, and in "PPMRK"
    // the search must begin again at the second P.
    return std::string(24, '.') + Number(rate, 4) + std::string(228, '.') + "some PMR soundPPMRK" + marks;
}

// "sign start length" for each record.
std::string ReadLips(const char* file)
{
    RKFileStream stream;
    std::string text;
    if (!stream.Open(file, "rb"))
        return "no file";
    while (!stream.Eof()) {
        const std::int32_t sign = stream.ReadID();
        const double start = stream.ReadFloat(), length = stream.ReadFloat();
        text += Format("%d %.3g %.3g, ", sign, start, length);
    }
    return text;
}

TEST_F(Faces, LipSyncFilesComeFromMarks)
{
    const TestFolder folder;
    // A sound runs from the mark before it to its own: 15/30 gives 0 to 0.5, then 45/30 gives 0.5
    // to 1.5. The step from frame 50 back to 49 wraps in 16 bits to 65535, and 65535/30 is the
    // length 2.18e+03.
    const std::string marks = Mark(15, "0x0041") + Mark(45, "0x006d+0x0061") + Mark(50, "click") + Mark(49, "0x02ad");
    // The cut file stops 30 bytes into the second mark, which needs 20 + 13 = 33, so that mark is
    // left out.
    const struct Case {
        const char* name;
        std::string file;
        const char* lips;
    } cases[] = {
        {"whole", MarkerFile(30, marks), "2 0 0.5, 40 0.5 1, 0 1.5 0.167, 148 1.67 2.18e+03, "},
        {"cut", MarkerFile(30, marks).substr(0, 256 + 19 + 26 + 30), "2 0 0.5, "},
        {"no marks", MarkerFile(30, ""), "no file"},
        {"no rate", MarkerFile(0, marks), "no file"},
        {"no header", "PMRK", "no file"},
    };
    for (const Case& line : cases) {
        SCOPED_TRACE(line.name);
        // A file from the line before would pass for output where the conversion writes none.
        DeleteFile("line.LIP");
        ASSERT_TRUE(ReplaceFile("line.mrk", line.file));
        const bool isConverted = RKPhonemeGenerator::ConvertMarkerFile("line.mrk", "line.LIP", phonemeTable);
        EXPECT_EQ(ReadLips("line.LIP"), line.lips);
        EXPECT_EQ(isConverted, std::string_view(line.lips) != "no file");
    }
}

TEST_F(Faces, SpeechBecomesMouths)
{
    const TestFolder folder;
    for (const char* shape : {"1", "2", "3", "4", "5"})
        face->CreateEntry("Head", shape, 0.25f);
    // a, o and b; a sign that the table does not have counts as silence.
    RKBufferStream lips;
    lips.OpenBuffer(5 * 12);
    for (const auto& [sign, start] : {std::pair(2, 0.0f), {16, 0.125f}, {3, 0.5f}, {900, 0.75f}, {-1, 0.875f}}) {
        lips.WriteID(sign);
        lips.WriteFloat(start);
        lips.WriteFloat(0.25f);
    }
    for (const bool hasTable : {true, false}) {
        lips.Seek(0, RKFileStream::FROM_START);
        SetTime(0);
        RKSequence* speech =
            hasTable ? face->GenerateSequence(lips, phonemeTable) : face->GenerateSequence(lips, {}, 36);
        speech->Play();
        // The table turns sign 2 into shape 3, sign 3 into 5 and the unknown 900 into 1. Without
        // it the sign is the shape's own number, and 900 is not heard.
        EXPECT_EQ(RunUntil(2), hasTable ? "3@0 5@0.5 1@0.75 " : "2@0 3@0.5 ");
        head->Finish();
    }

    SetTime(0);
    struct Range {
        std::int32_t lowest, highest;
        std::size_t keys;
    };
    // Both bounds belong to the range, 0 to 0 stands for the five shapes together, and 7 to 9
    // meets none.
    const Range ranges[] = {{2, 4, 3}, {0, 0, 5}, {3, 3, 1}, {7, 9, 0}};
    for (const auto& [lowest, highest, keys] : ranges) {
        SCOPED_TRACE(lowest);
        RKSequence* babble = face->GenerateRandomSequence(10, "babble.LIP", lowest, highest);
        const std::string written = ReadLips("babble.LIP");
        // A length of 10 in shapes of 0.25 makes 40 records. Without a fitting shape the file is
        // still there but empty, since "no file" would put a letter into seen.
        EXPECT_EQ(std::count(written.begin(), written.end(), ','), keys ? 40 : 0);
        std::string seen;
        char last = 0;
        for (std::size_t i = 0; i < written.size(); i = written.find(", ", i) + 2) {
            EXPECT_TRUE(written[i] != last || keys == 1);
            last = written[i];
            if (seen.find(last) == std::string::npos)
                seen += last;
        }
        EXPECT_EQ(seen.size(), keys);
        // The sequence was not played, so the test frees it; its action goes first, while the
        // sequence can still name it.
        delete babble->GetAction(0);
        delete babble;
    }
    EXPECT_EQ(face->GenerateRandomSequence(0, nullptr, 0, 0), nullptr);
}

} // namespace
