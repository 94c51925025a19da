#include "bake/scripts.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "bake/baker.h"

namespace bake {
namespace {

/// Labels that all scripts share. A map's own tables take the place of the common ones.
enum Label : unsigned char { kProgram, kCharacters, kKinds, kMessages, kShared, kEvents, kEnd };

std::string label(int number) { return {'\xff', '\xfc', static_cast<char>(number)}; }

std::string word(int number) { return {static_cast<char>(number), static_cast<char>(number >> 8)}; }

int to_number(const ScriptLine& line, const std::string& text) {
    std::size_t end = 0;
    int number = 0;
    try {
        number = std::stoi(text, &end, 0);
    } catch (const std::exception&) {
    }
    if (end != text.size() || text.empty()) script_error(line, "'" + text + "' is no number");
    return number;
}

/// Codes of comparisons in event tables; variables first.
struct Comparison {
    std::string_view sign;
    int variable, flag;
    int event;  ///< in the table of automatic events, 0 for none
};
constexpr Comparison kComparisons[] = {
    {"=", 247, 241, 0x0400}, {"!=", 246, 240, 0},      {"<", 248, 242, 0},
    {">", 249, 243, 0},      {"<=", 250, 244, 0x0800}, {">=", 251, 245, 0x0200},
};

const Comparison& comparison_of(const ScriptLine& line, const ScriptCondition& condition) {
    const auto* found = std::ranges::find(kComparisons, condition.comparison, &Comparison::sign);
    if (found == std::end(kComparisons)) script_error(line, "unknown comparison");
    return *found;
}

/// Conditions behind an entry's head.
std::string codes(const ScriptLine& line, const std::vector<ScriptCondition>& conditions) {
    std::string bytes;
    for (const ScriptCondition& condition : conditions) {
        if (condition.element > 255 || condition.number < 0 || condition.number > 255)
            script_error(line, "tables of people only know numbers up to 255");
        const Comparison& comparison = comparison_of(line, condition);
        bytes += static_cast<char>(condition.flag ? comparison.flag : comparison.variable);
        bytes += static_cast<char>(condition.element);
        bytes += static_cast<char>(condition.number);
    }
    return bytes;
}

/// The tables of a map while its script is read.
struct MapScript {
    std::string characters, kinds, events, program;
    People people;
    MessageWriter messages, shared;
    int next_character = 0;

    explicit MapScript(const Cast& cast) : messages(cast, people), shared(cast, people) {}
};

constexpr char kEntryEnds = '\xff', kTableEnds = '\xfe', kWayBegins = '\xe0';
constexpr std::array<std::string_view, 4> kFacings{"right", "up", "left", "down"};

int to_facing(const ScriptLine& line, const std::string& word) {
    const auto* found = std::ranges::find(kFacings, word);
    if (found == kFacings.end()) script_error(line, "unknown direction");
    return static_cast<int>(found - kFacings.begin());
}

/// A character's head: 20 bytes, of which the first ends the entry before it.
std::string character_head(int image, int facing, int type, int movement, int x, int y) {
    std::string head(20, '\0');
    head[0] = kEntryEnds;
    head[1] = static_cast<char>(image);
    head[2] = static_cast<char>(facing);
    head[3] = static_cast<char>(type << 4 | movement);
    head.replace(4, 2, word(x));
    head.replace(6, 2, word(y));
    head[9] = head[10] = 1;
    head[17] = '\xff';
    return head;
}

/// The party and the place that warps take are on every map.
constexpr int kPlaceholder = 13;
void add_party(MapScript& script) {
    script.characters += character_head(1, 3, 0, 1, 0, 0);
    script.characters += character_head(0, 3, kPlaceholder, 0, 0, 0);
    script.next_character = 2;
}

/// "vehicles": the ship and the airship, wherever they were left. Before all people.
void read_vehicles(MapScript& script, const ScriptLine& line) {
    constexpr int kShip = 41, kAirship = 42, kLiesFlat = 2, kBoardShip = 26, kTarget = 237;
    if (script.next_character != 0) script_error(line, "vehicles come first");
    const auto when_parked = [&](int flag) { return codes(line, {{true, flag, "=", 1}}); };
    script.characters += character_head(1, 3, 0, 1, 0, 0);
    script.characters += character_head(kShip, 3, 0, 1, 0, 0) + when_parked(54);
    script.characters += character_head(kAirship, 3, kLiesFlat, 1, 0, 0) + when_parked(58);
    script.characters += character_head(0, 3, kPlaceholder, 0, 0, 0);
    script.kinds += {kEntryEnds, static_cast<char>(kBoardShip), static_cast<char>(kTarget), 1};
    script.next_character = 4;
}

/// "person NAME at X Y looks N [faces down] [walks] [when …]"
void read_person(MapScript& script, const ScriptLine& line, const std::vector<std::string>& words) {
    if (words.size() < 7 || words[2] != "at" || words[5] != "looks")
        script_error(line, "person NAME at X Y looks N");
    if (script.next_character == 0) add_party(script);
    int facing = 3, movement = 1;
    std::size_t at = 7;
    if (at + 1 < words.size() && words[at] == "faces") {
        facing = to_facing(line, words[at + 1]);
        at += 2;
    }
    if (at < words.size() && words[at] == "walks") {
        movement = 2;
        ++at;
    }
    if (at < words.size() && words[at] != "when") script_error(line, "'" + words[at] + "'?");
    script.people[words[1]] = script.next_character++;
    script.characters += character_head(to_number(line, words[6]), facing, 0, movement,
                                        to_number(line, words[3]), to_number(line, words[4]));
    if (at < words.size()) script.characters += codes(line, read_conditions(line, words, at + 1));
}

/// "way X Y WIDTH HEIGHT to MAP X Y FACING [name N] [point N] [when …]": leads to another map.
void read_way(MapScript& script, const ScriptLine& line, const std::vector<std::string>& words) {
    if (words.size() < 10 || words[5] != "to")
        script_error(line, "way X Y WIDTH HEIGHT to MAP X Y FACING");
    if (script.next_character == 0) add_party(script);
    const auto number = [&](std::size_t at) { return to_number(line, words[at]); };
    const int facing = to_facing(line, words[9]);
    std::string way(20, '\0');
    way[0] = kWayBegins;
    way[2] = static_cast<char>(facing);
    way[3] = '\xd0';
    way.replace(4, 2, word(number(1)));
    way.replace(6, 2, word(number(2)));
    way[8] = static_cast<char>(number(3));
    way[9] = static_cast<char>(number(4));
    way.replace(10, 2, word(number(7)));
    way.replace(12, 2, word(number(8)));
    way[14] = static_cast<char>(facing);
    way[15] = static_cast<char>(4 * number(6));  // a map and its part share a number
    std::size_t at = 10;
    const auto option = [&](std::string_view name, char& byte) {
        if (at + 1 >= words.size() || words[at] != name) return;
        byte = static_cast<char>(number(at + 1) + 1);
        at += 2;
    };
    option("name", way[18]);
    option("point", way[19]);
    if (at < words.size() && words[at] != "when") script_error(line, "'" + words[at] + "'?");
    script.characters += way;
    if (at < words.size()) script.characters += codes(line, read_conditions(line, words, at + 1));
}

/// "talk NAME": speaking to somebody shows the section with their number.
int begin_talk(MapScript& script, const ScriptLine& line, const std::vector<std::string>& words) {
    constexpr int kTalk = 4, kTarget = 237;
    const auto person = words.size() == 2 ? script.people.find(words[1]) : script.people.end();
    if (person == script.people.end()) script_error(line, "talk to a person of this map");
    script.kinds += {kEntryEnds, static_cast<char>(kTalk), static_cast<char>(kTarget),
                     static_cast<char>(person->second)};
    return person->second;
}

/// "event N when …": begins by itself, once.
int begin_event(MapScript& script, const ScriptLine& line, const std::vector<std::string>& words) {
    constexpr int kFirstSection = 10'000, kRecordEnds = 0xa5a5, kFlagOff = 0x1000, kFlagOn = 0x2000;
    if (words.size() < 2) script_error(line, "event NUMBER [when …]");
    const int number = to_number(line, words[1]);
    script.events += word(number);
    if (words.size() > 3) {
        for (const ScriptCondition& condition : read_conditions(line, words, 3)) {
            if (condition.flag) {
                script.events +=
                    word(condition.number ? kFlagOn : kFlagOff) + word(condition.element);
                continue;
            }
            const int code = comparison_of(line, condition).event;
            if (code == 0) script_error(line, "events know =, <= and >=");
            script.events += word(code) + word(condition.element) + word(condition.number);
        }
    }
    script.events += word(kRecordEnds);
    return kFirstSection + number;
}

std::string table(Label name, const std::string& entries) {
    return entries.empty() ? "" : label(name) + entries + kTableEnds;
}

/// The first entry's head has its own end code in front; after the last one the table ends.
std::string joined(MapScript& script) {
    if (!script.program.empty()) {
        // Maps without tables of their own use these.
        add_party(script);
        script.program += label(kKinds) + kTableEnds + label(kEvents) + label(kMessages);
    }
    std::string image = script.program;
    image += table(kCharacters, script.characters);
    image += table(kKinds, script.kinds);
    if (!script.events.empty()) image += label(kEvents) + script.events;
    if (!script.messages.bytes().empty()) image += label(kMessages) + script.messages.bytes();
    if (!script.shared.bytes().empty()) image += label(kShared) + script.shared.bytes();
    return image + label(kEnd) + std::string(2, '\0');
}

}  // namespace

void script_error(const ScriptLine& line, const std::string& what) {
    throw std::runtime_error("line " + std::to_string(line.number) + ": " + what);
}

ScriptLines read_script(std::string_view source) {
    ScriptLines lines;
    for (int number = 1; !source.empty(); ++number) {
        const std::size_t end = std::min(source.find('\n'), source.size());
        std::string_view text = source.substr(0, end);
        source.remove_prefix(std::min(end + 1, source.size()));
        const std::size_t indent = std::min(text.find_first_not_of(' '), text.size());
        text.remove_prefix(indent);
        if (text.starts_with('#')) continue;
        text = text.substr(0, text.find_last_not_of(" \r") + 1);
        lines.push_back({number, static_cast<int>(indent), std::string(text)});
    }
    return lines;
}

std::vector<std::string> words_of(std::string_view text) {
    std::vector<std::string> words;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find(' '), text.size());
        if (end > 0) words.emplace_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return words;
}

Cast read_cast(std::string_view source) {
    Cast cast;
    for (const ScriptLine& line : read_script(source)) {
        const std::vector<std::string> words = words_of(line.text);
        if (words.empty()) continue;
        if (words.size() < 2) script_error(line, "NAME, its number and a portrait");
        cast[words[0]] = {to_number(line, words[1]),
                          words.size() > 2 ? to_number(line, words[2]) : 0};
    }
    return cast;
}

std::vector<ScriptCondition> read_conditions(const ScriptLine& line,
                                             const std::vector<std::string>& words,
                                             std::size_t from) {
    std::vector<ScriptCondition> conditions;
    for (std::size_t i = from;; i += 5) {
        const bool known = i + 3 < words.size() && (words[i] == "flag" || words[i] == "value");
        if (!known) script_error(line, "conditions are: flag 60 = 1 and value 2 >= 30");
        conditions.push_back({words[i] == "flag", to_number(line, words[i + 1]), words[i + 2],
                              to_number(line, words[i + 3])});
        if (i + 4 >= words.size()) return conditions;
        if (words[i + 4] != "and") script_error(line, "'and' between conditions");
    }
}

std::string compile_script(std::string_view source, const Cast& cast) {
    const ScriptLines lines = read_script(source);
    MapScript script(cast);
    for (std::size_t i = 0; i < lines.size();) {
        const ScriptLine& line = lines[i];
        const std::vector<std::string> words = words_of(line.text);
        ++i;
        if (words.empty()) continue;
        if (line.indent > 0) script_error(line, "belongs to nothing");
        if (words[0] == "program")
            script.program = label(kProgram) + assemble(lines, i);
        else if (words[0] == "person")
            read_person(script, line, words);
        else if (words[0] == "vehicles")
            read_vehicles(script, line);
        else if (words[0] == "way")
            read_way(script, line, words);
        else if (words[0] == "talk")
            script.messages.section(begin_talk(script, line, words), lines, i);
        else if (words[0] == "event")
            script.messages.section(begin_event(script, line, words), lines, i);
        else if (words[0] == "shared" && words.size() == 2)
            script.shared.section(to_number(line, words[1]), lines, i);
        else
            script_error(line, "person, vehicles, way, talk, event, shared or program");
    }
    return joined(script);
}

std::vector<Job> script_jobs(const Folders& folders) {
    const fs::path from = folders.content / "scripts", people = from / "people.txt";
    std::vector<Job> jobs;
    for (const fs::path& file : files_below(from, {".script"})) {
        // "001 …" belongs to map 0, the world.
        const fs::path to =
            folders.assets / "data" / ("mstr_" + file.stem().string().substr(0, 3) + ".bin");
        jobs.push_back(
            {file.filename().string(), {file, people}, {to}, [=] {
                 try {
                     write_file(to, compile_script(read_file(file), read_cast(read_file(people))));
                 } catch (const std::runtime_error& error) {
                     throw std::runtime_error(file.string() + ", " + error.what());
                 }
             }});
        jobs.back().code =
            code_files({"scripts.cpp", "scripts_messages.cpp", "scripts_program.cpp"});
    }
    return jobs;
}

}  // namespace bake
