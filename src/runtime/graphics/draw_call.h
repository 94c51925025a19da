#pragma once

#include <cstdint>
#include <string_view>

#include "runtime/material.h"
#include "runtime/mesh.h"

namespace rt {

struct Shader;

/// Part of a mesh as seen by a camera. Most of these functions serve software rendering, which has
/// much faster code paths for simple pieces.
struct DrawCall {
    const Mesh& mesh;
    const Mesh::Submesh& submesh;
    const Material& material;
    const Parameters& overrides;  ///< take precedence over the material's parameters
    Mat4 to_clip;
    Vec2 view_size;  ///< size of the camera's view in pixels

    const Parameters::Value* find_parameter(std::string_view name) const;
    Colour colour() const;           ///< the parameter "_Color"
    const Texture* texture() const;  ///< the parameter "_MainTex", or null

    /// Whether its texture is drawn without a tint.
    bool is_untinted() const;
    /// Whether its tint is opaque.
    bool has_opaque_tint() const;
    /// Whether all effects of its shader are currently off, so that the shader "picture" would give
    /// the same result. Returns false if the shader has no effects.
    bool can_switch_to_picture_shader(const Shader& shader) const;

    bool has_perspective() const;  ///< whether it is drawn in perspective
    bool is_axis_aligned() const;  ///< whether its sides are parallel to the edges of the screen
    bool fills_view() const;  ///< whether it is a single unrotated rectangle that covers the view
    /// Removes the perspective where the difference isn't visible: for pieces that face the camera
    /// directly, and for parts of figures, whose upper ends are hardly smaller than their lower
    /// ends.
    void remove_perspective(bool is_figure);

    /// Returns the part of the view, in pixels, that contains the visible pixels of a rectangular
    /// piece.
    Rect visible_bounds() const;

    // In the following functions, `size` is the size of the texture in pixels.

    /// Whether each pixel of the texture is drawn exactly onto one pixel of the screen, so that no
    /// interpolation is needed.
    bool is_pixel_exact(Vec2 size) const;
    /// Whether the texture is drawn so small on the largest triangle that mipmaps are needed.
    bool needs_mipmaps(Vec2 size) const;

  private:
    /// The corners of a rectangular piece, named after their positions in the texture.
    struct Corners {
        Vec3 lower_left, lower_right, upper_left;
        Vec2 low_uv, high_uv;  ///< of the lower left and the upper right corner
    };
    Corners corners() const;
    const Vertex& vertex_at(std::uint32_t i) const {
        return mesh.vertices[mesh.indices[submesh.first + i]];
    }
    bool all_colours_match(auto&& matches) const;
};

}  // namespace rt
