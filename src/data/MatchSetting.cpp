/*
 * Holds the settings of the game and the rules of the current match. Init either stores the
 * defaults or reads the values kept from an earlier start; the setters of stored settings write
 * changes back. SetMatchDefine fills in the match part: it reads a row of the config tables,
 * copies pitch, times, weather and rules, and then asks the scripts which match types apply. Team
 * buffs, story data and the scoring mode come from separate Init calls. Story data has to follow
 * SetMatchDefine, which overwrites or clears part of it.
 */
#include "data/MatchSetting.h"

#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "data/GameDefines.h"
#include "data/StoryMatchDefine.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "math/FixMath.h"
#include "math/GameLog.h"
#include "math/LazySingleton.h"
#include "script/ScriptHost.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <ctime>

namespace drevan {

namespace {

engine::Settings& Stored() { return engine::Engine::Current().settings; }
bool Has(std::string_view name) { return Stored().Has(AppConst::SettingKey(name)); }
int32_t Load(std::string_view name, int32_t fallback = 0)
{
    return Stored().GetInt(AppConst::SettingKey(name), fallback);
}
std::string LoadText(std::string_view name, std::string_view fallback)
{
    return Stored().GetString(AppConst::SettingKey(name), fallback);
}
void Store(std::string_view name, int32_t value) { Stored().SetInt(AppConst::SettingKey(name), value); }
void Store(std::string_view name, const std::string& text) { Stored().SetString(AppConst::SettingKey(name), text); }

bool AskMatchType(std::string_view name)
{
    const auto results = script::ScriptHost::Call(fmt::format("MatchModule.{}", name), {});
    return !results.empty() && results[0].As<bool>();
}

/// Returns a random index below `count`, using a single draw from the match's random generator.
int32_t RandomIndex(size_t count)
{
    // The count must be above 0, since the remainder is taken by it. With 3 entries the draw gives
    // 0 to 2, and a 3 wraps around to 0.
    const auto n = static_cast<int32_t>(count);
    return FixMath::RandomInt(0, n) % n; // RandomInt returns n itself once in 2^32 draws
}

} // namespace

MatchSetting& MatchSetting::Instance() { return LazySingleton<MatchSetting>::Instance(); }
void MatchSetting::Reset() { LazySingleton<MatchSetting>::Reset(); }

void MatchSetting::Init()
{
    ClearDefine();
    MatchTag = drevan::MatchTag::Normal;
    CursorModeEx = true;
    UesShirtCombine = true;
    // StoreDefaults writes this key last, so its presence shows that the other settings have been
    // stored before.
    if (Has("matchSetInited01"))
        ReadStored();
    else
        StoreDefaults();
}

void MatchSetting::StoreDefaults()
{
// Each include of MatchSetting.inc expands the same list with the macros defined just before it.
// Here an entry passes its initial value to its setter, which also stores it.
#define NUMBER(name, setter, key, initial, ...) setter(initial);
#define SWITCH(name, setter, key, initial, ...) setter(initial);
#include "data/MatchSetting.inc"
    ChooseGraphics();
    Store("matchSetInited01", 1);
    Stored().Save();
}

void MatchSetting::ReadStored()
{
// The initial value steps in for a key that isn't stored yet, so a new entry in the list also
// works with older stored settings. The setter limits a stored number to its range and writes it
// back.
#define NUMBER(name, setter, key, initial, ...) setter(Load(key, initial));
#define SWITCH(name, setter, key, initial, ...) setter(Load(key, initial) != 0);
#include "data/MatchSetting.inc"
    // A value under Graphics takes precedence. Without either key the script chooses first; if
    // nothing is stored even then, Load yields 0, the highest quality.
    if (Has("Graphics")) {
        SetQualitySettings(Load("Graphics"));
    } else {
        if (!Has("QualitySettings")) ChooseGraphics();
        SetQualitySettings(Load("QualitySettings"));
    }
    if (Has("FrameRate")) SetFrameRate(Load("FrameRate"));
    if (Has("TechUIShowType"))
        TechUIShowType = Load("TechUIShowType");
    else
        SetTechUIShowType(0);
}

void MatchSetting::ChooseGraphics() const { script::ScriptHost::Call("Game.SetDefaultGraphics", {links.deviceModel}); }

// Defines one setter per numeric entry. The value is clamped before it is stored, so 9 in a range
// from 0 to 5 is kept as 5. The effect runs last and sees the new value.
#define NUMBER(name, setter, key, initial, minimum, maximum, effect)                                                   \
    void MatchSetting::setter(int32_t value)                                                                           \
    {                                                                                                                  \
        name = std::clamp<int32_t>(value, minimum, maximum);                                                           \
        Store(key, name);                                                                                              \
        effect;                                                                                                        \
    }
#define SWITCH(name, setter, key, initial, effect)                                                                     \
    void MatchSetting::setter(bool value)                                                                              \
    {                                                                                                                  \
        name = value;                                                                                                  \
        Store(key, name);                                                                                              \
        effect;                                                                                                        \
    }
#include "data/MatchSetting.inc"

void MatchSetting::SetQualitySettings(int32_t quality)
{
    QualitySettings = std::clamp(quality, 0, 2);
    Store("QualitySettings", QualitySettings);
    ShowQuality(QualitySettings);
    Stored().Save();
}

// Quality counts downwards. 0 gives level 3, 8 samples and shadows 2; 1 gives 2, 4 and 1; 2 gives
// 1, 0 and 0. Nothing is stored here, so a quality can be shown without becoming the chosen one.
void MatchSetting::ShowQuality(int32_t quality)
{
    engine::Engine::Current().quality.level = 3 - quality;
    SetAntiAliasing((2 - quality) * 4);
    SetShadows(2 - quality);
}

void MatchSetting::SetTechUIShowType(int32_t type)
{
    TechUIShowType = type;
    Store("TechUIShowType", type);
    Stored().Save();
}

void MatchSetting::SetFrameRate(int32_t framesPerSecond)
{
    // The rate changes only in the normal stage, so Init sets the tag before it reads the stored
    // rate. At other times the call neither applies nor stores anything.
    if (!IsMatchTagNormal()) return;
    if (framesPerSecond < 1) {
        GameLog::Error("Invalid frame rate: {}", framesPerSecond);
        return;
    }
    Store("FrameRate", framesPerSecond);
    engine::Engine::Current().clock.targetFrameRate = framesPerSecond;
}

void MatchSetting::SetAntiAliasing(int32_t samples)
{
    engine::Engine::Current().quality.antiAliasing = std::clamp(samples, 0, 8);
}
void MatchSetting::SetShadows(int32_t quality)
{
    engine::Engine::Current().quality.shadows = std::clamp(quality, 0, 2);
}
void MatchSetting::SetShadowProjection(int32_t projection)
{
    engine::Engine::Current().quality.shadowProjection = projection;
}

void MatchSetting::CheckCameraPostProcess(engine::SceneObject* camera) const
{
    if (!camera) return;
    const bool on = QualitySettings < 2;
    if (auto* layer = camera->GetComponent<engine::PostProcessLayer>()) layer->SetEnabled(on);
    if (auto* volume = camera->GetComponent<engine::PostProcessVolume>()) volume->SetEnabled(on);
}

int32_t MatchSetting::GetAgreementCount() const { return Load("AgreementCount"); }
void MatchSetting::AddAgreementCount()
{
    Store("AgreementCount", GetAgreementCount() + 1);
    Stored().Save();
}
bool MatchSetting::GetAgreenmentState() const { return Load("AgreementState") != 0; }
void MatchSetting::SetAgreenmentState(bool agreed) { Store("AgreementState", agreed); }

bool MatchSetting::ChampionShipDayFinishShowed()
{
    const std::time_t now = std::chrono::system_clock::to_time_t(engine::Engine::Current().clock.Now());
    std::tm local{};
    localtime_r(&now, &local);
    // The stored day is 0 at first, which no date has, so the very first call returns true. With
    // 14 stored, a call on the 14th returns false, and one on the 15th stores 15 and returns true.
    if (Load("ChampionShipDayFinish") == local.tm_mday) return false;
    Store("ChampionShipDayFinish", local.tm_mday);
    return true;
}

std::string MatchSetting::GetDefaultServerID() const { return LoadText("DefaultServerID", "0"); }
void MatchSetting::SetDefaultServerID(const std::string& id) { Store("DefaultServerID", id); }
std::string MatchSetting::GetLoginUID() const { return LoadText("LoginUID", "testUID02"); }
void MatchSetting::SetLoginUID(const std::string& uid) { Store("LoginUID", uid); }
std::string MatchSetting::GetAttackPosition() const { return LoadText("AttackPosition", "1|2|3"); }
void MatchSetting::SetAttackPosition(const std::string& order) { Store("AttackPosition", order); }
std::string MatchSetting::GetDefencePosition() const { return LoadText("DefencePosition", "1|2|3"); }
void MatchSetting::SetDefencePosition(const std::string& order) { Store("DefencePosition", order); }

std::optional<std::vector<int32_t>> MatchSetting::GetTutorialCounts() const
{
    if (!Has("TutorialCount")) return {};
    std::vector<int32_t> counts;
    engine::ParseNumbers(LoadText("TutorialCount", ""), counts);
    return counts;
}
void MatchSetting::SetTutorialCounts(const std::vector<int32_t>& counts)
{
    Store("TutorialCount", fmt::format("{}", fmt::join(counts, "|")));
}

void MatchSetting::SetMatchDefine(int32_t id)
{
    id == 0 ? ClearDefine() : ReadDefine(id);
    // The scripts are asked last, when the new define is already in place. After id 0 too, their
    // answers replace the false values that ClearDefine has set.
    UpdateMatchTypes();
}

// ReadDefine doesn't touch the callback, the story data or the team buffs, so what belongs to a
// finished match is removed by passing id 0 to SetMatchDefine.
void MatchSetting::ClearDefine()
{
    MatchDefineID = 0;
    IsOnlineSync = false;
    MatchBG = nullptr;
    Times.endMinute = 0;
    Callback = {};
    ClearTeamBuff();
    IsStrategyEnabled = true;
    MatchWeather = drevan::MatchWeather::Day;
    GrassMaterial = "grass1";
#define MATCH_TYPE(name) name = false;
#include "data/MatchSetting.inc"
}

void MatchSetting::ReadDefine(int32_t id)
{
    const int32_t recorded = links.recorderDefine();
    // A recorded define supplies the times while `id` supplies the rest: with id 5 and 9 recorded,
    // the durations come from 9 and the pitch from 5. In tutorial debugging both come from 9.
    const int32_t timesID = recorded > 0 ? recorded : id;
    if (links.tutorialDebug()) id = timesID;
    MatchDefineID = id;

    const auto tables = ConfigMgr::Instance().Table();
    const auto* define = tables->GetMatchDefineByID(id);
    const auto* times = tables->GetMatchDefineByID(timesID);
    // A missing row for the times is replaced by the define itself. Without the define nothing is
    // applied, and the earlier rules stay.
    if (!define || !times) {
        GameLog::Error("MatchDefine not contain key : {}", define ? timesID : id);
        if (!define) return;
        times = define;
    }
    ApplyDefine(*define, *times);
}

// `times` supplies the strategy switch and the durations, `define` everything else. Both may be
// the same row.
void MatchSetting::ApplyDefine(const Config::MatchDefineDefine& define, const Config::MatchDefineDefine& times)
{
    MatchTypeName = define.Name;
    IsStrategyEnabled = times.TeamStrategy;
    GroundType = define.GroundType;
    IsShowReferee = define.Referee;
    // The right side is complete before the assignment, so an empty PenaltyPoint list can still
    // take over the previous penalty point.
    Pitch = {.width = FixMath::Scaled(define.FieldWidth),
             .height = FixMath::Scaled(define.FieldHeight),
             .penaltyAreaWidth = FixMath::Scaled(define.PenaltyAreaWidth),
             .penaltyAreaHeight = FixMath::Scaled(define.PenaltyAreaHeight),
             .penaltyPoint = define.PenaltyPoint.empty() ? Pitch.penaltyPoint : FixMath::Scaled(define.PenaltyPoint[0]),
             .goalWidth = FixMath::Scaled(define.GoalWidth),
             .goalHeight = FixMath::Scaled(define.GoalHeight),
             .goalDepth = FixMath::Scaled(define.GoalDepth),
             .criticalWidth = FixMath::Scaled(define.CriticalWidth)};
    RecorderProcess = define.RecorderProcess;
    RecorderEnable = !RecorderProcess.empty();
    TutorialEnable = define.IsTutorial;
    CanSkipReplay = define.SkipReplay;
    QuickPause = define.QuickPause;
    ShowCoachModeBtn = define.CoachMode;
    // 0 in the table stands for random weather: 1 plus an index from 0 to 2 gives Day, Cloudy or
    // Night. Swapping this draw with the one for the grass would change what the same random
    // sequence yields.
    MatchWeather =
        static_cast<drevan::MatchWeather>(define.MatchWeather != 0 ? define.MatchWeather : 1 + RandomIndex(3));
    const auto& grounds = define.MatchGround;
    GrassMaterial = grounds.empty() ? "grass1" : grounds[grounds.size() > 1 ? RandomIndex(grounds.size()) : 0];
    MatchPlayer1 = define.Player_1P;
    MatchPlayer2 = define.Player_2P;
    TimeType = define.TimeType;
    Times.total = times.MatchTime;
    Times.normal = times.MatchTimeNormal;
    std::ranges::copy_n(times.DelayingTrigger.begin(), std::min<size_t>(times.DelayingTrigger.size(), 2),
                        Times.delayingTrigger.begin());
    MatchShowTime = times.MatchShowtime;
    ScoreUI = define.ScoreUI;
    EndUI = define.EndUI;
    ShowPlayerInfo = define.ShowPlayerInfo;
    SkillRule = define.SkillRule;

    using Rule = drevan::MatchRule;
    const std::pair<bool, Rule::Bit> rules[] = {
        {define.ThrowIn == 1, Rule::ThrowIn},
        {define.Corner, Rule::Corner},
        {define.Offside, Rule::Offside},
        {define.Penalty, Rule::Penalty},
        {define.HalfCourt, Rule::HalfCourt},
        {define.FoulCard, Rule::FoulCard},
        {define.Hurt, Rule::Hurt},
        {define.Stamina, Rule::Stamina},
        {define.Tired, Rule::Tired},
        {define.Overtime, Rule::Overtime},
        {define.Shoot_out, Rule::ShootOut},
        {define.PauseRule == 1, Rule::PauseRule},
    };
    // Starts from None so that no rule of the last match stays. Corner and Offside alone give 2 |
    // 4 = 6.
    MatchRule = Rule::None;
    for (const auto& [holds, bit] : rules)
        if (holds) MatchRule |= bit;
}

int32_t MatchSetting::GetTeamShirtID(int32_t side) const
{
    if (side == 0 || side == 1) return teamShirtID[side];
    GameLog::Error("GetTeamShirtID: there is no side {}", side);
    return 0;
}

void MatchSetting::SetTeamShirtID(int32_t side, int32_t shirt)
{
    if (side == 0 || side == 1)
        teamShirtID[side] = shirt;
    else
        GameLog::Error("SetTeamShirtID: there is no side {}", side);
}

void MatchSetting::InitTeamBuffID(std::vector<int32_t> side0, std::vector<int32_t> side1)
{
    TeamBuffID = {std::move(side0), std::move(side1)};
}

void MatchSetting::InitTacticRoutineGroupAddParam(const script::Table& values)
{
    if (values.Length() != 4) {
        GameLog::Error("InitTacticRoutineGroupAddParam Error");
        return;
    }
    // try_emplace keeps the first entry for an id, so a repeated one has no effect until
    // ClearTeamBuff. The second value is divided by 100: 25 becomes 0.25.
    TacticRoutineGroupAddParam.try_emplace(
        values.Get<int32_t>(1),
        std::array{SFix(values.Get<float>(2)) / 100, SFix(values.Get<float>(3)), SFix(values.Get<float>(4))});
}

void MatchSetting::ClearTeamBuff()
{
    TeamBuffID.reset();
    TacticRoutineGroupAddParam.clear();
}

void MatchSetting::InitMatchBG(const script::Table& data)
{
    // Overrides the switch from the define, so this has to come after SetMatchDefine, which would
    // overwrite it again.
    IsStrategyEnabled = data.Get<bool>("TeamStrategy");
    MatchBG = std::make_shared<StoryMatchDefine>(data);
    Times.endMinute = MatchBG->EndTime;
}

void MatchSetting::InitLSMModeData(const script::Table& values)
{
    ScoreMatchSeting = {values.Get<int32_t>(1), values.Get<std::string>(4), values.Get<int32_t>(2),
                        values.Get<int32_t>(3)};
}

void MatchSetting::UpdateMatchTypes()
{
#define MATCH_TYPE(name) name = AskMatchType(#name);
#include "data/MatchSetting.inc"
}

bool MatchSetting::GetMatchTypeFromLua(std::string_view name) const
{
// A type in the list answers with the value from the last update, without a script call. Other
// names go to the scripts each time.
#define MATCH_TYPE(known)                                                                                              \
    if (name == #known) return known;
#include "data/MatchSetting.inc"
    return AskMatchType(name);
}

} // namespace drevan
