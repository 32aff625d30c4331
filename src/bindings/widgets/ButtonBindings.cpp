/*
 * Exposes HXButton, HXRoundedButton and HXToggle to scripts. Factory and setter templates are
 * instantiated for const char* and for const RKString*, and ToCaption turns either kind of text
 * into what the widget takes, so the narrow and W entries share one body. None of the tables has a
 * create entry; widgets are made through the named functions. AddButtonBindings registers the
 * three tables.
 */
#include "bindings/widgets/WidgetArguments.h"
#include "script/binding/Bindings.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXRoundedButton.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXToggle.h"

namespace Bindings {

// Scripts do not know the common base of the two kinds of button, so its setters are bound for each.
template <class Button, auto Setter> static void SetStateColor(Button& button, const NiColorA& color)
{
    (button.*Setter)(color);
}

// clang-format off
#define STATE_COLOR(Button, Setter) method<&SetStateColor<Button, &Button::Setter>>(#Setter)
// Expands to ten entries. The eight state colours go through SetStateColor because a pointer such
// as &HXButton::SetNormalColor has the base class's type when the setter is inherited; the wrapper
// makes the script's object a Button instead. The last entry has no comma, so the user adds it.
#define STATE_COLOR_FUNCTIONS(Button) \
    STATE_COLOR(Button, SetNormalColor), \
    STATE_COLOR(Button, SetSelectedColor), \
    STATE_COLOR(Button, SetHighlightedColor), \
    STATE_COLOR(Button, SetDisabledColor), \
    STATE_COLOR(Button, SetTextColor), \
    STATE_COLOR(Button, SetSelectedTextColor), \
    STATE_COLOR(Button, SetHighlightedTextColor), \
    STATE_COLOR(Button, SetDisabledTextColor), \
    method<&Button::SetColor>("SetColor"), \
    method<&Button::SetColorBasedOnFlags>("SetColorBasedOnFlags")
// clang-format on

// The last two arguments are accepted and ignored.
template <class Text>
static HXButton* CreateGameButton(Text name, RKEvent* event, std::int32_t flags, float width, float height, const char*,
                                  std::int32_t)
{
    return new HXButton(ToCaption(name), event, flags, width, height);
}

// Create and CreateW differ in the text type and its default. Every argument has a default, so a
// script can make a button with none and gets HXB_DEFAULTS as its flags.
constexpr ScriptFunction gameButtonFunctions[] = {
    function<&CreateGameButton<const char*>>("Create", "", nullptr, HXB_DEFAULTS, 0, 0, nullptr, 0),
    function<&CreateGameButton<const RKString*>>("CreateW", nullptr, nullptr, HXB_DEFAULTS, 0, 0, nullptr, 0),
    method<&SetCaption<HXButton>>("SetName", true),
    method<&HXButton::GetName>("GetName"),
    method<&HXButton::GetText>("GetText"),
    STATE_COLOR_FUNCTIONS(HXButton),
    method<&HXButton::SetMarkerNormalColor>("SetMarkerNormalColor"),
    method<&HXButton::SetMarkerHighlightedColor>("SetMarkerHighlightedColor"),
    method<&HXButton::SetMarkerSelectedColor>("SetMarkerSelectedColor"),
    method<&HXButton::SetJustification>("SetJustification"),
    method<&HXButton::SetChoosable>("SetChoosable", true),
    method<&HXButton::IsChoosable>("IsChoosable"),
    method<&HXButton::SetChosen>("SetChosen", true),
    method<&HXButton::IsChosen>("IsChosen"),
    method<&HXButton::SetAutoChoose>("SetAutoChoose"),
    method<&HXButton::IsAutoChoose>("IsAutoChoose"),
    method<&HXButton::SetUseEndCaps>("SetUseEndCaps", true),
    method<&HXButton::IsUsingEndCaps>("IsUsingEndCaps"),
    method<&HXButton::SetUseEndCapSpace>("SetUseEndCapSpace", true),
    method<&HXButton::IsUseEndCapSpace>("IsUseEndCapSpace"),
    method<&HXButton::SetUseUIHeight>("SetUseUIHeight"),
    method<&HXButton::GetContainingWindow>("GetContainingWindow"),
    {"LEFT", HXButton::LEFT},
    {"CENTER", HXButton::CENTER},
    {"RIGHT", HXButton::RIGHT},
};

// Offers no flags argument, unlike CreateGameButton, and uses each argument it takes.
template <class Text>
static HXRoundedButton* CreateRoundedButton(Text name, RKEvent* event, float width, float height, bool isRightRounded)
{
    return new HXRoundedButton(ToCaption(name), event, width, height, isRightRounded);
}

constexpr ScriptFunction roundedButtonFunctions[] = {
    function<&CreateRoundedButton<const char*>>("Create", "", nullptr, 0, 0, false),
    function<&CreateRoundedButton<const RKString*>>("CreateW", nullptr, nullptr, 0, 0, false),
    method<&SetCaption<HXRoundedButton>>("SetName", true),
    method<&HXRoundedButton::GetName>("GetName"),
    STATE_COLOR_FUNCTIONS(HXRoundedButton),
};

#undef STATE_COLOR_FUNCTIONS
#undef STATE_COLOR

// -- Toggles ----------------------------------------------------------------------------------------------------------

template <class Text>
static void SetToggleStates(HXToggle& toggle, Text caption, std::int32_t state, Text value0, RKEvent* event0,
                            Text value1, RKEvent* event1, Text value2, RKEvent* event2, Text value3, RKEvent* event3)
{
    // Always hands over four pairs of caption and event, even when a script gives fewer: the
    // omitted ones are built from null text and a null event.
    toggle.SetStateValues(ToCaption(caption), state,
                          {{{ToCaption(value0), event0},
                            {ToCaption(value1), event1},
                            {ToCaption(value2), event2},
                            {ToCaption(value3), event3}}});
}

// FLAGS is a template argument, so scripts cannot choose it: Create and CreateW are built with
// HXB_DEFAULTS, CreateUnsizedW with 0.
template <class Text, std::int32_t FLAGS>
static HXToggle* CreateToggle(Text caption, std::int32_t state, Text value0, RKEvent* event0, Text value1,
                              RKEvent* event1, Text value2, RKEvent* event2, Text value3, RKEvent* event3)
{
    // Starts with state 0 and no real captions, then fills them in through SetToggleStates, so a
    // new toggle and a later SetStateValues call take the same path.
    auto* toggle = new HXToggle({}, 0, {}, FLAGS);
    SetToggleStates(*toggle, caption, state, value0, event0, value1, event1, value2, event2, value3, event3);
    return toggle;
}

// Sets one state's value and event. Neither has a default, so a script that wants no event has to
// pass null for it.
template <class Text> static void SetToggleState(HXToggle& toggle, std::int32_t index, Text value, RKEvent* event)
{
    toggle.SetStateValue(index, ToCaption(value), event);
}

// Seven nulls cover event0 up to event3, which leaves the caption, the state and value0 as
// required. A script may call Create("Sound", 0, "On"), and the other three values and all four
// events are null.
#define OPTIONAL_STATES nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr
// GetPrimaryCaption spells out its return type so that the script gets an RKString by value,
// independent of the toggle.
constexpr ScriptFunction toggleFunctions[] = {
    function<&CreateToggle<const char*, HXB_DEFAULTS>>("Create", OPTIONAL_STATES),
    function<&CreateToggle<const RKString*, HXB_DEFAULTS>>("CreateW", OPTIONAL_STATES),
    function<&CreateToggle<const RKString*, 0>>("CreateUnsizedW", OPTIONAL_STATES),
    method<&HXToggle::SetState>("SetState", true),
    method<&HXToggle::GetState>("GetState"),
    method<&SetToggleState<const char*>>("SetStateValue"),
    method<&SetToggleState<const RKString*>>("SetStateValueW"),
    method<&SetToggleStates<const char*>>("SetStateValues", OPTIONAL_STATES),
    method<&SetToggleStates<const RKString*>>("SetStateValuesW", OPTIONAL_STATES),
    method<+[](HXToggle& toggle, const char* caption) { toggle.SetPrimaryCaption(caption); }>("SetPrimaryCaption"),
    method<&HXToggle::SetPrimaryCaption>("SetPrimaryCaptionW"),
    method<+[](const HXToggle& toggle) -> RKString { return toggle.GetPrimaryCaption(); }>("GetPrimaryCaption"),
};
#undef OPTIONAL_STATES

// The shared colour setters come with the two button classes only; HXToggle's table does not list
// them.
void AddButtonBindings()
{
    AddClass(scriptClass<HXButton>(gameButtonFunctions));
    AddClass(scriptClass<HXRoundedButton>(roundedButtonFunctions));
    AddClass(scriptClass<HXToggle>(toggleFunctions));
}

} // namespace Bindings
