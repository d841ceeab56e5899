#pragma once

#include "data/MatchEnums.h"
#include "data/MatchTimes.h"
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

/// How a match is scored by damage: `first` is the mode and `name` the displayed name. The rest is for scripts.
struct IdNameEntry {
    int32_t first = 0;
    std::string name;
    int32_t second = 0, third = 0;
};

/// Everything that applies to the match as a whole: the user's stored settings, the match definition and what scripts
/// have set. The main thread changes it while no match is running; during a match any thread may read it.
class MatchSetting : public engine::Tracked {
public:
    static MatchSetting& Instance();
    /// Discards the settings. The next call of Instance creates new ones.
    static void Reset();

    /// What the match data needs from the layers above. They replace these defaults with their own functions.
    struct Links {
        std::function<std::string(const std::string& key)> getText = [](const std::string& key) { return key; };
        std::function<void(int32_t view)> changeCameraView = [](int32_t) {};
        std::function<void()> updateJoystick = [] {};
        std::function<void(float volume)> setMusicVolume = [](float) {};
        std::function<void(float volume)> setSoundVolume = [](float) {};
        std::string deviceModel;
        /// Returns the id of the MatchDefine whose times apply while a developer records a match, or 0.
        std::function<int32_t()> recorderDefine = [] { return 0; };
        std::function<bool()> tutorialDebug = [] { return false; };
        /// Returns the difficulty of practice matches in percent, or 0 for the default.
        std::function<int32_t()> practiceDifficulty = [] { return 0; };
    } links;

    /// Reads the stored settings when the program starts. On the first run it stores the defaults.
    void Init();

    // The user's settings. Each has a setter that also stores the value.
#define NUMBER(name, setter, key, initial, ...)                                                                        \
    int32_t name = initial;                                                                                            \
    void setter(int32_t value);
#define SWITCH(name, setter, key, initial, ...)                                                                        \
    bool name = initial;                                                                                               \
    void setter(bool value);
#include "data/MatchSetting.inc"
    int32_t QualitySettings = 0; ///< 0 is the best, 2 the fastest
    void SetQualitySettings(int32_t quality);
    /// Applies a quality level without storing it.
    static void ShowQuality(int32_t quality);
    int32_t TechUIShowType = 0; ///< when to show the names of techniques: 0 always, 1 in auto mode, 2 never
    void SetTechUIShowType(int32_t type);
    /// Has no effect during a match.
    void SetFrameRate(int32_t framesPerSecond);

    // Indexed by JoystickRadiusType
    static constexpr std::array<float, 3> JoyStickInputRadius = {0.5f, 0.3f, 0.16f};
    static constexpr std::array<float, 3> JoyStickDragRadius = {1.8f, 2.8f, 4.0f};

    static void SetAntiAliasing(int32_t samples);
    static void SetShadows(int32_t quality);
    static void SetShadowProjection(int32_t projection);
    /// Turns a camera's post-processing on or off, depending on the quality level.
    void CheckCameraPostProcess(engine::SceneObject* camera) const;

    // Other stored values
    int32_t GetAgreementCount() const;
    void AddAgreementCount();
    bool GetAgreenmentState() const;
    void SetAgreenmentState(bool agreed);
    /// Returns true at the first call of each day.
    bool ChampionShipDayFinishShowed();
    std::string GetDefaultServerID() const;
    void SetDefaultServerID(const std::string& id);
    std::string GetLoginUID() const;
    void SetLoginUID(const std::string& uid);
    // The order of three buttons on the touch screen, such as "1|2|3", in attack and in defence
    std::string GetAttackPosition() const;
    void SetAttackPosition(const std::string& order);
    std::string GetDefencePosition() const;
    void SetDefencePosition(const std::string& order);
    /// Returns how often each row of TutorialGuide could still be shown after the last match, or nothing if that isn't
    /// stored. Matches themselves start with the counts of the table.
    std::optional<std::vector<int32_t>> GetTutorialCounts() const;
    void SetTutorialCounts(const std::vector<int32_t>& counts);

    /// Reads a match definition from the configuration, or clears the current one if the id is 0.
    void SetMatchDefine(int32_t id);

    // Match definition
    int32_t MatchDefineID = 0; ///< 0 for none
    std::string MatchTypeName; ///< a text key
    bool IsStrategyEnabled = true;
    int32_t GroundType = 0; ///< 2, 3 and 4 for the small pitches with 2, 3 and 5 players a side
    bool IsShowReferee = false;
    PitchSize Pitch;
    std::string RecorderProcess; ///< name of the tutorial that leads through the match; empty if there is none
    bool RecorderEnable = false; ///< there is such a tutorial
    bool TutorialEnable = false; ///< show the hints of table TutorialGuide
    bool CanSkipReplay = false;
    bool QuickPause = false;
    bool ShowCoachModeBtn = false;
    drevan::MatchWeather MatchWeather = drevan::MatchWeather::Day;
    std::string GrassMaterial = "grass1";
    std::vector<int32_t> MatchPlayer1, MatchPlayer2; ///< players of each side, as positions in its list from 1
    int32_t GetMatchPlayerNum() const { return static_cast<int32_t>(MatchPlayer1.size()); }
    int32_t TimeType = 0; ///< only for scripts
    MatchTimes Times;
    int32_t MatchShowTime = 90;     ///< only for scripts
    int32_t ScoreUI = 0, EndUI = 0; ///< only for scripts
    bool ShowPlayerInfo = false;
    bool SkillRule = false; ///< only for scripts
    int32_t MatchRule = drevan::MatchRule::None;
    /// Adds rules and returns all that now apply.
    int32_t SetMatchRule(int32_t bits) { return MatchRule |= bits; }

    // Progress of the match
    drevan::MatchTag MatchTag = drevan::MatchTag::None;
    void SetMatchTag(drevan::MatchTag tag) { MatchTag = tag; }
    drevan::MatchTag GetMatchTag() const { return MatchTag; }
    bool IsMatchTagNormal() const { return MatchTag == drevan::MatchTag::Normal; }
    bool IsPreGameing() const { return MatchTag == drevan::MatchTag::PreGameing; }
    bool IsGameing() const { return MatchTag == drevan::MatchTag::Gameing; }
    bool IsStatistics() const { return MatchTag == drevan::MatchTag::Stats; }
    /// False during a match against the computer and while statistics are shown: both work without a connection.
    bool NeedsServer() const { return !IsStatistics() && (IsOnline || !IsGameing()); }
    drevan::MatchEndType MatchEndType = drevan::MatchEndType::None;
    void SetMatchEndType(drevan::MatchEndType type) { MatchEndType = type; }
    bool IsTimeEclipse = false; ///< the match clock runs
    void SetMatchSetting() { IsTimeEclipse = true; }
    /// Whether there is a match, and whether any of it has been played. The match keeps both up to date.
    bool HasMatch = false, HasPlayingTime = false;
    bool IsPlaying() const { return IsGameing() && HasMatch && HasPlayingTime; }

    // Set by scripts
    bool IsOnlineSync = false; ///< two clients run the match in lockstep
    void SetOnlineSync(bool on) { IsOnlineSync = on; }
    bool CursorModeEx = false; ///< false at penalties, where nothing is shown above players
    void SetCursorModeEx(bool on) { CursorModeEx = on; }
    bool IsCursorMode() const { return CursorMode && CursorModeEx; }
    /// Never true in lockstep: one user's preference mustn't change the match.
    bool SkipReplay() const { return CanSkipReplay && !IsOnlineSync && ReplaySkipSetting; }
    bool UesShirtCombine = false; ///< combine shirts and logos into textures while the match loads
    void SetUseShirtCombine(bool on) { UesShirtCombine = on; }
    bool GuidePlayerSetting = false; ///< direct the user to the graphics settings
    void SetGuidPlayerSetting(bool on) { GuidePlayerSetting = on; }
    int32_t GetTeamShirtID(int32_t side) const;
    void SetTeamShirtID(int32_t side, int32_t shirt);
    int32_t team0StartScore = 0, team1StartScore = 0;
    std::optional<std::array<std::vector<int32_t>, 2>> TeamBuffID; ///< by side; absent until scripts set them
    void InitTeamBuffID(std::vector<int32_t> side0, std::vector<int32_t> side1);
    std::map<int32_t, std::array<SFix, 3>> TacticRoutineGroupAddParam; ///< by team buff; only scripts read it
    void InitTacticRoutineGroupAddParam(const script::Table& values);
    void ClearTeamBuff();
    std::shared_ptr<const StoryMatchDefine> MatchBG; ///< null if this isn't a story match
    void InitMatchBG(const script::Table& data);
    script::Function Callback; ///< called with the result of the match
    void SetCallback(script::Function function) { Callback = std::move(function); }
    IdNameEntry ScoreMatchSeting;
    const IdNameEntry& GetUnionScoreMatchSetting() const { return ScoreMatchSeting; }
    void InitLSMModeData(const script::Table& values);
    static constexpr bool IsSkillEnabled = true;
    IntVector3 CentrePoint;
    // Only kept for scripts
    int32_t matchTypeValue = 0;
    std::string CallLuaMethodName;

    // Offsets of the labels above a player, in metres
    engine::Vector3 NamePos{0, 2.9f, 0}, OppoNamePos{0, 2.4f, 0}, TagPos{0, 2.18f, 0};
    engine::Vector3 BarPos{0, 2.55f, 0}, OppoBarPos{0, 2.05f, 0};

    // The kind of match, as the script module "MatchModule" reports it
#define MATCH_TYPE(name) bool name = false;
#include "data/MatchSetting.inc"
    /// Asks the scripts for the kind of match and updates the flags. Called when the match is defined and again when it
    /// is loaded, since the scripts may know more by then.
    void UpdateMatchTypes();
    /// Returns the flag with the given name, such as "IsOnline". Any unknown name is passed on to the scripts.
    bool GetMatchTypeFromLua(std::string_view name) const;

private:
    void StoreDefaults();
    void ChooseGraphics() const;
    void ReadStored();
    void ClearDefine();
    void ReadDefine(int32_t id);
    void ApplyDefine(const Config::MatchDefineDefine& define, const Config::MatchDefineDefine& times);

    std::array<int32_t, 2> teamShirtID = {};
};

} // namespace drevan
