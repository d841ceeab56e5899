#pragma once

#include "driver/MatchWatcher.h"
#include "hud/MatchPanelView.h"
#include "ui/Layout.h"
#include "ui/Notice.h"

namespace drevan {

namespace engine {
class Engine;
}

/// A region of the match screen: a prefab on one of the screen's roots, which its class fills from the match. To add a
/// region, write a class like this and add it in MatchPanelView::OnCreate:
///
///     class Radar : public MatchRegion {
///     public:
///         explicit Radar(MatchPanelView& view) : MatchRegion(view, MatchRoot::Play, "ui://Match/Radar") { Watch(); }
///
///     private:
///         void OnHandOver(Match& match) override;
///         stage::Image& ball = Get<stage::Image>("ball");
///     };
class MatchRegion : public MatchWatcher, public Layout {
public:
    /// Called every frame, even while the region's root is hidden.
    virtual void OnFrame() {}

protected:
    MatchRegion(MatchPanelView& view, MatchRoot root, std::string_view prefab)
        : MatchWatcher(view.GetLaunch()), Layout(view.Root(root), prefab), view(view)
    {
    }
    engine::Engine& GetEngine() const { return view.GetEngine(); }
    /// Turns a part of the prefab into a notice, which can be shown for some seconds.
    Notice& MakeNotice(const char* part) { return GetObject(part).AddComponent<Notice>(); }

    MatchPanelView& view;
};

} // namespace drevan
