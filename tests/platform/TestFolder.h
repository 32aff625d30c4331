#pragma once

#include <filesystem>
#include <stdlib.h>
#include <string>

// An empty working folder for one test; afterwards everything is as before.
class TestFolder
{
public:
    TestFolder() : m_before(std::filesystem::current_path())
    {
        std::string name = (std::filesystem::temp_directory_path() / "platform-XXXXXX").string();
        m_path = mkdtemp(name.data());
        std::filesystem::current_path(m_path);
    }
    ~TestFolder()
    {
        std::filesystem::current_path(m_before);
        std::filesystem::remove_all(m_path);
    }
    TestFolder(const TestFolder&) = delete;

    const std::filesystem::path& Path() const { return m_path; }

private:
    std::filesystem::path m_before, m_path;
};
