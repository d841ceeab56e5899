#pragma once

#include "ui/View.h"

#include <array>
#include <functional>
#include <memory>

namespace drevan {

class MatchData;
enum class MatchEndType;

/// Ends a match with any score, as if it had been played: the scripts are told the same.
class SceneBattleDebug : public View {
public:
    SceneBattleDebug();
    ~SceneBattleDebug() override;
    /// "MatchEnd": a match that ends by itself has the score that was written here.
    void OnMessage(const engine::Message& message) override;

    void Finish();
    void ShowResult();

protected:
    void OnStart() override;
    void OnDestroy() override { Close(); }

private:
    struct Parts;
    /// The numbers in the four upper fields; empty, with an error line, when one isn't whole.
    std::optional<std::array<int32_t, 4>> ReadScores() const;
    /// Does that with the data of the match while it stands still.
    void WithData(std::function<void(MatchData&)> use) const;
    void End(MatchEndType type);

    std::unique_ptr<Parts> parts;
};

} // namespace drevan
