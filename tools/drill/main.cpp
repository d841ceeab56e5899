/*
 * Plays a short scene of the match simulation and saves it as a grid of pictures. Begin sets the
 * players up and chooses how long the scene lasts, Draw lets the simulation run between pictures
 * with the camera following the action, and main accepts the arguments only if the scene can be
 * set up.
 */
#include "developer/MatchFigures.h"
#include "developer/Painter.h"
#include "developer/Pitch.h"
#include "Folders.h"
#include "match/Drill.h"
#include "Steps.h"

#include <numbers>

using namespace drevan;

namespace {

constexpr const char* kUsage = R"(drill PICTURE SCENE [ANGLE]
    Draws how players move and play the ball, as rows of pictures in a PNG. The camera looks along the halfway line;
    ANGLE moves it round the players by that many degrees. The scenes:
play            A player runs to the ball, dribbles, turns and passes to a team-mate, who shoots.
save:Y:Z:SPEED  A shot at SPEED m/s that comes in Y metres beside the middle of the goal and Z metres high.
throw           A throw-in.
slide           A sliding tackle at a ball that rolls by.
fall:LEVEL      A fall, from a stumble (1) to a hard one (3).
)";

// The length divided by the interval gives the number of pictures, rounded down: 260 and 7 make
// 37.
struct Timing {
    int length, interval; // of the scene and between two pictures, in ticks
};

/// Sets up a scene. Returns false if there is none of that name.
bool Begin(Drill& drill, Step scene, Timing& timing)
{
    const std::string_view name = scene.Word();
    // Holds for the scenes that set no timing of their own.
    timing = {100, 5};
    if (name == "play") {
        drill.Play(0, 1);
        timing = {480, 8};
    } else if (name == "save") {
        // Each call takes the next part of the step, and the two are read in the order in which
        // they are declared: Y, then Z.
        const int64_t aside = scene.Distance(), height = scene.Distance();
        const auto speed = static_cast<int32_t>(scene.Number());
        if (speed <= 0) return false; // the ball would never reach the goal
        drill.Save(aside, height, speed);
    } else if (name == "throw") {
        drill.Throw();
    } else if (name == "slide") {
        drill.Slide();
        timing = {260, 7};
    } else if (name == "fall") {
        drill.Fall(static_cast<int32_t>(scene.Number()));
        timing = {180, 6};
    } else {
        return false;
    }
    return true;
}

bool Draw(Drill& drill, Timing timing, double angle, const std::string& path)
{
    constexpr int kWidth = 240, kHeight = 220, kColumns = 10;
    // Without an ANGLE the camera stands about 2.9 m along x and -9.0 m along z from the action, 4
    // m higher.
    const double radians = (angle - 72) * std::numbers::pi / 180; // -90 would be exactly along the halfway line
    const engine::Vector3 from{static_cast<float>(9.5 * std::cos(radians)), 4,
                               static_cast<float>(9.5 * std::sin(radians))};
    // The rows are rounded up, so 37 pictures take four rows of ten.
    const int count = timing.length / timing.interval, rows = (count + kColumns - 1) / kColumns;
    Painter painter(DREVAN_SOURCE_DIR "/content");
    engine::Picture sheet(kWidth * kColumns, kHeight * rows);
    for (int i = 0; i < count; ++i) {
        // The ticks come before the drawing, so the first picture shows the scene after one
        // interval, not its start.
        for (int tick = 0; tick < timing.interval; ++tick)
            drill.Step();
        AddPitch(painter, SFix::ToFloat(GameDefines::pitchHalfW) * 2, SFix::ToFloat(GameDefines::pitchHalfH) * 2);
        AddMatch(painter, *drill.match);
        const engine::Vector3 middle = drill.Focus().ToEngineVector() + engine::Vector3{0, 0.9f, 0};
        const auto picture = painter.Draw({middle + from, middle, 3.4f}, kWidth, kHeight);
        if (!picture) return false;
        sheet.Paste(*picture, i % kColumns * kWidth, i / kColumns * kHeight);
    }
    return sheet.SavePng(path);
}

} // namespace

int main(int count, char** arguments)
{
    Drill drill;
    Timing timing;
    double angle = 0;
    const bool isValid = count == 3 || (count == 4 && engine::ParseNumber(arguments[3], angle));
    // Begin isn't called unless the number of arguments and the angle are right.
    if (!isValid || !Begin(drill, Step(arguments[2]), timing)) {
        fmt::print("{}", kUsage);
        return 1;
    }
    return Draw(drill, timing, angle, arguments[1]) ? 0 : 1;
}
