/*
 * Runs other programs and provides a folder for their files. RunProgram collects standard output
 * through a pipe, then waits for the program to end; its error output goes wherever the caller's
 * own does.
 */
#include "Program.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <stdexcept>

std::string RunProgram(const std::vector<std::string>& words)
{
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0)
        throw std::runtime_error("no pipe is left to run " + words[0]);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    posix_spawn_file_actions_addopen(&actions, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    std::vector<char*> arguments;
    for (const std::string& word : words)
        arguments.push_back(const_cast<char*>(word.c_str()));
    arguments.push_back(nullptr);
    pid_t process = 0;
    const int problem = posix_spawnp(&process, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    // As long as this end stayed open here, the reading below would never see the end of the
    // output.
    close(ends[1]);

    std::string printed;
    char buffer[4096];
    // Reading comes before waiting, because a program that has filled the pipe stands still until
    // it is read.
    for (ssize_t got; problem == 0 && (got = read(ends[0], buffer, sizeof buffer)) > 0;)
        printed.append(buffer, static_cast<std::size_t>(got));
    close(ends[0]);
    int status = -1;
    if (problem != 0 || waitpid(process, &status, 0) < 0 || status != 0)
        throw std::runtime_error(words[0] + (problem ? " is not installed" : " failed"));
    return printed;
}

WorkFolder::WorkFolder()
{
    path = (std::filesystem::temp_directory_path() / "sounds-XXXXXX").string();
    // mkdtemp writes the name it has chosen over the X's in path itself.
    if (!mkdtemp(path.data()))
        throw std::runtime_error("no folder can be made for work files");
}

WorkFolder::~WorkFolder()
{
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
}
