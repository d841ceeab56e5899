/*
 * Puts up a text with one button and runs an optional action after the button is pressed. OnCreate
 * registers the instance that TryShow and Ask go through, so until it has run TryShow does nothing
 * and Ask throws. ShowTips stores the action, Confirm hands it to a timer, and HideTips discards
 * both.
 */
#include "app/boot/LoadTipsView.h"

#include "engine/Engine.h"
#include "services/LoadingTexts.h"
#include "stage/Label.h"
#include "stage/screen/Button.h"

#include <stdexcept>
#include <utility>

namespace drevan {

struct LoadTipsView::Parts : Layout {
    explicit Parts(engine::SceneObject& screen) : Layout(screen, "ui://Boot/Tips") {}
    stage::Label& message = Get<stage::Label>("Win/Text");
    stage::Button& button = Get<stage::Button>("Win/BtnGroup/Btn_1");
};

void LoadTipsView::OnCreate()
{
    instance = this;
    parts = std::make_shared<Parts>(Object());
    parts->button.title = LoadingTexts::Get("ConfirmText");
    parts->button.onClick = [this] { Confirm(); };
    HideTips();
}

void LoadTipsView::ShowTips(const std::string& text, std::function<void()> newAction)
{
    action = std::move(newAction);
    parts->message.text = text;
    parts->Object().SetActive(true);
}

void LoadTipsView::HideTips()
{
    action = {};
    timer.Stop();
    parts->Object().SetActive(false);
}

void LoadTipsView::TryShow(const char* textKey, std::function<void()> action)
{
    if (instance) instance->ShowTips(LoadingTexts::Get(textKey), std::move(action));
}

void LoadTipsView::Confirm()
{
    parts->Object().SetActive(false);
    // The exchange empties the member as the timer takes the action, so a second press can't start
    // it again.
    if (action) timer = GetEngine().timers.After(0.5, std::exchange(action, {}));
}

engine::Routine LoadTipsView::Ask(std::string text)
{
    if (!instance) throw std::runtime_error(text);
    const auto isPressed = std::make_shared<bool>(false); // the box may outlive this routine
    // Confirm's timer sets the flag, so the routine goes on about half a second after the press.
    instance->ShowTips(text, [isPressed] { *isPressed = true; });
    co_await engine::Until([&] { return *isPressed; });
}

} // namespace drevan
