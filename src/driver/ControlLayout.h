#pragma once

#include "match/MatchTypes.h"

namespace drevan {

class Match;

/// The situation of the user's side, on which the meaning of the buttons depends. Clearing means that the side attacks,
/// but the ball is still in its own half.
enum class ControlType { Clearing = 1, Attacking = 2, Defending = 3, OwnRestart = 4, OpponentKickOff = 5 };

// Some buttons count only in attack, others only in defence.
constexpr bool IsForAttack(int32_t button)
{
    return button >= e_ButtonFunction_LongPass && button <= e_ButtonFunction_Shot;
}
constexpr bool IsForDefence(int32_t button)
{
    return button >= e_ButtonFunction_Sliding && button <= e_ButtonFunction_TeamPressure;
}

/// Decides what the buttons of the match's user mean at the moment.
class ControlLayout {
public:
    /// To be called before each input step.
    void Update(const Match& match);

    ControlType Type() const { return type; }
    bool IsAttack() const { return type != ControlType::Defending && type != ControlType::OpponentKickOff; }

    /// The button that the match waits for; e_ButtonFunction_Size for none. A button that counts only in attack or only
    /// in defence also decides the layout.
    ButtonFunction awaitedButton = e_ButtonFunction_Size;

private:
    ControlType type = ControlType::Clearing;
};

} // namespace drevan
