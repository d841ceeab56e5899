/*
 * Simulates particles on the CPU and draws them as squares that face the camera. OnLateFrame moves
 * the existing particles, removes those whose life is over and then runs the rounds, which create
 * new ones through Emit. Play and Stop merely set flags that OnLateFrame acts on, so particles
 * already in flight carry on after Stop.
 */
#include "stage/effects/Particles.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/DrawList.h"
#include "stage/motion/Ease.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace drevan::stage {

using engine::Vector3;

namespace {

const Material kSparks("Spark");
constexpr size_t kMax = 5000; ///< largest number of particles per object

engine::Colour ColourAt(const std::vector<engine::Colour>& colours, float age)
{
    if (colours.empty()) return {};
    // With three colours, an age of 0.25 gives place 0.5, halfway between the first and the
    // second.
    const float place = std::clamp(age, 0.0f, 1.0f) * float(colours.size() - 1);
    const size_t first = std::min(size_t(place), colours.size() - 1);
    return Mix(colours[first], colours[std::min(first + 1, colours.size() - 1)], place - float(first));
}

} // namespace

void Particles::OnEnable()
{
    Renderer::OnEnable();
    if (starts) Play();
}

void Particles::OnDisable()
{
    Renderer::OnDisable();
    particles.clear();
}

float Particles::Between(engine::Vector2 limits)
{
    return std::uniform_real_distribution(0.0f, 1.0f)(random) * (limits.y - limits.x) + limits.x;
}

void Particles::Emit(int count)
{
    const engine::Matrix& world = Object().transform.WorldMatrix();
    constexpr float kTurn = 2 * std::numbers::pi_v<float>;
    for (; count > 0 && particles.size() < kMax; --count) {
        // Directions are spread evenly over a spherical cap.
        const float up = Between({std::cos(spread / engine::kDegrees), 1}), around = Between({0, kTurn});
        // Rounding could make the difference slightly negative, and its root would be NaN.
        const float side = std::sqrt(std::max(1 - up * up, 0.0f));
        const Vector3 direction{side * std::cos(around), up, side * std::sin(around)};
        // The cube root fills the ball evenly: an eighth of the particles start within half the
        // radius, which holds an eighth of the volume. Without it they would crowd around the
        // centre.
        const float turn = Between({0, kTurn}), height = Between({-1, 1}), reach = radius * std::cbrt(Between({0, 1}));
        const float width = std::sqrt(1 - height * height);
        const Vector3 from = Vector3{width * std::cos(turn), height, width * std::sin(turn)} * reach;
        const Vector3 velocity = direction * Between(speed);
        const float lasts = Between(life), large = Between(size);
        // The space is chosen here once per particle, but Draw looks at `follows` again, so
        // changing it makes living particles jump.
        particles.push_back(
            {follows ? from : world * from, follows ? velocity : world.Direction(velocity), 0, lasts, large});
    }
}

void Particles::OnLateFrame()
{
    const float seconds = GetEngine().clock.FrameTime();
    for (Particle& particle : particles) {
        particle.age += seconds;
        particle.velocity = particle.velocity + pull * seconds;
        particle.position = particle.position + particle.velocity * seconds;
    }
    // The negated comparison also removes particles whose age or life is NaN.
    std::erase_if(particles, [](const Particle& particle) { return !(particle.age < particle.life); });

    if (!isPlaying) return;
    // The round begins here and not in Play, because objects from a pool are moved into position only after that call.
    if (std::exchange(isNew, false)) {
        time = due = 0;
        return Emit(burst);
    }
    time += seconds;
    // A rate of 10 at 60 frames per second adds a sixth per frame, so a particle appears about
    // every sixth frame. The limit keeps the conversion to int in range.
    due = std::min(due + rate * seconds, float(kMax));
    if (due >= 1) Emit(int(due));
    // Whole particles are dropped even if Emit had no room for them, so they aren't made up for
    // later.
    due -= std::floor(due);
    if (time < round) return;
    if (!loops) return Stop();
    // The excess time isn't carried over, so a long frame starts at most one new round.
    time = 0;
    Emit(burst);
}

void Particles::Draw(DrawList& list)
{
    if (particles.empty()) return;
    const engine::Matrix& world = Object().transform.WorldMatrix();
    const engine::Matrix view = list.view.fromWorld.Inverse();
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
    vertices.reserve(particles.size() * 4);
    for (const Particle& particle : particles) {
        // A particle with a life of 0 can still be drawn in the frame that creates it.
        const float age = particle.life > 0 ? particle.age / particle.life : 0;
        const float half = particle.size * Mix(1, endSize, age) / 2;
        const Vector3 middle = follows ? world * particle.position : particle.position;
        const Bytes4 colour = ToBytes(ColourAt(colours, age));
        const auto first = uint32_t(vertices.size());
        for (const auto& [x, y] : {std::pair(-1.0f, -1.0f), {1, -1}, {1, 1}, {-1, 1}})
            vertices.push_back(
                {middle + view.x * (x * half) + view.y * (y * half), {}, (x + 1) / 2, (1 - y) / 2, colour});
        triangles.insert(triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    list.Add(material ? *material : kSparks, vertices, triangles, world.origin);
}

} // namespace drevan::stage
