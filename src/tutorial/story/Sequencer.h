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

/// Plays conversations with the BindingItems of its object: letters appear one by one, a click shows the rest and the
/// next one goes on.
class Sequencer : public engine::Component {
public:
    std::vector<engine::Asset<Conversation>> conversations;
    engine::Handle<engine::SceneObject> panel; ///< there while somebody speaks
    engine::Handle<stage::Label> speaker;      ///< shows his name

    bool skips = false;               ///< the first click goes on already
    int timeOut = 0;                  ///< seconds after which the first answer counts; 0 for never
    std::function<void()> onContinue; ///< a line is over
    std::function<void()> onEnd;      ///< the conversation is

    /// By its title, from the first line on.
    void StartConversation(std::string_view title);
    /// At once, and nobody is told.
    void StopConversation();
    /// The line with that id begins with the next frame.
    void GoTo(int line);
    /// Runs commands.
    void PlaySequence(std::string_view sequence);
    /// Answers may ask for it.
    void SetVariable(const std::string& name, std::string value) { variables[name] = std::move(value); }
    Conversation::Continue ContinueMode() const;

    /// What a person's click does.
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
    const Conversation::Line& Line() const { return conversation->lines[place]; }
    void Begin(size_t newPlace);
    /// The line is all there: now it can be answered.
    void ShowRest();
    void Offer(const std::vector<Conversation::Answer>& answers);
    bool IsOffered(const Conversation::Answer& answer) const;
    void GoOn(int to);

    BindingItems* items = nullptr;
    engine::Asset<Conversation> conversation; ///< none when nobody speaks
    size_t place = 0;                         ///< of the line
    std::optional<size_t> next;               ///< behind the last one is the end
    bool isWhole = false;
    double seconds = 0;       ///< since the line began, or was whole
    std::vector<int> choices; ///< where the answers lead that the user can give
    std::map<std::string, std::string, std::less<>> variables;
};

} // namespace drevan
