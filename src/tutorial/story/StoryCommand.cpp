/*
 * Cuts a sequence into commands at semicolons, and the inside of each command into parameters at
 * commas, counting only separators outside brackets. A parameter can therefore hold a whole
 * sequence, which stays in one piece until it is read in its turn.
 */
#include "tutorial/story/StoryCommand.h"

namespace drevan {

namespace {

/// Returns the first position of the character outside brackets, or npos.
size_t FindOutside(std::string_view text, char wanted, size_t from = 0)
{
    for (int depth = 0; from < text.size(); ++from) {
        // The character is compared before the depth changes, so a closing bracket can itself be
        // searched for.
        if (depth == 0 && text[from] == wanted) return from;
        if (text[from] == '(') ++depth;
        if (text[from] == ')' && depth > 0) --depth;
    }
    return text.npos;
}

/// Removes and returns the text before the next separator.
std::string_view TakePart(std::string_view& rest, char separator)
{
    const size_t end = std::min(FindOutside(rest, separator), rest.size());
    const std::string_view part = rest.substr(0, end);
    rest.remove_prefix(std::min(end + 1, rest.size()));
    return engine::Trimmed(part);
}

} // namespace

std::vector<StoryCommand> StoryCommand::ReadAll(std::string_view sequence)
{
    std::vector<StoryCommand> commands;
    while (!sequence.empty()) {
        const std::string_view text = TakePart(sequence, ';');
        if (text.empty()) continue;
        const size_t open = text.find('(');
        // The bracket that closes the first one must be the last character. "A(1) B(2)" fails, as
        // that bracket is at 3 and the text ends at 8.
        if (open == text.npos || FindOutside(text, ')', open + 1) != text.size() - 1) {
            engine::Log::Error("\"{}\" isn't a valid story command", text);
            continue;
        }
        StoryCommand& command = commands.emplace_back();
        command.name = engine::Trimmed(text.substr(0, open));
        // Empty parameters between commas keep their place: "1,,2" gives three, while "A()" gives
        // none.
        for (std::string_view rest = text.substr(open + 1, text.size() - open - 2); !rest.empty();)
            command.parameters.emplace_back(TakePart(rest, ','));
    }
    return commands;
}

} // namespace drevan
