/*
 * Chooses by extension how each tutorial file gets into the package: text records are converted,
 * others are added unchanged.
 */
#include "Pack.h"
#include "RecordText.h"

#include "engine/PackageWriter.h"

namespace drevan {

bool AddTutorials(engine::PackageWriter& package, const std::filesystem::path& folder)
{
    bool isGood = true;
    for (const std::filesystem::path& file : FilesIn(folder)) {
        const std::string name = file.filename().string();
        if (file.extension() == ".record") { // written by the game itself
            // Takes the extension that converted records have, so "a.record" and "a.txt" would
            // share a name.
            isGood &= AddFile(package, file.stem().string() + ".txt", file);
        } else if (file.extension() != ".txt") {
            isGood &= AddFile(package, name, file);
        } else if (const std::optional<InputRecord> record = ReadRecordText(file)) {
            package.Add(name, record->Write());
        } else {
            // The loop goes on, so that later files are checked too.
            isGood = false;
        }
    }
    return isGood;
}

} // namespace drevan
