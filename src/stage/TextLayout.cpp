#include "stage/TextLayout.h"

#include "stage/FieldText.h"

#include <algorithm>

namespace drevan::stage {

namespace {

/// True if the text starts with a Chinese punctuation mark that must not begin a line.
bool IsClosingMark(std::string_view text)
{
    constexpr const char* kMarks[] = {"。", "，", "、", "！", "？", "：", "；", "）", "”", "」"};
    return std::ranges::any_of(kMarks, [&](const char* mark) { return text.starts_with(mark); });
}

/// Removes the first word with the spaces behind it from the text and returns it. In scripts without spaces every
/// character counts as a word.
std::string_view TakeWord(std::string_view& text)
{
    // In UTF-8, Chinese and Japanese characters start with e3 to e9, and full-width punctuation with ef. Korean,
    // which has spaces, lies between the two.
    const auto isWide = [&](size_t at) {
        const auto byte = uint8_t(text[at]);
        return (byte >= 0xe3 && byte < 0xea) || byte == 0xef;
    };
    size_t end = 0;
    if (isWide(0)) {
        end = 3;
    } else {
        while (end < text.size() && text[end] != ' ' && !isWide(end))
            ++end;
    }
    while (end < text.size() && IsClosingMark(text.substr(end)))
        end += 3;
    while (end < text.size() && text[end] == ' ')
        ++end;
    const std::string_view word = text.substr(0, end);
    text.remove_prefix(std::min(end, text.size()));
    return word;
}

/// Splits a text at its colour tags, such as "[color=#ff0000]" and "[/color]".
class TaggedText {
public:
    TaggedText(std::string_view text, bool isPlain) : rest(text), isPlain(isPlain) {}

    /// Gets the next piece of text and its colours. Returns false at the end.
    bool Next(std::string_view& piece, TextLayout::Colours& own)
    {
        while (!rest.empty()) {
            if (!isPlain && ReadTag()) continue;
            const size_t end = isPlain ? rest.size() : std::min(rest.find('[', 1), rest.size());
            piece = rest.substr(0, end);
            rest.remove_prefix(end);
            own = colours.empty() ? TextLayout::Colours() : colours.back();
            return true;
        }
        return false;
    }

private:
    bool ReadTag()
    {
        constexpr std::string_view kStart = "[color=", kEnd = "[/color]";
        if (rest.starts_with(kEnd)) {
            if (!colours.empty()) colours.pop_back();
            rest.remove_prefix(kEnd.size());
            return true;
        }
        const size_t end = rest.find(']');
        if (!rest.starts_with(kStart) || end == rest.npos) return false;
        FieldWords words(rest.substr(kStart.size(), end - kStart.size()));
        TextLayout::Colours read;
        if (!TakeValue(words, read.upper)) return false;
        if (!TakeValue(words, read.lower)) read.lower = read.upper;
        colours.push_back(read);
        rest.remove_prefix(end + 1);
        return true;
    }

    std::string_view rest;
    const bool isPlain;
    std::vector<TextLayout::Colours> colours;
};

} // namespace

TextLayout::TextLayout(Lettering& lettering, std::string_view text, const Lettering::Look& look, float room,
                       bool isPlain)
{
    rows.emplace_back();
    TaggedText tagged(text, isPlain);
    Colours colours;
    for (std::string_view piece; tagged.Next(piece, colours);) {
        engine::TextFields lines(piece, '\n');
        bool isFirst = true;
        for (std::string_view line; lines.Next(line); isFirst = false) {
            if (!isFirst) rows.emplace_back();
            room > 0 ? AddBroken(lettering, line, look, colours, room) : AddRun(lettering, line, look, colours);
        }
    }
    for (const Row& row : rows)
        width = std::max(width, row.width);
}

void TextLayout::AddRun(Lettering& lettering, std::string_view words, const Lettering::Look& look,
                        const Colours& colours)
{
    if (words.empty()) return;
    Row& row = rows.back();
    Run run{lettering.Typeset(words, {look.font, look.size}), {}, row.width, colours};
    if (look.outline > 0) run.outline = lettering.Typeset(words, look);
    row.width += run.letters.width;
    row.runs.push_back(std::move(run));
}

void TextLayout::AddBroken(Lettering& lettering, std::string_view line, const Lettering::Look& look,
                           const Colours& colours, float room)
{
    const auto withoutTrailingSpaces = [](std::string_view words) {
        return words.substr(0, words.find_last_not_of(' ') + 1);
    };
    size_t start = 0, end = 0; // the part of `line` that fits into the current row
    for (std::string_view rest = line; !rest.empty();) {
        const size_t next = end + TakeWord(rest).size();
        const std::string_view longer = withoutTrailingSpaces(line.substr(start, next - start));
        const bool isRowEmpty = end == start && rows.back().runs.empty();
        if (!isRowEmpty && rows.back().width + lettering.Typeset(longer, {look.font, look.size}).width > room) {
            AddRun(lettering, withoutTrailingSpaces(line.substr(start, end - start)), look, colours);
            rows.emplace_back();
            start = end;
        }
        end = next;
    }
    AddRun(lettering, line.substr(start), look, colours);
}

} // namespace drevan::stage
