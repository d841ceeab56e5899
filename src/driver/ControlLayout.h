#pragma once

#include <cstdint>

namespace drevan {

class Match;

/// What a match asks of its user's hands; his buttons mean what belongs to it.
enum class ControlType { Clearing = 1, Attacking = 2, Defending = 3, OwnRestart = 4, RivalKickOff = 5 };

class ControlLayout {
public:
    /// To be called before each input step.
    void Update(const Match& match);

    ControlType Type() const { return type; }
    bool IsAttack() const { return type != ControlType::Defending && type != ControlType::RivalKickOff; }

private:
    ControlType type = ControlType::Clearing;
};

} // namespace drevan
