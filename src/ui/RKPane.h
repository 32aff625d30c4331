#pragma once

#include "ui/RKUIObject.h"

#include <vector>

// A container widget, which owns its children.
//
// The first child is in front: it is drawn last and gets mouse events first. One child may have the focus and gets the
// keys. `AddChild` adds at the back.
//
// Windows forward the operations on children to an inner pane. To reach a window's own children, call the base class:
// `window.RKPane::GetFirstChild()`.
class RKPane : public RKUIObject {
    RK_CLASS(RKPane, RKUIObject, 516, Creatable{}, OwnHandlers{})

    explicit RKPane(std::int32_t id = 0) : RKUIObject(id) {}
    RKPane(float width, float height) { RKUIObject::Resize(width, height, false); }
    ~RKPane() override;

    // -- Children -----------------------------------------------------------------------------------------------------
    // In front of the child that has this position now; -1 is the last one's, and from their number on it goes behind
    // all. A child leaves its old pane. No pane takes itself or one that it lies in.
    virtual void InsertChild(std::int32_t position, RKUIObject* child, float x = 0, float y = 0, bool update = true);
    void AddChild(RKUIObject* child, float x = 0, float y = 0, bool update = true)
    {
        InsertChild(LAST, child, x, y, update);
    }
    void PrependChild(RKUIObject* child, float x = 0, float y = 0, bool update = true)
    {
        InsertChild(0, child, x, y, update);
    }
    virtual void RemoveChild(RKUIObject* child, bool update = true); // the caller owns it then
    virtual void DeleteChild(RKUIObject* child, bool update = true);
    virtual void KillChildren();

    virtual std::int32_t GetNumChildren() const { return GetTrueNumChildren(); }
    virtual std::int32_t FindPos(const RKUIObject* child) const; // -1 when it is not here
    virtual RKUIObject* GetFirstChild() const { return GetTrueNthChild(0); }
    virtual RKUIObject* GetLastChild() const { return GetTrueNthChild(GetTrueNumChildren() - 1); }
    virtual RKUIObject* GetNthChild(std::int32_t position) const { return GetTrueNthChild(position); }
    virtual RKUIObject* GetNextChild(const RKUIObject* child) const;
    virtual RKUIObject* GetPrevChild(const RKUIObject* child) const;
    // The pane's own, whatever a subclass passes on. Negative positions count from the end.
    std::int32_t GetTrueNumChildren() const { return static_cast<std::int32_t>(children.size()); }
    RKUIObject* GetTrueNthChild(std::int32_t position) const
    {
        const std::int32_t count = GetTrueNumChildren();
        if (position >= count || position <= -count)
            return nullptr;
        return children[static_cast<std::size_t>(position < 0 ? position + count : position)];
    }
    // The same, and null when the child is not of this class.
    template <class T> T* GetOwnChild(std::int32_t position) const { return Cast<T>(GetTrueNthChild(position)); }

    virtual void MoveToFront(RKUIObject* child, bool update = true); // gives it the focus too
    virtual void MoveTowardsFront(RKUIObject* child, bool update = true);
    virtual void MoveToBack(RKUIObject* child, bool update = true);
    virtual void MoveTowardsBack(RKUIObject* child, bool update = true);

    // -- Focus --------------------------------------------------------------------------------------------------------
    virtual void SetFocus(RKUIObject* child, bool update = true); // null: none
    virtual RKUIObject* GetFocus() const { return focus; }
    // So many children on, towards the back; negative steps towards the front.
    virtual void MoveFocus(std::int32_t steps, bool wrap = false, bool update = true);
    RKUIObject* GetFocusLeaf() override;
    std::int32_t FocusHeight() override;

    void SetUseParentBatch(bool update = true) override;
    void SetNotUseParentBatch(bool update = true) override;
    void SetBatchChildPolys(bool update = true) override;
    void SetNotBatchChildPolys(bool update = true) override;
    void SetVisible(bool update = true) override; // with `update` it lays out a visible pane too

    void Layout() override;
    void ReleaseQuads() override;
    void OffsetQuads(NiPoint2 delta) override;
    void ClipQuads(const RKRect& clip) override;
    void Draw(NiRenderer& renderer) override;

    void Print(int level, int depth = -1) const override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    static constexpr std::int32_t LAST = 0x7FFFFFFF;

    // A snapshot of the children, first to last, for iterating while handlers may delete, move or add some. Children
    // that have left the pane read as null.
    class Snapshot {
    public:
        explicit Snapshot(const RKPane& pane_);
        ~Snapshot() { all.resize(begin); }
        Snapshot(const Snapshot&) = delete;
        Snapshot& operator=(const Snapshot&) = delete;

        std::size_t GetSize() const { return size; }
        RKUIObject* operator[](std::size_t i) const;

    private:
        static std::vector<ObjRef<RKUIObject>> all; // of all walks under way, one behind the other

        const RKPane* pane;
        std::size_t begin, size;
    };

    // Hands the event to one object; nothing for null or a hidden one.
    static void PassOn(RKEvent* event, RKUIObject* receiver);

    // A child left without a call of `RemoveChild` or `DeleteChild`: it was destroyed, or another pane took it.
    virtual void ChildLeft() {}
    void PropagateVisibility() override;

private:
    friend class RKUIObject;

    void Unlink(RKUIObject& child);
    RKUIObject* FindFocusable(const RKUIObject* besides = nullptr) const; // the first one
    bool Reorder(const RKUIObject* child, std::int32_t steps);            // false when it stays where it is
    void MoveOneStep(RKUIObject* child, std::int32_t step, bool update);
    void BatchChildren(bool on, bool update);
    void LoadChildren(Record& record);

    void MouseHandler(RKEvent* event);
    void KeyboardHandler(RKEvent* event);
    void FocusHandler(RKEvent* event);

    std::vector<RKUIObject*> children; // owned
    RKUIObject* focus = nullptr;       // one of them
};
