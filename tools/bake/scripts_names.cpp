#include <algorithm>
#include <stdexcept>

#include "bake/baker.h"
#include "bake/scripts.h"
#include "bake/sheet.h"
#include "data/tables/items.h"
#include "tables/tables.h"

namespace bake {
namespace {

using namespace seirinki;

constexpr std::pair<std::string_view, Named> kKinds[] = {
    {"look", Named::look},       {"sound", Named::sound},     {"music", Named::music},
    {"tint", Named::tint},       {"stage", Named::stage},     {"face", Named::face},
    {"balloon", Named::balloon}, {"picture", Named::picture},
};

/// Removes spaces from a name, because words of a script can't contain them.
std::string without_blanks(std::string_view name) {
    std::string word(name);
    std::erase(word, ' ');
    return word;
}

}  // namespace

void Names::add(Named kind, std::string_view name, std::string_view meaning) {
    // If several things share a name, it refers to the first one.
    if (!name.empty()) meanings_.try_emplace({kind, without_blanks(name)}, meaning);
}

std::string Names::find(Named kind, std::string_view name) const {
    const auto found = meanings_.find({kind, std::string(name)});
    return found == meanings_.end() ? "" : found->second;
}

std::vector<std::string> Names::all(Named kind) const {
    std::vector<std::string> names;
    for (const auto& [name, meaning] : meanings_) {
        if (name.first == kind) names.push_back(name.second);
    }
    return names;
}

Goal Words::goal(const Names& names) {
    if (take("here")) return {.here = true};
    const std::string name(peek());
    const int number = number_of(names, Named::place);
    if (!names.find(Named::place, name).empty()) return {names.maps.map_of(number), number};
    if (number == 0) return {};
    // The number of a map refers to the map's first place.
    const auto place = std::ranges::find(names.maps.places, number, &tables::Maps::Place::map);
    if (place != names.maps.places.end()) return {number, place->number};
    wrong(number < static_cast<int>(names.maps.maps.size())
              ? "map " + name + " can't be a destination: its .map file has no line \"warp …\""
              : "there is no map " + name);
}

std::string item_in_its_group(int item) {
    int group = 0;
    while (item >= GDAT::item_base_tbl[group + 1]) ++group;
    return std::to_string(group) + "," + std::to_string(item - GDAT::item_base_tbl[group]);
}

namespace {

void read_named(Names& known, std::string_view names) {
    for (const ScriptLine& line : read_script(names)) {
        Words words(line);
        if (words.done()) continue;
        const std::string word = words.next("a kind");
        const auto* kind =
            std::ranges::find(kKinds, word, &std::pair<std::string_view, Named>::first);
        if (kind == std::end(kKinds))
            words.wrong("unknown kind of names '" + word +
                        "'; expected look, sound, music, tint, stage, face, balloon or picture");
        const std::string name = words.next("a name");
        if (!known.find(kind->second, name).empty())
            words.wrong("there is already a " + word + " " + name);
        known.add(kind->second, name, words.rest());
    }
}

void add_speakers(Names& known, const std::vector<tables::Speaker>& speakers) {
    constexpr int kParty = 6;
    for (int number = 0; const tables::Speaker& speaker : speakers) {
        known.add(Named::speaker, speaker.name, std::to_string(number));
        if (number < kParty) known.add(Named::member, speaker.name, std::to_string(number));
        if (speaker.portrait >= 0) known.portraits[number] = speaker.portrait;
        for (const auto& [face, picture] : speaker.faces)
            known.painted_faces[{number, face}] = picture;
        ++number;
    }
}

void add_all(Names& known, Named kind, const tables::Names& names) {
    for (std::size_t i = 0; i < names.size(); ++i) known.add(kind, names[i], std::to_string(i));
}

/// Adds all changes at the start of each quest of the story, and the final value of each side
/// quest.
void add_quests(Names& known, const fs::path& content) {
    for (const tables::QuestStart& start : tables::story_starts(content)) {
        std::vector<std::string>& begins = known.quests[start.quest].begins;
        for (const std::string& change : start.changes) {
            const std::size_t equals = change.find('=');
            const bool flag = change.starts_with("B[");
            begins.push_back(
                (flag ? "%F(" + change.substr(2, equals - 3) : "%H(" + change.substr(0, equals)) +
                "," + change.substr(equals + 1) + ")%");
        }
        begins.insert(begins.begin() + 1, {written(place::next_destination, start.mark),
                                           written(place::guide_step, start.advice)});
    }
    for (const tables::QuestEnd& end : tables::quest_ends(content))
        known.quests[end.quest].ends = {written(place::save16(end.value), end.least)};
}

void read_recipes(Names& known, std::string_view recipes) {
    const ScriptLines lines = read_script(recipes);
    for (std::size_t at = 0; at < lines.size();) {
        lines[at].text.empty() ? static_cast<void>(++at) : read_recipe(known, lines, at);
    }
}

}  // namespace

void read_recipe(Names& known, const ScriptLines& lines, std::size_t& from) {
    Words words(lines[from]);
    if (!words.take("recipe"))
        words.wrong("expected \"recipe NAME PARAMETER …\" with the recipe's lines below it");
    const std::string name = words.next("a name");
    const auto [place, is_new] = known.recipes.try_emplace(name);
    if (!is_new) words.wrong("there is already a recipe " + name);
    Names::Recipe& recipe = place->second;
    while (!words.done()) recipe.parameters.push_back(words.next("a parameter"));
    for (++from; from < lines.size(); ++from) {
        if (lines[from].text.empty()) continue;
        if (lines[from].indent == 0) break;
        recipe.lines.push_back(lines[from]);
    }
}

std::map<std::string, int> scene_things(const fs::path& content) {
    return read_sheet(content / "pictures/set1_020.sheet").things;
}

Names read_names(const std::filesystem::path& folder) {
    Names known;
    const auto read = [&](const char* file, void (*reader)(Names&, std::string_view)) {
        try {
            reader(known, read_file(folder / file));
        } catch (const std::runtime_error& error) {
            throw std::runtime_error((folder / file).string() + ", " + error.what());
        }
    };
    read("names.txt", read_named);
    read("values.txt",
         [](Names& names, std::string_view text) { names.values = StoryValues(text); });
    read("recipes.txt", read_recipes);
    const fs::path content = folder / "..";
    for (const auto& [name, number] : scene_things(content))
        known.add(Named::look, name, std::to_string(number));
    add_speakers(known, tables::read_speakers(content));
    add_quests(known, content);
    known.groups = tables::group_numbers(content);
    add_all(known, Named::quest, tables::quest_names(content));
    add_all(known, Named::item, tables::item_names(content));
    add_all(known, Named::doll, tables::names_of(tables::read_entries(content / "data/dolls.txt")));
    known.add(Named::place, "世界", "0");
    known.maps = tables::read_maps(content);
    for (const tables::Maps::Place& place : known.maps.places)
        known.add(Named::place, place.name, std::to_string(place.number));
    for (const fs::path& file : files_below(folder, {".script"})) {
        const int map = std::stoi(file.stem().string()) - 1;
        const ScriptLines lines = read_script(read_file(file));
        for (std::size_t at = 0; at < lines.size(); ++at) {
            const std::string& text = lines[at].text;
            if (text.starts_with("scene "))
                known.scenes[{map, text.substr(text.find(' ') + 1)}] = moves_party(lines, at);
        }
    }
    return known;
}

}  // namespace bake
