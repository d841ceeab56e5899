/*
 * Sorts the movement of a finger since its press into eight directions and reports a direction
 * when it differs from the last one.
 */
#include "stage/screen/SwipeArea.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace drevan::stage {

void SwipeArea::OnMove(TouchEvent& event)
{
    constexpr Swipe kAround[] = {Swipe::Right, Swipe::UpRight,  Swipe::Up,   Swipe::UpLeft,
                                 Swipe::Left,  Swipe::DownLeft, Swipe::Down, Swipe::DownRight};
    const engine::Vector2 travelled = event.travelled;
    if (std::hypot(travelled.x, travelled.y) < least) return;
    // Ranges from -4 to 4. Straight down is -2, which becomes index 6; both -4 and 4 become index
    // 4, Left.
    const float eighths = std::atan2(travelled.y, travelled.x) * 4 / std::numbers::pi_v<float>;
    const Swipe swipe = kAround[(int(std::lround(eighths)) + 8) % 8];
    if (std::exchange(last, swipe) != swipe) CallIfSet(onSwipe, swipe);
}

} // namespace drevan::stage
