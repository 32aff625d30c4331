#pragma once

#include "framework/ProgramConstants.h"
#include "framework/events/RKEventHandlerObject.h"
#include "ui/RKRect.h"
#include "ui/drawing/RKIconBatch.h"

class RKPane;
class NiRenderer;

// The states of an interface object that scripts and subclasses turn on and off. A line gives name, flag, and what sets
// and clears it; the class and its script functions are made from these lines. The first list takes "update" (lay it
// out again).
// clang-format off
#define UI_STATES(X) \
    X(Enabled, RKUIO_ENABLED, SetEnabled, SetDisabled) \
    X(Selected, RKUIO_SELECTED, SetSelected, SetNotSelected) \
    X(Highlighted, RKUIO_HIGHLIGHTED, SetHighlighted, SetNotHighlighted) \
    X(Visible, RKUIO_VISIBLE, SetVisible, SetNotVisible) \
    X(Exclusive, RKUIO_EXCLUSIVE, SetExclusive, SetNotExclusive) \
    X(UseParentBatch, RKUIO_USE_PARENT_BATCH, SetUseParentBatch, SetNotUseParentBatch) \
    X(BatchChildPolys, RKUIO_BATCH_CHILD_POLYS, SetBatchChildPolys, SetNotBatchChildPolys)
#define UI_TRAITS(X) \
    X(SkipParent, RKUIO_SKIP_PARENT, SetSkipParent, SetNoSkipParent) \
    X(AlwaysHandleEvents, RKUIO_ALWAYS_HANDLE_EVENTS, SetAlwaysHandleEvents, SetNotAlwaysHandleEvents) \
    X(NoFocus, RKUIO_NO_FOCUS, SetNoFocus, SetNotNoFocus)
// clang-format on

// Base class of all widgets: an icon, a text, a pane with children.
//
// Its position is relative to its pane's upper left corner and is rounded to whole pixels, like its size; both are
// fractions of the screen, y downward. It is drawn as retained quads, which the subclass creates in `Layout` and keeps
// (see RKIconPoly); they live in the object's own batches or in an ancestor's (`GetBatchList`). Nothing is shown or
// laid out unless the object and all its ancestors are visible.
//
// Subclasses that show quads override Layout, ReleaseQuads, OffsetQuads and ClipQuads. An object belongs to its pane.
class RKUIObject : public RKEventHandlerObject {
    RK_CLASS(RKUIObject, RKEventHandlerObject, 513, Creatable{}, OwnHandlers{})

    explicit RKUIObject(std::int32_t id = 0) : RKEventHandlerObject(id) {}
    ~RKUIObject() override; // leaves its pane

    // -- The tree -----------------------------------------------------------------------------------------------------
    RKPane* GetParent() const;             // null for the root pane too
    bool IsRoot() const { return isRoot; } // the top of the shown tree
    // Leaves its old pane first. Being in the new one's list is another thing: that is the pane's `InsertChild`.
    virtual void SetParent(RKPane* newParent, bool update = true);
    // The pane in which a person would say it lies: those with the trait SkipParent are passed over, but for the
    // outermost.
    RKPane* GetConceptualParent() const;
    RKUIObject* GetCommonAncestor(RKUIObject* other); // itself or one above it
    bool HasAncestor(const RKUIObject* pane) const;

    // -- Position and size --------------------------------------------------------------------------------------------
    const RKRect& GetBounds() const { return bounds; }
    void SetBounds(const RKRect& rect, bool update = true);
    float GetLeft() const { return bounds.left; }
    float GetTop() const { return bounds.top; }
    float GetRight() const { return bounds.GetRight(); }
    float GetBottom() const { return bounds.GetBottom(); }
    float GetWidth() const { return bounds.width; }
    float GetHeight() const { return bounds.height; }
    NiPoint2 GetPosition() const { return bounds.GetPosition(); }
    virtual void SetPosition(float x, float y, bool update = true);
    virtual void Move(float dx, float dy, bool update = true);
    virtual void Resize(float width, float height, bool update = true);
    virtual NiPoint2 GetDesiredSize() { return {bounds.width, bounds.height}; }

    enum Corner : std::int32_t { ALIGN_UL, ALIGN_UR, ALIGN_BL, ALIGN_BR };
    // Brings one of its corners to one of the other's; without another object, to the same corner of its pane.
    void AlignTo(const RKUIObject* other, std::int32_t ownCorner, std::int32_t otherCorner, bool update = true);

    bool IsWithin(NiPoint2 point) const; // in the object's own frame, edges included
    NiPoint2 GetScreenOffset() const;    // where its upper left corner is on the screen
    // What of it can be seen, in its pane's frame and on the screen; all zero when that is nothing.
    RKRect GetClipRect() const;
    RKRect GetScreenClipRect() const;

    // -- States -------------------------------------------------------------------------------------------------------
    std::uint32_t GetFlags() const { return flags; }
#define UI_STATE(Name, flag, Set, Clear)                                                                               \
    bool Is##Name() const { return flags & flag; }                                                                     \
    virtual void Set(bool update = true);                                                                              \
    virtual void Clear(bool update = true);
    UI_STATES(UI_STATE)
#undef UI_STATE
#define UI_TRAIT(Name, flag, Set, Clear)                                                                               \
    bool Is##Name() const { return flags & flag; }                                                                     \
    virtual void Set() { flags |= flag; }                                                                              \
    virtual void Clear() { flags &= ~std::uint32_t{flag}; }
    UI_TRAITS(UI_TRAIT)
#undef UI_TRAIT
    virtual bool IsCompletelyEnabled() const; // with all ancestors
    virtual bool IsCompletelyVisible() const { return flags & RKUIO_COMPLETELY_VISIBLE; }
    // Runs when the object is put into a pane. Showing and hiding only pass the bit down and do not call this.
    virtual void UpdateCompletelyVisible() { PropagateVisibility(); }

    // -- Focus and mouse ----------------------------------------------------------------------------------------------
    // A pane's focus child has the focus; the true focus is where the chain of them ends, from the root pane down.
    bool HasFocus() const;
    bool HasTrueFocus() const;
    bool IsInTrueFocusPath() const;
    virtual RKUIObject* GetFocusLeaf() { return this; }
    virtual std::int32_t FocusHeight() { return 0; }
    virtual void GotFocus(bool) {}
    virtual void GotTrueFocus(bool) {}
    virtual void GotTrueFocusPath(bool update) { SetHighlighted(update); }
    virtual void LostFocus(bool) {}
    virtual void LostTrueFocus(bool) {}
    virtual void LostTrueFocusPath(bool update) { SetNotHighlighted(update); }
    virtual void MouseEntered(RKUIObject* previous); // what was under the mouse at this depth before, or null
    virtual void MouseExited(RKUIObject* next);

    // -- Layout and drawing -------------------------------------------------------------------------------------------
    virtual void Layout() {}
    virtual void ReleaseQuads() {}
    virtual void OffsetQuads(NiPoint2) {}
    virtual void ClipQuads(const RKRect&) {} // cuts off what lies outside this part of the screen
    virtual void Draw(NiRenderer& renderer);
    void ForgetBatches(); // with their order, in which they are drawn; the next layout makes new ones

    // -- After a change of resolution, in three passes over all objects: new icons, new sizes, new positions ----------
    virtual void IconGroupsSwitched() {}
    virtual void ScreenResized() {}
    virtual void LayoutChanged() {}
    // Where its quads belong. Null for a detached object that would use its parent's.
    RKIconBatchList* GetBatchList();

    void Print(int level, int depth = -1) const override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    // Called when the enabled, selected, highlighted or exclusive flag changes.
    virtual void StateSet(std::uint32_t /*flag*/, bool /*update*/) {}
    // Moves the object, and its quads with it when it was wholly in view. True when it has to be laid out instead.
    bool MoveTo(NiPoint2 position);
    void MakeRoot(); // the whole screen, whatever that measures
    bool HasFlag(std::uint32_t flag) const { return flags & flag; }
    virtual void PropagateVisibility(); // recomputes RKUIO_COMPLETELY_VISIBLE of the object and all below it
    void SetFlag(std::uint32_t flag, bool on) { flags = on ? flags | flag : flags & ~flag; }

private:
    friend class RKPane;

    void MouseHandler(RKEvent* event);
    void KeyboardHandler(RKEvent* event);

    ObjRef<RKPane> parent;
    bool isRoot = false;
    RKRect bounds;
    std::uint32_t flags = RKUIO_VISIBLE;
    RKIconBatchList batches;
};
