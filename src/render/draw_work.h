#pragma once

#include <array>
#include <memory>
#include <unordered_map>
#include <vector>

#include "render/pattern_tables.h"
#include "runtime/mesh.h"
#include "runtime/scene.h"
#include "state/game_system.h"

namespace rt {
class Camera;
class Material;
class MeshRenderer;
class Resources;
class Texture;
}  // namespace rt

// The renderer's own work; nobody else includes this.

namespace seirinki {

inline constexpr int kLayers = 11;
inline constexpr int kFontSlot = 199;
inline constexpr int kTextureSlots = 200;

/// What quads must have in common to be drawn in one go.
struct RunKey {
    enum Kind : std::uint16_t { plain, picture, text };
    Kind kind = plain;
    std::uint16_t additive = 0;   ///< of texts: the style
    std::uint32_t texture = 0;    ///< slot; of texts: the style's colour

    friend bool operator==(const RunKey&, const RunKey&) = default;
};

struct Run {
    RunKey key;
    std::uint32_t first = 0;  ///< its first quad
};

struct Layer {
    rt::Handle<rt::Object> camera_object, mesh_object;
    rt::Handle<rt::Camera> camera;
    rt::Handle<rt::MeshRenderer> renderer;
};

struct DrawWork {
    rt::Scene* scene = nullptr;
    rt::Resources* resources = nullptr;
    PatternLists lists;

    // Queued since the last flush.
    std::vector<rt::Vertex> vertices;
    std::vector<Run> runs;

    std::array<Layer, kLayers + 1> layers;  ///< 1 to 11
    int selected = 1;                       ///< the layer that the next flush fills

    std::array<std::shared_ptr<rt::Texture>, kTextureSlots> textures;
    std::unordered_map<std::uint64_t, std::shared_ptr<rt::Material>> materials;

    struct ClipRect {
        int x, y, w, h;
    };
    std::vector<ClipRect> clips;  ///< kept by setClipPush
};

}  // namespace seirinki
