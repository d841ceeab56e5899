#pragma once

#include "engine/Routine.h"
#include "engine/Timers.h"
#include "services/Base.h"
#include "ui/Layout.h"

#include <functional>
#include <optional>
#include <string>

namespace drevan {

/// The start-up's message box: a text and one button.
class LoadTipsView : public Base {
public:
    /// The message box, or null if there are no boot screens.
    static LoadTipsView* Instance() { return instance.Get(); }

    /// Shows a text. The action runs half a second after the button has been pressed.
    void ShowTips(const std::string& text, std::function<void()> newAction = {});
    void HideTips();
    /// Calls ShowTips with the text that has the given key, if there is a message box.
    static void TryShow(const char* textKey, std::function<void()> action);

    /// Shows a text and waits until the button has been pressed. Throws an error with the text if there is no message
    /// box.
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
