#include <algorithm>

#include "tables/cpp_file.h"
#include "tables/tables.h"

// The speakers in scripts.

namespace tables {

std::vector<Speaker> read_speakers(const std::filesystem::path& content) {
    std::vector<Speaker> speakers;
    for (const Entry& entry : read_entries(content / "scripts/people.txt")) {
        Speaker& speaker = speakers.emplace_back(Speaker{entry.name, {}, {}});
        speaker.portrait = entry.number("portrait", -1);
        for (const Entry::Word& word : entry.words)
            if (word.name != "portrait") speaker.faces[word.name] = entry.number(word.name, 0);
    }
    return speakers;
}

void write_people(const Folders& folders) {
    constexpr std::size_t kRoom = 205;
    const auto speakers = read_speakers(folders.content);
    CppFile out(folders.made / "people.cpp", {"data/texts/names.h"});
    out.begin("GDAT", "List<std::string_view>", "chr_name_tbl");
    for (std::size_t i = 0; i < std::max(speakers.size(), kRoom); ++i)
        out.add(literal(i < speakers.size() ? speakers[i].name : ""), std::to_string(i));
    out.end();
    out.write();
}

}  // namespace tables
