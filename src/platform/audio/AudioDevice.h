#pragma once

#include <vector>

// The one way out for everything that sounds. Opened once; `Update` is called by every frame and by whatever outlasts a
// frame (loading), for streams hold only two seconds ahead.
//
// Without a sound card everything works all the same, silently: `Update` then has the mix worked out as far as the
// program's clock has moved on, and throws it away. So sounds end at their time, in a pause too, and who waits for the
// end of one is not left waiting. A test asks for this silent device by `SetSilent` and keeps the mix to look at it.
namespace AudioDevice {

// False when there is not even a silent device. The rate is the least one, in frames a second: a card that runs faster
// stays as it is, since a lower rate would only cut off the high notes.
bool Open(int leastRate);
void Close(); // ends and unloads every source and clip first
bool IsOpen();
bool IsSilent();
int GetRate();
void Update();

// World units per metre. Only kept: places and distances of sounds are given in the same units.
void SetUnitsPerMeter(float units);
float GetUnitsPerMeter();

// A place in the mixer, to be given to `AudioSource::Load`. The device has 255 of them, shared with all sources that
// bring none. 0 when none is left.
unsigned CreateHandle();
void DeleteHandle(unsigned handle);

// For tests, before `Open`: no sound comes out, whatever the machine has.
void SetSilent(bool silent);
// The silent device's mix since the last call: left, right, left, right ..., -1 to 1 at `GetRate()`. It is kept from
// the first call on.
std::vector<float> TakeMix();

} // namespace AudioDevice
