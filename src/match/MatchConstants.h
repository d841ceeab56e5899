#pragma once

#include "data/GameDefines.h"
#include "data/MatchEnums.h"
#include "data/PitchSize.h"
#include "match/MatchTypes.h"
#include "math/FixLiteral.h"
#include "math/SFix.h"

#include <array>
#include <memory>
#include <vector>

namespace drevan {

class MatchSetting;
struct StoryMatchDefine;

/// The settings of a match that never change while it runs.
struct MatchConstants {
    uint32_t seed = 1;
    int32_t userSide = 0;
    bool isOnline = false;
    bool isLockstep = false; ///< two clients run the match in step and exchange their inputs
    SFix difficulty = 0.5_fix;

    int32_t defineId = 0;   ///< row of MatchDefine, or 0
    int32_t rules = 0;      ///< bits of MatchRule
    int32_t groundType = 0; ///< 3 and 4 for the small pitches with 3 and 5 players a side
    PitchSize pitch;
    std::vector<int32_t> lineups[2]; ///< the players of each side, as positions in its player list, from 1
    std::shared_ptr<const StoryMatchDefine> story;

    bool showsReferee = false;
    bool isWatched = false;    ///< the computer plays both sides
    bool isRecorded = false;   ///< a recording leads through the match, as in tutorials
    bool skipsKickOff = false; ///< the first kick-off is taken without the usual wait
    // What the scripts say about the kind of match
    bool isTraining = false, isPractice = false, isFriendMatch = false, isChampionShip = false;
    bool isRolePlay = false, isQualify = false, hasTasks = false;
    bool hasStrategies = true;
    std::array<std::vector<int32_t>, 2> teamBuffs;

    bool Has(MatchRule::Bit rule) const { return rules & rule; }
    /// True in the two small-sided kinds of match.
    bool IsOnSmallPitch() const { return defineId == 4 || defineId == 5; }

    /// Reads the constants from the settings. Also stores the size of the pitch, the length of the halves and the
    /// fatigue factors in GameDefines, where they apply to the whole process until another match is set up.
    static MatchConstants SetUp(MatchSetting& setting);
};

} // namespace drevan
