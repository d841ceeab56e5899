#pragma once

#include <filesystem>
#include <string>

#include <stdlib.h>

namespace drevan {

/// A temporary folder for one test, empty at first and deleted at the end.
struct TestFolder {
    TestFolder()
    {
        std::string name = std::filesystem::temp_directory_path() / "drevan-XXXXXX";
        path = mkdtemp(name.data());
    }
    ~TestFolder() { std::filesystem::remove_all(path); }
    TestFolder(const TestFolder&) = delete;

    std::filesystem::path path;
};

} // namespace drevan
