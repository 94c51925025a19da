#include "bake/scripts.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>

#include "bake/baker.h"

namespace bake {
namespace {

/// Labels that all scripts share. A map's own tables take the place of the common ones.
enum Label : unsigned char { kProgram, kCharacters, kKinds, kMessages, kShared, kEvents, kEnd };

constexpr char kTableEnds = '\xfe';

std::string label(int number) { return {'\xff', '\xfc', static_cast<char>(number)}; }

std::string word(int number) { return {static_cast<char>(number), static_cast<char>(number >> 8)}; }

std::string table(Label name, const std::string& entries) {
    return entries.empty() ? "" : label(name) + entries + kTableEnds;
}

/// A script while it is read.
struct Script {
    const Names& names;
    const ScriptLines lines;
    std::size_t next = 0;  ///< line
    std::string program{}, events{};
    People people{};
    Cast cast{names, people};
    MessageWriter messages{names, people}, shared{names, people};

    std::string image();
};

std::string Script::image() {
    std::string bytes = program;
    if (!program.empty()) {
        // Maps without tables of their own use these.
        cast.add_party();
        bytes += label(kKinds) + kTableEnds + label(kEvents) + label(kMessages);
    }
    bytes += table(kCharacters, cast.characters());
    bytes += table(kKinds, cast.kinds());
    if (!events.empty()) bytes += label(kEvents) + events;
    if (!messages.bytes().empty()) bytes += label(kMessages) + messages.bytes();
    if (!shared.bytes().empty()) bytes += label(kShared) + shared.bytes();
    return bytes + label(kEnd) + std::string(2, '\0');
}

/// "talk NAME …": several people may share what they say.
void talk(Script& script, Words& words) {
    std::vector<int> people;
    const std::string first(words.peek());
    do people.push_back(script.messages.character(words));
    while (!words.done());
    script.cast.let_talk(people);
    script.messages.section(people, script.lines, script.next, first);
}

/// A place without a picture that says something.
void speak(Script& script, int place) {
    script.cast.let_talk({place});
    script.messages.section({place}, script.lines, script.next);
}
void touch(Script& script, Words& words) { speak(script, script.cast.add_touch(words)); }
void look(Script& script, Words& words) { speak(script, script.cast.add_look(words)); }

/// "event N when …": begins by itself, once.
void event(Script& script, Words& words) {
    constexpr int kFirstSection = 10'000, kRecordEnds = 0xa5a5;
    const int number = words.number("the number of the event");
    script.events += word(number);
    if (words.take("when")) {
        for (const Condition& condition : read_conditions(words, script.names))
            script.events += for_events(condition);
    }
    words.end();
    script.events += word(kRecordEnds);
    script.messages.section({kFirstSection + number}, script.lines, script.next);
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
    {"person", person},     {"way", way},       {"talk", talk},
    {"touch", touch},       {"look", look},     {"event", event},
    {"vehicles", vehicles}, {"shared", shared}, {"program", program},
};

}  // namespace

std::string compile_script(std::string_view source, const Names& names) {
    Script script{names, read_script(source)};
    while (script.next < script.lines.size()) {
        const ScriptLine& line = script.lines[script.next++];
        if (line.text.empty()) continue;
        Words words(line);
        if (line.indent > 0) words.wrong("this line belongs to nothing; is it indented too far?");
        const std::string name = words.next("a word");
        const auto* statement = std::ranges::find(kStatements, name, &Statement::name);
        if (statement == std::end(kStatements)) {
            std::vector<std::string> known;
            for (const Statement& one : kStatements) known.emplace_back(one.name);
            words.wrong("'" + name + "' begins nothing" + did_you_mean(name, known));
        }
        statement->read(script, words);
    }
    return script.image();
}

std::vector<Job> script_jobs(const Folders& folders) {
    const fs::path from = folders.content / "scripts";
    const std::vector<fs::path> names = files_below(from, {".txt"});
    std::vector<Job> jobs;
    for (const fs::path& file : files_below(from, {".script"})) {
        // "001 …" belongs to map 0, the world.
        const fs::path to =
            folders.assets / "data" / ("mstr_" + file.stem().string().substr(0, 3) + ".bin");
        jobs.push_back({file.filename().string(), {file}, {to}, [=] {
                            const Names known = read_names(from);
                            try {
                                write_file(to, compile_script(read_file(file), known));
                            } catch (const std::runtime_error& error) {
                                throw std::runtime_error(file.string() + ", " + error.what());
                            }
                        }});
        std::ranges::copy(names, std::back_inserter(jobs.back().inputs));
    }
    return jobs;
}

}  // namespace bake
