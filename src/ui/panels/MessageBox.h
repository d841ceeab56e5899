#pragma once

#include "ui/View.h"

namespace drevan {

/// Shows the title and the text of each message "MessageBox" until the user presses its button.
class MessageBox : public View {
public:
    MessageBox() { MessageList = {"MessageBox"}; }

    void Init(PanelType panelType) override;
    void OnMessage(const engine::Message& message) override;
};

} // namespace drevan
