#pragma once

// Routes trace output as the file RKTraceStream.cfg says:
//
//   Outputs: DebugWindow, LogFile(debug.txt), PythonFunc(Module:Function)   # "Console" is known and writes nothing
//   ShowType: Events                                                        # only these types ...
//   ExcludeType: Timers                                                     # ... and never those
class RKTraceStream {
public:
    static void ReadConfig(); // without the file nothing is written
    static void Close();

    static bool IsTypeShown(const char* type);
    static void Write(const char* type, const char* text);

    // Calls a script function with the text. The script host sets this hook.
    static inline void (*callScript)(const char* module, const char* function, const char* text) = nullptr;
};
