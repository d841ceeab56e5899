#pragma once

#include "app/update/DataFolder.h"
#include "services/Base.h"

#include <memory>

namespace drevan {

/// Downloads a newer version of the game's data: its list, then all files that are new or have changed. Tries each of
/// them up to three times, with longer and longer pauses.
class HotUpdate {
public:
    explicit HotUpdate(const Base& manager) : manager(manager) {}

    /// Installs the new version in the data folder. Throws an error with the reason if that fails; the files that have
    /// arrived by then are kept for the next attempt.
    engine::Routine Run();

    /// Tells the user what went wrong and waits until they want to try again.
    static engine::Routine OnUpdateFailed(std::string problem);

    /// The pause after the first failure, and how long the first attempt may go without progress, in seconds. Both
    /// double with each failure.
    static inline double firstDelay = 1, firstTimeout = 3;

private:
    engine::Routine ReadList();
    /// Finds out which files have to be downloaded.
    engine::Routine Compare(const DataFolder& folder);
    engine::Routine Download(const DataFolder& folder);
    /// Tries once to download a file.
    engine::Routine Download(const ListedFile& file, std::string path, std::string& problem);
    /// Waits before the next attempt. Throws the problem instead after the third failure in a row.
    engine::Routine WaitBeforeRetry(std::string problem);

    const Base& manager;
    std::string folderAddress, stamp;
    std::string listText;
    FileList list;
    std::vector<ListedFile> needed;
    float neededKB = 0, loadedKB = 0;
    int failures = 0; ///< since the last file that arrived
};

} // namespace drevan
