/*
 * Builds GL programs from shader files and sets them up for drawing. Use picks a program, building
 * it on first need, then sets the view and the uniforms listed when it was linked. Programs are
 * kept by shader name and keywords, so materials that agree in both share one and must set all its
 * listed values anew. Start must come before Use, and all of it needs a current GL context.
 */
#include "engine/draw/shader.h"
#include <GLES3/gl3.h>
#include <algorithm>
#include <fstream>
#include <iterator>
#include <map>
#include <stdexcept>
#include <vector>
#include "base/log.h"
#include "engine/draw/batch.h"
#include "engine/draw/material.h"
#include "engine/draw/texture.h"
#include "engine/scenes/resources.h"

namespace {
// Takes world positions straight to the screen's -1 to 1. With half a width of 8 and right at (1,
// 0), screen.xy is (0.125, 0), so a point 8 to the right of the center lands at 1. The locations
// must match the vertex attributes that are set up for drawing.
constexpr char vertexShader[] = R"(#version 300 es
uniform vec2 center;
uniform vec4 screen; // the screen's right and up in the world, over half its size
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 source;
layout(location = 2) in vec4 vertexColor;
layout(location = 3) in vec2 secondSource;
out vec2 at;
out vec2 second;
out vec4 tint;
void main() {
    vec2 offset = position - center;
    gl_Position = vec4(dot(offset, screen.xy), dot(offset, screen.zw), 0, 1);
    at = source;
    second = secondSource;
    tint = vertexColor;
})";

// Fragment shaders have no default precision for floats or sampler3D, so without these lines a
// file would have to name its own. The places are highp because mediump can be too coarse for
// single pixels of a large texture. The #line makes compile errors count from the first line of
// the shader's file.
constexpr char declarations[] = R"(
precision mediump float;
precision mediump sampler3D;
uniform sampler2D picture;
in highp vec2 at;
in highp vec2 second;
in vec4 tint;
out vec4 color;
#line 1
)";

// The bias of -0.5 leans towards the larger mip level, which looks sharper when a picture is drawn
// smaller.
constexpr char usualShader[] = "void main() { color = texture(picture, at, -0.5) * tint; }";

struct Program {
    struct Uniform {
        std::string name;
        GLint place;
        GLenum type;
    };
    // Stays 0 when building failed, which Find takes as the sign to use the usual program.
    GLuint handle = 0;
    GLint center = -1, screen = -1;
    std::vector<Uniform> uniforms;  // those that materials set
};
Program usual;
std::map<std::string, Program> programs;  // by name and keywords

GLuint Compile(GLenum kind, const std::string& text) {
    GLuint shader = glCreateShader(kind);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint isCompiled;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
    if (isCompiled) return shader;
    char problem[1024];
    glGetShaderInfoLog(shader, sizeof problem, nullptr, problem);
    glDeleteShader(shader);
    throw std::runtime_error(problem);
}

Program Build(const std::string& keywords, const std::string& text) {
    Program program;
    GLuint parts[] = {Compile(GL_VERTEX_SHADER, vertexShader),
                      Compile(GL_FRAGMENT_SHADER, "#version 300 es\n" + keywords + declarations + text)};
    program.handle = glCreateProgram();
    for (GLuint part : parts) {
        glAttachShader(program.handle, part);
        // GL just marks an attached shader for deletion, so it lives until its program is deleted.
        glDeleteShader(part);
    }
    glLinkProgram(program.handle);
    GLint isLinked;
    glGetProgramiv(program.handle, GL_LINK_STATUS, &isLinked);
    if (!isLinked) {
        char problem[1024];
        glGetProgramInfoLog(program.handle, sizeof problem, nullptr, problem);
        throw std::runtime_error(problem);
    }
    program.center = glGetUniformLocation(program.handle, "center");
    program.screen = glGetUniformLocation(program.handle, "screen");
    GLint count;
    glGetProgramiv(program.handle, GL_ACTIVE_UNIFORMS, &count);
    for (GLuint i = 0; i < GLuint(count); ++i) {
        char name[128];
        GLint size;
        Program::Uniform uniform{};
        glGetActiveUniform(program.handle, i, sizeof name, nullptr, &size, &uniform.type, name);
        uniform.name = name;
        uniform.place = glGetUniformLocation(program.handle, name);
        // Use sets the first two itself. The picture is never set: a sampler starts at 0, which is
        // the unit kept for it.
        if (uniform.place != program.center && uniform.place != program.screen && uniform.name != "picture")
            program.uniforms.push_back(uniform);
    }
    return program;
}

const Program& Find(const Material& material) {
    std::string keywords;
    for (const std::string& keyword : material.Keywords()) keywords += "#define " + keyword + "\n";
    // The keywords come from a sorted set, so the order in which they were switched on makes no
    // second program. References into the map stay good when others are added.
    auto [at, isNew] = programs.try_emplace(material.shader + "\n" + keywords);
    Program& program = at->second;
    // A program that failed keeps its entry, so its file is read and its error logged once, not at
    // every draw.
    if (!isNew) return program.handle ? program : usual;

    std::string file = Resources::PathOf("shaders", material.shader, ".glsl");
    std::ifstream stream(file, std::ios::binary);
    std::string text(std::istreambuf_iterator<char>(stream), {});
    try {
        if (file.empty() || !stream) throw std::runtime_error("the file is missing");
        program = Build(keywords, text);
    } catch (const std::exception& error) {
        LogError("The shader shaders/", material.shader, ".glsl can't be used: ", error.what());
        return usual;
    }
    return program;
}

void Set(const Program::Uniform& uniform, const std::vector<float>& value) {
    // Missing parts are 0 and those past the fourth are dropped: {0.5} for a vec3 becomes (0.5, 0,
    // 0). Uniforms of types not listed below are left as they are.
    float v[4] = {};
    std::copy_n(value.begin(), std::min<size_t>(value.size(), 4), v);
    switch (uniform.type) {
        case GL_FLOAT: return glUniform1f(uniform.place, v[0]);
        case GL_FLOAT_VEC2: return glUniform2f(uniform.place, v[0], v[1]);
        case GL_FLOAT_VEC3: return glUniform3f(uniform.place, v[0], v[1], v[2]);
        case GL_FLOAT_VEC4: return glUniform4f(uniform.place, v[0], v[1], v[2], v[3]);
    }
}
}  // namespace

// There is nothing to fall back on here, so a failure goes on to the caller as an exception.
void Shaders::Start() { usual = Build("", usualShader); }

void Shaders::Stop() {
    glDeleteProgram(usual.handle);
    // Failed entries have handle 0, which GL ignores. After the clearing, they would be tried
    // again.
    for (auto& [name, program] : programs) glDeleteProgram(program.handle);
    programs.clear();
}

void Shaders::Use(const Material* material, const View& view) {
    // The usual program has no uniforms for materials, so the loop below never touches a material
    // that is none.
    const Program& program = material ? Find(*material) : usual;
    glUseProgram(program.handle);
    Vector2 right = view.right / view.halfSize.x, up = view.Up() / view.halfSize.y;
    glUniform2f(program.center, view.center.x, view.center.y);
    glUniform4f(program.screen, right.x, right.y, up.x, up.y);
    int unit = 0;
    for (const Program::Uniform& uniform : program.uniforms) {
        if (uniform.type == GL_SAMPLER_2D || uniform.type == GL_SAMPLER_3D) {
            // Samplers take units in the order of the list: the first gets 1, the second 2.
            glUniform1i(uniform.place, ++unit);  // 0 is the picture's
            const Texture* texture = material->GetTexture(uniform.name);
            glActiveTexture(GL_TEXTURE0 + GLenum(unit));
            if (texture)
                texture->Bind();
            else
                glBindTexture(uniform.type == GL_SAMPLER_2D ? GL_TEXTURE_2D : GL_TEXTURE_3D, 0);
            continue;
        }
        const std::vector<float>* value = material->FindValue(uniform.name);
        // The material's own value wins over the global one, and the constants below come last.
        if (!value) value = Material::FindGlobal(uniform.name);
        static const std::vector<float> zero, white{1, 1, 1, 1};  // not what another material has left there
        if (!value) value = uniform.type == GL_FLOAT_VEC4 ? &white : &zero;
        Set(uniform, *value);
    }
    // Texture binds that follow then land on the picture's unit, not on the last one used above.
    glActiveTexture(GL_TEXTURE0);
}
