#include "stage/Shader.h"

#include "engine/Log.h"
#include "engine/Text.h"
#include "stage/Material.h"

#include <algorithm>
#include <array>
#include <GLES3/gl3.h>

namespace drevan::stage {

namespace {

using engine::Log;

/// Reads lines such as "#pragma queue 1100". Returns false, after logging an error, if it doesn't know one of them.
bool ReadState(std::string_view source, const std::string& name, ShaderState& state)
{
    using Blend = ShaderState::Blend;
    engine::TextFields lines(source, '\n');
    for (std::string_view line; lines.Next(line);) {
        constexpr std::string_view kMark = "#pragma ";
        if (!line.starts_with(kMark)) continue;
        const std::string_view setting = engine::Trimmed(line.substr(kMark.size()));
        if (setting == "blend alpha" || setting == "blend add") {
            state.blend = setting == "blend add" ? Blend::Add : Blend::Alpha;
            // Blended surfaces still read the depth, so nearer opaque ones hide them, but they
            // don't hide what is drawn behind them later.
            state.writesDepth = false;
        } else if (setting == "depth off") {
            state.readsDepth = state.writesDepth = false;
        } else if (setting == "sides both") {
            state.hasTwoSides = true;
        } else if (setting == "overlap once") {
            state.coversOnce = true;
        } else if (!setting.starts_with("queue ") || !engine::ParseNumber(setting.substr(6), state.queue)) {
            Log::Error("Shader {}: unknown setting \"{}\"", name, line);
            return false;
        }
    }
    return true;
}

GLuint Compile(GLenum kind, const std::string& common, const std::string& source, const std::string& name, bool cutsOut)
{
    const GLuint shader = glCreateShader(kind);
    // Only fragment shaders can discard pixels.
    const bool isForVertices = kind == GL_VERTEX_SHADER, cuts = cutsOut && !isForVertices;
    const bool isPlain = source.find("#ifdef VERTICES") == source.npos; // then Common.glsl contains the vertex shader
    const char* parts[] = {"#version 300 es\n",
                           isForVertices ? "#define VERTICES\n" : "",
                           isPlain ? "#define PLAIN\n" : "",
                           common.c_str(),
                           cuts ? "\n#define main Paint\n#line 1\n" : "\n#line 1\n",
                           isPlain && isForVertices ? "" : source.c_str(),
                           cuts ? "\n#undef main\nvoid main() { Paint(); if (pixel.a < 0.5) discard; }" : ""};
    glShaderSource(shader, GLsizei(std::size(parts)), parts, nullptr);
    glCompileShader(shader);
    GLint isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (isGood) return shader;
    char text[1024] = "";
    glGetShaderInfoLog(shader, sizeof text, nullptr, text);
    Log::Error("Shader {}: {}", name, text);
    glDeleteShader(shader);
    // OpenGL doesn't use 0 for a shader, so it can stand for failure.
    return 0;
}

GLuint Link(const std::string& common, const std::string& source, const std::string& name, bool cutsOut)
{
    const GLuint program = glCreateProgram();
    bool isGood = true;
    for (const GLenum kind : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER}) {
        const GLuint shader = Compile(kind, common, source, name, cutsOut);
        isGood &= shader != 0;
        if (!shader) break;
        glAttachShader(program, shader);
        glDeleteShader(shader); // the program keeps it alive
    }
    GLint isLinked = 0;
    if (isGood) glLinkProgram(program);
    if (isGood) glGetProgramiv(program, GL_LINK_STATUS, &isLinked);
    if (isLinked) return program;
    char text[1024] = "";
    glGetProgramInfoLog(program, sizeof text, nullptr, text);
    // If a shader didn't compile, Compile has already logged the reason and the program was not
    // linked.
    if (isGood) Log::Error("Shader {}: {}", name, text);
    glDeleteProgram(program);
    return 0;
}

} // namespace

ShaderState ShaderState::For(const Material& material) const
{
    ShaderState state = *this;
    // Relies on the order of the enum, where Fade, Transparent and Add come last.
    const bool isTranslucent = material.blend >= stage::Blend::Fade;
    if (material.blend != stage::Blend::OfShader) {
        // Indexed by stage::Blend, so the order must match that enum. The first entry, for
        // OfShader, isn't used.
        constexpr Blend kBlends[] = {Blend::None,  Blend::None,       Blend::None,
                                     Blend::Alpha, Blend::Multiplied, Blend::Add};
        state.blend = kBlends[int(material.blend)];
        // A shader with "depth off" stays without depth, whereas one with "blend alpha" writes it
        // again if the material is opaque.
        state.writesDepth = state.readsDepth && !isTranslucent;
        // Moves translucent surfaces behind lower queues in the drawing order: 1100 becomes 3000,
        // but 3100 stays.
        if (isTranslucent) state.queue = std::max(state.queue, 3000);
    }
    // Comes last, so that a queue set in the material wins over the shader's and over the minimum
    // above.
    if (material.queue != -1) state.queue = material.queue;
    return state;
}

std::unique_ptr<Shader> Shader::Load(const engine::Resources& resources, const std::string& name, bool cutsOut)
{
    const auto common = resources.Find("Shaders/Common");
    const auto source = resources.Find("Shaders/" + name);
    if (!common || !source) {
        Log::Error("The shader {} is missing", common ? name : "Common");
        return nullptr;
    }
    ShaderState state;
    // An unknown setting stops here, before anything is compiled.
    const GLuint program = ReadState(*source, name, state) ? Link(*common, *source, name, cutsOut) : 0;
    return program ? std::unique_ptr<Shader>(new Shader(program, state)) : nullptr;
}

// A uniform that the program lacks has the location -1, which glUniform ignores, so a shader needs
// to declare just those it uses.
Shader::Shader(unsigned program, const ShaderState& state)
    : state(state), transformsPerInstance(glGetUniformLocation(program, "transformsPerInstance")),
      inSun(glGetUniformLocation(program, "inSun")), mipBias(glGetUniformLocation(program, "mipBias")),
      program(program), colour(glGetUniformLocation(program, "colour")),
      textureAt(glGetUniformLocation(program, "textureAt"))
{
    // The position in this array is the binding point: 0 for View, 1 for Transforms. The uniform
    // buffers have to be bound to the same numbers.
    const char* const blocks[] = {"View", "Transforms"};
    for (GLuint i = 0; i < 2; ++i) {
        const GLuint block = glGetUniformBlockIndex(program, blocks[i]);
        if (block != GL_INVALID_INDEX) glUniformBlockBinding(program, block, i);
    }
    GLint count = 0;
    glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
    for (GLuint i = 0; i < GLuint(count); ++i) {
        char name[64] = "";
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(program, i, sizeof name, nullptr, &size, &type, name);
        const GLint location = glGetUniformLocation(program, name);
        // Members of uniform blocks have no location and are skipped. `colour` and `textureAt` are
        // left out because Apply sets them from fields of the material.
        if (type == GL_FLOAT_VEC4 && location >= 0 && location != colour && location != textureAt)
            ownUniforms.push_back({name, location});
        // "picture" keeps texture unit 0, the initial value of a sampler.
        if (type != GL_SAMPLER_2D || std::string_view(name) == "picture") continue;
        samplers.emplace_back(name);
        glUseProgram(program);
        // The name was added just before, so the first of these samplers gets unit 1 and the
        // position in `samplers` plus one is the unit.
        glUniform1i(location, GLint(samplers.size()));
    }
}

void Shader::Apply(const Material& material) const
{
    const engine::Colour c = material.colour;
    glUniform4f(colour, c.red, c.green, c.blue, c.alpha);
    glUniform4f(textureAt, material.textureScale.x, material.textureScale.y, material.textureOffset.x,
                material.textureOffset.y);
    for (const auto& [name, location] : ownUniforms) {
        const auto value = std::ranges::find(material.values, name, &Material::Value::name);
        // Starts from zeros: a value of {0.5} is sent as 0.5, 0, 0, 0. A uniform without a value
        // is set to zeros too, or it would keep the numbers of the material applied before.
        // Numbers after the fourth are ignored.
        std::array<float, 4> numbers{};
        if (value != material.values.end())
            std::copy_n(value->is.begin(), std::min(value->is.size(), numbers.size()), numbers.begin());
        glUniform4fv(location, 1, numbers.data());
    }
}

Shader::~Shader() { glDeleteProgram(program); }

void Shader::Use() const { glUseProgram(program); }

} // namespace drevan::stage
