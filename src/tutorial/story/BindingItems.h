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

    int notSkip = 0; ///< so often the next clicks only let the timeline go on
    Part continueButton;
    Part tips, skillTips; ///< above somebody: what he gains or loses, and what he can do
    Part arrow;           ///< bobs as long as the user can go on
    Part skipButton;
    Part block;                              ///< lies over the continue button
    Part voiceIcon;                          ///< while somebody is heard
    engine::Handle<stage::Widget> roleImage; ///< the picture of the actors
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

/// The component of that class, made when the object has none.
template <class T>
T& ComponentOf(engine::SceneObject& object)
{
    T* found = object.GetComponent<T>();
    return found ? *found : object.AddComponent<T>();
}

/// An object that a story's timeline acts on. The first of the stage is moved by the dialogue, the second speaks.
class TimeLineBindings : public engine::Component {
public:
    engine::Handle<engine::SceneObject> target;

    static void Describe(auto& fields) { fields.Field("target", &TimeLineBindings::target); }
};

} // namespace drevan
