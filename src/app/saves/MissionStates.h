#pragma once

class RKFileStream;

// Mission-state files (".msv"): the plain global variables of one script module, which a mission stores so that it can
// carry on from there when the player comes back to it. They belong to the running game and travel with its saves.
namespace MissionStates {

// Both return false on any failure, also for a null name and while a whole game is being written or read. A failed save
// leaves the older file as it was.
bool Save(const char* module);
bool Load(const char* module);

void DeleteAll();

// The section of a saved game that holds copies of all the files. Loading adds them to those that are there.
bool SaveToStream(RKFileStream& stream);
bool LoadFromStream(RKFileStream& stream);

} // namespace MissionStates
