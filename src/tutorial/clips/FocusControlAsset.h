#pragma once

#include "engine/SceneObject.h"
#include "stage/motion/Timeline.h"

namespace drevan {

/// Darkens the screen except for one part, and shows a note about that part. All objects are given by their paths, and
/// each may be left out.
class FocusControlAsset : public stage::TimelineClip {
public:
    std::string focus;           ///< the part that stays bright
    std::string mask;            ///< darkens everything else
    std::string transparentMask; ///< covers everything and takes all touches; see ClickToSkip
    std::string tips;            ///< a note, with a Label somewhere in it
    std::string tipsString;
    std::string tipsRoot; ///< parent for the note, instead of the focus
    engine::Vector3 tipsPos, tipsScale{1, 1, 1};
    std::string anim; ///< an object that is visible during the clip
    bool clickToSkip = false;
    int skipTo = 0;
    std::string pd; ///< the Director that a touch moves on; if empty, the one that plays this clip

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

    engine::Handle<engine::SceneObject> note, noteHome; ///< the tips and their usual parent
};

} // namespace drevan
