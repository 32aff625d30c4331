#pragma once

// An event from the operating system. A dedicated host has no window but still gets the QUIT message.
struct WindowMessage {
    enum Kind {
        QUIT,       // SIGTERM or SIGINT came
        CLOSE,      // the user wants to close the window
        VISIBILITY, // it was minimized, or came back
        SIZE,       // the new client size
        ACTIVATION, // the focus came or went
        OTHER
    };
    Kind kind = OTHER;
    int width = 0, height = 0;
    bool active = false; // it has the focus, or can be seen
};

// Each pass of the main loop takes messages until this returns false, then runs one frame. Keyboard, mouse and joystick
// events are routed to their devices on the way.
bool NextMessage(WindowMessage& message);

// As if the system had sent it. An ACTIVATION takes or gives the focus of all input devices like a real one.
void PushMessage(const WindowMessage& message);
