#pragma once

#include "script/PyEmbed.h"

#include <map>
#include <span>
#include <string>
#include <vector>

// Importing, reloading and unloading script modules. A module with a global `__dummy__` is never imported twice.

// Whether the game has such a module, loaded or not. Does not import it.
bool PyEmbed_HasModule(const ScriptName& name);
// The module, imported if need be; null after an error, which has been reported. It belongs to the interpreter's table.
_object* PyEmbed_ImportModule(const ScriptName& name);
// Runs the module's file again; one that is not loaded is imported.
_object* PyEmbed_ImportAnew(const ScriptName& name);
// The same, but nothing happens to a module that is not loaded.
_object* PyEmbed_ReloadModule(const ScriptName& name);
void PyEmbed_UnloadModule(const ScriptName& name);

// What a game or mission imported goes with it: note the names at its start, unload all others at its end. Modules that
// something still refers to stay, unless it is only the console.
std::vector<std::string> PyEmbed_GetLoadedModuleNames();
std::vector<std::string> PyEmbed_GetScriptModuleNames(); // the game's own, without folders
void PyEmbed_UnloadModulesExcept(std::span<const std::string> names);

// Compiled modules from the host of a match, by name. Until they are dropped they take the place of the player's own,
// and both changes take effect in modules that are loaded already. Nothing is written to the disk.
void PyEmbed_ReceiveModules(const std::map<std::string, std::string>& modules);
void PyEmbed_DropReceivedModules();

// Modules whose globals stay out of saved games, by name or by the beginning of it.
void PyEmbed_SetResidentModules(std::vector<std::string> names, std::vector<std::string> prefixes);
bool PyEmbed_IsResidentModule(std::string_view name);

// Sets the interpreter up to find our modules: see ScriptImporter.py.
bool PyEmbed_InstallImporter();
// Files that appeared since the start (received from a host, written by the program) are seen from now on.
void PyEmbed_ForgetFolders();
