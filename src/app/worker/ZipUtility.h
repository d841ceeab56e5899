#pragma once

#include <atomic>
#include <cstdint>
#include <cstdio>
#include <stop_token>
#include <string>

namespace drevan {

/// An entry of an archive: a file, or a folder if the name ends with "/".
struct ZipEntry {
    std::string name;
    uint64_t compressedSize = 0;
};

/// Follows the unpacking of an archive. Called on the thread that unpacks it.
class UnzipObserver {
public:
    virtual ~UnzipObserver() = default;
    virtual bool AcceptEntry(const ZipEntry&) { return true; }
    virtual void EntryDone(const ZipEntry&) {} ///< the entry's file is written
    virtual void Done(bool /*success*/) {}     ///< once, at the end
};

/// Counts how much has been unpacked. The counters may be read by any thread.
class UnzipProgress : public UnzipObserver {
public:
    void EntryDone(const ZipEntry& entry) override;
    void Done(bool success) override;

    std::atomic<float> progressKB = 0; ///< compressed size of the unpacked files
    std::atomic<bool> isDone = false;
};

/// Unpacks zip archives, with or without a password.
struct ZipUtility {
    /// Returns false if the archive can't be read or a file can't be written; the log has the reason. Files that are
    /// already unpacked stay.
    static bool UnzipFile(const std::string& filePathName, std::string outputPath, const std::string& password,
                          UnzipObserver* observer, std::stop_token stop = {});
    /// Unpacks the archive in an open stream, and closes the stream.
    static bool UnzipFile(std::FILE* inputStream, std::string outputPath, const std::string& password,
                          UnzipObserver* observer, std::stop_token stop = {});
};

} // namespace drevan
