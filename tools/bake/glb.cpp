/*
 * Builds a glTF binary in memory from pieces of JSON and one shared byte buffer. A piece's index
 * in its vector is the number by which other pieces refer to it, so a node has to be added before
 * its children and its quad. Vertex and animation data both pass through `add_accessor`, which
 * appends them to the buffer. `contents` joins the pieces without changing them, so more can be
 * added afterwards.
 */
#include "bake/glb.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <sstream>

namespace bake {
namespace {

std::string quoted(const std::string& text) { return '"' + text + '"'; }

// Joins items to a JSON array: 1 and 2 give "[1,2]", and no items give "[]". Strings are inserted
// without quotes, because they already hold JSON.
template <class Items>
std::string list(const Items& items) {
    std::ostringstream text;
    for (const auto& item : items) text << (text.tellp() > 0 ? "," : "") << item;
    return '[' + text.str() + ']';
}

// Writes the lowest byte first, as glTF requires: 12 becomes 0c 00 00 00.
void append_int(std::string& bytes, std::uint32_t value) {
    for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(value >> shift);
}

/// Appends a chunk, which is filled up to a multiple of 4 bytes.
void append_chunk(std::string& file, const char* kind, std::string chunk, char filler) {
    // Rounds up: 5 bytes become (5 + 3) / 4 * 4 = 8, while 8 stay 8. The size written next
    // includes the filler.
    chunk.resize((chunk.size() + 3) / 4 * 4, filler);
    append_int(file, static_cast<std::uint32_t>(chunk.size()));
    // The kind takes four bytes, so "BIN" gets a zero byte at its end.
    file += kind + std::string(4 - std::string_view(kind).size(), '\0') + chunk;
}

}  // namespace

int Glb::add_node(const std::string& name, int parent, const rt::Vec3& translation) {
    const int number = static_cast<int>(nodes_.size());
    const std::array position{translation.x, translation.y, translation.z};
    // The JSON has no braces yet, because children and a mesh may still follow; `contents` adds
    // them. The node is stored before its parent's list is accessed, as growing `nodes_` would
    // invalidate a reference into it.
    nodes_.push_back({.json = "\"name\":" + quoted(name) + ",\"translation\":" + list(position)});
    (parent == kSceneRoot ? roots_ : nodes_[parent].children).push_back(number);
    return number;
}

/// Stores numbers, `component_count` of them per element, and returns the accessor's number.
int Glb::add_accessor(const std::vector<float>& values, int component_count) {
    // The first element replaces these limits. Without values, infinity would get into the JSON,
    // so `values` must not be empty.
    std::vector<float> min_values(component_count, INFINITY),
        max_values(component_count, -INFINITY);
    for (std::size_t i = 0; i < values.size(); ++i) {
        min_values[i % component_count] = std::min(min_values[i % component_count], values[i]);
        max_values[i % component_count] = std::max(max_values[i % component_count], values[i]);
    }
    const std::size_t size = values.size() * sizeof(float);
    // The offset is the buffer's size before the values are appended. Since the buffer holds only
    // 4-byte floats, offsets stay multiples of 4, as glTF requires.
    buffer_views_.push_back("{\"buffer\":0,\"byteOffset\":" + std::to_string(bytes_.size()) +
                            ",\"byteLength\":" + std::to_string(size) + '}');
    bytes_.append(reinterpret_cast<const char*>(values.data()), size);
    static constexpr const char* kinds[] = {"SCALAR", "VEC2", "VEC3", "VEC4"};
    constexpr int kFloat = 5126;  // glTF's number for this component type
    accessors_.push_back("{\"bufferView\":" + std::to_string(buffer_views_.size() - 1) +
                         ",\"componentType\":" + std::to_string(kFloat) +
                         ",\"count\":" + std::to_string(values.size() / component_count) +
                         ",\"type\":" + quoted(kinds[component_count - 1]) +
                         ",\"min\":" + list(min_values) + ",\"max\":" + list(max_values) + '}');
    return static_cast<int>(accessors_.size()) - 1;
}

int Glb::add_material(const std::string& name) {
    const std::string json = "{\"name\":" + quoted(name) +
                             ",\"alphaMode\":\"BLEND\",\"doubleSided\":true,"
                             "\"extensions\":{\"KHR_materials_unlit\":{}}}";
    // A material with the same JSON is used again. Otherwise `find` returns the end, whose index
    // is the number that the new material gets.
    const auto number = std::ranges::find(materials_, json) - materials_.begin();
    if (number == std::ssize(materials_)) materials_.push_back(json);
    return static_cast<int>(number);
}

void Glb::add_quad(int node, const Quad& quad, const std::string& material) {
    const float angle = quad.tilt * std::numbers::pi_v<float> / 180;
    // Turns the quad around the node's x axis, not around its own lower edge. With a tilt of 90, a
    // point at height 2 moves to y = 0 and z = -2, and the normal changes from (0, 0, 1) to (0, 1,
    // 0).
    const float up = std::cos(angle), back = -std::sin(angle);
    std::vector<float> points, normals, uv;
    // Two triangles: position and texture coordinates of each corner.
    const std::array<std::array<float, 4>, 6> corners{{{quad.left, quad.bottom, quad.u0, quad.v1},
                                                       {quad.right, quad.bottom, quad.u1, quad.v1},
                                                       {quad.right, quad.top, quad.u1, quad.v0},
                                                       {quad.left, quad.bottom, quad.u0, quad.v1},
                                                       {quad.right, quad.top, quad.u1, quad.v0},
                                                       {quad.left, quad.top, quad.u0, quad.v0}}};
    for (const auto& [x, y, u, v] : corners) {
        points.insert(points.end(), {x, y * up, y * back});
        normals.insert(normals.end(), {0, -back, up});
        uv.insert(uv.end(), {u, v});
    }
    // A node refers to one mesh, so a second quad would replace the first.
    nodes_[node].mesh = static_cast<int>(meshes_.size());
    meshes_.push_back("{\"primitives\":[{\"attributes\":{\"POSITION\":" +
                      std::to_string(add_accessor(points, 3)) +
                      ",\"NORMAL\":" + std::to_string(add_accessor(normals, 3)) +
                      ",\"TEXCOORD_0\":" + std::to_string(add_accessor(uv, 2)) +
                      "},\"material\":" + std::to_string(add_material(material)) + "}]}");
}

void Glb::add_animation(const std::string& name, const std::vector<Channel>& channels) {
    // In the order of `NodeProperty`, whose values serve as indices.
    constexpr std::array kPropertyNames{"rotation", "scale", "translation"};
    std::vector<std::string> samplers, targets;
    for (const Channel& channel : channels) {
        // The channel's sampler is added at the end of this pass, so the current size is its
        // number.
        targets.push_back("{\"sampler\":" + std::to_string(samplers.size()) +
                          ",\"target\":{\"node\":" + std::to_string(channel.node) + ",\"path\":" +
                          quoted(kPropertyNames[static_cast<int>(channel.property)]) + "}}");
        const int input = add_accessor(channel.times, 1);
        const int output =
            add_accessor(channel.values, channel.property == NodeProperty::rotation ? 4 : 3);
        samplers.push_back("{\"input\":" + std::to_string(input) +
                           ",\"output\":" + std::to_string(output) + '}');
    }
    animations_.push_back("{\"name\":" + quoted(name) + ",\"channels\":" + list(targets) +
                          ",\"samplers\":" + list(samplers) + '}');
}

std::string Glb::contents(const std::string& animator) const {
    std::vector<std::string> nodes;
    for (const Node& node : nodes_) {
        std::string json = '{' + node.json;
        if (!node.children.empty()) json += ",\"children\":" + list(node.children);
        if (node.mesh >= 0) json += ",\"mesh\":" + std::to_string(node.mesh);
        nodes.push_back(json + '}');
    }
    std::string scene = "{\"nodes\":" + list(roots_);
    if (!animator.empty()) scene += ",\"extras\":{\"animator\":" + quoted(animator) + '}';
    std::string json =
        "{\"asset\":{\"version\":\"2.0\"},\"scene\":0,"
        "\"extensionsUsed\":[\"KHR_materials_unlit\"],\"scenes\":[" +
        scene + "}],\"nodes\":" + list(nodes) + ",\"meshes\":" + list(meshes_) +
        ",\"materials\":" + list(materials_) + ",\"accessors\":" + list(accessors_) +
        ",\"bufferViews\":" + list(buffer_views_) +
        ",\"buffers\":[{\"byteLength\":" + std::to_string(bytes_.size()) + "}]";
    if (!animations_.empty()) json += ",\"animations\":" + list(animations_);

    std::string chunks;
    // glTF expects the JSON chunk first and filled with spaces, which parsers ignore.
    append_chunk(chunks, "JSON", json + '}', ' ');
    append_chunk(chunks, "BIN", bytes_, '\0');
    constexpr std::uint32_t kVersion = 2, kHeaderBytes = 12;
    std::string file = "glTF";
    append_int(file, kVersion);
    // The total length includes the header itself: "glTF", the version and this length, 4 bytes
    // each.
    append_int(file, static_cast<std::uint32_t>(chunks.size()) + kHeaderBytes);
    return file + chunks;
}

}  // namespace bake
