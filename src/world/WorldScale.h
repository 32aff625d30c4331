#pragma once

// How large a unit of space is said to be, wherever the player reads a distance or a speed. Scripts can change it.
inline float kilometersPerUnit = 0.175f;
