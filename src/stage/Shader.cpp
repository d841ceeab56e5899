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

/// Reads lines such as "#pragma queue 1100". False, with an error line, for one that says nothing known.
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
            state.writesDepth = false;
        } else if (setting == "depth off") {
            state.readsDepth = state.writesDepth = false;
        } else if (setting == "sides both") {
            state.hasTwoSides = true;
        } else if (setting == "overlap once") {
            state.coversOnce = true;
        } else if (!setting.starts_with("queue ") || !engine::ParseNumber(setting.substr(6), state.queue)) {
            Log::Error("Shader {}: nobody knows \"{}\"", name, line);
            return false;
        }
    }
    return true;
}

GLuint Compile(GLenum kind, const std::string& common, const std::string& source, const std::string& name)
{
    const GLuint shader = glCreateShader(kind);
    const char* parts[] = {kind == GL_VERTEX_SHADER ? "#version 300 es\n#define CORNERS\n" : "#version 300 es\n",
                           common.c_str(), "\n#line 1\n", source.c_str()};
    glShaderSource(shader, 4, parts, nullptr);
    glCompileShader(shader);
    GLint isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (isGood) return shader;
    char text[1024] = "";
    glGetShaderInfoLog(shader, sizeof text, nullptr, text);
    Log::Error("Shader {}: {}", name, text);
    glDeleteShader(shader);
    return 0;
}

GLuint Link(const std::string& common, const std::string& source, const std::string& name)
{
    const GLuint program = glCreateProgram();
    bool isGood = true;
    for (const GLenum kind : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER}) {
        const GLuint shader = Compile(kind, common, source, name);
        isGood &= shader != 0;
        if (!shader) break;
        glAttachShader(program, shader);
        glDeleteShader(shader); // the program keeps it
    }
    GLint isLinked = 0;
    if (isGood) glLinkProgram(program);
    if (isGood) glGetProgramiv(program, GL_LINK_STATUS, &isLinked);
    if (isLinked) return program;
    char text[1024] = "";
    glGetProgramInfoLog(program, sizeof text, nullptr, text);
    if (isGood) Log::Error("Shader {}: {}", name, text);
    glDeleteProgram(program);
    return 0;
}

} // namespace

std::unique_ptr<Shader> Shader::Load(const engine::Resources& resources, const std::string& name)
{
    const auto common = resources.Find("Shaders/Common");
    const auto source = resources.Find("Shaders/" + name);
    if (!common || !source) {
        Log::Error("There is no shader {}", common ? name : "Common");
        return nullptr;
    }
    ShaderState state;
    const GLuint program = ReadState(*source, name, state) ? Link(*common, *source, name) : 0;
    return program ? std::unique_ptr<Shader>(new Shader(program, state)) : nullptr;
}

Shader::Shader(unsigned program, const ShaderState& state)
    : state(state), colour(glGetUniformLocation(program, "colour")),
      placesEach(glGetUniformLocation(program, "placesEach")), program(program)
{
    const char* const blocks[] = {"View", "Places"};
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
        const GLint place = glGetUniformLocation(program, name);
        if (type == GL_FLOAT_VEC4 && place >= 0 && place != colour) own.push_back({name, place});
    }
}

void Shader::Apply(const Material& material) const
{
    const engine::Colour c = material.colour;
    glUniform4f(colour, c.red, c.green, c.blue, c.alpha);
    for (const auto& [name, place] : own) {
        const auto value = std::ranges::find(material.values, name, &Material::Value::name);
        std::array<float, 4> numbers{};
        if (value != material.values.end())
            std::copy_n(value->is.begin(), std::min(value->is.size(), numbers.size()), numbers.begin());
        glUniform4fv(place, 1, numbers.data());
    }
}

Shader::~Shader() { glDeleteProgram(program); }

void Shader::Use() const { glUseProgram(program); }

} // namespace drevan::stage
