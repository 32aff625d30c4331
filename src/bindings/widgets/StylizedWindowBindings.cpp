/*
 * Publishes the stylized window to scripts as a single class. Most entries bind members directly;
 * helpers and lambdas step in where a script value needs conversion, a default must be filled in
 * or a result is written to a caller's object. Creation comes in a plain and a wide version that
 * share one template, while SetName takes either kind of text through a single entry.
 * AddStylizedWindowBindings registers the finished table.
 */
#include <Python.h>

#include "bindings/widgets/WidgetArguments.h"
#include "script/binding/Bindings.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXStylizedWindow.h"

namespace Bindings {

using StyledWindow = HXStylizedWindow;

// Text is the narrow or wide form of the name. The function sorts out the interior and colour
// before construction, so the constructor gets a free pane or null, and a real colour in every
// case.
template <class Text>
static StyledWindow* CreateStylizedWindow(const char* module, const char* style, Text name, float indentX,
                                          float indentY, RKPane* interior, bool isFixed, float maxWidth,
                                          float maxHeight, const NiColorA* color)
{
    // A root pane, or one that already has a parent, is dropped without an error. The window is
    // then created with no interior, just as if the script had passed None.
    if (interior && (interior->IsRoot() || interior->GetParent()))
        interior = nullptr; // it belongs to another pane
    // The constructor takes the title by pointer, so it needs a named object that lives through
    // the call. This one is destroyed on return, so the window must not hold on to the address.
    const RKString title = ToCaption(name);
    // With no colour given, the border colour is the global's value at this moment, copied from it
    // and not tied to later changes.
    return new StyledWindow(module, style, &title, indentX, indentY, interior, isFixed, maxWidth, maxHeight,
                            color ? *color : g_kInterfaceBorderColor);
}

// Takes the raw script object so that ToCaption can tell plain text from an RKString at run time.
// If the conversion throws, SetName is not reached and the window keeps its old name.
static void SetWindowName(StyledWindow& window, _object* text) { window.SetName(ToCaption(text)); }

static _object* GetStyleInstance(const StyledWindow& window)
{
    // There is no early return: the error is set first, and the line below still runs with the
    // empty style. In the Python C API a set exception goes with a null result.
    if (!window.GetStyle())
        PyErr_SetString(PyExc_RuntimeError, "The window has no style.");
    // Release gives up the temporary's hold on the reference and passes it to the caller, so the
    // temporary's end does not drop it.
    return ScriptRef(window.GetStyle()).Release();
}

// Create has ten parameters and eight defaults, so module and style are the two a script must
// pass. GetName returns an RKString by value, while GetColor fills in a colour object supplied by
// the script.
constexpr ScriptFunction stylizedWindowFunctions[] = {
    function<&CreateStylizedWindow<const char*>>("Create", nullptr, 0, 0, nullptr, false, 0, 0, nullptr),
    function<&CreateStylizedWindow<const RKString*>>("CreateW", nullptr, 0, 0, nullptr, false, 0, 0, nullptr),
    method<&StyledWindow::GetInteriorPane>("GetInteriorPane"),
    method<&StyledWindow::GetExteriorPane>("GetExteriorPane"),
    method<&SetWindowName>("SetName"),
    method<+[](const StyledWindow& window) -> RKString { return window.GetName(); }>("GetName"),
    method<&StyledWindow::GetNameParagraph>("GetNameParagraph"),
    method<+[](const StyledWindow& window, NiColorA& color) { color = window.GetColor(); }>("GetColor"),
    method<&StyledWindow::InteriorChangedSize>("InteriorChangedSize", false),
    method<&StyledWindow::ClearCachedInteriorSize>("ClearCachedInteriorSize"),
    method<&StyledWindow::EnsureFocusIsVisible>("EnsureFocusIsVisible"),
    method<+[](StyledWindow& window, const RKUIObject* object) { window.ScrollToShow(object); }>("ScrollToShow"),
    method<&StyledWindow::SetMinimized>("SetMinimized", true),
    method<&StyledWindow::SetNotMinimized>("SetNotMinimized", true),
    method<&StyledWindow::IsMinimized>("IsMinimized"),
    method<&StyledWindow::SetMinimizable>("SetMinimizable"),
    method<&StyledWindow::IsMinimizable>("IsMinimizable"),
    method<&StyledWindow::SetFixedSize>("SetFixedSize", true),
    method<&StyledWindow::IsFixedSize>("IsFixedSize"),
    method<&StyledWindow::SetMaximumSize>("SetMaximumSize"),
    method<&StyledWindow::GetMaximumWidth>("GetMaximumWidth"),
    method<&StyledWindow::GetMaximumHeight>("GetMaximumHeight"),
    method<&StyledWindow::GetBorderWidth>("GetBorderWidth"),
    method<&StyledWindow::GetBorderHeight>("GetBorderHeight"),
    method<&StyledWindow::GetMaximumInteriorWidth>("GetMaximumInteriorWidth"),
    method<&StyledWindow::GetMaximumInteriorHeight>("GetMaximumInteriorHeight"),
    method<&StyledWindow::SetUseScrolling>("SetUseScrolling"),
    method<&StyledWindow::IsUseScrolling>("IsUseScrolling"),
    method<&StyledWindow::IsScrolling>("IsScrolling"),
    method<&StyledWindow::SetScrollViewHeight>("SetScrollViewHeight"),
    method<&StyledWindow::GetScrollViewHeight>("GetScrollViewHeight"),
    method<&StyledWindow::SetScrollSpeed>("SetScrollSpeed"),
    method<&StyledWindow::SetUseFocusGlass>("SetUseFocusGlass"),
    method<&StyledWindow::IsUseFocusGlass>("IsUseFocusGlass"),
    method<&StyledWindow::SetTitleBarThickness>("SetTitleBarThickness", true),
    method<&StyledWindow::GetTitleBarThickness>("GetTitleBarThickness"),
    method<&StyledWindow::ScrollToTop>("ScrollToTop"),
    method<&StyledWindow::ScrollToBottom>("ScrollToBottom"),
    method<&StyledWindow::Scroll>("Scroll"),
    method<&StyledWindow::UpdateScrollArrows>("UpdateScrollArrows"),
    method<&StyledWindow::UpdateBorderSize>("UpdateBorderSize"),
    method<&StyledWindow::CallStyle>("CallStyle"),
    method<&StyledWindow::CallStyleFunction>("CallStyleFunction"),
    method<&GetStyleInstance>("GetStyleInstance"),
    method<&StyledWindow::OnSwitchIconGroups>("OnSwitchIconGroups"),
    method<&StyledWindow::OnScreenResize>("OnScreenResize"),
    method<&StyledWindow::OnReposition>("OnReposition"),
    {"SCROLL_DOWN", StyledWindow::SCROLL_DOWN},
    {"NO_SCROLL", StyledWindow::NO_SCROLL},
    {"SCROLL_UP", StyledWindow::SCROLL_UP},
};

void AddStylizedWindowBindings() { AddClass(scriptClass<StyledWindow>(stylizedWindowFunctions)); }

} // namespace Bindings
