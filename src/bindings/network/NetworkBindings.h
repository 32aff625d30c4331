#pragma once

// What scripts may ask of the network.
void AddNetworkScripts();
