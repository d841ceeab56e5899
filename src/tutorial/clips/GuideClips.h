#pragma once

#include "engine/Vector2.h"
#include "stage/motion/Timeline.h"

namespace drevan {

// The clips of guides; see GuideManager. When a step starts, it tells the scripts what to show, and the pause after it
// waits until the scripts are done. Clicks, talks and stories are passed on as a GuideDataInfo.

/// Asks for a click on a button.
class ClickTrackControlAsset : public stage::TimelineClip {
public:
    int btnIndex = 0;
    bool transparentMask = false;
    bool block = false;
    std::string desc;
    int needFinger = 0;
    bool noClick = false;
    engine::Vector2 skew;

    static void Describe(auto& fields)
    {
        fields.Field("btnIndex", &ClickTrackControlAsset::btnIndex)
            .Field("transparentMask", &ClickTrackControlAsset::transparentMask)
            .Field("block", &ClickTrackControlAsset::block)
            .Field("desc", &ClickTrackControlAsset::desc)
            .Field("needFinger", &ClickTrackControlAsset::needFinger)
            .Field("noClick", &ClickTrackControlAsset::noClick)
            .Field("skew", &ClickTrackControlAsset::skew);
    }

private:
    void OnStart(const Moment& now) override;
};

/// Shows a character who says something.
class TalkTrackControlAsset : public stage::TimelineClip {
public:
    std::string role, image;
    int direction = 0;
    std::string roleName, talkText;
    bool hideOnEnd = false;
    bool voiceIcon = false;

    static void Describe(auto& fields)
    {
        fields.Field("role", &TalkTrackControlAsset::role)
            .Field("image", &TalkTrackControlAsset::image)
            .Field("direction", &TalkTrackControlAsset::direction)
            .Field("roleName", &TalkTrackControlAsset::roleName)
            .Field("talkText", &TalkTrackControlAsset::talkText)
            .Field("hideOnEnd", &TalkTrackControlAsset::hideOnEnd)
            .Field("voiceIcon", &TalkTrackControlAsset::voiceIcon);
    }

private:
    void OnStart(const Moment& now) override;
};

/// Starts a story.
class PlotTrackControlAsset : public stage::TimelineClip {
public:
    int storyId = 0;

    static void Describe(auto& fields) { fields.Field("storyId", &PlotTrackControlAsset::storyId); }

private:
    void OnStart(const Moment& now) override;
};

/// Stops the guide until the scripts continue it.
class PauseTrackControlAsset : public stage::TimelineClip {
public:
    bool isFinish = false;  ///< the last pause of the guide
    bool finishNow = false; ///< at the last pause: the scripts needn't wait for the user to do the step
    int node = 0;           ///< only for the scripts
    int setup = 0;          ///< the number of the step

    static void Describe(auto& fields)
    {
        fields.Field("isFinish", &PauseTrackControlAsset::isFinish)
            .Field("finishNow", &PauseTrackControlAsset::finishNow)
            .Field("node", &PauseTrackControlAsset::node)
            .Field("setup", &PauseTrackControlAsset::setup);
    }

private:
    void OnStart(const Moment& now) override;
};

/// Sends an event to the scripts.
class LuaFunctionAsset : public stage::TimelineClip {
public:
    std::string eventName, args;

    static void Describe(auto& fields)
    {
        fields.Field("eventName", &LuaFunctionAsset::eventName).Field("args", &LuaFunctionAsset::args);
    }

private:
    void OnStart(const Moment& now) override;
};

} // namespace drevan
