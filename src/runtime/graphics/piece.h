#pragma once

#include <cstdint>
#include <string_view>

#include "runtime/material.h"
#include "runtime/mesh.h"

namespace rt {

struct Shader;

/// Part of a mesh as a camera sees it. Most of these questions are for software rendering, which
/// has much faster ways for simple pieces.
struct Piece {
    const Mesh& mesh;
    const Mesh::Part& part;
    const Material& material;
    const Parameters& own;  ///< override the material's
    Mat4 to_clip;
    Vec2 view;  ///< size of the camera's view in pixels

    const Parameters::Value* value(std::string_view name) const;
    Colour colour() const;           ///< "_Color"
    const Texture* picture() const;  ///< "_MainTex"; or none

    /// Whether its picture is drawn without a tint.
    bool is_white() const;
    /// Whether its tint is opaque.
    bool is_solid() const;
    /// Whether the effects of its shader are off now, so that the shader "picture" draws the same.
    bool is_calm(const Shader& shader) const;

    bool has_lens() const;     ///< it is seen in perspective
    bool is_straight() const;  ///< its sides are parallel to the screen's
    bool fills_view() const;   ///< as one rectangle that isn't turned
    /// Removes the perspective where that can't be seen: when the piece faces the camera squarely,
    /// and for parts of figures, which hardly get smaller towards their upper ends.
    void drop_lens(bool figure);

    /// The part of the view, in pixels, where a rectangular piece shows anything.
    Rect shown_part() const;

    // `size` is that of the picture, in its own pixels.

    /// Whether every pixel of the picture falls exactly on one of the screen, so that nothing has
    /// to be interpolated.
    bool is_dot_for_dot(Vec2 size) const;
    /// Whether its largest triangle shows the picture so small that it needs the smaller copies
    /// (mipmaps).
    bool shrinks(Vec2 size) const;

  private:
    const Vertex& corner(std::uint32_t i) const {
        return mesh.vertices[mesh.indices[part.first + i]];
    }
    bool all_colours(auto&& are) const;
};

}  // namespace rt
