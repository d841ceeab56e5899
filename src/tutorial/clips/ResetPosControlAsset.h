#pragma once

#include "engine/Vector3.h"
#include "match/Words.h"
#include "stage/motion/Timeline.h"

#include <array>
#include <memory>
#include <string>

namespace drevan {

constexpr auto NamesOf(TutorialPlacement)
{
    return std::array<std::string_view, 6>{"None", "Position", "ShortPass", "HighPass", "LongPass", "Shoot"};
}

/// Looks whether the user does what a tutorial asks of him: then its timeline goes on. Otherwise the step is tried
/// again.
class ResetPosControlAsset : public stage::TimelineClip {
public:
    // In place of a frame
    static constexpr int32_t kPlaceAlways = -1, ///< holds everybody in his place
        kDoNothing = -2;

    engine::Vector3 pos; ///< for whoever reads the timeline
    int32_t frame = 0;   ///< with which the step begins; a second has 60
    TutorialPlacement checkType = TutorialPlacement::None;
    std::string fadeTrans; ///< the path of a MatchFade
    std::string pd;        ///< that of the director: the one that plays this clip unless it is said

    static void Describe(auto& fields)
    {
        fields.Field("pos", &ResetPosControlAsset::pos)
            .Field("frame", &ResetPosControlAsset::frame)
            .Field("checkType", &ResetPosControlAsset::checkType)
            .Field("fadeTrans", &ResetPosControlAsset::fadeTrans)
            .Field("pd", &ResetPosControlAsset::pd);
    }

private:
    struct Task;

    void OnStart(const Moment& now) override;
    void OnFrame(const Moment& now) override;
    void OnStop(const Moment& now) override;

    std::shared_ptr<Task> task; ///< the match looks at it when it hands over
};

} // namespace drevan
