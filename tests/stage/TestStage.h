/*
 * Sets up a small scene that a test can fill and draw to a picture. The constructor supplies light
 * and resources, Add and AddGround place objects, and Render takes a picture through the engine's
 * Graphics. The references to components lead into the scene, so they mustn't be used after the
 * engine is gone.
 */
#pragma once

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "Folders.h"
#include "stage/Camera.h"
#include "stage/Graphics.h"
#include "stage/Light.h"
#include "stage/MeshBuilder.h"
#include "stage/MeshRenderer.h"

namespace drevan::stage {

/// An engine with the built-in resources, daylight and a camera that looks along z.
struct TestStage {
    TestStage()
    {
        engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
        engine.scene.Create("Sun").AddComponent<Light>().Object().transform.SetLocalRotation(
            engine::Quaternion::LookRotation({0.55f, -0.68f, 0.48f}));
    }
    /// Returns what the camera sees.
    engine::Picture Render(int width, int height)
    {
        // If no picture could be taken, the caller still gets one of the requested size.
        return engine.Get<Graphics>().TakePicture(width, height).value_or(engine::Picture(width, height));
    }
    template <class T, class... Args>
    T& Add(std::string name, engine::Vector3 position, Args&&... args)
    {
        engine::SceneObject& object = engine.scene.Create(std::move(name));
        // The position is set first, so that the component finds its object in place when it is
        // added.
        object.transform.SetLocalPosition(position);
        return object.AddComponent<T>(std::forward<Args>(args)...);
    }
    /// Adds grass for shadows to fall on.
    void AddGround()
    {
        MeshBuilder shapes;
        shapes.colour = {0.375f, 0.51f, 0.245f};
        shapes.AddFace({engine::Vector3{-50, 0, -50}, {50, 0, -50}, {50, 0, 50}, {-50, 0, 50}});
        const auto grass = engine::Asset<Material>::Make("Lit");
        grass->queue = Material::kGround;
        Add<MeshRenderer>("Ground", {}, shapes.Build(), std::vector{grass});
    }

    // This must stay above the camera, whose initializer uses it: members are initialized in the
    // order of their declaration.
    engine::Engine engine;
    Camera& camera = engine.scene.Create("Camera").AddComponent<Camera>();
};

} // namespace drevan::stage
