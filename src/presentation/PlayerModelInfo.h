#pragma once

#include "engine/SceneObject.h"
#include "math/RecyclePool.h"
#include "presentation/PersonModel.h"
#include "stage/Camera.h"
#include "stage/MeshRenderer.h"
#include "stage/motion/Animation.h"
#include "stage/motion/Director.h"
#include "stage/screen/Image.h"

#include <array>
#include <string>

namespace drevan {

/// The parts of a portrait's body, found by their names. Parts that the template lacks are null.
class PlayerHumanoidInfo : public engine::Component {
public:
    using Place = engine::Handle<engine::Transform>;
    using Mesh = engine::Handle<stage::MeshRenderer>;

    engine::Handle<stage::Animation> animator;
    std::string controller; ///< name of the controller that the clips are from
    /// `leader` is the captain's armband.
    Place body, number, shirt, leader, label01, label03, wrister, hand, glove;
    Mesh bodyMesh, handMesh, numberMesh, shirtMesh;

    void Init();
    void Show(bool isGoalkeeper) const;
};

/// A footballer who is shown in a panel: a camera with a texture of its own, and a body on a turntable in front of it.
/// The card show is one, too, with a second player and a timeline.
class PlayerModelInfo : public IsDirtyClass {
public:
    using Place = engine::Handle<engine::Transform>;

    engine::Handle<engine::SceneObject> root; ///< top object of the card show, null for portraits
    engine::Handle<stage::Camera> renderCamera;
    Place rollGO; ///< holds body and head; turn it to turn the player
    engine::Handle<engine::SceneObject> oppPlayer;
    engine::Handle<stage::MeshRenderer> oppShirtMesh;
    Place light;
    engine::Handle<PlayerHumanoidInfo> humanoidInfo;
    Place headModel;
    engine::Handle<stage::Animation> headAnimator;
    std::string animTriggerName; ///< the current movement if PlayAnimatorSetTrigger started it
    engine::Colour skinColor;
    engine::Handle<stage::Image> image; ///< for a panel; destroyed when the model is given back
    engine::Asset<stage::Texture> renderTexture;
    engine::Asset<stage::Material> renderMaterial;
    Place lvUpEffect;
    std::array<Place, 5> cardEffects;
    engine::Handle<stage::Director> playableDirector;

    engine::Handle<engine::SceneObject> room; ///< holds the camera and the body, where no other camera looks
    PersonLook look;                          ///< what the player wears now

    /// True if everything needed to show the player still exists. Scripts or the end of a scene may have destroyed it.
    bool IsWhole() const
    {
        return renderCamera && rollGO && humanoidInfo && humanoidInfo->animator && renderTexture && renderMaterial;
    }
    /// Returns the image for a panel, and makes it if there is none.
    stage::Image& GetImage();
    void ForgetImage();
    void Reset() override;
    void Destroy();
};

} // namespace drevan
