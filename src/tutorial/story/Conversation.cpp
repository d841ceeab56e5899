/*
 * Reads a conversation from XML and checks the links between its lines. The whole object is filled
 * first, so a `to` may point to a line further down.
 */
#include "tutorial/story/Conversation.h"

#include "stage/XmlFile.h"

#include <algorithm>

namespace drevan {

size_t Conversation::Find(int id) const { return size_t(std::ranges::find(lines, id, &Line::id) - lines.begin()); }

std::unique_ptr<Conversation> Conversation::Read(const engine::AssetFile& source)
{
    stage::XmlFile file(source);
    if (!file.Root()) return nullptr;
    auto conversation = std::make_unique<Conversation>();
    file.ReadFields(file.Root(), *conversation);

    const auto check = [&](pugi::xml_node at, int to) {
        if (to != kNext && to != kEnd && conversation->Find(to) == conversation->lines.size())
            file.Report(at, "there is no line {}", to);
    };
    for (size_t index = 0; const pugi::xml_node element : file.Root().children("Line")) {
        const Line& line = conversation->lines[index];
        if (line.id <= 0 || conversation->Find(line.id) != index)
            file.Report(element, "a line needs a unique id above 0");
        check(element, line.to);
        // Walks answers and elements in parallel, so both need the same order.
        auto answer = line.answers.begin();
        for (const pugi::xml_node child : element.children("Answer"))
            check(child, (answer++)->to);
        ++index;
    }
    return conversation;
}

} // namespace drevan
