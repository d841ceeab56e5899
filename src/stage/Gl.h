#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace drevan::stage {

enum class GlKind { Texture, Buffer, VertexArray, Frame, RenderBuffer };

/// What the graphics driver keeps for one OpenGL context. Its objects can only be deleted while that is current, so
/// what nobody holds any more waits here.
class GlContext {
public:
    void DeleteUnused();
    /// How many objects there are.
    int Count() const { return count; }

private:
    friend class GlObject;
    std::vector<std::pair<GlKind, unsigned>> unused;
    int count = 0;
};

/// Owns an object of the graphics driver.
class GlObject {
public:
    GlObject() = default;
    GlObject(const std::shared_ptr<GlContext>& context, GlKind kind);
    GlObject(GlObject&& other) noexcept { *this = std::move(other); }
    GlObject& operator=(GlObject&& other) noexcept;
    ~GlObject();

    /// The driver's name for it; 0 for nothing.
    unsigned Id() const { return id; }
    bool Belongs(const std::shared_ptr<GlContext>& to) const { return id != 0 && context.lock() == to; }

private:
    std::weak_ptr<GlContext> context;
    GlKind kind = GlKind::Texture;
    unsigned id = 0;
};

} // namespace drevan::stage
