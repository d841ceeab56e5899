/*
 * Manages the scene objects behind one footballer in a panel. Init looks up the parts of the body
 * once, so that they can later be switched and dressed through handles. The camera draws into
 * renderTexture, renderMaterial carries that texture, and GetImage makes the widget that displays
 * it. Reset prepares a model for its next use, while Destroy ends it.
 */
#include "presentation/PlayerModelInfo.h"

#include "engine/Scene.h"
#include "stage/screen/Widget.h"

namespace drevan {

using engine::SceneObject;

namespace {

void ShowPart(const PlayerHumanoidInfo::Place& part, bool on)
{
    if (part) part->Object().SetActive(on);
}

} // namespace

void PlayerHumanoidInfo::Init()
{
    animator = Object().GetComponent<stage::Animation>();
    for (const auto& [part, name] : {std::pair(&body, "body"),
                                     {&number, "number"},
                                     {&shirt, "shirt"},
                                     {&leader, "leader"},
                                     {&label01, "label01"},
                                     {&label03, "label03"},
                                     {&wrister, "wrister"},
                                     {&hand, "hand"},
                                     {&glove, "glove"}})
        if (SceneObject* object = Object().Find(name)) *part = &object->transform;
    // Relies on the places found by the loop above; a missing part leaves its mesh null.
    for (const auto& [mesh, part] :
         {std::pair(&bodyMesh, &body), {&handMesh, &hand}, {&numberMesh, &number}, {&shirtMesh, &shirt}})
        if (*part) *mesh = (*part)->Object().GetComponent<stage::MeshRenderer>();
    for (const Place* part : {&label01, &label03, &glove})
        ShowPart(*part, false);
}

void PlayerHumanoidInfo::Show(bool isGoalkeeper) const
{
    ShowPart(glove, isGoalkeeper);
    ShowPart(hand, !isGoalkeeper);
    ShowPart(wrister, false);
}

// Call it only while camera, texture and material exist, as IsWhole checks, because all three are
// needed to make an image.
stage::Image& PlayerModelInfo::GetImage()
{
    if (!image) {
        const auto [width, height] = renderTexture->Size();
        const engine::Vector2 size{float(width), float(height)};
        SceneObject& object = renderCamera->Object().GetScene().Create("Portrait");
        auto& widget = object.AddComponent<stage::Widget>(size);
        if (root) { // the card show fills the screen
            widget.size = {};
            widget.anchor = {0, 0};
            widget.anchorTo = {1, 1};
        }
        image = &object.AddComponent<stage::Image>(engine::Asset<stage::Sprite>::Make(
            renderMaterial, size, stage::Rect{{0, 0}, {1, 1}}, stage::Sprite::Border()));
    }
    return *image;
}

void PlayerModelInfo::Reset()
{
    // The camera needn't draw while the model waits; GetPlayerModel turns it on again.
    if (renderCamera) renderCamera->Object().SetActive(false);
    ForgetImage();
    IsDirtyClass::Reset();
}

/// Destroys the image, because a panel that kept it would show the next player, too.
void PlayerModelInfo::ForgetImage()
{
    if (image) image->Object().Destroy();
    image = {};
}

// Leaves the image alone, since Reset has already destroyed it for models in the pool. The card
// show is removed through its root instead.
void PlayerModelInfo::Destroy()
{
    if (renderCamera) renderCamera->Object().Destroy();
    if (room) room->Destroy();
}

} // namespace drevan
