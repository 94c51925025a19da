#pragma once

#include "runtime/camera.h"
#include "runtime/material.h"

namespace seirinki {

// Post-processing effects: components of a camera's object that change the camera's whole image.
// They are off by default. To switch one on: `layer_camera(app,
// 1)->get<Twirl>()->set_enabled(true)`.

/// Applies a shader to the camera's image.
class PostEffect : public rt::ImageEffect {
  public:
    bool on_image(const std::shared_ptr<rt::Texture>& source,
                  const std::shared_ptr<rt::Texture>& target) override;

  protected:
    explicit PostEffect(std::string_view shader);
    PostEffect(const PostEffect&) = default;
    /// Sets the shader's parameters. Called in every frame.
    virtual void set_parameters(rt::Parameters&) {}

  private:
    rt::Material material_;
};

/// Twists the image around its centre by up to `angle` degrees.
struct Twirl : PostEffect {
    Twirl() : PostEffect("twirl") {}
    void set_parameters(rt::Parameters& values) override { values.set("_Angle", angle); }
    float angle = 0;
};

/// Twists the whole image into a whirl.
struct Vortex : PostEffect {
    Vortex() : PostEffect("vortex") {}
    void set_parameters(rt::Parameters& values) override { values.set("_Angle", angle); }
    float angle = 0;
};

/// Darkens and blurs the corners of the image. Both values are from 0 to 1.
struct Vignette : PostEffect {
    Vignette() : PostEffect("vignette") {}
    void set_parameters(rt::Parameters& values) override {
        values.set("_Intensity", intensity);
        values.set("_Blur", blur);
    }
    float intensity = 0, blur = 0;
};

struct SepiaTone : PostEffect {
    SepiaTone() : PostEffect("sepia") {}
};

struct InvertColor : PostEffect {
    InvertColor() : PostEffect("invert") {}
};

/// Fades from an earlier frame to the current one. It switches itself off, so it has to be switched
/// on again for every frame.
class Dissolve : public PostEffect {
  public:
    Dissolve() : PostEffect("dissolve"), copy_material_("copy") {}
    bool on_image(const std::shared_ptr<rt::Texture>& source,
                  const std::shared_ptr<rt::Texture>& target) override;

    /// Opacity of the earlier frame; 0 = store the current frame as the earlier one.
    float previous_opacity = 0;
    /// How far the view has moved since the earlier frame, and how much larger the zoom was then.
    rt::Vec4 view_change{0, 0, 1, 0};
    /// The current and the earlier position of the leader. The earlier frame isn't shown at these
    /// positions, because a walking leader would be visible twice.
    rt::Vec4 leader{0};
    /// Half of the leader's size, or 0 to fade the leader like all other characters.
    rt::Vec2 leader_half_size{0};

  protected:
    void set_parameters(rt::Parameters& values) override;

  private:
    rt::Material copy_material_;
    std::shared_ptr<rt::Texture> previous_frame_;
    std::int64_t capture_frame_ = 0;
};

/// Leaves a trail of earlier frames, which rotates around the centre and fades out.
class Trail : public PostEffect {
  public:
    Trail() : PostEffect("trail"), copy_material_("copy") {}
    bool on_image(const std::shared_ptr<rt::Texture>& source,
                  const std::shared_ptr<rt::Texture>& target) override;

    float strength = 0;  ///< from 0 to 1; at 1 the trail lasts for one or two seconds
    float rotation = 1;  ///< rotation in degrees per frame

  protected:
    void set_parameters(rt::Parameters& values) override;
    void on_hidden() override { previous_frame_ = nullptr; }

  private:
    rt::Material copy_material_;
    std::shared_ptr<rt::Texture> previous_frame_;  ///< at half the width and height
};

/// Makes bright areas glow beyond their edges and intensifies the colours of the image.
class Bloom : public PostEffect {
  public:
    Bloom();
    bool on_image(const std::shared_ptr<rt::Texture>& source,
                  const std::shared_ptr<rt::Texture>& target) override;

    float strength = 0;
    rt::Colour tint{1, 1, 1, 1};
    float saturation = 1;
    rt::Colour added_light{0, 0, 0, 0};  ///< light that is added to bright areas

  protected:
    void set_parameters(rt::Parameters& values) override;

  private:
    rt::Material bright_material_, blur_material_;
    std::shared_ptr<rt::Texture> glow_, blurred_;  ///< at a quarter of the width and height
};

}  // namespace seirinki
