#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace drevan::stage {

enum class GlKind { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer };

/// Keeps track of the driver objects of one OpenGL context. They can only be deleted while the context is current, so
/// those that are no longer owned are collected here until DeleteUnused is called.
class GlContext {
public:
    void DeleteUnused();
    /// Returns the number of objects that the driver keeps, including unused ones.
    int Count() const { return count; }

private:
    friend class GlObject;
    std::vector<std::pair<GlKind, unsigned>> unused;
    int count = 0;
};

/// Owns an OpenGL object, such as a texture or a buffer.
class GlObject {
public:
    GlObject() = default;
    GlObject(const std::shared_ptr<GlContext>& context, GlKind kind);
    GlObject(GlObject&& other) noexcept { *this = std::move(other); }
    GlObject& operator=(GlObject&& other) noexcept;
    ~GlObject();

    /// Returns the object's OpenGL name, or 0 if there is no object.
    unsigned Id() const { return id; }
    bool Belongs(const std::shared_ptr<GlContext>& to) const { return id != 0 && context.lock() == to; }

private:
    std::weak_ptr<GlContext> context;
    GlKind kind = GlKind::Texture;
    unsigned id = 0;
};

} // namespace drevan::stage
