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

/// Returns the number of placeholders in a sentence, such as "{0}" and "{1}", or -1 if a number is
/// missing.
int placeholder_count(const std::string& sentence) {
    int count = 0;
    for (int index = 0; index < 10; ++index) {
        if (sentence.find("{" + std::to_string(index) + "}") == sentence.npos) continue;
        if (index != count++) return -1;
    }
    return count;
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

    CppFile out(folders.generated / "messages.cpp", headers);
    std::map<std::string, std::string> defined_at;  // where each name is first defined
    fs::create_directories(folders.generated / "messages");
    for (const fs::path& file : files) {
        std::string header =
            "#pragma once\n\n#include \"common/sentence.h\"\n\nnamespace seirinki::message {\n\n";
        std::ifstream text(file);
        int number = 0;
        for (std::string line; std::getline(text, line);) {
            ++number;
            if (line.empty() || line[0] == '#') continue;
            const std::string location = file.filename().string() + ":" + std::to_string(number);
            const auto fail = [&](const std::string& what) {
                throw std::runtime_error(location + ": " + what);
            };
            const std::size_t end = std::min(line.find_first_not_of(kNameCharacters), line.size());
            const std::size_t begin = line.find_first_not_of(' ', end);
            const std::string name = line.substr(0, end);
            if (end == 0 || (end < line.size() && line[end] != ' '))
                fail(
                    "this line must begin with the name of the sentence: no_room  "
                    "もう持ちきれません。");
            if (begin == line.npos) fail(name + " has no text");
            const auto [existing, is_new] = defined_at.emplace(name, location);
            if (!is_new) fail("the name " + name + " is already used in " + existing->second);
            const std::string sentence = with_line_breaks(line.substr(begin));
            const int placeholders = placeholder_count(sentence);
            if (placeholders < 0)
                fail("the placeholders of " + name +
                     " must be numbered {0}, {1}, {2}, without a gap");
            const std::string type = "Sentence<" + std::to_string(placeholders) + ">";
            header += "extern const " + (placeholders ? type + " " : "char* const ") + name + ";\n";
            out.add_text("message", placeholders ? type : "const char*", name, sentence);
        }
        write_if_changed(folders.generated / "messages" / (file.stem().string() + ".h"),
                         header + "\n}  // namespace seirinki::message\n");
    }
    out.write();
}

}  // namespace tables
