#pragma once

namespace drevan::engine {

/// A place or size on a screen or picture.
struct Vector2 {
    float x = 0;
    float y = 0;

    friend constexpr bool operator==(Vector2, Vector2) = default;
    friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vector2 operator*(Vector2 a, float s) { return {a.x * s, a.y * s}; }
    /// Multiplies component by component.
    friend constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
};

} // namespace drevan::engine
