#pragma once

class NiRawImageData;

// Pictures for other programs: what the player takes of his screen.
//
// False when the file could not be written completely, or when there is no name or no picture; an old file then stays.
bool WriteTargaFile(const char* fileName, const NiRawImageData* image);  // with alpha where the picture has it
bool WriteBitmapFile(const char* fileName, const NiRawImageData* image); // without
