#include <algorithm>
#include <utility>

#include "bake/scripts.h"

namespace bake {
namespace {

constexpr int kMarks = 384;  ///< number of flags per map

/// Returns the position of a flag, which is computed from its name. Therefore the flags in existing
/// saves stay valid when a script grows.
int place_of(std::string_view name) {
    unsigned hash = 2166136261u;
    for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
    return static_cast<int>(hash % kMarks);
}

}  // namespace

void Local::find_casts(const ScriptLines& lines) {
    int players = 0;
    for (const ScriptLine& line : lines) {
        if (line.indent == 0 && !line.text.empty()) players = 0;
        if (!line.text.starts_with("cast ")) continue;
        scenes_ += players++ == 0;
        largest_cast_ = std::max(largest_cast_, players);
        Words words(line);
        words.next("cast");
        casts_[words.next("a name")].push_back(scenes_);
    }
    scenes_ = 0;
}

const std::vector<int>& Local::scenes_with(const std::string& name) const {
    static const std::vector<int> kNone;
    const auto found = casts_.find(name);
    return found == casts_.end() ? kNone : found->second;
}

void Local::enter_scene(int scene) {
    scene_ = scene;
    scenes_ = std::max(scenes_, scene);
    players_.clear();
}

void Local::add_person(Words& words, const std::string& name, int number) {
    if (scene_) {
        if (!players_.try_emplace(name, number).second)
            words.wrong("the name " + name + " is already used in this scene");
        return;
    }
    if (people_.contains(name))
        words.wrong("the name " + name + " is already used on this map; use another one, such as " +
                    name + "2");
    people_[name] = number;
}

std::vector<int> Local::characters(std::string_view names) const {
    constexpr int kView = 230;
    constexpr std::string_view kBetween = "・";
    const auto number = [&](std::string_view name) {
        if (name == "party") return 0;
        if (name == "view") return kView;
        for (const auto* known : {&players_, &people_}) {
            if (const auto found = known->find(name); found != known->end()) return found->second;
        }
        return -1;
    };
    std::vector<int> numbers;
    while (true) {
        const std::size_t end = std::min(names.find(kBetween), names.size());
        numbers.push_back(number(names.substr(0, end)));
        if (numbers.back() == -1) return {};
        if (end == names.size()) return numbers;
        names.remove_prefix(end + kBetween.size());
    }
}

int Local::character(Words& words) const {
    const std::string name = words.next("\"party\", \"view\" or the name of a person on this map");
    if (const std::vector<int> found = characters(name); found.size() == 1) return found[0];
    std::vector<std::string> known{"party", "view"};
    for (const auto* here : {&players_, &people_}) {
        for (const auto& [person, number] : *here) known.push_back(person);
    }
    words.wrong("nobody on this map is called '" + name + "'" + did_you_mean(name, known));
}

int Local::mark(const ScriptLine& line, const std::string& name, bool defines) {
    if (const auto known = marks_.find(name); known != marks_.end()) {
        if (defines && known->second.defined && known->second.line.number != line.number)
            script_error(line, "the name " + name + " is already used on this map");
        known->second.defined |= defines;
        return known->second.number;
    }
    int place = place_of(name);
    const auto taken = [&](const auto& mark) { return mark.second.number == place; };
    while (std::ranges::any_of(marks_, taken)) place = (place + 1) % kMarks;
    marks_[name] = {place, defines, line};
    return place;
}

int Local::visit_value(Words& words) {
    // The other indices store the beat (see script/beat.h) and the scene whose people are on the
    // map.
    constexpr int kValues[] = {0, 1, 2, 7, 8, 9, 10, 11, 12, 13};
    const std::string name = words.next("a name");
    const auto known = std::ranges::find(visit_values_, name);
    const std::size_t place = static_cast<std::size_t>(known - visit_values_.begin());
    if (known == visit_values_.end()) visit_values_.push_back(name);
    if (place == std::size(kValues))
        words.wrong("this map already uses all of its 10 \"here\" values");
    return seirinki::place::map_visit[kValues[place]].at;
}

void Local::check() const {
    for (const auto& [name, mark] : marks_) {
        if (mark.defined) continue;
        std::vector<std::string> known;
        for (const auto& [person, number] : people_) {
            if (person != name) known.push_back(person);
        }
        for (const auto& [other, defined] : marks_) {
            if (defined.defined) known.push_back(other);
        }
        script_error(mark.line, "'" + name +
                                    "' is neither an event nor a scene of this map, nor a person "
                                    "whom \"@gone\" removes" +
                                    did_you_mean(name, known));
    }
}

void find_leavers(const ScriptLines& lines, Local& local) {
    const ScriptLine* talk = nullptr;
    for (const ScriptLine& line : lines) {
        if (line.indent == 0 && !line.text.empty()) talk = &line;
        if (!line.text.starts_with("@gone")) continue;
        Words names(line.text == "@gone" && talk ? *talk : line);
        names.next("talk or @gone");
        while (!names.done()) {
            const std::string name = names.next("a name");
            if (!local.leaves(name)) local.mark(line, name, true);
        }
    }
}

}  // namespace bake
