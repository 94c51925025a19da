#include "bake/scripts.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <map>
#include <mutex>
#include <set>
#include <stdexcept>
#include <utility>

#include "bake/baker.h"
#include "tables/tables.h"

namespace bake {
namespace {

/// Labels that all scripts share. A map's own tables replace the common ones.
enum TableLabel : unsigned char {
    kProgram,
    kCharacters,
    kKinds,
    kMessages,
    kShared,
    kEvents,
    kEnd,
    kNews,
    kWaits
};

constexpr char kEndOfTable = '\xfe';

std::string label_code(int number) { return {'\xff', '\xfc', static_cast<char>(number)}; }

std::string two_bytes(int number) {
    return {static_cast<char>(number), static_cast<char>(number >> 8)};
}

std::string labelled_table(TableLabel name, const std::string& entries) {
    return entries.empty() ? "" : label_code(name) + entries + kEndOfTable;
}

/// The state of a script while it is compiled.
struct Script {
    LocalNames local;
    ScriptLines lines;
    std::size_t next_line = 0;  ///< the next line to read
    std::string program{}, events{};
    std::string event_numbers{};  ///< a `number_line` for each event and scene
    std::set<std::string> place_names{};
    Cast cast{local};
    static constexpr int kFirstSharedBranch = 8000;
    MessageWriter messages{local}, shared_messages{local, kFirstSharedBranch};
    NewsBalloons news_balloons{lines, local};

    std::string to_bytes();
};

std::string Script::to_bytes() {
    std::string bytes = program;
    const bool is_common_script = !program.empty();
    if (is_common_script) {
        // Maps without people, events or messages use these tables, which only contain the party.
        cast.add_party();
        bytes += label_code(kKinds) + kEndOfTable + label_code(kEvents) + label_code(kMessages);
    }
    bytes += labelled_table(kCharacters, cast.characters());
    bytes += labelled_table(kKinds, cast.event_kinds());
    bytes += labelled_table(kNews, news_balloons.bytes());
    bytes += labelled_table(kWaits, messages.waiting_sections());
    if (!events.empty()) bytes += label_code(kEvents) + events;
    if (!messages.bytes().empty()) bytes += label_code(kMessages) + messages.bytes();
    if (!shared_messages.bytes().empty()) bytes += label_code(kShared) + shared_messages.bytes();
    return bytes + label_code(kEnd) + std::string(2, '\0');
}

/// Returns a line of the list of numbers for play files, such as "person 5 船長".
std::string number_line(std::string_view kind, int number, std::string_view name) {
    return std::string(kind) + " " + std::to_string(number) + " " + std::string(name) + "\n";
}

/// Returns the name that is shown for a speaker: 兵士2 is shown as 兵士.
std::string_view displayed_name(std::string_view name) {
    return name.substr(0, name.find_last_not_of("0123456789") + 1);
}

/// People who share the same section of messages.
struct Speakers {
    std::vector<std::string> names;
    std::vector<int> people;
};

/// Reads the names after "talk". If the lines below show the name of the person that the party
/// talks to, people with different names need separate sections.
std::vector<Speakers> read_speakers(Script& script, WordReader& words) {
    const bool shows_name =
        block_contains(script.lines, script.next_line,
                       [](const ScriptLine& line) { return line.text.starts_with(": "); });
    std::vector<Speakers> sections;
    do {
        const std::string name(words.peek());
        const auto section = std::ranges::find_if(sections, [&](const Speakers& speakers) {
            return !shows_name || displayed_name(speakers.names[0]) == displayed_name(name);
        });
        Speakers& speakers = section == sections.end() ? sections.emplace_back() : *section;
        speakers.names.push_back(name);
        speakers.people.push_back(script.local.read_character(words));
    } while (!words.at_end());
    return sections;
}

/// Reads "talk NAME …". Several people may share the same lines, each under their own name.
void read_talk(Script& script, WordReader& words) {
    const std::vector<Speakers> sections = read_speakers(script, words);
    const std::string& section_name = sections[0].names[0];
    const std::size_t first_line = script.next_line;
    for (const auto& [names, people] : sections) {
        script.next_line = first_line;
        script.cast.add_talk_event(people);
        script.messages.write_section(people, section_name, script.lines, script.next_line, names);
        script.news_balloons.add(people, section_name, script.lines, first_line);
    }
}

/// Returns the name of an invisible place, such as "touch 12 5". A second place with the same name
/// is called "touch 12 5 b".
std::string unique_place_name(Script& script, std::string name) {
    while (!script.place_names.insert(name).second) name += " b";
    return name;
}

/// Compiles the message of an invisible place.
void write_place_message(Script& script, int place, const std::string& name) {
    script.cast.add_talk_event({place});
    script.messages.write_section({place}, name, script.lines, script.next_line);
}

/// Whether all lines below the current one belong to a single "once".
bool runs_only_once(const Script& script) {
    const ScriptLines& lines = script.lines;
    const std::size_t end = block_end(lines, script.next_line, 0);
    std::size_t at = script.next_line;
    while (at < end && (lines[at].text.empty() || lines[at].text.starts_with("cast "))) ++at;
    return at < end && lines[at].text == "case once" &&
           block_end(lines, at + 1, lines[at].indent) == end;
}

void read_touch(Script& script, WordReader& words) {
    const std::string column(words.peek()), row(words.peek(1));
    const bool is_exit = column == "way";  // "touch way" has no position
    const std::string name =
        unique_place_name(script, is_exit ? "touch way" : "touch " + column + " " + row);
    std::optional<int> once_flag;
    if (runs_only_once(script)) once_flag = script.local.flag_id(words.line(), name + " once 1");
    write_place_message(script, script.cast.add_touch(words, once_flag, script.next_line), name);
}
void read_look(Script& script, WordReader& words) {
    const std::string column(words.peek(1)), row(words.peek(2));  // behind "at"
    const std::string name = unique_place_name(script, "look at " + column + " " + row);
    write_place_message(script, script.cast.add_look(words), name);
}

/// Reads "event NAME [again] when …". It starts automatically when the party arrives, and only once
/// per save unless it has "again".
void read_event(Script& script, WordReader& words) {
    constexpr int kFirstSection = 10'000, kFirstEventId = 170, kEndOfRecord = 0xa5a5;
    const std::string name = words.read_word("the event's name");
    const int flag = script.local.define_flag(words.line(), name);
    const int number = kFirstEventId + flag;
    script.event_numbers += number_line("event", number, name);
    script.events += two_bytes(number);
    const bool once = !words.accept("again");
    if (once) script.events += encode_for_events(unset_flag_condition(flag));
    if (words.accept("when")) {
        for (const Condition& condition : read_conditions(words, script.local))
            script.events += encode_for_events(condition);
    }
    words.expect_end();
    script.events += two_bytes(kEndOfRecord);
    // The first page sets the flag.
    if (once) script.messages.run_with_text("%c(MARK=" + std::to_string(flag) + ")%");
    script.messages.write_section({kFirstSection + number}, "event " + name, script.lines,
                                  script.next_line);
}

/// Reads "scene NAME", which never starts automatically.
void read_scene(Script& script, WordReader& words) {
    const std::string name = words.read_word("a name");
    words.expect_end();
    script.local.add_scene(words, name);
    script.event_numbers += number_line("scene", scene_id(name), name);
    script.messages.inherit_actors();  // from the scene that starts this one
    script.messages.write_section({scene_id(name)}, "scene " + name, script.lines,
                                  script.next_line);
}

/// The statements for a lever. `{count}` levers have to be pulled before it.
constexpr std::string_view kLever =
    R"(thing {lever} at {x} {y} looks lever when here {door} <= {count}, looks lever-on
talk {lever}
  here {door} < {count}:
    @sound no · @here {door} 0
    ：がたんと、もとに戻った。順番があるらしい。
  here {door} = {count}: · @sound lever · @here {door} {next count}
)";

/// Reads "levers DOOR 左 at 10 5, 右 at 14 5, 中 at 12 5": levers that have to be pulled in this
/// order. "here DOOR" counts how many have been pulled. A wrong lever resets all of them. The lines
/// below run when the last one is pulled.
void read_levers(Script& script, WordReader& words) {
    const std::string door = words.read_word("a name for what the levers open");
    std::string statements;
    int count = 0;
    do {
        const std::string lever = words.read_word("a name");
        if (!words.accept("at"))
            words.fail("expected \"at\" after the lever " + lever +
                       ": levers DOOR 左 at 10 5, 右 at 14 5");
        const std::string x = words.read_coordinate(), y = words.read_coordinate();
        const std::pair<std::string_view, std::string> values[] = {
            {"{lever}", lever},
            {"{x}", x},
            {"{y}", y},
            {"{door}", door},
            {"{count}", std::to_string(count)},
            {"{next count}", std::to_string(count + 1)}};
        std::string text(kLever);
        for (const auto& [slot, value] : values)
            for (std::size_t at = 0; (at = text.find(slot, at)) != text.npos; at += value.size())
                text.replace(at, slot.size(), value);
        statements += text;
        ++count;
    } while (words.accept(","));
    words.expect_end();
    ScriptLines new_lines = read_script(statements);
    for (ScriptLine& line : new_lines) line.number = words.line().number;
    // The remaining lines of the block belong to the last lever.
    ScriptLines& lines = script.lines;
    for (std::size_t i = script.next_line; i < lines.size() && lines[i].indent > 0; ++i)
        lines[i].indent += 2;
    lines.insert(lines.begin() + static_cast<long>(script.next_line), new_lines.begin(),
                 new_lines.end());
}

/// Reads "shared 3": a message that all maps can use.
void read_shared_message(Script& script, WordReader& words) {
    const int number = words.read_number("a number");
    script.shared_messages.write_section({number}, "shared " + std::to_string(number), script.lines,
                                         script.next_line);
}
void read_program(Script& script, WordReader&) {
    script.program = label_code(kProgram) + assemble_program(script.lines, script.next_line);
}
void read_person(Script& script, WordReader& words) { script.cast.add_person(words); }
void read_vehicles(Script& script, WordReader& words) { script.cast.add_vehicles(words); }
void read_exit_path(Script& script, WordReader& words) { script.cast.add_exit(words); }

struct Statement {
    std::string_view name;
    void (*read)(Script& script, WordReader& words);
};
constexpr Statement kStatements[] = {
    {"person", read_person},
    {"thing", read_person},
    {"levers", read_levers},
    {"way", read_exit_path},
    {"talk", read_talk},
    {"touch", read_touch},
    {"look", read_look},
    {"event", read_event},
    {"scene", read_scene},
    {"vehicles", read_vehicles},
    {"shared", read_shared_message},
    {"program", read_program},
};

/// Returns the statement with this name, which `words` has just read. Fails if there is none.
const Statement& find_statement(const std::string& name, const WordReader& words) {
    const auto* statement = std::ranges::find(kStatements, name, &Statement::name);
    if (statement != std::end(kStatements)) return *statement;
    if (name.starts_with('\t') || name.starts_with("　"))
        words.fail("indent this line with spaces, not with tabs or full-width spaces");
    std::vector<std::string> options;
    for (const Statement& known : kStatements) options.emplace_back(known.name);
    words.fail("a line can't begin with '" + name + "'" + did_you_mean(name, options));
}

/// Reads a statement. If it has "cast" lines, it has its own people.
void read_statement(Script& script, const Statement& statement, WordReader& words) {
    std::size_t below = script.next_line;
    while (below < script.lines.size() && script.lines[below].text.empty()) ++below;
    const bool has_cast =
        below < script.lines.size() && script.lines[below].text.starts_with("cast ");
    if (has_cast) {
        script.local.set_scene(script.local.scene_count() + 1);
        script.cast.add_actors(script.lines, below);
    }
    statement.read(script, words);
    if (has_cast) script.local.set_scene(0);
}

/// Reads the recipes of a script, which are blocks of lines that "@" words can insert. Removes them
/// from the script's lines, because they aren't part of the dialogue.
void extract_recipes(Names& known_names, ScriptLines& lines) {
    for (std::size_t at = 0; at < lines.size();) {
        if (!lines[at].text.starts_with("recipe ")) {
            ++at;
            continue;
        }
        std::size_t end = at;
        read_recipe(known_names, lines, end);
        lines.erase(lines.begin() + static_cast<long>(at), lines.begin() + static_cast<long>(end));
    }
}

/// Fails if a map has more people than available numbers, because the others would be missing from
/// the map.
void check_id_count(const Script& script, int map) {
    constexpr long kMaxIds = 229;
    const auto& maps = script.local.names.maps.maps;
    const auto number = static_cast<std::size_t>(map);
    const long boxes = number < maps.size() ? static_cast<long>(maps[number].box_count) : 0;
    if (const long used = script.cast.id_count() + boxes; used > kMaxIds) {
        throw std::runtime_error("the people, things, texts and boxes of this map need " +
                                 std::to_string(used) + " numbers, but a map has only " +
                                 std::to_string(kMaxIds));
    }
}

ScriptInfo script_info(Script& script, const RoomCorners& corners) {
    ScriptInfo info{script.event_numbers, script.cast.permanent_obstacles(),
                    find_gates(script.lines, script.cast, script.local), script.local.flags()};
    for (const auto& [name, number] : script.local.people())
        info.numbers += number_line("person", number, name);
    for (const auto& [name, corner] : corners)
        info.numbers +=
            number_line("room", corner.x, name) + number_line("room-row", corner.y, name);
    return info;
}

}  // namespace

/// The section numbers of scenes are above those of people and below those of branches.
int scene_id(std::string_view name) {
    constexpr int kFirstSceneId = 300, kSceneIds = 700;
    unsigned sum = 0;
    for (const char c : name) sum = sum * 31 + static_cast<unsigned char>(c);
    return kFirstSceneId + static_cast<int>(sum % kSceneIds);
}

std::string compile_script(std::string_view source, const Names& names, int map, ScriptInfo* info) {
    Names known_names = names;
    ScriptLines lines = read_script(source);
    extract_recipes(known_names, lines);
    RoomCorners corners;
    if (known_names.floors) {
        corners = known_names.floors->room_corners(map);
        for (ScriptLine& line : lines) resolve_room_positions(line, corners);
    }
    Script script{LocalNames(known_names, map), std::move(lines)};
    define_removal_flags(script.lines, script.local);
    script.local.find_casts(script.lines);
    while (script.next_line < script.lines.size()) {
        const ScriptLine& line = script.lines[script.next_line++];
        if (line.text.empty()) continue;
        WordReader words(line);
        if (line.indent > 0)
            words.fail("this line is indented, but the line above it can't have lines below it");
        const std::string name = words.read_word("a word");
        read_statement(script, find_statement(name, words), words);
    }
    script.local.check_definitions();
    script.messages.check_party_positions();
    check_id_count(script, map);
    if (info) *info = script_info(script, corners);
    return script.to_bytes();
}

namespace {

/// Returns all content that scripts refer to, as text. If it changes, the scripts are compiled
/// again. It doesn't include prices, for example.
std::string referenced_content(const fs::path& content) {
    std::string all;
    for (const auto& names : {tables::item_names(content), tables::quest_names(content)})
        for (const std::string& name : names) all += name + "\n";
    for (const auto& [name, number] : scene_things(content))
        all += name + " " + std::to_string(number) + "\n";
    for (const tables::QuestStart& start : tables::story_starts(content)) {
        all += std::to_string(start.quest) + " " + std::to_string(start.marker) + " " +
               std::to_string(start.advice);
        for (const std::string& change : start.changes) all += " " + change;
    }
    for (const tables::QuestEnd& end : tables::quest_ends(content))
        all += "\n" + std::to_string(end.quest) + " " + std::to_string(end.value_id) + " " +
               std::to_string(end.min_value);
    for (const int group : tables::group_ids(content)) all += " " + std::to_string(group);
    const tables::Maps maps = tables::read_maps(content);
    for (const tables::Maps::Map& map : maps.maps) all += "\n" + map.stem;
    for (const tables::Maps::Location& place : maps.locations)
        all += "\n" + std::to_string(place.id) + " " + std::to_string(place.map) + place.name;
    for (const std::string& doll :
         tables::names_of(tables::read_entries(content / "data/dolls.txt")))
        all += "\n" + doll;
    return all;
}

/// Returns the scenes that continue after arriving from another map: "@warp PLACE X Y FACING then
/// SCENE".
std::string warp_target_scenes(const std::vector<fs::path>& scripts) {
    constexpr std::string_view kScene = "scene ", kThen = " then ";
    struct Scene {
        std::string script, name;
        bool moves_party;
    };
    std::vector<Scene> scenes;
    std::set<std::string> targets;
    for (const fs::path& file : scripts) {
        const ScriptLines lines = read_script(read_file(file));
        for (std::size_t at = 0; at < lines.size(); ++at) {
            const std::string& text = lines[at].text;
            if (text.starts_with(kScene))
                scenes.push_back(
                    {file.stem().string(), text.substr(kScene.size()), moves_party(lines, at)});
            if (const std::size_t then = text.rfind(kThen); then != text.npos)
                targets.insert(text.substr(then + kThen.size()));
        }
    }
    std::string all;
    for (const Scene& scene : scenes)
        if (targets.contains(scene.name))
            all += "\n" + scene.script + (scene.moves_party ? " on " : " ") + scene.name;
    return all;
}

/// Returns the scripts by number: "001 …" belongs to map 0, the world map, and 000 is shared by all
/// maps. For a new map without a script, an empty one is created.
std::map<std::string, fs::path> script_files(const fs::path& content) {
    std::map<std::string, fs::path> files;
    const auto& maps = tables::read_maps(content).maps;
    for (std::size_t map = 0; map < maps.size(); ++map) {
        const std::string number = std::to_string(1001 + map).substr(1);  // "001" for map 0
        if (!maps[map].stem.empty()) files.try_emplace(number);
    }
    for (const fs::path& file : files_below(content / "scripts", {".script"}))
        files[file.stem().string().substr(0, 3)] = file;
    return files;
}

/// Fails if two scripts start the same side quest. A new quest may reuse the number of an old one.
/// If the old quest's scenes still exist, they would start the new quest.
void check_quests(const std::vector<fs::path>& scripts) {
    std::map<std::string, fs::path> files_by_quest;
    for (const fs::path& file : scripts) {
        for (const ScriptLine& line : read_script(read_file(file))) {
            if (!line.text.starts_with("@flag quest-") || !line.text.ends_with(" 1")) continue;
            const fs::path& first_file = files_by_quest.try_emplace(line.text, file).first->second;
            if (first_file == file) continue;
            throw std::runtime_error(file.string() + ", line " + std::to_string(line.number) +
                                     ": \"" + line.text + "\" is also in " +
                                     first_file.filename().string() +
                                     ", but only one script can begin a quest; if an old quest had "
                                     "the same number, delete its scenes");
        }
    }
}

/// Fails if a script belongs to no map, for example because the map was deleted.
void check_map_exists(const tables::Maps& maps, int map) {
    if (map >= static_cast<int>(maps.maps.size()))
        throw std::runtime_error("this script belongs to map " + std::to_string(map) +
                                 ", which doesn't exist");
}

/// Fails if a person permanently blocks the only path, or if the party can avoid a scene that the
/// story depends on.
void check_passages(const fs::path& content, const tables::Maps& maps, int map, ScriptInfo& info) {
    if (map < 1) return;  // the world map always has enough room
    const std::string& name = maps.maps.at(static_cast<std::size_t>(map)).stem;
    check_map_paths(content, name, info.people, info.gates);  // sets `blocked_place` and `bypass`
    for (const Obstacle& person : info.people) {
        if (person.blocked_place.empty()) continue;
        throw std::runtime_error("line " + std::to_string(person.line) + ": " + person.name +
                                 " blocks the way to " + person.blocked_place);
    }
    std::string message;
    for (const Gate& gate : info.gates) {
        if (gate.bypass.empty()) continue;
        message +=
            (message.empty() ? "line " : "\nline ") + std::to_string(gate.line) +
            ": the story needs this scene, but the party can get past it at " + gate.bypass +
            "; make the \"touch\" as wide as the path, or add \"sought\" if the menu sends the "
            "party to this scene";
    }
    if (!message.empty()) throw std::runtime_error(message);
}

/// The files that are made from a script.
struct CompiledFiles {
    fs::path script;
    fs::path numbers;  ///< the numbers of its people and events, and the ground files that it uses
};

constexpr std::string_view kGround = "ground";  ///< marks a ground file among the numbers

/// Compiles the script of a map. A map without a script has an empty `source`.
void make_script(const Folders& folders, Names names, int map, const fs::path& source,
                 const CompiledFiles& compiled) {
    names.floors = std::make_shared<Floors>(folders.assets / "data", names.maps);
    try {
        check_map_exists(names.maps, map);
        ScriptInfo info;
        write_file(compiled.script,
                   compile_script(source.empty() ? "" : read_file(source), names, map, &info));
        if (map > 0) names.floors->use_map(map);  // `check_passages` depends on its ground
        for (const std::string& file : names.floors->used_files())
            info.numbers += number_line(kGround, 0, file);  // the 0 has no meaning
        write_file(compiled.numbers, info.numbers);
        check_passages(folders.content, names.maps, map, info);
        check_saved_flags(names.saved_flags[map], info.flags);
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(source.string() + ", " + error.what());
    }
}

/// Returns the ground files that a script needs: those of the maps that it leads to or on which it
/// places people.
std::vector<fs::path> used_ground_files(const fs::path& data, const fs::path& numbers) {
    std::vector<fs::path> files;
    std::ifstream in(numbers);
    for (std::string kind, number, name; in >> kind >> number >> name;)
        if (kind == kGround) files.push_back(data / name);
    return files;
}

/// The names that all scripts know. They are only read if a script has to be compiled.
class SharedNames {
  public:
    explicit SharedNames(fs::path folder) : folder_(std::move(folder)) {}

    const Names& get() {
        std::call_once(is_read_, [this] { names_ = read_names(folder_); });
        return names_;
    }

  private:
    fs::path folder_;
    std::once_flag is_read_;
    Names names_;
};

}  // namespace

std::vector<Job> script_jobs(const Folders& folders) {
    const fs::path folder = folders.content / "scripts", data = folders.assets / "data";
    const std::vector<fs::path> name_files = files_below(folder, {".txt"});
    const std::vector<fs::path> scripts = files_below(folder, {".script"});
    check_quests(scripts);
    const std::string settings = referenced_content(folders.content) + warp_target_scenes(scripts);
    const tables::Maps maps = tables::read_maps(folders.content);
    const auto names = std::make_shared<SharedNames>(folder);
    std::vector<Job> jobs;
    for (const auto& [number, source] : script_files(folders.content)) {
        const int map = std::stoi(number) - 1;
        const CompiledFiles compiled{data / ("mstr_" + number + ".bin"),
                                     folders.assets / "story" / ("names_" + number + ".txt")};
        Job job{source.empty() ? number : source.filename().string(),
                name_files,
                {compiled.script, compiled.numbers},
                [=] { make_script(folders, names->get(), map, source, compiled); }};
        if (!source.empty()) job.inputs.push_back(source);
        // Scripts are compiled after the maps, because they check whether a path leads to a map and
        // whether people have room.
        job.stage = 1;
        job.settings = settings;
        job.dynamic_inputs = [=] { return used_ground_files(data, compiled.numbers); };
        if (map >= 0 && map < static_cast<int>(maps.maps.size())) {
            const std::string& stem = maps.maps[static_cast<std::size_t>(map)].stem;
            std::ranges::copy(map_source_files(folders.content / "maps" / (stem + ".map")),
                              std::back_inserter(job.inputs));
        }
        jobs.push_back(std::move(job));
    }
    return jobs;
}

}  // namespace bake
