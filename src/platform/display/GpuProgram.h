#pragma once

#include <epoxy/gl.h>

#include <string>

// A linked shader program; its uniforms are looked up once by whoever uses it.
class GpuProgram {
public:
    GpuProgram(const std::string& vertex, const std::string& fragment);
    ~GpuProgram();
    GpuProgram(const GpuProgram&) = delete;
    GpuProgram& operator=(const GpuProgram&) = delete;

    void use() const { glUseProgram(m_name); }
    GLint uniform(const char* name) const { return glGetUniformLocation(m_name, name); }

private:
    GLuint m_name;
};
