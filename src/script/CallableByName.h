#pragma once

struct _object;

// Which functions the program calls by their names.
//
// Handlers, actions, AI, widgets and settings keep the functions that they call as text. Much of that text comes from
// saved games and from other players, and their author may be anybody. So a name only reaches what the game's scripts
// define themselves: functions, classes, and the methods of these classes. It does not reach what a script has merely
// imported, nor the interpreter's own functions, nor those of `App`, which would run or write what the file says.

// Whether a script of the game, or a line that was typed into the console, defines this function, method or class.
bool IsCallableByName(_object* callable);

// Whether the function does what only the player may ask for: it belongs to the main menu, to the lobby or to the
// console's commands. Many of these take a text, such as the name of a file to write or of a host to call. So they are
// out of reach where a saved game chooses both the function and the text.
bool IsForPlayerOnly(_object* function);
