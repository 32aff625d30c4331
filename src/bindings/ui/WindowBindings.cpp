/*
 * Exposes buttons, windows, themes and the Tab order to scripts, one constexpr table per class,
 * all registered by AddWindowBindings. Controls are mostly built by a factory: an instance of
 * ScriptLines::Make, or a hand-written function where flat script arguments have to be regrouped
 * or null text replaced. The same factory often serves both the create entry and the named Create
 * entry, though their defaults may differ. Theme accessors are generated from member pointers, so
 * window, button and dialog frames share one implementation.
 */
#include "framework/streams/RKFileStream.h"
#include "framework/texts/RKString.h"
#include "script/binding/Bindings.h"
#include "ui/FocusManager.h"
#include "ui/RKUITheme.h"
#include "ui/controls/RKButton.h"
#include "ui/controls/RKFrame.h"
#include "ui/controls/RKTextButton.h"
#include "ui/windows/RKDialogWindow.h"

namespace Bindings {

using ScriptLines::Make;

// -- Buttons ----------------------------------------------------------------------------------------------------------

constexpr ScriptFunction buttonBaseFunctions[] = {
    create<RKButtonBase, float, float>(0, 0),
    function<&Make<RKButtonBase, float, float>>("Create", 0, 0),
    method<&RKButtonBase::SetActivationEvent>("SetActivationEvent"),
    method<&RKButtonBase::ClearActivationEvent>("ClearActivationEvent"),
    method<&RKButtonBase::SendActivationEvent>("SendActivationEvent"),
    method<&RKButtonBase::GetActivationEvent>("GetActivationEvent"),
    method<&RKButtonBase::SetMouseDownEvent>("SetMouseDownEvent"),
    method<&RKButtonBase::SendMouseDownEvent>("SendMouseDownEvent"),
    method<&RKButtonBase::SetMouseUpEvent>("SetMouseUpEvent"),
    method<&RKButtonBase::SendMouseUpEvent>("SendMouseUpEvent"),
    method<&RKButtonBase::ClearMouseDown>("ClearMouseDown"),
};

// One name for the instantiated factory keeps create and Create on the same function. All three
// arguments have defaults, so a script can make an RKButton with none.
constexpr auto createButton = &Make<RKButton, const char*, std::int32_t, const NiColorA*>;
constexpr ScriptFunction buttonFunctions[] = {
    create<createButton>(nullptr, 0, nullptr),
    function<createButton>("Create", nullptr, 0, nullptr),
    method<&RKButton::SetIcons>("SetIcons"),
    method<&RKButton::SetIconColor>("SetIconColor", nullptr),
    method<&RKButton::GetFirstIconNum>("GetFirstIconNum"),
};

// The RKString counterpart of createTextButton. The pointer lets a script leave the text out: null
// turns into a default-constructed RKString, and the other six arguments pass through unchanged.
static RKTextButton* CreateTextButtonW(const RKString* text, const char* group, std::int32_t firstIcon, float scale,
                                       std::int32_t mode, float widthIndent, float heightIndent)
{
    return new RKTextButton(text ? *text : RKString(), group, firstIcon, scale, mode, widthIndent, heightIndent);
}
constexpr auto createTextButton =
    &Make<RKTextButton, const char*, const char*, std::int32_t, float, std::int32_t, float, float>;

// The seven defaults stand in parameter order: text, group, first icon, scale, mode and the two
// indents. They are repeated for each of the three ways to create a button, so a change to one has
// to be made in all.
constexpr ScriptFunction textButtonFunctions[] = {
    create<createTextButton>(nullptr, nullptr, 0, 1, 0, RKTB_WIDTH_INDENT, RKTB_HEIGHT_INDENT),
    function<createTextButton>("Create", nullptr, nullptr, 0, 1, 0, RKTB_WIDTH_INDENT, RKTB_HEIGHT_INDENT),
    function<&CreateTextButtonW>("CreateW", nullptr, nullptr, 0, 1, 0, RKTB_WIDTH_INDENT, RKTB_HEIGHT_INDENT),
    method<+[](RKTextButton& button, const char* text) {
        // Null leaves the current text as it is, so passing it does not clear the button.
        if (text)
            button.SetTextW(text);
    }>("SetText"),
    method<&RKTextButton::SetTextW>("SetTextW"),
    method<&RKTextButton::SetIcons>("SetIcons"),
    method<&RKTextButton::SetTextWrapWidth>("SetTextWrapWidth"),
    method<&RKTextButton::AlignTextHorizontal>("AlignTextHorizontal", true),
    method<&RKTextButton::AlignTextVertical>("AlignTextVertical", true),
    method<+[](const RKTextButton& button, RKRect& rect) { rect = button.GetInnerRect(); }>("GetInnerRect"),
    {"FRAME_STRETCH_TO_FIT", NineSlice::STRETCH_TO_FIT},
    {"FRAME_WRAP_TEXTURES_TO_FIT", NineSlice::WRAP_TEXTURES_TO_FIT},
    {"FRAME_TILE_POLYS_TO_FIT", NineSlice::TILE_POLYS_TO_FIT},
    {"ALIGN_LEFT", RKTextButton::ALIGN_LEFT},
    {"ALIGN_CENTER", RKTextButton::ALIGN_CENTER},
    {"ALIGN_RIGHT", RKTextButton::ALIGN_RIGHT},
    {"ALIGN_TOP", RKTextButton::ALIGN_TOP},
    {"ALIGN_MIDDLE", RKTextButton::ALIGN_MIDDLE},
    {"ALIGN_BOTTOM", RKTextButton::ALIGN_BOTTOM},
};

// -- Windows ----------------------------------------------------------------------------------------------------------

constexpr auto createWindow = &Make<RKWindow, float, float, float, float, RKPane*>;
// The defaults of create fill the last three parameters, so a script's (200, 100) arrives as (200,
// 100, 0, 0, nullptr). The named Create lists none and expects all five arguments.
constexpr ScriptFunction windowFunctions[] = {
    create<createWindow>(0, 0, nullptr),
    function<createWindow>("Create"),
    method<&RKWindow::SetIndent>("SetIndent"),
    method<&RKWindow::GetSubPane>("GetSubPane"),
};

constexpr auto createFrameWindow =
    &Make<RKFrameWindow, float, float, const char*, std::int32_t, float, std::int32_t, RKPane*>;

// A create call needs two floats and a string; the remaining four become 0, 1, 0 and nullptr. The
// named Create has no defaults and wants all seven, while CreateFromTheme is RKFrameWindow's own
// function bound as it stands.
constexpr ScriptFunction frameWindowFunctions[] = {
    create<createFrameWindow>(0, 1, 0, nullptr),
    function<createFrameWindow>("Create"),
    function<&RKFrameWindow::CreateFromTheme>("CreateFromTheme"),
    method<&RKFrameWindow::GetFramePane>("GetFramePane"),
};

// Lets scripts describe both frames with plain names and scales. The script passes nine flat
// arguments and the constructor receives seven, because each name is joined with its scale into
// one braced value.
static RKDialogWindow* CreateDialog(float width, float height, const char* title, const char* frame, float frameScale,
                                    const char* buttonFrame, float buttonFrameScale, std::int32_t type,
                                    RKEventHandlerObject* destination)
{
    // Inside each pair the name comes first and the scale second. Both pairs hold the same types,
    // so the compiler may not notice if they are swapped.
    return new RKDialogWindow(width, height, title, {frame, frameScale}, {buttonFrame, buttonFrameScale}, type,
                              destination);
}

// Only the destination may be left out, and only with create; the named Create needs all nine
// arguments. The DFT_ values are taken from RKDialogWindow's own constants, so a change there
// reaches scripts with the next build.
constexpr ScriptFunction dialogWindowFunctions[] = {
    create<&CreateDialog>(nullptr),
    function<&CreateDialog>("Create"),
    function<&RKDialogWindow::CreateFromTheme>("CreateFromTheme"),
    method<&RKDialogWindow::SetEventType>("SetEventType"),
    method<&RKDialogWindow::GetEventType>("GetEventType"),
    {"DFT_OK", RKDialogWindow::DFT_OK},
    {"DFT_CANCEL", RKDialogWindow::DFT_CANCEL},
    {"DFT_YES", RKDialogWindow::DFT_YES},
    {"DFT_NO", RKDialogWindow::DFT_NO},
    {"DFT_ABORT", RKDialogWindow::DFT_ABORT},
    {"DFT_RETRY", RKDialogWindow::DFT_RETRY},
    {"DFT_CONTINUE", RKDialogWindow::DFT_CONTINUE},
    {"DFT_IGNORE", RKDialogWindow::DFT_IGNORE},
    {"DFT_HELP", RKDialogWindow::DFT_HELP},
    {"DFT_OKCANCEL", RKDialogWindow::DFT_OKCANCEL},
    {"DFT_YESNO", RKDialogWindow::DFT_YESNO},
    {"DFT_YESNOCANCEL", RKDialogWindow::DFT_YESNOCANCEL},
    {"DFT_ABORTRETRYCONTINUE", RKDialogWindow::DFT_ABORTRETRYCONTINUE},
    {"DFT_OKCANCELHELP", RKDialogWindow::DFT_OKCANCELHELP},
    {"DFT_YESNOHELP", RKDialogWindow::DFT_YESNOHELP},
    {"DFT_DEFAULTBUTTON1", RKDialogWindow::DFT_DEFAULTBUTTON1},
    {"DFT_DEFAULTBUTTON2", RKDialogWindow::DFT_DEFAULTBUTTON2},
    {"DFT_DEFAULTBUTTON3", RKDialogWindow::DFT_DEFAULTBUTTON3},
    {"DFT_DEFAULTBUTTON4", RKDialogWindow::DFT_DEFAULTBUTTON4},
    {"DFT_HIDETITLE", RKDialogWindow::DFT_HIDETITLE},
    {"DFT_DRAGGABLE", RKDialogWindow::DFT_DRAGGABLE},
    {"DFT_BUTTONMASK", RKDialogWindow::DFT_BUTTONMASK},
    {"DFT_FEATUREMASK", RKDialogWindow::DFT_FEATUREMASK},
};

// -- Themes -----------------------------------------------------------------------------------------------------------

template <RKUITheme::Frame RKUITheme::* FRAME> static const char* GetFrameName(const RKUITheme& theme)
{
    // FRAME is fixed at compile time: with &RKUITheme::window this reads theme.window.GetName().
    // Each frame therefore needs its own table entries before a script can reach it.
    return (theme.*FRAME).GetName();
}
// Goes through the frame's SetName, whereas SetFrameScale writes its field directly.
template <RKUITheme::Frame RKUITheme::* FRAME> static void SetFrameName(RKUITheme& theme, const char* name)
{
    (theme.*FRAME).SetName(name);
}
template <RKUITheme::Frame RKUITheme::* FRAME> static float GetFrameScale(const RKUITheme& theme)
{
    return (theme.*FRAME).scale;
}
template <RKUITheme::Frame RKUITheme::* FRAME> static void SetFrameScale(RKUITheme& theme, float scale)
{
    (theme.*FRAME).scale = scale;
}

// Emits four entries per frame. FRAME_FUNCTIONS(Window, window) gives GetWindowFrameName,
// SetWindowFrameName, GetWindowFrameScale and SetWindowFrameScale; the first argument goes into
// the script names, the second picks the member. The last entry has no comma, so each use has to
// add one.
#define FRAME_FUNCTIONS(Name, frame)                                                                                   \
    method<&GetFrameName<&RKUITheme::frame>>("Get" #Name "FrameName"),                                                 \
        method<&SetFrameName<&RKUITheme::frame>>("Set" #Name "FrameName"),                                             \
        method<&GetFrameScale<&RKUITheme::frame>>("Get" #Name "FrameScale"),                                           \
        method<&SetFrameScale<&RKUITheme::frame>>("Set" #Name "FrameScale")

// Create is marked Owned here, unlike the named factories of the buttons and windows above. Copy
// runs RKUITheme's assignment on the existing target, so no new theme is made and references to
// the target stay valid.
constexpr ScriptFunction themeFunctions[] = {
    create<RKUITheme, const char*>(),
    function<&Make<RKUITheme, const char*>>("Create").Owned(),
    method<&RKUITheme::GetThemeName>("GetThemeName"),
    method<&RKUITheme::SetThemeName>("SetThemeName"),
    FRAME_FUNCTIONS(Window, window),
    FRAME_FUNCTIONS(Button, button),
    FRAME_FUNCTIONS(Dialog, dialog),
    method<+[](RKUITheme& theme, const RKUITheme& other) { theme = other; }>("Copy"),
};

// With no create entry here, scripts get the manager from the linked g_kUIThemeManager.
constexpr ScriptFunction themeManagerFunctions[] = {
    method<&RKUIThemeManager::AddTheme>("AddTheme"),
    method<&RKUIThemeManager::FindTheme>("FindTheme"),
    method<&RKUIThemeManager::SetCurrentTheme>("SetCurrentTheme"),
    method<&RKUIThemeManager::GetCurrentTheme>("GetCurrentTheme"),
};

// -- The order of the Tab key -----------------------------------------------------------------------------------------

constexpr ScriptFunction focusManagerFunctions[] = {
    create<FocusManager>(),
    method<&FocusManager::AddObjectToTabOrder>("AddObjectToTabOrder"),
    method<&FocusManager::RemoveObjectFromTabOrder>("RemoveObjectFromTabOrder"),
    method<&FocusManager::RemoveAllObjects>("RemoveAllObjects"),
    method<&FocusManager::RemoveAllObjectsUnder>("RemoveAllObjectsUnder"),
    method<&FocusManager::Tab>("Tab"),
    method<&FocusManager::SaveToStream>("SaveToStream"),
    method<&FocusManager::LoadFromStream>("LoadFromStream"),
};

void AddWindowBindings()
{
    AddClass(scriptClass<RKButtonBase>(buttonBaseFunctions));
    AddClass(scriptClass<RKButton>(buttonFunctions));
    AddClass(scriptClass<RKTextButton>(textButtonFunctions));
    AddClass(scriptClass<RKWindow>(windowFunctions));
    AddClass(scriptClass<RKFrameWindow>(frameWindowFunctions));
    AddClass(scriptClass<RKDialogWindow>(dialogWindowFunctions));
    // RKUITheme and FocusManager, which scripts can create themselves, get DIES_WITH_SHADOW; the
    // buttons and windows above get no flag.
    AddClass(scriptClass<RKUITheme>(themeFunctions, DIES_WITH_SHADOW));
    AddClass(scriptClass<RKUIThemeManager>(themeManagerFunctions, SINGLETON));
    AddClass(scriptClass<FocusManager>(focusManagerFunctions, DIES_WITH_SHADOW));
    // A script can use the shared FocusManager under this name or create a separate one through
    // its table.
    AddLinkedGlobals({
        linkedReadOnly(g_kFocusManager, "g_kFocusManager"),
        linkedReadOnly(g_kUIThemeManager, "g_kUIThemeManager"),
    });
}

} // namespace Bindings
