#include <algorithm>
#include <fstream>
#include <map>
#include <stdexcept>

#include "tables/cpp_file.h"
#include "tables/tables.h"

// The sentences that the game shows, one per line. The code refers to them by name:
// message::no_room_for_weapons.

namespace tables {

namespace fs = std::filesystem;

namespace {

constexpr const char* kNameCharacters = "abcdefghijklmnopqrstuvwxyz0123456789_";

/// Returns how many texts a call such as "(name, count(items, 2))" passes.
int argument_count(std::string_view call) {
    int depth = 0, count = 1;
    for (const char c : call) {
        if (c == '(' || c == '{') ++depth;
        if (c == ',' && depth == 1) ++count;
        if (c == ')' || c == '}') --depth;
        if (depth == 0) break;
    }
    return count;
}

/// Returns how many texts the code inserts into each sentence, such as 1 for
/// `message::worn_by(name)`. Sentences that the code doesn't call directly are missing.
std::map<std::string, int> inserted_text_counts(const fs::path& code) {
    constexpr std::string_view kNamespace = "message::";
    std::map<std::string, int> counts;
    if (code.empty()) return counts;
    for (const fs::directory_entry& file : fs::recursive_directory_iterator(code)) {
        if (file.path().extension() != ".cpp") continue;
        std::ifstream in(file.path());
        const std::string text{std::istreambuf_iterator<char>(in), {}};
        std::size_t at = text.find(kNamespace);
        while (at != text.npos) {
            const std::size_t begin = at + kNamespace.size();
            const std::size_t end =
                std::min(text.find_first_not_of(kNameCharacters, begin), text.size());
            if (text[end] == '(')
                counts[text.substr(begin, end - begin)] =
                    argument_count(std::string_view(text).substr(end));
            at = text.find(kNamespace, begin);
        }
    }
    return counts;
}

/// Returns the number of placeholders in a sentence, such as "{0}" and "{1}", or -1 if a number is
/// missing.
int placeholder_count(const std::string& sentence) {
    int count = 0;
    for (int index = 0; index < 10; ++index) {
        if (sentence.find("{" + std::to_string(index) + "}") == sentence.npos) continue;
        if (index != count) return -1;
        ++count;
    }
    return count;
}

[[noreturn]] void fail_at(const std::string& location, const std::string& what) {
    throw std::runtime_error(location + ": " + what);
}

struct NamedSentence {
    std::string name, text;
};

/// Splits a line such as "no_room  もう持ちきれません。". `location` is its file and number.
NamedSentence read_sentence(const std::string& line, const std::string& location) {
    const std::size_t end = std::min(line.find_first_not_of(kNameCharacters), line.size());
    const std::size_t begin = line.find_first_not_of(' ', end);
    const std::string name = line.substr(0, end);
    if (end == 0 || (end < line.size() && line[end] != ' '))
        fail_at(location,
                "this line must begin with the name of the sentence: no_room  "
                "もう持ちきれません。");
    if (begin == line.npos) fail_at(location, name + " has no text");
    return {name, with_line_breaks(line.substr(begin))};
}

/// Fails if a sentence has more or fewer placeholders than the code inserts texts. Returns their
/// number.
int checked_placeholder_count(const NamedSentence& sentence, const std::string& location,
                              const std::map<std::string, int>& inserted_counts) {
    const int placeholders = placeholder_count(sentence.text);
    if (placeholders < 0)
        fail_at(location, "the placeholders of " + sentence.name +
                              " must be numbered {0}, {1}, {2}, without a gap");
    const auto inserted = inserted_counts.find(sentence.name);
    const int expected = inserted == inserted_counts.end() ? placeholders : inserted->second;
    if (placeholders < expected)
        fail_at(location, "write {" + std::to_string(placeholders) + "} in the text of " +
                              sentence.name + ", where the game inserts a name or number");
    if (placeholders > expected)
        fail_at(location, "remove {" + std::to_string(expected) + "} from the text of " +
                              sentence.name + ", because the game inserts nothing there");
    return placeholders;
}

/// Writes the sentences of a file. Returns their declarations. `defined_at` contains the location
/// of every sentence so far, because each name may exist only once.
std::string write_sentence_file(CppFile& out, const fs::path& file,
                                const std::map<std::string, int>& inserted_counts,
                                std::map<std::string, std::string>& defined_at) {
    std::string declarations;
    std::ifstream text(file);
    int number = 0;
    for (std::string line; std::getline(text, line);) {
        ++number;
        if (line.empty() || line[0] == '#') continue;
        const std::string location = file.filename().string() + ":" + std::to_string(number);
        const NamedSentence sentence = read_sentence(line, location);
        const auto [existing, is_new] = defined_at.emplace(sentence.name, location);
        if (!is_new)
            fail_at(location,
                    "the name " + sentence.name + " is already used in " + existing->second);
        const int placeholders = checked_placeholder_count(sentence, location, inserted_counts);
        const std::string type = "Sentence<" + std::to_string(placeholders) + ">";
        declarations +=
            "extern const " + (placeholders ? type + " " : "char* const ") + sentence.name + ";\n";
        out.add_text("message", placeholders ? type : "const char*", sentence.name, sentence.text);
    }
    return declarations;
}

}  // namespace

void write_sentences(const Folders& folders) {
    std::vector<fs::path> files;
    for (const fs::directory_entry& file :
         fs::directory_iterator(folders.content / "texts/messages"))
        if (file.path().extension() == ".txt") files.push_back(file.path());
    std::ranges::sort(files);
    std::vector<std::string> headers;
    for (const fs::path& file : files) headers.push_back("messages/" + file.stem().string() + ".h");

    const std::map<std::string, int> inserted_counts = inserted_text_counts(folders.code);
    CppFile out(folders.generated / "messages.cpp", headers);
    std::map<std::string, std::string> defined_at;
    fs::create_directories(folders.generated / "messages");
    for (const fs::path& file : files) {
        write_if_changed(
            folders.generated / "messages" / (file.stem().string() + ".h"),
            "#pragma once\n\n#include \"common/sentence.h\"\n\nnamespace seirinki::message {\n\n" +
                write_sentence_file(out, file, inserted_counts, defined_at) +
                "\n}  // namespace seirinki::message\n");
    }
    out.write();
}

}  // namespace tables
