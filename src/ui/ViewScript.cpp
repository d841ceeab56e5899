/*
 * Makes View known to scripts as "Quorvel.View", on top of what Base offers. A script's name and
 * value are packed into one message before OnMessage gets them.
 */
#include "engine/Log.h"
#include "script/Class.h"
#include "stage/screen/Canvas.h"
#include "ui/View.h"

namespace drevan {

void RegisterView(script::State& state)
{
    script::Class<View>(state, "Quorvel.View")
        .Base<Base>()
        .Function("OnMessage",
                  [](View& view, const std::string& name, script::Value body) {
                      // OnMessage and Init are virtual, so a call from a script reaches the
                      // override of the actual panel.
                      view.OnMessage({name, std::move(body)});
                  })
        .Function("Init", &View::Init)
        .Function("Close", &View::Close)
        .Property(
            "UIPanel", [](const View& view) { return view.UIPanel.Get(); },
            [](View& view, stage::Canvas* panel) { view.UIPanel = panel; })
        .Field("PanleType", &View::PanleType);
}

} // namespace drevan
