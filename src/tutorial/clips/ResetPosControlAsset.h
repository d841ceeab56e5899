#pragma once

#include "engine/Vector3.h"
#include "match/MatchTypes.h"
#include "stage/motion/Timeline.h"

#include <array>
#include <memory>
#include <string>

namespace drevan {

constexpr auto NamesOf(TutorialPlacement)
{
    return std::array<std::string_view, 6>{"None", "Position", "ShortPass", "HighPass", "LongPass", "Shoot"};
}

/// Checks whether the user does what a tutorial asks for. If so, the tutorial's timeline continues; otherwise the step
/// is restarted.
class ResetPosControlAsset : public stage::TimelineClip {
public:
    // Special values of `frame`
    static constexpr int32_t kPlaceAlways = -1, ///< keeps all players in their places
        kDoNothing = -2;

    engine::Vector3 pos; ///< only for other readers of the timeline
    int32_t frame = 0;   ///< first frame of the step, at 60 frames per second
    TutorialPlacement checkType = TutorialPlacement::None;
    std::string fadeTrans; ///< path of a MatchFade
    std::string pd;        ///< path of the Director; if empty, the one that plays this clip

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

    std::shared_ptr<Task> task; ///< shared with the checks at hand-overs
};

} // namespace drevan
