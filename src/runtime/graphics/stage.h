#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "runtime/graphics/gl.h"
#include "runtime/graphics/kept_ground.h"
#include "runtime/renderer.h"
#include "runtime/texture.h"

namespace rt {

class Camera;
struct Piece;
struct Program;
struct Shader;

/// Draws a scene's cameras into one picture, with OpenGL ES 3.0.
class Stage : public Painter {
  public:
    Stage(int width, int height);
    ~Stage() override;

    void resize(int width, int height);
    /// Draws what all cameras see, by their depth.
    void paint(const Scene& scene);
    const std::shared_ptr<Texture>& picture() const { return picture_; }

    void draw(Mesh& mesh, const Mesh::Part& part, const Material& material, const Parameters& own,
              const Mat4& to_world) override;
    View view() const override { return view_; }
    void blit(const std::shared_ptr<Texture>& source, const Texture& target,
              const Material& material);
    /// Tries out ways of drawing before they are needed. Drivers, above all software, compile code
    /// for each combination of shader and settings when they first meet it, and the frame has to
    /// wait. This draws one of the first combinations unseen, or all that are left if `loading`,
    /// while a sign of loading is shown. Call it in every frame.
    void rehearse(bool loading);

    float margin_light = 0;  ///< see `Machine::set_margin_light`

  private:
    /// Lower layers are painted first, then lower orders, then what is farther away.
    struct Order {
        int layer = 0;
        int order = 0;
        float nearness = 0;
        auto operator<=>(const Order&) const = default;
    };
    struct Seen {
        Renderer* renderer;
        Order outside;        ///< among everything else
        std::uint64_t group;  ///< keeps groups apart whose order is the same
        Order inside;         ///< within its group
    };

    void paint(const Camera& camera);
    Seen look_at(Renderer& renderer, const Mat4& to_camera) const;
    Vec4 light_at(const Vec3& place) const;
    void apply_effects(const Camera& camera);
    void aim_at(const Texture& target, Vec2 size);
    void clear_margins(const std::vector<Camera*>& cameras);
    void continue_picture(const Rect& view);
    void set_depth(bool test, bool write);
    struct Programs;
    const Programs& programs(const std::string& shader);
    std::shared_ptr<Program> build(const Shader& shader, std::string_view code);
    void draw_in_software(const Piece& piece, bool figure);
    void set_parameters(const Program& program, const Piece& piece, const Vec4& light);
    void bind_picture(GLint unit, const Texture& picture, const Piece& piece);

    std::shared_ptr<Texture> picture_;
    std::shared_ptr<Texture> spare_;                  ///< where image effects draw the next picture
    std::array<std::shared_ptr<Texture>, 5> coarse_;  ///< ever smaller copies of the picture
    std::shared_ptr<Texture> white_;
    Mesh whole_;  ///< a square over everything, for `blit`
    struct Programs {
        const Shader* shader = nullptr;
        std::shared_ptr<Program> any;
        std::shared_ptr<Program> white;  ///< for pieces without a tint
    };
    KeptGround ground_;  ///< only used by software rendering
    std::map<std::string, Programs, std::less<>> programs_;
    std::map<std::string_view, std::shared_ptr<Program>> shared_;  ///< by code, without defaults
    std::size_t rehearsed_ = 0;  ///< how many ways of drawing were tried
    int compiler_rests_ = 0;     ///< frames until the driver's compiler is released
    // Of the frame being drawn.
    std::vector<Renderer*> renderers_;
    std::vector<Light*> lights_;
    bool grouped_ = false;  ///< whether the scene has any `SortGroup`
    Colour ambient_;
    std::vector<Seen> seen_;
    /// The depth buffer is only attached when a piece needs it, and is cleared then if it is
    /// `forgotten`.
    enum class Depth { forgotten, kept, ready };
    Depth depth_ = Depth::forgotten;
    const Texture* target_ = nullptr;
    std::uint32_t mask_ = 0;
    gl::Name exact_pictures_{gl::Kind::sampler};  ///< takes the nearest pixel
    gl::Name whole_pictures_{gl::Kind::sampler};  ///< samples without smaller copies
    Vec2 view_size_{1};                           ///< of the camera, in pixels
    GLint view_x_ = 0, view_y_ = 0;               ///< its lower left corner
    View view_{};
    Mat4 to_clip_{1};
    bool crooked_ = false;    ///< a piece that isn't `is_straight` was painted for this camera
    bool of_figure_ = false;  ///< the object that is drawn has a parent, as parts of figures do
    float seconds_ = 0;
};

}  // namespace rt
