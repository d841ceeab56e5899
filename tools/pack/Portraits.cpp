#include "Pack.h"

#include "animation/HumanoidAnimation.h"
#include "animation/HumanoidRig.h"
#include "engine/Files.h"
#include "engine/Log.h"

#include <fmt/format.h>

namespace drevan {

namespace {

namespace fs = std::filesystem;

/// How a footballer moves in a portrait or on the stage of a story: `start` plays first, under the name `name`, and
/// `idle` repeats after it. Both are clips of the match. The head needs no controller, because it follows the same
/// bones.
struct Controller {
    const char *path, *name, *start, *idle;
};
constexpr Controller kControllers[] = {
    {"Player/HighBodyIdle_Common", "start", "000_idlelevel1", "000_idlelevel1"},
    {"Player/HighBodyIdle_PlayerInfo", "start", "002_idlelevel2_akimbo", "001_idlelevel0_alert"},
    {"DialogAni/Player/controller/Player_body_listen", "listen", "000_idlelevel1", "000_idlelevel1"},
    {"DialogAni/Player/controller/Player_body_explain", "explain", "002_idlelevel2_akimbo", "000_idlelevel1"},
    {"DialogAni/Player/controller/Player_body_loosen", "loosen", "003_idlelevel2_loosen", "000_idlelevel1"},
    {"DialogAni/Player/controller/Player_body_point", "point", "special_card", "000_idlelevel1"},
};

/// Returns the path from the top of a model to a bone, or nothing if the rig has no such bone.
std::string PathTo(const HumanoidRig& rig, const std::string& bone)
{
    std::string path;
    for (int node = rig.FindNode(bone); node > 0; node = rig.Nodes()[node].parent)
        path = rig.Nodes()[node].name + (path.empty() ? "" : "/" + path);
    return path;
}

/// Turns a clip of the match into one that scene objects play.
std::string MakeClip(const HumanoidAnimation& animation, const HumanoidRig& rig, const std::string& attributes)
{
    std::string clip = fmt::format("<Clip {}>\n", attributes);
    for (const PoseTrack& track : animation.Tracks()) {
        const std::string path = PathTo(rig, track.name);
        if (path.empty()) continue;
        std::string times, turns;
        for (const PoseKey& key : track.keys) {
            const engine::Vector3 turned = key.pose.rotation.ToEngineQuaternion().ToEuler();
            times += fmt::format("{:g} ", float(key.frame * kFrameMs) / 1000);
            turns += fmt::format("{:.1f} {:.1f} {:.1f} ", turned.x, turned.y, turned.z);
        }
        clip += fmt::format("  <Key object=\"{}\" of=\"turned\" at=\"{}\" is=\"{}\"/>\n", path, times, turns);
    }
    return clip + "</Clip>\n";
}

const ContentKind portraits("portraits", [](Packing& packing) {
    const fs::path clips = packing.content / "clips";
    const auto rig = HumanoidRig::Parse(engine::ReadFile(clips / "rig.txt").value_or(""));
    if (!rig) return false;
    bool isGood = true;
    for (const auto& [controller, first, start, idle] : kControllers) {
        const std::string path = std::string("UIAnimation/") + controller;
        const auto write = [&](const std::string& name, const std::string& text) {
            isGood &= engine::WriteFile(packing.resources / (path + name + ".xml"), text);
        };
        write("", fmt::format("<Object><Animation clips=\"{0}_start {0}_idle\"/></Object>\n", path));
        for (const auto& [file, name, source, attributes] :
             {std::tuple("_start", first, start, "next=\"idle\""), {"_idle", "idle", idle, "repeats=\"true\""}})
        {
            HumanoidAnimation animation;
            const std::string movement = std::string(source) + ".txt";
            isGood &= animation.Parse(movement, engine::ReadFile(clips / "set" / movement).value_or(""));
            write(file, MakeClip(animation, *rig, fmt::format("name=\"{}\" {}", name, attributes)));
        }
    }
    return isGood;
});

} // namespace

} // namespace drevan
