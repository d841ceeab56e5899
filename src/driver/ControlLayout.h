#pragma once

#include "match/Words.h"

namespace drevan {

class Match;

/// What a match asks of its user's hands; his buttons mean what belongs to it.
enum class ControlType { Clearing = 1, Attacking = 2, Defending = 3, OwnRestart = 4, RivalKickOff = 5 };

// Some buttons mean something in attack only, and some in defence.
constexpr bool IsForAttack(int32_t button)
{
    return button >= e_ButtonFunction_LongPass && button <= e_ButtonFunction_Shot;
}
constexpr bool IsForDefence(int32_t button)
{
    return button >= e_ButtonFunction_Sliding && button <= e_ButtonFunction_TeamPressure;
}

class ControlLayout {
public:
    /// To be called before each input step.
    void Update(const Match& match);

    ControlType Type() const { return type; }
    bool IsAttack() const { return type != ControlType::Defending && type != ControlType::RivalKickOff; }

    /// While the match waits for that button, the layout is one that has it.
    ButtonFunction asked = e_ButtonFunction_Size;

private:
    ControlType type = ControlType::Clearing;
};

} // namespace drevan
