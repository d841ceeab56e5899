#pragma once

#include "driver/MatchWatcher.h"
#include "engine/Component.h"
#include "engine/Controller.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace drevan {

namespace engine {
class Scene;
}
class MatchData;
class MatchPlayer;
struct MatchResult;

/// What stands over the picture of a match: score and clock, what the referee says, help with the keys, the menu that
/// holds the match and, at its end, the result.
class MatchPanelView : public engine::Component, public engine::MessageView, public MatchWatcher {
public:
    explicit MatchPanelView(Launch& launch);
    ~MatchPanelView() override;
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
    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;

private:
    // The prefabs of these names
    struct MatchPanel;
    struct PauseMenu;

    void MakeMenus();
    void MakeKeyHelp();

    // What the match tells
    void Hear(const PhaseShown& shown);
    void ShowGoal(const GoalScored& goal, const MatchData& data);
    void ShowTeams(const MatchData& data);
    void ShowState(const Match& match);
    void ShowPlayer(const MatchPlayer* player);
    void Announce(const std::string& textKey, double seconds);
    void ShowTip(const std::string& textKey);

    void ShowPlayerEvent();
    void ReadKeys();
    void OpenMenu();
    void CloseMenu();
    void ShowResult();

    std::unique_ptr<MatchPanel> panel;
    std::unique_ptr<MatchResult> result;
    std::unique_ptr<PauseMenu> menu;
    MatchPhase announcedPhase = MatchPhase::PreMatch;
    bool isManual = true; ///< the user plays, not the computer
    bool hadFocus = true, hadRival = false;
    std::optional<double> overSince; ///< seconds since the start of the program
};

} // namespace drevan
