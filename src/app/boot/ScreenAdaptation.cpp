/*
 * Turns the screen's size and notch into layout sizes and scales, which it hands to AppConst.
 * OnCreate starts from the size that the graphics report, and ReceiveScreenParam may replace it
 * later. Both end in Compute, which derives everything again from the stored sides and notch.
 */
#include "app/boot/ScreenAdaptation.h"

#include "app/account/PhoneActivity.h"
#include "app/MainManager.h"
#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "stage/Camera.h"
#include "stage/Graphics.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace drevan {

namespace {

constexpr int kWidth = AppConst::DesignResolutionX, kHeight = AppConst::DesignResolutionY;
constexpr float kDesignAspect = 1.7777778f;

/// The size at which screens are laid out: the design resolution, made wider or higher to match the screen's shape.
struct DesignSize {
    // The initialisers of width and height read aspect, so it must stay declared first. A screen
    // of 2400 x 1080 has an aspect of 2.222 / 1.778 = 1.25: the height stays kHeight and the width
    // grows by a quarter. At 1024 x 768 it is 0.75, so the width stays and the height becomes 0.75
    // * kWidth, rounded up.
    DesignSize(int screenWidth, int screenHeight)
        : aspect(float(screenWidth) / float(screenHeight) / kDesignAspect),
          width(aspect >= 1 ? int(std::ceil(aspect * kWidth)) : kWidth),
          height(aspect >= 1 ? kHeight : (screenHeight * kWidth + screenWidth - 1) / screenWidth)
    {
    }
    float aspect; ///< the screen's aspect ratio divided by the design's
    int width, height;
};

} // namespace

void ScreenAdaptation::OnCreate()
{
    instance = this;
    Object().SurviveLoads();
    const auto& graphics = GetEngine().Get<stage::Graphics>();
    longSide = graphics.ScreenWidth();
    shortSide = graphics.ScreenHeight();
    Compute();
    timer = GetEngine().timers.After(3, [] {
        if (auto* root = MainManager::Instance()) root->phone->Call("ScreenAdaptation");
    });
}

void ScreenAdaptation::ReceiveScreenParam(const std::string& text)
{
    engine::TextFields fields(text, '|');
    std::array<int, 3> sizes{};
    std::string_view field;
    for (int& size : sizes)
        if (!fields.Next(field) || !engine::ParseNumber(field, size)) return;
    const auto [newLong, newShort, notch] = sizes;
    // The notch is taken off twice, so it must be under half the long side or Compute would have
    // no width left. The sides may come in either order, hence the maximum.
    const bool hasRoom = newLong > 0 && newShort > 0 && notch >= 0 && notch < std::max(newLong, newShort) / 2;
    if (fields.Next(field) || !hasRoom) return;
    longSide = newLong;
    shortSide = newShort;
    notchWidth = notch;
    // Once set, the mode stays on, even if a later message has a notch of 0.
    notchMode |= notch > 0;
    Compute();
}

void ScreenAdaptation::SetCameraRectToNotchMode(stage::Camera& camera) const
{
    const float notch = float(notchWidth) / float(longSide);
    camera.viewport = {{notch, 0}, {1 - notch, 1}};
}

void ScreenAdaptation::Compute()
{
    if (longSide < shortSide) std::swap(longSide, shortSide);
    const int usable = longSide - 2 * notchWidth;
    const DesignSize design(usable, shortSide), full(longSide, shortSide);
    const float widthScale = notchMode ? float(usable) / float(longSide) : 1;
    // The larger ratio is the smallest scale at which the screen covers the design in both
    // directions.
    const float fullScale = std::max(float(kWidth) / float(longSide), float(kHeight) / float(shortSide));
    AppConst::SetScreenParam(notchMode, design.width, design.height, design.aspect, widthScale, fullScale);
    AppConst::SetFullScreenParam(full.width, full.height, full.aspect);
}

} // namespace drevan
