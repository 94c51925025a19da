#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <map>
#include <numbers>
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
/// The looks of a fighter. The lines `look is` in the list of motions select them by these numbers.
/// The image of a fighter contains:
/// - for large fighters: a drawing for each of the first four looks, side by side
/// - for people: the body, the arm, and to the right of the arm a face for each look except
/// `normal`
///   (40 × 36, shown at (54, 53) of the body)
/// - for other creatures: one drawing for all looks, or a second one for `hit` and `defeated`
enum LookIndex : int { normal, hit, defeated, attacking, happy };
using Looks = std::vector<int>;
constexpr float kFaceWidth = 40, kFaceHeight = 36, kFaceX = 54, kFaceY = 53;
/// In the image: the gap between two faces, and the width of the edge that isn't used, in pixels.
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

/// One line of the list of motions: the movement of a part, as pairs of time and value.
struct Movement {
    std::string part, property;
    std::vector<std::pair<float, float>> keys;
};
using Motions = std::map<std::string, std::vector<Movement>>;

/// Reads content/models/motions.txt, which contains the motions of "party" and "enemy".
std::map<std::string, Motions> read_motions(const fs::path& file) {
    std::map<std::string, Motions> all;
    std::string side;
    std::vector<std::string> names;
    std::ifstream lines(file);
    for (std::string line, word; std::getline(lines, line);) {
        std::istringstream words(line);
        if (!(words >> word) || word[0] == '#') continue;
        if (word == "motion") {  // the names of the motions that the next lines describe
            names.clear();
            while (words >> word) names.push_back(word);
        } else if (Movement move{word, {}, {}}; words >> move.property) {
            char colon = 0;
            for (float time = 0, value = 0; words >> time >> colon >> value;) {
                move.keys.emplace_back(time, value);
            }
            if (move.keys.empty()) throw std::runtime_error(file.string() + ": " + line);
            for (const std::string& name : names) all[side][name].push_back(move);
        } else {  // a single word: "party" or "enemy"
            side = word;
        }
    }
    return all;
}

/// The moving nodes of a fighter, and the direction that it faces: 1 = right, -1 = left
struct FighterRig {
    int body = -1, arm = -1;
    float direction = 1;
    float height = 0;
    float shoulder_x = 0, shoulder_y = 0;
    float lowering = 0, camera_shift = 0;
    std::vector<std::pair<int, Looks>> looks = {};  ///< nodes that only some looks show
    Grip grip = kGrips.at("");

    float limited_arm_angle(float value) const {
        // A fist moves in the opposite direction to a weapon.
        if (grip.is_fist) value *= value > 0 ? -1.05f : -0.6f;
        return std::clamp(value, grip.max_back, grip.max_forward);
    }
    /// Returns how far the arm is raised: from 0 (hanging down) to 1 (as far back as possible).
    float arm_lift(float value) const {
        return std::max(limited_arm_angle(value) / grip.max_back, 0.0f);
    }
};

/// Adds a motion that shows one of a fighter's drawings at a time and hides the others.
void add_looks(const std::vector<Movement>& moves, const FighterRig& figure,
               std::vector<Channel>& channels) {
    constexpr float kInstant = 0.001f;
    const auto look_changes = std::ranges::find(moves, "look", &Movement::part);
    const std::vector<std::pair<float, float>> always{{0, 0}};
    const auto& keys = look_changes == moves.end() ? always : look_changes->keys;
    for (const auto& [node, visible_looks] : figure.looks) {
        Channel channel{node, "scale", {}, {}};
        const auto add = [&](float time, float look) {
            const bool is_visible = std::ranges::count(visible_looks, static_cast<int>(look)) > 0;
            channel.times.push_back(time);
            channel.values.insert(channel.values.end(), 3, is_visible ? 1.0f : 0);
        };
        for (std::size_t i = 0; i < keys.size(); ++i) {
            if (i > 0) add(keys[i].first - kInstant, keys[i - 1].second);
            add(keys[i].first, keys[i].second);
        }
        channels.push_back(channel);
    }
}

/// Returns the value of a movement at this time, interpolated between its keys.
float interpolated_value(const Movement& move, float time) {
    auto next = move.keys.begin();
    while (next != move.keys.end() && next->first < time) ++next;
    if (next == move.keys.end()) return move.keys.back().second;
    if (next == move.keys.begin()) return next->second;
    const auto before = std::prev(next);
    const float fraction = (time - before->first) / (next->first - before->first);
    return std::lerp(before->second, next->second, fraction);
}

/// Returns the property of a node, see `Channel::path`, that a movement changes.
std::string channel_path(const std::string& property) {
    if (property == "turn") return "rotation";
    return property == "ahead" || property == "up" ? "translation" : "scale";
}

using KeyValues = std::array<float, 4>;  ///< the fourth value is only used for rotations

KeyValues resting_values(const FighterRig& figure, bool is_arm, const std::string& path) {
    if (path == "scale") return {1, 1, 1, 1};
    if (path == "rotation") return {0, 0, 0, 1};
    if (is_arm) return {figure.shoulder_x, figure.shoulder_y, 0, 1};
    return {0, -figure.lowering, figure.camera_shift, 1};
}

/// Sets the value that a movement changes.
void apply_movement(KeyValues& key, const std::string& property, float value,
                    const FighterRig& figure) {
    if (property == "ahead") key[0] += value * figure.direction * figure.height;
    if (property == "up") key[1] += value * figure.height;
    if (property == "wide") key[0] = value;
    if (property == "tall") key[1] = value;
    if (property == "turn") {
        // The value is in degrees. A quaternion contains half the angle.
        const float half_angle = -value * figure.direction * std::numbers::pi_v<float> / 360;
        key = {0, 0, std::sin(half_angle), std::cos(half_angle)};
    }
}

/// Returns the values of a node's property at this time, as set by all moves together.
KeyValues values_at(const std::vector<Movement>& moves, const FighterRig& figure, bool is_arm,
                    const std::string& path, float time) {
    KeyValues key = resting_values(figure, is_arm, path);
    for (const Movement& move : moves) {
        if ((move.part == "arm") != is_arm || move.part == "look") continue;
        float value = interpolated_value(move, time);
        if (is_arm && move.property == "turn") {
            if (path == "translation") {
                const float raised = figure.arm_lift(value) * figure.height / kPersonHeight;
                key[0] += raised * figure.grip.shoulder_out * figure.direction;
                key[1] += raised * figure.grip.shoulder_up;
            }
            value = figure.limited_arm_angle(value);
        }
        if (channel_path(move.property) == path) apply_movement(key, move.property, value, figure);
    }
    return key;
}

/// Key times by node and property, see `Channel`.
using ChannelTimes = std::map<std::pair<int, std::string>, std::set<float>>;

/// Returns the times at which the moves of a motion change each property of a node.
ChannelTimes channel_times(const std::vector<Movement>& moves, const FighterRig& figure) {
    ChannelTimes times_by_channel;
    for (const Movement& move : moves) {
        const int node = move.part == "arm" ? figure.arm : figure.body;
        if (node < 0 || move.part == "look") continue;
        for (const auto& [time, value] : move.keys) {
            times_by_channel[{node, channel_path(move.property)}].insert(time);
            // Raising the arm also moves the shoulder, see `Grip`.
            if (node == figure.arm && move.property == "turn")
                times_by_channel[{node, "translation"}].insert(time);
        }
    }
    return times_by_channel;
}

/// Combines the moves of a motion into channels of nodes. A channel has several values for each
/// time. Each move sets only one of them, so all are computed for the times of all moves.
std::vector<Channel> animation_channels(const std::vector<Movement>& moves,
                                        const FighterRig& figure) {
    std::vector<Channel> channels;
    for (const auto& [target, times] : channel_times(moves, figure)) {
        const auto& [node, path] = target;
        Channel channel{node, path, {times.begin(), times.end()}, {}};
        for (const float time : times) {
            const KeyValues values = values_at(moves, figure, node == figure.arm, path, time);
            channel.values.insert(channel.values.end(), values.begin(),
                                  values.begin() + channel.values_per_time());
        }
        channels.push_back(channel);
    }
    add_looks(moves, figure, channels);
    return channels;
}

/// Builds the model of a fighter, a flat figure: its body and, if it holds something, the arm.
class FighterBuilder {
  public:
    FighterBuilder(const Pattern& picture, const std::string& name, const std::string& material,
                   float height)
        : picture_(picture), material_(material), height_(height) {
        const int root = model_.add_node(name, kSceneRoot);
        // 0 for fighters of normal size, 1 for those twice as large. `stays=1` in the picture's
        // line keeps a large fighter in the normal place.
        const float size_step = (cell_ / kCell - 1) * (1 - number_or_zero("stays"));
        const float camera_shift = kMaxCameraShift * size_step * (1 + size_step) / 2,
                    lowering = camera_shift * kLoweringPerShift;
        model_.add_node("shadow", root, {x(cell_ / 2), -lowering, camera_shift});
        figure_.body = model_.add_node("body", root, {0, -lowering, camera_shift});
        // People are drawn facing left, other creatures facing right.
        figure_.direction = is_armed_ != is_flipped_ ? -1.0f : 1.0f;
        figure_.height = height;
        figure_.lowering = lowering;
        figure_.camera_shift = camera_shift;
        model_.add_node("center", figure_.body, {x(cell_ / 2), height * cell_ / kCell / 2, 0});
    }

    std::string build(const Motions& motions, const std::string& animator) {
        add_body();
        if (is_armed_) add_arm();
        for (const auto& [motion, moves] : motions)
            model_.add_animation(motion, animation_channels(moves, figure_));
        return model_.contents(animator);
    }

  private:
    float x(float at) const { return (at - centre_) * unit_; }
    float y(float at) const { return (ground_ - at) * unit_; }

    /// Returns an optional number from the picture's line in its sheet.
    float number_or_zero(const char* key) const {
        const auto value = picture_.look.find(key);
        return value == picture_.look.end() ? 0 : std::stof(value->second);
    }

    void add_body() {
        const bool is_large = cell_ > kCell;
        if (is_large) {
            add_drawing({LookIndex::normal, LookIndex::happy});
            for (const int look : {LookIndex::hit, LookIndex::defeated, LookIndex::attacking})
                add_drawing({look});
        } else if (!is_armed_ && width_ > cell_) {
            add_drawing({LookIndex::normal, LookIndex::attacking, LookIndex::happy});
            add_drawing({LookIndex::hit, LookIndex::defeated});
        } else {
            model_.add_quad(model_.add_node("picture", figure_.body), whole_, material_);
            if (is_armed_) add_faces();
        }
    }

    /// Adds the next drawing of the picture, which only these looks show.
    void add_drawing(const Looks& visible_looks) {
        const auto number = static_cast<float>(figure_.looks.size());
        // Leave out the outermost line of pixels, where the next drawing would show.
        const Quad drawing{x(kSeam),
                           whole_.bottom,
                           x(cell_ - kSeam),
                           whole_.top,
                           (number * cell_ + kSeam) / width_,
                           ((number + 1) * cell_ - kSeam) / width_};
        figure_.looks.emplace_back(model_.add_node("picture", figure_.body), visible_looks);
        model_.add_quad(figure_.looks.back().first, drawing, material_);
    }

    void add_faces() {
        const float left = is_flipped_ ? kCell - kFaceX - kFaceWidth : kFaceX;
        // The faces are to the right of the body and the arm. Leave out the outermost line of
        // pixels, which touches the next face.
        const float first = 2 * cell_ + kFaceGap + kSeam, last = first + kFaceWidth - 2 * kSeam;
        Quad face{x(left + kSeam),
                  y(kFaceY + kFaceHeight - kSeam),
                  x(left + kFaceWidth - kSeam),
                  y(kFaceY + kSeam),
                  first / width_,
                  last / width_};
        if (is_flipped_) std::swap(face.u0, face.u1);
        for (const int look :
             {LookIndex::hit, LookIndex::defeated, LookIndex::attacking, LookIndex::happy}) {
            // The faces are in the order of the looks, but `normal` has none.
            face.v0 = (static_cast<float>(look - 1) * kFaceHeight + kSeam) / cell_;
            face.v1 = (static_cast<float>(look) * kFaceHeight - kSeam) / cell_;
            figure_.looks.emplace_back(model_.add_node("face", figure_.body), Looks{look});
            model_.add_quad(figure_.looks.back().first, face, material_);
        }
    }

    void add_arm() {
        figure_.shoulder_x = x(is_flipped_ ? kCell - kShoulderX : kShoulderX);
        figure_.shoulder_y = y(kShoulderY);
        figure_.arm =
            model_.add_node("arm", figure_.body, {figure_.shoulder_x, figure_.shoulder_y, 0});
        const Quad arm{whole_.left - figure_.shoulder_x,
                       whole_.bottom - figure_.shoulder_y,
                       whole_.right - figure_.shoulder_x,
                       whole_.top - figure_.shoulder_y,
                       cell_ / width_,
                       2 * cell_ / width_};
        const auto weapon = picture_.look.find("held");
        if (weapon != picture_.look.end()) figure_.grip = kGrips.at(weapon->second);
        model_.add_quad(figure_.arm, arm, material_);
    }

    const Pattern& picture_;
    const std::string material_;
    const float height_;
    const float cell_ = static_cast<float>(picture_.box.height),
                width_ = static_cast<float>(picture_.box.width);
    const bool is_armed_ = picture_.drawing == "fighter-parts",
               is_flipped_ = picture_.look.contains("flip");
    const float unit_ = height_ / kPersonHeight;
    const float centre_ = cell_ / 2 + number_or_zero("apart"), ground_ = cell_ - kBelowGround;
    const Quad whole_{x(0), y(cell_), x(cell_), y(0), 0, cell_ / width_};  ///< the first drawing
    Glb model_;
    FighterRig figure_;
};

std::string make_fighter(const Pattern& picture, const std::string& name,
                         const std::string& material, float height, const Motions& motions,
                         const std::string& animator) {
    return FighterBuilder(picture, name, material, height).build(motions, animator);
}

/// Creates the model of an image that doesn't move.
std::string make_static_model(const std::string& name, const Quad& board,
                              const std::string& material, std::array<float, 3> translation = {}) {
    Glb model;
    const int root = model.add_node(name, kSceneRoot);
    model.add_quad(model.add_node("picture", root, translation), board, material);
    return model.contents("");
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

/// Returns the table of motions for the model reader. Motions that represent a state continue until
/// the state ends.
std::string make_animator(const Motions& motions) {
    static const std::vector<std::string> states{"Auto", "Dying", "Death", "Repeat", "Tbox_Open"};
    const std::string idle = motions.contains("Idle") ? "Idle" : "Reset";
    std::string text = "parameter Speed float 1\nparameter time float 0\n";
    if (idle == "Idle")
        text += "parameter face int 0\nparameter Skill int 0\nparameter weapon int 0\n";
    text += "state " + idle + " clip " + idle + " loop\n";
    std::string transitions;
    for (const auto& [name, moves] : motions) {
        if (name == idle) continue;
        const bool is_state = std::ranges::find(states, name) != states.end();
        // Switch to a different drawing immediately, without a transition.
        const bool changes_look = std::ranges::find(moves, "look", &Movement::part) != moves.end();
        text += "parameter " + name + (is_state ? " bool\n" : " trigger\n");
        text +=
            "state " + name + " clip " + name + (is_state && name != "Death" ? " loop\n" : "\n");
        // The first transition that applies is used, so those to the fall come before all others.
        if (name == "Death") transitions.insert(0, death_transitions(motions));
        if (is_state) {
            transitions +=
                "go " + idle + ' ' + name + " when " + name + (changes_look ? "\n" : " fade 0.1\n");
            transitions += "go " + name + ' ' + idle + " when !" + name +
                           (changes_look ? "\n" : " fade 0.15\n");
        } else {
            transitions +=
                "go any " + name + " when " + name + (changes_look ? "\n" : " fade 0.05\n");
            transitions += "go " + name + ' ' + idle + " at end fade 0.1\n";
        }
    }
    return text + transitions;
}

/// Creates the models of fighters, stages and the round shadow with their materials and tables of
/// motions.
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

    void add_animators() {
        add("party.animator", make_animator(motions_["party"]));
        add("enemy.animator", make_animator(motions_["enemy"]));
        for (const std::string kind : {"large", "people"}) {
            motions_[kind].insert(motions_["enemy"].begin(), motions_["enemy"].end());
            add(kind + ".animator", make_animator(motions_[kind]));
        }
    }

    void add_party() {
        for (const Pattern& picture : read_sheet(pictures_ / "party.sheet").patterns) {
            const std::string texture = picture.file;  // such as chr/texture/cha00
            const std::string name = texture.substr(texture.rfind('/') + 1);
            if (!name.starts_with("cha")) continue;    // a shadow or marker on the ground
            const bool is_default = name.size() == 5;  // others hold a different weapon: cha00w4
            if (is_default)
                add("chr/" + name + "0.glb",
                    make_fighter(picture, name, "cha_" + name.substr(3), kPartyHeight,
                                 motions_["party"], "models/party"));
            const std::string look = name.substr(3, 2) + '0' + name.substr(5);  // 000w4 for cha00w4
            add_material("chr/Materials/cha_" + look, texture);
            add_material("chr_low/Materials/cha_" + look, texture);
        }
    }

    void add_monsters() {
        std::string& held_weapons = files_["models/mon/held.txt"];  // lines of "PICTURE WEAPON"
        for (const Pattern& picture : read_sheet(pictures_ / "monsters.sheet").patterns) {
            if (picture.file.empty()) continue;  // a face
            const auto weapon = picture.look.find("held");
            if (weapon != picture.look.end())
                held_weapons +=
                    picture.file.substr(picture.file.rfind('/') + 1) + ' ' + weapon->second + '\n';
            if (!picture.file.ends_with("p0")) continue;  // other looks are separate textures
            const std::string name = picture.file.substr(picture.file.rfind('/') + 1, 5);
            std::string kind = picture.drawing == "fighter-parts" ? "people" : "enemy";
            if (picture.box.height > kCell) kind = "large";
            add("mon/" + name + ".glb",
                make_fighter(picture, name, name, kEnemyHeight, motions_[kind], "models/" + kind));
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
        // Companions fight on both sides, so they need the motions of both.
        Motions motions = motions_["enemy"];
        motions.insert(motions_["party"].begin(), motions_["party"].end());
        add("companion.animator", make_animator(motions));
        for (const Pattern& picture : read_sheet(pictures_ / "companions.sheet").patterns) {
            const std::string name = picture.file.substr(picture.file.rfind('/') + 1);
            const std::string model =
                make_fighter(picture, name, name, kPartyHeight, motions, "models/companion");
            add("hitogata/" + name + ".glb", model);
            add("hitogata_low/" + name + ".glb", model);
            add_material("hitogata/Materials/" + name, picture.file);
        }
    }

    void add_stages() {
        for (const Pattern& picture : read_sheet(pictures_ / "stages.sheet").patterns) {
            const std::string name = picture.file.substr(picture.file.rfind('/') + 1);
            // The stage fills the view of the battle camera, which is 62 units away and 640 pixels
            // high at that distance.
            const Quad board{.left = -19.3346f,
                             .bottom = -8.7142f,
                             .right = 19.3346f,
                             .top = 8.7142f,
                             .tilt = 18};
            const bool variant = name.ends_with('b');  // the same place with other decorations
            if (!variant)
                add("bg_map/" + name + ".glb",
                    make_static_model(name, board, name, {0, -7.2605f, -12.67f}));
            add_material("bg_map/Materials/" + name, picture.file);
            add_material("bg_map/Materials/" + name + "_low", picture.file);
        }
    }

    void add_other_models() {
        // The game doesn't load these two models, because it draws the title's logo as a 2D
        // picture.
        for (const char* name : {"logo_obj", "logo_obj2"}) {
            add(std::string(name) + ".glb",
                make_static_model(name, {-927, -153, -403, 83}, "logo"));
        }
        add("logo.material", "shader fighter\ntexture pictures/set_000\n");
        for (const std::string name : {"S", "mark"}) {
            add("chr/" + name + ".glb", make_static_model(name, {-0.5f, -0.5f, 0.5f, 0.5f}, name));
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
