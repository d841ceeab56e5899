/*
 * Turns the start of a guide clip into a single call outward. Click, talk and plot clips fill a
 * GuideDataInfo, whose GuideType tells them apart, and hand it through Present to the GuideManager
 * found at the engine's facade. The pause clip calls the same manager directly, while the event
 * clip goes to the scripts through Util and needs no manager.
 */
#include "tutorial/clips/GuideClips.h"

#include "engine/Engine.h"
#include "script/Value.h"
#include "services/Util.h"
#include "tutorial/GuideDataInfo.h"
#include "tutorial/GuideManager.h"

namespace drevan {

namespace {

GuideManager* FindGuideManager(const stage::Director& director)
{
    return director.GetEngine().facade->GetManager<GuideManager>("GuideManager");
}

void Present(const stage::Director& director, GuideDataInfo step)
{
    // Without a GuideManager the step is dropped without a message.
    if (const GuideManager* guides = FindGuideManager(director))
        guides->TryDoGuide(std::make_shared<GuideDataInfo>(std::move(step)));
}

} // namespace

void ClickTrackControlAsset::OnStart(const Moment& now)
{
    Present(now.director, {.GuideType = 1,
                           .BtnIndex = btnIndex,
                           .TransparentMask = transparentMask,
                           .Block = block,
                           .NoClick = noClick,
                           .NeedFinger = needFinger,
                           .Skew = skew,
                           .Desc = desc});
}

void TalkTrackControlAsset::OnStart(const Moment& now)
{
    Present(now.director, {.GuideType = 4,
                           .Role = role,
                           .RoleName = roleName,
                           .TalkText = talkText,
                           .Image = image,
                           .Direction = direction,
                           .HideOnEnd = hideOnEnd,
                           .VoiceIcon = voiceIcon});
}

void PlotTrackControlAsset::OnStart(const Moment& now) { Present(now.director, {.GuideType = 3, .StoryId = storyId}); }

void PauseTrackControlAsset::OnStart(const Moment& now)
{
    // The manager gets the address of the director that plays this clip, so it knows which
    // timeline the pause concerns.
    if (GuideManager* guides = FindGuideManager(now.director))
        guides->GuidePause(&now.director, isFinish, node, setup, finishNow);
}

void LuaFunctionAsset::OnStart(const Moment&) { Util::CallMethod("Game", "EventBrocast", {eventName, args}); }

} // namespace drevan
