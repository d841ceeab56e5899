/*
 * Turns a plan and its motion into the text of a clip: comma-separated lines of keys first, tagged
 * properties last. ClipText gets the poses once and hands them to WriteRoot and WriteJoint, which
 * choose the frames that are worth a key. Templates get evenly spaced keys, while the joints of
 * other clips keep only the turns that KeyFrames needs. Poses are indexed by frame, and there has
 * to be at least one.
 */
#include "clips/ClipFile.h"

#include <fmt/format.h>

namespace drevan::clips {

namespace {

constexpr float kTolerance = 0.35f; // degrees that a joint may be off between two keys
/// The game blends templates with each other at every frame where one of them has a key, so they share their frames.
constexpr int kTemplateGap = 3;

/// Formats a number without zeros at its end.
std::string Number(float value)
{
    // Four fixed decimals guarantee a point, so trimming can't eat the zeros of a whole number: 10
    // goes from "10.0000" over "10." to "10". A tiny negative value ends as "-0" and is written as
    // "0".
    std::string text = fmt::format("{:.4f}", value);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
    return text == "-0" ? "0" : text;
}

// The last frame is included even if it is off the grid: 10 with a gap of 3 gives 0, 3, 6, 9, 10.
// A gap of 0 works only if `last` is 0 too, because the loop then doesn't run.
std::vector<int> EachFrame(int last, int gap)
{
    std::vector<int> frames;
    for (int frame = 0; frame < last; frame += gap)
        frames.push_back(frame);
    frames.push_back(last);
    return frames;
}

/// Returns the frames whose turns are enough to restore all others. `kept` is always among them.
std::vector<int> KeyFrames(const std::vector<Quat>& turns, int kept)
{
    const int last = int(turns.size()) - 1;
    const auto spans = [&](int from, int to) {
        for (int i = from + 1; i < to; ++i) {
            const Quat between = Mix(turns[from], turns[to], float(i - from) / float(to - from));
            if (AngleBetween(between, turns[i]) > kTolerance) return false;
        }
        return true;
    };
    std::vector<int> frames{0};
    while (frames.back() < last) {
        // The next frame always fits, as nothing lies between. From there the span grows until a
        // skipped turn would be off by too much: if 0 to 5 fits but 0 to 6 doesn't, 5 becomes a
        // key and the next span starts there.
        int to = frames.back() + 1;
        while (to < last && to != kept && spans(frames.back(), to + 1))
            ++to;
        frames.push_back(to);
    }
    return frames;
}

void WriteRoot(std::string& text, const std::vector<Pose>& poses, bool isTemplate)
{
    const int last = int(poses.size()) - 1;
    const bool isStill = std::ranges::all_of(poses, [&](const Pose& pose) { return pose.root == poses[0].root; });
    text += "player";
    for (const int frame : EachFrame(last, isStill ? last : isTemplate ? kTemplateGap : 1)) {
        const Vec place = poses[frame].root;
        text += fmt::format(",{},{},{},{}", frame, Number(place.x), Number(place.y), Number(place.z));
    }
    text += '\n';
}

void WriteJoint(std::string& text, const std::vector<Pose>& poses, size_t joint, int kept, bool isTemplate)
{
    std::vector<Quat> turns;
    for (const Pose& pose : poses) {
        Quat turn = pose.turned[joint];
        // q and -q are the same turn. Keeping neighbours on the same side avoids jumps of sign
        // between written keys.
        if (!turns.empty() && Dot(turns.back(), turn) < 0) turn = {-turn.x, -turn.y, -turn.z, -turn.w};
        turns.push_back(turn);
    }
    text += kBoneNames[joint];
    for (const int frame : isTemplate ? EachFrame(int(turns.size()) - 1, kTemplateGap) : KeyFrames(turns, kept)) {
        const Quat q = turns[frame];
        text += fmt::format(",{},{},{},{},{}", frame, Number(q.x), Number(q.y), Number(q.z), Number(q.w));
    }
    text += '\n';
}

/// Lists the frames in which a foot stays in its place on the ground while the body moves on.
void WriteStances(std::string& text, const Motion& motion)
{
    struct Range {
        int from;
        int to;
        Side side;
    };
    const int last = motion.FrameCount() - 1;
    std::vector<Range> ranges;
    for (const Side side : {Left, Right})
        for (const Stance& stance : motion.Stances(side)) {
            // Stances can begin or end at infinity, so they are clamped to the clip before the
            // conversion to int. Rounding goes inwards: 3.5 to 9.5 becomes 4 to 9. A foot that
            // stands through the whole clip isn't listed.
            const Range range{int(std::ceil(std::max(stance.from, 0.0f))), int(std::min(stance.to, float(last))), side};
            if (range.to - range.from > 2 && range.to - range.from < last) ranges.push_back(range);
        }
    if (ranges.empty()) return;
    std::ranges::sort(ranges, {}, &Range::from);
    text += "ikclip";
    for (const Range& range : ranges)
        text += fmt::format(",{},{},{}", range.side == Left ? "left" : "right", range.from, range.to);
    text += '\n';
}

} // namespace

std::string ClipText(const ClipPlan& plan, const Motion& motion)
{
    const std::vector<Pose> poses = motion.Poses();
    // -1 matches no frame, so without a ball no key is forced.
    const int contact = plan.ball ? plan.ball->frame : -1;

    std::string text;
    const bool isTemplate = plan.name.find("templates") != std::string::npos;
    WriteRoot(text, poses, isTemplate);
    // Joint 0 is skipped here; WriteRoot writes the body's place instead.
    for (size_t joint = 1; joint < kJoints; ++joint)
        WriteJoint(text, poses, joint, contact, isTemplate);
    if (plan.ball) {
        const Vec place = motion.BallPlace();
        text +=
            fmt::format("extension,football,{},{},{},{}\n", contact, Number(place.x), Number(place.y), Number(place.z));
    }
    WriteStances(text, motion);

    text += fmt::format("<prop>\n<type>{}</type>\n<steps>{}</steps>\n", plan.type, plan.steps.size());
    if (plan.firstSwing == Left) text += "<leftfoot>true</leftfoot>\n";
    for (const auto& [name, value] : plan.properties)
        text += fmt::format("<{}>{}</{}>\n", name, value, name);
    text += "</prop>\n";
    return text;
}

} // namespace drevan::clips
