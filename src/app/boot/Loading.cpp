/*
 * Plays two logos one after the other, then leaves a turning symbol up until MainManager reports
 * the end of loading. OnCreate finds the widgets and hides them, and the Show routine that OnStart
 * begins reveals them in turn. Show doesn't wait for a Fade to end, so its pauses have to be
 * longer than the fades.
 */
#include "app/boot/Loading.h"

#include "app/MainManager.h"
#include "engine/Engine.h"
#include "stage/motion/Tween.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Widget.h"

namespace drevan {

struct Loading::Parts : Layout {
    explicit Parts(engine::SceneObject& screen) : Layout(screen, "ui://Boot/Loading") {}
    stage::Widget &companyLogo = Get<stage::Widget>("CompanyLogo"), &engineLogo = Get<stage::Widget>("EngineLogo"),
                  &roller = Get<stage::Widget>("roller");
};

void Loading::OnCreate()
{
    parts = std::make_shared<Parts>(Object());
    for (stage::Widget* part : {&parts->companyLogo, &parts->engineLogo, &parts->roller})
        part->Object().SetActive(false);
}

void Loading::OnStart() { StartRoutine(Show()); }

void Loading::ShowWait() { parts->roller.Object().SetActive(true); }

void Loading::Fade(stage::Widget& logo, float alpha)
{
    constexpr float kSeconds = 0.5f;
    stage::Tween& fade = GetEngine().Get<stage::Tweens>().Change(
        [&logo] { return logo.alpha; }, [&logo](float now) { logo.alpha = now; }, alpha, kSeconds);
    // Show waits in real time, so the fade has to run on the same clock to stay in step.
    fade.isRealTime = true;
    fade.SetTarget(logo);
}

engine::Routine Loading::Show()
{
    stage::Widget &company = parts->companyLogo, &engineLogo = parts->engineLogo;
    co_await engine::NextFrame();
    company.alpha = 0;
    company.Object().SetActive(true);
    co_await engine::RealSeconds(0.5);
    Fade(company, 1);
    // The pause includes the fade of 0.5 s, which leaves the logo fully visible for about 1 s.
    co_await engine::RealSeconds(1.5);
    Fade(company, 0);
    co_await engine::RealSeconds(1);

    engineLogo.alpha = 0;
    engineLogo.Object().SetActive(true);
    co_await engine::NextFrame();
    Fade(engineLogo, 1);
    co_await engine::RealSeconds(1.5);
    ShowWait();
    // MainManager may not exist yet, so both it and its flag are polled, ten times a second.
    while (!MainManager::Instance() || !MainManager::Instance()->LoadEnd)
        co_await engine::RealSeconds(0.1);
    if (auto* canvas = Object().GetComponent<stage::Canvas>()) canvas->SetEnabled(false);
}

} // namespace drevan
