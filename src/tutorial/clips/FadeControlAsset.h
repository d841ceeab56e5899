#pragma once

#include "stage/motion/Timeline.h"

#include <array>

namespace drevan {

enum class FadeType { FadeIn, FadeOut };
constexpr auto NamesOf(FadeType) { return std::array<std::string_view, 2>{"FadeIn", "FadeOut"}; }

/// Changes how much of a picture is seen, while the clip lasts.
class FadeControlAsset : public stage::TimelineClip {
public:
    std::string mask;                     ///< the path of the Image
    FadeType fadeType = FadeType::FadeIn; ///< in begins with nothing, out with what is seen
    int targetAlpha = 0;                  ///< up to 255

    static void Describe(auto& fields)
    {
        fields.Field("mask", &FadeControlAsset::mask)
            .Field("fadeType", &FadeControlAsset::fadeType)
            .Field("targetAlpha", &FadeControlAsset::targetAlpha);
    }

private:
    void OnStart(const Moment& now) override;
    void OnFrame(const Moment& now) override;
    void OnStop(const Moment& now) override { OnFrame(now); }

    float from = 0;
};

} // namespace drevan
