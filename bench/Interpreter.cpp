/*
 * Starts the interpreter on the first call and keeps the result in a static, so later calls do
 * nothing; if the start fails, the program aborts.
 */
#include "bench/Interpreter.h"

#include "tests/script/BareInterpreter.h"

#include <cstdlib>

void StartInterpreter()
{
    static const bool started = StartBareInterpreter();
    if (!started)
        std::abort();
}
