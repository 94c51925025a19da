#include "runtime/graphics/scene_renderer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "runtime/camera.h"
#include "runtime/graphics/draw_call.h"
#include "runtime/graphics/program.h"
#include "runtime/log.h"
#include "runtime/memory.h"

namespace rt {

namespace {

/// Number of frames without a new shader after which the compiler is released.
constexpr int kCompilerCooldown = 60;

void set_blend(Blend blend) {
    switch (blend) {
        case Blend::none:
            glDisable(GL_BLEND);
            return;
        case Blend::alpha:
            glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
            break;
        case Blend::additive:
            glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
            break;
        case Blend::multiply:
            glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
            break;
    }
    glEnable(GL_BLEND);
}

/// Whether an object is scaled to zero. Figures do this to hide unused faces and hands.
bool has_zero_scale(const Mat4& to_world) {
    return to_world[0] == Vec4(0) || to_world[1] == Vec4(0);
}

/// Sets which side of triangles is hidden. If the object is mirrored, the sides are swapped,
/// because mirroring reverses the winding order of its triangles.
void set_cull(Cull cull, const Mat4& to_world) {
    if (cull == Cull::none) return glDisable(GL_CULL_FACE);
    glEnable(GL_CULL_FACE);
    const bool mirrored = glm::determinant(glm::mat3(to_world)) < 0;
    glCullFace((cull == Cull::back) != mirrored ? GL_BACK : GL_FRONT);
}

/// Fills the scissor rectangle with a colour.
void fill(const Colour& c) {
    glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
    glEnable(GL_SCISSOR_TEST);
    glClear(GL_COLOR_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
}

void draw_elements(std::uint32_t first, std::uint32_t count) {
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(first * sizeof(std::uint32_t)));
}

/// Returns the first camera that draws to the frame instead of a texture of its own, or null.
const Camera* find_main_camera(const std::vector<Camera*>& cameras) {
    const auto found = std::ranges::find(cameras, nullptr, &Camera::target);
    return found == cameras.end() ? nullptr : *found;
}

}  // namespace

SceneRenderer::SceneRenderer(int width, int height)
    : white_texture_(new Texture(Image(1, 1, {255, 255, 255, 255}))) {
    for (const Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
        full_quad_.vertices.push_back({Vec3(corner * 2.0f - 1.0f, 0), corner});
    }
    full_quad_.add_quad_indices(0);
    full_quad_.submeshes = {{.first = 0, .count = 6}};
    for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) {
        glSamplerParameteri(linear_sampler_.get(), filter, GL_LINEAR);
        glSamplerParameteri(nearest_sampler_.get(), filter, GL_NEAREST);
    }
    for (const GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
        glSamplerParameteri(linear_sampler_.get(), side, GL_CLAMP_TO_EDGE);
        glSamplerParameteri(nearest_sampler_.get(), side, GL_CLAMP_TO_EDGE);
    }
    resize(width, height);
}

SceneRenderer::~SceneRenderer() = default;

void SceneRenderer::resize(int width, int height) {
    framebuffer_ = Texture::create_render_target(width, height);
    effect_target_ = nullptr;
}

/// Releases the memory of the driver's compiler when it hasn't been used for a while.
void SceneRenderer::release_idle_compiler() {
    if (compiler_cooldown_ == 0) return;
    --compiler_cooldown_;
    if (compiler_cooldown_ > 0) return;
    glReleaseShaderCompiler();
    release_free_memory();
}

/// Stores the parts of the scene that all cameras need.
void SceneRenderer::read_scene(const Scene& scene) {
    constexpr double kTimeCycle = 3600;  // a float would become inexact for longer times
    seconds_ = static_cast<float>(std::fmod(scene.clock.now, kTimeCycle));
    renderers_ = scene.running_components<Renderer>();
    lights_ = scene.running_components<Light>();
    has_groups_ = !scene.running_components<SortGroup>().empty();
    ambient_ = scene.ambient;
}

void SceneRenderer::draw_scene(const Scene& scene) {
    gl::begin_frame();
    background_cache_.begin_frame();
    release_idle_compiler();
    read_scene(scene);
    std::vector<Camera*> cameras = scene.running_components<Camera>();
    std::ranges::stable_sort(cameras, {}, &Camera::depth);
    clear_margins(cameras);
    for (const Camera* camera : cameras) {
        draw_camera(*camera);
        if (!camera->target) apply_effects(*camera);
    }
    const Camera* main_camera = find_main_camera(cameras);
    if (main_camera && margin_brightness > 0) fill_margins(main_camera->viewport);
}

void SceneRenderer::draw_camera(const Camera& camera) {
    const Texture& target = camera.target ? *camera.target : *framebuffer_;
    target_ = &target;
    camera_mask_ = camera.mask;
    depth_buffer_ =
        camera.clear == Camera::Clear::nothing ? DepthBuffer::preserved : DepthBuffer::needs_clear;
    glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(target, gl::kWithoutDepth));
    const Rect& view = camera.viewport;
    const auto pixels = [](float fraction, int size) {
        return static_cast<GLint>(std::lround(fraction * static_cast<float>(size)));
    };
    const GLint left = pixels(view.x, target.width()),
                right = pixels(view.x + view.w, target.width());
    const GLint low = pixels(view.y, target.height()),
                high = pixels(view.y + view.h, target.height());
    if (right <= left || high <= low) return;
    glViewport(left, low, right - left, high - low);
    view_size_ = {right - left, high - low};
    view_x_ = left;
    view_y_ = low;
    glScissor(left, low, right - left, high - low);
    if (camera.clear == Camera::Clear::colour) fill(camera.background);

    const Mat4 to_camera = camera.view();
    to_clip_ = camera.projection() * to_camera;
    const Quat rotation = camera.object().world_rotation();
    view_ = {rotation * Vec3(1, 0, 0), rotation * Vec3(0, 1, 0), rotation * Vec3(0, 0, 1)};
    collect_draw_entries(to_camera);
    for (const DrawEntry& entry : draw_entries_) {
        // Figures, such as enemies, consist of several parts below a common object.
        is_figure_part_ = entry.renderer->object().parent() != nullptr;
        entry.renderer->draw(*this);
    }
    is_figure_part_ = false;
    if (has_rotated_draw_call_) glFlush();  // see `draw_in_software`
    has_rotated_draw_call_ = false;
}

/// Fills `draw_entries_` with the renderers that the current camera sees, in drawing order.
void SceneRenderer::collect_draw_entries(const Mat4& to_camera) {
    draw_entries_.clear();
    for (Renderer* renderer : renderers_) {
        const Object& object = renderer->object();
        const bool is_visible = camera_mask_ >> object.layer() & 1u;
        if (is_visible && !has_zero_scale(object.to_world()))
            draw_entries_.push_back(make_draw_entry(*renderer, to_camera));
    }
    std::ranges::stable_sort(draw_entries_, {}, [](const DrawEntry& entry) {
        return std::tie(entry.outer_order, entry.group, entry.inner_order);
    });
}

/// Returns the position of a renderer, or of the topmost group above it, in the drawing order.
SceneRenderer::DrawEntry SceneRenderer::make_draw_entry(Renderer& renderer,
                                                        const Mat4& to_camera) const {
    const auto nearness = [&](const Object& object) {
        return -(to_camera * Vec4(object.world_position(), 1)).z;
    };
    const Order renderer_order{renderer.sort_layer, renderer.sort_order,
                               nearness(renderer.object())};
    const SortGroup* group = nullptr;
    if (has_groups_) {
        for (const Object* above = &renderer.object(); above; above = above->parent()) {
            const SortGroup* found = above->get<SortGroup>();
            if (found && found->running()) group = found;
        }
    }
    if (!group) return {&renderer, renderer_order, 0, {}};
    return {&renderer,
            {group->sort_layer, group->sort_order, nearness(group->object())},
            static_cast<std::uint64_t>(group->object().id()),
            renderer_order};
}

/// Returns the sum of the ambient light and of all lights that reach a position in the world and
/// affect the current camera.
Vec4 SceneRenderer::light_at(const Vec3& position) const {
    Vec4 sum(ambient_.r, ambient_.g, ambient_.b, 1);
    for (const Light* light : lights_) {
        if (!(light->mask & camera_mask_)) continue;
        float brightness = light->intensity;
        if (light->range > 0) {
            const float closeness =
                1 - glm::distance(light->object().world_position(), position) / light->range;
            brightness *= closeness > 0 ? closeness * closeness : 0;
        }
        sum += Vec4(light->colour.r, light->colour.g, light->colour.b, 0) * brightness;
    }
    return sum;
}

/// Clears the image to black before the cameras draw, unless the first camera covers all of it.
void SceneRenderer::clear_margins(const std::vector<Camera*>& cameras) {
    const Camera* main_camera = find_main_camera(cameras);
    if (!main_camera || main_camera->clear != Camera::Clear::colour) return;
    if (main_camera->viewport == Rect{0, 0, 1, 1}) return;
    glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(*framebuffer_, gl::kWithoutDepth));
    glScissor(0, 0, framebuffer_->width(), framebuffer_->height());
    fill({0, 0, 0, 0});
}

/// Returns a small copy of the frame. Its size is halved step by step, so that every pixel
/// contributes and nothing flickers when the view moves.
std::shared_ptr<Texture> SceneRenderer::shrink_frame() {
    std::shared_ptr<Texture> source = framebuffer_;
    for (std::size_t i = 0; i < halved_copies_.size(); ++i) {
        const int half_width = std::max(1, framebuffer_->width() >> (i + 1)),
                  half_height = std::max(1, framebuffer_->height() >> (i + 1));
        std::shared_ptr<Texture>& half = halved_copies_[i];
        if (!half || half->width() != half_width || half->height() != half_height)
            half = Texture::create_render_target(half_width, half_height);
        view_size_ = {half_width, half_height};
        blit(source, *half, Material("copy"));
        source = half;
    }
    return source;
}

/// Fills the margins around a view that is smaller than the image with a blurred and darkened
/// continuation of its edge.
void SceneRenderer::fill_margins(const Rect& view) {
    constexpr float kMinMargin = 0.002F;  // narrower margins are rounding errors
    constexpr int kX = 0, kY = 1;
    const Margin margins[] = {
        {.axis = kX, .is_at_start = true, .size = view.x},
        {.axis = kY, .is_at_start = true, .size = view.y},
        {.axis = kX, .is_at_start = false, .size = 1 - view.x - view.w},
        {.axis = kY, .is_at_start = false, .size = 1 - view.y - view.h},
    };
    const auto is_hidden = [](const Margin& margin) { return margin.size < kMinMargin; };
    if (std::ranges::all_of(margins, is_hidden)) return;
    const std::shared_ptr<Texture> small_copy = shrink_frame();
    set_target(*framebuffer_, {framebuffer_->width(), framebuffer_->height()});
    Parameters overrides;
    overrides.set("_MainTex", small_copy);
    overrides.set("_Color", Vec4(margin_brightness, margin_brightness,
                                 std::min(1.2F * margin_brightness, 1.0F), 1));
    glEnable(GL_SCISSOR_TEST);
    for (const Margin& margin : margins) {
        if (!is_hidden(margin)) draw_margin(margin, overrides);
    }
    glDisable(GL_SCISSOR_TEST);
}

/// Fills a margin with the image, mirrored at the edge of the view and stretched there, so that the
/// edge stays in place.
void SceneRenderer::draw_margin(const Margin& margin, const Parameters& overrides) {
    // With a smaller factor, the margins would also show parts of the image further inside, and
    // buttons there would appear as blotches.
    constexpr float kStretch = 50;
    const int axis = margin.axis;
    const glm::ivec2 frame_size{framebuffer_->width(), framebuffer_->height()};
    const float edge = margin.is_at_start ? margin.size : 1 - margin.size;
    const int edge_pixel =
        static_cast<int>(std::lround(edge * static_cast<float>(frame_size[axis])));
    glm::ivec2 corner(0), size = frame_size;
    if (!margin.is_at_start) corner[axis] = edge_pixel;
    size[axis] = margin.is_at_start ? edge_pixel : frame_size[axis] - edge_pixel;
    glScissor(corner.x, corner.y, size.x, size.y);
    to_clip_ = Mat4(1);
    to_clip_[axis][axis] = -kStretch;
    // Moves the mirrored edge back to where it was. Positions go from -1 to 1 here.
    to_clip_[3][axis] = (1 + kStretch) * (2 * edge - 1);
    draw(full_quad_, full_quad_.submeshes[0], Material("copy"), overrides, Mat4(1));
}

void SceneRenderer::set_depth(bool test, bool write) {
    // Before any depth has been written, nothing can be hidden.
    const bool can_be_hidden = test && depth_buffer_ != DepthBuffer::needs_clear;
    if (!write && !can_be_hidden) return glDisable(GL_DEPTH_TEST);
    if (depth_buffer_ != DepthBuffer::attached) {
        glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(*target_, gl::kWithDepth));
        glDepthMask(GL_TRUE);
        if (depth_buffer_ == DepthBuffer::needs_clear) glClear(GL_DEPTH_BUFFER_BIT);
        depth_buffer_ = DepthBuffer::attached;
    }
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(test ? GL_LEQUAL : GL_ALWAYS);
    glDepthMask(write);
}

void SceneRenderer::apply_effects(const Camera& camera) {
    for (const auto& component : camera.object().components()) {
        auto* effect = dynamic_cast<ImageEffect*>(component.get());
        if (!effect || !effect->running()) continue;
        if (!effect_target_)
            effect_target_ =
                Texture::create_render_target(framebuffer_->width(), framebuffer_->height());
        if (effect->on_image(framebuffer_, effect_target_)) std::swap(framebuffer_, effect_target_);
    }
}

/// Chooses the fastest program that gives the right result.
SceneRenderer::ProgramChoice SceneRenderer::choose_program(const Programs& material_programs,
                                                           const DrawCall& draw_call,
                                                           const Vec4& light) {
    const bool has_no_effect = draw_call.can_switch_to_picture_shader(*material_programs.shader);
    const Programs& simplest = has_no_effect ? programs("picture") : material_programs;
    const bool is_untinted = simplest.untinted && light == Vec4(1) && draw_call.is_untinted();
    if (is_untinted) return {*simplest.untinted, Look::unchanged};
    return {*simplest.general, has_no_effect ? Look::tinted : Look::other};
}

void SceneRenderer::draw(Mesh& mesh, const Mesh::Submesh& submesh, const Material& material,
                         const Parameters& overrides, const Mat4& to_world) {
    const Programs& material_programs = programs(material.shader());
    if (!material_programs.general || submesh.count == 0) return;
    DrawCall draw_call{mesh, submesh, material, overrides, to_clip_ * to_world, view_size_};
    const bool uses_light = material_programs.general->light_location >= 0;
    const Vec4 light = uses_light ? light_at(Vec3(to_world[3])) : Vec4(1);
    const auto [program, look] = choose_program(material_programs, draw_call, light);

    const Texture* texture = draw_call.texture();
    // Opaque images, such as backgrounds, are not treated as figures, because they have to reach
    // the edge of the view exactly.
    const bool is_figure = is_figure_part_ && texture && !gl::is_opaque(*texture);
    if (!gl::has_gpu()) draw_call.remove_perspective(is_figure);
    set_parameters(program, draw_call, light);
    Vec4 tint(1);
    if (look == Look::tinted) {
        const Colour c = draw_call.colour();
        tint = Vec4(c.r, c.g, c.b, c.a) * light;
        glUniform4fv(program.colour_location, 1, &tint.x);
    }
    const bool has_opaque_texture =
        texture && gl::is_opaque(*texture) && material.blend == Blend::alpha;
    // Other looks could make an opaque texture transparent.
    const bool is_fully_opaque =
        has_opaque_texture &&
        (look == Look::unchanged || (look == Look::tinted && draw_call.has_opaque_tint()));
    set_blend(is_fully_opaque ? Blend::none : material.blend);
    set_depth(material.depth_test, material.depth_write);
    set_cull(material.cull, to_world);
    mesh.bind();
    if (gl::has_gpu()) return draw_elements(submesh.first, submesh.count);
    const bool is_background = is_fully_opaque && look == Look::tinted && !material.depth_write &&
                               draw_call.fills_view() && !draw_call.find_parameter("_MainTex_ST");
    if (is_background) {
        draw_background(draw_call, tint);
    } else {
        draw_in_software(draw_call, is_figure);
    }
}

/// Draws a tinted background that fills the view. If it hasn't changed, copies it from the previous
/// frame, which is faster.
void SceneRenderer::draw_background(const DrawCall& draw_call, const Vec4& tint) {
    const BackgroundCache::DrawState state{gl::image_id(*draw_call.texture()), draw_call.to_clip,
                                           tint};
    const BackgroundCache::Region region{
        gl::framebuffer_of(*target_, depth_buffer_ == DepthBuffer::attached),
        {view_x_, view_y_},
        glm::ivec2(view_size_)};
    if (background_cache_.draw_if_cached(state, region)) return;
    constexpr bool kIsFigure = false;
    draw_in_software(draw_call, kIsFigure);
    background_cache_.store_if_unchanged(state, region);
}

void SceneRenderer::draw_in_software(const DrawCall& draw_call, bool is_figure) {
    // If a piece that isn't `is_axis_aligned` overlaps a part of the image, the software renderer
    // also draws all other pieces in that part slowly. Flushing before the first such piece makes
    // the renderer finish the earlier pieces quickly.
    if (!draw_call.is_axis_aligned() && !has_rotated_draw_call_) {
        glFlush();
        has_rotated_draw_call_ = true;
    }
    constexpr std::uint32_t kQuadIndices = 6;
    const Mesh::Submesh& submesh = draw_call.submesh;
    const bool is_clipped = is_figure && submesh.count == kQuadIndices;
    if (is_clipped) {
        const Rect visible = draw_call.visible_bounds();
        if (visible.w == 0 || visible.h == 0) return;
        glScissor(static_cast<GLint>(visible.x) + view_x_, static_cast<GLint>(visible.y) + view_y_,
                  static_cast<GLsizei>(visible.w), static_cast<GLsizei>(visible.h));
        glEnable(GL_SCISSOR_TEST);
    }
    // The software renderer has a fast path for rectangles, but may split a long list in the middle
    // of a rectangle. Shorter lists avoid that.
    constexpr std::uint32_t kMaxIndices = 20 * kQuadIndices;
    for (std::uint32_t done = 0; done < submesh.count; done += kMaxIndices) {
        draw_elements(submesh.first + done, std::min(kMaxIndices, submesh.count - done));
    }
    if (is_clipped) glDisable(GL_SCISSOR_TEST);
}

void SceneRenderer::set_parameters(const Program& program, const DrawCall& draw_call,
                                   const Vec4& light) {
    glUseProgram(program.resource.get());
    glUniformMatrix4fv(program.to_clip_location, 1, GL_FALSE, &draw_call.to_clip[0][0]);
    glUniform1f(program.seconds_location, seconds_);
    if (program.light_location >= 0) glUniform4fv(program.light_location, 1, &light.x);
    for (const Program::Parameter& uniform : program.parameters) {
        const Parameters::Value* value = draw_call.find_parameter(uniform.name);
        if (uniform.type == GL_SAMPLER_2D) {
            const auto* texture = value ? std::get_if<std::shared_ptr<Texture>>(value) : nullptr;
            bind_texture(uniform.texture_unit, texture && *texture ? **texture : *white_texture_,
                         draw_call);
            continue;
        }
        Vec4 numbers = uniform.default_value;
        if (const auto* number = value ? std::get_if<float>(value) : nullptr)
            numbers = Vec4(*number);
        if (const auto* vector = value ? std::get_if<Vec4>(value) : nullptr) numbers = *vector;
        if (uniform.type == GL_FLOAT) {
            glUniform1f(uniform.location, numbers.x);
        } else {
            glUniform4fv(uniform.location, 1, &numbers.x);
        }
    }
    if (const Texture* main_texture = draw_call.texture()) {
        constexpr Vec4 kWholeImage{1, 1, 0, 0};
        const Vec4 transform = gl::uv_transform(*main_texture);
        if (transform != kWholeImage) glUniform4fv(program.texture_area_location, 1, &transform.x);
    }
}

/// Binds a texture for a piece. In software rendering, reading mipmaps takes several times as long
/// as reading the full-size image, and interpolating between pixels takes twice as long as using
/// the nearest one. So both are only used where they make a visible difference.
void SceneRenderer::bind_texture(GLint unit, const Texture& texture, const DrawCall& draw_call) {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, gl::ensure_uploaded(texture));
    if (gl::has_gpu()) return;
    const auto [width, height] = gl::uploaded_size(texture);
    const Vec2 size(width, height);
    const bool skips_mipmaps = texture.filter() == Filter::smooth && !draw_call.needs_mipmaps(size);
    gl::set_mipmaps(texture, !skips_mipmaps);
    GLuint sampler = 0;  // the texture's own filter
    if (skips_mipmaps) sampler = linear_sampler_.get();
    if (draw_call.is_pixel_exact(size)) sampler = nearest_sampler_.get();
    glBindSampler(static_cast<GLuint>(unit), sampler);
}

/// Directs drawing to the lower left part of a texture, `size` pixels large.
void SceneRenderer::set_target(const Texture& target, Vec2 size) {
    glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(target, gl::kWithoutDepth));
    glViewport(0, 0, static_cast<GLsizei>(size.x), static_cast<GLsizei>(size.y));
    target_ = &target;
    view_size_ = size;
    to_clip_ = Mat4(1);
    depth_buffer_ = DepthBuffer::needs_clear;
}

void SceneRenderer::blit(const std::shared_ptr<Texture>& source, const Texture& target,
                         const Material& material) {
    GLint viewport[4], framebuffer = 0;
    glGetIntegerv(GL_VIEWPORT, viewport);
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(target, gl::kWithoutDepth));
    glViewport(0, 0, target.width(), target.height());
    const Mat4 to_clip_before = std::exchange(to_clip_, Mat4(1));
    const Texture* target_before = std::exchange(target_, &target);
    const DepthBuffer depth_before = std::exchange(depth_buffer_, DepthBuffer::needs_clear);
    const Vec2 size_before = std::exchange(view_size_, Vec2(target.width(), target.height()));
    Parameters overrides;
    overrides.set("_MainTex", source);
    draw(full_quad_, full_quad_.submeshes[0], material, overrides, Mat4(1));
    to_clip_ = to_clip_before;
    target_ = target_before;
    depth_buffer_ = depth_before;
    view_size_ = size_before;
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(framebuffer));
    glViewport(viewport[0], viewport[1], viewport[2], viewport[3]);
}

/// The software renderer compiles separate code depending on whether the texture's width and height
/// are powers of two, and on its scale: 1 = texture pixels match screen pixels, 1.5 = they are
/// interpolated, 0.2 = a mipmap is used. The code for each combination takes a sixth of a MiB.
struct SceneRenderer::ShaderCombination {
    const char* shader;
    float scale = 1.5F;
    int width = 16, height = 16;
    float opacity = 1;
};

void SceneRenderer::warm_up_shaders(bool loading) {
    constexpr std::size_t kTitleCount = 12;  ///< number of combinations used by the title screen
    constexpr std::array kCombinations{
        ShaderCombination{"copy", 1, 12, 12},
        ShaderCombination{"db0bi0"},
        ShaderCombination{"text", 1.5F, 16, 12},
        ShaderCombination{"db1bi1co0", 1.5F, 16, 16, 0.5F},
        ShaderCombination{"db1bi1co0", 1.5F, 12, 12, 0.5F},
        ShaderCombination{"db1bi1co0", 1, 12, 12, 0.5F},
        ShaderCombination{"db1bi0"},
        ShaderCombination{"db0bi1co0", 1, 12, 12, 0.5F},
        ShaderCombination{"db0bi1co0", 1.5F, 12, 12, 0.5F},
        ShaderCombination{"db0bi1co0", 1, 16, 12, 0.5F},
        ShaderCombination{"db0bi1co0", 1.5F, 16, 12, 0.5F},
        ShaderCombination{"picture", 1.5F, 16, 16, 0.5F},
        // Combinations used on maps and in battles.
        ShaderCombination{"picture", 1, 12, 12},
        ShaderCombination{"picture", 1, 12, 12, 0.5F},
        ShaderCombination{"picture", 1.5F, 12, 12},
        ShaderCombination{"picture", 1.5F, 12, 12, 0.5F},
        ShaderCombination{"picture", 0.2F, 12, 12},
        ShaderCombination{"picture", 0.2F, 12, 12, 0.5F},
        ShaderCombination{"picture", 1, 16, 12},
        ShaderCombination{"picture", 1, 16, 12, 0.5F},
        ShaderCombination{"picture", 1.5F, 16, 12},
        ShaderCombination{"picture", 1.5F, 16, 12, 0.5F},
        ShaderCombination{"db0bi1co0", 0.2F, 16, 12},
        ShaderCombination{"db0bi1co0", 0.2F, 16, 12, 0.5F},
        ShaderCombination{"db0bi1co0", 0.2F, 16, 16, 0.5F},
        ShaderCombination{"db0bi1co0", 1.5F, 16, 12},
        ShaderCombination{"db0bi1co0", 1.5F, 16, 16},
        ShaderCombination{"db0bi1co0", 1.5F, 16, 16, 0.5F},
        ShaderCombination{"db0bi1co0", 1, 16, 16, 0.5F},
        ShaderCombination{"invert", 1, 12, 12},
        ShaderCombination{"dissolve", 1, 12, 12},
    };
    const std::size_t end =
        loading ? kCombinations.size() : std::min(kTitleCount, warm_up_count_ + 1);
    for (; warm_up_count_ < end; ++warm_up_count_) {
        const ShaderCombination& combination = kCombinations[warm_up_count_];
        if (!loading && !programs_.contains(combination.shader)) {
            programs(combination.shader);  // compiling is enough work for one frame
            return;
        }
        warm_up(combination);
    }
}

/// Draws with this combination into an invisible texture.
void SceneRenderer::warm_up(const ShaderCombination& combination) {
    compiler_cooldown_ = kCompilerCooldown;
    const auto pixel_count = static_cast<std::size_t>(combination.width) * combination.height;
    const auto texture =
        std::string_view(combination.shader) == "text"
            ? std::make_shared<Texture>(OpacityImage{combination.width, combination.height,
                                                     std::vector<std::uint8_t>(pixel_count)})
            : std::make_shared<Texture>(Image(combination.width, combination.height),
                                        Filter::smooth);
    const auto target = Texture::create_render_target(24, 24);
    set_target(*target, Vec2(combination.width, combination.height) * combination.scale);
    Parameters overrides;
    overrides.set("_MainTex", texture);
    overrides.set("_Last", texture);  // only used by the shader "dissolve"
    overrides.set("_Color", Vec4(1, 1, 1, combination.opacity));
    draw(full_quad_, full_quad_.submeshes[0], Material(combination.shader), overrides, Mat4(1));
}

/// Compiles a shader. Many shaders differ only in their names, so shaders with the same code share
/// one program.
std::shared_ptr<Program> SceneRenderer::compile(const Shader& shader, std::string_view code) {
    compiler_cooldown_ = kCompilerCooldown;
    if (!shader.defaults.empty()) return std::make_shared<Program>(shader, code);
    std::shared_ptr<Program>& program = programs_by_code_[code];
    if (!program) program = std::make_shared<Program>(shader, code);
    return program;
}

/// Returns the programs of a shader, compiling them on first use. If compiling fails, the error is
/// logged once and the shader draws nothing.
const SceneRenderer::Programs& SceneRenderer::programs(const std::string& name) {
    const auto [entry, is_new] = programs_.try_emplace(name);
    Programs& programs = entry->second;
    if (!is_new) return programs;
    programs.shader = find_shader(name);
    if (!programs.shader) log("there is no shader called " + name);
    try {
        if (programs.shader) programs.general = compile(*programs.shader, programs.shader->code);
        if (programs.shader && !programs.shader->untinted_code.empty() && !gl::has_gpu()) {
            programs.untinted = compile(*programs.shader, programs.shader->untinted_code);
        }
    } catch (const std::runtime_error& error) {
        log("shader " + name + ": " + error.what());
    }
    return programs;
}

}  // namespace rt
