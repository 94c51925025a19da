#include "runtime/graphics/stage.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "runtime/camera.h"
#include "runtime/graphics/program.h"
#include "runtime/log.h"
#include "runtime/memory.h"

namespace rt {

namespace {

constexpr Vec4 kWhole{1, 1, 0, 0};  ///< of a picture's rows
constexpr int kRest = 60;  ///< frames without new shaders until the driver forgets how to make them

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

/// A mirrored object shows its triangles the other way round.
void set_cull(Cull cull, const Mat4& to_world) {
    if (cull == Cull::none) return glDisable(GL_CULL_FACE);
    glEnable(GL_CULL_FACE);
    const bool mirrored = glm::determinant(glm::mat3(to_world)) < 0;
    glCullFace((cull == Cull::back) != mirrored ? GL_BACK : GL_FRONT);
}

/// Covers what the scissor leaves free.
void fill(const Colour& c) {
    glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
    glEnable(GL_SCISSOR_TEST);
    glClear(GL_COLOR_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
}

bool all_vertices(const Mesh& mesh, const Mesh::Part& part, auto&& are) {
    const auto first = mesh.indices.begin() + part.first;
    return std::all_of(first, first + part.count,
                       [&](std::uint32_t i) { return are(mesh.vertices[i].colour); });
}

/// Whether a piece has no other colours than its picture's.
bool is_white(const Mesh& mesh, const Mesh::Part& part, const Material& material,
              const Parameters& own) {
    return own.colour("_Color", material.parameters.colour("_Color")) == Colour{} &&
           all_vertices(mesh, part, [](const Colour& colour) { return colour == Colour{}; });
}

/// Whether nothing behind a piece is seen through its colours.
bool is_solid(const Mesh& mesh, const Mesh::Part& part, const Material& material,
              const Parameters& own) {
    return own.colour("_Color", material.parameters.colour("_Color")).a == 1 &&
           all_vertices(mesh, part, [](const Colour& colour) { return colour.a == 1; });
}

const Texture* picture_of(const Material& material, const Parameters& own) {
    const Parameters::Value* value = own.find("_MainTex");
    if (!value) value = material.parameters.find("_MainTex");
    const auto* texture = value ? std::get_if<std::shared_ptr<Texture>>(value) : nullptr;
    return texture ? texture->get() : nullptr;
}

/// Whether a shader has nothing to do now but to show a picture.
bool is_calm(const Shader& shader, const Material& material, const Parameters& own) {
    return !shader.calm.empty() && std::ranges::all_of(shader.calm, [&](std::string_view name) {
        const Parameters::Value* value = own.find(name);
        if (!value) value = material.parameters.find(name);
        const float* number = value ? std::get_if<float>(value) : nullptr;
        return !value || (number && *number == 0);
    });
}

/// The same view without a lens for pieces that face it squarely, and for parts of figures, which
/// hardly get smaller towards their upper ends: software has a much faster way for such.
Mat4 without_lens(const Mesh& mesh, const Mesh::Part& part, const Mat4& to_clip, bool figure,
                  Vec2 view) {
    constexpr float kFlat = 2e-4f, kFlatFigure = 0.3f;
    const float unseen = figure ? 3 : 0.01f;  // in pixels, from end to end
    const Vec4& pivot = to_clip[3];
    float nearest = pivot.w, farthest = pivot.w;
    Vec2 reach(0);
    for (std::uint32_t i = part.first; i < part.first + part.count; ++i) {
        const Vec3& place = mesh.vertices[mesh.indices[i]].position;
        const float own = (to_clip * Vec4(place, 1)).w;
        nearest = std::min(nearest, own), farthest = std::max(farthest, own);
        reach = glm::max(reach, glm::abs(Vec2(place)));
    }
    if (nearest <= 0 || farthest - nearest > nearest * (figure ? kFlatFigure : kFlat)) {
        return to_clip;
    }
    const float distance = (nearest + farthest) / 2;
    Mat4 flat = to_clip / distance;
    for (int i = 0; i < 4; ++i) flat[i].w = i == 3 ? 1 : 0;
    flat[3].x = pivot.x / pivot.w, flat[3].y = pivot.y / pivot.w;
    for (int i = 0; i < 2; ++i) {  // what is a hair off straight counts as crooked
        float& aside = flat[i][1 - i];
        if (std::abs(aside) * reach[i] * view[1 - i] < unseen) aside = 0;
    }
    return flat;
}

/// Where a square of a figure shows anything, in pixels of the view; software would fill its empty
/// edges, too.
Rect shown_part(const Mesh& mesh, const Mesh::Part& part, const Mat4& to_clip,
                const Texture& picture, Vec2 view) {
    const auto corner = [&](std::uint32_t i) {
        return mesh.vertices[mesh.indices[part.first + i]];
    };
    const Vertex first = corner(0);
    Vertex low = first, high = first;  // lower left and upper right of the picture
    for (std::uint32_t i = 1; i < part.count; ++i) {
        const Vertex own = corner(i);
        if (own.uv.x <= low.uv.x && own.uv.y <= low.uv.y) low = own;
        if (own.uv.x >= high.uv.x && own.uv.y >= high.uv.y) high = own;
    }
    Vec3 right = high.position, up = low.position;  // what spins has its other corners anywhere
    for (std::uint32_t i = 0; i < part.count; ++i) {
        const Vertex own = corner(i);
        if (own.uv.x > low.uv.x && own.uv.y < high.uv.y) right = own.position;
        if (own.uv.x < high.uv.x && own.uv.y > low.uv.y) up = own.position;
    }
    const Vec2 size = high.uv - low.uv;
    const bool within = low.uv.x >= 0 && low.uv.y >= 0 && high.uv.x <= 1 && high.uv.y <= 1;
    if (!within || size.x <= 0 || size.y <= 0) return {0, 0, view.x, view.y};
    const Rect shown = gl::shown_part(picture, {low.uv.x, low.uv.y, size.x, size.y});
    Vec2 from = view, to(0);
    for (const Vec2 uv :
         {Vec2(shown.x, shown.y), Vec2(shown.x + shown.w, shown.y),
          Vec2(shown.x, shown.y + shown.h), Vec2(shown.x + shown.w, shown.y + shown.h)}) {
        const Vec2 at = (uv - low.uv) / size;
        const Vec3 place =
            low.position + (right - low.position) * at.x + (up - low.position) * at.y;
        const Vec4 seen = to_clip * Vec4(place, 1);
        if (seen.w <= 0) return {0, 0, view.x, view.y};  // it reaches behind the camera
        const Vec2 pixel = (Vec2(seen) / seen.w + 1.0f) * view / 2.0f;
        from = glm::min(from, pixel), to = glm::max(to, pixel);
    }
    constexpr float kEdge = 2;
    from = glm::max(glm::floor(from) - kEdge, Vec2(0));
    to = glm::max(glm::min(glm::ceil(to) + kEdge, view), from);
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

/// Whether every dot of the picture falls on one of the screen, so that nothing lies between dots.
bool is_dot_for_dot(const Mesh& mesh, const Mesh::Part& part, const Mat4& to_clip, Vec2 picture,
                    Vec2 view) {
    if (to_clip[0].w != 0 || to_clip[1].w != 0 || to_clip[2].w != 0) return false;  // a lens
    constexpr float kMost = 0.01f;
    const auto whole = [](Vec2 v) {
        const Vec2 rest = glm::abs(v - glm::round(v));
        return rest.x < kMost && rest.y < kMost;
    };
    Vec2 shift(0);
    for (std::uint32_t i = part.first; i < part.first + part.count; ++i) {
        const Vertex& vertex = mesh.vertices[mesh.indices[i]];
        const Vec2 pixel = (Vec2(to_clip * Vec4(vertex.position, 1)) + 1.0f) * view / 2.0f;
        const Vec2 moved = pixel - vertex.uv * picture;
        if (i % 3 == 0) shift = moved;
        const Vec2 change = glm::abs(moved - shift);
        if (!whole(pixel) || !whole(moved) || change.x > kMost || change.y > kMost) return false;
    }
    return true;
}

/// Whether most of a piece is shown so small that a picture of this size needs its smaller copies.
bool shrinks(const Mesh& mesh, const Mesh::Part& part, const Mat4& to_clip, Vec2 picture,
             Vec2 view) {
    const auto area = [](Vec2 a, Vec2 b) { return std::abs(a.x * b.y - a.y * b.x); };
    const auto seen = [&](const Vertex& vertex) {
        const Vec4 place = to_clip * Vec4(vertex.position, 1);
        return Vec2(place) / std::max(place.w, 0.001f) * view / 2.0f;
    };
    float pixels = 0, texels = 0;
    for (std::uint32_t i = part.first; i + 2 < part.first + part.count; i += 3) {
        const Vertex& a = mesh.vertices[mesh.indices[i]];
        const Vertex& b = mesh.vertices[mesh.indices[i + 1]];
        const Vertex& c = mesh.vertices[mesh.indices[i + 2]];
        const Vec2 corner = seen(a);
        const float size = area(seen(b) - corner, seen(c) - corner);
        if (size <= pixels) continue;
        pixels = size;
        texels = area((b.uv - a.uv) * picture, (c.uv - a.uv) * picture);
    }
    constexpr float kMostTexels = 2.6f * 2.6f;  // a pixel takes in about so many unharmed
    return texels > pixels * kMostTexels;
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
    if (soft_margins && first != cameras.end()) continue_picture((*first)->viewport);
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
        if (camera.mask >> renderer->object().layer() & 1u)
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

/// Where a renderer, or the topmost group above it, has its place in the painting order.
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

/// What reaches a place in the world of all lights that shine for the camera.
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

/// Where no camera looks, the picture is black.
void Stage::clear_margins(const std::vector<Camera*>& cameras) {
    const auto first = std::ranges::find(cameras, nullptr, &Camera::target);
    if (first == cameras.end() || (*first)->clear != Camera::Clear::colour) return;
    if ((*first)->viewport == Rect{0, 0, 1, 1}) return;
    glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(*picture_, false));
    glScissor(0, 0, picture_->width(), picture_->height());
    fill({0, 0, 0, 0});
}

/// Beside a view that is smaller than the picture lies its mirror image, soft and dark.
void Stage::continue_picture(const Rect& view) {
    constexpr float kSeen = 0.002F;  // less is a matter of rounding
    const float beside[] = {view.x, view.y, 1 - view.x - view.w, 1 - view.y - view.h};
    if (std::ranges::all_of(beside, [](float share) { return share < kSeen; })) return;
    const int width = picture_->width(), height = picture_->height();
    // Half by half, so that every dot counts and nothing flickers as the view moves.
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

    glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(*picture_, false));
    glViewport(0, 0, width, height);
    view_size_ = {width, height};
    target_ = picture_.get();
    depth_ = Depth::forgotten;
    Parameters own;
    own.set("_MainTex", whole);
    own.set("_Color", Vec4(0.42F, 0.42F, 0.5F, 1));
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
        to_clip_[axis][axis] = -1;
        to_clip_[3][axis] = 2 * (2 * edge - 1);
        draw(whole_, whole_.parts[0], Material("copy"), own, Mat4(1));
    }
    glDisable(GL_SCISSOR_TEST);
}

void Stage::set_depth(bool test, bool write) {
    // Where nothing solid stands yet, nothing can be hidden.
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
        effect->on_image(picture_, spare_);
        std::swap(picture_, spare_);
    }
}

void Stage::draw(Mesh& mesh, const Mesh::Part& part, const Material& material,
                 const Parameters& own, const Mat4& to_world) {
    const Programs* programs = &this->programs(material.shader());
    if (!programs->any || part.count == 0) return;
    const Vec4 light = programs->any->light >= 0 ? light_at(Vec3(to_world[3])) : Vec4(1);
    const bool calm = is_calm(*programs->shader, material, own);
    if (calm) programs = &this->programs("picture");
    const bool white = programs->white && light == Vec4(1) && is_white(mesh, part, material, own);
    const Program* program = white ? programs->white.get() : programs->any.get();
    glUseProgram(program->name.get());
    Mat4 to_clip = to_clip_ * to_world;
    const bool lens = to_clip[0].w != 0 || to_clip[1].w != 0 || to_clip[2].w != 0;
    const Texture* picture = picture_of(material, own);
    // Grounds are no figures: they have to reach the edge of the view.
    const bool figure = of_figure_ && picture && !gl::is_opaque(*picture);
    if (lens && !gl::has_chip()) to_clip = without_lens(mesh, part, to_clip, figure, view_size_);
    glUniformMatrix4fv(program->to_clip, 1, GL_FALSE, &to_clip[0][0]);
    glUniform1f(program->seconds, seconds_);
    if (program->light >= 0) glUniform4fv(program->light, 1, &light.x);
    set_parameters(*program, material, own, {mesh, part, to_clip});
    if (const Vec4 kept = picture ? gl::kept_rows(*picture) : kWhole; kept != kWhole)
        glUniform4fv(program->part, 1, &kept.x);
    if (calm && !white) {
        const Colour c = own.colour("_Color", material.parameters.colour("_Color"));
        const Vec4 lit = Vec4(c.r, c.g, c.b, c.a) * light;
        glUniform4fv(program->colour, 1, &lit.x);
    }
    const Texture* shown = white || calm ? picture : nullptr;
    const bool covers = shown && gl::is_opaque(*shown) && material.blend == Blend::alpha &&
                        (white || is_solid(mesh, part, material, own));
    set_blend(covers ? Blend::none : material.blend);
    set_depth(material.depth_test, material.depth_write);
    set_cull(material.cull, to_world);
    mesh.bind();
    // Software fills no part of the picture fast where something crooked comes, too; so that waits
    // until the rest is painted.
    const bool straight =
        to_clip[0].w == 0 && to_clip[1].w == 0 && to_clip[0].y == 0 && to_clip[1].x == 0;
    if (!straight && !gl::has_chip() && !std::exchange(crooked_, true)) glFlush();
    constexpr std::uint32_t kSquare = 6;
    const bool cut = figure && part.count == kSquare && !gl::has_chip();
    if (cut) {
        const Rect there = shown_part(mesh, part, to_clip, *picture, view_size_);
        if (there.w == 0 || there.h == 0) return;
        glScissor(static_cast<GLint>(there.x) + view_x_, static_cast<GLint>(there.y) + view_y_,
                  static_cast<GLsizei>(there.w), static_cast<GLsizei>(there.h));
        glEnable(GL_SCISSOR_TEST);
    }
    // Software fills rectangles fast, but cuts long lists of them apart in their middle.
    constexpr std::uint32_t kMostAtOnce = 20 * 6;
    const std::uint32_t step = gl::has_chip() ? part.count : kMostAtOnce;
    for (std::uint32_t done = 0; done < part.count; done += step) {
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(std::min(step, part.count - done)),
                       GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>((part.first + done) * sizeof(std::uint32_t)));
    }
    if (cut) glDisable(GL_SCISSOR_TEST);
}

void Stage::set_parameters(const Program& program, const Material& material, const Parameters& own,
                           const Piece& piece) {
    for (const Program::Parameter& uniform : program.parameters) {
        const Parameters::Value* value = own.find(uniform.name);
        if (!value) value = material.parameters.find(uniform.name);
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
}

/// In software, the smaller copies of a picture cost several times what the picture itself does,
/// and looking between its dots twice as much as taking them as they are.
void Stage::bind_picture(GLint unit, const Texture& picture, const Piece& piece) {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, gl::name_of(picture));
    if (gl::has_chip()) return;
    const auto [width, height] = gl::size_of(picture);
    const bool whole = picture.filter() == Filter::smooth &&
                       !shrinks(piece.mesh, piece.part, piece.to_clip, {width, height}, view_size_);
    gl::let_shrink(picture, !whole);
    const bool exact =
        is_dot_for_dot(piece.mesh, piece.part, piece.to_clip, {width, height}, view_size_);
    glBindSampler(static_cast<GLuint>(unit), exact   ? exact_pictures_.get()
                                             : whole ? whole_pictures_.get()
                                                     : 0);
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
    Parameters own;
    own.set("_MainTex", source);
    draw(whole_, whole_.parts[0], material, own, Mat4(1));
    to_clip_ = before;
    target_ = target_before;
    depth_ = depth_before;
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(framebuffer));
    glViewport(viewport[0], viewport[1], viewport[2], viewport[3]);
}

void Stage::rehearse(bool loading) {
    // Software tells ways apart by whether the picture's sides are powers of two, and by its scale:
    // dots fall on dots (1), between them (1.5), or come from a smaller copy (0.2). Each way takes
    // a sixth of a MiB.
    struct Way {
        const char* shader;
        float scale = 1.5F;
        int width = 16, height = 16;
        float opacity = 1;
    };
    constexpr std::size_t kFirst = 12;  ///< of the title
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
        // Of places and battles.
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
    };
    const std::size_t end = loading ? kWays.size() : std::min(kFirst, rehearsed_ + 1);
    for (; rehearsed_ < end; ++rehearsed_) {
        const Way& way = kWays[rehearsed_];
        if (!loading && !programs_.contains(way.shader)) {
            programs(way.shader);  // enough for one frame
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
        view_size_ = Vec2(way.width, way.height) * way.scale;
        glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(*target, false));
        glViewport(0, 0, static_cast<GLsizei>(view_size_.x), static_cast<GLsizei>(view_size_.y));
        to_clip_ = Mat4(1);
        target_ = target.get();
        depth_ = Depth::forgotten;
        Parameters own;
        own.set("_MainTex", picture);
        own.set("_Color", Vec4(1, 1, 1, way.opacity));
        draw(whole_, whole_.parts[0], Material(way.shader), own, Mat4(1));
    }
}

/// Many shaders differ by their names only.
std::shared_ptr<Program> Stage::build(const Shader& shader, std::string_view code) {
    compiler_rests_ = kRest;
    if (!shader.defaults.empty()) return std::make_shared<Program>(shader, code);
    std::shared_ptr<Program>& known = shared_[code];
    if (!known) known = std::make_shared<Program>(shader, code);
    return known;
}

/// Shaders are built when they are first needed. One that cannot be built is told once and draws
/// nothing.
const Stage::Programs& Stage::programs(const std::string& name) {
    const auto [known, is_new] = programs_.try_emplace(name);
    Programs& programs = known->second;
    if (!is_new) return programs;
    programs.shader = find_shader(name);
    if (!programs.shader) log("no shader is called " + name);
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
