/*
 * Renders draw lists with OpenGL ES 3 into a frame of its own or into textures. Begin comes first,
 * as it makes the frame's buffers; DrawInto then chooses the target, UseMultisampling may follow
 * it for a texture, and Finish completes the texture before the next one is chosen. Draw sorts the
 * items of a list, merges neighbours into batches, uploads their data at once and issues one call
 * per batch. Show and Read take the finished frame. `target`, `part` and `multisampled` carry the
 * current destination between these calls.
 */
#include "stage/Drawing.h"

#include "stage/Shader.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstring>
#include <GLES3/gl3.h>
#include <tuple>
#include <unordered_map>

namespace drevan::stage {

namespace {

constexpr GLuint kView = 0; // binding points of the uniform blocks, as in Shader.cpp
constexpr GLuint kTransforms = 1;
// At 48 bytes each they take 16320 bytes, which fits into the 16384 that OpenGL ES 3 guarantees
// for a uniform block.
constexpr uint32_t kMaxTransforms = 340; // transforms in the uniform block "Transforms"

/// A transform as the shaders read it: three rows of a matrix.
using Rows = std::array<float, 12>;
// The matrix is stored by columns, so this transposes it. The last row is left out, as it's the
// same for all of these transforms.
constexpr Rows ToRows(const engine::Matrix& m)
{
    return {m.x.x, m.y.x, m.z.x, m.origin.x, m.x.y, m.y.y, m.z.y, m.origin.y, m.x.z, m.y.z, m.z.z, m.origin.z};
}

// Replaces the whole content and leaves the buffer bound. An element array buffer gets attached to
// the vertex array bound at that moment, so callers must bind the right one first.
template <class T>
void Fill(GLenum target, const GlObject& buffer, std::span<const T> content, GLenum usage)
{
    glBindBuffer(target, buffer.Id());
    glBufferData(target, GLsizeiptr(content.size_bytes()), content.data(), usage);
}

/// Describes the layout of Vertex to the bound vertex array, for the bound buffer.
void DescribeVertices()
{
    const struct {
        GLint size;
        GLenum type;
        size_t offset;
    } parts[] = {{3, GL_FLOAT, offsetof(Vertex, position)},
                 {3, GL_FLOAT, offsetof(Vertex, normal)},
                 {2, GL_FLOAT, offsetof(Vertex, u)},
                 {4, GL_UNSIGNED_BYTE, offsetof(Vertex, colour)},
                 {4, GL_UNSIGNED_BYTE, offsetof(Vertex, bones)},
                 {4, GL_UNSIGNED_BYTE, offsetof(Vertex, weights)}};
    // The position in the table is the attribute's location, so the order has to match the
    // shaders' inputs.
    for (GLuint i = 0; i < std::size(parts); ++i) {
        const auto* offset = reinterpret_cast<const void*>(parts[i].offset);
        glEnableVertexAttribArray(i);
        // Bones are indices and must reach the shader as integers. The other bytes are scaled to 0
        // to 1, so a colour of 255 arrives as 1.
        if (parts[i].offset == offsetof(Vertex, bones))
            glVertexAttribIPointer(i, parts[i].size, parts[i].type, sizeof(Vertex), offset);
        else
            glVertexAttribPointer(i, parts[i].size, parts[i].type, GL_TRUE, sizeof(Vertex), offset);
    }
}

/// Copies the colours of a framebuffer into another one of the same size.
void Copy(GLuint from, GLuint to, std::pair<int, int> size)
{
    // Both rectangles are the same, as OpenGL ES requires when samples are resolved. The two
    // framebuffers stay bound afterwards.
    const auto [width, height] = size;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void Switch(GLenum capability, bool isOn) { isOn ? glEnable(capability) : glDisable(capability); }

// Sets every part of the state, so nothing is left over from the item drawn before.
void Apply(const ShaderState& state)
{
    using Blend = ShaderState::Blend;
    Switch(GL_BLEND, state.blend != Blend::None);
    // With alpha 0.25, normal blending gives 0.25 of the new colour plus 0.75 of the old one.
    // `Multiplied` takes the new colour as it is, and `Add` keeps all of the old one. The last two
    // factors leave the alpha of the target unchanged.
    glBlendFuncSeparate(state.blend == Blend::Multiplied ? GL_ONE : GL_SRC_ALPHA,
                        state.blend == Blend::Add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
    // OpenGL writes depths only while the depth test is on. For states that write without reading,
    // it's on but lets everything pass.
    Switch(GL_DEPTH_TEST, state.readsDepth || state.writesDepth);
    glDepthFunc(state.readsDepth ? GL_LEQUAL : GL_ALWAYS);
    glDepthMask(state.writesDepth);
    Switch(GL_CULL_FACE, !state.hasTwoSides);
    Switch(GL_STENCIL_TEST, state.coversOnce);
    // Draws a pixel only where the stencil is still 0 and then raises it, so overlapping triangles
    // cover each pixel once until the stencil is cleared.
    glStencilFunc(GL_EQUAL, 0, 255);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
}

} // namespace

/// An item of a draw list, with everything that determines its place in the drawing order.
struct Drawing::SortedItem {
    // Points into the draw list, which must not change while it's being drawn.
    const DrawList::Item* item;
    const Shader* shader;
    ShaderState state;
    float distance; ///< from the camera; 0 if the drawing order doesn't depend on it
    uint32_t material, mesh;

    // The distance is negated to put the farthest first: 10 comes before 3. Material and mesh come
    // after it, to make items that can share a call neighbours.
    auto Order() const { return std::tuple(item->layer, state.queue, -distance, material, mesh, item->isInSun); }
    /// True if both items can be drawn with one call.
    bool Matches(const SortedItem& other) const
    {
        // Instances of a mesh share one number of transforms per instance, so their counts must be
        // equal. Plain triangles are merely strung together and can have different counts.
        return item->layer == other.item->layer && material == other.material && mesh == other.mesh &&
               item->isInSun == other.item->isInSun && (!item->mesh || item->count == other.item->count);
    }
};

/// Items that are drawn with one call.
struct Drawing::Batch {
    // Points into the sorted items, which have to outlive the batches.
    const SortedItem* first;
    uint32_t count; ///< number of instances or, without a mesh, of vertex indices
    /// In bytes: where the transforms of the batch start in their buffer or, without a mesh, its vertex indices.
    uintptr_t offset;
};

Drawing::Drawing(const engine::Resources& resources)
    : resources(resources), viewBuffer(context, GlKind::Buffer), transformBuffer(context, GlKind::Buffer),
      vertexArray(context, GlKind::VertexArray), vertexBuffer(context, GlKind::Buffer),
      triangleBuffer(context, GlKind::Buffer), white(engine::Picture(1, 1))
{
    // One opaque white pixel, used wherever a material has no texture or its texture can't be
    // read.
    std::memset(white.Edit().Pixel(0, 0), 255, 4);
    // The vertex array records the element buffer and the layout, so it has to be bound before
    // them. Later frames merely refill the buffers.
    glBindVertexArray(vertexArray.Id());
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer.Id());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, triangleBuffer.Id());
    DescribeVertices();
}

Drawing::~Drawing() = default;

int Drawing::SupportedSamples(int wanted)
{
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    // Returns 0 for no multisampling: 1 gives 0, and 8 gives 4 if the device supports no more than
    // 4.
    return wanted < 2 ? 0 : std::min(wanted, most);
}

// With 0 samples, the same calls make ordinary buffers. The new framebuffer stays bound, so
// callers have to bind their own target afterwards.
Drawing::Framebuffer Drawing::MakeFramebuffer(std::pair<int, int> size, int frameSamples) const
{
    Framebuffer made{{context, GlKind::Framebuffer}, {context, GlKind::Renderbuffer}, {context, GlKind::Renderbuffer}};
    glBindFramebuffer(GL_FRAMEBUFFER, made.object.Id());
    const auto attach = [&](const GlObject& buffer, GLenum format, GLenum attachment) {
        glBindRenderbuffer(GL_RENDERBUFFER, buffer.Id());
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, frameSamples, format, size.first, size.second);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer.Id());
    };
    attach(made.colour, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    attach(made.depth, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
    return made;
}

void Drawing::Begin(int newWidth, int newHeight, int newSamples)
{
    context->DeleteUnused();
    drawCalls = 0;
    // Limited before the comparison: otherwise a wish for 8 samples on a device with 4 would
    // differ each time and rebuild the buffers every frame.
    newSamples = SupportedSamples(newSamples);
    if (newWidth != width || newHeight != height || newSamples != samples) {
        width = newWidth;
        height = newHeight;
        samples = newSamples;
        // Samples can't be read directly, so a multisampled frame needs a second, plain
        // framebuffer to be resolved into.
        resolved = samples ? MakeFramebuffer({width, height}, 0) : Framebuffer();
        drawn = MakeFramebuffer({width, height}, samples);
    }
    DrawInto(nullptr);
}

void Drawing::DrawInto(const Texture* texture)
{
    target = texture;
    if (target) {
        const auto [targetWidth, targetHeight] = target->Size();
        // Made when the texture is first drawn into, and again if its framebuffer belongs to a
        // different context.
        if (!target->framebuffer.Belongs(context)) {
            // Gives the texture its object and storage, which the framebuffer needs below.
            Bind(*target);
            target->framebuffer = {context, GlKind::Framebuffer};
            target->depth = {context, GlKind::Renderbuffer};
            glBindFramebuffer(GL_FRAMEBUFFER, target->framebuffer.Id());
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target->object.Id(), 0);
            glBindRenderbuffer(GL_RENDERBUFFER, target->depth.Id());
            glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, targetWidth, targetHeight);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, target->depth.Id());
        }
        glBindFramebuffer(GL_FRAMEBUFFER, target->framebuffer.Id());
    } else {
        glBindFramebuffer(GL_FRAMEBUFFER, drawn.object.Id());
    }
    // The pixels of the viewport depend on the size of the target, so the same part is worked out
    // anew.
    SetViewport(part);
}

void Drawing::SetViewport(const Rect& newPart)
{
    part = newPart;
    const auto [allWidth, allHeight] = target ? target->Size() : std::pair(width, height);
    const engine::Vector2 all{float(allWidth), float(allHeight)}, size = part.Size() * all;
    // For a texture the part is counted from the other edge: the top quarter, from 0.75 to 1,
    // starts at 0.
    const float below = target ? 1 - part.to.y : part.from.y; // textures are stored from the top row down
    const auto pixels = [](float length) { return GLint(std::lround(length)); };
    const std::array at = {pixels(part.from.x * all.x), pixels(below * all.y), pixels(size.x), pixels(size.y)};
    glViewport(at[0], at[1], at[2], at[3]);
    glScissor(at[0], at[1], at[2], at[3]);
    // Clearing ignores the viewport but obeys the scissor rectangle, which therefore keeps a
    // camera with a small viewport from clearing the rest.
    Switch(GL_SCISSOR_TEST, at[2] < allWidth || at[3] < allHeight);
}

void Drawing::UseMultisampling(int frameSamples)
{
    frameSamples = SupportedSamples(frameSamples);
    // The screen's frame got its samples in Begin, so this has an effect only after DrawInto with
    // a texture.
    if (!target || frameSamples == 0) return;
    // All textures share a framebuffer that fits the largest one: making a new one for each size, several times a
    // frame, fills the memory with some drivers.
    const auto [targetWidth, targetHeight] = target->Size();
    // Grows in each direction separately: 1024 x 256 followed by 512 x 1024 makes 1024 x 1024.
    // Smaller targets use its lower left corner.
    const std::pair size(std::max(targetWidth, multisampled.size.first),
                         std::max(targetHeight, multisampled.size.second));
    if (multisampled.size != size || multisampled.samples != frameSamples)
        multisampled = {MakeFramebuffer(size, frameSamples), size, frameSamples};
    multisampled.isInUse = true;
    glBindFramebuffer(GL_FRAMEBUFFER, multisampled.framebuffer.object.Id());
}

void Drawing::ResolveSamples() const
{
    // Copies just the corner that has the size of the target, as the shared framebuffer may be
    // larger.
    Copy(multisampled.framebuffer.object.Id(), target->framebuffer.Id(), target->Size());
}

void Drawing::Finish()
{
    if (!target) return;
    // Resets the flag, so that the next target starts without samples.
    if (std::exchange(multisampled.isInUse, false)) {
        ResolveSamples();
        glBindFramebuffer(GL_FRAMEBUFFER, target->framebuffer.Id());
    }
    // Drawing changed the largest level alone; the smaller ones have to be made from it again.
    if (!target->hasMipmaps) return;
    Bind(*target);
    glGenerateMipmap(GL_TEXTURE_2D);
}

// Copies what has been drawn so far, scaled to the size of the texture, then restores the target,
// the viewport and the multisampling, so that drawing can go on.
void Drawing::CopyTo(const Texture& texture)
{
    const Texture* source = target;
    const Rect drawnPart = part;
    // The scissor rectangle would limit the copies as well, so it's switched off by choosing the
    // whole area.
    SetViewport(kWhole);
    if (multisampled.isInUse) ResolveSamples();
    DrawInto(&texture); // creates its framebuffer if necessary
    const GLuint from = source ? source->framebuffer.Id() : Resolve();
    const auto [toWidth, toHeight] = texture.Size();
    const auto [fromWidth, fromHeight] = source ? source->Size() : std::pair(width, height);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, texture.framebuffer.Id());
    // The frame has its bottom row first and textures their top row, so a copy from the frame is
    // flipped by giving its height as the start and 0 as the end. Between two textures nothing is
    // flipped.
    glBlitFramebuffer(0, source ? 0 : fromHeight, fromWidth, source ? fromHeight : 0, 0, 0, toWidth, toHeight,
                      GL_COLOR_BUFFER_BIT, GL_LINEAR);
    if (texture.hasMipmaps) {
        Bind(texture);
        glGenerateMipmap(GL_TEXTURE_2D);
    }
    part = drawnPart;
    DrawInto(source);
    // DrawInto has bound the plain framebuffer of the texture; the rest has to go on into the
    // samples.
    if (multisampled.isInUse) glBindFramebuffer(GL_FRAMEBUFFER, multisampled.framebuffer.object.Id());
}

void Drawing::Clear(engine::Colour background)
{
    // The last item drawn may have switched off writing depths, and then glClear would leave the
    // old depths in place.
    glDepthMask(GL_TRUE);
    glClearColor(background.red, background.green, background.blue, background.alpha);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Drawing::ClearDepth()
{
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Drawing::Draw(const DrawList& list, const Daylight& daylight, double seconds)
{
    UploadView(list.view, daylight, seconds);
    const std::vector<SortedItem> items = Sort(list);
    const SortedItem* last = nullptr;
    for (const Batch& batch : Upload(list, items)) {
        const SortedItem& sorted = *batch.first;
        // Neighbours often share a shader or state, so these are set just when they change. The
        // first batch sets both, whatever was set before this call.
        if (!last || sorted.shader != last->shader) sorted.shader->Use();
        if (!last || sorted.state != last->state) Apply(sorted.state);
        last = &sorted;
        // Has to come right before the batch, so that the copy contains everything drawn under it.
        if (const Material& material = *sorted.item->material; material.copiesFrame) CopyTo(*material.texture);
        DrawBatch(batch);
    }
}

void Drawing::UploadView(const View& view, const Daylight& daylight, double seconds)
{
    std::array<float, 16> toClip = view.ToClip();
    if (target) // textures are stored from the top row down
        for (int column = 0; column < 4; ++column)
            toClip[column * 4 + 1] *= -1;
    // The flip above also reverses the winding of the triangles. Without this, culling would
    // remove the front sides in textures.
    glFrontFace(target ? GL_CW : GL_CCW);
    constexpr double kRestart = 3600; // so that shaders still move smoothly after days
    // Copied byte for byte into the uniform block, so the order and the padding have to match its
    // declaration in the shaders.
    struct {
        std::array<float, 16> toClip;
        engine::Vector3 eye;
        float seconds;
        Daylight daylight;
    } const block{toClip, view.Eye(), float(std::fmod(seconds, kRestart)), daylight};
    Fill(GL_UNIFORM_BUFFER, viewBuffer, std::span(&block, 1), GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, kView, viewBuffer.Id());
}

std::vector<Drawing::SortedItem> Drawing::Sort(const DrawList& list)
{
    // Sort by numbers in order of appearance, not by address, so that the same scene always gives the same picture.
    std::unordered_map<const void*, uint32_t> numbers;
    // An asset seen before keeps its number; a new one gets the next. Null gets a number too, so
    // all items without a mesh share one.
    const auto number = [&](const void* asset) { return numbers.emplace(asset, numbers.size()).first->second; };

    std::vector<SortedItem> items;
    items.reserve(list.items.size());
    for (const DrawList::Item& item : list.items) {
        const Shader* shader =
            Find(list.shader.empty() ? item.material->shader : list.shader, item.material->blend == Blend::Cutout);
        // Skips items without a usable shader, those of which clipping left nothing, and meshes
        // with more bones than fit into the uniform block.
        if (!shader || item.count == 0 || (item.mesh && item.count > kMaxTransforms)) continue;
        const ShaderState state = shader->state.For(*item.material);
        // Blended things in the world must be drawn from back to front. For the rest the distance
        // counts as 0, so they are grouped by material and mesh, which takes fewer calls.
        const bool isFarthestFirst = state.blend != ShaderState::Blend::None && state.readsDepth;
        items.push_back(
            {&item, shader, state, isFarthestFirst ? item.distance : 0, number(item.material), number(item.mesh)});
    }
    // Stable, so that equal items keep the order in which they were added. On a screen, that makes
    // later ones cover earlier ones within a layer.
    std::ranges::stable_sort(items, {}, &SortedItem::Order);
    return items;
}

std::vector<Drawing::Batch> Drawing::Upload(const DrawList& list, std::span<const SortedItem> items)
{
    std::vector<Rows> transforms;
    std::vector<uint32_t> triangles;
    std::vector<Batch> batches;
    for (const SortedItem& sorted : items) {
        const auto& [material, mesh, first, count, distance, layer, isInSun] = *sorted.item;
        // A batch must fit into one uniform block. With 50 bones, six instances take 300
        // transforms; a seventh would need 350 and starts a new batch.
        const bool joins = !batches.empty() && batches.back().first->Matches(sorted) &&
                           (!mesh || (batches.back().count + 1) * count <= kMaxTransforms);
        if (!joins) {
            // OpenGL ES 3 allows devices to demand offsets in steps of up to 256 bytes. With 48
            // bytes each, batches start at multiples of 16 transforms, so after 5 transforms 11
            // empty ones follow.
            while (mesh && transforms.size() * sizeof(Rows) % 256 != 0) // alignment of uniform blocks
                transforms.emplace_back();
            batches.push_back(
                {&sorted, 0, mesh ? transforms.size() * sizeof(Rows) : triangles.size() * sizeof(uint32_t)});
        }
        batches.back().count += mesh ? 1 : count;
        if (mesh)
            std::transform(&list.transforms[first], &list.transforms[first] + count, std::back_inserter(transforms),
                           ToRows);
        else
            triangles.insert(triangles.end(), &list.triangles[first], &list.triangles[first] + count);
    }
    transforms.resize(transforms.size() + kMaxTransforms); // the last batch binds a whole block, too

    Fill<Rows>(GL_UNIFORM_BUFFER, transformBuffer, transforms, GL_STREAM_DRAW);
    // Items without transforms need a valid range bound as well: the one of the last frame may lie beyond this
    // buffer.
    glBindBufferRange(GL_UNIFORM_BUFFER, kTransforms, transformBuffer.Id(), 0, kMaxTransforms * sizeof(Rows));
    // Must be bound before the triangles are filled in, or their buffer would be attached to the
    // mesh whose vertex array was bound last.
    glBindVertexArray(vertexArray.Id());
    // The vertices go up unsorted, as the indices already refer to the whole list. Just the
    // indices were put into drawing order above.
    Fill<Vertex>(GL_ARRAY_BUFFER, vertexBuffer, list.vertices, GL_STREAM_DRAW);
    Fill<uint32_t>(GL_ELEMENT_ARRAY_BUFFER, triangleBuffer, triangles, GL_STREAM_DRAW);
    return batches;
}

void Drawing::DrawBatch(const Batch& batch)
{
    const auto& [material, mesh, first, transformsPerInstance, distance, layer, isInSun] = *batch.first->item;
    const Shader& shader = *batch.first->shader;
    // Uniforms go to the program in use, so Draw has to have called Use for this shader.
    shader.Apply(*material);
    // 0 tells the shader that the vertices are in world space already and need no transform.
    glUniform1i(shader.transformsPerInstance, mesh ? GLint(transformsPerInstance) : 0);
    glUniform1f(shader.inSun, isInSun);
    BindTextures(shader, *material);
    ++drawCalls;
    if (mesh) {
        Bind(*mesh);
        // Binds the block where the batch begins, so the shader counts its transforms from 0.
        glBindBufferRange(GL_UNIFORM_BUFFER, kTransforms, transformBuffer.Id(), GLintptr(batch.offset),
                          kMaxTransforms * sizeof(Rows));
        glDrawElementsInstanced(GL_TRIANGLES, GLsizei(mesh->triangles.size()), GL_UNSIGNED_INT, nullptr,
                                GLsizei(batch.count));
    } else {
        glBindVertexArray(vertexArray.Id());
        glDrawElements(GL_TRIANGLES, GLsizei(batch.count), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(batch.offset));
    }
}

const Shader* Drawing::Find(const std::string& shader, bool cutsOut)
{
    const std::pair key(shader, cutsOut);
    const auto known = shaders.find(key);
    // Keeps whatever Load returns, even null, so a shader that can't be loaded isn't tried again
    // for each item.
    return (known != shaders.end() ? known : shaders.emplace(key, Shader::Load(resources, shader, cutsOut)).first)
        ->second.get();
}

void Drawing::BindTextures(const Shader& shader, const Material& material)
{
    const auto bind = [&](const engine::Asset<Texture>& texture) -> const Texture& {
        // A texture can't be read while it's drawn into.
        const Texture& bound = texture && texture.Get() != target ? *texture : white;
        Bind(bound);
        return bound;
    };
    for (size_t i = 0; i < shader.samplers.size(); ++i) {
        const auto named = std::ranges::find(material.textures, shader.samplers[i], &Material::NamedTexture::name);
        // Unit 0 is reserved for the main texture, so the sampler with index 0 reads from unit 1.
        glActiveTexture(GLenum(GL_TEXTURE1 + i));
        bind(named == material.textures.end() ? engine::Asset<Texture>() : named->texture);
    }
    // Comes last, so that unit 0 is the active one again when Bind is called elsewhere.
    glActiveTexture(GL_TEXTURE0);
    glUniform1f(shader.mipBias, bind(material.texture).mipBias);
}

void Drawing::Bind(const Mesh& mesh)
{
    const bool isNew = !mesh.vertexArray.Belongs(context);
    if (isNew) {
        mesh.vertexArray = {context, GlKind::VertexArray};
        mesh.vertexBuffer = {context, GlKind::Buffer};
        mesh.triangleBuffer = {context, GlKind::Buffer};
    }
    glBindVertexArray(mesh.vertexArray.Id());
    // The triangles are uploaded once per context, whereas the vertices follow whenever
    // `isUploaded` is false. Changing the triangles of a mesh after it was first drawn has no
    // effect on the picture.
    if (isNew) Fill<uint32_t>(GL_ELEMENT_ARRAY_BUFFER, mesh.triangleBuffer, mesh.triangles, GL_STATIC_DRAW);
    if (isNew || !mesh.isUploaded) Fill<Vertex>(GL_ARRAY_BUFFER, mesh.vertexBuffer, mesh.vertices, GL_STATIC_DRAW);
    // Relies on the vertex buffer that the line above has just bound. Refilling that buffer later
    // keeps the layout valid.
    if (isNew) DescribeVertices();
    mesh.isUploaded = true;
}

void Drawing::Bind(const Texture& texture)
{
    const bool isNew = !texture.object.Belongs(context);
    if (isNew) texture.object = {context, GlKind::Texture};
    glBindTexture(GL_TEXTURE_2D, texture.object.Id());
    // The filters and edges below are set together with the pixels, so changes to them take effect
    // at the next upload.
    if (!isNew && texture.isUploaded) return;

    const auto [pixelWidth, pixelHeight] = texture.Size();
    // A target gets storage without content, as it will be drawn into.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, pixelWidth, pixelHeight, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 texture.IsTarget() ? nullptr : texture.picture.Pixel(0, 0));
    if (texture.hasMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, texture.hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, texture.maxMipLevel);
    for (const GLenum edge : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, edge, texture.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    texture.isUploaded = true;
}

unsigned Drawing::Resolve() const
{
    // Without samples, the frame can be read directly and needs no copy.
    if (samples == 0) return drawn.object.Id();
    Copy(drawn.object.Id(), resolved.object.Id(), {width, height});
    return resolved.object.Id();
}

// Framebuffer 0 is the default one, which belongs to the window.
void Drawing::Show() { Copy(Resolve(), 0, {width, height}); }

engine::Picture Drawing::Read()
{
    glBindFramebuffer(GL_READ_FRAMEBUFFER, Resolve());
    engine::Picture picture(width, height);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixel(0, 0));
    // Swaps the rows from the outside in. With a height of 5, rows 0 and 4 and rows 1 and 3 change
    // places, and row 2 stays.
    for (int y = 0; y < height / 2; ++y) // OpenGL delivers the bottom row first
        std::swap_ranges(picture.Pixel(0, y), picture.Pixel(0, y) + size_t(width) * 4,
                         picture.Pixel(0, height - 1 - y));
    return picture;
}

} // namespace drevan::stage
