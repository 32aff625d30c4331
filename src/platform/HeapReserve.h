#pragma once

// Suits the C library's heap to the game. A page of fresh memory costs time when it is first touched, because the
// system has to find and clear it. So the heap keeps what the game has freed, has huge pages where the system offers
// them, and a background thread touches its pages long before a frame needs them.
namespace HeapReserve {

void Start();  // at the beginning of main()
void Update(); // once a frame

// Whether all pages have been touched. What takes much memory and can be put off, waits for that.
bool IsReady();

} // namespace HeapReserve
