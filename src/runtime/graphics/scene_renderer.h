#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "runtime/graphics/background_cache.h"
#include "runtime/graphics/gl.h"
#include "runtime/renderer.h"
#include "runtime/texture.h"

namespace rt {

class Camera;
struct DrawCall;
struct Program;
struct Shader;

/// Draws what a scene's cameras see into one image, with OpenGL ES 3.0.
class SceneRenderer : public Painter {
  public:
    SceneRenderer(int width, int height);
    ~SceneRenderer() override;

    void resize(int width, int height);
    /// Draws all cameras in the order of their depth.
    void draw_scene(const Scene& scene);
    const std::shared_ptr<Texture>& framebuffer() const { return framebuffer_; }

    void draw(Mesh& mesh, const Mesh::Submesh& submesh, const Material& material,
              const Parameters& overrides, const Mat4& to_world) override;
    View view() const override { return view_; }
    void blit(const std::shared_ptr<Texture>& source, const Texture& target,
              const Material& material);
    /// Compiles shader code before it is needed. Drivers, especially the software renderer, compile
    /// code for each combination of shader and settings on first use, which would delay that frame.
    /// Call once per frame: each call draws one of the combinations that the title screen uses into
    /// an invisible texture. If `loading` is set, because a loading indicator is shown, a single
    /// call draws all remaining combinations, including those of maps and battles.
    void warm_up_shaders(bool loading);

    float margin_brightness = 0;  ///< see `Machine::set_margin_brightness`

  private:
    /// Renderers are drawn by ascending layer, then by ascending order, then from far to near.
    struct Order {
        int layer = 0;
        int order = 0;
        float nearness = 0;
        auto operator<=>(const Order&) const = default;
    };
    struct DrawEntry {
        Renderer* renderer;
        Order outer_order;    ///< position among all renderers and groups
        std::uint64_t group;  ///< separates groups that have the same order
        Order inner_order;    ///< position within its group
    };

    void release_idle_compiler();
    void read_scene(const Scene& scene);
    void draw_camera(const Camera& camera);
    void collect_draw_entries(const Mat4& to_camera);
    DrawEntry make_draw_entry(Renderer& renderer, const Mat4& to_camera) const;
    Vec4 light_at(const Vec3& position) const;
    void apply_effects(const Camera& camera);
    void set_target(const Texture& target, Vec2 size);
    void clear_margins(const std::vector<Camera*>& cameras);
    std::shared_ptr<Texture> shrink_frame();
    void fill_margins(const Rect& view);
    /// A margin beside a view that is smaller than the image.
    struct Margin {
        int axis;          ///< 0 = x, 1 = y
        bool is_at_start;  ///< at the left or at the bottom
        float size;        ///< as a fraction of the image
    };
    void draw_margin(const Margin& margin, const Parameters& overrides);
    void set_depth(bool test, bool write);
    struct Programs;
    const Programs& programs(const std::string& shader);
    /// How a piece shows its texture.
    enum class Look {
        unchanged,  ///< with its own colours
        tinted,     ///< multiplied by a colour
        other       ///< changed by the material's shader
    };
    /// The program that draws a piece.
    struct ProgramChoice {
        const Program& program;
        Look look;
    };
    ProgramChoice choose_program(const Programs& material_programs, const DrawCall& draw_call,
                                 const Vec4& light);
    std::shared_ptr<Program> compile(const Shader& shader, std::string_view code);
    void draw_in_software(const DrawCall& draw_call, bool is_figure);
    void draw_background(const DrawCall& draw_call, const Vec4& tint);
    struct ShaderCombination;
    void warm_up(const ShaderCombination& combination);
    void set_parameters(const Program& program, const DrawCall& draw_call, const Vec4& light);
    void bind_texture(GLint unit, const Texture& texture, const DrawCall& draw_call);

    std::shared_ptr<Texture> framebuffer_;
    std::shared_ptr<Texture> effect_target_;  ///< target for the next image effect
    /// Copies of the finished frame, each half as large as the one before. The last one is used for
    /// the blurred margins beside the frame.
    std::array<std::shared_ptr<Texture>, 5> halved_copies_;
    std::shared_ptr<Texture> white_texture_;
    Mesh full_quad_;  ///< a rectangle that covers the whole target, for `blit`
    struct Programs {
        const Shader* shader = nullptr;
        std::shared_ptr<Program> general;
        std::shared_ptr<Program>
            untinted;  ///< faster; for pieces that keep their texture's colours
    };
    BackgroundCache background_cache_;  ///< only used by software rendering
    std::map<std::string, Programs, std::less<>> programs_;
    /// Compiled programs by their shader code, so that shaders with the same code can share them.
    /// Shaders with default values for their parameters (`Shader::defaults`) are not included.
    std::map<std::string_view, std::shared_ptr<Program>> programs_by_code_;
    std::size_t warm_up_count_ = 0;  ///< number of combinations tried so far
    int compiler_cooldown_ = 0;      ///< frames until the driver's compiler is released
    // State of the frame that is being drawn.
    std::vector<Renderer*> renderers_;
    std::vector<Light*> lights_;
    bool has_groups_ = false;  ///< whether the scene has any `SortGroup`
    Colour ambient_;
    std::vector<DrawEntry> draw_entries_;
    /// The depth buffer of the target, which is only attached when a piece needs it:
    /// - needs_clear = not attached yet; cleared when it is attached
    /// - preserved = not attached yet; keeps its content
    /// - attached = can be used
    enum class DepthBuffer { needs_clear, preserved, attached };
    DepthBuffer depth_buffer_ = DepthBuffer::needs_clear;
    const Texture* target_ = nullptr;
    std::uint32_t camera_mask_ = 0;
    gl::Resource nearest_sampler_{gl::Kind::sampler};  ///< uses the nearest pixel
    gl::Resource linear_sampler_{gl::Kind::sampler};   ///< ignores mipmaps
    Vec2 view_size_{1};                                ///< size of the camera's view in pixels
    GLint view_x_ = 0, view_y_ = 0;                    ///< lower left corner of the camera's view
    View view_{};
    Mat4 to_clip_{1};
    /// Whether a piece that isn't `is_axis_aligned` was drawn for this camera.
    bool has_rotated_draw_call_ = false;
    /// Whether the current object has a parent, as parts of figures do.
    bool is_figure_part_ = false;
    float seconds_ = 0;
};

}  // namespace rt
