#pragma once

#include "ui/View.h"

namespace drevan {

/// Shows the title and the text that the message "MessageBox" brings, until its button is pressed.
class MessageBox : public View {
public:
    MessageBox() { MessageList = {"MessageBox"}; }

    void Init(PanelType panelType) override;
    void OnMessage(const engine::Message& message) override;
};

} // namespace drevan
