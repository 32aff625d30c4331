#pragma once

#include <vector>

// The sound output: OpenAL mixes, and SDL plays the mix. It is opened once. `Update` must be called every frame and
// during long work such as loading, because streams buffer only two seconds.
//
// Without a sound card everything still works, silently: `Update` then mixes up to the program's clock and discards the
// result. So sounds end on time, also during a pause, and nothing waits for them forever. The card may come and go: its
// cable is pulled, or the sound server restarts or hangs. What plays is then heard again from where it is by that time.
//
// A test selects silence with `SetSilent` and inspects the mix.
namespace AudioDevice {

// False if not even a silent mix is possible. The rate is a minimum, in frames per second: a faster sound card keeps
// its rate, since a lower one would only cut off high frequencies.
bool Open(int leastRate);
void Close(); // ends and unloads every source and clip first
// Instead of `Close` in a copy of the process, which lacks the mixer's thread: what waits for it would never end.
void Forget();
bool IsOpen();
int GetRate();
void Update();

// World units per metre. It is only stored: positions and distances of sounds are given in the same units.
void SetUnitsPerMeter(float units);
float GetUnitsPerMeter();

// Reserves a voice (an OpenAL source) for `AudioSource::Load`. The device has 255, shared with all sources that bring
// none. 0 if none is left.
unsigned CreateHandle();
void DeleteHandle(unsigned handle);

// For tests, before `Open`: no sound comes out, whatever the machine has.
void SetSilent(bool silent);
// The silent mix since the last call: left, right, left, right ..., -1 to 1 at `GetRate()`. It is kept from
// the first call on.
std::vector<float> TakeMix();

} // namespace AudioDevice
