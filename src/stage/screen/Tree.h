#pragma once

#include "engine/Component.h"

#include <functional>
#include <string>
#include <vector>

namespace drevan::engine {
class SceneObject;
}

namespace drevan::stage {

/// Shows a tree of nodes in the List of its object. A click opens or closes a node that has children.
class Tree : public engine::Component {
public:
    struct Node {
        std::string text;
        std::vector<Node> nodes;
        bool isOpen = false;
    };
    std::vector<Node> nodes; ///< changes only show after Refresh
    float indent = 24;       ///< indent of each level, in canvas units

    std::function<void(const Node&, engine::SceneObject&)> onShow; ///< fills a list item with a node's content
    std::function<void(const Node&)> onClickNode;

    void Refresh();

    static void Describe(auto& fields) { fields.Field("indent", &Tree::indent); }

protected:
    void OnStart() override;

private:
    struct Line {
        Node* node;
        int depth;
    };
    void AddLines(std::vector<Node>& from, int depth);
    void Click(int index);

    std::vector<Line> lines; ///< visible nodes, from top to bottom
};

} // namespace drevan::stage
