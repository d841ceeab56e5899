/*
 * Flattens the visible part of a tree into lines and shows them through the List on the same
 * object. The list addresses lines by index, so Refresh rebuilds them before it gives the list a
 * new count.
 */
#include "stage/screen/Tree.h"

#include "engine/SceneObject.h"
#include "stage/screen/List.h"

namespace drevan::stage {

void Tree::OnStart()
{
    auto* list = Object().GetComponent<List>();
    if (!list) return;
    list->onShow = [this](int index, engine::SceneObject& object) {
        // The copy stays usable even if onShow calls Refresh, which clears the lines.
        const Line line = lines[size_t(index)];
        engine::Transform& place = object.transform;
        // At an indent of 24, a node at depth 2 moves 48 units to the right.
        place.SetLocalPosition(place.LocalPosition() + engine::Vector3{float(line.depth) * indent, 0, 0});
        CallIfSet(onShow, *line.node, object);
    };
    list->onClickItem = [this](int index) { Click(index); };
    Refresh();
}

void Tree::Refresh()
{
    lines.clear();
    AddLines(nodes, 0);
    auto* list = Object().GetComponent<List>();
    if (!list) return;
    list->count = int(lines.size());
    list->Refresh();
}

void Tree::AddLines(std::vector<Node>& from, int depth)
{
    for (Node& node : from) {
        lines.push_back({&node, depth});
        if (node.isOpen) AddLines(node.nodes, depth + 1);
    }
}

void Tree::Click(int index)
{
    // Refresh rebuilds only the lines, which point into the tree itself, so this reference is
    // still valid for the callback below.
    Node& node = *lines[size_t(index)].node;
    if (!node.nodes.empty()) {
        node.isOpen = !node.isOpen;
        Refresh();
    }
    CallIfSet(onClickNode, node);
}

} // namespace drevan::stage
