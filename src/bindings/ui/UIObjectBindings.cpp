/*
 * Exposes rectangles, pixel alignment, the common element operations, panes and the root pane to
 * scripts. Each class has a constexpr table of functions and constants, and AddUIObjectBindings
 * turns the tables into script classes and links g_kRootWindow by name. Macros, expanded over
 * lists of states and traits, generate the repetitive flag functions of RKUIObject. Getters for
 * points and rectangles write into an object the script passes in, so the script works on a copy
 * and has to call a setter to change the element.
 */
#include "script/binding/Bindings.h"
#include "ui/RKRootPane.h"
#include "ui/RKUIModule.h"
#include "ui/controls/RKIcon.h"

namespace Bindings {

// -- Rectangles and whole pixels --------------------------------------------------------------------------------------

constexpr ScriptFunction rectFunctions[] = {
    create<RKRect, float, float, float, float>(),
    method<&RKRect::Set>("Set"),
    method<&RKRect::Clear>("Clear"),
    method<&RKRect::GetLeft>("GetLeft"),
    method<&RKRect::GetTop>("GetTop"),
    method<&RKRect::GetWidth>("GetWidth"),
    method<&RKRect::GetHeight>("GetHeight"),
    method<&RKRect::GetRight>("GetRight"),
    method<&RKRect::GetBottom>("GetBottom"),
    method<+[](const RKRect& rect, NiPoint2& point) { point = rect.GetPosition(); }>("GetPosition"),
    method<&RKRect::SetLeft>("SetLeft"),
    method<&RKRect::SetTop>("SetTop"),
    method<&RKRect::SetWidth>("SetWidth"),
    method<&RKRect::SetHeight>("SetHeight"),
    method<&RKRect::SetRight>("SetRight"),
    method<&RKRect::SetBottom>("SetBottom"),
    method<+[](RKRect& rect, const NiPoint2& point) { rect.SetPosition(point); }>("SetPosition"),
    method<&RKRect::IsEmpty>("IsEmpty"),
    method<&RKRect::IsClear>("IsClear"),
    method<&RKRect::DoesIntersect>("DoesIntersect"),
    method<&RKRect::IsWithin>("IsWithin"),
    method<&RKRect::ClipTo>("ClipTo"),
    saved<+[](const RKRect& rect) { return std::vector{rect.left, rect.top, rect.width, rect.height}; },
          +[](const std::vector<float>& sides) {
              // Mirrors the order in the saving lambda: left, top, width, height, not right and
              // bottom. A rectangle at 10, 20 sized 30 by 40 is saved as {10, 20, 30, 40} and
              // rebuilt from the same four numbers. Any other count yields nullptr instead of
              // reading past the end of the vector. The new rectangle belongs to whoever called
              // the lambda.
              return sides.size() == 4 ? new RKRect(sides[0], sides[1], sides[2], sides[3]) : nullptr;
          }>(),
    {"NOT_WITHIN_RECT", RKRect::NOT_WITHIN_RECT},
    {"COMPLETELY_WITHIN_RECT", RKRect::COMPLETELY_WITHIN_RECT},
    {"PARTIALLY_WITHIN_RECT", RKRect::PARTIALLY_WITHIN_RECT},
};

// These are bound with function instead of method, so no module object is passed along. The
// PixelAlignPoint lambda takes its point by const reference and returns the aligned one, so a
// script has to use the result.
constexpr ScriptFunction uiModuleFunctions[] = {
    function<&RKUIModule::PixelAlignValue>("PixelAlignValue", true),
    function<+[](const NiPoint2& point) { return RKUIModule::PixelAlignPoint(point); }>("PixelAlignPoint"),
    function<&RKUIModule::PixelAlignRect>("PixelAlignRect"),
};

// -- What all elements can do -----------------------------------------------------------------------------------------

// Scripts see the flag itself, not just whether it is set.
using Element = RKUIObject;
// The result is the masked bit as a signed number: if the flag were 0x4, a set flag would read as
// 4 and a clear one as 0. Scripts should test for nonzero and not compare with 1, and a flag in
// bit 31 would come out negative. The macro leaves the comma after it to its user.
#define FLAG_FUNCTION(Name, flag)                                                                                      \
    method<+[](const RKUIObject& object) { return static_cast<std::int32_t>(object.GetFlags() & flag); }>("Is" #Name)
// Makes the entries for one state whose changes take an update argument, true unless the script
// says otherwise. With made-up arguments (Open, OPEN, Show, Hide) it yields IsOpen, Show, Hide,
// ToggleOpen and SetOpenFlag. Toggle asks the element's own IsOpen and calls the opposite method;
// the Flag form treats any nonzero number as on. The trailing comma lets a list macro expand it
// repeatedly with nothing in between.
#define STATE_FUNCTIONS(Name, flag, Set, Clear)                                                                        \
    FLAG_FUNCTION(Name, flag), method<&RKUIObject::Set>(#Set, true), method<&RKUIObject::Clear>(#Clear, true),         \
        method<+[](Element& e, bool update) { e.Is##Name() ? e.Clear(update) : e.Set(update); }>("Toggle" #Name,       \
                                                                                                 true),                \
        method<+[](Element& e, int on, bool update) { on ? e.Set(update) : e.Clear(update); }>("Set" #Name "Flag",     \
                                                                                               true),
// The same five entries for a trait, but without an update argument: Toggle and the Flag form call
// the two methods with no arguments. Moving a name between the trait list and the state list
// therefore changes the signatures scripts see.
#define TRAIT_FUNCTIONS(Name, flag, Set, Clear)                                                                        \
    FLAG_FUNCTION(Name, flag), method<&RKUIObject::Set>(#Set), method<&RKUIObject::Clear>(#Clear),                     \
        method<+[](Element& e) { e.Is##Name() ? e.Clear() : e.Set(); }>("Toggle" #Name),                               \
        method<+[](Element& e, std::int32_t on) { on ? e.Set() : e.Clear(); }>("Set" #Name "Flag"),

// A pointer to a member function carries no default arguments, so the defaults scripts get are
// spelled out here, and a default changed in the C++ declaration does not reach them. Print, for
// instance, is called with 0 and -1 when a script gives neither. UI_STATES and UI_TRAITS receive a
// macro's name to apply to their items; since each expansion ends in a comma, the ALIGN_ constants
// follow directly.
constexpr ScriptFunction uiObjectFunctions[] = {
    method<&RKUIObject::GetParent>("GetParent"),
    method<&RKUIObject::SetParent>("SetParent", true),
    method<&RKUIObject::GetConceptualParent>("GetConceptualParent"),
    method<&RKUIObject::GetCommonAncestor>("GetCommonAncestor"),
    method<&RKUIObject::HasAncestor>("HasAncestor"),

    method<+[](const RKUIObject& object, RKRect& rect) { rect = object.GetBounds(); }>("GetBounds"),
    method<&RKUIObject::SetBounds>("SetBounds", true),
    method<&RKUIObject::GetLeft>("GetLeft"),
    method<&RKUIObject::GetTop>("GetTop"),
    method<&RKUIObject::GetRight>("GetRight"),
    method<&RKUIObject::GetBottom>("GetBottom"),
    method<&RKUIObject::GetWidth>("GetWidth"),
    method<&RKUIObject::GetHeight>("GetHeight"),
    method<+[](const RKUIObject& object, const NiPoint2& point) { return object.IsWithin(point); }>("IsWithin"),
    method<+[](const RKUIObject& object, NiPoint2& point) { point = object.GetPosition(); }>("GetPosition"),
    method<&RKUIObject::SetPosition>("SetPosition", true),
    method<&RKUIObject::Move>("Move", true),
    method<&RKUIObject::Resize>("Resize", true),
    method<&RKUIObject::AlignTo>("AlignTo", true),
    method<+[](const RKUIObject& object, NiPoint2& point) { point = object.GetScreenOffset(); }>("GetScreenOffset"),
    method<+[](const RKUIObject& object, RKRect& rect) { rect = object.GetClipRect(); }>("GetClipRect"),
    method<+[](RKUIObject& object, NiPoint2& size) { size = object.GetDesiredSize(); }>("GetDesiredSize"),
    method<+[](const RKUIObject& object) { return static_cast<std::int32_t>(object.GetFlags()); }>("GetFlags"),
    method<&RKUIObject::Layout>("Layout"),
    method<&RKUIObject::Print>("Print", 0, -1),

    method<&RKUIObject::GetFocusLeaf>("GetFocusLeaf"),
    method<&RKUIObject::GotFocus>("GotFocus", true),
    method<&RKUIObject::GotTrueFocus>("GotTrueFocus", true),
    method<&RKUIObject::GotTrueFocusPath>("GotTrueFocusPath", true),
    method<&RKUIObject::LostFocus>("LostFocus", true),
    method<&RKUIObject::LostTrueFocus>("LostTrueFocus", true),
    method<&RKUIObject::LostTrueFocusPath>("LostTrueFocusPath", true),
    method<&RKUIObject::HasFocus>("HasFocus"),
    method<&RKUIObject::HasTrueFocus>("HasTrueFocus"),
    method<&RKUIObject::IsInTrueFocusPath>("IsInTrueFocusPath"),
    method<&RKUIObject::FocusHeight>("FocusHeight"),
    method<&RKUIObject::MouseEntered>("MouseEntered"),
    method<&RKUIObject::MouseExited>("MouseExited"),

    method<&RKUIObject::IsCompletelyEnabled>("IsCompletelyEnabled"),
    method<&RKUIObject::IsCompletelyVisible>("IsCompletelyVisible"),
    UI_STATES(STATE_FUNCTIONS) UI_TRAITS(TRAIT_FUNCTIONS){"ALIGN_UL", RKUIObject::ALIGN_UL},
    {"ALIGN_UR", RKUIObject::ALIGN_UR},
    {"ALIGN_BL", RKUIObject::ALIGN_BL},
    {"ALIGN_BR", RKUIObject::ALIGN_BR},
};

// -- Panes ------------------------------------------------------------------------------------------------------------

constexpr ScriptFunction paneFunctions[] = {
    create<RKPane, float, float>(0, 0),
    function<&ScriptLines::Make<RKPane, float, float>>("Create", 0, 0),
    method<&RKPane::AddChild>("AddChild", 0, 0, true),
    method<&RKPane::PrependChild>("PrependChild", 0, 0, true),
    method<&RKPane::InsertChild>("InsertChild", 0, 0, true),
    method<&RKPane::RemoveChild>("RemoveChild", true),
    method<&RKPane::DeleteChild>("DeleteChild", true),
    method<&RKPane::KillChildren>("KillChildren"),
    method<&RKPane::GetNumChildren>("GetNumChildren"),
    method<&RKPane::FindPos>("FindPos"),
    method<&RKPane::GetFirstChild>("GetFirstChild"),
    method<&RKPane::GetLastChild>("GetLastChild"),
    method<&RKPane::GetNthChild>("GetNthChild"),
    method<&RKPane::GetNextChild>("GetNextChild"),
    method<&RKPane::GetPrevChild>("GetPrevChild"),
    method<&RKPane::GetTrueNumChildren>("GetTrueNumChildren"),
    method<&RKPane::GetTrueNthChild>("GetTrueNthChild"),
    method<&RKPane::MoveToFront>("MoveToFront", true),
    method<&RKPane::MoveTowardsFront>("MoveTowardsFront", true),
    method<&RKPane::MoveToBack>("MoveToBack", true),
    method<&RKPane::MoveTowardsBack>("MoveTowardsBack", true),
    method<&RKPane::SetFocus>("SetFocus", true),
    method<&RKPane::GetFocus>("GetFocus"),
    method<&RKPane::MoveFocus>("MoveFocus", false, true),
    method<&RKPane::GetFocusLeaf>("GetFocusLeaf"),
    method<&RKPane::FocusHeight>("FocusHeight"),
};

// There is no create entry, so the table offers no way to build a root pane; scripts work with the
// one linked as g_kRootWindow. Layout is listed again although RKUIObject's table has it, which
// binds the name through RKRootPane.
constexpr ScriptFunction rootPaneFunctions[] = {
    method<&RKRootPane::SetMouseCursor>("SetMouseCursor", 1),
    method<&RKRootPane::PushCursor>("PushCursor", 1),
    method<&RKRootPane::PopCursor>("PopCursor"),
    method<&RKRootPane::GetMouseCursor>("GetMouseCursor"),
    method<&RKRootPane::SetCursorVisible>("SetCursorVisible", true, true),
    method<&RKRootPane::GrabMouse>("GrabMouse"),
    method<&RKRootPane::ReleaseMouse>("ReleaseMouse"),
    method<&RKRootPane::GetMouseGrabOwner>("GetMouseGrabOwner"),
    method<&RKRootPane::UpdateTrueFocus>("UpdateTrueFocus", true),
    method<&RKRootPane::GetTrueFocus>("GetTrueFocus"),
    method<&RKRootPane::ShowFPS>("ShowFPS"),
    method<&RKRootPane::HideFPS>("HideFPS"),
    method<&RKRootPane::Layout>("Layout"),
    {"MCPP_VERTICAL_TOP", RKRootPane::MCPP_VERTICAL_TOP},
    {"MCPP_VERTICAL_CENTER", RKRootPane::MCPP_VERTICAL_CENTER},
    {"MCPP_VERTICAL_BOTTOM", RKRootPane::MCPP_VERTICAL_BOTTOM},
    {"MCPP_VERTICAL_MASK", RKRootPane::MCPP_VERTICAL_MASK},
    {"MCPP_HORIZONTAL_LEFT", RKRootPane::MCPP_HORIZONTAL_LEFT},
    {"MCPP_HORIZONTAL_CENTER", RKRootPane::MCPP_HORIZONTAL_CENTER},
    {"MCPP_HORIZONTAL_RIGHT", RKRootPane::MCPP_HORIZONTAL_RIGHT},
    {"MCPP_HORIZONTAL_MASK", RKRootPane::MCPP_HORIZONTAL_MASK},
};

// Adds RKUIObject before RKPane and RKPane before RKRootPane, from the general table to the more
// special ones.
void AddUIObjectBindings()
{
    // Of the five classes only RKRect gets DIES_WITH_SHADOW; panes and elements are registered
    // without it.
    AddClass(scriptClass<RKRect>(rectFunctions, DIES_WITH_SHADOW));
    AddClass(scriptClass<RKUIModule>(uiModuleFunctions, SINGLETON));
    AddClass(scriptClass<RKUIObject>(uiObjectFunctions));
    AddClass(scriptClass<RKPane>(paneFunctions));
    AddClass(scriptClass<RKRootPane>(rootPaneFunctions, SINGLETON));
    // The braced list is only certain to last for this call, unlike the static array that
    // AddUIScripts uses.
    AddLinkedGlobals({
        linkedReadOnly(g_kRootWindow, "g_kRootWindow"),
    });
}

} // namespace Bindings
