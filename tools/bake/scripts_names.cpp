/*
 * Gathers the names that scripts may use and the numbers or words they stand for, from lists
 * beside the scripts and from the game's tables. `read_names` fills one `Names` object by way of
 * the small readers. The first meaning added for a name stays, so the order of its steps decides
 * which source wins. The rest works on single words and codes: `read_destination` resolves a place
 * or a map, and `message_item_code` splits an item's number.
 */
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

// These kinds can be listed in names.txt; others, such as places and items, come from tables. The
// error text in `add_listed_names` repeats the list and has to change with it.
constexpr std::pair<std::string_view, NameKind> kKinds[] = {
    {"look", NameKind::look},       {"sound", NameKind::sound},     {"music", NameKind::music},
    {"tint", NameKind::tint},       {"stage", NameKind::stage},     {"face", NameKind::face},
    {"balloon", NameKind::balloon}, {"picture", NameKind::picture},
};

/// Removes spaces from a name, because words of a script can't contain them.
std::string without_spaces(std::string_view name) {
    // `add` and `find` both go through this, so a name is found with or without its spaces.
    std::string word(name);
    std::erase(word, ' ');
    return word;
}

}  // namespace

void Names::add(NameKind kind, std::string_view name, std::string_view meaning) {
    // If several things share a name, it refers to the first one.
    if (!name.empty()) meanings_.try_emplace({kind, without_spaces(name)}, meaning);
}

std::string Names::find(NameKind kind, std::string_view name) const {
    const auto found = meanings_.find({kind, without_spaces(name)});
    // An empty string means that the name is unknown; `read_destination` and `add_listed_names`
    // rely on this.
    return found == meanings_.end() ? "" : found->second;
}

std::vector<std::string> Names::all(NameKind kind) const {
    std::vector<std::string> names;
    for (const auto& [name, meaning] : meanings_) {
        if (name.first == kind) names.push_back(name.second);
    }
    return names;
}

Destination WordReader::read_destination(const Names& names) {
    if (accept("here")) return {.is_current_map = true};
    // The word is looked up before `read_id` consumes it, because the number alone doesn't show
    // what it is. A place name with the meaning 12 leads to location 12, while a typed 12 leads to
    // the first listed location on map 12.
    const std::string name(peek());
    const bool is_place_name = !names.find(NameKind::place, name).empty();
    const int number = read_id(names, NameKind::place);
    if (is_place_name) return {.map = names.maps.map_of(number), .location = number};
    // A number is that of a map, and refers to the map's first place.
    const int map = number;
    if (map == 0) return {};
    const auto location =
        std::ranges::find(names.maps.locations, map, &tables::Maps::Location::map);
    if (location != names.maps.locations.end()) return {.map = map, .location = location->id};
    // Reached if no location lies on the map, which has two causes: a number below the count of
    // maps is a map without a place, and a higher one doesn't exist.
    fail(map < static_cast<int>(names.maps.maps.size())
             ? "map " + name + " can't be a destination: its .map file has no line \"warp …\""
             : "there is no map " + name);
}

std::string message_item_code(int item) {
    // Finds the last group that begins at or below the item. If groups began at 0, 100 and 250,
    // item 120 would give "1,20". The loop reads one entry ahead, so the table must have an entry
    // above `item`.
    const auto& first_items = GDAT::item_base_tbl;  // of each group
    int group = 0;
    while (item >= first_items[group + 1]) ++group;
    return std::to_string(group) + "," + std::to_string(item - first_items[group]);
}

namespace {

/// Adds the names in names.txt. Each line has a kind, a name and its meaning: "sound bell 113".
void add_listed_names(Names& known_names, std::string_view text) {
    for (const ScriptLine& line : read_script(text)) {
        WordReader words(line);
        if (words.at_end()) continue;
        const std::string word = words.read_word("a kind");
        const auto* kind =
            std::ranges::find(kKinds, word, &std::pair<std::string_view, NameKind>::first);
        if (kind == std::end(kKinds))
            words.fail("unknown kind of names '" + word +
                       "'; expected look, sound, music, tint, stage, face, balloon or picture");
        const std::string name = words.read_word("a name");
        // `add` would silently keep the first meaning, so a repeated name is refused here.
        // `read_names` reads this list before the other sources, so an overlap with them isn't an
        // error.
        if (!known_names.find(kind->second, name).empty())
            words.fail("there is already a " + word + " " + name);
        known_names.add(kind->second, name, words.read_remaining_words());
    }
}

void add_speakers(Names& known_names, const std::vector<tables::Speaker>& speakers) {
    constexpr int kMemberCount = 6;  // the party's members are the first speakers
    for (int number = 0; const tables::Speaker& speaker : speakers) {
        known_names.add(NameKind::speaker, speaker.name, std::to_string(number));
        if (number < kMemberCount)
            known_names.add(NameKind::member, speaker.name, std::to_string(number));
        if (speaker.portrait >= 0) known_names.portraits[number] = speaker.portrait;
        for (const auto& [face, picture] : speaker.faces)
            known_names.full_size_faces[{number, face}] = picture;
        ++number;
    }
}

void add_all(Names& known_names, NameKind kind, const tables::Names& names) {
    // An empty name isn't added but still uses up its index: in {"A", "", "C"}, "C" means 2.
    for (std::size_t i = 0; i < names.size(); ++i)
        known_names.add(kind, names[i], std::to_string(i));
}

/// Returns the command for a change of a value, such as "120=1", or of a flag, such as "B[120]=1".
std::string change_command(const std::string& change) {
    constexpr std::string_view kFlag = "B[";
    // `std::stoi` stops at the first character that doesn't belong to the number, so below,
    // "120]=1" and "120=1" both give 120 without being cut first.
    const int number = std::stoi(change.substr(change.find('=') + 1));
    if (change.starts_with(kFlag))
        return set_command(saved::save_byte(std::stoi(change.substr(kFlag.size()))), number);
    return set_command(saved::save16(std::stoi(change)), number);
}

/// Adds all changes at the start of each quest of the story, and the final value of each side
/// quest.
void add_quests(Names& known_names, const fs::path& content) {
    for (const tables::QuestStart& start : tables::story_starts(content)) {
        // Each start needs at least one change, because the insertion goes behind the first:
        // changes a, b, c end up as a, destination, guide step, b, c.
        std::vector<std::string>& begins = known_names.quests[start.quest].begins;
        for (const std::string& change : start.changes) begins.push_back(change_command(change));
        // The first change begins the chapter. The menu's next objective follows it.
        begins.insert(begins.begin() + 1, {set_command(saved::next_destination, start.marker),
                                           set_command(saved::guide_step, start.advice)});
    }
    for (const tables::QuestEnd& end : tables::quest_ends(content))
        known_names.quests[end.quest].ends = {
            set_command(saved::save16(end.value_id), end.min_value)};
}

/// Adds the recipes in macros.txt, which are "@" words that stand for several lines.
void add_recipes(Names& known_names, std::string_view text) {
    const ScriptLines lines = read_script(text);
    for (std::size_t at = 0; at < lines.size();) {
        if (lines[at].text.empty())
            ++at;
        else
            read_recipe(known_names, lines, at);
    }
}

}  // namespace

void read_recipe(Names& known_names, const ScriptLines& lines, std::size_t& from) {
    WordReader words(lines[from]);
    if (!words.accept("recipe"))
        words.fail("expected \"recipe NAME PARAMETER …\" with the recipe's lines below it");
    const std::string name = words.read_word("a name");
    const auto [entry, is_new] = known_names.recipes.try_emplace(name);
    if (!is_new) words.fail("there is already a recipe " + name);
    Names::Recipe& recipe = entry->second;
    while (!words.at_end()) recipe.parameters.push_back(words.read_word("a parameter"));
    // Takes the indented lines below the heading and drops blank ones. `from` ends at the next
    // line without indent or at the end of the script, where `add_recipes` goes on.
    for (++from; from < lines.size(); ++from) {
        if (lines[from].text.empty()) continue;
        if (lines[from].indent == 0) break;
        recipe.lines.push_back(lines[from]);
    }
}

std::map<std::string, int> scene_things(const fs::path& content) {
    return read_sheet(content / "pictures/set1_020.sheet").scene_things;
}

Names read_names(const std::filesystem::path& folder) {
    Names known_names;
    // Puts the file's path in front of an error, since the readers get just the text and can't
    // name it.
    const auto read = [&](const char* file, void (*reader)(Names&, std::string_view)) {
        try {
            reader(known_names, read_file(folder / file));
        } catch (const std::runtime_error& error) {
            throw std::runtime_error((folder / file).string() + ", " + error.what());
        }
    };
    read("names.txt", add_listed_names);
    read("values.txt",
         [](Names& names, std::string_view text) { names.values = StoryValues(text); });
    read("macros.txt", add_recipes);
    const fs::path content = folder / "..";
    // Added after names.txt, so a look listed there wins over one of the same name from the sheet.
    for (const auto& [name, number] : scene_things(content))
        known_names.add(NameKind::look, name, std::to_string(number));
    add_speakers(known_names, tables::read_speakers(content));
    add_quests(known_names, content);
    known_names.group_ids = tables::group_ids(content);
    known_names.saved_flags = read_saved_flags(folder / "saved_flags.txt");
    add_all(known_names, NameKind::quest, tables::quest_names(content));
    add_all(known_names, NameKind::item, tables::item_names(content));
    add_all(known_names, NameKind::doll,
            tables::names_of(tables::read_entries(content / "data/dolls.txt")));
    known_names.add(NameKind::place, "世界", "0");
    known_names.maps = tables::read_maps(content);
    for (const tables::Maps::Location& location : known_names.maps.locations)
        known_names.add(NameKind::place, location.name, std::to_string(location.id));
    for (const fs::path& file : files_below(folder, {".script"})) {
        // Script files are numbered from 1 and maps from 0: "12.script" belongs to map 11.
        const int map = std::stoi(file.stem().string()) - 1;
        const ScriptLines lines = read_script(read_file(file));
        for (std::size_t at = 0; at < lines.size(); ++at) {
            const std::string& text = lines[at].text;
            if (text.starts_with("scene "))
                known_names.scenes[{map, text.substr(text.find(' ') + 1)}] = moves_party(lines, at);
        }
    }
    return known_names;
}

}  // namespace bake
