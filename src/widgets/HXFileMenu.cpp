/*
 * Fills a menu with one button for each file of a folder and keeps, beside each button, the path
 * that it stands for. `Refresh` rebuilds the buttons and the paths together, and `GetPathOf` finds
 * a path again by the button. Focus changes and handled keys both end in the activation event,
 * which tells the owner that another file may be picked.
 */
#include "widgets/HXFileMenu.h"

#include "framework/EventTypes.h"
#include "framework/RKDirectoryNode.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/objects/Record.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXButton.h"
#include "widgets/HXSubPane.h"

#include <algorithm>

ClassHandlers HXFileMenu::Handlers()
{
    return {
        On<&HXFileMenu::HandleKeyboard>(ET_INPUT_SELECT_X, "HXFileMenu::HandleKeyboard"),
        On<&HXFileMenu::HandleKeyboard>(ET_INPUT_SELECT_OPTION, "HXFileMenu::HandleKeyboard"),
    };
}

HXFileMenu::HXFileMenu(const RKString& title, const char* newDirectory, const char* newFilter)
    : HXTopLevelMenu(title), directory(newDirectory), filter(newFilter)
{
    Refresh();
}

void HXFileMenu::Refresh()
{
    // The new items keep the font of the old ones.
    const auto* oldItem = Cast<HXButton>(GetFirstChild());
    // The counted pointer keeps the font group past `KillChildren`, which removes the item it came
    // from.
    const NiPointer<RKFontGroup> font = oldItem && oldItem->GetText() ? oldItem->GetText()->GetFontGroup() : nullptr;
    KillChildren();
    files.clear();

    RKDirectoryNode folder;
    folder.ReadFolder(directory.value_or("."), filter.value_or(""));
    for (const std::string& name : folder.GetFiles()) {
        // With a filter, "a.b.sav" shows as "a.b". A name without a dot stays whole, because
        // `rfind` then gives `npos`.
        auto* item = new HXButton(filter ? name.substr(0, name.rfind('.')) : name);
        if (font)
            item->GetText()->SetFontGroup(font, false);
        files.push_back({item, GetPath(name)});
        AddChild(item, 0, 0, false);
    }

    const ObjRef<HXFileMenu> self = this;
    if (HXSubPane* list = GetList())
        list->ResizeToContents();
    if (self && GetFirstChild())
        SetFocus(GetFirstChild());
}

std::string HXFileMenu::GetPath(const std::string& fileName) const { return directory.value_or(".") + "\\" + fileName; }

std::string HXFileMenu::GetPathOf(const HXButton& item) const
{
    const auto listed = std::ranges::find_if(files, [&item](const ListedFile& file) { return file.item == &item; });
    return listed != files.end() ? listed->path : GetPath(item.GetName().GetCString());
}

void HXFileMenu::SetFocus(RKUIObject* child, bool update)
{
    // Sent before the base call, after which the menu may be gone.
    SendActivationEvent();
    HXTopLevelMenu::SetFocus(child, update);
}

void HXFileMenu::HandleKeyboard(RKEvent* event)
{
    const ObjRef<HXFileMenu> self = this;
    // The other handlers run first and may delete the menu, hence the test.
    CallNextHandler(event);
    if (self)
        SendActivationEvent();
}

void HXFileMenu::Fields(Record& record)
{
    HXTopLevelMenu::Fields(record);
    record.TextOrNull(directory);
    record.TextOrNull(filter);
    // Each button is saved with its path, so `GetPathOf` works after loading without reading the
    // folder again.
    record.List(
        files,
        [&record](ListedFile& file) {
            record.Ref(file.item);
            record.Text(file.path);
        },
        8);
}
