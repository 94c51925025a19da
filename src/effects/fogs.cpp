#include "effects/fogs.h"

#include "render/colours.h"

namespace seirinki {

void FadeShader::fade(float from, float to, int time) {
    way_ = {from, to, time, 1};
    set_on(true);
}

void FadeShader::update() {
    if (!way_.done()) {
        ++way_.passed;
    } else if (way_.to == 0) {
        set_on(false);
    }
}

void FadeShader::tell(rt::Parameters& values) {
    values.set("_Color", color);
    values.set("_Color2", color2);
    values.set("_Threshold", threshold());
}

void WaveFog::SetParamater(int color, float blend, float waveSpeed, float waveWidth) {
    const Colour c = colour_of(color);
    color_ = {c.r, c.g, c.b, 1};
    blend_ = (color & 0xffffff) == 0 ? -blend : blend;
    wave_speed_ = waveSpeed;
    wave_width_ = waveWidth;
}

void WaveFog::tell(rt::Parameters& values) {
    values.set("_Color", color_);
    values.set("_Blend", blend_);
    values.set("_WaveSpeed", wave_speed_);
    values.set("_WaveWidth", wave_width_);
}

void WhiteFog::FadeIn(int time, float next) {
    way_ = {alpha(), next, time, 1};
    set_on(true);
}

void WhiteFog::FadeOut(int time) {
    way_ = {alpha(), 0, time, 1};
    if (time == 0) set_on(false);
}

void WhiteFog::tell(rt::Parameters& values) {
    constexpr float kDotsABank = 960;
    values.set("_Alpha", alpha() * share);
    values.set("_Scroll", rt::Vec4(scroll / kDotsABank, 0, 0));
}

}  // namespace seirinki
