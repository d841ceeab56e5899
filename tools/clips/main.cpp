/*
 * Runs one of three commands on a folder of clip sources. Making parses the movements, turns each
 * plan into a motion and writes it as text, followed by a digest of all sources; checking compares
 * that digest with a fresh one; drawing parses the written clips again and passes them to
 * DrawSheet. The exit code is 0 for success, 1 for a failure and 2 for wrong arguments.
 */
#include "animation/HumanoidAnimation.h"
#include "animation/HumanoidRig.h"
#include "clips/ClipFile.h"
#include "clips/Sheet.h"
#include "engine/Digest.h"
#include "engine/Files.h"
#include "engine/Log.h"

#include <filesystem>
#include <set>

using namespace drevan;
using namespace drevan::clips;
namespace fs = std::filesystem;

namespace {

constexpr const char* kUsage = R"(clips make FOLDER
    Makes the clip files in FOLDER/set from FOLDER/movements.txt and the rig FOLDER/rig.txt.
clips check FOLDER
    Checks whether the clip files are up to date with the movements, the rig and this program.
clips sheet FOLDER PICTURE [PART...]
    Draws the clips in FOLDER/set whose names contain one of the parts, or all of them, into a PNG.
)";

// A file that can't be read is logged and counts as empty, so callers go on with empty text.
std::string ReadFile(const fs::path& path)
{
    std::optional<std::string> text = engine::ReadFile(path);
    if (!text) engine::Log::Error("{} can't be read", path.string());
    return text.value_or("");
}

/// Returns the digest of everything from which the set is made.
std::string SourceDigest(const fs::path& folder)
{
    // Directories are listed in no fixed order, and the digest depends on the order in which the
    // texts are joined.
    std::set<fs::path> sources; // sorted by name
    for (const fs::directory_entry& source : fs::directory_iterator(CLIPS_SOURCE_DIR))
        sources.insert(source.path());
    std::string all = ReadFile(folder / "movements.txt") + ReadFile(folder / "rig.txt");
    for (const fs::path& path : sources)
        all += ReadFile(path);
    // Check compares the whole file, so this line break is part of the digest on both sides.
    return engine::Md5(all) + "\n";
}

bool Check(const fs::path& folder)
{
    const bool isUpToDate = ReadFile(folder / "set.md5") == SourceDigest(folder);
    if (!isUpToDate) engine::Log::Error("{0}/set is out of date; run: clips make {0}", folder.string());
    return isUpToDate;
}

/// Makes the set. It is kept with the sources because floats differ a little from machine to machine, and the clips of
/// a match must not.
bool Make(const HumanoidRig& rig, const fs::path& folder)
{
    // The movements are read before the old set is removed, so a mistake in them leaves the set as
    // it was.
    const auto movements = Movements::Read(ReadFile(folder / "movements.txt"));
    if (!movements) return false;
    const Skeleton skeleton(rig);
    // Clears out clips that no longer have a plan.
    fs::remove_all(folder / "set");
    fs::create_directories(folder / "set");
    for (const ClipPlan& plan : movements->clips)
        if (!engine::WriteFile(folder / "set" / (plan.name + ".txt"),
                               ClipText(plan, Motion(*movements, plan, skeleton))))
            return false;
    // Written last, so the digest is renewed only when all clips have been written.
    return engine::WriteFile(folder / "set.md5", SourceDigest(folder));
}

bool Sheet(const HumanoidRig& rig, const fs::path& folder, const std::string& picture, std::span<char*> parts)
{
    std::set<fs::path> paths; // sorted by name
    for (const fs::directory_entry& entry : fs::directory_iterator(folder / "set")) {
        const std::string name = entry.path().stem().string();
        const auto isPart = [&](const char* part) { return name.find(part) != std::string::npos; };
        if (parts.empty() || std::ranges::any_of(parts, isPart)) paths.insert(entry.path());
    }
    std::vector<HumanoidAnimation> clips;
    for (const fs::path& path : paths) {
        HumanoidAnimation clip;
        // DrawSheet asks for this extension to find the ball, so it is attached before the clip is
        // parsed.
        clip.AddExtension("football");
        // A clip that doesn't parse is left out, and the others are still drawn.
        if (clip.Parse(path.stem().string(), ReadFile(path))) clips.push_back(std::move(clip));
    }
    // A relative folder of one word has no parent path, so it is made absolute first.
    return DrawSheet(clips, rig, fs::absolute(folder).parent_path(), picture);
}

} // namespace

int main(int count, char** arguments)
{
    const std::span<char*> words(arguments, size_t(count));
    const std::string command = count > 2 ? words[1] : "";
    const bool isSheet = command == "sheet" && count > 3;
    if (!isSheet && ((command != "make" && command != "check") || count != 3)) {
        fmt::print(stderr, "{}", kUsage);
        return 2;
    }
    const fs::path folder = words[2];
    if (command == "check") return Check(folder) ? 0 : 1;
    const auto rig = HumanoidRig::Parse(ReadFile(folder / "rig.txt"));
    if (!rig) return 1;
    // The words from the fifth on are the name parts; with none left, all clips are drawn.
    return (isSheet ? Sheet(*rig, folder, words[3], words.subspan(4)) : Make(*rig, folder)) ? 0 : 1;
}
