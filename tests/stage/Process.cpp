/*
 * Starts a program as a child process and follows it to its end. The constructor forks; the
 * child's side turns into the program or exits, while the parent's side keeps the child's id. That
 * id is also the state: HasEnded and Wait collect the child and pass its status to Take, which
 * sets the id to 0, and after that signals, waits and the destructor have nothing left to do.
 */
#include "tests/stage/Process.h"

#include <cerrno>
#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace process_start {

[[noreturn]] static void Become(const Process::Command& command, pid_t parent)
{
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    // The request above covers only a parent that dies later. If it died right after the fork, the
    // child already has another parent and must end itself.
    if (getppid() != parent)
        _exit(127);
    prctl(PR_SET_PTRACER, PR_SET_PTRACER_ANY); // for WriteStacks: the debugger is no parent of the process
    if (!command.output.empty()) {
        const int output = open(command.output.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0666);
        dup2(output, STDOUT_FILENO);
        dup2(output, STDERR_FILENO);
        close(output);
    }
    // Clears close-on-exec, so that the descriptor survives execvp.
    if (command.inherited >= 0)
        fcntl(command.inherited, F_SETFD, 0);
    for (const auto& [name, value] : command.environment)
        setenv(name.c_str(), value.c_str(), 1);
    std::vector<char*> words;
    for (const std::string& word : command.words)
        words.push_back(const_cast<char*>(word.c_str()));
    words.push_back(nullptr);
    if (chdir(command.folder.c_str()) == 0)
        execvp(words[0], words.data());
    // Reached only when chdir or execvp has failed, as a successful execvp does not return.
    dprintf(STDERR_FILENO, "%s cannot be started in %s: %s\n", words[0], command.folder.c_str(), std::strerror(errno));
    _exit(127);
}

} // namespace process_start

Process::Process(const Command& command)
{
    const pid_t parent = getpid();
    id = fork();
    if (id == 0)
        process_start::Become(command, parent);
    if (id < 0)
        throw std::runtime_error(std::string("no new process: ") + std::strerror(errno));
}

Process::~Process()
{
    if (HasEnded())
        return;
    Signal(SIGKILL);
    Wait();
}

void Process::Signal(int number)
{
    // With id 0, kill would hit our own process group.
    if (!HasEnded())
        kill(id, number);
}

bool Process::HasEnded()
{
    int status;
    if (id && waitpid(id, &status, WNOHANG) == id)
        Take(status);
    return !id;
}

void Process::Wait()
{
    int status;
    while (id) {
        if (waitpid(id, &status, 0) == id)
            Take(status);
    }
}

void Process::WriteStacks(const std::string& file) const
{
    Process({.words = {"gdb", "-nx", "-batch", "-p", std::to_string(id), "-ex", "thread apply all backtrace"},
             .output = file})
        .Wait();
}

void Process::Take(int status)
{
    id = 0;
    if (WIFEXITED(status))
        exitCode = WEXITSTATUS(status);
    else
        signal = WTERMSIG(status);
}
