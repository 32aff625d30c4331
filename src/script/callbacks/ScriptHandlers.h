#pragma once

// Connects the framework's hook for event handlers that are script functions and methods. Only names are stored, so a
// reloaded module takes effect at once.
void ConnectScriptHandlers();
void DisconnectScriptHandlers();
