#pragma once

#include "engine/SceneObject.h"
#include "stage/motion/Timeline.h"

namespace drevan {

/// Darkens the screen but for one part of it, and tells something about that. What it shows is named by paths; each of
/// them can be left out.
class FocusControlAsset : public stage::TimelineClip {
public:
    std::string focus; ///< the part that stays bright
    std::string mask;
    std::string transparentMask; ///< lies over all and takes the touches; see ClickToSkip
    std::string tips;            ///< a note, with a Label somewhere in it
    std::string tipsString;
    std::string tipsRoot; ///< that the note is put into, in place of the focus
    engine::Vector3 tipsPos, tipsScale{1, 1, 1};
    std::string anim;
    bool clickToSkip = false;
    int skipTo = 0;
    std::string pd; ///< the director that a touch moves on: the one that plays this clip unless it is said

    static void Describe(auto& fields)
    {
        fields.Field("focus", &FocusControlAsset::focus)
            .Field("mask", &FocusControlAsset::mask)
            .Field("transparentMask", &FocusControlAsset::transparentMask)
            .Field("tips", &FocusControlAsset::tips)
            .Field("tipsString", &FocusControlAsset::tipsString)
            .Field("tipsRoot", &FocusControlAsset::tipsRoot)
            .Field("tipsPos", &FocusControlAsset::tipsPos)
            .Field("tipsScale", &FocusControlAsset::tipsScale)
            .Field("anim", &FocusControlAsset::anim)
            .Field("clickToSkip", &FocusControlAsset::clickToSkip)
            .Field("skipTo", &FocusControlAsset::skipTo)
            .Field("pd", &FocusControlAsset::pd);
    }

private:
    void OnStart(const Moment& now) override;
    void OnStop(const Moment& now) override;

    engine::Handle<engine::SceneObject> note, noteHome; ///< where the tips belong otherwise
};

} // namespace drevan
