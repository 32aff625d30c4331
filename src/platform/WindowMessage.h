#pragma once

// What the system tells the program. A dedicated host has no window but messages all the same: how else would it end?
struct WindowMessage {
    enum Kind {
        QUIT,       // the window was closed, or SIGTERM or SIGINT came
        SIZE,       // the new client size
        ACTIVATION, // the focus came or went
        OTHER
    };
    Kind kind = OTHER;
    int width = 0, height = 0;
    bool active = false;
};

// Each pass of the main loop takes messages until this answers false, then runs one frame. On the way keys, mouse and
// joysticks reach their devices.
bool NextMessage(WindowMessage& message);

// As if the system had sent it. An ACTIVATION takes or gives the focus of all input devices like a real one.
void PushMessage(const WindowMessage& message);
