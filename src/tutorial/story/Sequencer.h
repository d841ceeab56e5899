#pragma once

#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Handle.h"
#include "stage/Label.h"
#include "tutorial/story/Conversation.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

class BindingItems;

/// Plays conversations on the parts of the screen that its object's BindingItems name. The letters of a line appear one
/// by one; a click shows the rest, and the next one continues.
class Sequencer : public engine::Component {
public:
    std::vector<engine::Asset<Conversation>> conversations;
    engine::Handle<engine::SceneObject> panel; ///< visible while somebody speaks
    engine::Handle<stage::Label> speaker;      ///< shows the speaker's name

    bool skips = false;               ///< the first click already continues
    int answerSeconds = 0;            ///< seconds after which the first answer is chosen, or 0
    std::function<void()> onContinue; ///< called at the end of a line
    std::function<void()> onEnd;      ///< called at the end of the conversation

    /// Starts the conversation with that title.
    void StartConversation(std::string_view title);
    /// Stops the conversation at once, without calling onEnd.
    void StopConversation();
    /// Begins the line with that id in the next frame.
    void GoTo(int line);
    /// Runs the commands of a sequence; see StoryCommand.
    void PlaySequence(std::string_view sequence);
    /// Sets a variable on which answers can depend.
    void SetVariable(const std::string& name, std::string value) { variables[name] = std::move(value); }
    Conversation::Continue ContinueMode() const;

    /// Does what a click of the user does: shows the rest of the line, or continues.
    void Click();

    static void Describe(auto& fields)
    {
        fields.Field("conversations", &Sequencer::conversations)
            .Field("panel", &Sequencer::panel)
            .Field("speaker", &Sequencer::speaker);
    }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    const Conversation::Line& Line() const { return conversation->lines[index]; }
    void Begin(size_t newIndex);
    /// Shows the whole line and its answers.
    void ShowRest();
    void ShowAnswers(const std::vector<Conversation::Answer>& answers);
    bool IsOffered(const Conversation::Answer& answer) const;
    /// Begins another line in the next frame; `to` is as in Conversation.
    void ContinueWith(int to);

    BindingItems* items = nullptr;
    engine::Asset<Conversation> conversation; ///< null if nobody speaks
    size_t index = 0;                         ///< of the current line
    std::optional<size_t> next;               ///< line for the next frame; lines.size() ends the conversation
    bool isLineShown = false;                 ///< all letters of the line are visible
    double seconds = 0;                       ///< since the line began, or since all its letters are visible
    std::vector<int> choices;                 ///< the lines that the offered answers lead to
    std::map<std::string, std::string, std::less<>> variables;
};

} // namespace drevan
