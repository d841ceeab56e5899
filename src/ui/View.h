#pragma once

#include "engine/Handle.h"
#include "services/Base.h"
#include "stage/screen/Canvas.h"
#include "ui/PanelData.h"

#include <optional>
#include <string>
#include <vector>

namespace drevan {

/// What a panel does. It lives on the panel's object and hears the messages in its list.
class View : public Base, public engine::MessageView {
public:
    void OnMessage(const engine::Message&) override {}
    virtual void Init(PanelType panelType);
    /// Its object goes with all that stands on it.
    virtual void Close();

    engine::Handle<stage::Canvas> UIPanel; ///< what it stands on; null once it is closed
    PanelType PanleType = PanelType::None;
    engine::Handle<View> child;

protected:
    /// What the panel shows: its UI package's component "Main".
    engine::SceneObject& Main() const;
    /// The texts that a message brings: one, a list, or those of a script's table. None, with an error line, when there
    /// are fewer than `least`.
    static std::vector<std::string> ReadTexts(const engine::Message& message, size_t least);
    static std::optional<int> ReadNumber(const engine::Message& message);

    std::vector<std::string> MessageList;
};

} // namespace drevan
