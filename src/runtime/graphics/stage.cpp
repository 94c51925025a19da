#include "runtime/graphics/stage.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "runtime/camera.h"
#include "runtime/graphics/piece.h"
#include "runtime/graphics/program.h"
#include "runtime/log.h"
#include "runtime/memory.h"

namespace rt {

namespace {

/// Number of frames without a new shader after which the compiler is released.
constexpr int kRest = 60;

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
bool is_nothing(const Mat4& to_world) { return to_world[0] == Vec4(0) || to_world[1] == Vec4(0); }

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

}  // namespace

Stage::Stage(int width, int height) : white_(new Texture(Image(1, 1, {255, 255, 255, 255}))) {
    for (const Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
        whole_.vertices.push_back({Vec3(corner * 2.0f - 1.0f, 0), corner});
    }
    whole_.add_quad_indices(0);
    whole_.parts = {{0, 6}};
    for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) {
        glSamplerParameteri(whole_pictures_.get(), filter, GL_LINEAR);
        glSamplerParameteri(exact_pictures_.get(), filter, GL_NEAREST);
    }
    for (const GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
        glSamplerParameteri(whole_pictures_.get(), side, GL_CLAMP_TO_EDGE);
        glSamplerParameteri(exact_pictures_.get(), side, GL_CLAMP_TO_EDGE);
    }
    resize(width, height);
}

Stage::~Stage() = default;

void Stage::resize(int width, int height) {
    picture_ = Texture::target(width, height);
    spare_ = nullptr;
}

void Stage::paint(const Scene& scene) {
    gl::begin_frame();
    ground_.begin_frame();
    if (compiler_rests_ > 0 && --compiler_rests_ == 0) {
        glReleaseShaderCompiler();
        give_memory_back();
    }
    seconds_ = static_cast<float>(std::fmod(scene.clock.now, 3600.0));
    renderers_ = scene.running<Renderer>();
    lights_ = scene.running<Light>();
    grouped_ = !scene.running<SortGroup>().empty();
    ambient_ = scene.ambient;
    std::vector<Camera*> cameras = scene.running<Camera>();
    std::ranges::stable_sort(cameras, {}, &Camera::depth);
    clear_margins(cameras);
    for (const Camera* camera : cameras) {
        paint(*camera);
        if (!camera->target) apply_effects(*camera);
    }
    const auto first = std::ranges::find(cameras, nullptr, &Camera::target);
    if (margin_light > 0 && first != cameras.end()) continue_picture((*first)->viewport);
}

void Stage::paint(const Camera& camera) {
    const Texture& target = camera.target ? *camera.target : *picture_;
    target_ = &target;
    mask_ = camera.mask;
    depth_ = camera.clear == Camera::Clear::nothing ? Depth::kept : Depth::forgotten;
    glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(target, false));
    const Rect& view = camera.viewport;
    const auto pixels = [](float share, int size) {
        return static_cast<GLint>(std::lround(share * static_cast<float>(size)));
    };
    const GLint left = pixels(view.x, target.width()),
                right = pixels(view.x + view.w, target.width());
    const GLint low = pixels(view.y, target.height()),
                high = pixels(view.y + view.h, target.height());
    if (right <= left || high <= low) return;
    glViewport(left, low, right - left, high - low);
    view_size_ = {right - left, high - low};
    view_x_ = left, view_y_ = low;
    glScissor(left, low, right - left, high - low);
    if (camera.clear == Camera::Clear::colour) fill(camera.background);

    const Mat4 to_camera = camera.view();
    to_clip_ = camera.projection() * to_camera;
    const Quat turn = camera.object().world_rotation();
    view_ = {turn * Vec3(1, 0, 0), turn * Vec3(0, 1, 0), turn * Vec3(0, 0, 1)};
    seen_.clear();
    for (Renderer* renderer : renderers_) {
        const Object& object = renderer->object();
        const bool is_seen = camera.mask >> object.layer() & 1u;
        if (is_seen && !is_nothing(object.to_world()))
            seen_.push_back(look_at(*renderer, to_camera));
    }
    std::ranges::stable_sort(seen_, {}, [](const Seen& seen) {
        return std::tie(seen.outside, seen.group, seen.inside);
    });
    for (const Seen& seen : seen_) {
        of_figure_ = seen.renderer->object().parent() != nullptr;
        seen.renderer->draw(*this);
    }
    of_figure_ = false;
    if (std::exchange(crooked_, false)) glFlush();
}

/// Returns the position of a renderer, or of the topmost group above it, in the drawing order.
Stage::Seen Stage::look_at(Renderer& renderer, const Mat4& to_camera) const {
    const auto depth = [&](const Object& object) {
        return -(to_camera * Vec4(object.world_position(), 1)).z;
    };
    const Order own{renderer.sort_layer, renderer.sort_order, depth(renderer.object())};
    const SortGroup* group = nullptr;
    if (grouped_) {
        for (const Object* above = &renderer.object(); above; above = above->parent()) {
            const SortGroup* found = above->get<SortGroup>();
            if (found && found->running()) group = found;
        }
    }
    if (!group) return {&renderer, own, 0, {}};
    return {&renderer,
            {group->sort_layer, group->sort_order, depth(group->object())},
            static_cast<std::uint64_t>(group->object().id()),
            own};
}

/// Returns the sum of the ambient light and of all lights that reach a position in the world and
/// affect the current camera.
Vec4 Stage::light_at(const Vec3& place) const {
    Vec4 sum(ambient_.r, ambient_.g, ambient_.b, 1);
    for (const Light* light : lights_) {
        if (!(light->mask & mask_)) continue;
        float share = light->intensity;
        if (light->range > 0) {
            const float near =
                1 - glm::distance(light->object().world_position(), place) / light->range;
            share *= near > 0 ? near * near : 0;
        }
        sum += Vec4(light->colour.r, light->colour.g, light->colour.b, 0) * share;
    }
    return sum;
}

/// Clears the image to black before the cameras draw, unless the first camera covers all of it.
void Stage::clear_margins(const std::vector<Camera*>& cameras) {
    const auto first = std::ranges::find(cameras, nullptr, &Camera::target);
    if (first == cameras.end() || (*first)->clear != Camera::Clear::colour) return;
    if ((*first)->viewport == Rect{0, 0, 1, 1}) return;
    glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(*picture_, false));
    glScissor(0, 0, picture_->width(), picture_->height());
    fill({0, 0, 0, 0});
}

/// Fills the margins around a view that is smaller than the image with a blurred and darkened
/// continuation of its edge.
void Stage::continue_picture(const Rect& view) {
    constexpr float kSeen = 0.002F;  // narrower margins are rounding errors
    // How much the edge is stretched. With a smaller factor, the margins would also show parts of
    // the image further inside, and buttons there would appear as blotches.
    constexpr float kStretched = 50;
    const float beside[] = {view.x, view.y, 1 - view.x - view.w, 1 - view.y - view.h};
    if (std::ranges::all_of(beside, [](float share) { return share < kSeen; })) return;
    const int width = picture_->width(), height = picture_->height();
    // Halves the size step by step, so that every pixel contributes and nothing flickers when the
    // view moves.
    std::shared_ptr<Texture> whole = picture_;
    for (std::size_t i = 0; i < coarse_.size(); ++i) {
        const int wide = std::max(1, width >> (i + 1)), high = std::max(1, height >> (i + 1));
        std::shared_ptr<Texture>& half = coarse_[i];
        if (!half || half->width() != wide || half->height() != high)
            half = Texture::target(wide, high);
        view_size_ = {wide, high};
        blit(whole, *half, Material("copy"));
        whole = half;
    }

    aim_at(*picture_, {width, height});
    Parameters own;
    own.set("_MainTex", whole);
    own.set("_Color", Vec4(margin_light, margin_light, std::min(1.2F * margin_light, 1.0F), 1));
    glEnable(GL_SCISSOR_TEST);
    for (int side = 0; side < 4; ++side) {
        if (beside[side] < kSeen) continue;
        const bool across = side % 2 == 0, low = side < 2;
        const float edge = low ? beside[side] : 1 - beside[side];
        const int size = across ? width : height;
        const int at = static_cast<int>(std::lround(edge * static_cast<float>(size)));
        const int from = low ? 0 : at, length = low ? at : size - at;
        across ? glScissor(from, 0, length, height) : glScissor(0, from, width, length);
        to_clip_ = Mat4(1);
        const int axis = across ? 0 : 1;
        to_clip_[axis][axis] = -kStretched;
        to_clip_[3][axis] = (1 + kStretched) * (2 * edge - 1);
        draw(whole_, whole_.parts[0], Material("copy"), own, Mat4(1));
    }
    glDisable(GL_SCISSOR_TEST);
}

void Stage::set_depth(bool test, bool write) {
    // No depth has been written yet, so nothing can be hidden.
    if (!write && (!test || depth_ == Depth::forgotten)) return glDisable(GL_DEPTH_TEST);
    if (depth_ != Depth::ready) {
        glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(*target_, true));
        glDepthMask(GL_TRUE);
        if (depth_ == Depth::forgotten) glClear(GL_DEPTH_BUFFER_BIT);
        depth_ = Depth::ready;
    }
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(test ? GL_LEQUAL : GL_ALWAYS);
    glDepthMask(write);
}

void Stage::apply_effects(const Camera& camera) {
    for (const auto& component : camera.object().components()) {
        auto* effect = dynamic_cast<ImageEffect*>(component.get());
        if (!effect || !effect->running()) continue;
        if (!spare_) spare_ = Texture::target(picture_->width(), picture_->height());
        if (effect->on_image(picture_, spare_)) std::swap(picture_, spare_);
    }
}

void Stage::draw(Mesh& mesh, const Mesh::Part& part, const Material& material,
                 const Parameters& own, const Mat4& to_world) {
    const Programs* programs = &this->programs(material.shader());
    if (!programs->any || part.count == 0) return;
    Piece piece{mesh, part, material, own, to_clip_ * to_world, view_size_};
    const Vec4 light = programs->any->light >= 0 ? light_at(Vec3(to_world[3])) : Vec4(1);
    const bool calm = piece.is_calm(*programs->shader);
    if (calm) programs = &this->programs("picture");
    const bool white = programs->white && light == Vec4(1) && piece.is_white();
    const Program& program = white ? *programs->white : *programs->any;
    const Texture* picture = piece.picture();
    // Opaque images, such as backgrounds, are not treated as figures, because they have to reach
    // the edge of the view exactly.
    const bool figure = of_figure_ && picture && !gl::is_opaque(*picture);
    if (!gl::has_chip()) piece.drop_lens(figure);
    set_parameters(program, piece, light);
    Vec4 lit(1);
    if (calm && !white) {
        const Colour c = piece.colour();
        lit = Vec4(c.r, c.g, c.b, c.a) * light;
        glUniform4fv(program.colour, 1, &lit.x);
    }
    const bool covers = picture && (white || calm) && gl::is_opaque(*picture) &&
                        material.blend == Blend::alpha && (white || piece.is_solid());
    set_blend(covers ? Blend::none : material.blend);
    set_depth(material.depth_test, material.depth_write);
    set_cull(material.cull, to_world);
    mesh.bind();
    if (gl::has_chip()) return draw_elements(part.first, part.count);
    const bool is_ground = covers && !white && !material.depth_write && piece.fills_view() &&
                           !piece.value("_MainTex_ST");
    if (!is_ground) return draw_in_software(piece, figure);
    const KeptGround::Look look{gl::number_of(*picture), piece.to_clip, lit};
    const KeptGround::Place place{gl::framebuffer_of(*target_, depth_ == Depth::ready),
                                  {view_x_, view_y_},
                                  glm::ivec2(view_size_)};
    if (ground_.show(look, place)) return;
    draw_in_software(piece, figure);
    ground_.keep(look, place);
}

void Stage::draw_in_software(const Piece& piece, bool figure) {
    // If a piece that isn't `is_straight` overlaps a part of the image, the software renderer also
    // draws all other pieces in that part slowly. Flushing before the first such piece makes the
    // renderer finish the earlier pieces quickly.
    if (!piece.is_straight() && !std::exchange(crooked_, true)) glFlush();
    constexpr std::uint32_t kSquare = 6;
    const Mesh::Part& part = piece.part;
    const bool cut = figure && part.count == kSquare;
    if (cut) {
        const Rect there = piece.shown_part();
        if (there.w == 0 || there.h == 0) return;
        glScissor(static_cast<GLint>(there.x) + view_x_, static_cast<GLint>(there.y) + view_y_,
                  static_cast<GLsizei>(there.w), static_cast<GLsizei>(there.h));
        glEnable(GL_SCISSOR_TEST);
    }
    // The software renderer has a fast path for rectangles, but may split a long list in the middle
    // of a rectangle. Shorter lists avoid that.
    constexpr std::uint32_t kMostAtOnce = 20 * kSquare;
    for (std::uint32_t done = 0; done < part.count; done += kMostAtOnce) {
        draw_elements(part.first + done, std::min(kMostAtOnce, part.count - done));
    }
    if (cut) glDisable(GL_SCISSOR_TEST);
}

void Stage::set_parameters(const Program& program, const Piece& piece, const Vec4& light) {
    glUseProgram(program.name.get());
    glUniformMatrix4fv(program.to_clip, 1, GL_FALSE, &piece.to_clip[0][0]);
    glUniform1f(program.seconds, seconds_);
    if (program.light >= 0) glUniform4fv(program.light, 1, &light.x);
    for (const Program::Parameter& uniform : program.parameters) {
        const Parameters::Value* value = piece.value(uniform.name);
        if (uniform.type == GL_SAMPLER_2D) {
            const auto* texture = value ? std::get_if<std::shared_ptr<Texture>>(value) : nullptr;
            bind_picture(uniform.unit, texture && *texture ? **texture : *white_, piece);
            continue;
        }
        Vec4 numbers = uniform.otherwise;
        if (const auto* number = value ? std::get_if<float>(value) : nullptr)
            numbers = Vec4(*number);
        if (const auto* vector = value ? std::get_if<Vec4>(value) : nullptr) numbers = *vector;
        if (uniform.type == GL_FLOAT) {
            glUniform1f(uniform.place, numbers.x);
        } else {
            glUniform4fv(uniform.place, 1, &numbers.x);
        }
    }
    if (const Texture* picture = piece.picture()) {
        constexpr Vec4 kAll{1, 1, 0, 0};
        const Vec4 kept = gl::kept_rows(*picture);
        if (kept != kAll) glUniform4fv(program.part, 1, &kept.x);
    }
}

/// Binds a texture for a piece. In software rendering, reading mipmaps takes several times as long
/// as reading the full-size image, and interpolating between pixels takes twice as long as using
/// the nearest one. So both are only used where they make a visible difference.
void Stage::bind_picture(GLint unit, const Texture& picture, const Piece& piece) {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, gl::name_of(picture));
    if (gl::has_chip()) return;
    const auto [width, height] = gl::size_of(picture);
    const Vec2 size(width, height);
    const bool whole = picture.filter() == Filter::smooth && !piece.shrinks(size);
    gl::let_shrink(picture, !whole);
    glBindSampler(static_cast<GLuint>(unit), piece.is_dot_for_dot(size) ? exact_pictures_.get()
                                             : whole                    ? whole_pictures_.get()
                                                                        : 0);
}

/// Directs drawing to the lower left part of a texture, `size` pixels large.
void Stage::aim_at(const Texture& target, Vec2 size) {
    glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(target, false));
    glViewport(0, 0, static_cast<GLsizei>(size.x), static_cast<GLsizei>(size.y));
    target_ = &target;
    view_size_ = size;
    to_clip_ = Mat4(1);
    depth_ = Depth::forgotten;
}

void Stage::blit(const std::shared_ptr<Texture>& source, const Texture& target,
                 const Material& material) {
    GLint viewport[4], framebuffer = 0;
    glGetIntegerv(GL_VIEWPORT, viewport);
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(target, false));
    glViewport(0, 0, target.width(), target.height());
    const Mat4 before = std::exchange(to_clip_, Mat4(1));
    const Texture* target_before = std::exchange(target_, &target);
    const Depth depth_before = std::exchange(depth_, Depth::forgotten);
    const Vec2 size_before = std::exchange(view_size_, Vec2(target.width(), target.height()));
    Parameters own;
    own.set("_MainTex", source);
    draw(whole_, whole_.parts[0], material, own, Mat4(1));
    to_clip_ = before;
    target_ = target_before;
    depth_ = depth_before;
    view_size_ = size_before;
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(framebuffer));
    glViewport(viewport[0], viewport[1], viewport[2], viewport[3]);
}

void Stage::rehearse(bool loading) {
    // The software renderer compiles separate code depending on whether the texture's width and
    // height are powers of two, and on its scale: 1 = texture pixels match screen pixels, 1.5 =
    // they are interpolated, 0.2 = a mipmap is used. The code for each combination takes a sixth of
    // a MiB.
    struct Way {
        const char* shader;
        float scale = 1.5F;
        int width = 16, height = 16;
        float opacity = 1;
    };
    constexpr std::size_t kFirst = 12;  ///< number of combinations used by the title screen
    constexpr std::array kWays{
        Way{"copy", 1, 12, 12},
        Way{"db0bi0"},
        Way{"text", 1.5F, 16, 12},
        Way{"db1bi1co0", 1.5F, 16, 16, 0.5F},
        Way{"db1bi1co0", 1.5F, 12, 12, 0.5F},
        Way{"db1bi1co0", 1, 12, 12, 0.5F},
        Way{"db1bi0"},
        Way{"db0bi1co0", 1, 12, 12, 0.5F},
        Way{"db0bi1co0", 1.5F, 12, 12, 0.5F},
        Way{"db0bi1co0", 1, 16, 12, 0.5F},
        Way{"db0bi1co0", 1.5F, 16, 12, 0.5F},
        Way{"picture", 1.5F, 16, 16, 0.5F},
        // Combinations used on maps and in battles.
        Way{"picture", 1, 12, 12},
        Way{"picture", 1, 12, 12, 0.5F},
        Way{"picture", 1.5F, 12, 12},
        Way{"picture", 1.5F, 12, 12, 0.5F},
        Way{"picture", 0.2F, 12, 12},
        Way{"picture", 0.2F, 12, 12, 0.5F},
        Way{"picture", 1, 16, 12},
        Way{"picture", 1, 16, 12, 0.5F},
        Way{"picture", 1.5F, 16, 12},
        Way{"picture", 1.5F, 16, 12, 0.5F},
        Way{"db0bi1co0", 0.2F, 16, 12},
        Way{"db0bi1co0", 0.2F, 16, 12, 0.5F},
        Way{"db0bi1co0", 0.2F, 16, 16, 0.5F},
        Way{"db0bi1co0", 1.5F, 16, 12},
        Way{"db0bi1co0", 1.5F, 16, 16},
        Way{"db0bi1co0", 1.5F, 16, 16, 0.5F},
        Way{"db0bi1co0", 1, 16, 16, 0.5F},
        Way{"invert", 1, 12, 12},
        Way{"dissolve", 1, 12, 12},
    };
    const std::size_t end = loading ? kWays.size() : std::min(kFirst, rehearsed_ + 1);
    for (; rehearsed_ < end; ++rehearsed_) {
        const Way& way = kWays[rehearsed_];
        if (!loading && !programs_.contains(way.shader)) {
            programs(way.shader);  // compiling is enough work for one frame
            return;
        }
        compiler_rests_ = kRest;
        const auto dots = static_cast<std::size_t>(way.width) * way.height;
        const auto picture =
            std::string_view(way.shader) == "text"
                ? std::make_shared<Texture>(
                      Mask{way.width, way.height, std::vector<std::uint8_t>(dots)})
                : std::make_shared<Texture>(Image(way.width, way.height), Filter::smooth);
        const auto target = Texture::target(24, 24);
        aim_at(*target, Vec2(way.width, way.height) * way.scale);
        Parameters own;
        own.set("_MainTex", picture);
        own.set("_Last", picture);  // only used by the shader "dissolve"
        own.set("_Color", Vec4(1, 1, 1, way.opacity));
        draw(whole_, whole_.parts[0], Material(way.shader), own, Mat4(1));
    }
}

/// Compiles a shader. Many shaders differ only in their names, so shaders with the same code share
/// one program.
std::shared_ptr<Program> Stage::build(const Shader& shader, std::string_view code) {
    compiler_rests_ = kRest;
    if (!shader.defaults.empty()) return std::make_shared<Program>(shader, code);
    std::shared_ptr<Program>& known = shared_[code];
    if (!known) known = std::make_shared<Program>(shader, code);
    return known;
}

/// Returns the programs of a shader, compiling them on first use. If compiling fails, the error is
/// logged once and the shader draws nothing.
const Stage::Programs& Stage::programs(const std::string& name) {
    const auto [known, is_new] = programs_.try_emplace(name);
    Programs& programs = known->second;
    if (!is_new) return programs;
    programs.shader = find_shader(name);
    if (!programs.shader) log("there is no shader called " + name);
    try {
        if (programs.shader) programs.any = build(*programs.shader, programs.shader->code);
        if (programs.shader && !programs.shader->white.empty() && !gl::has_chip()) {
            programs.white = build(*programs.shader, programs.shader->white);
        }
    } catch (const std::runtime_error& error) {
        log("shader " + name + ": " + error.what());
    }
    return programs;
}

}  // namespace rt
