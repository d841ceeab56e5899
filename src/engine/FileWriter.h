#pragma once

#include <string>
#include <string_view>

namespace drevan::engine {

/// Writes a file piece by piece, under a temporary name. The old file stays until Finish replaces it. Without Finish
/// nothing is left behind.
class FileWriter {
public:
    /// Also creates the file's folder.
    explicit FileWriter(std::string file, int mode = 0644);
    ~FileWriter();
    FileWriter(const FileWriter&) = delete;
    FileWriter& operator=(const FileWriter&) = delete;

    /// Returns false from the first error on.
    bool Write(std::string_view bytes);
    /// Closes the file and gives it its name. With `sync` its content is on the disk before that, so that a crash of
    /// the machine can't damage it. If anything has failed so far, an error is logged, and the result is false.
    bool Finish(bool sync = true);
    /// The first error, or empty if there was none.
    const std::string& Problem() const { return error; }

private:
    void Fail();

    const std::string file;
    const std::string temporaryFile;
    int descriptor;
    std::string error;
};

} // namespace drevan::engine
