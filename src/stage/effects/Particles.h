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

/// A particle system for sparks, dust, rain and the like. Particles fly in the direction of the object's y axis. Where
/// a setting has two numbers, each particle gets a random value between them.
class Particles : public Renderer {
public:
    engine::Asset<Material> material; ///< round sparks if empty
    float rate = 10;                  ///< new particles per second
    int burst = 0;                    ///< new particles at the start of every round
    float round = 1;                  ///< length of a round in seconds
    bool loops = true;                ///< starts another round after each one
    bool starts = true;               ///< plays as soon as it's enabled

    engine::Vector2 life{1, 1}; ///< in seconds
    engine::Vector2 speed{1, 1};
    engine::Vector2 size{0.1f, 0.1f};                      ///< in metres
    float endSize = 1;                                     ///< final size, relative to the first
    std::vector<engine::Colour> colours{{}, {1, 1, 1, 0}}; ///< colours over a particle's life
    float spread = 20;                                     ///< largest angle to the y axis, in degrees
    float radius = 0;                                      ///< start within this distance of the object, in metres
    engine::Vector3 pull;                                  ///< acceleration in m/s², such as gravity
    bool follows = false;                                  ///< particles move along with the object

    /// Starts a new round with the next OnLateFrame.
    void Play() { isPlaying = isNew = true; }
    /// Creates no more particles. Existing ones stay until the end of their life.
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
        engine::Vector3 position, velocity; ///< in the world or, if `follows` is set, in the object's local coordinates
        float age, life, size;
    };
    float Between(engine::Vector2 limits);

    std::vector<Particle> particles;
    std::minstd_rand random;
    bool isPlaying = false;
    bool isNew = false; ///< Play was called, but the round hasn't begun yet
    float time = 0;     ///< seconds since the start of the round
    float due = 0;      ///< fraction of the next particle that has built up
};

} // namespace drevan::stage
