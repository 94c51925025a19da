#pragma once

#include <array>
#include <map>
#include <memory>
#include <vector>

#include "render/geometry.h"
#include "render/pattern_tables.h"
#include "render/tweened_images.h"
#include "render/water.h"
#include "runtime/mesh.h"
#include "runtime/scene.h"
#include "state/game_system.h"

namespace rt {
class Camera;
class Font;
class Material;
class MeshRenderer;
class Model;
class Resources;
class Texture;
}  // namespace rt

// The internal state of the renderer. Code outside src/render should only include this header if
// the other headers in this folder don't provide what it needs.

namespace seirinki {

inline constexpr int kLayers = 11;
inline constexpr int kTextureSlots = 200;
inline constexpr int kImageSlots = 68;  ///< the first texture slots, for images with patterns
inline constexpr int kModelSlots = 69;
inline constexpr int kHiddenLayer = 20;  ///< a scene layer that no camera renders
inline constexpr int kExpectedQuads = 25000;
/// Pixels by which areas that cover the whole screen extend beyond its left and right edges.
inline constexpr int kSideMargin = 5;

/// Consecutive quads with the same key are drawn with one draw call.
struct BatchKey {
    enum Kind : std::uint16_t { plain, picture, text } kind = plain;
    std::uint16_t style = 0;    ///< for pictures and shapes: 1 = additive; for text: its TextStyle
    std::uint32_t texture = 0;  ///< for pictures: see `picture_id`; for text: see `text_colour`

    /// Returns the colour (0xRRGGBB) that the style of a text uses for bold, outline or shadow. It
    /// is stored in `texture`, because comparing a separate field for every quad would take time.
    std::uint32_t text_colour() const { return texture; }

    friend bool operator==(const BatchKey&, const BatchKey&) = default;
    friend auto operator<=>(const BatchKey&, const BatchKey&) = default;
};

struct Batch {
    BatchKey key;
    std::uint32_t first_quad = 0;  ///< the batch's first quad
};

struct Layer {
    rt::Handle<rt::Object> camera_object, mesh_object;
    rt::Handle<rt::Camera> camera;
    rt::Handle<rt::MeshRenderer> renderer;
    Vec2 fitted_size{0};  ///< size of the window, in pixels, when the camera was last adapted to it
    bool has_content = false;  ///< has content in this pass; later flushes add to it
};

/// A numbered slot for a model.
struct ModelSlot {
    std::shared_ptr<rt::Model> model;
    rt::Handle<rt::Object> object;  ///< the slot's own copy of the model in the scene
    Colour colour{1, 1, 1, 1};
    bool pending_removal = false;  ///< to be freed when the next drawing pass starts
};

/// A tweened element and its current movement.
struct TweenedImage : ImgCtrl {
    struct State {
        Vec2 pos{0}, sca{100};
        Colour color{1, 1, 1, 1};
    };
    State from, to;
    double start_time = 0;  ///< start time of the movement on the scene's clock
    float duration = 0;     ///< length of the movement in seconds; 0 when it is over

    void apply(const State& state) {
        pos = state.pos;
        sca = state.sca;
        color = state.color;
    }
};

struct RenderState {
    rt::Scene* scene = nullptr;
    rt::Resources* resources = nullptr;
    PatternLists pattern_lists;
    /// Whether this frame won't be seen, for example in automated play. Expensive drawing that
    /// doesn't affect the game is then skipped.
    bool is_frame_hidden = false;

    // Quads queued since the last flush, four vertices each.
    std::vector<rt::Vertex> vertices;
    std::vector<Batch> batches;

    std::array<Layer, kLayers + 1> layers;  ///< used from index 1 to 11
    int selected_layer = 1;                 ///< the layer that the next flush fills
    int last_filled_layer = 1;              ///< the last layer that was filled in this pass

    std::array<std::shared_ptr<rt::Texture>, kTextureSlots> textures;
    /// Additional pages of long sheets. The first page is in `textures`, and all pages have the
    /// same height. Each page is a separate texture, so that pages that aren't visible use no
    /// memory.
    std::array<std::vector<std::shared_ptr<rt::Texture>>, kTextureSlots> pages;
    /// Pictures from data bundles, by name.
    std::map<std::string, std::weak_ptr<rt::Texture>, std::less<>> bundle_pictures;
    /// Pictures whose graphics memory is released until `reload_images` is called, numbered like
    /// `BatchKey::texture`.
    std::vector<std::uint32_t> released_pictures;
    /// Maps tile numbers of the two complete tile sheets (0 = ground, 1 = things on it) to those of
    /// the reduced sheets, which only contain the tiles that the current map uses. Empty if the
    /// numbers are unchanged.
    std::array<std::vector<std::int16_t>, 2> tile_remap;
    /// For each texture slot: 1 / `tex_getWidth` and 1 / `tex_getHeight`. They convert a position
    /// in the picture to texture coordinates from 0 to 1.
    std::array<Vec2, kTextureSlots> texel_sizes;
    std::map<BatchKey, std::shared_ptr<rt::Material>> materials;

    std::shared_ptr<rt::Font> font;

    std::array<ModelSlot, kModelSlots> models;

    std::array<TweenedImage, 16> tweened_images;

    std::vector<Area> clip_stack;  ///< the stack of setClipPush

    std::vector<Surface> mirrors, soft_grounds;
};

/// The number of a picture in `BatchKey::texture`: its texture slot and the page of its sheet.
inline std::uint32_t picture_id(int slot, int page) {
    return static_cast<std::uint32_t>(slot + kTextureSlots * page);
}
inline int picture_slot(std::uint32_t id) { return static_cast<int>(id % kTextureSlots); }
inline int picture_page(std::uint32_t id) { return static_cast<int>(id / kTextureSlots); }
/// Returns the picture with the number `BatchKey::texture`, or null if it has been removed. That
/// can happen while quads of this pass still refer to it.
inline const std::shared_ptr<rt::Texture>& find_picture(const RenderState& render_state,
                                                        std::uint32_t texture) {
    static const std::shared_ptr<rt::Texture> none;
    const int slot = picture_slot(texture), page = picture_page(texture);
    if (page == 0) return render_state.textures[slot];
    const auto& additional_pages = render_state.pages[slot];
    return page <= std::ssize(additional_pages) ? additional_pages[page - 1] : none;
}

/// Adapts the camera of a layer to the screen if its zoom or the size of the window or screen has
/// changed.
void g2d_camera_init(gameSystem& sys, int layer, float zoom);

/// Returns the material for quads with this key, and creates it on the first call.
std::shared_ptr<rt::Material> makeMaterial(gameSystem& sys, const BatchKey& key);

/// Queues a quad with a single colour. Does nothing if there is no renderer, for example in tests
/// of game rules.
inline void add_quad(gameSystem& sys, const BatchKey& key, const Quad& quad, const Quad& uv,
                     const rt::Colour& colour) {
    RenderState* render_state = sys.draw.get();
    if (!render_state) return;
    if (render_state->batches.empty() || render_state->batches.back().key != key) {
        render_state->batches.push_back(
            {key, static_cast<std::uint32_t>(render_state->vertices.size() / 4)});
    }
    render_state->vertices.emplace_back(rt::Vec3(quad[0], 0), uv[0], colour);
    render_state->vertices.emplace_back(rt::Vec3(quad[1], 0), uv[1], colour);
    render_state->vertices.emplace_back(rt::Vec3(quad[2], 0), uv[2], colour);
    render_state->vertices.emplace_back(rt::Vec3(quad[3], 0), uv[3], colour);
    ++sys.req_cnt;
}

inline rt::Colour to_rt_colour(const Colour& c) { return {c.r, c.g, c.b, c.a}; }

/// Returns the current drawing offset, which is added to all positions.
inline Vec2 draw_offset(const gameSystem& sys) { return {sys.draw_ofx, sys.draw_ofy}; }

/// Returns the clip rectangle.
inline Area clip_area(const gameSystem& sys) {
    return {static_cast<float>(sys.clip_x), static_cast<float>(sys.clip_y),
            static_cast<float>(sys.clip_w), static_cast<float>(sys.clip_h)};
}

}  // namespace seirinki
