#pragma once

#include "engine/Handle.h"
#include "services/Base.h"
#include "stage/screen/Canvas.h"
#include "ui/PanelData.h"

#include <optional>
#include <string>
#include <vector>

namespace drevan {

/// The base class of the components that control panels. Receives the messages in `MessageList`.
class View : public Base, public engine::MessageView {
public:
    void OnMessage(const engine::Message&) override {}
    virtual void Init(PanelType panelType);
    /// Destroys the panel's object.
    virtual void Close();
    bool IsClosed() const { return isClosed; }

    engine::Handle<stage::Canvas> UIPanel; ///< the panel's canvas; null once the panel is closed
    PanelType PanleType = PanelType::None;
    engine::Handle<View> child;

protected:
    /// Returns the object with the panel's content, made from the component "Main" of its UI package.
    engine::SceneObject& Main() const;
    /// Returns the texts in a message: a single one, a list, or those in a script's table. If there are fewer than
    /// `least`, logs an error and returns none.
    static std::vector<std::string> ReadTexts(const engine::Message& message, size_t least);
    static std::optional<int> ReadNumber(const engine::Message& message);

    std::vector<std::string> MessageList;

private:
    bool isClosed = false;
};

} // namespace drevan
