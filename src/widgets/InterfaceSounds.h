#pragma once

// The sounds of buttons, menus and windows. The script `LoadInterface` loads them; a missing one is silence.
namespace InterfaceSounds {

// From its start if it plays already: ten menus that open at once are not ten times as loud.
void Play(const char* name);
void PlayUnlessPlaying(const char* name);
void Loop(const char* name); // until `Stop`; has no effect while it plays
void Stop(const char* name);

// The beep of a widget that becomes highlighted. However often it is requested, `Update` plays it once per frame. While
// muted, the request waits.
void RequestBeep();
void SetMuted(bool muted);
void Update();
void Reset();

} // namespace InterfaceSounds
