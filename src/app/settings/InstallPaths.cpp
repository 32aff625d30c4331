/*
 * Finds the game's and the data folder from the stored settings and falls back when a stored one
 * is unusable. Only the game path is written back.
 */
#include "app/settings/InstallPaths.h"

#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "platform/files/Settings.h"

static std::string FindStoredFolder(const char* setting)
{
    std::string folder = GetSetting(setting).value_or("");
    // One separator at the end is dropped, because callers append "/" and compare the folder with
    // the working folder as text.
    if (folder.ends_with('/') || folder.ends_with('\\'))
        folder.pop_back();
    return FolderExists(folder) ? folder : "";
}

bool IsOtherInstallation(const std::string& folder)
{
    return folder != WorkingFolder() && FileExists(folder + "/" + SETTINGS_FILE);
}

std::string FindGamePath()
{
    constexpr const char* setting = "Install Path";
    std::string folder = FindStoredFolder(setting);
    // A path that leads to another installation is replaced as well, so a copied game stores its
    // own folder here.
    if (folder.empty() || IsOtherInstallation(folder)) {
        folder = WorkingFolder();
        SetSetting(setting, folder);
    }
    return folder;
}

std::string FindDataPath(const std::string& gamePath)
{
    const std::string folder = FindStoredFolder("Data Path");
    return folder.empty() ? gamePath : folder;
}
