#pragma once

class RKFileStream;

// What a saved game holds, part by part. The table in the source is the order of the file, and each room fills its own
// lines.
//
// Every part stands by itself in the stream and names the objects of others by their IDs. When all have been read, each
// is asked whether what it needs has come back, and then takes it.
namespace SaveSections {

// False after one line that says what cannot be saved.
bool Save(RKFileStream& stream);

// Into a program whose modules have just been purged and started anew. False after one line that says where the game is
// damaged; then nothing of it is left.
bool Load(RKFileStream& stream);

} // namespace SaveSections
