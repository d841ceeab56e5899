#include "animation/HumanoidAnimation.h"
#include "animation/HumanoidRig.h"
#include "clips/ClipFile.h"
#include "clips/Sheet.h"
#include "engine/Log.h"

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

using namespace drevan;
using namespace drevan::clips;
namespace fs = std::filesystem;

namespace {

constexpr const char* kUsage = R"(clips make SCORE RIG FOLDER
    Writes a clip file into the folder for each clip of the score, and removes those that the score no longer has.
clips sheet RIG FOLDER PICTURE [PART...]
    Draws the clips of the folder whose names contain one of the parts, or all of them, into a PNG.
)";

std::string ReadFile(const fs::path& path)
{
    std::ifstream file(path, std::ios::binary);
    if (!file) engine::Log::Error("{}: not readable", path.string());
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

bool Make(const Skeleton& skeleton, const std::string& scorePath, const fs::path& folder)
{
    const auto score = Score::Read(ReadFile(scorePath));
    if (!score) return false;
    std::error_code error;
    fs::create_directories(folder, error);
    std::set<fs::path> written;
    for (const ClipPlan& plan : score->clips) {
        const fs::path path = folder / (plan.name + ".txt");
        std::ofstream file(path, std::ios::binary);
        if (!(file << ClipText(plan, Motion(*score, plan, skeleton)))) {
            engine::Log::Error("{}: not written", path.string());
            return false;
        }
        written.insert(path);
    }
    for (const fs::directory_entry& entry : fs::directory_iterator(folder))
        if (!written.contains(entry.path())) fs::remove(entry.path(), error);
    return true;
}

bool Sheet(const Skeleton& skeleton, const fs::path& folder, const std::string& picture, std::span<char*> parts)
{
    std::set<fs::path> paths; // in the order of their names
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        const std::string name = entry.path().stem().string();
        const auto isPart = [&](const char* part) { return name.find(part) != std::string::npos; };
        if (parts.empty() || std::ranges::any_of(parts, isPart)) paths.insert(entry.path());
    }
    std::vector<HumanoidAnimation> clips;
    for (const fs::path& path : paths) {
        HumanoidAnimation clip;
        clip.AddExtension("football");
        if (clip.Parse(path.stem().string(), ReadFile(path))) clips.push_back(std::move(clip));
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
    const auto rig = HumanoidRig::Parse(ReadFile(words[command == "make" ? 3 : 2]));
    if (!rig) return 1;
    const Skeleton skeleton(*rig);
    const bool done =
        command == "make" ? Make(skeleton, words[2], words[4]) : Sheet(skeleton, words[3], words[4], words.subspan(5));
    return done ? 0 : 1;
}
