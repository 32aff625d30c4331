/*
 * Collects a tree of texts from a script function and shows it in a pane above the root window's
 * other children. `Go` drives it all: it resets the items, lets the script add to them through
 * `AddTreeElement`, turns them into indented text, builds the window and pauses the game. The
 * button and the keys both close it by way of ET_OKAY, so the pane is deleted in `OkayHandler` and
 * not while a key is being handled. `isShown` guards against a second showing and tells the
 * destructor whether there is a pause to end.
 */
#include "screens/dialogs/UITreeDialog.h"

#include "app/VeldanModule.h"
#include "framework/CharacterCodes.h"
#include "framework/EventTypes.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/events/RKEventManager.h"
#include "framework/input/RKIEvent.h"
#include "screens/InterfaceModule.h"
#include "script/PyEmbed.h"
#include "ui/RKRootPane.h"
#include "ui/text/RKParagraph.h"
#include "widgets/FocusNavigation.h"
#include "widgets/HXButton.h"
#include "widgets/HXStylizedWindow.h"

ClassHandlers UITreeDialog::Handlers()
{
    return {
        On<&UITreeDialog::KeyboardHandler>(ET_KEYBOARD, "UITreeDialog::KeyboardHandler"),
        On<&UITreeDialog::OkayHandler>(ET_OKAY, "UITreeDialog::OkayHandler"),
    };
}

UITreeDialog::UITreeDialog(const char* module, const char* function, RKUIObject* root)
    : RKPane(1, 1), fillModule(module), fillFunction(function), rootObject(root ? root : &g_kRootWindow)
{
    SetAlwaysHandleEvents();
}

UITreeDialog::~UITreeDialog()
{
    // A dialog that was never shown has not paused the game, so it must not end a pause that
    // belongs to something else.
    if (isShown)
        g_kVeldanModule.Pause(false);
}

std::int32_t UITreeDialog::AddTreeElement(std::int32_t parentItem, const char* text)
{
    if (!text || parentItem < 0 || parentItem >= std::ssize(items))
        return 0;
    // The child's number is the size before the item is added, so this has to come before the
    // `push_back` below. With items 0 to 2 present it records 3, and the new size of 4 returns the
    // same 3.
    items[static_cast<std::size_t>(parentItem)].children.push_back(items.size());
    items.push_back({text});
    return static_cast<std::int32_t>(items.size() - 1);
}

std::string UITreeDialog::GetIndentedText() const
{
    struct Visit {
        std::size_t item, depth;
    };
    std::string text;
    // A depth-first walk with its own stack. The last entry is taken first, so children are pushed
    // in reverse to come out in the order they were added.
    for (std::vector<Visit> stack{{0, 0}}; !stack.empty();) {
        const auto [item, depth] = stack.back();
        stack.pop_back();
        // The top item, at depth 0, writes nothing. Depth 1 has no indent and depth 3 has 4 * (3 -
        // 1) = 8 spaces.
        if (depth > 0)
            text += (text.empty() ? "" : "\n") + std::string(4 * (depth - 1), ' ') + items[item].text;
        for (auto child = items[item].children.rbegin(); child != items[item].children.rend(); ++child)
            stack.push_back({*child, depth + 1});
    }
    return text;
}

std::int32_t UITreeDialog::Go()
{
    // The script function gets this pane and may delete it. The reference is then null at the
    // check below, and no member may be touched.
    const ObjRef<UITreeDialog> self = this;
    if (isShown)
        return 1;
    items.assign(1, {});
    if (fillModule && fillFunction)
        PyEmbed_CallFunction(*fillModule, *fillFunction, this, rootObject.Get());
    // The function may also have called `Go` itself. Going on would add a second window and pause
    // again.
    if (!self || isShown)
        return 1;

    constexpr float margin = 0.1f;
    const RKString title = "UI Tree";
    auto* window = new HXStylizedWindow("StylizedWindow", "SolidGlass", &title, 0, 0, nullptr, true, 1 - 2 * margin,
                                        1 - 2 * margin);
    window->AddChild(new RKParagraph(GetIndentedText(), window->GetMaximumInteriorWidth()), 0, 0, false);
    window->InteriorChangedSize();
    // The window must stay the first child, because `KeyboardHandler` looks it up as child 0.
    PrependChild(window, margin, margin, false);
    auto* button = new HXButton("OK", NewEvent(ET_OKAY, this, this), HXBSF_SIZE_TO_TEXT);
    // Centred, with its top a quarter of its height below the window's lower edge at 1 - 0.1 =
    // 0.9.
    AddChild(button, (1 - button->GetWidth()) / 2, 1 - margin + button->GetHeight() / 4, false);

    isShown = true;
    g_kVeldanModule.Pause(true);
    g_kRootWindow.PrependChild(this);
    FocusNavigation::ForceFocusOnObject(button);
    if (RKUIObject* cursor = g_kRootWindow.GetMouseCursor())
        cursor->SetVisible();
    return 1;
}

void UITreeDialog::KeyboardHandler(RKEvent* event)
{
    auto* key = Cast<RKKeyboardEvent>(event);
    if (!key)
        return;
    key->SetHandled();
    if (auto* window = GetOwnChild<HXStylizedWindow>(0); window && window->ScrollByKey(*key))
        return;
    if (key->GetUnicode() != WC_ESCAPE && key->GetUnicode() != WC_RETURN)
        return;
    // The release counts only after a press, or the Enter that ran the console command would close the dialog again.
    if (key->GetKeyState() == RKKeyboardEvent::KS_KEYDOWN)
        isCloseKeyDown = true;
    else if (key->GetKeyState() == RKKeyboardEvent::KS_KEYUP && isCloseKeyDown)
        g_kEventManager.AddEvent(NewEvent(ET_OKAY, this, this));
}

void UITreeDialog::OkayHandler(RKEvent*) { Close(); }

void UITreeDialog::Close()
{
    // This deletes the dialog, so nothing after it may use a member.
    if (RKPane* pane = GetParent())
        pane->DeleteChild(this);
    InterfaceModule::DoTheRightThing();
}

void UITreeDialog::CloseAll()
{
    // Closing a dialog changes the root window's children, so the loop runs over a copy of the
    // list.
    const Snapshot panes(g_kRootWindow);
    for (std::size_t i = 0; i < panes.GetSize(); ++i)
        if (auto* dialog = Cast<UITreeDialog>(panes[i]))
            dialog->Close();
}
