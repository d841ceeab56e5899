#pragma once

#include "engine/Asset.h"
#include "engine/Colour.h"
#include "engine/Vector2.h"
#include "engine/Vector3.h"
#include "stage/Material.h"
#include "stage/Renderer.h"

#include <random>
#include <vector>

namespace drevan::stage {

/// Many small pictures that come, fly and go: sparks, dust, rain. They fly where the object's y points. Of two numbers
/// each of them gets one between both.
class Particles : public Renderer {
public:
    engine::Asset<Material> material; ///< round sparks without one
    float rate = 10;                  ///< new ones a second
    int burst = 0;                    ///< new ones at once when it begins, and with each round
    float round = 1;                  ///< in seconds
    bool loops = true;                ///< goes on after its round
    bool starts = true;               ///< plays as soon as it can

    engine::Vector2 life{1, 1}; ///< in seconds
    engine::Vector2 speed{1, 1};
    engine::Vector2 size{0.1f, 0.1f};                      ///< in metres
    float endSize = 1;                                     ///< how many times as large they are when they go
    std::vector<engine::Colour> colours{{}, {1, 1, 1, 0}}; ///< from their first moment to their last
    float spread = 20;                                     ///< how far from y they may fly, in degrees
    float radius = 0;                                      ///< how far from the object they begin
    engine::Vector3 pull;                                  ///< in m/s², as gravity is
    bool follows = false;                                  ///< they move with the object when it moves

    /// From the start of its round, which begins with the next frame.
    void Play() { isPlaying = isNew = true; }
    /// Those that are there stay until they go by themselves.
    void Stop() { isPlaying = false; }
    void Emit(int count);
    bool IsPlaying() const { return isPlaying; }
    size_t Count() const { return particles.size(); }

    void Draw(DrawList& list) override;

    static void Describe(auto& fields)
    {
        fields.Field("material", &Particles::material)
            .Field("rate", &Particles::rate)
            .Field("burst", &Particles::burst)
            .Field("round", &Particles::round)
            .Field("loops", &Particles::loops)
            .Field("starts", &Particles::starts)
            .Field("life", &Particles::life)
            .Field("speed", &Particles::speed)
            .Field("size", &Particles::size)
            .Field("endSize", &Particles::endSize)
            .Field("colours", &Particles::colours)
            .Field("spread", &Particles::spread)
            .Field("radius", &Particles::radius)
            .Field("pull", &Particles::pull)
            .Field("follows", &Particles::follows);
    }

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    struct Particle {
        engine::Vector3 place, speed; ///< in the world or, when they follow the object, as it has them
        float age, life, size;
    };
    float Between(engine::Vector2 limits);

    std::vector<Particle> particles;
    std::minstd_rand random;
    bool isPlaying = false;
    bool isNew = false; ///< its round hasn't begun
    float time = 0;     ///< in its round
    float due = 0;      ///< how much of the next one has gathered
};

} // namespace drevan::stage
