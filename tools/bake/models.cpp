#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <iterator>
#include <map>
#include <numbers>
#include <optional>
#include <set>
#include <sstream>
#include <stdexcept>

#include "bake/baker.h"
#include "bake/glb.h"
#include "bake/sheet.h"

namespace bake {
namespace {

// Fighters are drawn in cells of 144 units. The ground is 10 units above the lower edge, the
// shoulder of fighters who hold something is at (54, 94), and an adult is 110 units high. Large
// fighters have larger cells. They are moved towards the camera, so that they appear lower on the
// screen and leave room above them.
constexpr float kCell = 144, kBelowGround = 10, kPersonHeight = 110;
// Models are tilted backwards, so moving one towards the camera also lifts it. For each unit, it
// has to be lowered by `kLoweringPerShift`.
constexpr float kMaxCameraShift = 8.3f, kLoweringPerShift = 0.053f;

/// Which drawing or face of a fighter is visible. The lines `look is` in the list of motions select
/// a pose by its number.
enum class Pose { normal, hit, defeated, attacking, happy };

/// The size of a face, and its position on the body.
constexpr float kFaceWidth = 40, kFaceHeight = 36, kFaceX = 54, kFaceY = 53;
/// In the picture: the gap to the left of the faces, and the width of the edge that isn't used.
constexpr float kFaceGap = 8, kSeam = 0.5f;

/// How an arm moves with the object that it holds, so that nothing crosses the face: how many
/// degrees it swings back and forward, and how far the shoulder then moves outwards and up.
/// Fighters with bare fists punch by stretching the arm instead of swinging it.
struct Grip {
    float max_back, max_forward, shoulder_out, shoulder_up;
    bool is_fist = false;
};
const std::map<std::string, Grip, std::less<>> kGrips{
    {"", {-62, 85, 0, 0}},
    {"sword", {-48, 85, 10, 7}},
    {"dagger", {-48, 85, 10, 7}},
    {"axe", {-30, 85, 8, 7}},
    {"staff", {-30, 85, 6, 7}},
    {"gun", {-25, 6, 2, 2}},
    {"glove", {-90, 36, 5, 0, true}},
};
constexpr float kShoulderX = 54, kShoulderY = 94;
// Heights in scene units. Battles show all fighters four times as large.
constexpr float kPartyHeight = 0.41f, kEnemyHeight = 0.46f;

/// One line of the list of motions: how a part of a fighter moves.
struct Movement {
    struct Key {
        float time, value;
    };
    std::string part;  ///< "body" or "arm", or "look" for changes of the pose
    std::string kind;  ///< "ahead", "up", "turn", "wide" or "tall"
    std::vector<Key> keys = {};
};
using Motion = std::vector<Movement>;
using Motions = std::map<std::string, Motion>;  ///< by name

/// Reads content/models/motions.txt. Returns the motions of each kind of fighter: "party", "enemy",
/// "large" and "people".
std::map<std::string, Motions> read_motions(const fs::path& file) {
    std::map<std::string, Motions> motions_by_kind;
    std::string fighter_kind;
    std::vector<std::string> names;  // of the motions that the current lines describe
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string first, second;
        words >> first >> second;
        if (first.empty() || first[0] == '#') continue;
        if (second.empty()) {
            fighter_kind = first;
        } else if (first == "motion") {
            names = {second};
            for (std::string name; words >> name;) names.push_back(name);
        } else {
            Movement movement{.part = first, .kind = second};
            char colon = 0;
            for (Movement::Key key{}; words >> key.time >> colon >> key.value;)
                movement.keys.push_back(key);
            if (movement.keys.empty()) throw std::runtime_error(file.string() + ": " + line);
            for (const std::string& name : names)
                motions_by_kind[fighter_kind][name].push_back(movement);
        }
    }
    return motions_by_kind;
}

/// The parts of a fighter's model that move.
struct FighterRig {
    /// An image that is only visible in some poses.
    struct PoseImage {
        int node;
        std::set<Pose> poses;
    };

    int body = 0;
    std::optional<int> arm;
    rt::Vec3 body_position = rt::Vec3(0), shoulder = rt::Vec3(0);
    float direction = 1;  ///< in which the fighter looks: 1 = right, -1 = left
    float height = 0;
    std::vector<PoseImage> pose_images;
    Grip grip = kGrips.at("");

    float limited_arm_angle(float degrees) const {
        // A fist is stretched forward where a weapon comes down, and drawn back where one is
        // raised.
        constexpr float kPunch = -1.05f, kWindUp = -0.6f;
        if (grip.is_fist) degrees *= degrees > 0 ? kPunch : kWindUp;
        return std::clamp(degrees, grip.max_back, grip.max_forward);
    }
    /// Returns how far the arm is raised: from 0 (hanging down) to 1 (as far back as possible).
    float arm_lift(float degrees) const {
        return std::max(limited_arm_angle(degrees) / grip.max_back, 0.0f);
    }
};

/// Returns the channels that show the images of the current pose and hide all others by setting
/// their size to 0.
std::vector<Channel> pose_channels(const Motion& motion, const FighterRig& rig) {
    constexpr float kInstant = 0.001f;
    const std::vector<Movement::Key> always_normal{{0, static_cast<float>(Pose::normal)}};
    const auto pose_changes = std::ranges::find(motion, "look", &Movement::part);
    const auto& keys = pose_changes == motion.end() ? always_normal : pose_changes->keys;
    std::vector<Channel> channels;
    for (const auto& [node, poses] : rig.pose_images) {
        Channel& channel = channels.emplace_back(Channel{node, NodeProperty::scale});
        const auto add_key = [&](float time, float pose) {
            channel.add_key(time, rt::Vec4(poses.contains(static_cast<Pose>(pose)) ? 1 : 0));
        };
        for (std::size_t i = 0; i < keys.size(); ++i) {
            // The previous pose lasts until just before the change.
            if (i > 0) add_key(keys[i].time - kInstant, keys[i - 1].value);
            add_key(keys[i].time, keys[i].value);
        }
    }
    return channels;
}

/// Returns the value of a movement at this time, interpolated between its keys.
float interpolated_value(const Movement& movement, float time) {
    const auto& keys = movement.keys;
    const auto next = std::ranges::lower_bound(keys, time, {}, &Movement::Key::time);
    if (next == keys.end()) return keys.back().value;
    if (next == keys.begin()) return next->value;
    const auto previous = std::prev(next);
    const float fraction = (time - previous->time) / (next->time - previous->time);
    return std::lerp(previous->value, next->value, fraction);
}

/// Returns the property of a node that a kind of movement changes.
NodeProperty animated_property(const std::string& movement_kind) {
    if (movement_kind == "turn") return NodeProperty::rotation;
    return movement_kind == "ahead" || movement_kind == "up" ? NodeProperty::translation
                                                             : NodeProperty::scale;
}

/// Returns the value of a node's property while the fighter doesn't move, see `Channel::add_key`.
rt::Vec4 resting_value(const FighterRig& rig, bool is_arm, NodeProperty property) {
    if (property == NodeProperty::scale) return rt::Vec4(1);
    if (property == NodeProperty::rotation) return {0, 0, 0, 1};
    return {is_arm ? rig.shoulder : rig.body_position, 0};
}

/// Applies a movement to the value of the property that it changes.
void apply_movement(rt::Vec4& value, const std::string& kind, float amount, const FighterRig& rig) {
    if (kind == "ahead") value.x += amount * rig.direction * rig.height;
    if (kind == "up") value.y += amount * rig.height;
    if (kind == "wide") value.x = amount;
    if (kind == "tall") value.y = amount;
    if (kind == "turn") {
        // The amount is in degrees. A quaternion contains half the angle.
        const float half_angle = -amount * rig.direction * std::numbers::pi_v<float> / 360;
        value = {0, 0, std::sin(half_angle), std::cos(half_angle)};
    }
}

/// Returns the value of a node's property at this time, as set by all movements together.
rt::Vec4 value_at(float time, const Motion& motion, const FighterRig& rig, bool is_arm,
                  NodeProperty property) {
    rt::Vec4 value = resting_value(rig, is_arm, property);
    for (const Movement& movement : motion) {
        if ((movement.part == "arm") != is_arm || movement.part == "look") continue;
        float amount = interpolated_value(movement, time);
        if (is_arm && movement.kind == "turn") {
            if (property == NodeProperty::translation) {
                const float raised = rig.arm_lift(amount) * rig.height / kPersonHeight;
                value.x += raised * rig.grip.shoulder_out * rig.direction;
                value.y += raised * rig.grip.shoulder_up;
            }
            amount = rig.limited_arm_angle(amount);
        }
        if (animated_property(movement.kind) == property)
            apply_movement(value, movement.kind, amount, rig);
    }
    return value;
}

/// The times of the keys of each node and property.
using ChannelTimes = std::map<std::pair<int, NodeProperty>, std::set<float>>;

/// Returns the times at which a motion changes each property of a node.
ChannelTimes channel_times(const Motion& motion, const FighterRig& rig) {
    ChannelTimes times_by_channel;
    for (const Movement& movement : motion) {
        const bool is_arm = movement.part == "arm";
        if (movement.part == "look" || (is_arm && !rig.arm)) continue;
        const int node = is_arm ? *rig.arm : rig.body;
        for (const auto& [time, value] : movement.keys) {
            times_by_channel[{node, animated_property(movement.kind)}].insert(time);
            // Raising the arm also moves the shoulder, see `Grip`.
            if (is_arm && movement.kind == "turn")
                times_by_channel[{node, NodeProperty::translation}].insert(time);
        }
    }
    return times_by_channel;
}

/// Combines the movements of a motion into channels of nodes. A channel has several values for each
/// time. Each movement sets only one of them, so all are computed for the times of all movements.
std::vector<Channel> animation_channels(const Motion& motion, const FighterRig& rig) {
    std::vector<Channel> channels;
    for (const auto& [target, times] : channel_times(motion, rig)) {
        const auto& [node, property] = target;
        Channel& channel = channels.emplace_back(Channel{node, property});
        for (const float time : times)
            channel.add_key(time, value_at(time, motion, rig, node == rig.arm, property));
    }
    std::ranges::copy(pose_channels(motion, rig), std::back_inserter(channels));
    return channels;
}

/// Whether a fighter is a person. The pictures of people also contain an arm and faces.
bool is_person(const Pattern& picture) { return picture.drawing == "fighter-parts"; }

struct FighterOptions {
    std::string name, material;
    float height;  ///< of an adult, in scene units
};

/// Builds the model of a fighter, a flat figure. People have an arm that moves separately.
class FighterBuilder {
  public:
    FighterBuilder(const Pattern& picture, const FighterOptions& options)
        : picture_(picture), material_(options.material), height_(options.height) {
        const int root = model_.add_node(options.name, kSceneRoot);
        // 0 for fighters of normal size, 1 for those twice as large. `stays=1` in the picture's
        // line keeps a large fighter in the normal place.
        const float size_step = (cell_ / kCell - 1) * (1 - number_or_zero("stays"));
        // Fighters between these sizes need less room above them, so they are moved less than in
        // proportion to their size.
        const float camera_shift = kMaxCameraShift * size_step * (1 + size_step) / 2,
                    lowering = camera_shift * kLoweringPerShift;
        model_.add_node("shadow", root, {scene_x(cell_ / 2), -lowering, camera_shift});
        rig_.body_position = {0, -lowering, camera_shift};
        rig_.body = model_.add_node("body", root, rig_.body_position);
        // People are drawn facing left, other creatures facing right. `flip` mirrors the drawing.
        const bool faces_left = is_person_ != is_flipped_;
        rig_.direction = faces_left ? -1.0f : 1.0f;
        rig_.height = height_;
        model_.add_node("center", rig_.body, {scene_x(cell_ / 2), height_ * cell_ / kCell / 2, 0});
    }

    /// Returns the contents of the model's file. `animator` is the name of the `.animator` file for
    /// these motions.
    std::string build(const Motions& motions, const std::string& animator) {
        add_body();
        if (is_person_) add_arm();
        for (const auto& [name, motion] : motions)
            model_.add_animation(name, animation_channels(motion, rig_));
        return model_.contents(animator);
    }

  private:
    // Convert a position in the picture to scene units.
    float scene_x(float x) const { return (x - centre_) * unit_; }
    float scene_y(float y) const { return (ground_ - y) * unit_; }

    /// Returns an optional number from the picture's line in its sheet.
    float number_or_zero(const char* key) const {
        const auto value = picture_.look.find(key);
        return value == picture_.look.end() ? 0 : std::stof(value->second);
    }

    void add_body() {
        const bool is_large = cell_ > kCell, has_hit_drawing = !is_person_ && width_ > cell_;
        if (is_large) {
            // The picture contains a drawing for each of the first four poses, side by side.
            add_drawing({Pose::normal, Pose::happy});
            for (const Pose pose : {Pose::hit, Pose::defeated, Pose::attacking})
                add_drawing({pose});
        } else if (has_hit_drawing) {
            add_drawing({Pose::normal, Pose::attacking, Pose::happy});
            add_drawing({Pose::hit, Pose::defeated});
        } else {
            model_.add_quad(model_.add_node("picture", rig_.body), first_drawing_, material_);
            if (is_person_) add_faces();
        }
    }

    /// Adds an image that is only visible in these poses.
    void add_pose_image(const std::string& name, const Quad& quad, const std::set<Pose>& poses) {
        const int node = model_.add_node(name, rig_.body);
        model_.add_quad(node, quad, material_);
        rig_.pose_images.push_back({node, poses});
    }

    /// Adds the next drawing of the picture, which only these poses show.
    void add_drawing(const std::set<Pose>& poses) {
        const float left = cell_ * static_cast<float>(rig_.pose_images.size());
        // Leave out the outermost line of pixels, where the next drawing would show.
        add_pose_image("picture",
                       {.left = scene_x(kSeam),
                        .bottom = first_drawing_.bottom,
                        .right = scene_x(cell_ - kSeam),
                        .top = first_drawing_.top,
                        .u0 = (left + kSeam) / width_,
                        .u1 = (left + cell_ - kSeam) / width_},
                       poses);
    }

    /// Adds a face for each pose except `normal`, which is part of the body. In the picture, the
    /// faces are below each other, to the right of the body and the arm.
    void add_faces() {
        const float left = is_flipped_ ? kCell - kFaceX - kFaceWidth : kFaceX;
        // Leave out the outermost line of pixels, which touches the next face.
        const float image_left = 2 * cell_ + kFaceGap + kSeam,
                    image_right = image_left + kFaceWidth - 2 * kSeam;
        Quad face{.left = scene_x(left + kSeam),
                  .bottom = scene_y(kFaceY + kFaceHeight - kSeam),
                  .right = scene_x(left + kFaceWidth - kSeam),
                  .top = scene_y(kFaceY + kSeam),
                  .u0 = image_left / width_,
                  .u1 = image_right / width_};
        if (is_flipped_) std::swap(face.u0, face.u1);
        float image_top = 0;
        for (const Pose pose : {Pose::hit, Pose::defeated, Pose::attacking, Pose::happy}) {
            face.v0 = (image_top + kSeam) / cell_;
            face.v1 = (image_top + kFaceHeight - kSeam) / cell_;
            add_pose_image("face", face, {pose});
            image_top += kFaceHeight;
        }
    }

    /// Adds the arm, which is to the right of the body in the picture.
    void add_arm() {
        const float x = scene_x(is_flipped_ ? kCell - kShoulderX : kShoulderX),
                    y = scene_y(kShoulderY);
        rig_.shoulder = {x, y, 0};
        rig_.arm = model_.add_node("arm", rig_.body, rig_.shoulder);
        const auto weapon = picture_.look.find("held");
        if (weapon != picture_.look.end()) rig_.grip = kGrips.at(weapon->second);
        model_.add_quad(*rig_.arm,
                        {.left = first_drawing_.left - x,
                         .bottom = first_drawing_.bottom - y,
                         .right = first_drawing_.right - x,
                         .top = first_drawing_.top - y,
                         .u0 = cell_ / width_,
                         .u1 = 2 * cell_ / width_},
                        material_);
    }

    const Pattern& picture_;
    const std::string material_;
    const float height_;
    const float cell_ = static_cast<float>(picture_.box.height),
                width_ = static_cast<float>(picture_.box.width);
    const bool is_person_ = is_person(picture_), is_flipped_ = picture_.look.contains("flip");
    const float unit_ = height_ / kPersonHeight;
    const float centre_ = cell_ / 2 + number_or_zero("apart"), ground_ = cell_ - kBelowGround;
    const Quad first_drawing_{.left = scene_x(0),
                              .bottom = scene_y(cell_),
                              .right = scene_x(cell_),
                              .top = scene_y(0),
                              .u1 = cell_ / width_};
    Glb model_;
    FighterRig rig_;
};

/// Creates the model of an image that doesn't move.
std::string make_static_model(const std::string& name, const Quad& quad,
                              const std::string& material, const rt::Vec3& position = rt::Vec3(0)) {
    Glb model;
    const int root = model.add_node(name, kSceneRoot);
    model.add_quad(model.add_node("picture", root, position), quad, material);
    return model.contents();
}

/// Returns the transitions to the fall of a defeated fighter. It can fall while fighting
/// automatically ("Auto"), weakened ("Dying") or being hit ("Damage").
std::string death_transitions(const Motions& motions) {
    std::string text;
    if (motions.contains("Damage")) text += "go Damage Death at end when Death\n";
    for (const std::string before : {"Dying", "Auto"}) {
        if (motions.contains(before)) text += "go " + before + " Death when Death\n";
    }
    return text;
}

/// Returns the `.animator` file for these motions, see `rt::AnimatorPlan`. Motions that represent a
/// state continue until the state ends.
std::string make_animator(const Motions& motions) {
    static const std::set<std::string> kStates{"Auto", "Dying", "Death", "Repeat", "Tbox_Open"};
    const std::string idle = motions.contains("Idle") ? "Idle" : "Reset";
    std::string text = "parameter Speed float 1\nparameter time float 0\n";
    if (idle == "Idle")
        text += "parameter face int 0\nparameter Skill int 0\nparameter weapon int 0\n";
    text += "state " + idle + " clip " + idle + " loop\n";
    std::string transitions;
    for (const auto& [name, motion] : motions) {
        if (name == idle) continue;
        const bool changes_pose =
            std::ranges::find(motion, "look", &Movement::part) != motion.end();
        const auto fade = [&](const std::string& seconds) {
            return changes_pose ? "\n" : " fade " + seconds + '\n';  // poses change immediately
        };
        // The first transition that applies is used, so those to the fall come before all others.
        if (name == "Death") transitions.insert(0, death_transitions(motions));
        if (kStates.contains(name)) {
            text += "parameter " + name + " bool\n";
            text += "state " + name + " clip " + name + (name == "Death" ? "\n" : " loop\n");
            transitions += "go " + idle + ' ' + name + " when " + name + fade("0.1");
            transitions += "go " + name + ' ' + idle + " when !" + name + fade("0.15");
        } else {
            text += "parameter " + name + " trigger\n";
            text += "state " + name + " clip " + name + '\n';
            transitions += "go any " + name + " when " + name + fade("0.05");
            transitions += "go " + name + ' ' + idle + " at end fade 0.1\n";
        }
    }
    return text + transitions;
}

/// Returns the name of a picture's file without its folder.
std::string file_name(const Pattern& picture) { return fs::path(picture.file).filename().string(); }

/// Creates the models of fighters, stages and the round shadow with their materials and animators.
class ModelFiles {
  public:
    ModelFiles(const fs::path& pictures, const fs::path& motions_file)
        : pictures_(pictures), motions_(read_motions(motions_file)) {
        add_animators();
        add_party();
        add_monsters();
        add_monster_materials();
        add_companions();
        add_stages();
        add_other_models();
    }

    const std::map<std::string, std::string>& contents_by_name() const { return files_; }

  private:
    void add(const std::string& name, const std::string& bytes) {
        files_["models/" + name] = bytes;
    }
    void add_material(const std::string& name, const std::string& texture) {
        add(name + ".material",
            "shader fighter\n" + (texture.empty() ? "" : "texture models/" + texture + '\n'));
    }

    std::string make_fighter(const Pattern& picture, const FighterOptions& options,
                             const std::string& kind) {
        return FighterBuilder(picture, options).build(motions_[kind], "models/" + kind);
    }

    /// Adds a table of motions and their transitions for each kind of fighter.
    void add_animators() {
        // Large enemies and people use the motions of all enemies, except for those of their own.
        for (const char* kind : {"large", "people"})
            motions_[kind].insert(motions_["enemy"].begin(), motions_["enemy"].end());
        // Companions fight on both sides, so they need the motions of both.
        motions_["companion"] = motions_["enemy"];
        motions_["companion"].insert(motions_["party"].begin(), motions_["party"].end());
        for (const auto& [kind, motions] : motions_)
            add(kind + ".animator", make_animator(motions));
    }

    void add_party() {
        // The game adds the number of a colour to the names of characters. It is always 0.
        const std::string colour = "0";
        for (const Pattern& picture : read_sheet(pictures_ / "party.sheet").patterns) {
            const std::string name = file_name(picture);  // such as cha00, or cha00w4 with weapon 4
            if (!name.starts_with("cha")) continue;       // a shadow or marker on the ground
            const std::string character = name.substr(3, 2), weapon = name.substr(5);
            if (weapon.empty())
                add("chr/" + name + colour + ".glb",
                    make_fighter(
                        picture,
                        {.name = name, .material = "cha_" + character, .height = kPartyHeight},
                        "party"));
            const std::string material = "cha_" + character + colour + weapon;
            add_material("chr/Materials/" + material, picture.file);
            add_material("chr_low/Materials/" + material, picture.file);
        }
    }

    void add_monsters() {
        std::string& held_weapons = files_["models/mon/held.txt"];  // lines of "PICTURE WEAPON"
        for (const Pattern& picture : read_sheet(pictures_ / "monsters.sheet").patterns) {
            if (picture.file.empty()) continue;  // a face
            const std::string picture_name = file_name(picture);
            const auto weapon = picture.look.find("held");
            if (weapon != picture.look.end())
                held_weapons += picture_name + ' ' + weapon->second + '\n';
            // The pictures mon04p0, mon04p1 and so on show the same model in different colours.
            constexpr std::string_view kFirstColour = "p0";
            if (!picture_name.ends_with(kFirstColour)) continue;
            const std::string name =
                picture_name.substr(0, picture_name.size() - kFirstColour.size());
            std::string kind = is_person(picture) ? "people" : "enemy";
            if (picture.box.height > kCell) kind = "large";
            add("mon/" + name + ".glb",
                make_fighter(picture, {.name = name, .material = name, .height = kEnemyHeight},
                             kind));
        }
    }

    /// Adds a material for each enemy of a battle. The game sets their textures, see
    /// `makeTexture_png_sub`. The second one of each enemy is for low graphics quality.
    void add_monster_materials() {
        constexpr int kEnemySlots = 12;
        for (int slot = 0; slot < kEnemySlots; ++slot) {
            add_material("mon/Materials/mon_0" + std::to_string(slot), "");
            add_material("mon/Materials/mon_3" + std::to_string(slot), "");
        }
    }

    void add_companions() {
        for (const Pattern& picture : read_sheet(pictures_ / "companions.sheet").patterns) {
            const std::string name = file_name(picture);
            const std::string model = make_fighter(
                picture, {.name = name, .material = name, .height = kPartyHeight}, "companion");
            add("hitogata/" + name + ".glb", model);
            add("hitogata_low/" + name + ".glb", model);
            add_material("hitogata/Materials/" + name, picture.file);
        }
    }

    void add_stages() {
        // The stage fills the view of the battle camera. It faces the camera at a distance of 62
        // units, where the view is 640 pixels high.
        const Quad quad{
            .left = -19.3346f, .bottom = -8.7142f, .right = 19.3346f, .top = 8.7142f, .tilt = 18};
        const rt::Vec3 view_centre(0, -7.2605f, -12.67f);
        for (const Pattern& picture : read_sheet(pictures_ / "stages.sheet").patterns) {
            const std::string name = file_name(picture);
            const bool is_variant = name.ends_with('b');  // the same place with other decorations
            if (!is_variant)
                add("bg_map/" + name + ".glb", make_static_model(name, quad, name, view_centre));
            add_material("bg_map/Materials/" + name, picture.file);
            add_material("bg_map/Materials/" + name + "_low", picture.file);
        }
    }

    void add_other_models() {
        // The game doesn't load these two models, because it draws the title's logo as a 2D
        // picture.
        const Quad logo{.left = -927, .bottom = -153, .right = -403, .top = 83};  // screen units
        for (const std::string name : {"logo_obj", "logo_obj2"})
            add(name + ".glb", make_static_model(name, logo, "logo"));
        add("logo.material", "shader fighter\ntexture pictures/set_000\n");
        const Quad square{.left = -0.5f, .bottom = -0.5f, .right = 0.5f, .top = 0.5f};
        for (const std::string name : {"S", "mark"}) {  // the shadow, and the marker on the ground
            add("chr/" + name + ".glb", make_static_model(name, square, name));
            add_material("chr/Materials/" + name, "chr/texture/" + name);
        }
    }

    fs::path pictures_;
    std::map<std::string, Motions> motions_;
    std::map<std::string, std::string> files_;
};

}  // namespace

std::vector<Job> model_jobs(const Folders& folders) {
    const fs::path pictures = folders.content / "pictures";
    const fs::path motions = folders.content / "models" / "motions.txt";
    if (!fs::exists(motions)) return {};
    Job job{"models", {motions}, {}, {}};
    job.code = code_files({"models.cpp", "glb.cpp", "glb.h"});
    for (const char* sheet :
         {"party.sheet", "monsters.sheet", "companions.sheet", "stages.sheet"}) {
        job.inputs.push_back(pictures / sheet);
    }
    try {
        const std::map<std::string, std::string> files =
            ModelFiles(pictures, motions).contents_by_name();
        for (const auto& [name, bytes] : files) job.outputs.push_back(folders.assets / name);
        job.run = [files, assets = folders.assets] {
            for (const auto& [name, bytes] : files) write_file(assets / name, bytes);
        };
    } catch (const std::runtime_error& error) {
        job.run = [error] { throw error; };  // reported with the other jobs' failures
    }
    return {job};
}

}  // namespace bake
