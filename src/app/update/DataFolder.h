#pragma once

#include "app/update/FileList.h"
#include "engine/Routine.h"

#include <filesystem>

namespace drevan {

/// Replaces the data folder as a whole, never file by file. Its next content is collected in a folder beside it, which
/// takes its place once it is complete. If that is interrupted, the next start continues with the files collected so
/// far.
class DataFolder {
public:
    DataFolder();
    /// Unlocks the folder.
    ~DataFolder();
    DataFolder(const DataFolder&) = delete;
    DataFolder& operator=(const DataFolder&) = delete;

    /// Returns true if the folder has all files on its list, unchanged.
    static bool IsComplete();
    /// Returns true if the folder is being replaced, or if that was interrupted.
    static bool IsBeingReplaced();
    /// Marks the folder as incomplete, so that the packaged files are copied again.
    static void MarkIncomplete();

    // These functions throw an error with the reason if they fail.
    /// Waits until no other program is changing the folder, locks it, and completes a replacement that was interrupted.
    engine::Routine Lock();

    /// Returns the path for a file of the next content.
    std::string PathOf(const ListedFile& file) const { return next / file.name; }
    /// Adds a file to the next content.
    void Write(const std::string& name, std::string_view bytes) const;
    /// Returns true if the next content has the file. Takes it over from the data folder if it is unchanged there.
    bool Has(const ListedFile& file) const;
    /// Replaces the data folder with the next content. If that fails, the folder stays as it was. With `keepsOthers`,
    /// it also keeps the files that are on no list.
    void Replace(const FileList& list, std::string_view listText, const std::string& version, bool keepsOthers);

private:
    void FinishReplacement() const;
    void RemoveUnlisted(const FileList& list) const;
    void KeepOthers(const FileList& list) const;

    const std::filesystem::path folder;
    const std::filesystem::path next; ///< where the next content is collected
    const std::filesystem::path old;  ///< where the replaced content is kept until it can be deleted
    int lockFile = -1;
};

} // namespace drevan
