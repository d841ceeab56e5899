/*
 * Rolls the pictures of advertising surfaces by shifting the vertical texture offset of their
 * materials a little in each frame. Both components start an endless routine in OnStart(), which
 * suspends itself until a stay is over or the next frame comes. One takes a single renderer
 * through four parts of its picture, the other moves its boards together between two positions.
 */
#include "presentation/StadiumBoards.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"

#include <algorithm>
#include <cmath>

namespace drevan {

namespace {

void Roll(stage::MeshRenderer& renderer, float offset)
{
    if (!renderer.materials.empty()) renderer.Own().textureOffset = {0, offset};
}

} // namespace

void BannerControl::OnStart()
{
    constexpr float kShortest = 0.1f, kUsual = 10;
    // Also catches 0, for which Run() would work out a first stay of 0 - 1 = -1 seconds.
    if (stayTime < kShortest) stayTime = kUsual;
    StartRoutine(Run());
}

engine::Routine BannerControl::Run()
{
    constexpr float kPart = 0.25f, kSpeed = 0.1f; // shares of the picture: a part, and the speed per second
    auto* renderer = Object().GetComponent<stage::MeshRenderer>();
    if (!renderer) co_return;
    co_await engine::Seconds(waitPeriod);
    float stay = std::ceil(stayTime) - 1; // the first stay is a second shorter
    for (float offset = 0;;) {
        for (int part = 1; part <= 4; ++part) {
            co_await engine::Seconds(stay);
            stay = std::ceil(stayTime);
            while (offset < kPart * static_cast<float>(part)) {
                // The limit makes each part stop exactly at its edge, whatever the frame time. A
                // quarter at 0.1 per second takes 2.5 seconds.
                offset = std::min(offset + GetEngine().clock.FrameTime() * kSpeed, kPart * static_cast<float>(part));
                Roll(*renderer, offset);
                co_await engine::NextFrame();
            }
        }
        offset = 0; // looks the same as 1
        Roll(*renderer, offset);
    }
}

void BillBoardMgr::OnStart()
{
    for (size_t i = 0; i < boards.size(); ++i)
        if (const engine::SceneObject* board = Object().Find("ad1_" + std::to_string(i + 1)))
            boards[i] = board->GetComponent<stage::MeshRenderer>();
    StartRoutine(Run());
}

engine::Routine BillBoardMgr::Run()
{
    constexpr float kFirst = -0.22f, kSecond = 0.29f, kDistance = 0.51f; // shares of the picture
    constexpr float kSpeed = 0.3f;                                       // per second
    constexpr double kStay = 8;                                          // seconds from one change to the next
    Show(kFirst);
    double next = GetEngine().clock.Time();
    // The first roll ends at -0.22 + 0.51 = 0.29, where the second begins.
    for (float from = kFirst;; from = from == kFirst ? kSecond : kFirst) {
        // Counted from the previous change, so the 0.51 / 0.3 = 1.7 seconds of rolling are part of
        // the 8 and late frames don't add up.
        next += kStay;
        co_await engine::Until([&] { return GetEngine().clock.Time() >= next; });
        for (float moved = 0; moved < kDistance;) {
            moved = std::min(moved + GetEngine().clock.FrameTime() * kSpeed, kDistance);
            Show(from + moved);
            if (moved < kDistance) co_await engine::NextFrame();
        }
    }
}

void BillBoardMgr::Show(float offset)
{
    for (const auto& board : boards)
        if (board) Roll(*board, offset);
}

} // namespace drevan
