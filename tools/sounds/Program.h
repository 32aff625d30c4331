#pragma once

#include <string>
#include <vector>

// Runs another program and returns its output. Arguments reach it as they are, without a shell. Throws
// std::runtime_error if the program is missing or fails.
std::string RunProgram(const std::vector<std::string>& words);

// A folder for the files that other programs leave; gone with the object.
class WorkFolder {
public:
    WorkFolder();
    ~WorkFolder();
    WorkFolder(const WorkFolder&) = delete;
    std::string File(const char* name) const { return path + "/" + name; }

private:
    std::string path;
};
