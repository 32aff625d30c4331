/*
 * Finds widgets for keyboard focus by walking a pane's children, and moves the focus between
 * panes. The sibling searches share FindWidget, which takes a step direction and a test: first and
 * last look for a child that is an element itself, while next and previous also accept a child
 * that contains one. LeavePane works downwards from the pane it enters, and ForceFocusOnObject
 * works upwards from an object.
 */
#include "widgets/FocusNavigation.h"

#include "ui/RKPane.h"
#include "ui/controls/RKButton.h"

#include <algorithm>

bool FocusNavigation::IsUIElement(const RKUIObject* object, std::int32_t mask)
{
    const auto states = static_cast<std::uint32_t>(mask);
    // All states in the mask must be set, not just one: with a mask of 6, flags of 4 give 4 and
    // fail. A mask of 0 accepts an object in any state.
    if (!object || (object->GetFlags() & states) != states)
        return false;
    constexpr std::int32_t types[] = {CT_HX_MENU,        CT_HX_ROUNDED_BUTTON, CT_HX_BUTTON, RKButton::ms_RTTI.type,
                                      CT_HX_NUMERIC_BAR, CT_ENG_POWER_CTRL};
    return std::ranges::any_of(types, [object](std::int32_t type) { return object->IsTypeOf(type); });
}

bool FocusNavigation::HasUIElement(const RKUIObject* object, std::int32_t mask)
{
    if (IsUIElement(object, mask))
        return true;
    const auto* pane = Cast<RKPane>(const_cast<RKUIObject*>(object));
    for (const RKUIObject* child = pane ? pane->GetFirstChild() : nullptr; child; child = pane->GetNextChild(child))
        if (HasUIElement(child, mask))
            return true;
    return false;
}

// Steps through the siblings, starting at `child`, until one fits.
template <auto Next, auto Fits> static RKUIObject* FindWidget(const RKPane& pane, RKUIObject* child, std::int32_t mask)
{
    while (child && !Fits(child, mask))
        child = (pane.*Next)(child);
    return child;
}

RKUIObject* FocusNavigation::GetFirstUIElement(const RKPane* pane, std::int32_t mask)
{
    return pane ? FindWidget<&RKPane::GetNextChild, &IsUIElement>(*pane, pane->GetFirstChild(), mask) : nullptr;
}

RKUIObject* FocusNavigation::GetLastUIElement(const RKPane* pane, std::int32_t mask)
{
    return pane ? FindWidget<&RKPane::GetPrevChild, &IsUIElement>(*pane, pane->GetLastChild(), mask) : nullptr;
}

RKUIObject* FocusNavigation::GetNextUIElement(const RKPane* pane, std::int32_t mask)
{
    return pane ? FindWidget<&RKPane::GetNextChild, &HasUIElement>(*pane, pane->GetNextChild(pane->GetFocus()), mask)
                : nullptr;
}

RKUIObject* FocusNavigation::GetPrevUIElement(const RKPane* pane, std::int32_t mask)
{
    return pane ? FindWidget<&RKPane::GetPrevChild, &HasUIElement>(*pane, pane->GetPrevChild(pane->GetFocus()), mask)
                : nullptr;
}

void FocusNavigation::LeavePane(const RKPane& pane, bool isForward, std::int32_t mask)
{
    const auto findFirst = [isForward, mask](const RKPane& in) {
        return isForward ? FindWidget<&RKPane::GetNextChild, &HasUIElement>(in, in.GetFirstChild(), mask)
                         : FindWidget<&RKPane::GetPrevChild, &HasUIElement>(in, in.GetLastChild(), mask);
    };
    ObjRef<RKPane> outer = pane.GetParent();
    RKUIObject* next = isForward ? GetNextUIElement(outer, mask) : GetPrevUIElement(outer, mask);
    // Nothing follows, so the search wraps round; if no other sibling fits, it can come back to
    // the pane being left.
    if (!next && outer)
        next = findFirst(*outer);
    while (next && outer) {
        // A numeric bar counts as a single widget, so the descent stops there even if it is a
        // pane. The reference is taken before SetFocus, so the loop can end if the focus change
        // destroys the pane.
        const ObjRef<RKPane> inside = next->IsTypeOf(CT_HX_NUMERIC_BAR) ? nullptr : Cast<RKPane>(next);
        outer->SetFocus(next);
        outer = inside;
        next = inside ? findFirst(*inside) : nullptr;
    }
}

void FocusNavigation::ForceFocusOnObject(RKUIObject* object)
{
    for (ObjRef<RKUIObject> next = object; next && next->GetParent();) {
        const ObjRef<RKPane> pane = next->GetParent();
        // Panes that already focus the right child are left alone, so they get no repeated focus
        // change.
        if (pane->GetFocus() != next)
            pane->SetFocus(next);
        next = pane;
    }
}
