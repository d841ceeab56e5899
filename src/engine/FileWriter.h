#pragma once

#include <string>
#include <string_view>

namespace drevan::engine {

/// Writes a file piece by piece, beside its place. It gets its name when it is whole; until then the old file stays,
/// and what is given up leaves nothing behind.
class FileWriter {
public:
    /// Makes the file's folder too.
    explicit FileWriter(std::string file, int mode = 0644);
    ~FileWriter();
    FileWriter(const FileWriter&) = delete;
    FileWriter& operator=(const FileWriter&) = delete;

    /// False from the first error on.
    bool Write(std::string_view bytes);
    /// Closes the file and puts it in its place; with `sync` it is on the disk first, whatever happens to the machine.
    /// False, with an error line, when anything up to here failed.
    bool Finish(bool sync = true);
    /// The first error; empty without one.
    const std::string& Problem() const { return error; }

private:
    void Fail();

    const std::string file;
    const std::string aside;
    int descriptor;
    std::string error;
};

} // namespace drevan::engine
