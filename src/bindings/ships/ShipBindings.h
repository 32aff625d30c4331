#pragma once

// What scripts may ask of ships, their subsystems and weapons.
void AddShipScripts();
