#pragma once

#include <functional>

class RKString;

// A question that only the player can answer. While it is open the program stands still: no event is delivered, no
// timer runs and no script is called, and the answer comes from the keyboard and the mouse themselves.
//
// "Cancel" has the focus, so Enter and Escape both mean no. Input of the first second does not count: it may have been
// meant for something else. A yes also needs a second without any key or click before it.
namespace PlayerQuestion {

// The answer is given between two frames. Without a window it is no at once, and the text is printed. It is also no as
// soon as `isObsolete`, which is called in place of each frame, returns true.
void Ask(
    const RKString& text, const char* yesKey, std::function<void(bool)> answer,
    std::function<bool()> isObsolete = [] { return false; });
bool IsOpen();

// In place of a frame's work. False when there is no question, or a film that must end first.
bool Update();

} // namespace PlayerQuestion
