#pragma once

#include "runtime/camera.h"
#include "runtime/material.h"

namespace seirinki {

// Components of a camera's object that change the whole picture as it stands after that camera.
// They start switched off: `layer_camera(app, 1)->get<Twirl>()->set_on(true)`.

/// Draws the picture through a shader.
class PictureEffect : public rt::ImageEffect {
  public:
    bool on_image(const std::shared_ptr<rt::Texture>& source,
                  const std::shared_ptr<rt::Texture>& target) override;

  protected:
    explicit PictureEffect(std::string_view shader);
    PictureEffect(const PictureEffect&) = default;
    /// Gives the shader its values, in every frame.
    virtual void tell(rt::Parameters&) {}

  private:
    rt::Material material_;
};

/// Turns the middle of the picture by up to `angle` degrees.
struct Twirl : PictureEffect {
    Twirl() : PictureEffect("twirl") {}
    void tell(rt::Parameters& values) override { values.set("_Angle", angle); }
    float angle = 0;
};

/// Pulls the whole picture into a whirl.
struct Vortex : PictureEffect {
    Vortex() : PictureEffect("vortex") {}
    void tell(rt::Parameters& values) override { values.set("_Angle", angle); }
    float angle = 0;
};

/// Darkens and blurs the corners, from 0 to 1.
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

/// Fades from an earlier picture to the current one. It has to be switched on again for each
/// picture.
class Dissolve : public PictureEffect {
  public:
    Dissolve() : PictureEffect("dissolve"), copy_("copy") {}
    bool on_image(const std::shared_ptr<rt::Texture>& source,
                  const std::shared_ptr<rt::Texture>& target) override;

    float share = 0;  ///< of the old picture; 0 stores the current picture as the old one
    /// How far the view has moved since the old picture, and how much nearer it was then.
    rt::Vec4 moved{0, 0, 1, 0};
    /// Where the leader is, and was: at both places only the current picture is shown.
    rt::Vec4 leader{0};
    /// Half of the leader's size, or 0 to let the leader fade like everybody else.
    rt::Vec2 body{0};

  protected:
    void tell(rt::Parameters& values) override;

  private:
    rt::Material copy_;
    std::shared_ptr<rt::Texture> last_;
    std::int64_t taken_ = 0;
};

/// Leaves a trail of earlier pictures, which turns about the middle and fades.
class Trail : public PictureEffect {
  public:
    Trail() : PictureEffect("trail"), copy_("copy") {}
    bool on_image(const std::shared_ptr<rt::Texture>& source,
                  const std::shared_ptr<rt::Texture>& target) override;

    float strength = 0;  ///< from 0 to 1; at 1 the trail lasts for a second or two
    float turn = 1;      ///< degrees from one picture to the next

  protected:
    void tell(rt::Parameters& values) override;
    void hidden() override { last_ = nullptr; }

  private:
    rt::Material copy_;
    std::shared_ptr<rt::Texture> last_;  ///< half as wide and high
};

/// Lets bright places shine over their edges and strengthens the picture's colours.
class Bloom : public PictureEffect {
  public:
    Bloom();
    bool on_image(const std::shared_ptr<rt::Texture>& source,
                  const std::shared_ptr<rt::Texture>& target) override;

    float strength = 0;
    rt::Colour tint{1, 1, 1, 1};
    float colours = 1;
    rt::Colour extra{0, 0, 0, 0};  ///< light added where it is bright

  protected:
    void tell(rt::Parameters& values) override;

  private:
    rt::Material bright_, blur_;
    std::shared_ptr<rt::Texture> glow_, blurred_;  ///< a quarter as wide and high
};

}  // namespace seirinki
