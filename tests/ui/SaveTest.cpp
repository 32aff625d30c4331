/*
 * Writes the tree of panes and its events to memory, empties the root and reads the record back.
 * Save() stores the events before the root pane, and Load() has to read in the same order;
 * references between objects are mended when both have been read. The tests take whole trees,
 * panes that no load can make, records cut short or altered, and themes, which a manager saves by
 * itself.
 */
#include "tests/ui/UIProgram.h"

#include "framework/streams/RKBufferStream.h"
#include "ui/RKUITheme.h"
#include "ui/controls/RKTextButton.h"
#include "ui/windows/RKStringDialog.h"

#include <cstring>

class SavedTree : public UIProgram {
protected:
    // As in a saved game: buttons look for their events, which stand before the interface.
    static std::string Save()
    {
        RKBufferStream stream;
        stream.OpenBuffer(100000);
        EXPECT_TRUE(g_kEventManager.SaveEvents(stream));
        EXPECT_TRUE(g_kRootWindow.Serialize(stream));
        // The record may contain zero bytes, so its length comes from the stream's position.
        return std::string(stream.GetBuffer(), static_cast<std::size_t>(stream.GetPos()));
    }

    static bool Load(std::string record)
    {
        RKBufferStream stream(record.data(), static_cast<std::int32_t>(record.size()));
        // After damaged events the root pane is not even tried. The steps below run in any case,
        // so that nothing still waiting to be mended reaches the next load.
        const bool isWhole = RKEventManager::LoadEvents(stream) && RKObject::LoadObject(stream);
        const bool isMended = RKObject::FixupAll();
        RKObject::DropPendingFixups();
        return isWhole && isMended;
    }

    static std::string NumberBytes(std::int32_t number)
    {
        // The bytes as they lie in memory, to be found and replaced in a record.
        return std::string(reinterpret_cast<const char*>(&number), 4);
    }
};

TEST_F(SavedTree, ComesBackAsItWas)
{
    auto* dialog = new RKStringDialog(0.5f, 0.5f, "Name", {}, {}, "File:", "first", nullptr, nullptr);
    g_kRootWindow.AddChild(new RKPane(0.25f, 0.25f), 0.5f, 0.5f);
    g_kRootWindow.AddChild(dialog, 0.25f, 0.25f);
    g_kRootWindow.SetFocus(dialog);
    g_kRootWindow.SetMouseCursor("Lost", 3, RKRootPane::MCPP_VERTICAL_TOP, 2);
    g_kRootWindow.PushCursor(nullptr, 4, 0);
    // Noted as plain numbers, because ForgetAll() ends the objects behind the pointers.
    const std::int32_t dialogID = dialog->GetObjID(), focusID = g_kRootWindow.GetTrueFocus()->GetObjID();
    const std::size_t objects = RKObject::GetObjectCount();

    const std::string record = Save();
    g_kRootWindow.ForgetAll();
    ASSERT_TRUE(Load(record));
    auto* loaded = RKObject::GetObjectByID<RKStringDialog>(dialogID);
    ASSERT_EQ(g_kRootWindow.GetNthChild(1), loaded);
    EXPECT_TRUE(loaded->IsCompletelyVisible());
    EXPECT_EQ(loaded->GetCString(), "first");
    EXPECT_EQ(g_kRootWindow.GetTrueFocus()->GetObjID(), focusID);
    EXPECT_EQ(g_kRootWindow.GetMouseCursor(), nullptr) << "the content has no such pointer";
    EXPECT_EQ(RKObject::GetObjectCount(), objects - 1);
    // Deleting a loaded dialog also takes it out of its parent, which keeps only the plain pane.
    delete loaded;
    EXPECT_EQ(g_kRootWindow.GetNumChildren(), 1);
}

// Like the editors: a class with a number, but without a factory.
class UnsavedPane : public RKPane {
    RK_CLASS(UnsavedPane, RKPane, CT_EDITOR)
    using RKPane::RKPane;
};

TEST_F(SavedTree, LacksWhatNoLoadCouldMake)
{
    auto* kept = new RKPane(0.5f, 0.5f);
    const std::int32_t keptID = kept->GetObjID();
    // Stands before the pane that is kept, so the record has to leave it out completely for the
    // next one to be read.
    g_kRootWindow.AddChild(new UnsavedPane(1.0f, 1.0f));
    g_kRootWindow.AddChild(kept);
    const std::string record = Save();
    g_kRootWindow.ForgetAll();
    ASSERT_TRUE(Load(record));
    ASSERT_EQ(g_kRootWindow.GetNumChildren(), 1);
    EXPECT_EQ(g_kRootWindow.GetNthChild(0)->GetObjID(), keptID);
}

TEST_F(SavedTree, DamagedRecordsLeaveNothingBehind)
{
    // Counted before the dialog exists: each failed load must come back to this number.
    const std::size_t objects = RKObject::GetObjectCount();
    g_kRootWindow.AddChild(new RKStringDialog(0.5f, 0.5f, "Name", {}, {}, "File:", "first", nullptr, nullptr));
    const std::string record = Save();
    g_kRootWindow.ForgetAll();
    // Events are objects too, but not children of the root, so they are deleted separately or they
    // would spoil the count.
    RKObject::DeleteAll<RKEvent>();
    for (std::size_t i = 0; i < 100; ++i) {
        // From an empty record up to 99 percent: of 1000 bytes the longest try has 990, so the end
        // is missing each time.
        EXPECT_FALSE(Load(record.substr(0, record.size() * i / 100)));
        EXPECT_EQ(g_kRootWindow.GetNumChildren(), 0);
        RKObject::DeleteAll<RKEvent>();
        EXPECT_EQ(RKObject::GetObjectCount(), objects);
    }
}

// Each would end in a walk without end, or in a second end of one object.
TEST_F(SavedTree, NoPaneComesBackInsideItself)
{
    auto *outer = new RKPane(1.0f, 1.0f), *middle = new RKPane(1.0f, 1.0f), *inner = new RKPane(1.0f, 1.0f);
    g_kRootWindow.AddChild(outer);
    outer->AddChild(middle);
    middle->AddChild(inner);
    const std::string record = Save();
    // The record of a pane begins with its type and ID, four bytes each. These eight find the
    // innermost one.
    const std::string innerStart = NumberBytes(RKPane::ms_RTTI.type) + NumberBytes(inner->GetObjID());
    const std::int32_t otherIDs[] = {outer->GetObjID(), middle->GetObjID(), RKObject::ID_ROOT_PANE};
    g_kRootWindow.ForgetAll();
    for (const std::int32_t id : otherIDs) {
        std::string bad = record;
        const std::int32_t type = id == RKObject::ID_ROOT_PANE ? RKRootPane::ms_RTTI.type : RKPane::ms_RTTI.type;
        // The innermost pane now claims the ID of one that contains it, with the type to match, so
        // the type cannot give it away. Eight bytes replace eight, so nothing behind them moves.
        bad.replace(bad.find(innerStart), 8, NumberBytes(type) + NumberBytes(id));
        EXPECT_FALSE(Load(bad));
        EXPECT_EQ(g_kRootWindow.GetNumChildren(), 0);
    }
}

TEST_F(SavedTree, ThemesComeBack)
{
    RKUIThemeManager themes, loaded;
    for (const char* name : {"Brass", "Iron"}) {
        // This theme ends with each round, so the manager has to keep a copy of its own.
        RKUITheme theme(name);
        theme.dialog = {"FrameDialog", 0.5f};
        themes.AddTheme(theme);
    }
    EXPECT_TRUE(themes.SetCurrentTheme("Iron"));
    // Case matters in names, and the failed choice leaves "Iron" current, as the loaded themes
    // show below.
    EXPECT_FALSE(themes.SetCurrentTheme("iron"));
    RKBufferStream stream;
    stream.OpenBuffer(1000);
    EXPECT_TRUE(themes.SaveToStream(stream));
    // Saving has left the position behind the last byte written; loading starts at the first.
    stream.Seek(0, 0);
    EXPECT_TRUE(loaded.LoadFromStream(stream));
    ASSERT_TRUE(loaded.GetCurrentTheme());
    EXPECT_STREQ(loaded.GetCurrentTheme()->GetThemeName(), "Iron");
    EXPECT_EQ(loaded.FindTheme("Brass")->dialog.scale, 0.5f);
}
