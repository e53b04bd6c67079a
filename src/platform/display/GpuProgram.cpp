/*
 * Compiles two shaders and links them into a program that lives as long as its object. An OpenGL
 * context must be current for all of it, the destructor included.
 */
#include "platform/display/GpuProgram.h"

#include "platform/app/Log.h"

namespace {

GLuint compile(GLenum kind, const std::string& text)
{
    const GLuint shader = glCreateShader(kind);
    const char* const source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint isCompiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
    // A failure is logged with the driver's message, and the shader is returned all the same.
    if (!isCompiled) {
        char message[1024] = "";
        glGetShaderInfoLog(shader, sizeof message, nullptr, message);
        logLine("display", std::string("a shader does not compile: ") + message);
    }
    return shader;
}

}

GpuProgram::GpuProgram(const std::string& vertex, const std::string& fragment)
    : m_name(glCreateProgram())
{
    for (const GLuint shader : { compile(GL_VERTEX_SHADER, vertex), compile(GL_FRAGMENT_SHADER, fragment) }) {
        glAttachShader(m_name, shader);
        // Only marks the shader while it is attached, so attaching has to come first.
        glDeleteShader(shader); // Goes with the program.
    }
    glLinkProgram(m_name);
}

GpuProgram::~GpuProgram() { glDeleteProgram(m_name); }
