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
inline constexpr int kModelPlaces = 69;
inline constexpr int kHiddenLayer = 20;  ///< a scene layer that no camera renders
inline constexpr int kRequestsForeseen = 25000;

/// Consecutive quads with the same key are drawn with one draw call.
struct RunKey {
    enum Kind : std::uint16_t { plain, picture, text } kind = plain;
    std::uint16_t style = 0;  ///< for pictures and shapes: 1 = additive; for text: its TextStyle
    /// For pictures: see `page_of_slot`; for text: the colour that its style uses (bold, outline or
    /// shadow).
    std::uint32_t texture = 0;

    friend bool operator==(const RunKey&, const RunKey&) = default;
    friend auto operator<=>(const RunKey&, const RunKey&) = default;
};

struct Run {
    RunKey key;
    std::uint32_t first = 0;  ///< the run's first quad
};

struct Layer {
    rt::Handle<rt::Object> camera_object, mesh_object;
    rt::Handle<rt::Camera> camera;
    rt::Handle<rt::MeshRenderer> renderer;
    Vec2 fitted_to{0};    ///< size of the window, in pixels, when the camera was last adapted to it
    bool filled = false;  ///< has content in this pass; later flushes add to it
};

/// A numbered slot for a model.
struct ModelPlace {
    std::shared_ptr<rt::Model> model;
    rt::Handle<rt::Object> object;  ///< the slot's own copy of the model in the scene
    Colour colour{1, 1, 1, 1};
    bool doomed = false;  ///< to be freed when the next drawing pass starts
};

/// A tweened element and its current movement.
struct TweenedImage : ImgCtrl {
    struct State {
        Vec2 pos{0}, sca{100};
        Colour color{1, 1, 1, 1};
    };
    State from, to;
    double start = 0;  ///< start time of the movement on the scene's clock
    float time = 0;    ///< length of the movement in seconds; 0 when it is over

    void show(const State& state) {
        pos = state.pos;
        sca = state.sca;
        color = state.color;
    }
};

struct DrawWork {
    rt::Scene* scene = nullptr;
    rt::Resources* resources = nullptr;
    PatternLists lists;
    /// Whether this frame won't be seen, for example in automated play. Expensive drawing that
    /// doesn't affect the game is then skipped.
    bool unseen = false;

    // Quads queued since the last flush, four vertices each.
    std::vector<rt::Vertex> vertices;
    std::vector<Run> runs;

    std::array<Layer, kLayers + 1> layers;  ///< used from index 1 to 11
    int selected = 1;                       ///< the layer that the next flush fills
    int last_filled = 1;                    ///< the last layer that was filled in this pass

    std::array<std::shared_ptr<rt::Texture>, kTextureSlots> textures;
    /// Additional pages of long sheets. The first page is in `textures`, and all pages have the
    /// same height. Each page is a separate texture, so that pages that aren't visible use no
    /// memory.
    std::array<std::vector<std::shared_ptr<rt::Texture>>, kTextureSlots> pages;
    /// Pictures from data bundles, by name.
    std::map<std::string, std::weak_ptr<rt::Texture>, std::less<>> bundled;
    /// Pictures whose graphics memory is released until `wake_images` is called, numbered like
    /// `RunKey::texture`.
    std::vector<std::uint32_t> resting;
    /// Maps tile numbers of the two complete tile sheets (0 = ground, 1 = things on it) to those of
    /// the reduced sheets, which only contain the tiles that the current map uses. Empty if the
    /// numbers are unchanged.
    std::array<std::vector<std::int16_t>, 2> tile_places;
    /// For each texture slot: 1 / `tex_getWidth` and 1 / `tex_getHeight`. They convert a position
    /// in the picture to texture coordinates from 0 to 1.
    std::array<Vec2, kTextureSlots> dots;
    std::map<RunKey, std::shared_ptr<rt::Material>> materials;

    std::shared_ptr<rt::Font> font;

    std::array<ModelPlace, kModelPlaces> models;

    std::array<TweenedImage, 16> tweened_images;

    std::vector<Area> clips;  ///< the stack of setClipPush

    std::vector<Surface> mirrors, soft_grounds;
};

inline std::uint32_t page_of_slot(int slot, int page) {
    return static_cast<std::uint32_t>(slot + kTextureSlots * page);
}
/// Returns the picture with the number `RunKey::texture`, or null if it has been removed. That can
/// happen while quads of this pass still refer to it.
inline const std::shared_ptr<rt::Texture>& picture_of(const DrawWork& work, std::uint32_t texture) {
    static const std::shared_ptr<rt::Texture> none;
    const auto slot = texture % kTextureSlots, page = texture / kTextureSlots;
    if (page == 0) return work.textures[slot];
    return page <= work.pages[slot].size() ? work.pages[slot][page - 1] : none;
}

/// Adapts the camera of a layer to the screen if its zoom or the size of the window or screen has
/// changed.
void g2d_camera_init(gameSystem& sys, int layer, float zoom);

/// Returns the material for quads with this key, and creates it on the first call.
std::shared_ptr<rt::Material> makeMaterial(gameSystem& sys, const RunKey& key);

/// Queues a quad with a single colour. Does nothing if there is no renderer, for example in tests
/// of game rules.
inline void add_quad(gameSystem& sys, const RunKey& key, const Quad& at, const Quad& uv,
                     const rt::Colour& colour) {
    DrawWork* work = sys.draw.get();
    if (!work) return;
    if (work->runs.empty() || work->runs.back().key != key) {
        work->runs.push_back({key, static_cast<std::uint32_t>(work->vertices.size() / 4)});
    }
    work->vertices.emplace_back(rt::Vec3(at[0], 0), uv[0], colour);
    work->vertices.emplace_back(rt::Vec3(at[1], 0), uv[1], colour);
    work->vertices.emplace_back(rt::Vec3(at[2], 0), uv[2], colour);
    work->vertices.emplace_back(rt::Vec3(at[3], 0), uv[3], colour);
    ++sys.req_cnt;
}

inline rt::Colour shade(const Colour& c) { return {c.r, c.g, c.b, c.a}; }

/// Returns the current drawing offset, which is added to all positions.
inline Vec2 draw_offset(const gameSystem& sys) { return {sys.draw_ofx, sys.draw_ofy}; }

/// Returns the clip rectangle.
inline Area clip_area(const gameSystem& sys) {
    return {static_cast<float>(sys.clip_x), static_cast<float>(sys.clip_y),
            static_cast<float>(sys.clip_w), static_cast<float>(sys.clip_h)};
}

}  // namespace seirinki
