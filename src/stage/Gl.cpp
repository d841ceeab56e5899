/*
 * Creates OpenGL objects and puts off their deletion: a destroyed owner only queues its name in
 * the context, and DeleteUnused frees the queue once the context is current.
 */
#include "stage/Gl.h"

#include <GLES3/gl3.h>

namespace drevan::stage {

void GlContext::DeleteUnused()
{
    for (const auto& [kind, id] : unused) {
        switch (kind) {
        case GlKind::Texture: glDeleteTextures(1, &id); break;
        case GlKind::Buffer: glDeleteBuffers(1, &id); break;
        case GlKind::VertexArray: glDeleteVertexArrays(1, &id); break;
        case GlKind::Framebuffer: glDeleteFramebuffers(1, &id); break;
        case GlKind::Renderbuffer: glDeleteRenderbuffers(1, &id); break;
        }
    }
    count -= int(unused.size());
    unused.clear();
}

GlObject::GlObject(const std::shared_ptr<GlContext>& context, GlKind kind) : context(context), kind(kind)
{
    switch (kind) {
    case GlKind::Texture: glGenTextures(1, &id); break;
    case GlKind::Buffer: glGenBuffers(1, &id); break;
    case GlKind::VertexArray: glGenVertexArrays(1, &id); break;
    case GlKind::Framebuffer: glGenFramebuffers(1, &id); break;
    case GlKind::Renderbuffer: glGenRenderbuffers(1, &id); break;
    }
    ++context->count;
}

GlObject& GlObject::operator=(GlObject&& other) noexcept
{
    // After the swap, other holds the old object and queues it when destroyed. The move
    // constructor starts from an empty object, so it leaves other with id 0.
    std::swap(context, other.context);
    std::swap(kind, other.kind);
    std::swap(id, other.id);
    return *this;
}

GlObject::~GlObject()
{
    if (id == 0) return;
    // An object may outlive its GlContext; then there is no queue left to join.
    if (const auto living = context.lock()) living->unused.emplace_back(kind, id);
}

} // namespace drevan::stage
