#pragma once

#include "stage/motion/Timeline.h"

#include <array>

namespace drevan {

enum class FadeType { FadeIn, FadeOut };
constexpr auto NamesOf(FadeType) { return std::array<std::string_view, 2>{"FadeIn", "FadeOut"}; }

/// Fades an image over the length of the clip.
class FadeControlAsset : public stage::TimelineClip {
public:
    std::string mask;                     ///< path of the Image
    FadeType fadeType = FadeType::FadeIn; ///< FadeIn starts at 0, FadeOut at the current alpha
    int targetAlpha = 0;                  ///< from 0 to 255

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
