#pragma once

// What scripts may ask of the application.
void AddAppScripts();
