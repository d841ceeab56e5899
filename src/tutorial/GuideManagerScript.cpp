/*
 * Makes two C++ classes usable from scripts by tying string names to their members. Scripts get
 * GuideManager without a constructor here, so this binding gives them no way to create one, while
 * they can create GuideDataInfo objects themselves. Both functions need nothing but the script
 * state.
 */
#include "script/Class.h"
#include "tutorial/GuideDataInfo.h"
#include "tutorial/GuideManager.h"

namespace drevan {

// The strings are a contract with the scripts. A C++ member can be renamed freely as long as its
// string stays, but a changed string breaks every script that still uses the old one.
void RegisterGuideManager(script::State& state)
{
    script::Class<GuideManager>(state, "GuideManager")
        .Base<Manager>()
        .Property("GuideIndex", &GuideManager::GuideIndex)
        .Function("SetGuideIndex", &GuideManager::SetGuideIndex)
        .Function("SetCurGuideName", &GuideManager::SetCurGuideName)
        .Function("GetGuide", &GuideManager::GetGuide)
        .Function("GetFeatureTipsGuide", &GuideManager::GetFeatureTipsGuide)
        .Function("StartTimeLineByName", &GuideManager::StartTimeLineByName)
        .Function("StartFeatureTipsTimeLine", &GuideManager::StartFeatureTipsTimeLine)
        .Function("GuideBeginTime", &GuideManager::GuideBeginTime)
        .Function("GuideTime", &GuideManager::GuideTime)
        .Function("GuidePause", &GuideManager::GuidePause)
        .Function("GuideContinue", &GuideManager::GuideContinue)
        .Function("TryDoGuide", &GuideManager::TryDoGuide)
        .Function("TryOpenTheMask", [](GuideManager&, const script::Value&) {}) // does nothing; scripts may call it
        .Function("DestroyGuide", &GuideManager::DestroyGuide)
        .Function("CloseGuide", &GuideManager::CloseGuide);
}

void RegisterGuideDataInfo(script::State& state)
{
    using Info = GuideDataInfo;
    // The constructor without arguments lets a script create an empty object and then fill in the
    // fields one by one.
    script::Class<Info>(state, "GuideDataInfo")
        .Constructor<>()
        .Field("GuideType", &Info::GuideType)
        .Field("BtnIndex", &Info::BtnIndex)
        .Field("TransparentMask", &Info::TransparentMask)
        .Field("Block", &Info::Block)
        .Field("NoClick", &Info::NoClick)
        .Field("NeedFinger", &Info::NeedFinger)
        .Field("Skew", &Info::Skew)
        .Field("Desc", &Info::Desc)
        .Field("StoryId", &Info::StoryId)
        .Field("DragId", &Info::DragId)
        .Field("EndId", &Info::EndId)
        .Field("Role", &Info::Role)
        .Field("RoleName", &Info::RoleName)
        .Field("TalkText", &Info::TalkText)
        .Field("Image", &Info::Image)
        .Field("Direction", &Info::Direction)
        .Field("HideOnEnd", &Info::HideOnEnd)
        .Field("VoiceIcon", &Info::VoiceIcon);
}

} // namespace drevan
