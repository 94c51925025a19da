/*
 * Turns the names in one map's script into numbers: people and scene actors, flags, scenes and the
 * map's own values. `find_casts` reads the script ahead for its casts, and `set_scene` then
 * decides whether `add_person` files a name under the current scene or under the map. A flag gets
 * its number at its first mention, whether that is a use or a definition, so a script may use a
 * flag above the line that defines it. `check_definitions` therefore has to wait until the script
 * is compiled, and reports scenes and flags that are still undefined.
 */
#include <algorithm>
#include <utility>

#include "bake/scripts.h"

namespace bake {
namespace {

constexpr int kFlagCount = 384;  ///< number of flags per map

/// Returns the number that a new flag gets if it is free. It is computed from the name, so that the
/// author's saves stay valid while a script grows.
int flag_hash(std::string_view name) {
    // This is the 32-bit FNV-1a hash, which relies on unsigned arithmetic that wraps around. The
    // cast to `unsigned char` makes the bytes of non-ASCII names count the same whether `char` is
    // signed or not. Another `kFlagCount` would move flags that aren't in the saved list yet.
    unsigned hash = 2166136261u;
    for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
    return static_cast<int>(hash % kFlagCount);
}

}  // namespace

void LocalNames::find_casts(const ScriptLines& lines) {
    // Casts are counted per top-level statement: a line without indent resets the count, and the
    // first `cast` line after that opens a new scene number. Three indented `cast` lines below one
    // statement thus share a scene and raise `largest_cast_` to at least 3.
    int cast_size = 0;
    for (const ScriptLine& line : lines) {
        if (line.indent == 0 && !line.text.empty()) cast_size = 0;
        if (!line.text.starts_with("cast ")) continue;
        if (cast_size == 0) ++scene_count_;
        ++cast_size;
        largest_cast_ = std::max(largest_cast_, cast_size);
        WordReader words(line);
        words.read_word("cast");
        scenes_by_actor_[words.read_word("a name")].push_back(scene_count_);
    }
    scene_count_ = 0;  // `set_scene` counts the scenes again while they are compiled
}

const std::vector<int>& LocalNames::scenes_with(const std::string& name) const {
    static const std::vector<int> kNone;
    const auto found = scenes_by_actor_.find(name);
    return found == scenes_by_actor_.end() ? kNone : found->second;
}

// Scene 0 stands for the map itself, since `add_person` tests `scene_` for zero. Going back to 0
// leaves `scene_count_` at its highest value, but the actors are forgotten, so the next scene can
// use their names again.
void LocalNames::set_scene(int scene) {
    scene_ = scene;
    scene_count_ = std::max(scene_count_, scene);
    actors_.clear();
}

void LocalNames::add_person(WordReader& words, const std::string& name, int number) {
    // An actor may have the name of a person on the map, because the two tables are checked
    // separately. `find_characters` looks through the actors first, so within the scene the name
    // means the actor.
    if (scene_) {
        if (!actors_.try_emplace(name, number).second)
            words.fail("the name " + name + " is already used in this scene");
        return;
    }
    if (people_.contains(name))
        words.fail("the name " + name + " is already used on this map; use another one, such as " +
                   name + "2");
    people_[name] = number;
}

// Splits names joined by the separator: "party・view" gives 0 and 230. One unknown part makes the
// whole result empty, so callers never get a partial list.
std::vector<int> LocalNames::find_characters(std::string_view names) const {
    constexpr int kView = 230;
    constexpr std::string_view kSeparator = "・";
    const auto find_number = [&](std::string_view name) -> std::optional<int> {
        if (name == "party") return 0;
        if (name == "view") return kView;
        for (const auto* characters : {&actors_, &people_}) {
            if (const auto found = characters->find(name); found != characters->end())
                return found->second;
        }
        return std::nullopt;
    };
    std::vector<int> numbers;
    while (true) {
        const std::size_t end = std::min(names.find(kSeparator), names.size());
        const std::optional<int> number = find_number(names.substr(0, end));
        if (!number) return {};
        numbers.push_back(*number);
        if (end == names.size()) return numbers;
        names.remove_prefix(end + kSeparator.size());
    }
}

int LocalNames::read_character(WordReader& words) const {
    const std::string name =
        words.read_word("\"party\", \"view\" or the name of a person on this map");
    if (const std::vector<int> found = find_characters(name); found.size() == 1) return found[0];
    std::vector<std::string> options{"party", "view"};
    for (const auto* characters : {&actors_, &people_}) {
        for (const auto& [person, number] : *characters) options.push_back(person);
    }
    words.fail("nobody on this map is called '" + name + "'" + did_you_mean(name, options));
}

/// Returns the number that saves use for a flag, or a free number for a new flag.
int LocalNames::choose_flag_number(const std::string& name) const {
    static const SavedFlags kNone;
    const auto saved_flags = names.saved_flags.find(map);
    const SavedFlags& saved = saved_flags == names.saved_flags.end() ? kNone : saved_flags->second;
    if (const auto flag = std::ranges::find(saved, name, &SavedFlag::name); flag != saved.end())
        return flag->number;
    // A number counts as taken if the saved list has it, even for a flag that the script no longer
    // mentions, or if a flag of this run has it. The search goes upwards from the hash and wraps
    // around: if 383 is taken, 0 comes next.
    const auto is_taken = [&](int number) {
        return std::ranges::find(saved, number, &SavedFlag::number) != saved.end() ||
               std::ranges::any_of(flags_,
                                   [&](const auto& flag) { return flag.second.number == number; });
    };
    int number = flag_hash(name);
    while (is_taken(number)) number = (number + 1) % kFlagCount;
    return number;
}

LocalNames::Flag& LocalNames::find_or_add_flag(const ScriptLine& line, const std::string& name) {
    if (const auto existing = flags_.find(name); existing != flags_.end()) return existing->second;
    const int number = choose_flag_number(name);
    return flags_[name] = {number, false, line};
}

// Leaves `is_defined` as it is, so a flag that is merely used stays open until `define_flag`
// reaches it or `check_definitions` reports it at the line of its first mention.
int LocalNames::flag_id(const ScriptLine& line, const std::string& name) {
    return find_or_add_flag(line, name).number;
}

int LocalNames::define_flag(const ScriptLine& line, const std::string& name) {
    Flag& flag = find_or_add_flag(line, name);
    // The lines of several speakers are compiled once for each of them.
    const bool is_same_line = flag.line.number == line.number;
    if (flag.is_defined && !is_same_line)
        script_error(line, "the name " + name + " is already used on this map");
    flag.is_defined = true;
    return flag.number;
}

std::map<std::string, int> LocalNames::flags() const {
    std::map<std::string, int> numbers;
    for (const auto& [name, flag] : flags_) numbers[name] = flag.number;
    return numbers;
}

int LocalNames::read_visit_value(WordReader& words) {
    // Scripts can't name the other values, which store the beat (see script/beat_timer.h) and the
    // scene whose people are on the map (`kCurrentScene`).
    constexpr int kNameableValues[] = {0, 1, 2, 7, 8, 9, 10, 11, 12, 13};
    const std::string name = words.read_word("a name");
    const auto found = std::ranges::find(visit_values_, name);
    // The position has to be computed before `push_back`, which can invalidate `found`. A new name
    // gets the position behind the last one: the fourth name has index 3 and so uses entry 7 of
    // `map_visit_values`, while an eleventh gets index 10 and fails.
    const auto index = static_cast<std::size_t>(found - visit_values_.begin());
    if (found == visit_values_.end()) visit_values_.push_back(name);
    if (index == std::size(kNameableValues))
        words.fail("this map already uses all of its 10 \"here\" values");
    return seirinki::saved::map_visit_values[kNameableValues[index]].index;
}

void LocalNames::add_scene(WordReader& words, const std::string& name) {
    // `emplace` leaves an earlier entry alone and returns it, which tells a repeated name from two
    // names with the same `scene_id`.
    const auto [existing, is_new] = scenes_.emplace(scene_id(name), name);
    if (is_new) return;
    words.fail(existing->second == name
                   ? "the scene " + name + " already exists on this map"
                   : "the names of the scenes " + existing->second + " and " + name +
                         " lead to the same number; rename one of them");
}

void LocalNames::check_definitions() const {
    for (const auto& [name, line] : used_scenes_) {
        if (scenes_.contains(scene_id(name))) continue;
        std::vector<std::string> options;
        for (const auto& [number, scene] : scenes_) options.push_back(scene);
        script_error(line, "this map has no scene " + name + did_you_mean(name, options));
    }
    for (const auto& [name, flag] : flags_) {
        if (flag.is_defined) continue;
        std::vector<std::string> options;
        for (const auto& [person, number] : people_) {
            if (person != name) options.push_back(person);
        }
        for (const auto& [flag_name, other_flag] : flags_) {
            if (other_flag.is_defined) options.push_back(flag_name);
        }
        script_error(flag.line, "'" + name +
                                    "' is neither an event of this map nor a person whom "
                                    "\"@gone\" removes" +
                                    did_you_mean(name, options));
    }
}

void define_removal_flags(const ScriptLines& lines, LocalNames& local) {
    // Points to the latest top-level line, which is where a bare "@gone" finds its names. With
    // names of its own, as in "@gone A B", the "@gone" line is read instead; in both cases the
    // first word is skipped.
    const ScriptLine* statement = nullptr;
    for (const ScriptLine& line : lines) {
        if (line.indent == 0 && !line.text.empty()) statement = &line;
        if (!line.text.starts_with("@gone")) continue;
        // "@gone" alone removes the people of the "talk" that it belongs to.
        const bool removes_speakers = line.text == "@gone" && statement;
        WordReader names(removes_speakers ? *statement : line);
        names.read_word("talk or @gone");
        while (!names.at_end()) {
            const std::string name = names.read_word("a name");
            if (!local.is_removed_by_scene(name)) local.define_flag(line, name);
        }
    }
}

}  // namespace bake
