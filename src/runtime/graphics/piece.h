#pragma once

#include <cstdint>
#include <string_view>

#include "runtime/material.h"
#include "runtime/mesh.h"

namespace rt {

struct Shader;

/// Part of a mesh as a camera sees it. Most of what it can tell is for software, which has much
/// faster ways for simple pieces.
struct Piece {
    const Mesh& mesh;
    const Mesh::Part& part;
    const Material& material;
    const Parameters& own;  ///< win over the material's
    Mat4 to_clip;
    Vec2 view;  ///< of the camera, in pixels

    const Parameters::Value* value(std::string_view name) const;
    Colour colour() const;           ///< "_Color"
    const Texture* picture() const;  ///< "_MainTex"; or none

    /// Whether it has no other colours than its picture's.
    bool is_white() const;
    /// Whether nothing behind it is seen through its colours.
    bool is_solid() const;
    /// Whether the shader has nothing to do now but to show a picture.
    bool is_calm(const Shader& shader) const;

    bool has_lens() const;
    bool is_straight() const;  ///< its sides run along the screen's
    bool fills_view() const;   ///< as a straight square
    /// Leaves out the lens when it faces that squarely, and for parts of figures, which hardly get
    /// smaller towards their upper ends.
    void drop_lens(bool figure);

    /// Where a square shows anything, in pixels of the view.
    Rect shown_part() const;

    // `size` is the picture's, in dots.

    /// Whether every dot of the picture falls on one of the screen, so that nothing lies between
    /// dots.
    bool is_dot_for_dot(Vec2 size) const;
    /// Whether most of it is shown so small that the picture needs its smaller copies.
    bool shrinks(Vec2 size) const;

  private:
    const Vertex& corner(std::uint32_t i) const {
        return mesh.vertices[mesh.indices[part.first + i]];
    }
    bool all_colours(auto&& are) const;
};

}  // namespace rt
