#pragma once

#include "app/update/DataFolder.h"
#include "services/Base.h"

#include <memory>

namespace drevan {

/// Fetches the data of a newer version: its list, then all files that are new or different. What doesn't come is asked
/// for again, after ever longer pauses.
class HotUpdate {
public:
    explicit HotUpdate(const Base& manager) : manager(manager) {}

    /// Ends when the data folder holds the new version.
    engine::Routine Run();

    /// Names a file that doesn't come and waits until people want to go on.
    static engine::Routine OnUpdateFailed(std::string file);

    /// Seconds: the first pause, and for how long a file may stand still at its first try.
    static inline double firstPause = 1, firstPatience = 3;

private:
    engine::Routine ReadList();
    /// Finds out which files are to be fetched.
    engine::Routine Compare(const DataFolder& folder);
    engine::Routine Download(const DataFolder& folder);
    /// Tries once.
    engine::Routine Download(const ListedFile& file, std::string path, double patience, bool& hasCome);
    /// Before the next try. People hear of each third one.
    static engine::Routine Pause(std::string name, int tries);

    const Base& manager;
    std::string folderAddress, stamp;
    std::string listText;
    FileList list;
    std::vector<ListedFile> needed;
    float neededKB = 0, loadedKB = 0;
};

} // namespace drevan
