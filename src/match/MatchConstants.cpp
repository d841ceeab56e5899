/*
 * Prepares the settings of a match, stores the values that hold for the whole process, and then
 * copies the rest into the constants.
 */
#include "match/MatchConstants.h"

#include "data/ConfigMgr.h"
#include "data/MatchSetting.h"
#include "math/GameLog.h"

namespace drevan {

MatchConstants MatchConstants::SetUp(MatchSetting& setting)
{
    setting.SetMatchSetting();
    // One side of zero or less replaces the whole size. The default goes back into the settings,
    // so that GameDefines and the constants below get the same pitch.
    if (setting.Pitch.width <= 0 || setting.Pitch.height <= 0) {
        GameLog::Error("Match {} has no pitch size; using the default", setting.MatchDefineID);
        setting.Pitch = {};
    }
    GameDefines::CalculateMatchTime(setting.Times);
    GameDefines::SetPitchSize(setting.Pitch);
    GameDefines::InitFatigueFactor(ConfigMgr::Instance().Table()->Variables);
    // The seed, userSide, difficulty, isWatched and skipsKickOff aren't set here and keep the
    // struct's defaults, such as seed 1. The initializers have to follow the order of declaration.
    return {
        .isOnline = setting.IsOnline,
        .isLockstep = setting.IsOnlineSync,
        .defineId = setting.MatchDefineID,
        .rules = setting.MatchRule,
        .groundType = setting.GroundType,
        .pitch = setting.Pitch,
        .lineups = {setting.MatchPlayer1, setting.MatchPlayer2},
        .story = setting.MatchBG,
        .showsReferee = setting.IsShowReferee,
        .isRecorded = setting.RecorderEnable,
        .isTraining = setting.IsTraining,
        .isPractice = setting.IsPractice,
        .isFriendMatch = setting.IsFriendMatch,
        .isChampionShip = setting.IsChampionShip,
        .isRolePlay = setting.IsRolePlay,
        .isQualify = setting.IsQualify,
        .hasTasks = setting.IfHaveMatchTask && !setting.links.tutorialDebug(),
        .hasStrategies = setting.IsStrategyEnabled,
        .teamBuffs = setting.TeamBuffID.value_or(decltype(MatchConstants::teamBuffs)()),
    };
}

} // namespace drevan
