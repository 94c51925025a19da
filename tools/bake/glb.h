#pragma once

#include <array>
#include <string>
#include <vector>

namespace bake {

/// A flat picture in space, facing the viewer: its rectangle and the part of the texture it shows.
struct Board {
    float left, bottom, right, top;
    float u0 = 0, u1 = 1;
    float tilt = 0;        ///< degrees it leans back
    float v0 = 0, v1 = 1;  ///< from the texture's upper edge
};

/// How a node changes over time: "translation", "rotation" (quaternions) or "scale".
struct Channel {
    int node;
    std::string path;
    std::vector<float> times;
    std::vector<float> values;
};

/// Writes a small glTF 2.0 binary: nodes, flat pictures and their motions.
class Glb {
  public:
    /// Adds a node and returns its number; parent -1 is the scene.
    int node(const std::string& name, int parent, std::array<float, 3> place = {});
    /// Gives a node a picture. Pictures are drawn in the order of their nodes.
    void board(int node, const Board& board, const std::string& material);
    void motion(const std::string& name, const std::vector<Channel>& channels);
    /// The file; `animator` names the table of its motions, or is empty.
    std::string file(const std::string& animator) const;

  private:
    int accessor(const std::vector<float>& values, int width);
    int material(const std::string& name);

    struct Node {
        std::string json;
        std::vector<int> children;
        int mesh = -1;
    };
    std::vector<Node> nodes_;
    std::vector<int> roots_;
    std::vector<std::string> meshes_, materials_, motions_, accessors_, views_;
    std::string bytes_;
};

}  // namespace bake
