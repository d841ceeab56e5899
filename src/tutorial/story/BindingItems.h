#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"
#include "engine/SceneObject.h"
#include "stage/Camera.h"
#include "stage/Label.h"
#include "stage/screen/Widget.h"

namespace drevan {

/// The parts of a story's screen. Each may be missing.
class BindingItems : public engine::Component {
public:
    using Part = engine::Handle<engine::SceneObject>;

    int notSkip = 0; ///< how many of the next clicks don't skip ahead in the timeline
    Part continueButton;
    Part tips, skillTips; ///< above an actor: what he gains or loses, and one of his skills
    Part arrow;           ///< bobs while the user can continue
    Part skipButton;
    Part block;                              ///< covers the continue button
    Part voiceIcon;                          ///< visible while speech is heard
    engine::Handle<stage::Widget> roleImage; ///< shows what playerCamera films
    engine::Handle<stage::Widget> blurPanel;
    Part menuPanel; ///< with a button for each answer
    engine::Handle<stage::Label> subtitleText;
    engine::Handle<stage::Camera> playerCamera; ///< films the actors

    static void Describe(auto& fields)
    {
        fields.Field("notSkip", &BindingItems::notSkip)
            .Field("continueButton", &BindingItems::continueButton)
            .Field("tips", &BindingItems::tips)
            .Field("skillTips", &BindingItems::skillTips)
            .Field("arrow", &BindingItems::arrow)
            .Field("skipButton", &BindingItems::skipButton)
            .Field("block", &BindingItems::block)
            .Field("voiceIcon", &BindingItems::voiceIcon)
            .Field("roleImage", &BindingItems::roleImage)
            .Field("blurPanel", &BindingItems::blurPanel)
            .Field("menuPanel", &BindingItems::menuPanel)
            .Field("subtitleText", &BindingItems::subtitleText)
            .Field("playerCamera", &BindingItems::playerCamera);
    }
};

/// Returns the object's component of this class, and adds one if there is none.
template <class T>
T& ComponentOf(engine::SceneObject& object)
{
    T* found = object.GetComponent<T>();
    return found ? *found : object.AddComponent<T>();
}

/// An object that a story's timeline acts on. A stage has two of them: the first is moved by the dialogue's animations,
/// and the second plays its speech.
class TimeLineBindings : public engine::Component {
public:
    engine::Handle<engine::SceneObject> target;

    static void Describe(auto& fields) { fields.Field("target", &TimeLineBindings::target); }
};

} // namespace drevan
