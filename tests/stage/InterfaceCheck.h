#pragma once

#include "tests/stage/Picture.h"

#include <string>
#include <vector>

class RKParagraph;
class RKUIObject;

// The frontmost text with these words that is on the screen, or null.
RKParagraph* FindText(RKUIObject& top, const std::string& words);

// Looks at what is visible of `top` and everything in it, and at a screenshot of the same frame. Returns one sentence
// for each of these faults:
//
//   - a text that reads "???", is cut off by anything but a scrolling window, overlaps another one, is not drawn, or has
//     a contrast below 4 : 1 to what is behind it
//   - an end cap, arrow or check mark of a list that is not drawn pixel for pixel
//   - rows of one list whose captions start at different pixels
std::vector<std::string> FindInterfaceFaults(RKUIObject& top, const Picture& screenshot);
