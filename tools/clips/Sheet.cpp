/*
 * Renders clips into one PNG, with two rows of pictures for each clip. For every picture the
 * joints of one frame are read from the rig's pose, the ground and the camera are centred on the
 * root, and the ball is added where the clip's holder or its first ball key puts it. One painter
 * and one pose serve all pictures, and the first picture that fails ends the work without a file.
 */
#include "clips/Sheet.h"

#include "animation/HumanoidAnimation.h"
#include "animation/SkeletonPose.h"
#include "clips/Skeleton.h"
#include "developer/Figure.h"
#include "developer/Painter.h"
#include "engine/Log.h"

#include <optional>

namespace drevan::clips {

namespace {

// Has to be more than one, because the frames are spread by dividing by kColumns - 1.
constexpr int kColumns = 11;
constexpr float kViewHeight = 2.5f;
constexpr engine::Vector3 kViewsFrom[] = {{-12, 1.4f, 0}, {0, 1.4f, 12}}; // from the right and from behind
constexpr float kBallRadius = 0.12f;
constexpr engine::Colour kGrass{0.33f, 0.52f, 0.28f};
constexpr engine::Colour kGrid{0.47f, 0.64f, 0.42f};
constexpr engine::Colour kBall{0.95f, 0.95f, 0.95f};
constexpr engine::Colour kBallAtContact{1, 0.9f, 0.2f};

engine::FigurePose FigureAt(SkeletonPose& pose, const HumanoidAnimation& clip, int frame)
{
    engine::FigurePose figure;
    for (size_t i = 0; i < kJoints; ++i) {
        const SMatrix4x4& bone = pose.BoneMatrix(kBoneNames[i], {.animation = &clip, .frame = frame});
        const auto place = [&](SVector3 point) { return IntVector3::FromSVector3(point * bone).ToEngineVector(); };
        const engine::Vector3 joint = place({0, 0, 0});
        // The rotation is rebuilt from three converted points, with the bone's y axis as forward
        // and its z axis as up, so that it fits the engine's axes just as the positions do.
        figure[i] = {joint, engine::Quaternion::LookRotation(place({0, 1, 0}) - joint, place({0, 0, 1}) - joint)};
    }
    return figure;
}

/// Returns frames spread evenly over the clip, with the contact among them.
std::vector<int> FramesToShow(const HumanoidAnimation& clip, int contact)
{
    std::vector<int> frames;
    // A clip of 101 frames gives 0, 10, 20 and so on up to 100. A clip with fewer frames than
    // columns shows some of them twice.
    for (int i = 0; i < kColumns; ++i)
        frames.push_back((clip.FrameCount() - 1) * i / (kColumns - 1));
    // The nearest frame gives way to the contact: with 30 and 40 in the list, a contact at 37
    // replaces the 40. The list stays in order and keeps its length.
    if (contact >= 0)
        *std::ranges::min_element(frames, {}, [&](int frame) { return std::abs(frame - contact); }) = contact;
    return frames;
}

/// Returns the ball's place: in the hands if the clip holds it, otherwise where it waits to be played.
std::optional<engine::Vector3> BallAt(const HumanoidAnimation& clip, const engine::FigurePose& figure, int frame)
{
    IntVector3 place;
    // Without a ball key this stays -1, so no frame comes before the contact and the outgoing
    // state names the holder throughout.
    int contact = -1;
    const bool hasContact = clip.GetExtension("football")->FirstKey(place, contact);
    const std::string& holder =
        frame < contact ? clip.properties.incomingRetainState : clip.properties.outgoingRetainState;
    // A state that names no bone means that nobody holds the ball, and the search falls through to
    // the place of contact.
    for (size_t i = 0; i < kJoints; ++i)
        if (kBoneNames[i] == holder)
            return figure[i].position + figure[i].rotation * engine::Vector3{0, -Skeleton::kForearm, 0};
    // After the contact the clip doesn't know where the ball goes, so none is drawn.
    if (hasContact && frame <= contact) return place.ToEngineVector();
    return std::nullopt;
}

void AddGround(Painter& painter, engine::Vector3 middle)
{
    painter.AddStrip(middle - engine::Vector3{30, 0, 0}, middle + engine::Vector3{30, 0, 0}, 60, kGrass);
    // The lines lie on multiples of half a metre in the clip's space, not at fixed distances from
    // the figure. Around x = 3.3 they run from 1.0 to 6.0.
    for (int i = -5; i <= 5; ++i) { // fixed lines show whether feet slide
        const float x = (std::round(middle.x * 2) + float(i)) / 2;
        const float z = (std::round(middle.z * 2) + float(i)) / 2;
        painter.AddStrip({x, 0, middle.z - 2.5f}, {x, 0, middle.z + 2.5f}, 0.015f, kGrid);
        painter.AddStrip({middle.x - 2.5f, 0, z}, {middle.x + 2.5f, 0, z}, 0.015f, kGrid);
    }
}

} // namespace

bool DrawSheet(std::span<const HumanoidAnimation> clips, const HumanoidRig& rig, const std::string& content,
               const std::string& picturePath)
{
    // Many clips are drawn smaller, and side by side.
    const int across = clips.size() > 40 ? 3 : clips.size() > 12 ? 2 : 1;
    // Three clips get pictures 180 wide, twenty get 65, and more than forty get 43.
    const int width = clips.size() < 5 ? 180 : 130 / across;
    const int height = width * 5 / 4;
    const int rows = (int(clips.size()) + across - 1) / across;
    Painter painter(content);
    SkeletonPose pose(rig);
    engine::Picture sheet(width * kColumns * across, height * 2 * rows);
    for (size_t i = 0; i < clips.size(); ++i) {
        const HumanoidAnimation& clip = clips[i];
        IntVector3 place;
        int contact = -1;
        clip.GetExtension("football")->FirstKey(place, contact);
        // Blocks fill a row before the next one starts. The log counts both from one, so that a
        // clip can be found in the picture.
        const int row = int(i) / across;
        const int block = int(i) % across;
        engine::Log::Info("row {}, {}: {}, {} frames{}", row + 1, block + 1, clip.Name(), clip.FrameCount(),
                          contact < 0 ? "" : fmt::format(", meets the ball at {}", contact));
        const std::vector<int> frames = FramesToShow(clip, contact);
        for (int view = 0; view < 2; ++view)
            for (int column = 0; column < kColumns; ++column) {
                const engine::FigurePose figure = FigureAt(pose, clip, frames[column]);
                // The height of the root is dropped, so that a jump or a fall shows as movement
                // within the picture instead of being followed by the camera.
                const engine::Vector3 root{figure[0].position.x, 0, figure[0].position.z};
                AddGround(painter, root);
                AddFigure(painter.solids, figure, {});
                // The colour marks the column in which the ball is met.
                painter.solids.colour = frames[column] == contact ? kBallAtContact : kBall;
                if (const auto ball = BallAt(clip, figure, frames[column])) painter.solids.AddBall(*ball, kBallRadius);
                const engine::Vector3 target = root + engine::Vector3{0, kViewHeight * 0.42f, 0};
                const auto picture = painter.Draw({target + kViewsFrom[view], target, kViewHeight}, width, height);
                if (!picture) return false;
                // In the second block, column 2 starts 13 pictures from the left; the view from
                // behind goes one picture height below the side view.
                sheet.Paste(*picture, (block * kColumns + column) * width, (row * 2 + view) * height);
            }
    }
    return sheet.SavePng(picturePath);
}

} // namespace drevan::clips
