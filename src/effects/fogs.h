#pragma once

#include "effects/picture_effects.h"

namespace seirinki {

// Fog effects and a fade that cover the whole image of a camera. Times are in displayed frames.

/// A value that changes linearly from one number to another.
struct Ramp {
    float from = 0, to = 0;
    int frames = 0, elapsed_frames = 0;

    float value() const {
        return frames <= 0 ? to : from + (to - from) * static_cast<float>(elapsed_frames) / frames;
    }
    bool is_finished() const { return elapsed_frames >= frames; }
};

/// Gradually covers the screen with a colour, in irregular patches, and uncovers it again.
class FadeShader : public PostEffect {
  public:
    FadeShader() : PostEffect("threshold fade") {}
    void FadeIn(int time) { fade(0, 1, time); }
    void FadeOut(int time) { fade(1, 0, time); }
    /// 0 = nothing is covered, 1 = everything is covered.
    float threshold() const { return ramp_.value(); }

    rt::Colour color{0, 0, 0, 1};             ///< colour of the covered parts
    rt::Colour color2{0.16f, 0.2f, 0.5f, 1};  ///< colour of their edges

  protected:
    void set_parameters(rt::Parameters& values) override;
    void update() override;

  private:
    void fade(float from, float to, int time);
    Ramp ramp_;
};

/// Distorts the image with waves and tints it.
class WaveFog : public PostEffect {
  public:
    WaveFog() : PostEffect("wave fog") {}
    /// `color` is 0xRRGGBB. Black darkens the image.
    void SetParamater(int color, float blend, float waveSpeed, float waveWidth);

  protected:
    void set_parameters(rt::Parameters& values) override;

  private:
    rt::Colour color_{1, 1, 1, 1};
    float blend_ = 1.2f, wave_speed_ = 20, wave_width_ = 0.005f;
};

/// White banks of fog that drift over the map and scroll with it.
class WhiteFog : public PostEffect {
  public:
    WhiteFog() : PostEffect("white fog") {}
    void FadeIn(int time, float next);
    void FadeOut(int time);  ///< 0 = switches the fog off immediately
    float alpha() const { return ramp_.value(); }

    rt::Vec2 scroll{0};        ///< of the map, in pixels
    float opacity_factor = 1;  ///< factor for the opacity, from 0 to 1

  protected:
    void set_parameters(rt::Parameters& values) override;
    void update() override { ramp_.elapsed_frames += !ramp_.is_finished(); }

  private:
    Ramp ramp_;
};

/// Heat haze.
struct HeatFog : PostEffect {
    HeatFog() : PostEffect("heat") {}
    void set_parameters(rt::Parameters& values) override { values.set("_Power", power); }
    float power = 0;
};

}  // namespace seirinki
