#pragma once

#include <atomic>
#include <cstdint>
#include <cstdio>
#include <stop_token>
#include <string>

namespace drevan {

/// A file or, with a "/" at the end of its name, a folder of an archive.
struct ZipEntry {
    std::string name;
    uint64_t compressedSize = 0;
};

/// Watches an archive being unpacked, on the thread that does it.
class UnzipObserver {
public:
    virtual ~UnzipObserver() = default;
    virtual bool AcceptEntry(const ZipEntry&) { return true; }
    virtual void EntryDone(const ZipEntry&) {} ///< its file is written
    virtual void Done(bool /*success*/) {}     ///< once, at the end
};

/// Counts what is unpacked. Any thread may look.
class UnzipProgress : public UnzipObserver {
public:
    void EntryDone(const ZipEntry& entry) override;
    void Done(bool success) override;

    std::atomic<float> progressKB = 0; ///< of the archive
    std::atomic<bool> isDone = false;
};

/// Unpacks zip archives, with or without a password.
struct ZipUtility {
    /// False, with an error line, when the archive or the disk fails; the files that were done by then stay.
    static bool UnzipFile(const std::string& filePathName, std::string outputPath, const std::string& password,
                          UnzipObserver* observer, std::stop_token stop = {});
    /// Closes the stream.
    static bool UnzipFile(std::FILE* inputStream, std::string outputPath, const std::string& password,
                          UnzipObserver* observer, std::stop_token stop = {});
};

} // namespace drevan
