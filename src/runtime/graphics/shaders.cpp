#include "runtime/graphics/shaders.h"

#include <algorithm>
#include <array>
#include <deque>

namespace rt {

// The software renderer is several times faster for shaders that only multiply textures and
// colours. But for these shaders, it mixes up values that the vertex shader passes to the fragment
// shader in the same slot. `centroid` gives `tint`, the vertex colour multiplied by `_Color`, a
// slot of its own.
const std::string_view kVertexCode = R"(#version 300 es
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 colour;
uniform mat4 to_clip;
uniform vec4 _Color;
uniform vec4 _MainTex_ST;  // size and position of the displayed part of the texture
out vec4 texture_position;
out vec4 vertex_colour;
centroid out vec4 tint;
vec4 premultiplied(vec4 c) { return vec4(c.rgb * c.a, c.a); }
void main() {
    gl_Position = to_clip * vec4(position, 1.0);
    texture_position = vec4(uv * _MainTex_ST.xy + _MainTex_ST.zw, 0.0, 1.0);
    vertex_colour = premultiplied(colour);
    tint = premultiplied(colour * _Color);
}
)";

const std::string_view kFragmentHead = R"(#version 300 es
precision highp float;
precision highp sampler2D;
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform float seconds;  // since the start
in vec4 texture_position;
#define at texture_position.xy  // from the bottom left
in vec4 vertex_colour;
centroid in vec4 tint;  // vertex_colour multiplied by _Color
out vec4 result;        // multiplied by its opacity, like all colours except parameters
vec4 premultiplied(vec4 c) { return vec4(c.rgb * c.a, c.a); }
)";

// Images of figures have twice the resolution that a small window needs. In a slightly larger
// window, their half-size mipmap would look blurry. The bias of -0.4 makes graphics chips switch to
// that mipmap later, when it is sharp enough.
const std::string_view kPlainSamplingCode = "#define picture(place) texture(_MainTex, place)\n",
                       kSharpSamplingCode =
                           "#define picture(place) texture(_MainTex, place, -0.4)\n";

namespace {

constexpr std::string_view kColourCode = R"(
void main() { result = tint; }
)";

constexpr std::string_view kTextureCode = R"(
void main() { result = picture(at) * tint; }
)";

constexpr std::string_view kUntintedCode = R"(
void main() { result = picture(at); }
)";

/// Draws a glyph from an opacity-only texture.
constexpr std::string_view kGlyphCode = R"(
void main() { result = texture(_MainTex, at).a * tint; }
)";

/// Draws text. The atlas stores the distance to the glyph's edge as opacity, with 0.5 on the edge.
/// `_GradientScale` is the distance in atlas pixels between opacity 0 and 1. Dilations and widths
/// are fractions of half that distance.
///
/// The strokes of small letters are only about one pixel wide. A stroke that lies between two
/// pixels would make each of them only half as bright, so `thin_strokes` widens it a little.
constexpr std::string_view kTextCode = R"(
uniform float _GradientScale;
uniform float _FaceDilate;
uniform vec4 _OutlineColor;
uniform float _OutlineWidth;
uniform float _OutlineSoftness;
uniform vec4 _UnderlayColor;
uniform vec4 _UnderlayOffset;  // in atlas pixels, y up
uniform float _UnderlayDilate;
uniform float _UnderlaySoftness;
float cover(float distance, float grown, float softness, float sharpness) {
    float edge = 0.5 - grown * 0.5;
    return clamp((distance - edge) * sharpness / (1.0 + softness * sharpness) + 0.5, 0.0, 1.0);
}
void main() {
    vec2 size = vec2(textureSize(_MainTex, 0));
    vec2 texels = fwidth(at) * size;  // atlas pixels a screen pixel covers
    float sharpness = _GradientScale / max(0.5 * (texels.x + texels.y), 0.0001);
    float distance = texture(_MainTex, at).a;
    float thin_strokes = 0.25 * smoothstep(1.0, 1.6, 0.5 * (texels.x + texels.y));
    float face = cover(distance, _FaceDilate + 2.0 * thin_strokes / sharpness, 0.0, sharpness);
    float rim = cover(distance, _FaceDilate + _OutlineWidth, _OutlineSoftness, sharpness);
    vec4 colour = tint * face;
    if (_OutlineWidth > 0.0) colour += premultiplied(_OutlineColor) * vertex_colour.a * rim * (1.0 - colour.a);
    float below = texture(_MainTex, at - _UnderlayOffset.xy / size).a;
    float shadow = cover(below, _UnderlayDilate, _UnderlaySoftness, sharpness);
    result = colour + premultiplied(_UnderlayColor) * vertex_colour.a * shadow * (1.0 - colour.a);
}
)";

/// Draws parts of models. Pixels with an opacity below `_Cutoff` are discarded.
constexpr std::string_view kModelCode = R"(
uniform float _Cutoff;
uniform vec4 light;  // on this piece
void main() {
    result = picture(at) * tint * light;
    if (result.a < _Cutoff) discard;
}
)";

/// Draws fighters. If `_LineAlpha` is set, the fighter gets an outline in `_OverColor` and a slow
/// shimmer; this marks variants of enemies. `_DissolveLevel` from 0 to 1 makes the fighter dissolve
/// into glowing dust. Bright light doesn't wash out the colours.
constexpr std::string_view kFighterCode = R"(
uniform float _Cutoff;
uniform vec4 light;
uniform vec4 _OverColor;
uniform float _LineWeight;
uniform float _LineSpeed;
uniform float _LineAlpha;
uniform float _DissolveLevel;
float grain(vec2 cell) { return fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453); }
float noise(vec2 place) {
    vec2 cell = floor(place), part = smoothstep(0.0, 1.0, fract(place));
    return mix(mix(grain(cell), grain(cell + vec2(1, 0)), part.x),
               mix(grain(cell + vec2(0, 1)), grain(cell + vec2(1, 1)), part.x), part.y);
}
void main() {
    result = picture(at) * tint * light;
    float most = max(max(result.r, result.g), result.b);
    if (most > result.a && most > 0.0) result.rgb *= mix(1.0, result.a / most, 0.8);
    if (_LineAlpha > 0.0) {
        vec2 step = 5.0 / vec2(textureSize(_MainTex, 0));
        float inside = min(min(texture(_MainTex, at + vec2(step.x, 0.0)).a, texture(_MainTex, at - vec2(step.x, 0.0)).a),
                           min(texture(_MainTex, at + vec2(0.0, step.y)).a, texture(_MainTex, at - vec2(0.0, step.y)).a));
        float gleam = smoothstep(0.97, 1.0, sin(3.0 * (at.x + at.y) - 0.5 * _LineSpeed * seconds));
        vec3 glow = (_OverColor.rgb * 1.15 + 0.1) * result.a;
        result.rgb = mix(result.rgb, glow, _LineAlpha * max((1.0 - inside) * 0.85, gleam * 0.2));
    }
    float left = noise(24.0 * at) * 0.7 + noise(80.0 * at) * 0.3 - _DissolveLevel * 1.05;
    if (_DissolveLevel > 0.0) {
        result.rgb += vec3(1.0, 0.8, 0.4) * result.a * smoothstep(0.12, 0.0, left);
        result *= step(0.0, left);
    }
    if (result.a < _Cutoff) discard;
}
)";

using Default = Shader::Default;
constexpr std::array<std::string_view, 1> kModelEffects{"_Cutoff"};
constexpr std::array<std::string_view, 3> kFighterEffects{"_Cutoff", "_LineAlpha",
                                                          "_DissolveLevel"};
constexpr std::array kTextDefaults{Default{"_GradientScale", Vec4(16)}};

// Shaders whose names start with "db" or "zw0" are for the 2D drawing functions of `src/render`. In
// these names, db stands for the blending (0 = normal, 1 = additive), bi for a texture, and co for
// a font atlas as the texture. The prefix zw0 means that the shader doesn't write depth. 2D
// pictures are drawn from back to front, so none of these shaders tests depth anyway.
const std::array kShaders{
    Shader{"db0bi0", kColourCode},
    Shader{"db1bi0", kColourCode, Blend::additive},
    Shader{.name = "db0bi1co0", .code = kTextureCode, .untinted_code = kUntintedCode},
    Shader{.name = "db1bi1co0",
           .code = kTextureCode,
           .blend = Blend::additive,
           .untinted_code = kUntintedCode},
    Shader{"db0bi1co1", kGlyphCode},
    Shader{"db1bi1co1", kGlyphCode, Blend::additive},
    Shader{"zw0db0bi0", kColourCode},
    Shader{"zw0db1bi0", kColourCode, Blend::additive},
    Shader{.name = "zw0db0bi1co0", .code = kTextureCode, .untinted_code = kUntintedCode},
    Shader{.name = "zw0db1bi1co0",
           .code = kTextureCode,
           .blend = Blend::additive,
           .untinted_code = kUntintedCode},
    Shader{"zw0db0bi1co1", kGlyphCode},
    Shader{"zw0db1bi1co1", kGlyphCode, Blend::additive},
    Shader{.name = "Custom/Mobile-Diffuse", .code = kTextureCode, .untinted_code = kUntintedCode},
    Shader{.name = "picture", .code = kTextureCode, .untinted_code = kUntintedCode},
    Shader{.name = "model",
           .code = kModelCode,
           .depth_test = true,
           .depth_write = true,
           .effect_parameters = kModelEffects},
    Shader{.name = "fighter",
           .code = kFighterCode,
           .depth_test = true,
           .effect_parameters = kFighterEffects},
    Shader{
        .name = "copy", .code = kTextureCode, .blend = Blend::none, .untinted_code = kUntintedCode},
    Shader{.name = "text", .code = kTextCode, .defaults = kTextDefaults},
};

}  // namespace

Vec4 Shader::default_value(std::string_view parameter) const {
    const auto found = std::ranges::find(defaults, parameter, &Default::name);
    if (found != defaults.end()) return found->value;
    if (parameter == "_MainTex_ST") return {1, 1, 0, 0};
    return Vec4(parameter == "_Color" ? 1 : 0);
}

namespace {

/// A deque, because pointers to its elements must stay valid while it grows.
std::deque<Shader>& registered_shaders() {
    static std::deque<Shader> shaders(kShaders.begin(), kShaders.end());
    return shaders;
}

}  // namespace

void add_shader(const Shader& shader) {
    if (!find_shader(shader.name)) registered_shaders().push_back(shader);
}

const Shader* find_shader(std::string_view name) {
    const auto found = std::ranges::find(registered_shaders(), name, &Shader::name);
    return found == registered_shaders().end() ? nullptr : &*found;
}

bool Material::shader_exists(std::string_view shader) { return find_shader(shader) != nullptr; }

void Material::set_shader(std::string_view name) {
    shader_ = name;
    const Shader* shader = find_shader(name);
    if (!shader) return;
    blend = shader->blend;
    cull = shader->cull;
    depth_test = shader->depth_test;
    depth_write = shader->depth_write;
}

}  // namespace rt
