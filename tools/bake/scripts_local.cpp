#include <algorithm>

#include "bake/scripts.h"

namespace bake {
namespace {

constexpr int kMarks = 384;  ///< that each map has

/// The same name always begins at the same place, so that saved games keep their meaning when a
/// script grows.
int place_of(std::string_view name) {
    unsigned hash = 2166136261u;
    for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
    return static_cast<int>(hash % kMarks);
}

}  // namespace

void Local::add_person(Words& words, const std::string& name, int number) {
    if (people_.contains(name))
        words.wrong("there is a " + name + " already; give this one a name of their own, such as " +
                    name + "2");
    people_[name] = number;
}

int Local::character(Words& words) const {
    constexpr int kView = 230;
    const std::string name = words.next("somebody of this map, party or view");
    if (name == "party") return 0;
    if (name == "view") return kView;
    if (const auto found = people_.find(name); found != people_.end()) return found->second;
    std::vector<std::string> known{"party", "view"};
    for (const auto& [person, number] : people_) known.push_back(person);
    words.wrong("nobody on this map is called '" + name + "'" + did_you_mean(name, known));
}

int Local::mark(const ScriptLine& line, const std::string& name, bool defines) {
    if (const auto known = marks_.find(name); known != marks_.end()) {
        if (defines && known->second.defined)
            script_error(line, "there is another " + name + " on this map already");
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
    // 48 to 51 are the beat's.
    constexpr int kValues[] = {45, 46, 47, 52, 53, 54, 55, 56, 57, 58, 59};
    const std::string name = words.next("a name");
    const auto known = std::ranges::find(visit_values_, name);
    const std::size_t place = static_cast<std::size_t>(known - visit_values_.begin());
    if (known == visit_values_.end()) visit_values_.push_back(name);
    if (place == std::size(kValues)) words.wrong("a map has 11 values for one visit");
    return kValues[place];
}

void Local::check() const {
    for (const auto& [name, mark] : marks_) {
        if (mark.defined) continue;
        std::vector<std::string> known;
        for (const auto& [person, number] : people_) known.push_back(person);
        for (const auto& [other, defined] : marks_) {
            if (defined.defined) known.push_back(other);
        }
        script_error(mark.line, "no event or person of this map is called '" + name + "'" +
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
