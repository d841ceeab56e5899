#include "match/ai/ControllerBase.h"

#include "match/Match.h"

namespace drevan {

void ControllerBase::Attach(MatchPlayerBase& person) { state.person = person.GetPlayerIndex(); }

MatchPlayerBase* ControllerBase::Person() const { return match.PersonByIndex(state.person); }

} // namespace drevan
