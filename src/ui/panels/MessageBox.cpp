/*
 * Stays hidden after Init until a message brings its texts, the first for the title and the second
 * for the body. The button only hides the panel, so the next message can fill and show it again.
 */
#include "ui/panels/MessageBox.h"

#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "ui/Layout.h"
#include "ui/ScreenOrder.h"

#include <fmt/core.h>

namespace drevan {

using stage::Label;

void MessageBox::Init(PanelType panelType)
{
    View::Init(panelType);
    UIPanel->order = ScreenOrder::kMessageBox;
    Layout(Main()).Get<stage::Button>("n2/n3").onClick = [this] { UIPanel->SetEnabled(false); };
    UIPanel->SetEnabled(false);
}

void MessageBox::OnMessage(const engine::Message& message)
{
    const std::vector<std::string> texts = ReadTexts(message, 2);
    // Without texts the box stays as it is.
    if (texts.empty() || !UIPanel) return;
    Layout box(Main());
    box.Get<Label>("n2/n9").text = fmt::format("[color=#cccccc,#808080]{}[/color]", texts[0]);
    box.Get<Label>("n2/n6").text = texts[1];
    UIPanel->SetEnabled(true);
}

} // namespace drevan
