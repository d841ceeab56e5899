#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"
#include "stage/screen/Button.h"

#include <cstdint>
#include <vector>

namespace drevan {

class DialogueHelper;

/// A card in a story on which the user picks one of several options with the buttons "Option0", "Option1" and so on.
/// The choice is passed to the story's script table, and the card disappears. The button "Return" does the same as
/// `title`.
class ChoiceCardHelper : public engine::Component {
public:
    engine::Handle<stage::Button> title;
    engine::Handle<DialogueHelper> dialogueHelper;
    std::vector<int32_t> storyID, playerID; ///< what each option passes to the script table

    void Select(int option);
    void Return() const;

    static void Describe(auto& fields)
    {
        fields.Field("title", &ChoiceCardHelper::title)
            .Field("storyID", &ChoiceCardHelper::storyID)
            .Field("playerID", &ChoiceCardHelper::playerID);
    }

protected:
    void OnCreate() override;
};

} // namespace drevan
