#include <algorithm>
#include <stdexcept>

#include "bake/baker.h"
#include "bake/scripts.h"
#include "data/engine/world.h"
#include "data/tables/items.h"
#include "data/tables/map_files.h"
#include "data/texts/items.h"
#include "data/texts/names.h"
#include "data/texts/quests.h"

namespace bake {
namespace {

using namespace seirinki;

constexpr std::pair<std::string_view, Named> kKinds[] = {
    {"look", Named::look},       {"sound", Named::sound},     {"music", Named::music},
    {"tint", Named::tint},       {"stage", Named::stage},     {"face", Named::face},
    {"balloon", Named::balloon}, {"picture", Named::picture},
};

/// Names of the tables may have blanks in them, words of a script can't.
std::string without_blanks(std::string_view name) {
    std::string word(name);
    std::erase(word, ' ');
    return word;
}

}  // namespace

void Names::add(Named kind, std::string_view name, std::string_view meaning) {
    // The first one of a name keeps it.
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

int Names::map_of(int place) { return place == 0 ? 0 : SYSDAT::map_escape_tbl[place - 1].map; }

Goal Words::goal(const Names& names) {
    if (take("here")) return {.here = true};
    const std::string name(peek());
    const int number = number_of(names, Named::place);
    if (!names.find(Named::place, name).empty()) return {Names::map_of(number), number};
    // The first place of a map gives it its name.
    for (int place = 0; place <= MSTR::mini_map_str.size(); ++place) {
        if (Names::map_of(place) == number) return {number, place};
    }
    wrong("there is no map " + name);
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
        if (kind == std::end(kKinds)) words.wrong("'" + word + "' is no kind of names");
        const std::string name = words.next("a name");
        known.add(kind->second, name, words.rest());
    }
}

void read_portraits(Names& known, std::string_view people) {
    for (const ScriptLine& line : read_script(people)) {
        Words words(line);
        if (words.done()) continue;
        const int speaker = words.number_of(known, Named::speaker);
        known.portraits[speaker] = words.number("a portrait");
        while (!words.done()) {
            const std::string face = words.next("a face");
            known.painted_faces[{speaker, face}] = words.number("a picture");
        }
    }
}

/// "13 22 4 3 4=80 2 29": quest, level, party, map, step, goal, hint, and what else changes.
void read_quests(Names& known, std::string_view quests) {
    constexpr int kGoal = 420, kHint = 259;
    std::string before;
    for (const ScriptLine& line : read_script(quests)) {
        Words words(line);
        if (words.done()) continue;
        std::vector<std::string>& begins =
            known.quests[words.number("the number of a quest")].begins;
        for (const char* known_elsewhere : {"a level", "a party", "a map"})
            words.number(known_elsewhere);
        const auto set = [&](const std::string& setting) {
            const std::size_t equals = setting.find('=');
            if (equals == setting.npos) words.wrong("'" + setting + "' should be 4=80 or B[54]=1");
            const std::string value = setting.substr(equals + 1);
            if (setting.starts_with("B["))
                begins.push_back("%F(" + setting.substr(2, equals - 3) + "," + value + ")%");
            else
                begins.push_back("%H(" + setting.substr(0, equals) + "," + value + ")%");
        };
        const std::string step = words.next("a step"), chapter = step.substr(0, step.find('='));
        set(step);
        set(std::to_string(kGoal) + "=" + words.next("a goal"));
        set(std::to_string(kHint) + "=" + words.next("a hint"));
        bool moved = chapter == before || before.empty();
        while (!words.done()) {
            const std::string change = words.next("a change");
            moved = moved || change.starts_with(before + "=");
            set(change);
        }
        if (!moved)
            words.wrong("value " + before + " stays where it is: its last scene comes again");
        before = chapter;
    }
}

/// A sub-quest counts in a value of its own how far it has come.
void add_sub_quests(Names& known) {
    constexpr int kFirst = 69, kLast = 97;
    for (int quest = kFirst; quest <= kLast; ++quest) {
        const QuestCondition done = QDAT::sub_quest_clear_tbl[quest - kFirst][0];
        known.quests[quest].ends = {"%H(" + std::to_string(done.index) + "," +
                                    std::to_string(done.least) + ")%"};
    }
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
    if (!words.take("recipe")) words.wrong("recipe NAME PARAMETER …, and its lines below");
    const std::string name = words.next("a name");
    const auto [place, is_new] = known.recipes.try_emplace(name);
    if (!is_new) words.wrong("there is a recipe " + name + " already");
    Names::Recipe& recipe = place->second;
    while (!words.done()) recipe.parameters.push_back(words.next("a parameter"));
    for (++from; from < lines.size(); ++from) {
        if (lines[from].text.empty()) continue;
        if (lines[from].indent == 0) break;
        recipe.lines.push_back(lines[from]);
    }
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
    for (int i = 0; i < GDAT::chr_name_tbl.size(); ++i)
        known.add(Named::speaker, GDAT::chr_name_tbl[i], std::to_string(i));
    for (int i = 0; i < 6; ++i) known.add(Named::member, GDAT::chr_name_tbl[i], std::to_string(i));
    read("people.txt", read_portraits);
    read("quests.txt", read_quests);
    read("recipes.txt", read_recipes);
    add_sub_quests(known);
    for (int i = 0; i < QDAT::quest_name_tbl.size(); ++i)
        known.add(Named::quest, QDAT::quest_name_tbl[i], std::to_string(i));
    for (int i = 0; i < ISTR::item_nam_tbl.size(); ++i)
        known.add(Named::item, ISTR::item_nam_tbl[i], std::to_string(i));
    known.add(Named::place, "世界", "0");
    for (int i = 0; i < MSTR::mini_map_str.size(); ++i)
        known.add(Named::place, MSTR::mini_map_str[i], std::to_string(i + 1));
    for (const fs::path& file : files_below(folder, {".script"})) {
        const int map = std::stoi(file.stem().string()) - 1;
        for (const ScriptLine& line : read_script(read_file(file))) {
            if (line.text.starts_with("scene "))
                known.scenes.emplace(map, line.text.substr(line.text.find(' ') + 1));
        }
    }
    for (int map = 0; map < GDAT::map_stems.size(); ++map) {
        const std::string file = std::string(GDAT::map_stems[map].stem) + ".map";
        if (std::filesystem::exists(folder / ".." / "maps" / file)) known.drawn_maps.insert(map);
    }
    return known;
}

}  // namespace bake
