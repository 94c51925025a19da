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

// The renderer's own state. Other rooms only include this where the headers beside it don't offer
// what they need.

namespace seirinki {

inline constexpr int kLayers = 11;
inline constexpr int kTextureSlots = 200;
inline constexpr int kImageSlots = 68;  ///< the first texture slots, for images with patterns
inline constexpr int kModelPlaces = 69;
inline constexpr int kHiddenLayer = 20;  ///< a layer of the scene that no camera shows
inline constexpr int kRequestsForeseen = 25000;

/// What consecutive quads must have in common to be drawn with one draw call.
struct RunKey {
    enum Kind : std::uint16_t { plain, picture, text } kind = plain;
    std::uint16_t style = 0;    ///< 1 for additive; of a text: its TextStyle
    std::uint32_t texture = 0;  ///< see `page_of_slot`; of a text: the colour that its style adds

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
    Vec2 fitted_to{0};    ///< size of the window, in pixels, when its camera was last fitted
    bool filled = false;  ///< has a picture in this pass; later flushes add to it
};

/// A numbered place for a model.
struct ModelPlace {
    std::shared_ptr<rt::Model> model;
    rt::Handle<rt::Object> object;  ///< the place's own copy of the model in the scene
    Colour colour{1, 1, 1, 1};
    bool doomed = false;  ///< freed when the next drawing pass begins
};

/// A tweened element and the movement that it makes.
struct TweenedImage : ImgCtrl {
    struct State {
        Vec2 pos{0}, sca{100};
        Colour color{1, 1, 1, 1};
    };
    State from, to;
    double start = 0;  ///< when the movement began, on the scene's clock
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
    /// Nobody will look at this frame, as in automatic plays: costly drawing without effect on the
    /// game is left out.
    bool unseen = false;

    // Quads queued since the last flush, four vertices each.
    std::vector<rt::Vertex> vertices;
    std::vector<Run> runs;

    std::array<Layer, kLayers + 1> layers;  ///< 1 to 11
    int selected = 1;                       ///< the layer that the next flush fills
    int last_filled = 1;                    ///< the last layer of this pass so far

    std::array<std::shared_ptr<rt::Texture>, kTextureSlots> textures;
    /// Further pages of long sheets, each as high as the first page in `textures`. They are
    /// separate pictures, so that pages that aren't shown take no memory.
    std::array<std::vector<std::shared_ptr<rt::Texture>>, kTextureSlots> pages;
    /// Pictures from data bundles, by name.
    std::map<std::string, std::weak_ptr<rt::Texture>, std::less<>> bundled;
    /// Pictures whose graphics memory was released until `wake_images`, numbered as in `RunKey`.
    std::vector<std::uint32_t> resting;
    /// New numbers of the tiles of the lower and the upper sheet: a map loads only the tiles that
    /// it shows, joined into smaller sheets. Empty when the numbers are the same.
    std::array<std::vector<std::int16_t>, 2> tile_places;
    std::array<Vec2, kTextureSlots> dots;  ///< size of one dot as a share of the picture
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
/// Returns the picture that `RunKey::texture` names. Null when it has been removed, which can
/// happen while quads of this pass still refer to it.
inline const std::shared_ptr<rt::Texture>& picture_of(const DrawWork& work, std::uint32_t texture) {
    static const std::shared_ptr<rt::Texture> none;
    const auto slot = texture % kTextureSlots, page = texture / kTextureSlots;
    if (page == 0) return work.textures[slot];
    return page <= work.pages[slot].size() ? work.pages[slot][page - 1] : none;
}

/// Fits the camera of a layer to the screen, if its zoom or the size of the window or screen has
/// changed.
void g2d_camera_init(gameSystem& sys, int layer, float zoom);

/// Returns the material for quads with this key; it is created at the first call.
std::shared_ptr<rt::Material> makeMaterial(gameSystem& sys, const RunKey& key);

/// Queues a quad of one colour. Without a renderer, as in tests of rules, drawing does nothing.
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

/// The offset by which everything that is drawn now is moved.
inline Vec2 draw_offset(const gameSystem& sys) { return {sys.draw_ofx, sys.draw_ofy}; }

/// The clip rectangle: nothing is drawn outside of it.
inline Area clip_area(const gameSystem& sys) {
    return {static_cast<float>(sys.clip_x), static_cast<float>(sys.clip_y),
            static_cast<float>(sys.clip_w), static_cast<float>(sys.clip_h)};
}

}  // namespace seirinki
