#pragma once

class NiRawImageData;

// Writes images as Targa or bitmap files, for screenshots and tools.
//
// False if the file could not be written completely, or if the name or image is missing. An old file then stays.
bool WriteTargaFile(const char* fileName, const NiRawImageData* image);  // with alpha if the image has it
bool WriteBitmapFile(const char* fileName, const NiRawImageData* image); // without
