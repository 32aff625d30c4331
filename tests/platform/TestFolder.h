/*
 * Gives one test a fresh temporary directory as its working directory; the destructor returns to
 * the old one before it deletes the new one with all it holds.
 */
#pragma once

#include <filesystem>
#include <stdlib.h>
#include <string>

// An empty working folder for one test; afterwards everything is as before.
class TestFolder {
public:
    TestFolder() : before(std::filesystem::current_path())
    {
        std::string name = (std::filesystem::temp_directory_path() / "platform-XXXXXX").string();
        // mkdtemp replaces the six X's in the buffer itself, so the name has to be writable.
        path = mkdtemp(name.data());
        std::filesystem::current_path(path);
    }
    ~TestFolder()
    {
        std::filesystem::current_path(before);
        std::filesystem::remove_all(path);
    }
    TestFolder(const TestFolder&) = delete;

    const std::filesystem::path& Path() const { return path; }

private:
    std::filesystem::path before, path;
};
