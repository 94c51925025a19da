#include <algorithm>
#include <utility>

#include "bake/scripts.h"

namespace bake {
namespace {

constexpr int kFlagCount = 384;  ///< number of flags per map

/// Returns the position of a flag, which is computed from its name. Therefore the flags in existing
/// saves stay valid when a script grows.
int flag_hash(std::string_view name) {
    unsigned hash = 2166136261u;
    for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
    return static_cast<int>(hash % kFlagCount);
}

}  // namespace

void LocalNames::find_casts(const ScriptLines& lines) {
    int players = 0;
    for (const ScriptLine& line : lines) {
        if (line.indent == 0 && !line.text.empty()) players = 0;
        if (!line.text.starts_with("cast ")) continue;
        scene_count_ += players++ == 0;
        largest_cast_ = std::max(largest_cast_, players);
        WordReader words(line);
        words.read_word("cast");
        scenes_by_actor_[words.read_word("a name")].push_back(scene_count_);
    }
    scene_count_ = 0;
}

const std::vector<int>& LocalNames::scenes_with(const std::string& name) const {
    static const std::vector<int> kNone;
    const auto found = scenes_by_actor_.find(name);
    return found == scenes_by_actor_.end() ? kNone : found->second;
}

void LocalNames::set_scene(int scene) {
    scene_ = scene;
    scene_count_ = std::max(scene_count_, scene);
    actors_.clear();
}

void LocalNames::add_person(WordReader& words, const std::string& name, int number) {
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

std::vector<int> LocalNames::find_characters(std::string_view names) const {
    constexpr int kView = 230;
    constexpr std::string_view kSeparator = "・";
    const auto number = [&](std::string_view name) {
        if (name == "party") return 0;
        if (name == "view") return kView;
        for (const auto* characters : {&actors_, &people_}) {
            if (const auto found = characters->find(name); found != characters->end())
                return found->second;
        }
        return -1;
    };
    std::vector<int> numbers;
    while (true) {
        const std::size_t end = std::min(names.find(kSeparator), names.size());
        numbers.push_back(number(names.substr(0, end)));
        if (numbers.back() == -1) return {};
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

int LocalNames::flag_id(const ScriptLine& line, const std::string& name, bool defines) {
    if (const auto existing = flags_.find(name); existing != flags_.end()) {
        if (defines && existing->second.is_defined && existing->second.line.number != line.number)
            script_error(line, "the name " + name + " is already used on this map");
        existing->second.is_defined |= defines;
        return existing->second.number;
    }
    int index = flag_hash(name);
    const auto taken = [&](const auto& flag) { return flag.second.number == index; };
    while (std::ranges::any_of(flags_, taken)) index = (index + 1) % kFlagCount;
    flags_[name] = {index, defines, line};
    return index;
}

int LocalNames::read_visit_value(WordReader& words) {
    // The other indices store the beat (see script/beat_timer.h) and the scene whose people are on
    // the map.
    constexpr int kValues[] = {0, 1, 2, 7, 8, 9, 10, 11, 12, 13};
    const std::string name = words.read_word("a name");
    const auto existing = std::ranges::find(visit_values_, name);
    const std::size_t index = static_cast<std::size_t>(existing - visit_values_.begin());
    if (existing == visit_values_.end()) visit_values_.push_back(name);
    if (index == std::size(kValues))
        words.fail("this map already uses all of its 10 \"here\" values");
    return seirinki::saved::map_visit_values[kValues[index]].index;
}

void LocalNames::check_flags() const {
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
                                    "' is neither an event nor a scene of this map, nor a person "
                                    "whom \"@gone\" removes" +
                                    did_you_mean(name, options));
    }
}

void find_removed_people(const ScriptLines& lines, LocalNames& local) {
    const ScriptLine* talk = nullptr;
    for (const ScriptLine& line : lines) {
        if (line.indent == 0 && !line.text.empty()) talk = &line;
        if (!line.text.starts_with("@gone")) continue;
        WordReader names(line.text == "@gone" && talk ? *talk : line);
        names.read_word("talk or @gone");
        while (!names.at_end()) {
            const std::string name = names.read_word("a name");
            if (!local.is_removed_by_scene(name)) local.flag_id(line, name, true);
        }
    }
}

}  // namespace bake
