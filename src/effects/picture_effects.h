#pragma once

#include "runtime/camera.h"
#include "runtime/material.h"

namespace seirinki {

// Post-processing effects: components of a camera's object that change the camera's whole image.
// They are off by default. To switch one on: `layer_camera(app, 1)->get<Twirl>()->set_on(true)`.

/// Applies a shader to the camera's image.
class PictureEffect : public rt::ImageEffect {
  public:
    bool on_image(const std::shared_ptr<rt::Texture>& source,
                  const std::shared_ptr<rt::Texture>& target) override;

  protected:
    explicit PictureEffect(std::string_view shader);
    PictureEffect(const PictureEffect&) = default;
    /// Sets the shader's parameters. Called in every frame.
    virtual void tell(rt::Parameters&) {}

  private:
    rt::Material material_;
};

/// Twists the image around its centre by up to `angle` degrees.
struct Twirl : PictureEffect {
    Twirl() : PictureEffect("twirl") {}
    void tell(rt::Parameters& values) override { values.set("_Angle", angle); }
    float angle = 0;
};

/// Twists the whole image into a whirl.
struct Vortex : PictureEffect {
    Vortex() : PictureEffect("vortex") {}
    void tell(rt::Parameters& values) override { values.set("_Angle", angle); }
    float angle = 0;
};

/// Darkens and blurs the corners of the image. Both values are from 0 to 1.
struct Vignette : PictureEffect {
    Vignette() : PictureEffect("vignette") {}
    void tell(rt::Parameters& values) override {
        values.set("_Intensity", intensity);
        values.set("_Blur", blur);
    }
    float intensity = 0, blur = 0;
};

struct SepiaTone : PictureEffect {
    SepiaTone() : PictureEffect("sepia") {}
};

struct InvertColor : PictureEffect {
    InvertColor() : PictureEffect("invert") {}
};

/// Fades from an earlier frame to the current one. It switches itself off, so it has to be switched
/// on again for every frame.
class Dissolve : public PictureEffect {
  public:
    Dissolve() : PictureEffect("dissolve"), copy_("copy") {}
    bool on_image(const std::shared_ptr<rt::Texture>& source,
                  const std::shared_ptr<rt::Texture>& target) override;

    /// Opacity of the earlier frame; 0 = store the current frame as the earlier one.
    float share = 0;
    /// How far the view has moved since the earlier frame, and how much larger the zoom was then.
    rt::Vec4 moved{0, 0, 1, 0};
    /// The current and the earlier position of the leader. The earlier frame isn't shown at these
    /// positions, because a walking leader would be visible twice.
    rt::Vec4 leader{0};
    /// Half of the leader's size, or 0 to fade the leader like all other characters.
    rt::Vec2 body{0};

  protected:
    void tell(rt::Parameters& values) override;

  private:
    rt::Material copy_;
    std::shared_ptr<rt::Texture> last_;
    std::int64_t taken_ = 0;
};

/// Leaves a trail of earlier frames, which rotates around the centre and fades out.
class Trail : public PictureEffect {
  public:
    Trail() : PictureEffect("trail"), copy_("copy") {}
    bool on_image(const std::shared_ptr<rt::Texture>& source,
                  const std::shared_ptr<rt::Texture>& target) override;

    float strength = 0;  ///< from 0 to 1; at 1 the trail lasts for one or two seconds
    float turn = 1;      ///< rotation in degrees per frame

  protected:
    void tell(rt::Parameters& values) override;
    void hidden() override { last_ = nullptr; }

  private:
    rt::Material copy_;
    std::shared_ptr<rt::Texture> last_;  ///< at half the width and height
};

/// Makes bright areas glow beyond their edges and intensifies the colours of the image.
class Bloom : public PictureEffect {
  public:
    Bloom();
    bool on_image(const std::shared_ptr<rt::Texture>& source,
                  const std::shared_ptr<rt::Texture>& target) override;

    float strength = 0;
    rt::Colour tint{1, 1, 1, 1};
    float colours = 1;
    rt::Colour extra{0, 0, 0, 0};  ///< light that is added to bright areas

  protected:
    void tell(rt::Parameters& values) override;

  private:
    rt::Material bright_, blur_;
    std::shared_ptr<rt::Texture> glow_, blurred_;  ///< at a quarter of the width and height
};

}  // namespace seirinki
