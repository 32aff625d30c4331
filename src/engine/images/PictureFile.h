#pragma once

class NiRawImageData;

// Writes screenshots as Targa or bitmap files.
//
// False if the file could not be written completely, or if the name or image is missing. An old file then stays.
bool WriteTargaFile(const char* fileName, const NiRawImageData* image);  // with alpha if the image has it
bool WriteBitmapFile(const char* fileName, const NiRawImageData* image); // without
