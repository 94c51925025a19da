/*
 * Drives the fade and the white fog with a Ramp and passes the current values to the shaders.
 * Starting a change replaces the ramp, update() counts its frames, and set_parameters() reads the
 * value reached so far.
 */
#include "effects/fogs.h"

#include "render/colours.h"

namespace seirinki {
namespace {
// With 10 frames from 0 to 1, the value starts at 0.1 and is complete after nine updates.
constexpr int kFirstFrame = 1;  ///< a change is already visible in its first frame
}

void FadeShader::fade(float from, float to, int time) {
    ramp_ = {from, to, time, kFirstFrame};
    set_enabled(true);
}

void FadeShader::update() {
    if (!ramp_.is_finished()) {
        ++ramp_.elapsed_frames;
    } else if (ramp_.to == 0) {
        // Switches off one update after the end was reached; a fade to 1 stays enabled, because
        // the screen must remain covered.
        set_enabled(false);
    }
}

void FadeShader::set_parameters(rt::Parameters& values) {
    values.set("_Color", color);
    values.set("_Color2", color2);
    values.set("_Threshold", threshold());
}

void WaveFog::SetParamater(int color, float blend, float waveSpeed, float waveWidth) {
    const Colour c = colour_of(color);
    color_ = {c.r, c.g, c.b, 1};
    // The mask ignores bits above 0xRRGGBB.
    const bool is_black = (color & 0xffffff) == 0;
    blend_ = is_black ? -blend : blend;  // negative values darken the image
    wave_speed_ = waveSpeed;
    wave_width_ = waveWidth;
}

void WaveFog::set_parameters(rt::Parameters& values) {
    values.set("_Color", color_);
    values.set("_Blend", blend_);
    values.set("_WaveSpeed", wave_speed_);
    values.set("_WaveWidth", wave_width_);
}

void WhiteFog::FadeIn(int time, float next) {
    // Starts from the current alpha, so a change that interrupts another one doesn't jump.
    ramp_ = {alpha(), next, time, kFirstFrame};
    set_enabled(true);
}

void WhiteFog::FadeOut(int time) {
    ramp_ = {alpha(), 0, time, kFirstFrame};
    if (time == 0) set_enabled(false);
}

void WhiteFog::set_parameters(rt::Parameters& values) {
    constexpr float kBankWidth = 960;
    values.set("_Alpha", alpha() * opacity_factor);
    values.set("_Scroll", rt::Vec4(scroll / kBankWidth, 0, 0));
}

}  // namespace seirinki
