#pragma once

#include "framework/texts/OptionalText.h"
#include "widgets/HXTopLevelMenu.h"

#include <string>
#include <vector>

// A list of the files in a directory, one button each, sorted by name. It sends its activation event whenever the focus
// moves to another file. With a filter, the buttons show the names without their extension.
class HXFileMenu : public HXTopLevelMenu {
    RK_CLASS(HXFileMenu, HXTopLevelMenu, CT_HX_FILE_MENU, Creatable{}, OwnHandlers{})

    explicit HXFileMenu(std::int32_t id = 0) : HXTopLevelMenu(id) {}
    explicit HXFileMenu(const RKString& title, const char* newDirectory = nullptr, const char* newFilter = nullptr);

    // Null for none. The items change only at the next `Refresh`.
    const char* GetDir() const { return directory.Get(); }
    void SetDir(const char* path) { directory = path; }
    const char* GetFilter() const { return filter.Get(); }
    void SetFilter(const char* pattern) { filter = pattern; }
    void Refresh();

    std::string GetPath(const std::string& fileName) const;
    // The path of the file that an item was made for. For an item that a script added, its caption counts as the name.
    std::string GetPathOf(const HXButton& item) const;

    void SetFocus(RKUIObject* child, bool update = true) override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    struct ListedFile {
        ObjRef<HXButton> item;
        std::string path;
    };

    void HandleKeyboard(RKEvent* event);

    OptionalText directory, filter;
    std::vector<ListedFile> files;
};
