/*
 * Puts a pseudo-terminal in place of standard input and standard error, types ahead into it, and
 * checks that a failing script call opens a console there which lasts until "resume" or the end of
 * input.
 */
#include "tests/script/ScriptProgram.h"

#include "script/PyEmbed_Console.h"

#include <pty.h>
#include <unistd.h>

namespace {

// A developer at the terminal, who has typed ahead.
class Typist {
public:
    explicit Typist(std::string_view keys)
    {
        int slave;
        EXPECT_EQ(openpty(&master, &slave, nullptr, nullptr, nullptr), 0);
        // The saved descriptors are indexed by stream number, so slots 0 and 2 are used and slot 1
        // stays idle.
        for (const int stream : {STDIN_FILENO, STDERR_FILENO}) {
            before[stream] = dup(stream);
            dup2(slave, stream);
        }
        close(slave);
        // The keys must be waiting before the script fails, because the same thread then sits in
        // the console reading them.
        EXPECT_EQ(write(master, keys.data(), keys.size()), static_cast<ssize_t>(keys.size()));
    }
    ~Typist()
    {
        for (const int stream : {STDIN_FILENO, STDERR_FILENO}) {
            dup2(before[stream], stream);
            close(before[stream]);
        }
        close(master);
    }

private:
    int master = -1, before[3] = {};
};

class Console : public ScriptProgram {};

TEST_F(Console, AFailedScriptCanBeLookedIntoUntilResumed)
{
    PyEmbed_RunString("places = [3, 4]\ndef Fail(): raise ValueError('no water')");
    PyEmbed_SetExceptionConsoleMode(true);
    // The first pass shows that a capitalised Resume is just an unknown name and that an empty
    // line does not end the console. The second sends only Ctrl-D, the terminal's end of input;
    // its length of 1 tells the passes apart below.
    for (const std::string_view keys : {"print('places', len(places))\nResume\n\nresume\n", "\4"}) {
        const Typist typist(keys);
        // Drops earlier output, so that the searches below see this pass alone.
        PyEmbed_TakeOutput();
        EXPECT_FALSE(PyEmbed_CallFunction("__main__", "Fail"));
        const std::string output = PyEmbed_TakeOutput();
        EXPECT_NE(output.find("ValueError: no water"), std::string::npos);
        EXPECT_EQ(output.find("places 2\n") != std::string::npos, keys.size() > 1);
        EXPECT_EQ(output.find("NameError: name 'Resume' is not defined") != std::string::npos, keys.size() > 1);
    }
    PyEmbed_SetExceptionConsoleMode(false);
}

} // namespace
