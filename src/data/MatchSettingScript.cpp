/*
 * Exposes the match settings to scripts: it registers the small value types that the settings hand
 * out, then the settings class itself. Two tables and the lists in MatchSetting.inc supply the
 * regular entries through loops and macros, and one long chain adds the rest by hand. Scripts
 * obtain the shared object from Instance, read its state through fields and properties, and change
 * it through the same setters as C++ code, apart from a few fields they may write directly. A
 * member added to MatchSetting outside those lists stays invisible to scripts until it gets an
 * entry here.
 */
#include "data/AppConst.h"
#include "data/MatchSetting.h"
#include "data/StoryMatchDefine.h"
#include "engine/SceneObject.h"
#include "script/Class.h"

namespace drevan {

namespace {

/// Keys of the stored settings that scripts read and write directly.
constexpr std::pair<const char*, const char*> kKeys[] = {
    {"BgMusicKey", "BackSound"},
    {"MusicKey", "SoundEffect"},
    {"AgreeAgreementKey", "AgreeAgreement"},
    {"SystemLanguageKey", "SystemLanguage"},
    {"ShowLanguageKey", "ShowLanguageKey"},
    {"ShowKOTextKey", "ShowKOText"},
    {"LocalizationKey", "LocalizationKey"},
    {"LoadingSystemLanguageKey", "LoadingSystemLanguage"},
    {"AgreePermissionKey", "AgreePermission"},
    {"PlayVideoKey", "PlayVideo"},
    {"TutorialCountKey", "TutorialCount"},
    {"EmojiShieldKey", "EmojiShield"},
    {"EmojiGuideKey", "EmojiGuide"},
    {"AttackPositionKey", "AttackPosition"},
    {"DefencePositionKey", "DefencePosition"},
    {"ReplaySkipSettingKey", "ReplaySkipSetting"},
};

// Maps the script name of each pitch dimension to its member in PitchSize. The pointer type only
// accepts int64_t members, so a dimension of another type needs its own property instead of a row
// here.
constexpr std::pair<const char*, int64_t PitchSize::*> kPitchSizes[] = {
    {"PitchWidth", &PitchSize::width},
    {"PitchHeight", &PitchSize::height},
    {"PenaltyAreaWidth", &PitchSize::penaltyAreaWidth},
    {"PenaltyAreaHeight", &PitchSize::penaltyAreaHeight},
    {"PenaltyPoint", &PitchSize::penaltyPoint},
    {"GoalWidth", &PitchSize::goalWidth},
    {"GoalHeight", &PitchSize::goalHeight},
    {"GoalDepth", &PitchSize::goalDepth},
    {"CriticalWidth", &PitchSize::criticalWidth},
};

} // namespace

// The strings are what scripts look up, so a hand-written entry keeps working when its C++ member
// is renamed, but not when the string changes. The macros derive the string from the member's
// name, so there a rename reaches the scripts too.
void RegisterMatchSetting(script::State& state)
{
    script::Class<IntVector3>(state, "IntVector3")
        .Constructor<>()
        .Field("x", &IntVector3::x)
        .Field("y", &IntVector3::y)
        .Field("z", &IntVector3::z);
    // Scripts can't construct or alter an entry; they get one from ScoreMatchSeting or
    // GetUnionScoreMatchSetting.
    script::Class<IdNameEntry>(state, "IdNameEntry")
        .ReadOnlyField("first", &IdNameEntry::first)
        .ReadOnlyField("name", &IdNameEntry::name)
        .ReadOnlyField("second", &IdNameEntry::second)
        .ReadOnlyField("third", &IdNameEntry::third);
    // Registered without members: scripts can receive MatchBG as an object of this type, but find
    // no fields on it here.
    script::Class<StoryMatchDefine>(state, "StoryMatchDefine");

    // The macros below refer to this variable by name, so it can't be renamed alone. Inside the
    // lambdas, the parameter of the same name hides it and means the settings object, not the
    // class being registered.
    script::Class<MatchSetting> setting(state, "MatchSetting");
    // SettingKey runs once for each row, at registration, and scripts see its result rather than
    // the literal. MusicKey, for example, holds SettingKey("SoundEffect").
    for (const auto& [name, key] : kKeys)
        setting.Constant(name, AppConst::SettingKey(key));
    // Each getter keeps its own copy of the member pointer because it is called long after the
    // loop has ended. It reads Pitch at the time of the call, so PenaltyPoint follows a change of
    // match definition. Without a setter, the sizes are read-only.
    for (const auto& [name, size] : kPitchSizes)
        setting.Property(name, [size = size](const MatchSetting& setting) { return setting.Pitch.*size; });
// Uses only the first two columns of a list entry and swallows the others, such as the key and the
// initial value. The field is read-only, so that scripts have to go through the setter, which also
// stores the value.
#define NUMBER(name, setter, ...)                                                                                      \
    setting.ReadOnlyField(#name, &MatchSetting::name).Function(#setter, &MatchSetting::setter);
// One macro serves both lists, since the member pointers carry the type, int32_t or bool. The
// header needs two because it has to spell the types out.
#define SWITCH NUMBER
// These flags get no setter: UpdateMatchTypes refreshes them, and scripts see the result of its
// last run.
#define MATCH_TYPE(name) setting.ReadOnlyField(#name, &MatchSetting::name);
#include "data/MatchSetting.inc"
    // Static functions such as SetShadows are wrapped in lambdas that ignore the object, so
    // scripts call them like any other method. Assigning to MatchRule adds bits instead of
    // replacing them: with ThrowIn and Corner set (3), assigning Offside (4) gives 7, and
    // assigning 0 changes nothing.
    setting.StaticProperty("Instance", &MatchSetting::Instance)
        .Constant("JoyStickInputRadius", MatchSetting::JoyStickInputRadius)
        .Constant("JoyStickDragRadius", MatchSetting::JoyStickDragRadius)
        .Constant("IsSkillEnabled", MatchSetting::IsSkillEnabled)
        .Function("SetAntiAliasing", [](MatchSetting&, int32_t samples) { MatchSetting::SetAntiAliasing(samples); })
        .Function("SetShadows", [](MatchSetting&, int32_t quality) { MatchSetting::SetShadows(quality); })
        .Function("SetShadowProjection",
                  [](MatchSetting&, int32_t projection) { MatchSetting::SetShadowProjection(projection); })
        .Property(
            "MatchRule", [](const MatchSetting& setting) { return setting.MatchRule; },
            [](MatchSetting& setting, int32_t bits) { setting.SetMatchRule(bits); })
        .Function("Init", &MatchSetting::Init)
        .Function("SetQualitySettings", &MatchSetting::SetQualitySettings)
        .Function("SetTechUIShowType", &MatchSetting::SetTechUIShowType)
        .Function("SetFrameRate", &MatchSetting::SetFrameRate)
        .Function("CheckCameraPostProcess", &MatchSetting::CheckCameraPostProcess)
        .Function("CheckCameraPostProcess",
                  [](const MatchSetting& setting, const engine::Component& camera) {
                      // This second overload lets scripts pass a component of the camera; the
                      // check itself works on the object that owns it.
                      setting.CheckCameraPostProcess(&camera.Object());
                  })
        .Function("GetAgreementCount", &MatchSetting::GetAgreementCount)
        .Function("AddAgreementCount", &MatchSetting::AddAgreementCount)
        .Function("GetAgreenmentState", &MatchSetting::GetAgreenmentState)
        .Function("SetAgreenmentState", &MatchSetting::SetAgreenmentState)
        .Function("ChampionShipDayFinishShowed", &MatchSetting::ChampionShipDayFinishShowed)
        .Function("GetDefaultServerID", &MatchSetting::GetDefaultServerID)
        .Function("SetDefaultServerID", &MatchSetting::SetDefaultServerID)
        .Function("GetLoginUID", &MatchSetting::GetLoginUID)
        .Function("SetLoginUID", &MatchSetting::SetLoginUID)
        .Function("GetAttackPosition", &MatchSetting::GetAttackPosition)
        .Function("SetAttackPosition", &MatchSetting::SetAttackPosition)
        .Function("GetDefencePosition", &MatchSetting::GetDefencePosition)
        .Function("SetDefencePosition", &MatchSetting::SetDefencePosition)
        .Function("GetTutorialCounts", &MatchSetting::GetTutorialCounts)
        .Function("SetTutorialCounts", &MatchSetting::SetTutorialCounts)
        .Function("SetMatchDefine", &MatchSetting::SetMatchDefine)
        .Function("GetMatchPlayerNum", &MatchSetting::GetMatchPlayerNum)
        .Function("SetMatchRule", &MatchSetting::SetMatchRule)
        .Function("SetMatchTag", &MatchSetting::SetMatchTag)
        .Function("GetMatchTag", &MatchSetting::GetMatchTag)
        .Function("SetMatchEndType", &MatchSetting::SetMatchEndType)
        .Function("SetMatchSetting", &MatchSetting::SetMatchSetting)
        .Function("SetOnlineSync", &MatchSetting::SetOnlineSync)
        .Function("SetCursorModeEx", &MatchSetting::SetCursorModeEx)
        .Function("SetUseShirtCombine", &MatchSetting::SetUseShirtCombine)
        .Function("SetGuidPlayerSetting", &MatchSetting::SetGuidPlayerSetting)
        .Function("GetTeamShirtID", &MatchSetting::GetTeamShirtID)
        .Function("SetTeamShirtID", &MatchSetting::SetTeamShirtID)
        .Function("InitTeamBuffID", &MatchSetting::InitTeamBuffID)
        .Function("InitTacticRoutineGroupAddParam", &MatchSetting::InitTacticRoutineGroupAddParam)
        .Function("ClearTeamBuff", &MatchSetting::ClearTeamBuff)
        .Function("InitMatchBG", &MatchSetting::InitMatchBG)
        .Function("SetCallback", &MatchSetting::SetCallback)
        .Function("GetUnionScoreMatchSetting", &MatchSetting::GetUnionScoreMatchSetting)
        .Function("InitLSMModeData", &MatchSetting::InitLSMModeData)
        .Function("GetMatchTypeFromLua", &MatchSetting::GetMatchTypeFromLua)
        .Property("IsMatchTagNormal", &MatchSetting::IsMatchTagNormal)
        .Property("IsPreGameing", &MatchSetting::IsPreGameing)
        .Property("IsGameing", &MatchSetting::IsGameing)
        .Property("IsStatistics", &MatchSetting::IsStatistics)
        .Property("IsCursorMode", &MatchSetting::IsCursorMode)
        .Property("SkipReplay", &MatchSetting::SkipReplay)
        .Property("MatchTime", [](const MatchSetting& setting) { return setting.Times.total; })
        .Property("MatchTimeNormal", [](const MatchSetting& setting) { return setting.Times.normal; })
        .Property("DelayingTriggerSec", [](const MatchSetting& setting) { return setting.Times.delayingTrigger; })
        .ReadOnlyField("TeamBuffID", &MatchSetting::TeamBuffID)
        .Property("TacticRoutineGroupAddParam",
                  [](const MatchSetting& setting) { // nil until scripts have set a value
                      const auto& groups = setting.TacticRoutineGroupAddParam;
                      // In Lua an empty table counts as true, so returning the empty map would
                      // defeat a plain test for presence. Otherwise the map is copied into the
                      // optional, which costs a copy at each read.
                      return groups.empty() ? std::nullopt : std::optional(groups);
                  })
        .Field("IsTimeEclipse", &MatchSetting::IsTimeEclipse)
        .Field("team0StartScore", &MatchSetting::team0StartScore)
        .Field("team1StartScore", &MatchSetting::team1StartScore)
        .Field("NamePos", &MatchSetting::NamePos)
        .Field("OppoNamePos", &MatchSetting::OppoNamePos)
        .Field("TagPos", &MatchSetting::TagPos)
        .Field("BarPos", &MatchSetting::BarPos)
        .Field("OppoBarPos", &MatchSetting::OppoBarPos)
        .Field("matchTypeValue", &MatchSetting::matchTypeValue)
        .Field("CallLuaMethodName", &MatchSetting::CallLuaMethodName)
        .ReadOnlyField("MatchDefineID", &MatchSetting::MatchDefineID)
        .ReadOnlyField("MatchTypeName", &MatchSetting::MatchTypeName)
        .ReadOnlyField("IsStrategyEnabled", &MatchSetting::IsStrategyEnabled)
        .ReadOnlyField("GroundType", &MatchSetting::GroundType)
        .ReadOnlyField("IsShowReferee", &MatchSetting::IsShowReferee)
        .ReadOnlyField("RecorderProcess", &MatchSetting::RecorderProcess)
        .ReadOnlyField("RecorderEnable", &MatchSetting::RecorderEnable)
        .ReadOnlyField("TutorialEnable", &MatchSetting::TutorialEnable)
        .ReadOnlyField("CanSkipReplay", &MatchSetting::CanSkipReplay)
        .ReadOnlyField("QuickPause", &MatchSetting::QuickPause)
        .ReadOnlyField("ShowCoachModeBtn", &MatchSetting::ShowCoachModeBtn)
        .ReadOnlyField("MatchWeather", &MatchSetting::MatchWeather)
        .ReadOnlyField("GrassMaterial", &MatchSetting::GrassMaterial)
        .ReadOnlyField("MatchPlayer1", &MatchSetting::MatchPlayer1)
        .ReadOnlyField("MatchPlayer2", &MatchSetting::MatchPlayer2)
        .ReadOnlyField("TimeType", &MatchSetting::TimeType)
        .ReadOnlyField("MatchShowTime", &MatchSetting::MatchShowTime)
        .ReadOnlyField("ScoreUI", &MatchSetting::ScoreUI)
        .ReadOnlyField("EndUI", &MatchSetting::EndUI)
        .ReadOnlyField("ShowPlayerInfo", &MatchSetting::ShowPlayerInfo)
        .ReadOnlyField("SkillRule", &MatchSetting::SkillRule)
        .ReadOnlyField("QualitySettings", &MatchSetting::QualitySettings)
        .ReadOnlyField("TechUIShowType", &MatchSetting::TechUIShowType)
        .ReadOnlyField("MatchTag", &MatchSetting::MatchTag)
        .ReadOnlyField("MatchEndType", &MatchSetting::MatchEndType)
        .ReadOnlyField("IsOnlineSync", &MatchSetting::IsOnlineSync)
        .ReadOnlyField("CursorModeEx", &MatchSetting::CursorModeEx)
        .ReadOnlyField("UesShirtCombine", &MatchSetting::UesShirtCombine)
        .ReadOnlyField("GuidePlayerSetting", &MatchSetting::GuidePlayerSetting)
        .ReadOnlyField("MatchBG", &MatchSetting::MatchBG)
        .ReadOnlyField("Callback", &MatchSetting::Callback)
        .ReadOnlyField("ScoreMatchSeting", &MatchSetting::ScoreMatchSeting)
        .ReadOnlyField("CentrePoint", &MatchSetting::CentrePoint);
}

} // namespace drevan
