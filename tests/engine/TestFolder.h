#pragma once

#include <filesystem>
#include <string>

#include <stdlib.h>

namespace drevan {

/// An empty folder of the test's own, gone at its end.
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
