#include "animation/HumanoidAnimation.h"
#include "animation/HumanoidRig.h"
#include "clips/ClipFile.h"
#include "clips/Sheet.h"
#include "engine/Files.h"
#include "engine/Log.h"

#include <filesystem>
#include <set>

using namespace drevan;
using namespace drevan::clips;
namespace fs = std::filesystem;

namespace {

constexpr const char* kUsage = R"(clips make SCORE RIG FOLDER
    Writes a clip file into the folder for each clip of the score.
clips sheet RIG FOLDER PICTURE [PART...]
    Draws the clips of the folder whose names contain one of the parts, or all of them, into a PNG.
)";

/// Empty, with a line in the log, when it can't be read.
std::string Read(const fs::path& path)
{
    if (auto text = engine::ReadFile(path)) return std::move(*text);
    engine::Log::Error("{}: not readable", path.string());
    return {};
}

bool Make(const Skeleton& skeleton, const std::string& scorePath, const fs::path& folder)
{
    const auto score = Score::Read(Read(scorePath));
    if (!score) return false;
    for (const ClipPlan& plan : score->clips)
        if (!engine::WriteFile(folder / (plan.name + ".txt"), ClipText(plan, Motion(*score, plan, skeleton))))
            return false;
    return true;
}

bool Sheet(const Skeleton& skeleton, const fs::path& folder, const std::string& picture, std::span<char*> parts)
{
    std::set<fs::path> paths; // in the order of their names
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error)) {
        const std::string name = entry.path().stem().string();
        const auto isPart = [&](const char* part) { return name.find(part) != std::string::npos; };
        if (parts.empty() || std::ranges::any_of(parts, isPart)) paths.insert(entry.path());
    }
    std::vector<HumanoidAnimation> clips;
    for (const fs::path& path : paths) {
        HumanoidAnimation clip;
        clip.AddExtension("football");
        if (clip.Parse(path.stem().string(), Read(path))) clips.push_back(std::move(clip));
    }
    if (clips.empty()) {
        engine::Log::Error("{}: no such clips", folder.string());
        return false;
    }
    return DrawSheet(clips, skeleton, picture);
}

} // namespace

int main(int count, char** arguments)
{
    const std::span<char*> words(arguments, size_t(count));
    const std::string command = count > 4 ? words[1] : "";
    if (command != "sheet" && (command != "make" || count != 5)) {
        fmt::print(stderr, "{}", kUsage);
        return 2;
    }
    const auto rig = HumanoidRig::Parse(Read(words[command == "make" ? 3 : 2]));
    if (!rig) return 1;
    const Skeleton skeleton(*rig);
    const bool done =
        command == "make" ? Make(skeleton, words[2], words[4]) : Sheet(skeleton, words[3], words[4], words.subspan(5));
    return done ? 0 : 1;
}
