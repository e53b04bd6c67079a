/*
 * Builds the GLSL ES 3.00 sources of the drawing programs as strings. The batch pair draws quads
 * from several textures, and its fragment part is put together for a given number of them. The
 * other fragment programs take the uv that layerVertex hands out. Names and types passed between
 * the two halves must stay alike.
 */
#include "platform/display/Shaders.h"

namespace Shaders {

std::string batchVertex()
{
    return R"(#version 300 es
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 place;
layout(location = 2) in vec4 tint;
layout(location = 3) in uint unit;
uniform vec4 view;
out highp vec2 uv;
out mediump vec4 color;
flat out mediump uint page;
void main()
{
    gl_Position = vec4(position * view.xy + view.zw, 0.0, 1.0);
    uv = place;
    color = tint;
    page = unit;
}
)";
}

std::string batchFragment(int units)
{
    // Needs at least 1 unit, as GLSL has no arrays of length 0.
    std::string text = "#version 300 es\nuniform lowp sampler2D pages[" + std::to_string(units) + R"(];
in highp vec2 uv;
in mediump vec4 color;
flat in mediump uint page;
out mediump vec4 result;
void main()
{
    mediump vec4 pixel;
)";
    // Samplers can't be indexed by a variable.
    for (int i = 0; i < units; ++i) {
        const auto number = std::to_string(i);
        if (i)
            text += "    else ";
        // The last branch has no condition, so pixel is set whatever page holds; with one unit
        // there is no if at all.
        if (i + 1 < units)
            text += "if (page == " + number + "u)";
        text += "\n        pixel = texture(pages[" + number + "], uv);\n";
    }
    return text + "    result = pixel * color;\n}\n";
}

std::string layerVertex()
{
    // Vertices 0 to 3 give left top, right top, left bottom and right bottom, without a vertex
    // buffer.
    return R"(#version 300 es
uniform vec4 view;
uniform vec4 area; // Left, top, right and bottom in pixels.
uniform vec4 source; // From pixels to the layer's texture.
out highp vec2 uv;
void main()
{
    vec2 position = vec2((gl_VertexID & 1) == 0 ? area.x : area.z, gl_VertexID < 2 ? area.y : area.w);
    gl_Position = vec4(position * view.xy + view.zw, 0.0, 1.0);
    uv = position * source.xy + source.zw;
}
)";
}

std::string copyFragment()
{
    return R"(#version 300 es
uniform lowp sampler2D layer;
uniform mediump vec4 tint;
in highp vec2 uv;
out mediump vec4 result;
void main() { result = texture(layer, uv) * tint; }
)";
}

std::string matrixFragment()
{
    // The matrix works on plain colours, so alpha is divided out first: (0.5, 0, 0, 0.5) becomes
    // (1, 0, 0, 0.5). The 0.001 avoids a division by zero.
    return R"(#version 300 es
precision highp float;
uniform lowp sampler2D layer;
uniform vec4 tint;
uniform mat4 colors;
uniform vec4 offsets;
in vec2 uv;
out vec4 result;
void main()
{
    vec4 pixel = texture(layer, uv);
    pixel.rgb /= max(pixel.a, 0.001);
    pixel = clamp(colors * pixel + offsets, 0.0, 1.0);
    result = vec4(pixel.rgb * pixel.a, pixel.a) * tint;
}
)";
}

std::string blurFragment()
{
    // Dividing by the sum of weights keeps even areas as they are: with reach 1 and fall 0, three
    // samples count a third each.
    return R"(#version 300 es
precision highp float;
uniform lowp sampler2D layer;
uniform vec2 stride; // Between two samples, in the layer's texture.
uniform int reach; // Samples to either side.
uniform float fall; // How fast weights fall.
in vec2 uv;
out vec4 result;
void main()
{
    float sum = texture(layer, uv).a, weights = 1.0;
    for (int i = 1; i <= reach; ++i) {
        float weight = exp(-fall * float(i * i));
        sum += weight * (texture(layer, uv + stride * float(i)).a + texture(layer, uv - stride * float(i)).a);
        weights += 2.0 * weight;
    }
    result = vec4(sum / weights);
}
)";
}

std::string glowFragment()
{
    // The glow lies under the picture: blurred alpha 0.5, strength 2 and glow.a 1 give 1, of which
    // a pixel with alpha 0.25 lets 0.75 through.
    return R"(#version 300 es
precision highp float;
uniform lowp sampler2D layer;
uniform lowp sampler2D blurred;
uniform vec4 tint; // The picture has its own colours' part already.
uniform vec4 glow; // Colour and alpha; above 1 it hardens the edge.
uniform float strength;
uniform vec2 offset;
in vec2 uv;
out vec4 result;
void main()
{
    vec4 pixel = texture(layer, uv);
    float alpha = min(min(texture(blurred, uv - offset).a * strength, 1.0) * glow.a, 1.0) * (1.0 - pixel.a);
    result = pixel * tint.a + vec4(glow.rgb * alpha, alpha) * tint;
}
)";
}

}
