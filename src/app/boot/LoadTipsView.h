#pragma once

#include "engine/Routine.h"
#include "engine/Timers.h"
#include "services/Base.h"
#include "ui/Layout.h"

#include <functional>
#include <optional>
#include <string>

namespace drevan {

/// The message box of the start: a text and one button.
class LoadTipsView : public Base {
public:
    /// Null where nobody looks.
    static LoadTipsView* Instance() { return instance.Get(); }

    /// Half a second after the button is pressed, the action runs.
    void ShowTips(const std::string& text, std::function<void()> newAction = {});
    void HideTips();
    /// Shows one of the boot texts, if anybody looks.
    static void Offer(const char* textKey, std::function<void()> action);

    /// Shows the text and goes on once the button has been pressed. Where nobody can press it, it throws the text.
    static engine::Routine Ask(std::string text);

protected:
    void OnCreate() override;

private:
    struct Parts;
    void Confirm();

    static inline engine::Handle<LoadTipsView> instance;
    std::shared_ptr<Parts> parts;
    std::function<void()> action;
    engine::Timer timer;
};

} // namespace drevan
