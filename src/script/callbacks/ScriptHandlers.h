#pragma once

// Event handlers that are functions and methods of scripts: fills the framework's hook for them. A module that was
// loaded anew is heard at once, for only names are kept.
void ConnectScriptHandlers();
void DisconnectScriptHandlers();
