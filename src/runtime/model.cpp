/*
 * Builds a scene template from the bytes of a binary glTF file. The library first parses the file,
 * handing embedded pictures to a callback, and pictures stored elsewhere are then fetched through
 * the resources. ModelReader next turns materials, nodes, meshes and skins into objects below the
 * root, converting from glTF's right-handed coordinates on the way. Motions are read last, because
 * they refer to objects by their place in the finished tree. Damaged data ends the load with an
 * exception, while an unreadable picture merely leaves its slot empty.
 */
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

// The nodes listed by the scene have depth 0, so a chain may be 101 nodes long. The limit bounds
// the recursion in add_node.
constexpr int kMaxDepth = 100;  ///< maximum nesting depth of nodes

[[noreturn]] void throw_damaged(const std::string& what) {
    throw std::runtime_error("damaged model: " + what);
}

// Bounds-checked access for indices that come from the file. The library stores -1 for a reference
// that is absent, so a negative index is rejected here too; callers for which the reference is
// optional test for that first.
template <class T>
const T& at(const std::vector<T>& list, int index, const char* what) {
    if (index < 0 || static_cast<std::size_t>(index) >= list.size())
        throw_damaged(std::string("no such ") + what);
    return list[static_cast<std::size_t>(index)];
}

// glTF uses a right-handed coordinate system. Mirroring x converts it to the left-handed one used
// here.
Vec3 to_left_handed(const Vec3& v) { return {-v.x, v.y, v.z}; }
// Mirroring x keeps the x part of the rotation axis and reverses the y and z parts. A turn about x
// therefore stays the same, while turns about y and z change direction.
Quat to_left_handed(const Quat& q) { return {q.w, q.x, -q.y, -q.z}; }
// The mirror is its own inverse. The right-hand one takes a left-handed point back to glTF's
// coordinates, the matrix acts there, and the left-hand one converts the result.
Mat4 to_left_handed(const Mat4& m) {
    const Mat4 mirror(-1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1);
    return mirror * m * mirror;
}

// Normalised integers are divided by the largest value of their type: an unsigned byte of 255
// becomes 1. A signed byte of -128 would give about -1.008, so the result is limited to -1.
template <class T>
float read_component(const unsigned char* from, bool normalised) {
    T value;
    // The bytes may not be aligned for T, so they are copied instead of being read through a cast
    // pointer.
    std::memcpy(&value, from, sizeof value);
    const float number = static_cast<float>(value);
    if (!normalised || std::is_floating_point_v<T>) return number;
    return std::max(number / static_cast<float>(std::numeric_limits<T>::max()), -1.0f);
}

float read_component(const tinygltf::Accessor& accessor, const unsigned char* from) {
    switch (accessor.componentType) {
        case TINYGLTF_COMPONENT_TYPE_BYTE:
            return read_component<std::int8_t>(from, accessor.normalized);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
            return read_component<std::uint8_t>(from, accessor.normalized);
        case TINYGLTF_COMPONENT_TYPE_SHORT:
            return read_component<std::int16_t>(from, accessor.normalized);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
            return read_component<std::uint16_t>(from, accessor.normalized);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
            return read_component<std::uint32_t>(from, accessor.normalized);
        case TINYGLTF_COMPONENT_TYPE_FLOAT:
            return read_component<float>(from, false);
        default:
            throw_damaged("accessor type");
    }
}

/// Whether `count` elements of `size` bytes fit into a buffer, if the first one is at `first` and
/// each begins `stride` bytes after the previous one.
bool elements_fit(std::size_t buffer_size, std::size_t first, std::size_t count, std::size_t stride,
                  std::size_t size) {
    if (first > buffer_size) return false;
    if (count == 0) return true;
    // The caller guarantees a stride of at least 1. With a buffer of 100 bytes, a start at 4 and a
    // stride and size of 12, max_count is 96 / 12 + 1 = 9. Nine elements pass this test but would
    // end at 112, so the exact test below rejects them; eight end at exactly 100 and fit.
    const std::size_t max_count = (buffer_size - first) / stride + 1;
    if (count > max_count) return false;  // the next line could overflow
    return first + (count - 1) * stride + size <= buffer_size;
}

struct NodeTransform {
    Vec3 position{0};
    Quat rotation{1, 0, 0, 0};
    Vec3 scale{1};
};

/// Reads the transform of a node, which is stored as a matrix or as separate values.
NodeTransform read_transform(const tinygltf::Node& node) {
    NodeTransform transform;
    const auto float_at = [](const std::vector<double>& numbers, std::size_t i) {
        return static_cast<float>(numbers[i]);
    };
    // glTF stores matrices column by column, so number i goes to column i / 4 and row i % 4.
    // Number 12, for example, is the x translation in matrix[3][0]. Skew and perspective are
    // dropped. Separate values, if present as well, replace the parts taken from the matrix.
    if (node.matrix.size() == 16) {
        Mat4 matrix;
        for (std::size_t i = 0; i < 16; ++i)
            matrix[static_cast<int>(i / 4)][static_cast<int>(i % 4)] = float_at(node.matrix, i);
        Vec3 skew;
        Vec4 perspective;
        glm::decompose(matrix, transform.scale, transform.rotation, transform.position, skew,
                       perspective);
    }
    if (node.translation.size() == 3) {
        transform.position = {float_at(node.translation, 0), float_at(node.translation, 1),
                              float_at(node.translation, 2)};
    }
    if (node.rotation.size() == 4) {  // stored as x, y, z, w
        transform.rotation = {float_at(node.rotation, 3), float_at(node.rotation, 0),
                              float_at(node.rotation, 1), float_at(node.rotation, 2)};
    }
    if (node.scale.size() == 3) {
        transform.scale = {float_at(node.scale, 0), float_at(node.scale, 1),
                           float_at(node.scale, 2)};
    }
    return transform;
}

// Turns a parsed file into objects of the template scene. The file and the images are held by
// reference and must outlive the reader. Call read once before motions, which needs the objects
// and the tree that read fills in.
class ModelReader {
  public:
    ModelReader(const tinygltf::Model& file, const std::vector<std::shared_ptr<Texture>>& images,
                Scene& template_scene)
        : file_(file),
          images_(images),
          template_scene_(template_scene),
          objects_(file.nodes.size()) {}

    // The order matters. Materials come first because meshes refer to them by index. All nodes are
    // created before the first mesh, since a skin can name any node as a bone, including one that
    // comes later in the list.
    void read(Object& root) {
        for (const tinygltf::Material& material : file_.materials)
            materials_.push_back(read(material));
        // The default scene is -1 if the file names none; the first scene is used then.
        const tinygltf::Scene& scene = at(file_.scenes, std::max(file_.defaultScene, 0), "scene");
        for (const int node : scene.nodes) add_node(node, root, 0);
        // Nodes that the scene doesn't reach have no object, so their meshes are left out.
        for (std::size_t i = 0; i < file_.nodes.size(); ++i) {
            if (objects_[i] && file_.nodes[i].mesh >= 0) add_mesh(file_.nodes[i], *objects_[i]);
        }
        // Taken only after all objects exist, because motion channels store positions in this
        // list.
        tree_ = root.tree();
    }

    std::vector<Motion> motions() const {
        std::vector<Motion> motions;
        for (const tinygltf::Animation& animation : file_.animations)
            motions.push_back(read(animation));
        return motions;
    }

  private:
    std::vector<Vec4> read_vectors(int accessor) const;
    std::vector<std::uint32_t> read_indices(const tinygltf::Primitive& primitive,
                                            std::size_t vertices) const;
    std::shared_ptr<Material> read(const tinygltf::Material& material) const;
    Motion read(const tinygltf::Animation& animation) const;
    void read_keys(const tinygltf::AnimationSampler& sampler, Motion::Channel& channel,
                   const std::string& animation) const;
    void add_node(int index, Object& parent, int depth);
    void add_mesh(const tinygltf::Node& node, Object& object);
    void add_primitive(const tinygltf::Primitive& primitive, Mesh& mesh,
                       std::vector<SkinRenderer::BoneInfluence>& influences) const;
    void add_skin(int index, SkinRenderer& renderer,
                  std::vector<SkinRenderer::BoneInfluence> influences) const;

    const tinygltf::Model& file_;
    const std::vector<std::shared_ptr<Texture>>& images_;
    Scene& template_scene_;
    // Has one entry per node of the file from the start and is never resized, which keeps
    // references to its entries valid. An entry is null until add_node reaches its node.
    std::vector<Object*> objects_;  ///< the object created for each node
    std::vector<std::shared_ptr<Material>> materials_;
    std::vector<Object*> tree_;
};

/// Returns the values of an accessor of any type. Missing components are 0.
std::vector<Vec4> ModelReader::read_vectors(int index) const {
    const tinygltf::Accessor& accessor = at(file_.accessors, index, "accessor");
    const tinygltf::BufferView& view = at(file_.bufferViews, accessor.bufferView, "buffer view");
    const tinygltf::Buffer& buffer = at(file_.buffers, view.buffer, "buffer");
    const int component_count =
        tinygltf::GetNumComponentsInType(static_cast<std::uint32_t>(accessor.type));
    const int size =
        tinygltf::GetComponentSizeInBytes(static_cast<std::uint32_t>(accessor.componentType));
    const int stride = accessor.ByteStride(view);
    // The stride must cover a whole element. This also rules out 0, by which elements_fit would
    // divide, and the negative value that the library returns for an invalid stride.
    if (component_count < 1 || component_count > 16 || size < 1 || stride < component_count * size)
        throw_damaged("accessor");
    const std::size_t first = view.byteOffset + accessor.byteOffset;
    // Each offset is also compared with the buffer size by itself, because the sum of two huge
    // offsets could wrap around to a small number that seems to fit.
    if (view.byteOffset > buffer.data.size() || accessor.byteOffset > buffer.data.size() ||
        !elements_fit(buffer.data.size(), first, accessor.count, static_cast<std::size_t>(stride),
                      static_cast<std::size_t>(component_count * size)))
        throw_damaged("accessor");
    // A matrix is stored as four values, one for each column.
    const int columns = accessor.type == TINYGLTF_TYPE_MAT4 ? 4 : 1;
    std::vector<Vec4> values(accessor.count * static_cast<std::size_t>(columns), Vec4(0));
    for (std::size_t i = 0; i < accessor.count; ++i) {
        const unsigned char* from = &buffer.data[first + i * static_cast<std::size_t>(stride)];
        // Components beyond the available columns are ignored. For matrix 2, component 6 goes to
        // values[2 * 4 + 1][2], which is the third row of its second column.
        for (int component = 0; component < std::min(component_count, columns * 4); ++component) {
            const float value = read_component(accessor, from + component * size);
            // NaN and infinity are refused here, so later code such as the check of key times can
            // compare the numbers normally.
            if (!std::isfinite(value)) throw_damaged("numbers");
            values[i * static_cast<std::size_t>(columns) + static_cast<std::size_t>(component / 4)]
                  [component % 4] = value;
        }
    }
    return values;
}

// Returns indices relative to the primitive's own vertices, three per triangle. Each is below the
// given vertex count, or the model is rejected.
std::vector<std::uint32_t> ModelReader::read_indices(const tinygltf::Primitive& primitive,
                                                     std::size_t vertices) const {
    std::vector<std::uint32_t> indices;
    // Without an index list, the vertices form triangles in the order in which they are stored.
    if (primitive.indices < 0) {
        for (std::uint32_t i = 0; i < vertices; ++i) indices.push_back(i);
    } else {
        for (const Vec4& index : read_vectors(primitive.indices))
            indices.push_back(static_cast<std::uint32_t>(std::max(index.x, 0.0f)));
    }
    if (std::ranges::any_of(indices, [&](std::uint32_t index) { return index >= vertices; }))
        throw_damaged("index");
    // Eight indices, for example, become 8 / 3 * 3 = 6.
    indices.resize(indices.size() / 3 * 3);  // drops an incomplete triangle
    return indices;
}

/// Reads a material. Transparent materials don't write depth: which of their pieces is in front
/// depends only on the order in which they are drawn. Opaque pieces hide each other by depth.
std::shared_ptr<Material> ModelReader::read(const tinygltf::Material& from) const {
    auto material = std::make_shared<Material>("model");
    material->name = from.name;
    const auto& factor = from.pbrMetallicRoughness.baseColorFactor;
    if (factor.size() == 4) {
        const auto component = [&](std::size_t i) { return static_cast<float>(factor[i]); };
        material->parameters.set("_Color",
                                 Vec4(component(0), component(1), component(2), component(3)));
    }
    const int texture = from.pbrMetallicRoughness.baseColorTexture.index;
    // The material names a texture, which in turn names a picture; both steps are checked. The
    // picture itself may be null if it couldn't be read.
    if (texture >= 0) {
        material->set_texture(
            at(images_, at(file_.textures, texture, "texture").source, "picture"));
    }
    // Only BLEND turns off depth writing. OPAQUE also turns off blending below, whereas MASK keeps
    // the shader's default blending and passes on the opacity limit as a parameter.
    material->depth_write = from.alphaMode != "BLEND";
    material->cull = from.doubleSided ? Cull::none : Cull::back;
    if (from.alphaMode == "OPAQUE") material->blend = Blend::none;
    if (from.alphaMode == "MASK")
        material->parameters.set("_Cutoff", static_cast<float>(from.alphaCutoff));
    return material;
}

// Converts the channels that move, rotate or scale a node and skips other kinds. The motion lasts
// as long as its longest channel: with channels ending at 1.5 and 2 seconds, it takes 2.
Motion ModelReader::read(const tinygltf::Animation& animation) const {
    Motion motion{animation.name, 0, {}};
    for (const tinygltf::AnimationChannel& from : animation.channels) {
        const tinygltf::AnimationSampler& sampler =
            at(animation.samplers, from.sampler, "animation sampler");
        Motion::Channel channel;
        if (from.target_path == "translation")
            channel.property = Motion::Property::position;
        else if (from.target_path == "rotation")
            channel.property = Motion::Property::rotation;
        else if (from.target_path == "scale")
            channel.property = Motion::Property::scale;
        else
            continue;
        if (sampler.interpolation == "STEP") channel.interpolation = Motion::Interpolation::step;
        if (sampler.interpolation == "CUBICSPLINE")
            channel.interpolation = Motion::Interpolation::cubic;

        const Object* object = at(objects_, from.target_node, "node");
        // The target exists in the file but isn't part of the loaded scene, so there is nothing to
        // animate.
        if (!object) continue;
        channel.node = static_cast<int>(std::ranges::find(tree_, object) - tree_.begin());
        read_keys(sampler, channel, animation.name);
        // The last key is the latest one, and there is at least one: read_keys throws if the times
        // are empty or out of order.
        motion.seconds = std::max(motion.seconds, channel.times.back());
        motion.channels.push_back(std::move(channel));
    }
    return motion;
}

// Fills in the times and values of a channel whose property and interpolation are already set,
// since both decide how the values are read.
void ModelReader::read_keys(const tinygltf::AnimationSampler& sampler, Motion::Channel& channel,
                            const std::string& animation) const {
    for (const Vec4& time : read_vectors(sampler.input)) channel.times.push_back(time.x);
    channel.values = read_vectors(sampler.output);
    // A cubic key consists of an incoming tangent, the value and an outgoing tangent, so 4 keys
    // need 12 values. Surplus values are tolerated.
    const std::size_t values_per_key =
        channel.interpolation == Motion::Interpolation::cubic ? 3 : 1;
    if (channel.times.empty() || channel.values.size() < channel.times.size() * values_per_key ||
        !std::ranges::is_sorted(channel.times, std::less_equal<>())) {
        throw_damaged("animation \"" + animation + "\"");
    }
    // The same sign changes as in to_left_handed, but here a rotation is stored as x, y, z, w.
    // Tangents are mirrored just like the values they belong to. Scales need no change.
    for (Vec4& v : channel.values) {  // convert to left-handed coordinates
        if (channel.property == Motion::Property::position) v.x = -v.x;
        if (channel.property == Motion::Property::rotation) {
            v.y = -v.y;
            v.z = -v.z;
        }
    }
}

// Creates the object for a node and then, recursively, those for its children. Positions and
// rotations are converted one node at a time, which suffices because each is relative to a parent
// that is converted in the same way.
void ModelReader::add_node(int index, Object& parent, int depth) {
    const tinygltf::Node& node = at(file_.nodes, index, "node");
    Object*& object = objects_[static_cast<std::size_t>(index)];
    // An entry that is already filled means that the node was reached before, through a circle or
    // a second parent. An object can be created for it only once.
    if (object || depth > kMaxDepth) throw_damaged("its nodes contain each other in a circle");
    object = &template_scene_.create(node.name, &parent);
    const auto [position, rotation, scale] = read_transform(node);
    object->set_position(to_left_handed(position));
    object->set_rotation(to_left_handed(rotation));
    // Scale factors act along the axes, and mirroring an axis doesn't change its factor.
    object->set_scale(scale);
    for (const int child : node.children) add_node(child, *object, depth + 1);
}

// Merges the primitives of a node's mesh into one Mesh. Each becomes a submesh whose material has
// the same position in the list of materials. Nodes that share a mesh in the file each get their
// own copy.
void ModelReader::add_mesh(const tinygltf::Node& node, Object& object) {
    auto mesh = std::make_shared<Mesh>();
    std::vector<std::shared_ptr<Material>> materials;
    std::vector<SkinRenderer::BoneInfluence> influences;
    for (const tinygltf::Primitive& primitive : at(file_.meshes, node.mesh, "mesh").primitives) {
        constexpr int kDefaultMode = -1;  // triangles
        // Skipped before anything is added, so submeshes and materials stay in step.
        if (primitive.mode != TINYGLTF_MODE_TRIANGLES && primitive.mode != kDefaultMode) continue;
        add_primitive(primitive, *mesh, influences);
        materials.push_back(primitive.material >= 0 ? at(materials_, primitive.material, "material")
                                                    : std::make_shared<Material>("model"));
    }
    const bool has_skin = node.skin >= 0;
    MeshRenderer& renderer = has_skin ? object.add<SkinRenderer>() : object.add<MeshRenderer>();
    // The mesh must be set before add_skin is called, which reads the vertices through the
    // renderer.
    renderer.mesh = mesh;
    renderer.materials = std::move(materials);
    if (has_skin) add_skin(node.skin, static_cast<SkinRenderer&>(renderer), std::move(influences));
}

// Appends one primitive to the mesh, along with one bone influence per vertex. Only the positions
// decide the number of vertices; where another attribute is absent or shorter, the default stays.
void ModelReader::add_primitive(const tinygltf::Primitive& primitive, Mesh& mesh,
                                std::vector<SkinRenderer::BoneInfluence>& influences) const {
    const auto attribute = [&](const char* name) {
        const auto found = primitive.attributes.find(name);
        return found == primitive.attributes.end() ? std::vector<Vec4>()
                                                   : read_vectors(found->second);
    };
    const std::vector<Vec4> positions = attribute("POSITION"), uvs = attribute("TEXCOORD_0"),
                            colours = attribute("COLOR_0"), bones = attribute("JOINTS_0"),
                            weights = attribute("WEIGHTS_0");
    const auto first_vertex = static_cast<std::uint32_t>(mesh.vertices.size());
    const auto first_index = static_cast<std::uint32_t>(mesh.indices.size());
    for (std::size_t i = 0; i < positions.size(); ++i) {
        Vertex vertex{to_left_handed(Vec3(positions[i]))};
        // glTF measures v from the top of the picture. It is flipped here, so 0.25 becomes 0.75.
        if (i < uvs.size()) vertex.uv = {uvs[i].x, 1 - uvs[i].y};
        // Opacity is set to 1 instead of being read: colours may be stored with only three
        // components, and read_vectors would supply 0 for the fourth.
        if (i < colours.size()) vertex.colour = {colours[i].x, colours[i].y, colours[i].z, 1};
        mesh.vertices.push_back(vertex);
        SkinRenderer::BoneInfluence influence;
        if (i < bones.size() && i < weights.size()) {
            for (int k = 0; k < 4; ++k)
                influence.bones[static_cast<std::size_t>(k)] =
                    static_cast<std::uint16_t>(std::clamp(bones[i][k], 0.0f, 65535.0f));
            influence.weights = weights[i];
        }
        // Added even for vertices without bones, so that influence i always belongs to vertex i of
        // the merged mesh.
        influences.push_back(influence);
    }
    // The file counts vertices from 0 in each primitive. If the mesh already holds 24 vertices,
    // indices 0, 1, 2 become 24, 25, 26.
    for (const std::uint32_t index : read_indices(primitive, positions.size()))
        mesh.indices.push_back(first_vertex + index);
    mesh.submeshes.push_back(
        {first_index, static_cast<std::uint32_t>(mesh.indices.size()) - first_index});
}

// Connects a renderer to its bones. Influences refer to bones by their position in the skin's
// joint list, so the bones and their matrices are added in that same order.
void ModelReader::add_skin(int index, SkinRenderer& renderer,
                           std::vector<SkinRenderer::BoneInfluence> influences) const {
    const tinygltf::Skin& from = at(file_.skins, index, "skin");
    auto skin = std::make_shared<SkinRenderer::Skin>();
    for (const int joint : from.joints) {
        Object* bone = at(objects_, joint, "node");
        if (!bone) throw_damaged("skin");
        renderer.bones.emplace_back(bone);
    }
    const std::vector<Vec4> columns = from.inverseBindMatrices >= 0
                                          ? read_vectors(from.inverseBindMatrices)
                                          : std::vector<Vec4>();
    // Each matrix takes four columns: bone 2 uses columns 8 to 11. A bone without a complete
    // matrix gets the identity, which is also what glTF prescribes for a skin without matrices.
    for (std::size_t i = 0; i < from.joints.size(); ++i) {
        const std::size_t c = i * 4;
        skin->to_bone.push_back(
            c + 3 < columns.size()
                ? to_left_handed(Mat4(columns[c], columns[c + 1], columns[c + 2], columns[c + 3]))
                : Mat4(1));
    }
    for (const SkinRenderer::BoneInfluence& influence : influences) {
        for (int k = 0; k < 4; ++k) {
            // A slot with weight 0 has no effect, so its bone number may be anything.
            if (influence.weights[k] != 0 &&
                influence.bones[static_cast<std::size_t>(k)] >= renderer.bones.size())
                throw_damaged("skin");
        }
    }
    // The mesh has to be complete by now, since later vertices would be absent from the rest pose
    // and have no counterpart here.
    skin->rest_vertices = renderer.mesh->vertices;
    skin->influences = std::move(influences);
    renderer.skin = skin;
}

/// Callback for the glTF library that reads a PNG image embedded in the model. Corrupted images are
/// skipped.
bool load_embedded_image(tinygltf::Image* image, const int index, std::string*, std::string*, int,
                         int, const unsigned char* bytes, int size, void* user_data) {
    auto& images = *static_cast<std::vector<std::shared_ptr<Texture>>*>(user_data);
    if (index < 0 || size < 0) return false;
    // Images are stored under their index in the file. If the first one to arrive has index 3, the
    // list grows to four entries, and the first three are null.
    images.resize(std::max(images.size(), static_cast<std::size_t>(index) + 1));
    const std::span<const unsigned char> data(bytes, static_cast<std::size_t>(size));
    try {
        Image decoded_image = decode_png(std::as_bytes(data));
        image->width = decoded_image.width;
        image->height = decoded_image.height;
        images[static_cast<std::size_t>(index)] =
            std::make_shared<Texture>(std::move(decoded_image), Filter::smooth);
    } catch (const std::runtime_error& error) {
        log_once(std::string("a picture in a model can't be read: ") + error.what());
    }
    // Also reached after a failed decoding, so that one bad picture doesn't stop the whole load.
    return true;
}

// Fills the images through the callback while the file is being parsed. The library takes the
// length as an unsigned int, so longer data is refused before the conversion could cut it short.
tinygltf::Model parse(std::span<const std::byte> bytes,
                      std::vector<std::shared_ptr<Texture>>& images) {
    tinygltf::TinyGLTF loader;
    loader.SetImageLoader(load_embedded_image, &images);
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
        // Only the first line of the library's message is kept; without a line break, that is the
        // whole message.
        throw_damaged(error.substr(0, error.find('\n')));
    }
    return file;
}

/// Loads the images that are stored outside the model file.
void load_separate_images(const tinygltf::Model& file, const std::string& model_name,
                          Resources& resources, std::vector<std::shared_ptr<Texture>>& images) {
    for (std::size_t i = 0; i < images.size(); ++i) {
        if (images[i] || file.images[i].uri.empty()) continue;
        // Their paths are relative to the model's folder, but only the game's own files can be
        // used.
        const auto path = std::filesystem::path(model_name).parent_path() / file.images[i].uri;
        // Normalising resolves steps such as "..": for the model "models/a/b.glb", "../wood.png"
        // becomes "models/wood.png".
        images[i] = resources.texture(path.lexically_normal().string());
        // Matches the filter that embedded images get in load_embedded_image.
        if (images[i]) images[i]->set_filter(Filter::smooth);
    }
}

std::shared_ptr<const AnimatorPlan> single_motion_plan(const Motion& motion) {
    auto plan = std::make_shared<AnimatorPlan>();
    plan->states.push_back({.name = motion.name, .motion = motion.name, .loop = true});
    return plan;
}

/// Returns the plan that the model file names. Without one, the model repeats its first motion.
/// Returns null if it has no motions either.
std::shared_ptr<const AnimatorPlan> find_animator_plan(const tinygltf::Model& file,
                                                       const std::vector<Motion>& motions,
                                                       Resources& resources) {
    // The index isn't checked here, so this must run after ModelReader::read, which rejects a file
    // without this scene.
    const tinygltf::Scene& scene =
        file.scenes[static_cast<std::size_t>(std::max(file.defaultScene, 0))];
    if (scene.extras.Has("animator") && scene.extras.Get("animator").IsString()) {
        const auto& plan_name = scene.extras.Get("animator").Get<std::string>();
        // A named plan that can't be found isn't an error; the first motion is used instead.
        if (auto plan = resources.animator_plan(plan_name)) return plan;
    }
    return motions.empty() ? nullptr : single_motion_plan(motions.front());
}

}  // namespace

Model::Model(std::span<const std::byte> bytes, const std::string& name, Resources& resources)
    : root_(&template_scene_.create(name.substr(name.rfind('/') + 1))) {
    std::vector<std::shared_ptr<Texture>> images;
    const tinygltf::Model file = parse(bytes, images);
    // Pictures that never reached the callback get a null entry, which load_separate_images can
    // fill and which keeps material lookups in range.
    images.resize(file.images.size());
    load_separate_images(file, name, resources, images);
    ModelReader reader(file, images, template_scene_);
    reader.read(*root_);

    // The motions are shared with the animator and hold no references to the parsed file, which is
    // discarded at the end. A model without a plan gets no animator.
    const auto motions = std::make_shared<std::vector<Motion>>(reader.motions());
    if (const auto plan = find_animator_plan(file, *motions, resources))
        root_->add<Animator>(plan, motions);
}

}  // namespace rt
