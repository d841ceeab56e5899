#pragma once

#include "app/update/FileList.h"
#include "engine/Routine.h"

#include <filesystem>

namespace drevan {

/// The data folder, which is never changed file by file. Its next content gathers in a folder beside it, where a later
/// start finds what an interrupted one has left, and takes its place when it is whole.
class DataFolder {
public:
    DataFolder();
    /// Lets others have their turn.
    ~DataFolder();
    DataFolder(const DataFolder&) = delete;
    DataFolder& operator=(const DataFolder&) = delete;

    /// Whether all that its list names is there, byte for byte.
    static bool IsWhole();
    /// Whether an exchange of its content was cut short, or is under way.
    static bool IsBeingReplaced();
    /// Has the packaged files copied again.
    static void Spoil();

    // What can't be done throws the reason.
    /// Waits until no other program changes the folder, and finishes what one may have left half done.
    engine::Routine Enter();

    /// Where a file of the next content goes.
    std::string PathOf(const ListedFile& file) const { return next / file.name; }
    /// Puts a file there.
    void Write(const std::string& name, std::string_view bytes) const;
    /// The file is among the next content, or the data folder has it as it shall be.
    bool Has(const ListedFile& file) const;
    /// The next content takes the place of the present one, or that stays as it is. With `keepsOthers` those files stay
    /// that no list names.
    void Replace(const FileList& list, std::string_view listText, const std::string& version, bool keepsOthers);

private:
    void FinishExchange() const;
    void RemoveUnlisted(const FileList& list) const;
    void KeepOthers(const FileList& list) const;

    const std::filesystem::path folder, next, old;
    int lock = -1;
};

} // namespace drevan
