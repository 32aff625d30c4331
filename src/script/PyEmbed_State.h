#pragma once

#include "script/PyEmbed.h"

#include <functional>

class Record;
class RKFileStream;

// Script objects in saved games.
//
// What the program's own records hold of scripts (`Record::Script`), and the globals of the loaded modules, are pickled
// into one block at the end of the stream: an object that two records share comes back as one. The records stay in
// stream order and the pickle counts along, so a block that does not belong to its stream is noticed.
//
// All this happens between a start and a finish, or a failure, after which the next pass can start. Scripts may call
// the same functions: while a pass is open, another cannot start. A pickle is a program: it may call whatever scripts
// may import.

bool PyEmbed_StartSave(RKFileStream& stream);
// Also false when scripts hold what could not be loaded again.
bool PyEmbed_FinishSave(RKFileStream& stream);
// After a failed save: has the next one write None for what ended missions have left with other scripts. False if there
// was nothing of that kind, so that it would fail again.
bool PyEmbed_LeaveOutRemains();
// Also false, silently, for a stream without script state.
bool PyEmbed_StartLoad(RKFileStream& stream);
bool PyEmbed_FinishLoad(RKFileStream& stream);
bool PyEmbed_IsPassOpen();
void PyEmbed_DropPass(); // does nothing if none is open

// Once other scripts than the game's own have run, each save is tried in a copy of the process before it is accepted.
// What scripts see of the game then depends on what a load has read before them. So the copy takes this step before it
// loads the objects that are saved from now on. It is thrown away afterwards, but the step must delete nothing.
void PyEmbed_AddTrialStep(std::function<void()> step);
// For such a step: a load imports the modules anew, into an interpreter that is as it was at PyEmbed_NoteStart.
void PyEmbed_ForgetModulesExcept(std::string_view kept);
void PyEmbed_NoteStart(); // for the end of the program's start
// Code that somebody types counts as a script that is not the game's own.
void PyEmbed_NoteTypedCode();

// One object of a record; false when it cannot be saved, which has been reported.
bool PyEmbed_SerializeObject(_object* object, RKFileStream& stream);
ScriptRef PyEmbed_UnserializeObject(RKFileStream& stream);
// Both as an entry of a field list. The record fails if the reference is empty.
void PyEmbed_Field(Record& record, ScriptRef& object);

// The globals of a module, all but functions, modules and what its list `NonSerializedObjects` names; if asked, plain
// values only.
bool PyEmbed_SerializeModule(const char* name, RKFileStream& stream, bool plainValuesOnly);
bool PyEmbed_UnserializeModule(const char* name, RKFileStream& stream);
// Those of all loaded modules of the game but the resident ones.
bool PyEmbed_SerializeModules(RKFileStream& stream);
bool PyEmbed_UnserializeModules(RKFileStream& stream);

// Modules that stay loaded get back the constants that a saved game has changed. For the end of that game.
void PyEmbed_RestoreConstants();

// For `savedBeside` lines: what a shadow needs to write or read in the stream, behind the object that is being pickled.
void PyEmbed_QueuePostPassCallback(std::function<bool(RKFileStream& stream)> callback);

// At the interpreter's start and end: the hook of `Record::Script`.
void PyEmbed_ConnectPickling();
void PyEmbed_DisconnectPickling();
