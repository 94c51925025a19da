#pragma once

#include "effects/picture_effects.h"

namespace seirinki {

// Fogs and a fade over the whole picture of a camera. Times are displayed frames.

/// A value that changes evenly from one number to another.
struct Ramp {
    float from = 0, to = 0;
    int frames = 0, passed = 0;

    float value() const {
        return frames <= 0 ? to : from + (to - from) * static_cast<float>(passed) / frames;
    }
    bool done() const { return passed >= frames; }
};

/// Covers the picture bit by bit with a colour, and uncovers it.
class FadeShader : public PictureEffect {
  public:
    FadeShader() : PictureEffect("threshold fade") {}
    void FadeIn(int time) { fade(0, 1, time); }
    void FadeOut(int time) { fade(1, 0, time); }
    float threshold() const { return way_.value(); }  ///< 0 nothing covered, 1 everything

    rt::Colour color{0, 0, 0, 1};             ///< of the covered parts
    rt::Colour color2{0.16f, 0.2f, 0.5f, 1};  ///< of their rims

  protected:
    void tell(rt::Parameters& values) override;
    void update() override;

  private:
    void fade(float from, float to, int time);
    Ramp way_;
};

/// Distorts the picture with waves and tints it.
class WaveFog : public PictureEffect {
  public:
    WaveFog() : PictureEffect("wave fog") {}
    /// `color` is 0xRRGGBB; black darkens.
    void SetParamater(int color, float blend, float waveSpeed, float waveWidth);

  protected:
    void tell(rt::Parameters& values) override;

  private:
    rt::Colour color_{1, 1, 1, 1};
    float blend_ = 1.2f, wave_speed_ = 20, wave_width_ = 0.005f;
};

/// White banks of fog that drift over the map and stay with it when it scrolls.
class WhiteFog : public PictureEffect {
  public:
    WhiteFog() : PictureEffect("white fog") {}
    void FadeIn(int time, float next);
    void FadeOut(int time);  ///< with 0 the fog is switched off at once
    float alpha() const { return way_.value(); }

    rt::Vec2 scroll{0};  ///< of the map, in dots
    float share = 1;     ///< part of its opacity that is shown

  protected:
    void tell(rt::Parameters& values) override;
    void update() override { way_.passed += !way_.done(); }

  private:
    Ramp way_;
};

/// Air that shimmers with heat.
struct HeatFog : PictureEffect {
    HeatFog() : PictureEffect("heat") {}
    void tell(rt::Parameters& values) override { values.set("_Power", power); }
    float power = 0;
};

}  // namespace seirinki
