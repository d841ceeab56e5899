#pragma once

#include "app/update/DataFolder.h"
#include "services/Base.h"

#include <memory>

namespace drevan {

/// Fetches the data of a newer version: its list, then all files that are new or different. What doesn't come is asked
/// for twice more, after ever longer pauses.
class HotUpdate {
public:
    explicit HotUpdate(const Base& manager) : manager(manager) {}

    /// Ends when the data folder holds the new version. Throws what is wrong; what has come by then stays.
    engine::Routine Run();

    /// Says what is wrong and waits until people want to go on.
    static engine::Routine OnUpdateFailed(std::string problem);

    /// Seconds: the first pause, and for how long a file may stand still at its first try.
    static inline double firstPause = 1, firstPatience = 3;

private:
    engine::Routine ReadList();
    /// Finds out which files are to be fetched.
    engine::Routine Compare(const DataFolder& folder);
    engine::Routine Download(const DataFolder& folder);
    /// Tries once.
    engine::Routine Download(const ListedFile& file, std::string path, std::string& problem);
    /// Before the next try.
    engine::Routine Pause(std::string problem);

    const Base& manager;
    std::string folderAddress, stamp;
    std::string listText;
    FileList list;
    std::vector<ListedFile> needed;
    float neededKB = 0, loadedKB = 0;
    int failures = 0; ///< since a file has come
};

} // namespace drevan
