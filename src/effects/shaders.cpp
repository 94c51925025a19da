/*
 * Holds the GLSL code of the full-image effects and hands it to the runtime under the names that
 * materials use. Each snippet reads the image from `_MainTex` and writes `result`; names such as
 * `at`, `seconds` and `_Color` are used without being declared, so no snippet is a whole shader by
 * itself. `complete_codes` puts the shared noise functions in front of each snippet, and
 * `add_effect_shaders` registers the joined strings, which it keeps in a static vector.
 */
#include "effects/shaders.h"

#include <string>
#include <vector>

#include "runtime/graphics/shaders.h"

namespace seirinki {
namespace {

// Colours have premultiplied alpha. `at` is the position in the image, from (0, 0) at the bottom
// left to (1, 1) at the top right.

/// Rotates the image by `_Angle` degrees at the centre, and gradually less towards the edge of a
/// circle.
constexpr std::string_view kTwirl = R"(
uniform float _Angle;
void main() {
    vec2 size = vec2(textureSize(_MainTex, 0));
    vec2 way = (at - 0.5) * size / size.y;
    float near = clamp(1.0 - length(way) / 0.6, 0.0, 1.0);
    float turn = radians(_Angle) * near * near;
    mat2 rotation = mat2(cos(turn), sin(turn), -sin(turn), cos(turn));
    result = texture(_MainTex, 0.5 + rotation * way * size.y / size);
}
)";

/// Twists the whole image, most strongly halfway between its centre and its edge.
constexpr std::string_view kVortex = R"(
uniform float _Angle;
void main() {
    vec2 size = vec2(textureSize(_MainTex, 0));
    vec2 way = (at - 0.5) * size / size.y;
    float out_there = length(way) / 1.05;
    float turn = radians(_Angle) * 4.0 * out_there * clamp(1.0 - out_there, 0.0, 1.0);
    mat2 rotation = mat2(cos(turn), sin(turn), -sin(turn), cos(turn));
    vec2 place = 0.5 + rotation * way * size.y / size;
    result = texture(_MainTex, 1.0 - abs(1.0 - mod(place, 2.0)));  // mirrored beyond its edges
}
)";

// Darkens and blurs the image towards its corners. `corner` is 0 at the centre, 0.5 in the middle
// of an edge and 1 in a corner. With an `_Intensity` of 0.5, the middle of an edge keeps 1 - 0.5 *
// 2 * 0.25 = 75% of its light and the corners become black. The blur takes the pixel twice and
// four diagonal neighbours once, hence the division by 6.
constexpr std::string_view kVignette = R"(
uniform float _Intensity;
uniform float _Blur;
void main() {
    vec2 way = (at - 0.5) * 2.0;
    float corner = clamp(dot(way, way) * 0.5, 0.0, 1.0);
    vec2 step = _Blur * corner * 4.0 / vec2(textureSize(_MainTex, 0));
    vec4 colour = texture(_MainTex, at) * 2.0;
    colour += texture(_MainTex, at + step) + texture(_MainTex, at - step);
    step.x = -step.x;
    colour += texture(_MainTex, at + step) + texture(_MainTex, at - step);
    colour /= 6.0;
    result = vec4(colour.rgb * (1.0 - _Intensity * 2.0 * corner * corner), colour.a);
}
)";

// The weights of `grey` add up to 1. The tint is a factor, so black stays black, and as `grey`
// already contains the alpha, the result is still premultiplied.
constexpr std::string_view kSepia = R"(
void main() {
    vec4 colour = texture(_MainTex, at);
    float grey = dot(colour.rgb, vec3(0.299, 0.587, 0.114));
    result = vec4(grey * vec3(1.08, 0.88, 0.64), colour.a);
}
)";

// Subtracts from the alpha and not from 1, because the colours are premultiplied. At alpha 0.5, a
// colour of 0.2 is stored as 0.1; the result 0.4 is 0.8 * 0.5, the correct inverse.
constexpr std::string_view kInvert = R"(
void main() {
    vec4 colour = texture(_MainTex, at);
    result = vec4(colour.a - colour.rgb, colour.a);
}
)";

constexpr std::string_view kCopy = R"(
void main() { result = texture(_MainTex, at); }
)";

// Mixes an earlier image into the current one. `then` is the place in `_Last` that shows the same
// spot: with a `_Moved.z` of 0.5, the right edge at 1.0 is read from 0.75. Places outside the
// rectangle `_View` get no share of `_Last`. `beside` is 0 within a rounded box around the leader
// and 1 outside it; it is applied to both the current and the earlier position, so that the leader
// isn't seen twice. The lower limit for the half size prevents a division by zero when no area is
// excluded.
constexpr std::string_view kDissolve = R"(
uniform sampler2D _Last;
uniform float _PreviousOpacity;
uniform vec4 _Moved;
uniform vec4 _Leader;
uniform vec4 _LeaderHalfSize;
uniform vec4 _View;
float beside(vec2 middle) {
    vec2 away = (at - middle) / max(_LeaderHalfSize.xy, vec2(0.00001));
    away *= away;
    return smoothstep(0.7, 1.0, dot(away, away));
}
void main() {
    vec2 then = (at - 0.5) * _Moved.z + 0.5 + _Moved.xy;
    vec2 inside = step(_View.xy, then) * step(then, _View.zw);
    float share = _PreviousOpacity * inside.x * inside.y * beside(_Leader.xy) * beside(_Leader.zw);
    result = mix(texture(_MainTex, at), texture(_Last, then), share);
}
)";

// Mixes `_Last`, turned around the centre by `_Angle` degrees, into the image. The rotation is
// done in pixels, because in coordinates from 0 to 1 it would skew an image that isn't square.
// Places turned in from beyond the edges get no share, so the border pixels aren't smeared.
constexpr std::string_view kTrail = R"(
uniform sampler2D _Last;
uniform float _PreviousOpacity;
uniform float _Angle;
void main() {
    vec2 size = vec2(textureSize(_MainTex, 0));
    float turn = radians(_Angle);
    mat2 rotation = mat2(cos(turn), sin(turn), -sin(turn), cos(turn));
    vec2 then = 0.5 + rotation * ((at - 0.5) * size) / size;
    vec2 inside = step(vec2(0), then) * step(then, vec2(1));
    float share = _PreviousOpacity * inside.x * inside.y;
    result = mix(texture(_MainTex, at), texture(_Last, then), share);
}
)";

/// Smooth noise from 0 to 1. This code is inserted before the code of each effect.
constexpr std::string_view kNoise = R"(
float dot_noise(vec2 p) {
    vec2 part = fract(p * vec2(0.1031, 0.1137));
    part += dot(part, part.yx + 19.19);
    return fract((part.x + part.y) * part.x);
}
float noise(vec2 p) {
    vec2 cell = floor(p), part = fract(p);
    part = part * part * (3.0 - 2.0 * part);
    float low = mix(dot_noise(cell), dot_noise(cell + vec2(1, 0)), part.x);
    float high = mix(dot_noise(cell + vec2(0, 1)), dot_noise(cell + vec2(1, 1)), part.x);
    return mix(low, high, part.y);
}
float banks(vec2 p) { return noise(p) * 0.55 + noise(p * 2.3 + 7.0) * 0.3 + noise(p * 5.1) * 0.15; }
)";

// Covers the image in irregular patches while `_Threshold` goes from 0 to 1. `covered_at` lies
// between 0.1 and 0.9, so `edge` is at most -0.2 at threshold 0, which leaves the image untouched,
// and at least 0.2 at threshold 1, which covers all of it with `_Color`. In between, a patch first
// appears in `_Color2` and then turns into `_Color`.
constexpr std::string_view kFade = R"(
uniform float _Threshold;
uniform vec4 _Color2;
void main() {
    float covered_at = banks(at * vec2(16, 9) * 0.8) * 0.8 + 0.1;
    float edge = _Threshold * 1.2 - 0.1 - covered_at;
    vec4 cover = mix(premultiplied(_Color2), premultiplied(_Color), smoothstep(0.0, 0.08, edge));
    result = mix(texture(_MainTex, at), cover, smoothstep(-0.02, 0.02, edge));
}
)";

// Shifts the image in moving waves, by up to `_WaveWidth` of its size, and lays uneven fog over
// it. A positive `_Blend` tints towards `_Color`, by at most 2 * 0.35 = 70%. A negative one
// darkens instead: -1 leaves 60% of the light where the fog is thickest. At 0, only the waves
// remain.
constexpr std::string_view kWaveFog = R"(
uniform float _Blend;
uniform float _WaveSpeed;
uniform float _WaveWidth;
void main() {
    float wave = sin(at.y * 30.0 + seconds * _WaveSpeed * 0.1);
    vec2 moved = at + vec2(wave, cos(at.x * 24.0 + seconds * _WaveSpeed * 0.07)) * _WaveWidth;
    vec4 colour = texture(_MainTex, moved);
    float fog = banks(at * vec2(8, 4.5) + vec2(seconds * _WaveSpeed * 0.01, wave * 0.1));
    vec3 tinted = mix(colour.rgb, _Color.rgb, clamp(_Blend, 0.0, 2.0) * 0.35 * fog);
    result = vec4(tinted * (1.0 + min(_Blend, 0.0) * 0.4 * fog), colour.a);
}
)";

// Four units of noise span the width and 2.25 the height, so banks aren't stretched at 16:9, and a
// `_Scroll` of 1 on either axis moves them by one image width. `_Scroll.y` is negated because `at`
// counts upwards. At `_Alpha` 1, the thickest places reach 1.25 * 0.8 = 1 and hide the image.
constexpr std::string_view kWhiteFog = R"(
uniform float _Alpha;
uniform vec4 _Scroll;
void main() {
    vec2 place = at * vec2(4.0, 2.25) + vec2(_Scroll.x, -_Scroll.y) * 4.0 + seconds * vec2(0.06, 0.02);
    float bank = smoothstep(0.25, 0.85, banks(place));
    // Banks of fog would be invisible over snow. So if the fog is dense, it mainly becomes thicker
    // from the centre of the image to its edges.
    vec2 size = vec2(textureSize(_MainTex, 0));
    float far = smoothstep(0.2, 0.85, length((at - 0.5) * size / size.y));
    float fog = mix(bank, far * (0.85 + 0.4 * bank), smoothstep(0.4, 0.6, _Alpha)) * _Alpha;
    vec4 colour = texture(_MainTex, at);
    result = mix(colour, vec4(0.93, 0.95, 1.0, 1.0), fog * 0.8);
}
)";

// The noise rises by 1.5 / 12 of the image height per second. Subtracting 0.5 centres the shift,
// so the image wobbles without drifting, by at most 0.01 of its size at `_Power` 1. The offset of
// 31 gives both axes different noise; otherwise everything would move along one diagonal.
constexpr std::string_view kHeat = R"(
uniform float _Power;
void main() {
    vec2 place = vec2(at.x * 24.0, at.y * 12.0 - seconds * 1.5);
    vec2 shimmer = vec2(noise(place), noise(place + 31.0)) - 0.5;
    result = texture(_MainTex, at + shimmer * _Power * 0.02);
}
)";

/// Keeps only the parts that are brighter than most of the image.
constexpr std::string_view kBright = R"(
void main() {
    vec4 colour = texture(_MainTex, at);
    float light = max(colour.r, max(colour.g, colour.b));
    result = vec4(colour.rgb * smoothstep(0.72, 1.1, light), 1.0);
}
)";

// Blurs along the one direction given by `_Step`; a blur in both directions takes two passes. The
// weights 0.28 + 2 * 0.22 + 2 * 0.14 add up to 1, so the brightness is kept.
constexpr std::string_view kBlur = R"(
uniform vec4 _Step;
void main() {
    vec4 sum = texture(_MainTex, at) * 0.28;
    sum += (texture(_MainTex, at + _Step.xy) + texture(_MainTex, at - _Step.xy)) * 0.22;
    sum += (texture(_MainTex, at + _Step.xy * 2.2) + texture(_MainTex, at - _Step.xy * 2.2)) * 0.14;
    result = sum;
}
)";

// Only 40% of the change in saturation is applied: a `_Saturation` of 2 gives a factor of 1.4.
// `_AddedLight` is scaled by `grey`, so dark places stay dark.
constexpr std::string_view kBloom = R"(
uniform sampler2D _Glow;
uniform float _Strength;
uniform float _Saturation;
uniform vec4 _AddedLight;
void main() {
    vec4 colour = texture(_MainTex, at);
    vec3 glow = texture(_Glow, at).rgb;
    float grey = dot(colour.rgb, vec3(0.299, 0.587, 0.114));
    vec3 stronger = mix(vec3(grey), colour.rgb, 1.0 + (_Saturation - 1.0) * 0.4);
    // The brighter a colour is, the less glow is added to it. Otherwise, snow and marble would lose
    // their details.
    vec3 room = _Strength > 0.0 ? 1.0 - clamp(stronger, 0.0, 1.0) : vec3(1.0);
    glow *= _Strength * _Color.rgb * room;
    result = vec4(stronger + glow + _AddedLight.rgb * grey * 0.35, colour.a);
}
)";

// Both views point to string literals, which exist as long as the program runs.
struct ShaderSource {
    std::string_view name, code;
};
// The names are the keys for materials. `add_effect_shaders` pairs this table with the joined
// codes by index, so both need the same order.
constexpr ShaderSource kShaders[] = {
    {"twirl", kTwirl},         {"vortex", kVortex},      {"vignette", kVignette},
    {"sepia", kSepia},         {"invert", kInvert},      {"threshold fade", kFade},
    {"wave fog", kWaveFog},    {"white fog", kWhiteFog}, {"heat", kHeat},
    {"bloom bright", kBright}, {"bloom blur", kBlur},    {"bloom", kBloom},
    {"copy", kCopy},           {"dissolve", kDissolve},  {"trail", kTrail},
};

/// The complete code of each effect. Materials use it while the program is running, so it has to
/// stay in memory.
std::vector<std::string> complete_codes() {
    std::vector<std::string> codes;
    for (const ShaderSource& shader : kShaders) {
        // The noise comes first because GLSL needs a function to be declared before it is used.
        codes.push_back(std::string(kNoise) + std::string(shader.code));
    }
    return codes;
}

}  // namespace

void add_effect_shaders() {
    // Built at the first call and never changed, so the strings stay where they are.
    static const std::vector<std::string> codes = complete_codes();
    for (std::size_t i = 0; i < codes.size(); ++i) {
        // No blending, because each effect already includes the image in its `result`.
        rt::add_shader({kShaders[i].name, codes[i], rt::Blend::none});
    }
}

}  // namespace seirinki
