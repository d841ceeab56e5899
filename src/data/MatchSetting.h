#pragma once

#include "data/MatchTimes.h"
#include "data/MatchWords.h"
#include "data/PitchSize.h"
#include "engine/Handle.h"
#include "engine/Vector3.h"
#include "math/IntVector3.h"
#include "math/SFix.h"
#include "script/Value.h"

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace drevan {

namespace engine {
class SceneObject;
}
struct StoryMatchDefine;
namespace Config {
struct MatchDefineDefine;
}

/// What a match with a score of its own is called and counts.
struct IdNameEntry {
    int32_t first = 0;
    std::string name;
    int32_t second = 0, third = 0;
};

/// All that holds for the match as a whole: the user's stored settings, the definition of the match and what the
/// scripts say about it. It changes on the main thread while no match runs; then any thread may read it.
class MatchSetting : public engine::Tracked {
public:
    static MatchSetting& Instance();
    /// The next use makes new ones.
    static void Reset();

    /// What the match data needs of the layers above, which fill in what they have.
    struct Links {
        std::function<std::string(const std::string& key)> getText = [](const std::string& key) { return key; };
        std::function<void(int32_t view)> changeCameraView = [](int32_t) {};
        std::function<void()> updateJoystick = [] {};
        std::function<void(float volume)> setMusicVolume = [](float) {};
        std::function<void(float volume)> setSoundVolume = [](float) {};
        std::string deviceModel;
        /// Above 0 the match that a developer records; its times hold then.
        std::function<int32_t()> recorderDefine = [] { return 0; };
        std::function<bool()> tutorialDebug = [] { return false; };
        /// Percent, for a practice match; 0 for the usual one.
        std::function<int32_t()> practiceDifficulty = [] { return 0; };
    } links;

    /// Reads the stored settings at the start of the program, or writes those of the first run.
    void Init();

    // The user's settings. Each has a function that also stores it.
#define NUMBER(name, setter, key, first, ...)                                                                          \
    int32_t name = first;                                                                                              \
    void setter(int32_t value);
#define SWITCH(name, setter, key, first, ...)                                                                          \
    bool name = first;                                                                                                 \
    void setter(bool value);
#include "data/MatchSetting.inc"
    int32_t QualitySettings = 0; ///< 0 is the best, 2 the fastest
    void SetQualitySettings(int32_t quality);
    /// Shows it for now, without storing it.
    static void ShowQuality(int32_t quality);
    int32_t TechUIShowType = 0; ///< the names of techniques are shown 0 always, 1 in auto mode, 2 never
    void SetTechUIShowType(int32_t type);
    /// Only outside of a match.
    void SetFrameRate(int32_t framesPerSecond);

    // By JoystickRadiusType
    static constexpr std::array<float, 3> JoyStickInputRadius = {0.5f, 0.3f, 0.16f};
    static constexpr std::array<float, 3> JoyStickDragRadius = {1.8f, 2.8f, 4.0f};

    static void SetAntiAliasing(int32_t samples);
    static void SetShadows(int32_t quality);
    static void SetShadowProjection(int32_t projection);
    /// Lets the camera treat its pictures as the quality allows.
    void CheckCameraPostProcess(engine::SceneObject* camera) const;

    // Other stored values
    int32_t GetAgreementCount() const;
    void AddAgreementCount();
    bool GetAgreenmentState() const;
    void SetAgreenmentState(bool agreed);
    /// True at the first call of a day.
    bool ChampionShipDayFinishShowed();
    std::string GetDefaultServerID() const;
    void SetDefaultServerID(const std::string& id);
    std::string GetLoginUID() const;
    void SetLoginUID(const std::string& uid);
    std::string GetAttackPosition() const;
    void SetAttackPosition(const std::string& order);
    std::string GetDefencePosition() const;
    void SetDefencePosition(const std::string& order);
    /// How often the tutorial has shown each of its hints; nothing before the first.
    std::optional<std::vector<int32_t>> GetTutorialCounts() const;
    void SetTutorialCounts(const std::vector<int32_t>& counts);

    /// Takes over the definition of a match from the configuration; 0 clears it.
    void SetMatchDefine(int32_t id);

    // The definition
    int32_t MatchDefineID = 0; ///< 0 for none
    std::string MatchTypeName; ///< a text key
    bool IsStrategyEnabled = true;
    int32_t GroundType = 0;
    bool IsShowReferee = false;
    PitchSize Pitch;
    std::string RecorderProcess; ///< what a match follows that is played by a script
    bool RecorderEnable = false;
    bool TutorialEnable = false;
    bool CanSkipReplay = false;
    bool QuickPause = false;
    bool ShowCoachModeBtn = false;
    drevan::MatchWeather MatchWeather = drevan::MatchWeather::Day;
    std::string GrassMaterial = "grass1";
    std::vector<int32_t> MatchPlayer1, MatchPlayer2; ///< who plays on either side, from 1 in the player list
    int32_t GetMatchPlayerNum() const { return static_cast<int32_t>(MatchPlayer1.size()); }
    int32_t TimeType = 0;
    MatchTimes Times;
    int32_t MatchShowTime = 90;
    int32_t ScoreUI = 0, EndUI = 0;
    bool ShowPlayerInfo = false;
    bool SkillRule = false;
    int32_t MatchRule = drevan::MatchRule::None;
    /// Adds rules; gives all that hold now.
    int32_t SetMatchRule(int32_t bits) { return MatchRule |= bits; }

    // The course of the match
    drevan::MatchTag MatchTag = drevan::MatchTag::None;
    void SetMatchTag(drevan::MatchTag tag) { MatchTag = tag; }
    drevan::MatchTag GetMatchTag() const { return MatchTag; }
    bool IsMatchTagNormal() const { return MatchTag == drevan::MatchTag::Normal; }
    bool IsPreGameing() const { return MatchTag == drevan::MatchTag::PreGameing; }
    bool IsGameing() const { return MatchTag == drevan::MatchTag::Gameing; }
    bool IsStatistics() const { return MatchTag == drevan::MatchTag::Stats; }
    /// Not so a match against the computer, and any result.
    bool NeedsServer() const { return !IsStatistics() && (IsOnline || !IsGameing()); }
    drevan::MatchEndType MatchEndType = drevan::MatchEndType::None;
    void SetMatchEndType(drevan::MatchEndType type) { MatchEndType = type; }
    bool IsTimeEclipse = false; ///< the match clock runs
    void SetMatchSetting() { IsTimeEclipse = true; }
    /// Kept up to date by the match: there is one, and some of it has been played.
    bool HasMatch = false, HasPlayingTime = false;
    bool IsPlaying() const { return IsGameing() && HasMatch && HasPlayingTime; }

    // What the scripts say about the match
    bool IsOnlineSync = false; ///< its ticks run in step on all devices
    void SetOnlineSync(bool on) { IsOnlineSync = on; }
    bool CursorModeEx = false;
    void SetCursorModeEx(bool on) { CursorModeEx = on; }
    bool IsCursorMode() const { return CursorMode && CursorModeEx; }
    /// In step with others, what one user prefers must not change the match.
    bool SkipReplay() const { return CanSkipReplay && !IsOnlineSync && ReplaySkipSetting; }
    bool UesShirtCombine = false; ///< shirts are painted while the match loads
    void SetUseShirtCombine(bool on) { UesShirtCombine = on; }
    bool GuidePlayerSetting = false; ///< the user should look at the graphics settings
    void SetGuidPlayerSetting(bool on) { GuidePlayerSetting = on; }
    int32_t GetTeamShirtID(int32_t side) const;
    void SetTeamShirtID(int32_t side, int32_t shirt);
    int32_t team0StartScore = 0, team1StartScore = 0;
    std::optional<std::array<std::vector<int32_t>, 2>> TeamBuffID; ///< by side; none until scripts hand them over
    void InitTeamBuffID(std::vector<int32_t> side0, std::vector<int32_t> side1);
    std::map<int32_t, std::array<SFix, 3>> TacticRoutineGroupAddParam; ///< by team buff
    void InitTacticRoutineGroupAddParam(const script::Table& values);
    void ClearTeamBuff();
    std::shared_ptr<const StoryMatchDefine> MatchBG; ///< null outside of stories
    void InitMatchBG(const script::Table& data);
    script::Function Callback; ///< gets the result
    void SetCallback(script::Function function) { Callback = std::move(function); }
    IdNameEntry ScoreMatchSeting;
    const IdNameEntry& GetUnionScoreMatchSetting() const { return ScoreMatchSeting; }
    void InitLSMModeData(const script::Table& values);
    static constexpr bool IsSkillEnabled = true;
    IntVector3 CentrePoint;
    int32_t matchTypeValue = 0;
    std::string CallLuaMethodName;

    // Where signs hang above a player, in metres
    engine::Vector3 NamePos{0, 2.9f, 0}, OppoNamePos{0, 2.4f, 0}, TagPos{0, 2.18f, 0};
    engine::Vector3 BarPos{0, 2.55f, 0}, OppoBarPos{0, 2.05f, 0};

    // What "MatchModule" says about the kind of match
#define MATCH_TYPE(name) bool name = false;
#include "data/MatchSetting.inc"
    /// Asks for all of it: when the match is defined, and by who loads it, for the scripts may know more by then.
    void AskMatchTypes();
    /// One of them by its name; others are asked for.
    bool GetMatchTypeFromLua(std::string_view name) const;

private:
    void FirstRun();
    void ChooseGraphics() const;
    void ReadStored();
    void ClearDefine();
    void ReadDefine(int32_t id);
    void ApplyDefine(const Config::MatchDefineDefine& define, const Config::MatchDefineDefine& times);

    std::array<int32_t, 2> teamShirtID = {};
};

} // namespace drevan
