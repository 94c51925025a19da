#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <map>
#include <numbers>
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
        if (word == "motion") {
            names.clear();
            while (words >> word) names.push_back(word);
        } else if (Movement move{word, {}, {}}; words >> move.property) {
            char colon = 0;
            for (float time = 0, value = 0; words >> time >> colon >> value;) {
                move.keys.emplace_back(time, value);
            }
            if (move.keys.empty()) throw std::runtime_error(file.string() + ": " + line);
            for (const std::string& name : names) all[side][name].push_back(move);
        } else {
            side = word;
        }
    }
    return all;
}

/// The moving nodes of a fighter, and the direction that it faces: 1 = right, -1 = left
struct FighterRig {
    int body, arm;
    float direction;
    float height;
    float shoulder_x, shoulder_y;
    float lowering = 0, camera_shift = 0;
    std::vector<std::pair<int, Looks>> looks = {};  ///< nodes that only some looks show
    Grip grip = kGrips.at("");

    float limited_arm_angle(float value) const {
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

/// Combines the moves of a motion into channels of nodes.
std::vector<Channel> animation_channels(const std::vector<Movement>& moves,
                                        const FighterRig& figure) {
    std::map<std::pair<int, std::string>, std::map<float, std::array<float, 4>>> tracks;
    // A channel has three values for each time. Each move sets only one of them, so the other two
    // are computed for all its times.
    const auto value_at = [](const Movement& move, float time) {
        auto next = move.keys.begin();
        while (next != move.keys.end() && next->first < time) ++next;
        if (next == move.keys.end()) return move.keys.back().second;
        if (next == move.keys.begin()) return next->second;
        const auto before = std::prev(next);
        const float fraction = (time - before->first) / (next->first - before->first);
        return std::lerp(before->second, next->second, fraction);
    };
    const auto path_of = [](const std::string& property) {
        if (property == "turn") return "rotation";
        return property == "ahead" || property == "up" ? "translation" : "scale";
    };
    for (const Movement& move : moves) {
        const int node = move.part == "arm" ? figure.arm : figure.body;
        if (node < 0 || move.part == "look") continue;
        for (const auto& [time, value] : move.keys) {
            tracks[{node, path_of(move.property)}][time] = {};
            if (node == figure.arm && move.property == "turn")
                tracks[{node, "translation"}][time] = {};
        }
    }
    std::vector<Channel> channels;
    for (auto& [target, keys] : tracks) {
        const auto& [node, path] = target;
        Channel channel{node, path, {}, {}};
        for (auto& [time, key] : keys) {
            const bool is_scale = path == "scale";
            const bool is_arm = node == figure.arm;
            key = {is_scale ? 1.0f : 0, is_scale ? 1.0f : 0, is_scale ? 1.0f : 0, 1};
            if (path == "translation") {
                key = {0, -figure.lowering, figure.camera_shift, 1};
                if (is_arm) key = {figure.shoulder_x, figure.shoulder_y, 0, 1};
            }
            for (const Movement& move : moves) {
                if ((move.part == "arm") != is_arm || move.part == "look") continue;
                float value = value_at(move, time);
                if (is_arm && move.property == "turn") {
                    if (path == "translation") {
                        const float raised = figure.arm_lift(value) * figure.height / kPersonHeight;
                        key[0] += raised * figure.grip.shoulder_out * figure.direction;
                        key[1] += raised * figure.grip.shoulder_up;
                    }
                    value = figure.limited_arm_angle(value);
                }
                if (path_of(move.property) != path) continue;
                if (move.property == "ahead") key[0] += value * figure.direction * figure.height;
                if (move.property == "up") key[1] += value * figure.height;
                if (move.property == "wide") key[0] = value;
                if (move.property == "tall") key[1] = value;
                if (move.property == "turn") {
                    const float half = -value * figure.direction * std::numbers::pi_v<float> / 360;
                    key = {0, 0, std::sin(half), std::cos(half)};
                }
            }
            channel.times.push_back(time);
            channel.values.insert(channel.values.end(), key.begin(),
                                  key.begin() + (path == "rotation" ? 4 : 3));
        }
        channels.push_back(channel);
    }
    add_looks(moves, figure, channels);
    return channels;
}

/// Creates a fighter as a flat figure: its body and, if it holds something, the arm.
std::string make_fighter(const Pattern& picture, const std::string& name,
                         const std::string& material, float height, const Motions& motions,
                         const std::string& animator) {
    const auto cell = static_cast<float>(picture.box.height);
    const bool is_large = cell > kCell;
    const bool is_armed = picture.drawing == "fighter-parts";
    const auto width = static_cast<float>(picture.box.width);
    const bool is_flipped = picture.look.contains("flip");
    const float unit = height / kPersonHeight;
    const auto number_or_zero = [&](const char* key) {
        const auto value = picture.look.find(key);
        return value == picture.look.end() ? 0 : std::stof(value->second);
    };
    const float centre = cell / 2 + number_or_zero("apart"), ground = cell - kBelowGround;
    const auto x = [&](float at) { return (at - centre) * unit; };
    const auto y = [&](float at) { return (ground - at) * unit; };
    Quad whole{x(0), y(cell), x(cell), y(0), 0, cell / width};

    Glb model;
    const int root = model.add_node(name, -1);
    const float size_step = (cell / kCell - 1) * (1 - number_or_zero("stays"));
    const float camera_shift = kMaxCameraShift * size_step * (1 + size_step) / 2,
                lowering = camera_shift * kLoweringPerShift;
    model.add_node("shadow", root, {x(cell / 2), -lowering, camera_shift});
    FighterRig figure{model.add_node("body", root, {0, -lowering, camera_shift}),
                      -1,
                      is_armed != is_flipped ? -1.0f : 1.0f,
                      height,
                      0,
                      0,
                      lowering,
                      camera_shift};
    model.add_node("center", figure.body, {x(cell / 2), height * cell / kCell / 2, 0});
    const auto add_drawing = [&](const Looks& visible_looks) {
        const auto number = static_cast<float>(figure.looks.size());
        // Leave out the outermost line of pixels, where the next drawing would show.
        const Quad drawing{x(kSeam),
                           whole.bottom,
                           x(cell - kSeam),
                           whole.top,
                           (number * cell + kSeam) / width,
                           ((number + 1) * cell - kSeam) / width};
        figure.looks.emplace_back(model.add_node("picture", figure.body), visible_looks);
        model.add_quad(figure.looks.back().first, drawing, material);
    };
    if (is_large) {
        add_drawing({LookIndex::normal, LookIndex::happy});
        for (const int look : {LookIndex::hit, LookIndex::defeated, LookIndex::attacking})
            add_drawing({look});
    } else if (is_armed) {
        model.add_quad(model.add_node("picture", figure.body), whole, material);
        const float left = is_flipped ? kCell - kFaceX - kFaceWidth : kFaceX;
        // Leave out the outermost line of pixels, which touches the next face.
        const float first = 2 * cell + kFaceGap + kSeam, last = first + kFaceWidth - 2 * kSeam;
        Quad face{x(left + kSeam),
                  y(kFaceY + kFaceHeight - kSeam),
                  x(left + kFaceWidth - kSeam),
                  y(kFaceY + kSeam),
                  first / width,
                  last / width};
        if (is_flipped) std::swap(face.u0, face.u1);
        for (const int look :
             {LookIndex::hit, LookIndex::defeated, LookIndex::attacking, LookIndex::happy}) {
            face.v0 = (static_cast<float>(look - 1) * kFaceHeight + kSeam) / cell;
            face.v1 = (static_cast<float>(look) * kFaceHeight - kSeam) / cell;
            figure.looks.emplace_back(model.add_node("face", figure.body), Looks{look});
            model.add_quad(figure.looks.back().first, face, material);
        }
    } else if (width > cell) {
        add_drawing({LookIndex::normal, LookIndex::attacking, LookIndex::happy});
        add_drawing({LookIndex::hit, LookIndex::defeated});
    } else {
        model.add_quad(model.add_node("picture", figure.body), whole, material);
    }
    if (is_armed) {
        figure.shoulder_x = x(is_flipped ? kCell - kShoulderX : kShoulderX);
        figure.shoulder_y = y(kShoulderY);
        figure.arm = model.add_node("arm", figure.body, {figure.shoulder_x, figure.shoulder_y, 0});
        const Quad arm{whole.left - figure.shoulder_x,
                       whole.bottom - figure.shoulder_y,
                       whole.right - figure.shoulder_x,
                       whole.top - figure.shoulder_y,
                       cell / width,
                       2 * cell / width};
        const auto weapon = picture.look.find("held");
        if (weapon != picture.look.end()) figure.grip = kGrips.at(weapon->second);
        model.add_quad(figure.arm, arm, material);
    }
    for (const auto& [motion, moves] : motions) {
        model.add_animation(motion, animation_channels(moves, figure));
    }
    return model.contents(animator);
}

/// Creates the model of an image that doesn't move.
std::string make_static_model(const std::string& name, const Quad& board,
                              const std::string& material, std::array<float, 3> translation = {}) {
    Glb model;
    const int root = model.add_node(name, -1);
    model.add_quad(model.add_node("picture", root, translation), board, material);
    return model.contents("");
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
        // A fighter can fall while fighting automatically ("Auto"), weakened ("Dying") or being hit
        // ("Damage"), so all of these states lead to the fall.
        if (name == "Death") {
            for (const char* before : {"Auto", "Dying"}) {
                if (motions.contains(before))
                    transitions = std::string("go ") + before + " Death when Death\n" + transitions;
            }
            if (motions.contains("Damage"))
                transitions = "go Damage Death at end when Death\n" + transitions;
        }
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

/// Returns the models of fighters, stages and the round shadow with their materials and tables of
/// motions, by file name.
std::map<std::string, std::string> model_files(const fs::path& pictures,
                                               const fs::path& motions_file) {
    std::map<std::string, std::string> files;
    const auto add = [&](const std::string& name, const std::string& bytes) {
        files["models/" + name] = bytes;
    };
    const auto add_material = [&](const std::string& name, const std::string& texture) {
        add(name + ".material",
            "shader fighter\n" + (texture.empty() ? "" : "texture models/" + texture + '\n'));
    };

    std::map<std::string, Motions> motions = read_motions(motions_file);
    add("party.animator", make_animator(motions["party"]));
    add("enemy.animator", make_animator(motions["enemy"]));
    for (const std::string kind : {"large", "people"}) {
        motions[kind].insert(motions["enemy"].begin(), motions["enemy"].end());
        add(kind + ".animator", make_animator(motions[kind]));
    }
    for (const Pattern& picture : read_sheet(pictures / "party.sheet").patterns) {
        const std::string texture = picture.file;  // such as chr/texture/cha00
        const std::string name = texture.substr(texture.rfind('/') + 1);
        if (!name.starts_with("cha")) continue;    // a shadow or marker on the ground
        const bool is_default = name.size() == 5;  // others hold a different weapon: cha00w4
        if (is_default)
            add("chr/" + name + "0.glb",
                make_fighter(picture, name, "cha_" + name.substr(3), kPartyHeight, motions["party"],
                             "models/party"));
        const std::string look = name.substr(3, 2) + '0' + name.substr(5);
        add_material("chr/Materials/cha_" + look, texture);
        add_material("chr_low/Materials/cha_" + look, texture);
    }
    std::string& held_weapons = files["models/mon/held.txt"];  // lines of "PICTURE WEAPON"
    for (const Pattern& picture : read_sheet(pictures / "monsters.sheet").patterns) {
        if (picture.file.empty()) continue;  // a face
        const auto weapon = picture.look.find("held");
        if (weapon != picture.look.end())
            held_weapons +=
                picture.file.substr(picture.file.rfind('/') + 1) + ' ' + weapon->second + '\n';
        if (!picture.file.ends_with("p0")) continue;  // other looks are separate textures
        const std::string name = picture.file.substr(picture.file.rfind('/') + 1, 5);
        const std::string kind = picture.box.height > kCell           ? "large"
                                 : picture.drawing == "fighter-parts" ? "people"
                                                                      : "enemy";
        add("mon/" + name + ".glb",
            make_fighter(picture, name, name, kEnemyHeight, motions[kind], "models/" + kind));
    }
    // Companions fight on both sides, so they need the motions of both.
    std::map<std::string, std::vector<Movement>> companion_motions = motions["enemy"];
    companion_motions.insert(motions["party"].begin(), motions["party"].end());
    add("companion.animator", make_animator(companion_motions));
    for (const Pattern& picture : read_sheet(pictures / "companions.sheet").patterns) {
        const std::string name = picture.file.substr(picture.file.rfind('/') + 1);
        const std::string model =
            make_fighter(picture, name, name, kPartyHeight, companion_motions, "models/companion");
        add("hitogata/" + name + ".glb", model);
        add("hitogata_low/" + name + ".glb", model);
        add_material("hitogata/Materials/" + name, picture.file);
    }
    for (int slot = 0; slot < 12; ++slot) {
        add_material("mon/Materials/mon_0" + std::to_string(slot), "");
        add_material("mon/Materials/mon_3" + std::to_string(slot), "");
    }
    for (const Pattern& picture : read_sheet(pictures / "stages.sheet").patterns) {
        const std::string name = picture.file.substr(picture.file.rfind('/') + 1);
        // The stage fills the view of the battle camera, which is 62 units away and 640 pixels high
        // at that distance.
        const Quad board{-19.3346f, -8.7142f, 19.3346f, 8.7142f, 0, 1, 18};
        const bool variant = name.ends_with('b');  // the same place with other decorations
        if (!variant)
            add("bg_map/" + name + ".glb",
                make_static_model(name, board, name, {0, -7.2605f, -12.67f}));
        add_material("bg_map/Materials/" + name, picture.file);
        add_material("bg_map/Materials/" + name + "_low", picture.file);
    }
    // The game doesn't load these two models, because it draws the title's logo as a 2D picture.
    for (const char* name : {"logo_obj", "logo_obj2"}) {
        add(std::string(name) + ".glb", make_static_model(name, {-927, -153, -403, 83}, "logo"));
    }
    add("logo.material", "shader fighter\ntexture pictures/set_000\n");
    for (const std::string name : {"S", "mark"}) {
        add("chr/" + name + ".glb", make_static_model(name, {-0.5f, -0.5f, 0.5f, 0.5f}, name));
        add_material("chr/Materials/" + name, "chr/texture/" + name);
    }

    return files;
}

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
        const std::map<std::string, std::string> files = model_files(pictures, motions);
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
