#pragma once

// What scripts may ask of the framework, and all numbers that they know by name.
void AddFrameworkScripts();
