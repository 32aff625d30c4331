#pragma once

#include "ui/RKPane.h"

// A pane with an inner pane that takes its children, so that it can have decorations around them. The inner pane is the
// window's own first child.
class RKWindow : public RKPane {
    RK_CLASS(RKWindow, RKPane, 524, Creatable{}, OwnHandlers{})

    explicit RKWindow(std::int32_t id = 0) : RKPane(id) {}
    // Without a pane for the inside it makes one. That reaches from the indent to the window's far edges.
    RKWindow(float width, float height, float indentX = 0, float indentY = 0, RKPane* interior = nullptr);

    virtual RKPane* GetSubPane() const { return Cast<RKPane>(GetTrueNthChild(0)); }
    void SetIndent(float x, float y);
    void SetSimpleResize() { SetFlag(RKWINDOW_SIMPLE_RESIZE, true); }
    // The pane inside grows with the window, unless the flag RKWINDOW_SIMPLE_RESIZE is set.
    void Resize(float width, float height, bool update = true) override;

    // -- These act on the pane inside, and do nothing without one -----------------------------------------------------
    void SetExclusive(bool update = true) override;
    void SetNotExclusive(bool update = true) override;
    void InsertChild(std::int32_t position, RKUIObject* child, float x = 0, float y = 0, bool update = true) override;
    void RemoveChild(RKUIObject* child, bool update = true) override;
    void DeleteChild(RKUIObject* child, bool update = true) override;
    void KillChildren() override;
    std::int32_t GetNumChildren() const override;
    RKUIObject* GetFirstChild() const override;
    RKUIObject* GetLastChild() const override;
    RKUIObject* GetNthChild(std::int32_t position) const override;
    RKUIObject* GetNextChild(const RKUIObject* child) const override;
    RKUIObject* GetPrevChild(const RKUIObject* child) const override;
    void MoveToFront(RKUIObject* child, bool update = true) override;
    void MoveToBack(RKUIObject* child, bool update = true) override;
    void SetFocus(RKUIObject* child, bool update = true) override; // that pane itself can have it too
    RKUIObject* GetFocus() const override;
    void MoveFocus(std::int32_t steps, bool wrap = false, bool update = true) override;
};
