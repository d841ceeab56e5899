#include "match/ai/PlayerController.h"

#include "match/Match.h"

namespace drevan {

MatchPlayer& PlayerController::Player() const { return static_cast<MatchPlayer&>(*Person()); }
MatchTeam& PlayerController::Team() const { return Player().GetTeam(); }
MatchTeam& PlayerController::Opponent() const { return Team().Opponent(); }

} // namespace drevan
