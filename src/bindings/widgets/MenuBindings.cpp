/*
 * Exposes panes, menus and file dialogs to scripts through one table per class, registered
 * together at the end. Small factory templates turn a plain or wide title into an RKString with
 * ToCaption and then construct the widget, so a single body serves both Create and CreateW. Macros
 * produce the entries that several tables share or that repeat per menu state and flag. They are
 * undefined once the last table using them is complete, so a table that needs them must stand
 * above the #undef lines.
 */
#include "bindings/widgets/WidgetArguments.h"
#include "script/binding/Bindings.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXButton.h"
#include "widgets/HXCharacterMenu.h"
#include "widgets/HXFileDialog.h"
#include "widgets/HXFileMenu.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXSubPane.h"

namespace Bindings {

// Menus and lists find their items by a plain text and, under the name with W, by an RKString.
// clang-format off
#define ITEM_FUNCTION(List, Name) \
    method<+[](List& list, const char* name) { return list.Name(name); }>(#Name), \
    method<&List::Name>(#Name "W")
// Yields six entries for a class: GetSubmenu, GetSubmenuW, GetButton, GetButtonW, RemoveItem and
// RemoveItemW. The plain form goes through a lambda that fixes the script-side argument to const
// char*; its leading plus turns the lambda into a function pointer, as the W form already is a
// member pointer.
#define ITEM_FUNCTIONS(List) ITEM_FUNCTION(List, GetSubmenu), ITEM_FUNCTION(List, GetButton), ITEM_FUNCTION(List, RemoveItem)
// Passed by name to HX_MENU_STATES, which supplies the arguments. One expansion gives three
// entries, the Is query, the setter and the clearer, and leaves the flag argument unused. It ends
// in a comma, so the line that uses it in the menu table must not add another.
#define MENU_STATE_FUNCTIONS(Name, flag, Set, Clear) \
    method<&HXMenu::Is##Name>("Is" #Name), method<&HXMenu::Set>(#Set), method<&HXMenu::Clear>(#Clear),
// clang-format on

static HXSubPane* CreateSubPane(float width, float height, bool expand)
{
    // The vertical indent is read on every call, so a new pane takes the value the global has at
    // that moment; WidgetBindings.cpp links the same global to scripts.
    auto* list = new HXSubPane(DEFAULT_HX_INDENT_VERT, expand);
    // The constructor call takes no size, so the size is set afterwards. With the defaults of the
    // Create entry this is a resize to 0 by 0.
    list->Resize(width, height, false);
    return list;
}

// All three Create parameters have defaults. The removing and deleting entries differ in name only
// by verb but bind separate members, so do not merge them.
constexpr ScriptFunction subPaneFunctions[] = {
    function<&CreateSubPane>("Create", 0, 0, true),
    method<&HXSubPane::InsertChild>("InsertChild", 0, 0, true),
    method<&HXSubPane::RemoveChild>("RemoveChild", true),
    method<&HXSubPane::DeleteChild>("DeleteChild", true),
    ITEM_FUNCTIONS(HXSubPane),
    method<&HXSubPane::ResizeToContents>("ResizeToContents", true),
    method<&HXSubPane::GetVertSpacing>("GetVertSpacing"),
    method<&HXSubPane::SetRadioGroup>("SetRadioGroup"),
    method<&HXSubPane::IsRadioGroup>("IsRadioGroup"),
    method<&HXSubPane::SetExpandToFillParent>("SetExpandToFillParent"),
    method<&HXSubPane::GetTotalHeightOfChildren>("GetTotalHeightOfChildren"),
    method<&HXSubPane::GetContainingWindow>("GetContainingWindow"),
};

// Text is const char* or const RKString*, and overload resolution picks the matching ToCaption. A
// null RKString pointer becomes an empty title. The caller receives a raw pointer to a new menu,
// and nothing here keeps or frees it.
template <class Menu, class Text> static Menu* CreateMenu(Text title, std::uint32_t flags, RKEvent* event)
{
    return new Menu(ToCaption(title), flags, event);
}

// clang-format off
#define MENU_CREATORS(Menu) \
    function<&CreateMenu<Menu, const char*>>("Create", "", std::uint32_t{HXMenu::HXMF_DEFAULTS}, nullptr), \
    function<&CreateMenu<Menu, const RKString*>>("CreateW", std::uint32_t{HXMenu::HXMF_DEFAULTS}, nullptr), \
    function<+[]() -> Menu* { return nullptr; }>("CreateNull")
// Stringizes the flag, so MENU_FLAG(HXMF_OPENED) publishes the value under "HXMF_OPENED". The name
// in C++ is therefore also the script name, and renaming a flag breaks scripts that use it. The
// explicit cast avoids a narrowing error inside the braces.
#define MENU_FLAG(name) {#name, static_cast<std::int32_t>(HXMenu::name)}

// Create defaults its title to the empty text, but CreateW has no title default, so a script must
// pass one. CreateNull returns a null menu pointer. UseFullTitleBar and DisableFullTitleBar are
// two script names for the one member SetFullTitleBar, called with true and false. GetClientArea
// overwrites a rectangle that the caller supplies.
constexpr ScriptFunction menuFunctions[] = {
    MENU_CREATORS(HXMenu),
    method<&SetCaption<HXMenu>>("SetName", true),
    method<&HXMenu::GetName>("GetName"),
    method<&HXMenu::GetText>("GetText"),
    ITEM_FUNCTIONS(HXMenu),
    HX_MENU_STATES(MENU_STATE_FUNCTIONS)
    method<&HXMenu::SetAutoChoose>("SetAutoChoose"),
    method<&HXMenu::IsAutoChoose>("IsAutoChoose"),
    method<&HXMenu::SetChosen>("SetChosen", true),
    method<&HXMenu::IsChosen>("IsChosen"),
    method<&HXMenu::Open>("Open", true),
    method<&HXMenu::Close>("Close", true),
    method<&HXMenu::SetActivationEvent>("SetActivationEvent"),
    method<&HXMenu::ClearActivationEvent>("ClearActivationEvent"),
    method<&HXMenu::SendActivationEvent>("SendActivationEvent"),
    method<&HXMenu::GetTitleBarHeight>("GetTitleBarHeight"),
    method<&HXMenu::GetDesiredHeight>("GetDesiredHeight"),
    method<&HXMenu::GetActualHeight>("GetActualHeight"),
    method<+[](HXMenu& menu, RKRect& area) { area = menu.GetClientArea(); }>("GetClientArea"),
    method<&HXMenu::ResizeToContents>("ResizeToContents", true),
    method<&HXMenu::ForceUpdate>("ForceUpdate", true),
    method<&HXMenu::ResetColorScheme>("ResetColorScheme"),
    method<+[](HXMenu& menu, bool update) { menu.SetFullTitleBar(true, update); }>("UseFullTitleBar", true),
    method<+[](HXMenu& menu, bool update) { menu.SetFullTitleBar(false, update); }>("DisableFullTitleBar", true),
    method<&HXMenu::SetUseUIHeight>("SetUseUIHeight"),
    method<&HXMenu::SetUseEndCapSpace>("SetUseEndCapSpace", true),
    method<&HXMenu::IsUseEndCapSpace>("IsUseEndCapSpace"),
    method<&HXMenu::GetContainingWindow>("GetContainingWindow"),
    MENU_FLAG(HXMF_TWO_CLICKS),
    MENU_FLAG(HXMF_OPENABLE),
    MENU_FLAG(HXMF_CLOSEABLE),
    MENU_FLAG(HXMF_AUTO_CHOOSE),
    MENU_FLAG(HXMF_FLAGS_MASK),
    MENU_FLAG(HXMF_CLICKED_ONCE),
    MENU_FLAG(HXMF_OPENED),
    MENU_FLAG(HXMF_CHOSEN),
    MENU_FLAG(HXMF_DONT_USE_END_CAP_SPACE),
    MENU_FLAG(HXMF_DEFAULTS),
};
// clang-format on

constexpr ScriptFunction topLevelMenuFunctions[] = {
    MENU_CREATORS(HXTopLevelMenu),
    function<&HXTopLevelMenu::GetOpenMenu>("GetOpenMenu"),
    method<&HXTopLevelMenu::SetVisible>("SetVisible", true),
    method<&HXTopLevelMenu::SetNotVisible>("SetNotVisible", true),
    method<&HXTopLevelMenu::CloseMenu>("CloseMenu", true),
    method<&HXTopLevelMenu::SetResizeSubpane>("SetResizeSubpane", true),
    method<&HXTopLevelMenu::IsResizeSubpane>("IsResizeSubpane"),
    method<&HXTopLevelMenu::SetOwner>("SetOwner"),
    method<&HXTopLevelMenu::GetOwner>("GetOwner"),
    method<+[](HXTopLevelMenu& menu, bool update) { menu.GotFocus(update); }>("GotFocus", true),
    method<+[](HXTopLevelMenu& menu, bool update) { menu.LostFocus(update); }>("LostFocus", true),
    method<&HXTopLevelMenu::ResizeToContents>("ResizeToContents", true),
};

#undef MENU_FLAG
#undef MENU_CREATORS
#undef MENU_STATE_FUNCTIONS
#undef ITEM_FUNCTIONS
#undef ITEM_FUNCTION

// The two further arguments are accepted and ignored.
template <class Text> static HXCharacterMenu* CreateCharacterMenu(Text title, _object*, _object*)
{
    return new HXCharacterMenu(ToCaption(title));
}

// Create can be called with no arguments, while CreateW needs its title, because its two defaults
// cover just the ignored parameters.
constexpr ScriptFunction characterMenuFunctions[] = {
    function<&CreateCharacterMenu<const char*>>("Create", "", nullptr, nullptr),
    function<&CreateCharacterMenu<const RKString*>>("CreateW", nullptr, nullptr),
};

// Only the title is converted. Directory and filter go to the constructor as they came, and both
// are null when the script leaves them out.
template <class Text> static HXFileMenu* CreateFileMenu(Text title, const char* directory, const char* filter)
{
    return new HXFileMenu(ToCaption(title), directory, filter);
}

constexpr ScriptFunction fileMenuFunctions[] = {
    function<&CreateFileMenu<const char*>>("Create", nullptr, nullptr),
    function<&CreateFileMenu<const RKString*>>("CreateW", nullptr, nullptr),
    method<&HXFileMenu::SetDir>("SetDir"),
    method<&HXFileMenu::GetDir>("GetDir"),
    method<&HXFileMenu::SetFilter>("SetFilter"),
    method<&HXFileMenu::GetFilter>("GetFilter"),
    method<&HXFileMenu::Refresh>("Refresh"),
};

// Create names no defaults, so both floats must be given.
constexpr ScriptFunction fileDialogFunctions[] = {
    function<&ScriptLines::Make<HXFileDialog, float, float>>("Create"),
    method<&HXFileDialog::GetFileMenu>("GetFileMenu"),
    method<&HXFileDialog::RefreshFileList>("RefreshFileList"),
};

// A table defined above has no effect until it is passed to AddClass here, since it has internal
// linkage and cannot be reached from another source file.
void AddMenuBindings()
{
    AddClass(scriptClass<HXSubPane>(subPaneFunctions));
    AddClass(scriptClass<HXMenu>(menuFunctions));
    AddClass(scriptClass<HXTopLevelMenu>(topLevelMenuFunctions));
    AddClass(scriptClass<HXCharacterMenu>(characterMenuFunctions));
    AddClass(scriptClass<HXFileMenu>(fileMenuFunctions));
    AddClass(scriptClass<HXFileDialog>(fileDialogFunctions));
}

} // namespace Bindings
