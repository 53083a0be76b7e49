/*
 * Compiles a technique's two sources into one OpenGL ES program and hands it its uniforms. The
 * constructor puts a common head before each source, so own programs find the attributes, varyings
 * and place() declared, and links with attribute places that are the same for every program.
 * setView and setParameters write into whichever program is in use, so this one must be in use
 * when they are called. A program that doesn't link keeps the name 0.
 */
#include "engine/view/shader.h"

#include "engine/view/hooks.h"
#include "engine/view/texture.h"

#include <GLES2/gl2.h>

namespace {
// With u_view = (2 / width, -2 / height), the point (0, 0) lands at (-1, 1), the top left, and
// (width, height) at (1, -1). In a view of 800 x 600, (400, 300) becomes (0, 0).
constexpr char vertexHead[] = R"(
attribute vec2 a_position;
attribute vec2 a_texcoord;
attribute vec4 a_color;
uniform vec2 u_view;
varying vec2 v_texcoord;
varying vec4 v_color;
void place() {
    gl_Position = vec4(a_position * u_view + vec2(-1.0, 1.0), 0.0, 1.0);
    v_texcoord = a_texcoord;
    v_color = a_color;
}
)";

constexpr char fragmentHead[] = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying vec2 v_texcoord;
varying vec4 v_color;
uniform sampler2D u_texture0;
)";

// A shader that doesn't compile is logged but still returned: linking then fails, and the
// constructor deals with that in one place.
GLuint compile(GLenum kind, const char* first, const char* second) {
    const char* sources[] = {first, second};
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 2, sources, nullptr);
    glCompileShader(shader);
    GLint done = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
    if (!done) {
        char text[512] = "";
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        viewHooks().warn(std::string("shader: ") + text);
    }
    return shader;
}

// `unit` refers to the counter in setParameters, so each texture that is set moves the next one to
// another unit.
struct Setter {
    GLint place;
    int& unit;

    void operator()(float v) const { glUniform1f(place, v); }
    void operator()(const std::array<float, 3>& v) const { glUniform3fv(place, 1, v.data()); }
    void operator()(const std::array<float, 4>& v) const { glUniform4fv(place, 1, v.data()); }
    void operator()(const std::array<float, 16>& m) const {
        // OpenGL wants columns, and this version can't turn them itself.
        float columns[16];
        // m[1], row 0 and column 1, goes to columns[4].
        for (int row = 0; row < 4; ++row)
            for (int column = 0; column < 4; ++column) columns[column * 4 + row] = m[row * 4 + column];
        glUniformMatrix4fv(place, 1, GL_FALSE, columns);
    }
    void operator()(const std::vector<std::array<float, 4>>& all) const {
        if (!all.empty()) glUniform4fv(place, static_cast<GLsizei>(all.size()), all[0].data());
    }
    void operator()(const TexturePtr& texture) const {
        // No texture takes no unit and leaves the uniform as it was.
        if (!texture) return;
        texture->bind({}, unit);
        glUniform1i(place, unit++);
    }
};
} // namespace

ShaderProgram::ShaderProgram(const std::string& vertex, const std::string& fragment, int context)
    : context_(context) {
    const char* const own = vertex.empty() ? "void main() { place(); }" : vertex.c_str();
    const GLuint shaders[] = {compile(GL_VERTEX_SHADER, vertexHead, own),
                              compile(GL_FRAGMENT_SHADER, fragmentHead, fragment.c_str())};
    name_ = glCreateProgram();
    for (const GLuint shader : shaders) {
        glAttachShader(name_, shader);
        // Deleting only marks a shader that is attached; it goes when the program goes.
        glDeleteShader(shader);
    }
    // Places that are bound take effect with the next link, so this has to come before it.
    glBindAttribLocation(name_, 0, "a_position");
    glBindAttribLocation(name_, 1, "a_texcoord");
    glBindAttribLocation(name_, 2, "a_color");
    glLinkProgram(name_);
    GLint done = 0;
    glGetProgramiv(name_, GL_LINK_STATUS, &done);
    if (!done) {
        glDeleteProgram(name_);
        name_ = 0;
        return;
    }
    view_ = glGetUniformLocation(name_, "u_view");
    // glUniform1i writes to the program in use, which is why this one is put in use here, and it
    // stays so afterwards.
    glUseProgram(name_);
    glUniform1i(glGetUniformLocation(name_, "u_texture0"), 0);
}

void ShaderProgram::setView(int width, int height) {
    // Uniforms stay with their program, so the size is remembered per program and sent only when
    // it changes.
    if (width == width_ && height == height_) return;
    width_ = width, height_ = height;
    glUniform2f(view_, 2.0f / static_cast<float>(width), -2.0f / static_cast<float>(height));
}

void ShaderProgram::setParameters(const Parameters& parameters) const {
    // Unit 0 belongs to u_texture0.
    int unit = 1;
    for (const auto& [name, value] : parameters) {
        const GLint place = glGetUniformLocation(name_, name.c_str());
        if (place >= 0) std::visit(Setter{place, unit}, value);
    }
}
