#pragma once

#include "data/GameDefines.h"
#include "data/MatchWords.h"
#include "data/PitchSize.h"
#include "match/Words.h"
#include "math/FixLiteral.h"
#include "math/SFix.h"

#include <array>
#include <memory>
#include <vector>

namespace drevan {

class MatchSetting;
struct StoryMatchDefine;

/// What holds for a match from its first tick to its last.
struct MatchConstants {
    uint32_t seed = 1;
    int32_t userSide = 0;
    bool isOnline = false;
    bool isLockstep = false; ///< both sides follow inputs that two clients exchange
    SFix difficulty = 0.5_fix;

    int32_t defineId = 0; ///< the row of MatchDefine, 0 for none
    int32_t rules = 0;    ///< bits of MatchRule
    PitchSize pitch;
    std::vector<int32_t> lineups[2]; ///< who plays, from 1 in the player list
    std::shared_ptr<const StoryMatchDefine> story;

    bool showsReferee = false;
    bool isWatched = false;    ///< only the computer plays
    bool isRecorded = false;   ///< follows a recording
    bool skipsKickOff = false; ///< nobody waits for the first kick-off: it is taken at once
    // What the scripts say about the kind of match
    bool isTraining = false, isPractice = false, isFriendMatch = false, isChampionShip = false;
    bool isRolePlay = false, isQualify = false, hasTasks = false;
    bool hasStrategies = true;
    std::array<std::vector<int32_t>, 2> teamBuffs;

    bool Has(MatchRule::Bit rule) const { return rules & rule; }
    /// Two, three or five a side.
    bool IsSmallSided() const { return !lineups[0].empty() && lineups[0].size() < 6; }

    bool IsOnSmallPitch() const { return defineId == 4 || defineId == 5; }

    /// Sets the process up for a match as the settings describe it now, and returns what they say: its pitch, its
    /// lengths and what tires players hold for all that ask GameDefines, until there is another match.
    static MatchConstants SetUp(MatchSetting& setting);
};

} // namespace drevan
