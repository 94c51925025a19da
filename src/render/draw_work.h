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

// What the renderer keeps for itself. Other rooms don't include this.

namespace seirinki {

inline constexpr int kLayers = 11;
inline constexpr int kTextureSlots = 200;
inline constexpr int kImageSlots = 68;  ///< the first of them, for images with patterns
inline constexpr int kModelPlaces = 69;
inline constexpr int kHiddenLayer = 20;  ///< of the scene; no camera looks at it
inline constexpr int kRequestsForeseen = 25000;

/// What quads need in common to be painted in one go.
struct RunKey {
    enum Kind : std::uint16_t { plain, picture, text } kind = plain;
    std::uint16_t style = 0;    ///< 1 adds its light; of a text: how it is drawn
    std::uint32_t texture = 0;  ///< see `page_of_slot`; of a text: the colour of its style

    friend bool operator==(const RunKey&, const RunKey&) = default;
    friend auto operator<=>(const RunKey&, const RunKey&) = default;
};

struct Run {
    RunKey key;
    std::uint32_t first = 0;  ///< its first quad
};

struct Layer {
    rt::Handle<rt::Object> camera_object, mesh_object;
    rt::Handle<rt::Camera> camera;
    rt::Handle<rt::MeshRenderer> renderer;
    Vec2 fitted_to{0};    ///< size of the window, in pixels, when its camera was last fitted
    bool filled = false;  ///< in this pass; what comes later is added
};

/// A numbered place for a model.
struct ModelPlace {
    std::shared_ptr<rt::Model> model;
    rt::Handle<rt::Object> object;  ///< its copy in the scene
    Colour colour{1, 1, 1, 1};
    bool doomed = false;  ///< goes when the next pass begins
};

/// A tweened element on its way.
struct TweenedImage : ImgCtrl {
    struct State {
        Vec2 pos{0}, sca{100};
        Colour color{1, 1, 1, 1};
    };
    State from, to;
    double start = 0;  ///< on the scene's clock
    float time = 0;    ///< seconds; 0 when it has arrived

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
    bool unseen = false;  ///< nobody will look at this picture: what only costs time is left out

    // Queued since the last flush, four vertices a quad.
    std::vector<rt::Vertex> vertices;
    std::vector<Run> runs;

    std::array<Layer, kLayers + 1> layers;  ///< 1 to 11
    int selected = 1;                       ///< the layer that the next flush fills
    int last_filled = 1;                    ///< the last layer of this pass so far

    std::array<std::shared_ptr<rt::Texture>, kTextureSlots> textures;
    /// How a long sheet goes on, in pages as high as its first: what nobody sees takes no memory.
    std::array<std::vector<std::shared_ptr<rt::Texture>>, kTextureSlots> pages;
    std::map<std::string, std::weak_ptr<rt::Texture>, std::less<>> bundled;  ///< by name
    /// Pictures that have left graphics memory until they are woken, as `RunKey` names them.
    std::vector<std::uint32_t> resting;
    /// Where the tiles of the lower and the upper sheet lie on those of this map; empty for the
    /// same.
    std::array<std::vector<std::int16_t>, 2> tile_places;
    std::array<Vec2, kTextureSlots> dots;  ///< size of a dot as a share of its picture
    std::map<RunKey, std::shared_ptr<rt::Material>> materials;

    std::shared_ptr<rt::Font> font;

    std::array<ModelPlace, kModelPlaces> models;

    std::array<TweenedImage, 16> tweened_images;

    std::vector<Area> clips;  ///< kept by setClipPush

    std::vector<Surface> mirrors, soft_grounds;
};

inline std::uint32_t page_of_slot(int slot, int page) {
    return static_cast<std::uint32_t>(slot + kTextureSlots * page);
}
/// None once the picture is gone, though what was drawn in this pass may still name it.
inline const std::shared_ptr<rt::Texture>& picture_of(const DrawWork& work, std::uint32_t texture) {
    static const std::shared_ptr<rt::Texture> none;
    const auto slot = texture % kTextureSlots, page = texture / kTextureSlots;
    if (page == 0) return work.textures[slot];
    return page <= work.pages[slot].size() ? work.pages[slot][page - 1] : none;
}

/// Fits the camera of a layer to the screen when its zoom or anything else has changed.
void g2d_camera_init(gameSystem& sys, int layer, float zoom);

/// The material for quads with this key; none when there is no such shader.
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

/// By which everything is moved that is drawn now.
inline Vec2 draw_offset(const gameSystem& sys) { return {sys.draw_ofx, sys.draw_ofy}; }

/// The area outside of which nothing is drawn.
inline Area clip_area(const gameSystem& sys) {
    return {static_cast<float>(sys.clip_x), static_cast<float>(sys.clip_y),
            static_cast<float>(sys.clip_w), static_cast<float>(sys.clip_h)};
}

}  // namespace seirinki
