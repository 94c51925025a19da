#include "runtime/model.h"

#include <tiny_gltf.h>

#include <algorithm>
#include <cstring>
#define GLM_ENABLE_EXPERIMENTAL  // newer versions of GLM require it for the next header
#include <glm/gtx/matrix_decompose.hpp>
#include <limits>
#include <optional>
#include <stdexcept>

#include "runtime/animator.h"
#include "runtime/log.h"
#include "runtime/resources.h"
#include "runtime/skin.h"
#include "runtime/texture.h"

namespace rt {
namespace {

constexpr int kDeepest = 100;  ///< maximum nesting depth of nodes

[[noreturn]] void damaged(const std::string& what) {
    throw std::runtime_error("damaged model: " + what);
}

template <class T>
const T& at(const std::vector<T>& list, int index, const char* what) {
    if (index < 0 || static_cast<std::size_t>(index) >= list.size())
        damaged(std::string("no such ") + what);
    return list[static_cast<std::size_t>(index)];
}

// glTF uses a right-handed coordinate system. Mirroring x converts it to the left-handed one used
// here.
Vec3 ours(const Vec3& v) { return {-v.x, v.y, v.z}; }
Quat ours(const Quat& q) { return {q.w, q.x, -q.y, -q.z}; }
Mat4 ours(const Mat4& m) {
    const Mat4 mirror(-1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1);
    return mirror * m * mirror;
}

template <class T>
float number(const unsigned char* from, bool normalised) {
    T value;
    std::memcpy(&value, from, sizeof value);
    const float number = static_cast<float>(value);
    if (!normalised || std::is_floating_point_v<T>) return number;
    return std::max(number / static_cast<float>(std::numeric_limits<T>::max()), -1.0f);
}

class Reader {
  public:
    Reader(const tinygltf::Model& file, const std::vector<std::shared_ptr<Texture>>& pictures,
           Scene& shelf)
        : file_(file), pictures_(pictures), shelf_(shelf), objects_(file.nodes.size()) {}

    void read(Object& root) {
        for (const tinygltf::Material& material : file_.materials)
            materials_.push_back(read(material));
        const tinygltf::Scene& scene = at(file_.scenes, std::max(file_.defaultScene, 0), "scene");
        for (const int node : scene.nodes) add_node(node, root, 0);
        for (std::size_t i = 0; i < file_.nodes.size(); ++i) {
            if (objects_[i] && file_.nodes[i].mesh >= 0) add_mesh(file_.nodes[i], *objects_[i]);
        }
        tree_ = root.tree();
    }

    std::vector<Motion> motions() const {
        std::vector<Motion> motions;
        for (const tinygltf::Animation& animation : file_.animations)
            motions.push_back(read(animation));
        return motions;
    }

  private:
    std::vector<Vec4> numbers(int accessor) const;
    std::vector<std::uint32_t> indices(const tinygltf::Primitive& piece,
                                       std::size_t vertices) const;
    std::shared_ptr<Material> read(const tinygltf::Material& material) const;
    Motion read(const tinygltf::Animation& animation) const;
    void add_node(int index, Object& parent, int depth);
    void add_mesh(const tinygltf::Node& node, Object& object);
    void add_piece(const tinygltf::Primitive& piece, Mesh& mesh,
                   std::vector<SkinRenderer::Pull>& pulls) const;
    void add_skin(int index, SkinRenderer& renderer, std::vector<SkinRenderer::Pull> pulls) const;

    const tinygltf::Model& file_;
    const std::vector<std::shared_ptr<Texture>>& pictures_;
    Scene& shelf_;
    std::vector<Object*> objects_;  ///< the object created for each node
    std::vector<std::shared_ptr<Material>> materials_;
    std::vector<Object*> tree_;
};

/// Returns the values of an accessor of any type. Missing components are 0.
std::vector<Vec4> Reader::numbers(int index) const {
    const tinygltf::Accessor& accessor = at(file_.accessors, index, "accessor");
    const tinygltf::BufferView& view = at(file_.bufferViews, accessor.bufferView, "buffer view");
    const tinygltf::Buffer& buffer = at(file_.buffers, view.buffer, "buffer");
    const int parts = tinygltf::GetNumComponentsInType(static_cast<std::uint32_t>(accessor.type));
    const int size =
        tinygltf::GetComponentSizeInBytes(static_cast<std::uint32_t>(accessor.componentType));
    const int step = accessor.ByteStride(view);
    if (parts < 1 || parts > 16 || size < 1 || step < parts * size) damaged("accessor");
    const std::size_t bytes = buffer.data.size(), first = view.byteOffset + accessor.byteOffset;
    if (view.byteOffset > bytes || accessor.byteOffset > bytes || first > bytes)
        damaged("accessor");
    const std::size_t room = (bytes - first) / static_cast<std::size_t>(step) + 1;
    if (accessor.count > room ||
        (accessor.count > 0 && first + (accessor.count - 1) * static_cast<std::size_t>(step) +
                                       static_cast<std::size_t>(parts * size) >
                                   bytes)) {
        damaged("accessor");
    }

    const auto read = [&](const unsigned char* from) -> float {
        switch (accessor.componentType) {
            case TINYGLTF_COMPONENT_TYPE_BYTE:
                return number<std::int8_t>(from, accessor.normalized);
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
                return number<std::uint8_t>(from, accessor.normalized);
            case TINYGLTF_COMPONENT_TYPE_SHORT:
                return number<std::int16_t>(from, accessor.normalized);
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
                return number<std::uint16_t>(from, accessor.normalized);
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
                return number<std::uint32_t>(from, accessor.normalized);
            case TINYGLTF_COMPONENT_TYPE_FLOAT:
                return number<float>(from, false);
            default:
                damaged("accessor type");
        }
    };
    // A matrix is stored as four values, one for each column.
    const int columns = accessor.type == TINYGLTF_TYPE_MAT4 ? 4 : 1;
    std::vector<Vec4> values(accessor.count * static_cast<std::size_t>(columns), Vec4(0));
    for (std::size_t i = 0; i < accessor.count; ++i) {
        const unsigned char* from = &buffer.data[first + i * static_cast<std::size_t>(step)];
        for (int part = 0; part < std::min(parts, columns * 4); ++part) {
            const float value = read(from + part * size);
            if (!std::isfinite(value)) damaged("numbers");
            values[i * static_cast<std::size_t>(columns) + static_cast<std::size_t>(part / 4)]
                  [part % 4] = value;
        }
    }
    return values;
}

std::vector<std::uint32_t> Reader::indices(const tinygltf::Primitive& piece,
                                           std::size_t vertices) const {
    std::vector<std::uint32_t> indices;
    if (piece.indices < 0) {
        for (std::uint32_t i = 0; i < vertices; ++i) indices.push_back(i);
    } else {
        for (const Vec4& index : numbers(piece.indices))
            indices.push_back(static_cast<std::uint32_t>(std::max(index.x, 0.0f)));
    }
    if (std::ranges::any_of(indices, [&](std::uint32_t index) { return index >= vertices; }))
        damaged("index");
    indices.resize(indices.size() / 3 * 3);
    return indices;
}

/// Reads a material. Transparent materials don't write depth: which of their pieces is in front
/// depends only on the order in which they are drawn. Opaque pieces hide each other by depth.
std::shared_ptr<Material> Reader::read(const tinygltf::Material& from) const {
    auto material = std::make_shared<Material>("model");
    material->name = from.name;
    const auto& factor = from.pbrMetallicRoughness.baseColorFactor;
    if (factor.size() == 4) {
        const auto part = [&](std::size_t i) { return static_cast<float>(factor[i]); };
        material->parameters.set("_Color", Vec4(part(0), part(1), part(2), part(3)));
    }
    const int texture = from.pbrMetallicRoughness.baseColorTexture.index;
    if (texture >= 0) {
        material->set_texture(
            at(pictures_, at(file_.textures, texture, "texture").source, "picture"));
    }
    material->depth_write = from.alphaMode != "BLEND";
    material->cull = from.doubleSided ? Cull::none : Cull::back;
    if (from.alphaMode == "OPAQUE") material->blend = Blend::none;
    if (from.alphaMode == "MASK")
        material->parameters.set("_Cutoff", static_cast<float>(from.alphaCutoff));
    return material;
}

Motion Reader::read(const tinygltf::Animation& animation) const {
    Motion motion{animation.name, 0, {}};
    for (const tinygltf::AnimationChannel& from : animation.channels) {
        const tinygltf::AnimationSampler& sampler =
            at(animation.samplers, from.sampler, "animation sampler");
        Motion::Channel channel;
        if (from.target_path == "translation")
            channel.moves = Motion::Moves::position;
        else if (from.target_path == "rotation")
            channel.moves = Motion::Moves::rotation;
        else if (from.target_path == "scale")
            channel.moves = Motion::Moves::scale;
        else
            continue;
        if (sampler.interpolation == "STEP") channel.between = Motion::Between::step;
        if (sampler.interpolation == "CUBICSPLINE") channel.between = Motion::Between::cubic;

        const Object* object = at(objects_, from.target_node, "node");
        if (!object) continue;
        channel.node = static_cast<int>(std::ranges::find(tree_, object) - tree_.begin());
        for (const Vec4& time : numbers(sampler.input)) channel.times.push_back(time.x);
        channel.values = numbers(sampler.output);
        const std::size_t each = channel.between == Motion::Between::cubic ? 3 : 1;
        if (channel.times.empty() || channel.values.size() < channel.times.size() * each ||
            !std::ranges::is_sorted(channel.times, std::less_equal<>())) {
            damaged("animation \"" + animation.name + "\"");
        }
        for (Vec4& v : channel.values) {
            if (channel.moves == Motion::Moves::position) v.x = -v.x;
            if (channel.moves == Motion::Moves::rotation) v.y = -v.y, v.z = -v.z;
        }
        motion.seconds = std::max(motion.seconds, channel.times.back());
        motion.channels.push_back(std::move(channel));
    }
    return motion;
}

void Reader::add_node(int index, Object& parent, int depth) {
    const tinygltf::Node& node = at(file_.nodes, index, "node");
    Object*& object = objects_[static_cast<std::size_t>(index)];
    if (object || depth > kDeepest) damaged("its nodes contain each other in a circle");
    object = &shelf_.create(node.name, &parent);
    Vec3 position(0), scale(1);
    Quat rotation(1, 0, 0, 0);
    const auto part = [](const std::vector<double>& numbers, std::size_t i) {
        return static_cast<float>(numbers[i]);
    };
    if (node.matrix.size() == 16) {
        Mat4 matrix;
        for (std::size_t i = 0; i < 16; ++i)
            matrix[static_cast<int>(i / 4)][static_cast<int>(i % 4)] = part(node.matrix, i);
        Vec3 skew;
        Vec4 perspective;
        glm::decompose(matrix, scale, rotation, position, skew, perspective);
    }
    if (node.translation.size() == 3) {
        position = {part(node.translation, 0), part(node.translation, 1),
                    part(node.translation, 2)};
    }
    if (node.rotation.size() == 4) {
        rotation = {part(node.rotation, 3), part(node.rotation, 0), part(node.rotation, 1),
                    part(node.rotation, 2)};
    }
    if (node.scale.size() == 3)
        scale = {part(node.scale, 0), part(node.scale, 1), part(node.scale, 2)};
    object->set_position(ours(position));
    object->set_rotation(ours(rotation));
    object->set_scale(scale);
    Object& added = *object;
    for (const int child : node.children) add_node(child, added, depth + 1);
}

void Reader::add_mesh(const tinygltf::Node& node, Object& object) {
    auto mesh = std::make_shared<Mesh>();
    std::vector<std::shared_ptr<Material>> materials;
    std::vector<SkinRenderer::Pull> pulls;
    for (const tinygltf::Primitive& piece : at(file_.meshes, node.mesh, "mesh").primitives) {
        if (piece.mode != TINYGLTF_MODE_TRIANGLES && piece.mode != -1) continue;
        add_piece(piece, *mesh, pulls);
        materials.push_back(piece.material >= 0 ? at(materials_, piece.material, "material")
                                                : std::make_shared<Material>("model"));
    }
    const bool bends = node.skin >= 0;
    MeshRenderer& renderer = bends ? object.add<SkinRenderer>() : object.add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.materials = std::move(materials);
    if (bends) add_skin(node.skin, static_cast<SkinRenderer&>(renderer), std::move(pulls));
}

void Reader::add_piece(const tinygltf::Primitive& piece, Mesh& mesh,
                       std::vector<SkinRenderer::Pull>& pulls) const {
    const auto attribute = [&](const char* name) {
        const auto found = piece.attributes.find(name);
        return found == piece.attributes.end() ? std::vector<Vec4>() : numbers(found->second);
    };
    const std::vector<Vec4> places = attribute("POSITION"), uvs = attribute("TEXCOORD_0"),
                            colours = attribute("COLOR_0"), bones = attribute("JOINTS_0"),
                            weights = attribute("WEIGHTS_0");
    const auto first_vertex = static_cast<std::uint32_t>(mesh.vertices.size());
    const auto first_index = static_cast<std::uint32_t>(mesh.indices.size());
    for (std::size_t i = 0; i < places.size(); ++i) {
        Vertex vertex{ours(Vec3(places[i]))};
        if (i < uvs.size()) vertex.uv = {uvs[i].x, 1 - uvs[i].y};
        if (i < colours.size()) vertex.colour = {colours[i].x, colours[i].y, colours[i].z, 1};
        mesh.vertices.push_back(vertex);
        SkinRenderer::Pull pull;
        if (i < bones.size() && i < weights.size()) {
            for (int k = 0; k < 4; ++k)
                pull.bones[static_cast<std::size_t>(k)] =
                    static_cast<std::uint16_t>(std::clamp(bones[i][k], 0.0f, 65535.0f));
            pull.weights = weights[i];
        }
        pulls.push_back(pull);
    }
    for (const std::uint32_t index : indices(piece, places.size()))
        mesh.indices.push_back(first_vertex + index);
    mesh.parts.push_back(
        {first_index, static_cast<std::uint32_t>(mesh.indices.size()) - first_index});
}

void Reader::add_skin(int index, SkinRenderer& renderer,
                      std::vector<SkinRenderer::Pull> pulls) const {
    const tinygltf::Skin& from = at(file_.skins, index, "skin");
    auto skin = std::make_shared<SkinRenderer::Skin>();
    for (const int joint : from.joints) {
        Object* bone = at(objects_, joint, "node");
        if (!bone) damaged("skin");
        renderer.bones.emplace_back(bone);
    }
    const std::vector<Vec4> columns =
        from.inverseBindMatrices >= 0 ? numbers(from.inverseBindMatrices) : std::vector<Vec4>();
    for (std::size_t i = 0; i < from.joints.size(); ++i) {
        const std::size_t c = i * 4;
        skin->to_bone.push_back(c + 3 < columns.size() ? ours(Mat4(columns[c], columns[c + 1],
                                                                   columns[c + 2], columns[c + 3]))
                                                       : Mat4(1));
    }
    for (const SkinRenderer::Pull& pull : pulls) {
        for (int k = 0; k < 4; ++k) {
            if (pull.weights[k] != 0 &&
                pull.bones[static_cast<std::size_t>(k)] >= renderer.bones.size())
                damaged("skin");
        }
    }
    skin->rest = renderer.mesh->vertices;
    skin->pulls = std::move(pulls);
    renderer.skin = skin;
}

/// Callback for the glTF library that reads a PNG image embedded in the model. Corrupted images are
/// skipped.
bool take_picture(tinygltf::Image* image, const int index, std::string*, std::string*, int, int,
                  const unsigned char* bytes, int size, void* pictures) {
    auto& list = *static_cast<std::vector<std::shared_ptr<Texture>>*>(pictures);
    if (index < 0 || size < 0) return false;
    list.resize(std::max(list.size(), static_cast<std::size_t>(index) + 1));
    const std::span<const unsigned char> data(bytes, static_cast<std::size_t>(size));
    try {
        Image picture = decode_png(std::as_bytes(data));
        image->width = picture.width;
        image->height = picture.height;
        list[static_cast<std::size_t>(index)] =
            std::make_shared<Texture>(std::move(picture), Filter::smooth);
    } catch (const std::runtime_error& error) {
        log_once(std::string("a picture in a model can't be read: ") + error.what());
    }
    return true;
}

tinygltf::Model parse(std::span<const std::byte> bytes,
                      std::vector<std::shared_ptr<Texture>>& pictures) {
    tinygltf::TinyGLTF loader;
    loader.SetImageLoader(take_picture, &pictures);
    // The library isn't allowed to open files. Images outside the model file are loaded afterwards.
    loader.SetFsCallbacks(
        {[](const std::string&, void*) { return false; },
         [](const std::string& path, void*) { return path; },
         [](std::vector<unsigned char>*, std::string*, const std::string&, void*) { return false; },
         nullptr, nullptr});
    tinygltf::Model file;
    std::string error, warning;
    if (bytes.size() > std::numeric_limits<unsigned>::max() ||
        !loader.LoadBinaryFromMemory(&file, &error, &warning,
                                     reinterpret_cast<const unsigned char*>(bytes.data()),
                                     static_cast<unsigned>(bytes.size()))) {
        damaged(error.substr(0, error.find('\n')));
    }
    return file;
}

std::shared_ptr<const AnimatorPlan> first_motion_only(const std::vector<Motion>& motions) {
    auto plan = std::make_shared<AnimatorPlan>();
    plan->states.push_back({motions[0].name, motions[0].name, true});
    return plan;
}

}  // namespace

Model::Model(std::span<const std::byte> bytes, const std::string& name, Resources& resources)
    : root_(&shelf_.create(name.substr(name.rfind('/') + 1))) {
    std::vector<std::shared_ptr<Texture>> pictures;
    const tinygltf::Model file = parse(bytes, pictures);
    pictures.resize(file.images.size());
    for (std::size_t i = 0; i < pictures.size(); ++i) {
        if (pictures[i] || file.images[i].uri.empty()) continue;
        // Paths of images outside the model file are relative to its folder, but only the game's
        // own files can be used.
        const auto place = std::filesystem::path(name).parent_path() / file.images[i].uri;
        pictures[i] = resources.texture(place.lexically_normal().string());
        if (pictures[i]) pictures[i]->set_filter(Filter::smooth);
    }
    Reader reader(file, pictures, shelf_);
    reader.read(*root_);

    auto motions = std::make_shared<std::vector<Motion>>(reader.motions());
    std::shared_ptr<const AnimatorPlan> plan;
    const tinygltf::Scene& scene =
        file.scenes[static_cast<std::size_t>(std::max(file.defaultScene, 0))];
    if (scene.extras.Has("animator") && scene.extras.Get("animator").IsString()) {
        plan = resources.animator_plan(scene.extras.Get("animator").Get<std::string>());
    }
    if (!plan && !motions->empty()) plan = first_motion_only(*motions);
    if (plan) root_->add<Animator>(plan, motions);
}

}  // namespace rt
