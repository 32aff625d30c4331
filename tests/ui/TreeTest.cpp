/*
 * Tests how widgets behave as a tree: rectangles and pixel snapping, the order and parentage of
 * children, visibility and clipping, and the way the focus travels. Most tests hang panes under
 * g_kRootWindow, which forgets them after each test, then change one pane and check what that did
 * to its relatives. Tellers write what happens to them into one shared string. Said() returns and
 * empties it, so a test calls it once before the step that it wants to hear.
 */
#include "tests/ui/UIProgram.h"

#include "ui/FocusManager.h"
#include "ui/controls/RKFrame.h"
#include "ui/windows/RKFrameWindow.h"

class Tree : public UIProgram {
protected:
    static Teller* Add(RKPane& parent, const char* name, float x = 0, float y = 0, float width = 0.25f,
                       float height = 0.25f)
    {
        auto* pane = new Teller(name, width, height);
        parent.AddChild(pane, x, y);
        return pane;
    }

    // With names of one letter the result reads as the order of the children, front first. The
    // cast is unchecked, so each child of the pane has to be a Teller.
    static std::string Names(const RKPane& pane)
    {
        std::string names;
        for (std::int32_t i = 0; i < pane.GetTrueNumChildren(); ++i)
            names += static_cast<const Teller*>(pane.GetTrueNthChild(i))->name;
        return names;
    }
};

TEST(Rect, ClipsAndContains)
{
    const RKRect screen(0, 0, 1, 1);
    // The numbers are left, top, width and height. The third case spans -0.25 to 0.25 across and
    // 0.75 to 1.25 down, so the screen leaves 0 to 0.25 and 0.75 to 1.
    const struct {
        RKRect rect, clipped;
        RKRect::Containment containment;
    } cases[] = {
        {{0.25f, 0.25f, 0.5f, 0.5f}, {0.25f, 0.25f, 0.5f, 0.5f}, RKRect::COMPLETELY_WITHIN_RECT},
        {{0, 0, 1, 1}, {0, 0, 1, 1}, RKRect::COMPLETELY_WITHIN_RECT},
        {{-0.25f, 0.75f, 0.5f, 0.5f}, {0, 0.75f, 0.25f, 0.25f}, RKRect::PARTIALLY_WITHIN_RECT},
        {{-1, -1, 3, 3}, {0, 0, 1, 1}, RKRect::NOT_WITHIN_RECT}, // no corner inside
        {{1, 0, 0.5f, 0.5f}, {}, RKRect::PARTIALLY_WITHIN_RECT}, // only touches
        {{2, 2, 1, 1}, {}, RKRect::NOT_WITHIN_RECT},
    };
    for (const auto& [rect, clipped, containment] : cases) {
        RKRect cut = rect;
        cut.ClipTo(screen);
        EXPECT_EQ(cut, clipped) << rect.left;
        EXPECT_EQ(screen.GetContainment(rect), containment) << rect.left;
    }
    // A rectangle without width contains nothing, not even its equal.
    EXPECT_EQ(RKRect(0, 0, 0, 1).GetContainment({0, 0, 0, 1}), RKRect::NOT_WITHIN_RECT);
}

TEST_F(Tree, PositionsSnapToPixels)
{
    // 0.1234 * 1024 is 126.4 and becomes 126 pixels. Below, -0.0006 is -0.61 pixels across and
    // becomes -1, while 0.0006 is 0.46 pixels down and becomes 0. Exactly half a pixel goes up to
    // 1.
    RKPane pane(0.1234f, 0.5f);
    EXPECT_EQ(pane.GetBounds(), RKRect(0, 0, 126 / 1024.0f, 384 / 768.0f));
    pane.SetPosition(-0.0006f, 0.0006f);
    EXPECT_EQ(pane.GetPosition(), (NiPoint2{-1 / 1024.0f, 0}));
    EXPECT_EQ(RKUIModule::PixelAlignValue(0.5f / 1024), 1 / 1024.0f);
}

TEST_F(Tree, ChildrenHaveTheirOrder)
{
    RKPane pane(1.0f, 1.0f);
    // Each case inserts into the row that the cases before it have left. A position past the end
    // appends. A negative one counts from the end, so -1 puts d before the last child, and one too
    // far below zero inserts at the front.
    const struct {
        const char* name;
        std::int32_t position;
        const char* then;
    } cases[] = {{"a", 0, "a"},     {"b", 1, "ab"},      {"c", 99, "abc"},
                 {"d", -1, "abdc"}, {"e", -10, "eabdc"}, {"f", 1, "efabdc"}};
    for (const auto& [name, position, then] : cases) {
        pane.InsertChild(position, new Teller(name, 0.1f, 0.1f));
        EXPECT_EQ(Names(pane), then);
    }
    RKUIObject* a = pane.GetNthChild(2);
    EXPECT_EQ(pane.GetFocus(), a) << "the first one that came";
    EXPECT_EQ(pane.GetNthChild(-1), pane.GetLastChild());
    EXPECT_EQ(pane.GetNthChild(-6), nullptr);
    EXPECT_EQ(pane.GetNextChild(pane.GetLastChild()), nullptr);
    EXPECT_EQ(pane.GetPrevChild(a), pane.GetNthChild(1));

    // One step swaps a with its neighbour b and gives the focus to the first child, whereas
    // MoveToFront brings the focus along with a.
    pane.MoveTowardsBack(a);
    EXPECT_EQ(Names(pane), "efbadc");
    EXPECT_EQ(pane.GetFocus(), pane.GetFirstChild()) << "a step passes it on";
    pane.MoveToFront(a);
    EXPECT_EQ(Names(pane), "aefbdc");
    EXPECT_EQ(pane.GetFocus(), a);
    pane.MoveToBack(a);
    EXPECT_EQ(Names(pane), "efbdca");

    pane.GetNthChild(1)->SetNoFocus();
    pane.MoveFocus(1);
    EXPECT_EQ(pane.GetFocus(), pane.GetFirstChild()) << "the second one refuses it";
    // The true lets the move wrap around: from e at 0, two back among six children is 4. Without
    // it the move stops at the end: 4 + 5 gives 5, which is a, and not 9 - 6 = 3.
    pane.MoveFocus(-2, true);
    EXPECT_EQ(pane.GetFocus(), pane.GetNthChild(4));
    pane.MoveFocus(5);
    EXPECT_EQ(pane.GetFocus(), a);
}

TEST_F(Tree, NoWidgetHasTwoParents)
{
    RKPane *left = Add(g_kRootWindow, "l"), *right = Add(g_kRootWindow, "r"), *child = Add(*left, "c");
    // Adding a child that already has a parent moves it, so the old parent must let go of it.
    right->AddChild(child);
    EXPECT_EQ(left->GetNumChildren(), 0);
    child->AddChild(right);
    right->AddChild(right);
    EXPECT_EQ(right->GetParent(), &g_kRootWindow) << "not into itself, nor into what it holds";

    child->SetParent(left);
    EXPECT_EQ(right->GetNumChildren(), 0);
    // The child outlives left here and is merely without a parent afterwards, which is why the
    // test deletes it itself.
    delete left;
    EXPECT_EQ(child->GetParent(), nullptr);
    EXPECT_EQ(Names(g_kRootWindow), "r");
    delete child;
}

// Each would be deleted again with the window.
TEST_F(Tree, PartsOfWindowsMayDieAlone)
{
    auto* window = new RKFrameWindow(0.5f, 0.5f, nullptr);
    g_kRootWindow.AddChild(window);
    // The true count covers the window's own parts, the frame pane and the sub pane.
    // GetNumChildren counts what callers have added, and has to cope with a sub pane that is gone.
    EXPECT_EQ(window->GetTrueNumChildren(), 2);
    delete window->GetFramePane();
    EXPECT_EQ(window->GetTrueNumChildren(), 1);
    delete window->GetSubPane();
    EXPECT_EQ(window->GetTrueNumChildren(), 0);
    window->AddChild(nullptr);
    EXPECT_EQ(window->GetNumChildren(), 0);
}

TEST_F(Tree, WindowsPassTheirChildrenOn)
{
    auto* window = new RKFrameWindow(0.5f, 0.5f, nullptr);
    g_kRootWindow.AddChild(window, 0.25f, 0.25f);
    Teller* child = Add(*window, "c");
    EXPECT_EQ(child->GetParent(), window->GetSubPane());
    EXPECT_EQ(child->GetConceptualParent(), window);
    window->SetSkipParent();
    EXPECT_EQ(child->GetConceptualParent(), window) << "the outermost pane stands for itself";
    EXPECT_EQ(window->GetNumChildren(), 1);

    window->Resize(0.25f, 0.75f);
    EXPECT_EQ(window->GetFramePane()->GetBounds(), RKRect(0, 0, 0.25f, 0.75f));
    EXPECT_EQ(window->GetSubPane()->GetBounds(), RKRect(0, 0, 0.25f, 0.75f));
    // Set twice because indents must replace each other. One leaves 0.25 - 0.125 = 0.125 of the
    // width; if they added up, nothing would be left.
    window->SetIndent(0.125f, 0.125f);
    window->SetIndent(0.125f, 0.125f);
    EXPECT_EQ(window->GetSubPane()->GetBounds(), RKRect(0.125f, 0.125f, 0.125f, 0.625f));
}

TEST_F(Tree, OnlyWhatAllAncestorsShowIsShown)
{
    RKPane *outer = Add(g_kRootWindow, "o"), *inner = Add(*outer, "i", 0.125f, 0.125f);
    EXPECT_EQ(inner->GetClipRect(), RKRect(0.125f, 0.125f, 0.125f, 0.125f)) << "half of it sticks out";
    outer->SetNotVisible();
    EXPECT_FALSE(inner->IsCompletelyVisible());
    EXPECT_TRUE(inner->GetClipRect().IsClear());
    // Showing the inner pane sets its own flag, but it stays unseen for as long as its parent is
    // hidden.
    inner->SetNotVisible();
    inner->SetVisible();
    EXPECT_FALSE(inner->IsCompletelyVisible());
    outer->SetVisible();
    EXPECT_TRUE(inner->IsCompletelyVisible());
    outer->Resize(0, 0.25f);
    EXPECT_TRUE(inner->GetClipRect().IsClear()) << "a pane without size hides what it holds";
}

// Counts what its quads would go through.
class Plate : public RKUIObject {
    // Records the sum of all shifts, the last rectangle it was cut to, and how often it was laid
    // out, so that a test can tell which of the three ways a move took.
    RK_CLASS(Plate, RKUIObject, TYPE_OF_BASE)
    void OffsetQuads(NiPoint2 delta) override { shifted = shifted + delta; }
    void ClipQuads(const RKRect& clip) override { cut = clip; }
    void Layout() override { ++layouts; }
    NiPoint2 shifted;
    RKRect cut;
    int layouts = 0;
};

// What is wholly in view is shifted; at the edge of its pane it is cut there, on the screen; then it is laid out again.
TEST_F(Tree, MovesShiftCutOrLayOut)
{
    RKPane* pane = Add(g_kRootWindow, "p", 0.5f, 0.5f, 0.25f, 0.25f);
    auto* plate = new Plate;
    plate->Resize(0.125f, 0.125f);
    pane->AddChild(plate);
    // Adding the plate may lay it out, so the count starts here.
    plate->layouts = 0;

    plate->Move(0.125f, 0.125f);
    EXPECT_EQ(plate->shifted, (NiPoint2{0.125f, 0.125f}));
    EXPECT_TRUE(plate->cut.IsClear()) << "it still fits";
    // The plate now covers 0.6875 to 0.8125 across the screen, and its pane ends at 0.75, which
    // leaves a width of 0.0625.
    plate->Move(0.0625f, 0);
    EXPECT_EQ(plate->cut, RKRect(0.6875f, 0.625f, 0.0625f, 0.125f));
    EXPECT_EQ(plate->layouts, 0);
    // The cut quads have lost a part that a shift can't bring back, so coming back into view takes
    // a layout.
    plate->SetPosition(0, 0);
    EXPECT_EQ(plate->layouts, 1);
}

TEST_F(Tree, AlignsCorners)
{
    RKPane* pane = Add(g_kRootWindow, "p", 0.5f, 0.25f, 0.25f, 0.5f);
    RKPane* other = Add(g_kRootWindow, "o", 0.125f, 0.125f, 0.125f, 0.125f);
    RKPane* child = Add(*pane, "c", 0, 0, 0.125f, 0.125f);
    // Without another object the child aligns to its parent: 0.25 - 0.125 across and 0.5 - 0.125
    // down. The first corner is the child's own, the second belongs to the other object, and 0
    // here means the same corner.
    child->AlignTo(nullptr, RKUIObject::ALIGN_BR, 0);
    EXPECT_EQ(child->GetPosition(), (NiPoint2{0.125f, 0.375f}));
    // The two have different parents, so the match shows on the screen: the other's lower right
    // corner is at 0.125 + 0.125 both ways.
    child->AlignTo(other, RKUIObject::ALIGN_UL, RKUIObject::ALIGN_BR);
    EXPECT_EQ(child->GetScreenOffset(), (NiPoint2{0.25f, 0.25f}));
}

// Losses are told from the deepest pane upwards, then the new focus, then the new path from the
// top down. What stays in the path, such as a, hears nothing. Focusing b ends at c, because b
// still remembers c as its own focus.
TEST_F(Tree, FocusIsToldFromTheTop)
{
    RKPane *a = Add(g_kRootWindow, "a"), *b = Add(*a, "b"), *c = Add(*b, "c"), *d = Add(*a, "d");
    Said();
    a->SetFocus(d);
    EXPECT_EQ(Said(), "c no focus, c no path, b no path, d focus, d path");
    EXPECT_TRUE(a->IsInTrueFocusPath());
    a->SetFocus(b);
    EXPECT_EQ(Said(), "d no focus, d no path, c focus, b path, c path");
    // The focus falls back to the parent of what was hidden; the sibling d doesn't inherit it.
    b->SetNotVisible();
    EXPECT_EQ(g_kRootWindow.GetTrueFocus(), a);
    delete a;
    EXPECT_EQ(g_kRootWindow.GetTrueFocus(), &g_kRootWindow);
    EXPECT_FALSE(c == nullptr);
}

TEST_F(Tree, TabMovesToTheNextVisibleWidget)
{
    FocusManager order;
    RKPane *a = Add(g_kRootWindow, "a"), *inA = Add(*a, "i"), *b = Add(g_kRootWindow, "b"),
           *c = Add(g_kRootWindow, "c");
    // The focus starts in inA, which is listed twice with its parent in between. Tab has to pass
    // all three entries, or it would stay where it is.
    for (const RKPane* pane : {inA, a, inA, b, c})
        order.AddObjectToTabOrder(pane);
    order.Tab();
    EXPECT_EQ(g_kRootWindow.GetTrueFocus(), b) << "from inside the first two entries' object";
    // c is deleted while it is still listed, and Tab from b must go around to the start without
    // touching it.
    delete c;
    b->SetFocus(nullptr);
    order.Tab();
    EXPECT_EQ(g_kRootWindow.GetTrueFocus(), inA);
    b->SetNotVisible();
    order.RemoveAllObjectsUnder(a);
    order.Tab();
    EXPECT_EQ(g_kRootWindow.GetTrueFocus(), inA) << "nobody else can be seen";
}

// Takes a pane along when the focus leaves it, as a script may do.
class Quitter : public RKPane {
    RK_CLASS(Quitter, RKPane, TYPE_OF_BASE)
    void LostFocus(bool) override { Quit(fromFocus); }
    void LostTrueFocusPath(bool) override { Quit(fromPath); }
    static void Quit(RKUIObject* pane)
    {
        if (pane)
            pane->RequestDestroy();
    }
    ObjRef<RKUIObject> fromFocus, fromPath;
};

TEST_F(Tree, PanesMayDieWhileTheFocusMoves)
{
    // Each round arms one of the two callbacks. Tab moves the focus from the quitter to next, and
    // the callback destroys the pane that holds both, so the target is gone in mid-move and the
    // focus has to end at the pane beside it.
    for (const bool fromFocus : {true, false}) {
        SCOPED_TRACE(fromFocus);
        RKPane* const pane = Add(g_kRootWindow, "p");
        auto* const quitter = new Quitter;
        pane->AddChild(quitter);
        RKPane *const next = Add(*pane, "n"), *const other = Add(g_kRootWindow, "o");
        (fromFocus ? quitter->fromFocus : quitter->fromPath) = pane;
        FocusManager order;
        order.AddObjectToTabOrder(next);
        order.Tab();
        EXPECT_EQ(g_kRootWindow.GetTrueFocus(), other);
        delete other;
    }
}

TEST_F(Tree, ShowingPassesTheBitDownAndLaysOut)
{
    struct Counter : RKPane {
        // Counts, then lets the base class do the work, so the child keeps its visibility as
        // usual.
        void UpdateCompletelyVisible() override { ++updates, RKPane::UpdateCompletelyVisible(); }
        void Layout() override { ++layouts; }
        int updates = 0, layouts = 0;
    };
    auto* pane = new RKPane(0.5f, 0.5f);
    auto* child = new Counter;
    g_kRootWindow.AddChild(pane);
    pane->AddChild(child, 0, 0, false);
    pane->SetNotVisible();
    EXPECT_FALSE(child->IsCompletelyVisible());
    pane->SetVisible(false);
    pane->SetVisible();
    // Hiding and showing the parent changes the child's bit without another call of the virtual
    // method. The hide and both shows, together with the adding, lead to a single layout.
    EXPECT_EQ(child->updates, 1) << "only when it was added";
    EXPECT_EQ(child->layouts, 1);
}

// The loss has to be told before the destructor runs: once ~Teller is done, a virtual call from a
// base class no longer reaches Teller's methods.
TEST_F(Tree, DeletedChildrenLoseTheFocusFirst)
{
    auto* child = new Teller("a", 0.1f, 0.1f);
    g_kRootWindow.AddChild(child);
    Said();
    g_kRootWindow.DeleteChild(child);
    EXPECT_EQ(Said(), "a no focus, a no path, a dies");
}
