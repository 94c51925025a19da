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
enum Label : unsigned char {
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

constexpr char kTableEnds = '\xfe';

std::string label(int number) { return {'\xff', '\xfc', static_cast<char>(number)}; }

std::string word(int number) { return {static_cast<char>(number), static_cast<char>(number >> 8)}; }

std::string table(Label name, const std::string& entries) {
    return entries.empty() ? "" : label(name) + entries + kTableEnds;
}

/// The state of a script while it is compiled.
struct Script {
    Local local;
    ScriptLines lines;
    std::size_t next = 0;  ///< the next line to read
    std::string program{}, events{};
    std::string listed{};  ///< events with their numbers, for play files
    std::map<int, std::string> scenes{};
    Cast cast{local};
    MessageWriter messages{local}, shared{local, 8000};
    NewsFinder news{lines, local};

    std::string image();
};

std::string Script::image() {
    std::string bytes = program;
    if (!program.empty()) {
        // Used by maps without their own tables.
        cast.add_party();
        bytes += label(kKinds) + kTableEnds + label(kEvents) + label(kMessages);
    }
    bytes += table(kCharacters, cast.characters());
    bytes += table(kKinds, cast.kinds());
    bytes += table(kNews, news.bytes());
    bytes += table(kWaits, messages.waits());
    if (!events.empty()) bytes += label(kEvents) + events;
    if (!messages.bytes().empty()) bytes += label(kMessages) + messages.bytes();
    if (!shared.bytes().empty()) bytes += label(kShared) + shared.bytes();
    return bytes + label(kEnd) + std::string(2, '\0');
}

/// Returns the name that is shown for a speaker: 兵士2 is shown as 兵士.
std::string_view spoken_name(std::string_view name) {
    return name.substr(0, name.find_last_not_of("0123456789") + 1);
}

/// Whether the lines below the current one are spoken by the person that the party talks to.
bool says_so_themselves(const Script& script) {
    for (std::size_t at = script.next; at < script.lines.size(); ++at) {
        const ScriptLine& line = script.lines[at];
        if (line.indent == 0 && !line.text.empty()) return false;
        if (line.text.starts_with(": ")) return true;
    }
    return false;
}

/// Reads "talk NAME …". Several people may share the same lines, each under their own name.
void talk(Script& script, Words& words) {
    struct Speakers {
        std::vector<std::string> names;
        std::vector<int> people;
    };
    const bool themselves = says_so_themselves(script);
    std::vector<Speakers> all;
    do {
        const std::string name(words.peek());
        const auto known = std::ranges::find_if(all, [&](const Speakers& some) {
            return !themselves || spoken_name(some.names[0]) == spoken_name(name);
        });
        Speakers& same = known == all.end() ? all.emplace_back() : *known;
        same.names.push_back(name);
        same.people.push_back(script.local.character(words));
    } while (!words.done());
    const std::size_t below = script.next;
    for (const auto& [names, people] : all) {
        script.next = below;
        script.cast.let_talk(people);
        script.messages.section(people, script.lines, script.next, names, all[0].names[0]);
        script.news.add(people, all[0].names[0], script.lines, below);
    }
}

/// Compiles the message of an invisible place.
void speak(Script& script, int place) {
    script.cast.let_talk({place});
    script.messages.section({place}, script.lines, script.next);
}

/// Whether all lines below the current one belong to a single "once".
bool speaks_once(const Script& script) {
    std::size_t at = script.next;
    const auto belongs = [&] {
        return at < script.lines.size() &&
               (script.lines[at].indent > 0 || script.lines[at].text.empty());
    };
    const auto says_nothing = [&] {
        return script.lines[at].text.empty() || script.lines[at].text.starts_with("cast ");
    };
    while (belongs() && says_nothing()) ++at;
    if (!belongs() || script.lines[at].text != "case once") return false;
    const int indent = script.lines[at++].indent;
    while (belongs() && (script.lines[at].text.empty() || script.lines[at].indent > indent)) ++at;
    return !belongs();
}

void touch(Script& script, Words& words) {
    const bool once = speaks_once(script);
    speak(script, script.cast.add_touch(words, once, script.next));
}
void look(Script& script, Words& words) { speak(script, script.cast.add_look(words)); }

/// Reads "event NAME [again] when …". It starts automatically when the party arrives, and only once
/// per save unless it has "again".
void event(Script& script, Words& words) {
    constexpr int kFirstSection = 10'000, kFirstNumber = 170, kRecordEnds = 0xa5a5;
    const std::string name = words.next("the event's name");
    const int mark = script.local.mark(words.line(), name, true), number = kFirstNumber + mark;
    script.listed += "event " + std::to_string(number) + " " + name + "\n";
    script.events += word(number);
    const bool once = !words.take("again");
    if (once) script.events += for_events({Condition::mark, Condition::equal, mark, 0});
    if (words.take("when")) {
        for (const Condition& condition : read_conditions(words, script.local))
            script.events += for_events(condition);
    }
    words.end();
    script.events += word(kRecordEnds);
    if (once) script.messages.now("%c(MARK=" + std::to_string(mark) + ")%");
    script.messages.section({kFirstSection + number}, script.lines, script.next);
}

/// Reads "scene NAME", which never starts automatically.
void scene(Script& script, Words& words) {
    const std::string name = words.next("a name");
    words.end();
    const auto [other, alone] = script.scenes.emplace(scene_number(name), name);
    if (!alone && other->second != name)
        words.wrong("the names of the scenes " + other->second + " and " + name +
                    " lead to the same number; rename one of them");
    script.local.mark(words.line(), "scene " + name, true);
    script.listed += "scene " + std::to_string(scene_number(name)) + " " + name + "\n";
    script.messages.takes_over();
    script.messages.section({scene_number(name)}, script.lines, script.next);
}

/// Reads "levers DOOR 左 at 10 5, 右 at 14 5, 中 at 12 5": levers that have to be pulled in this
/// order. "here DOOR" counts how many have been pulled. A wrong lever resets all of them. The lines
/// below run when the last one is pulled.
void levers(Script& script, Words& words) {
    const std::string door = words.next("a name for what the levers open");
    std::string text;
    int pulled = 0;
    do {
        const std::string name = words.next("a name"), count = std::to_string(pulled++);
        if (!words.take("at"))
            words.wrong("expected \"at\" after the lever " + name +
                        ": levers DOOR 左 at 10 5, 右 at 14 5");
        std::string place = words.cell();
        place += " " + words.cell();
        text += "thing " + name + " at " + place + " looks lever when here " + door +
                " <= " + count + ", looks lever-on\ntalk " + name + "\n  here " + door + " < " +
                count + ":\n    @sound no · @here " + door +
                " 0\n    ：がたんと、もとに戻った。順番があるらしい。\n  here " + door + " = " +
                count + ": · @sound lever · @here " + door + " " + std::to_string(pulled) + "\n";
    } while (words.take(","));
    words.end();
    ScriptLines made = read_script(text);
    for (ScriptLine& line : made) line.number = words.line().number;
    // The remaining lines of the block belong to the last lever.
    for (std::size_t i = script.next; i < script.lines.size() && script.lines[i].indent > 0; ++i)
        script.lines[i].indent += 2;
    script.lines.insert(script.lines.begin() + static_cast<long>(script.next), made.begin(),
                        made.end());
}

void shared(Script& script, Words& words) {
    script.shared.section({words.number("a number")}, script.lines, script.next);
}
void program(Script& script, Words&) {
    script.program = label(kProgram) + assemble(script.lines, script.next);
}
void person(Script& script, Words& words) { script.cast.add_person(words); }
void vehicles(Script& script, Words& words) { script.cast.add_vehicles(words); }
void way(Script& script, Words& words) { script.cast.add_way(words); }

struct Statement {
    std::string_view name;
    void (*read)(Script& script, Words& words);
};
constexpr Statement kStatements[] = {
    {"person", person}, {"thing", person},      {"levers", levers}, {"way", way},
    {"talk", talk},     {"touch", touch},       {"look", look},     {"event", event},
    {"scene", scene},   {"vehicles", vehicles}, {"shared", shared}, {"program", program},
};

/// Reads a statement. If it has "cast" lines, it has its own people.
void read_statement(Script& script, const Statement& statement, Words& words) {
    std::size_t below = script.next;
    while (below < script.lines.size() && script.lines[below].text.empty()) ++below;
    const bool staged =
        below < script.lines.size() && script.lines[below].text.starts_with("cast ");
    if (staged) {
        script.local.enter_scene(script.local.scenes() + 1);
        script.cast.add_players(script.lines, below);
    }
    statement.read(script, words);
    if (staged) script.local.enter_scene(0);
}

/// Reads the recipes of a script, which are blocks of lines that "@" words can insert. Removes them
/// from the script's lines, because they aren't part of the dialogue.
void take_recipes(Names& known, ScriptLines& lines) {
    for (std::size_t at = 0; at < lines.size(); ++at) {
        while (at < lines.size() && lines[at].text.starts_with("recipe ")) {
            std::size_t end = at;
            read_recipe(known, lines, end);
            lines.erase(lines.begin() + static_cast<long>(at),
                        lines.begin() + static_cast<long>(end));
        }
    }
}

/// Fails if a map has more people than available numbers, because the others would be missing from
/// the map.
void check_room(const Script& script, int map) {
    constexpr long kRoom = 229;
    const auto& maps = script.local.names.maps.maps;
    const auto number = static_cast<std::size_t>(map);
    const long boxes = number < maps.size() ? static_cast<long>(maps[number].boxes) : 0;
    if (const long all = script.cast.size() + boxes; all > kRoom) {
        throw std::runtime_error("the people, things, texts and boxes of this map need " +
                                 std::to_string(all) + " numbers, but a map has only " +
                                 std::to_string(kRoom));
    }
}

}  // namespace

/// The section numbers of scenes are above those of people and below those of branches.
int scene_number(std::string_view name) {
    constexpr int kFirst = 300, kRoom = 700;
    unsigned sum = 0;
    for (const char c : name) sum = sum * 31 + static_cast<unsigned char>(c);
    return kFirst + static_cast<int>(sum % kRoom);
}

std::string compile_script(std::string_view source, const Names& names, int map, Brought* brought) {
    Names known = names;
    ScriptLines lines = read_script(source);
    take_recipes(known, lines);
    Corners corners;
    if (known.floors) {
        corners = known.floors->corners(map);
        for (ScriptLine& line : lines) count_from_corners(line, corners);
    }
    Script script{Local(known, map), std::move(lines)};
    find_leavers(script.lines, script.local);
    script.local.find_casts(script.lines);
    while (script.next < script.lines.size()) {
        const ScriptLine& line = script.lines[script.next++];
        if (line.text.empty()) continue;
        Words words(line);
        if (line.indent > 0)
            words.wrong("this line is indented, but the line above it can't have lines below it");
        const std::string name = words.next("a word");
        const auto* statement = std::ranges::find(kStatements, name, &Statement::name);
        if (statement == std::end(kStatements)) {
            if (name.starts_with('\t') || name.starts_with("　"))
                words.wrong("indent this line with spaces, not with tabs or full-width spaces");
            std::vector<std::string> others;
            for (const Statement& one : kStatements) others.emplace_back(one.name);
            words.wrong("a line can't begin with '" + name + "'" + did_you_mean(name, others));
        }
        read_statement(script, *statement, words);
    }
    script.local.check();
    script.messages.check_ends();
    check_room(script, map);
    if (brought) {
        *brought = {script.listed, script.cast.standing(),
                    gates_of(script.lines, script.cast, script.local)};
        for (const auto& [name, number] : script.local.people())
            brought->numbers += "person " + std::to_string(number) + " " + name + "\n";
        for (const auto& [name, at] : corners)
            brought->numbers += "room " + std::to_string(at.first) + " " + name + "\nroom-row " +
                                std::to_string(at.second) + " " + name + "\n";
    }
    return script.image();
}

namespace {

/// Returns all content that scripts refer to, as text. If it changes, the scripts are compiled
/// again. It doesn't include prices, for example.
std::string known_things(const fs::path& content) {
    std::string all;
    for (const auto& names : {tables::item_names(content), tables::quest_names(content)})
        for (const std::string& name : names) all += name + "\n";
    for (const auto& [name, number] : scene_things(content))
        all += name + " " + std::to_string(number) + "\n";
    for (const tables::QuestStart& start : tables::story_starts(content)) {
        all += std::to_string(start.quest) + " " + std::to_string(start.mark) + " " +
               std::to_string(start.advice);
        for (const std::string& change : start.changes) all += " " + change;
    }
    for (const tables::QuestEnd& end : tables::quest_ends(content))
        all += "\n" + std::to_string(end.quest) + " " + std::to_string(end.value) + " " +
               std::to_string(end.least);
    for (const int group : tables::group_numbers(content)) all += " " + std::to_string(group);
    const tables::Maps maps = tables::read_maps(content);
    for (const tables::Maps::Map& map : maps.maps) all += "\n" + map.stem;
    for (const tables::Maps::Place& place : maps.places)
        all += "\n" + std::to_string(place.number) + " " + std::to_string(place.map) + place.name;
    for (const std::string& doll :
         tables::names_of(tables::read_entries(content / "data/dolls.txt")))
        all += "\n" + doll;
    return all;
}

/// Returns the scenes that continue after arriving from another map: "@warp PLACE X Y FACING then
/// SCENE".
std::string followed_scenes(const std::vector<fs::path>& scripts) {
    constexpr std::string_view kScene = "scene ", kThen = " then ";
    std::set<std::string> followed;
    std::vector<std::pair<std::string, std::string>> scenes;  // with the script of each
    for (const fs::path& file : scripts) {
        const ScriptLines lines = read_script(read_file(file));
        for (std::size_t at = 0; at < lines.size(); ++at) {
            const std::string& text = lines[at].text;
            if (text.starts_with(kScene))
                scenes.emplace_back(text.substr(kScene.size()),
                                    file.stem().string() + (moves_party(lines, at) ? " on" : ""));
            if (const std::size_t then = text.rfind(kThen); then != text.npos)
                followed.insert(text.substr(then + kThen.size()));
        }
    }
    std::string all;
    for (const auto& [name, script] : scenes)
        if (followed.contains(name)) all += "\n" + script + " " + name;
    return all;
}

/// Returns the scripts by number: "001 …" belongs to map 0, the world map, and 000 is shared by all
/// maps. For a new map without a script, an empty one is created.
std::map<std::string, fs::path> script_files(const fs::path& content) {
    std::map<std::string, fs::path> files;
    const auto& maps = tables::read_maps(content).maps;
    for (std::size_t map = 0; map < maps.size(); ++map) {
        const std::string number = std::to_string(1001 + map).substr(1);
        if (!maps[map].stem.empty()) files[number];
    }
    for (const fs::path& file : files_below(content / "scripts", {".script"}))
        files[file.stem().string().substr(0, 3)] = file;
    return files;
}

/// Fails if two scripts start the same side quest. A new quest may reuse the number of an old one.
/// If the old quest's scenes still exist, they would start the new quest.
void check_quests(const std::vector<fs::path>& scripts) {
    std::map<std::string, fs::path> givers;
    for (const fs::path& file : scripts) {
        for (const ScriptLine& line : read_script(read_file(file))) {
            if (!line.text.starts_with("@flag quest-") || !line.text.ends_with(" 1")) continue;
            const fs::path& giver = givers.try_emplace(line.text, file).first->second;
            if (giver == file) continue;
            throw std::runtime_error(file.string() + ", line " + std::to_string(line.number) +
                                     ": \"" + line.text + "\" is also in " +
                                     giver.filename().string() +
                                     ", but only one script can begin a quest; if an old quest had "
                                     "the same number, delete its scenes");
        }
    }
}

/// Fails if a script belongs to no map, for example because the map was deleted.
void expect_map(const tables::Maps& maps, int map) {
    if (map >= static_cast<int>(maps.maps.size()))
        throw std::runtime_error("this script belongs to map " + std::to_string(map) +
                                 ", which doesn't exist");
}

/// Fails if a person permanently blocks the only path, or if the party can avoid a scene that the
/// story depends on.
void check_passages(const fs::path& content, const tables::Maps& maps, int map, Brought& brought) {
    if (map < 1) return;  // the world map always has enough room
    const std::string& name = maps.maps.at(static_cast<std::size_t>(map)).stem;
    try_ways(content, name, brought.people, brought.gates);
    for (const Standing& one : brought.people) {
        if (one.shuts.empty()) continue;
        throw std::runtime_error("line " + std::to_string(one.line) + ": " + one.name +
                                 " blocks the way to " + one.shuts);
    }
    std::string passed;
    for (const Gate& gate : brought.gates) {
        if (gate.past.empty()) continue;
        passed +=
            (passed.empty() ? "line " : "\nline ") + std::to_string(gate.line) +
            ": the story needs this scene, but the party can get past it at " + gate.past +
            "; make the \"touch\" as wide as the path, or add \"sought\" if the menu sends the "
            "party to this scene";
    }
    if (!passed.empty()) throw std::runtime_error(passed);
}

/// Returns the ground files that a script needs: those of the maps that it leads to or on which it
/// places people.
std::vector<fs::path> ground_of(const fs::path& data, const fs::path& list) {
    std::vector<fs::path> files;
    std::ifstream in(list);
    for (std::string kind, number, name; in >> kind >> number >> name;)
        if (kind == "ground") files.push_back(data / name);
    return files;
}

}  // namespace

std::vector<Job> script_jobs(const Folders& folders) {
    const fs::path from = folders.content / "scripts";
    const std::vector<fs::path> names = files_below(from, {".txt"});
    const std::vector<fs::path> scripts = files_below(from, {".script"});
    check_quests(scripts);
    const std::string things = known_things(folders.content) + followed_scenes(scripts);
    const tables::Maps maps = tables::read_maps(folders.content);
    struct Known {
        std::once_flag read;
        Names names;
    };
    const auto known = std::make_shared<Known>();
    std::vector<Job> jobs;
    for (const auto& [number, file] : script_files(folders.content)) {
        const int map = std::stoi(number) - 1;
        const fs::path to = folders.assets / "data" / ("mstr_" + number + ".bin"),
                       list = folders.assets / "story" / ("names_" + number + ".txt");
        jobs.push_back({file.empty() ? number : file.filename().string(), {}, {to, list}, [=] {
                            std::call_once(known->read, [&] { known->names = read_names(from); });
                            Names names = known->names;
                            names.floors =
                                std::make_shared<Floors>(folders.assets / "data", names.maps);
                            try {
                                expect_map(names.maps, map);
                                Brought brought;
                                const std::string source = file.empty() ? "" : read_file(file);
                                write_file(to, compile_script(source, names, map, &brought));
                                if (map > 0) names.floors->at(map, 0, 0);  // for `check_passages`
                                write_file(list, brought.numbers + names.floors->asked());
                                check_passages(folders.content, names.maps, map, brought);
                            } catch (const std::runtime_error& error) {
                                throw std::runtime_error(file.string() + ", " + error.what());
                            }
                        }});
        if (!file.empty()) jobs.back().inputs.push_back(file);
        std::ranges::copy(names, std::back_inserter(jobs.back().inputs));
        // Scripts are compiled after the maps, because they check whether a path leads to a map and
        // whether people have room.
        jobs.back().stage = 1;
        jobs.back().settings = things;
        jobs.back().found = [=] { return ground_of(folders.assets / "data", list); };
        if (map >= 0 && map < static_cast<int>(maps.maps.size())) {
            const std::string& own = maps.maps[static_cast<std::size_t>(map)].stem;
            std::ranges::copy(files_of_map(folders.content / "maps" / (own + ".map")),
                              std::back_inserter(jobs.back().inputs));
        }
    }
    return jobs;
}

}  // namespace bake
