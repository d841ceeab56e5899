/*
 * Plays a conversation as a sequence of states that OnFrame advances. A line first reveals its
 * letters and then waits, with its answers if it has some, for a click, an answer or the end of a
 * delay. StartConversation, GoTo and ContinueWith only store a line in `next`; OnFrame takes it
 * out and lets Begin show it. While `next` is set, clicks and answers are ignored, so a line can't
 * be left twice. An index past the last line ends the conversation.
 */
#include "tutorial/story/Sequencer.h"

#include "engine/Engine.h"
#include "services/LTLocalization.h"
#include "services/Util.h"
#include "stage/screen/Button.h"
#include "tutorial/story/BindingItems.h"
#include "tutorial/story/StoryCommand.h"

#include <algorithm>

namespace drevan {

using engine::SceneObject;

namespace {

// At this speed a line of 90 letters takes two seconds.
constexpr double kLettersPerSecond = 45;
constexpr double kSecondsPerLine = 3; ///< in conversations that continue by themselves

void Show(const engine::Handle<SceneObject>& part, bool on)
{
    if (part) part->SetActive(on);
}

} // namespace

void Sequencer::OnCreate()
{
    items = &ComponentOf<BindingItems>(Object());
    if (auto* button = items->continueButton ? items->continueButton->GetComponent<stage::Button>() : nullptr)
        button->onClick = [this] { Click(); };
    // This hides the parts until a conversation starts. It has to follow the assignment of
    // `items`, which StopConversation reads.
    StopConversation();
}

void Sequencer::StartConversation(std::string_view title)
{
    // Empty entries are skipped, and of several conversations with the same title the first is
    // taken. If there is none, a running conversation goes on unchanged.
    const auto found =
        std::ranges::find_if(conversations, [&](const auto& known) { return known && known->title == title; });
    if (found == conversations.end()) return engine::Log::Error("There is no conversation named {}", title);
    conversation = *found;
    next = 0;
}

void Sequencer::StopConversation()
{
    conversation = {};
    // A line that was waiting for the next frame must not begin any more. The variables are kept,
    // so later conversations can still depend on them.
    next.reset();
    choices.clear();
    for (const auto& part : {panel, items->menuPanel, items->arrow, items->continueButton})
        Show(part, false);
}

void Sequencer::GoTo(int line)
{
    if (!conversation) return;
    // Find returns the number of lines for an unknown id. Here that is an error and the current
    // line stays, whereas in ContinueWith the same result ends the conversation.
    const size_t found = conversation->Find(line);
    if (found == conversation->lines.size())
        engine::Log::Error("{} has no line {}", conversation->title, line);
    else
        next = found;
}

Conversation::Continue Sequencer::ContinueMode() const
{
    return conversation ? conversation->continues : Conversation::Continue::Always;
}

void Sequencer::PlaySequence(std::string_view sequence)
{
    for (const StoryCommand& command : StoryCommand::ReadAll(sequence))
        command.Run(Object().GetScene());
}

void Sequencer::OnFrame()
{
    // This comes first because everything below reads the current line from the conversation.
    if (conversation.IsUnloaded()) StopConversation(); // its package has been unloaded
    // `next` is emptied before Begin runs, since a command of the new line may set it again. That
    // line then waits for the following frame.
    if (next) Begin(*std::exchange(next, {}));
    if (!conversation || next) return;

    seconds += GetEngine().clock.FrameTime();
    if (!isLineShown) {
        stage::Label* text = items->subtitleText.Get();
        // The number of letters follows from the time, not from the number of frames: after 0.5
        // seconds it is int(22.5) = 22.
        if (text) text->letters = int(seconds * kLettersPerSecond);
        if (!text || text->letters >= text->LetterCount()) ShowRest();
    } else if (!choices.empty()) {
        // ShowRest has set `seconds` back to 0, so the user's time to answer doesn't include the
        // time in which the letters appeared.
        if (answerSeconds > 0 && seconds >= answerSeconds) ContinueWith(choices[0]);
    } else if (ContinueMode() == Conversation::Continue::Never && seconds >= kSecondsPerLine) {
        ContinueWith(Line().to);
    }
}

void Sequencer::Begin(size_t newIndex)
{
    if (newIndex >= conversation->lines.size()) {
        // Stopping before the call lets onEnd start another conversation, which would otherwise be
        // cleared at once.
        StopConversation();
        if (onEnd) onEnd();
        return;
    }
    index = newIndex;
    isLineShown = false;
    seconds = 0;
    choices.clear();
    // An empty key isn't looked up, so a line without an actor gets an empty name; "Coach" is
    // looked up as "Actor_Coach".
    const auto text = [](const std::string& key) { return key.empty() ? key : LTLocalization::GetText(key); };
    const std::string& actor = Line().actor;
    if (speaker) speaker->text = text(actor.empty() ? actor : "Actor_" + actor);
    if (items->subtitleText) {
        items->subtitleText->text = text(Line().text);
        items->subtitleText->letters = 0;
    }
    Show(panel, !Line().text.empty());
    Show(items->continueButton, ContinueMode() != Conversation::Continue::Never);
    Show(items->menuPanel, false);
    Show(items->arrow, false);
    // The sequence is copied because the text belongs to the conversation, which a command may
    // release. For the same reason nothing after this call may use the current line.
    PlaySequence(std::string(Line().sequence)); // the commands may end the conversation
}

void Sequencer::ShowRest()
{
    isLineShown = true;
    seconds = 0;
    if (items->subtitleText) items->subtitleText->letters = -1;
    // This fills `choices`, on which the next step depends: with answers on offer, only an answer
    // leads on.
    ShowAnswers(Line().answers);
    const bool canContinue = choices.empty() && ContinueMode() != Conversation::Continue::Never;
    Show(items->continueButton, canContinue);
    Show(items->arrow, canContinue);
}

/// Shows the answers on the last buttons, so that they are always at the bottom.
void Sequencer::ShowAnswers(const std::vector<Conversation::Answer>& answers)
{
    // Without a menu `choices` stays empty, and the line continues as if it had no answers.
    if (answers.empty() || !items->menuPanel) return;
    items->menuPanel->SetActive(true);
    const std::vector<stage::Button*> buttons = items->menuPanel->GetComponentsBelow<stage::Button>();
    std::vector<const Conversation::Answer*> offered;
    for (const Conversation::Answer& answer : answers)
        if (IsOffered(answer)) offered.push_back(&answer);
    if (offered.size() > buttons.size())
        engine::Log::Error("{}: line {} has more answers than there are buttons", conversation->title, Line().id);
    offered.resize(std::min(offered.size(), buttons.size()));
    // With five buttons and two answers, `first` is 3: buttons 0 to 2 are hidden, and 3 and 4 get
    // answers 0 and 1.
    for (size_t i = 0, first = buttons.size() - offered.size(); i < buttons.size(); ++i) {
        buttons[i]->Object().SetActive(i >= first);
        if (i < first) continue;
        const Conversation::Answer& answer = *offered[i - first];
        buttons[i]->title = LTLocalization::GetText(answer.text);
        // The target is copied, so the button doesn't depend on the answer's lifetime.
        buttons[i]->onClick = [this, to = answer.to] { ContinueWith(to); };
        choices.push_back(answer.to);
    }
}

bool Sequencer::IsOffered(const Conversation::Answer& answer) const
{
    // A condition such as "mood=good" compares a variable with a text. A variable that was never
    // set counts as empty, so "mood=" holds for it. Without "=" the answer is always offered.
    const size_t equals = answer.when.find('=');
    if (equals == std::string::npos) return true;
    const auto variable = variables.find(std::string_view(answer.when).substr(0, equals));
    return (variable == variables.end() ? "" : variable->second) == answer.when.substr(equals + 1);
}

void Sequencer::Click()
{
    if (!conversation || next) return;
    // This has to be read before ShowRest, which sets isLineShown.
    const bool continues = isLineShown || skips;
    if (!isLineShown) ShowRest();
    if (continues && choices.empty()) ContinueWith(Line().to);
}

void Sequencer::ContinueWith(int to)
{
    if (!conversation || next) return;
    // After the last line, index + 1 equals the number of lines, which Begin takes as the end.
    next = to == Conversation::kNext ? index + 1 : conversation->Find(to);
    if (onContinue) onContinue(); // this may set another line
}

} // namespace drevan
