#pragma once

// What scripts may do with sets and what lives in them.
void AddWorldScripts();
