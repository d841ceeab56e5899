#pragma once

#include "ui/View.h"

#include <array>
#include <functional>
#include <memory>

namespace drevan {

class MatchData;
enum class MatchEndType;

/// Ends a match with any score. Scripts get the same messages as after a real match.
class SceneBattleDebug : public View {
public:
    SceneBattleDebug();
    ~SceneBattleDebug() override;
    /// Handles "MatchEnd": a match that ends by itself gets the score that was entered here.
    void OnMessage(const engine::Message& message) override;

    void Finish();
    void ShowResult();

protected:
    void OnStart() override;
    void OnDestroy() override { Close(); }

private:
    struct Parts;
    /// Returns the numbers in the four upper fields: the goals of both sides, then the rating and the goals of a
    /// story's hero. Returns nothing, after logging an error, if one of them isn't a whole number.
    std::optional<std::array<int32_t, 4>> ReadScores() const;
    /// Pauses the match and calls `callback` with its data.
    void WithData(std::function<void(MatchData&)> callback) const;
    void End(MatchEndType type);

    std::unique_ptr<Parts> parts;
};

} // namespace drevan
