#pragma once

#include <string>
#include <vector>

#include "runtime/math.h"

namespace bake {

/// A flat image in 3D space that faces the viewer: its rectangle and its part of the texture.
struct Quad {
    float left, bottom, right, top;
    float u0 = 0, u1 = 1;
    float tilt = 0;        ///< backward tilt in degrees
    float v0 = 0, v1 = 1;  ///< measured from the texture's upper edge
};

enum class NodeProperty { rotation, scale, translation };

/// The values of an animated property of a node over time.
struct Channel {
    int node;
    NodeProperty property;
    std::vector<float> times = {};
    std::vector<float> values = {};  ///< three for each time, or four for rotations

    /// Adds the value at a time: a quaternion for rotations, else x, y and z.
    void add_key(float time, const rt::Vec4& value) {
        times.push_back(time);
        values.insert(values.end(), {value.x, value.y, value.z});
        if (property == NodeProperty::rotation) values.push_back(value.w);
    }
};

/// The parent of nodes that belong directly to the scene.
inline constexpr int kSceneRoot = -1;

/// Writes a small glTF 2.0 binary with nodes, flat images and animations.
class Glb {
  public:
    /// Adds a node and returns its number. `parent` may be `kSceneRoot`.
    int add_node(const std::string& name, int parent, const rt::Vec3& translation = rt::Vec3(0));
    /// Adds an image to a node. Images are drawn in the order of their nodes.
    void add_quad(int node, const Quad& quad, const std::string& material);
    void add_animation(const std::string& name, const std::vector<Channel>& channels);
    /// Returns the contents of the file. `animator` is the name of the `.animator` file that
    /// controls the animations, without its extension.
    std::string contents(const std::string& animator = "") const;

  private:
    int add_accessor(const std::vector<float>& values, int component_count);
    int add_material(const std::string& name);

    struct Node {
        std::string json;  ///< its name and position
        std::vector<int> children = {};
        int mesh = -1;  ///< -1 = none
    };
    std::vector<Node> nodes_;
    std::vector<int> roots_;
    std::vector<std::string> meshes_, materials_, animations_, accessors_, buffer_views_;
    std::string bytes_;
};

}  // namespace bake
