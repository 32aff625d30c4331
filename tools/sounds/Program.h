#pragma once

#include <string>
#include <vector>

// Runs another program and answers what it printed. Words reach it as they are: no shell reads them. Throws
// std::runtime_error when the program is missing or fails.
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
