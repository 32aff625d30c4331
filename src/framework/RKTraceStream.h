#pragma once

// Where developers want to read what the program reports of itself, as the file RKTraceStream.cfg says:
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

    // Calls a script function with the text. The script room fills this in.
    static inline void (*callScript)(const char* module, const char* function, const char* text) = nullptr;
};
