#pragma once

// A page of fresh memory costs time when it is first touched, because the system has to find and clear it. So the heap
// grows in large steps (`tune_memory` in tools/setup/build.sh) before it is full, and a background thread touches what
// each step has added, long before a frame needs it.
namespace HeapReserve {

void Update(); // once a frame

// Whether all pages have been touched. What takes much memory and can be put off, waits for that.
bool IsReady();

} // namespace HeapReserve
