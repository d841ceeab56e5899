#pragma once

#include "engine/Component.h"
#include "engine/Controller.h"
#include "match/Outbox.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace drevan {

namespace engine {
class Scene;
}
class Launch;
class Match;
class Notice;

/// What stands over the picture of a match: score and clock, what the referee says, help with the keys, the menu that
/// holds the match and, at its end, the result.
class MatchPanelView : public engine::Component, public engine::MessageView {
public:
    explicit MatchPanelView(Launch& launch) : launch(launch) {}
    /// Puts it over all pictures. Null, with an error line, when the UI packages "Common" and "Match" aren't there.
    static MatchPanelView* Create(engine::Scene& scene, Launch& launch);

    // What the user asks for
    std::function<void()> onNewMatch, onLeave;
    /// Twelve texts for the result, as the MatchDataManager has them.
    std::function<std::vector<std::string>()> getFigures;

protected:
    void OnCreate() override;
    void OnFrame() override;
    /// "ShowWaitRival" and "ShowSettingTips".
    void OnMessage(const engine::Message& message) override;

private:
    /// What is copied at each hand-over.
    struct Shown {
        std::string time;
        bool isManual = true;    ///< the user plays, not the computer
        bool hasRestart = false; ///< all wait for his kick
        PlayerIndex player = kNobody;
        float stamina = 0; ///< of that player, up to 1
    };

    void MakePanel();
    void MakeMenus();
    void MakeKeyHelp();

    void Take(const Match& match);
    void Hear(const OutboxEntry& entry);
    void Hear(const PhaseShown& shownPhase);
    void OnGoal(const GoalScored& goal);
    void ShowPlayerEvent();
    void Announce(const std::string& text, double seconds);
    void ShowTip(const std::string& textKey);

    void ReadKeys();
    void ShowState();
    void ShowPlayer();
    void OpenMenu();
    void CloseMenu();
    void ShowResult();

    Launch& launch;
    Shown shown;
    engine::SceneObject *panel = nullptr, *menu = nullptr, *result = nullptr;
    Notice *announcement = nullptr, *tip = nullptr, *playerEvent = nullptr, *goalBanner = nullptr;
    std::deque<PlayerEvent> playerEvents; ///< wait until the one before has gone
    MatchPhase announcedPhase = MatchPhase::PreMatch;
    bool hadFocus = true, hadRival = false;
    std::optional<double> overSince; ///< seconds since the start of the program
};

} // namespace drevan
