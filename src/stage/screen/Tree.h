#pragma once

#include "engine/Component.h"

#include <functional>
#include <string>
#include <vector>

namespace drevan::engine {
class SceneObject;
}

namespace drevan::stage {

/// Fills the List of its object with nodes below each other. A click opens and closes those that have some of their
/// own.
class Tree : public engine::Component {
public:
    struct Node {
        std::string text;
        std::vector<Node> nodes;
        bool isOpen = false;
    };
    std::vector<Node> nodes; ///< Refresh shows their changes
    float indent = 24;       ///< of what lies in a node, in units

    std::function<void(const Node&, engine::SceneObject&)> onShow; ///< fills an item of the list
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

    std::vector<Line> lines; ///< what is seen, from top to bottom
};

} // namespace drevan::stage
