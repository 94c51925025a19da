/*
 * Reads the speakers from scripts/people.txt and writes their shown names to people.cpp. A
 * speaker's number is its position in the file, so inserting or moving an entry renumbers those
 * after it.
 */
#include <algorithm>

#include "tables/cpp_file.h"
#include "tables/tables.h"

// The speakers in scripts.

namespace tables {

std::vector<Speaker> read_speakers(const std::filesystem::path& content) {
    std::vector<Speaker> speakers;
    for (const Entry& entry : read_entries(content / "scripts/people.txt")) {
        const std::size_t number = speakers.size();
        // The first entries must be the party members, in the order of `kMemberNames`; later
        // entries can have other names.
        if (number < kMemberNames.size() && entry.name != kMemberNames[number])
            entry.fail("other files call this party member " + kMemberNames[number] +
                       "; to change only the name that players see, write \"" +
                       kMemberNames[number] + " · shown " + entry.name + "\"");
        Speaker& speaker = speakers.emplace_back();
        speaker.name = entry.name;
        speaker.shown_name = entry.has("shown") ? entry.text("shown") : entry.name;
        speaker.portrait = entry.number("portrait", -1);
        // Any property other than these two is taken as the name of a face, so a misspelt
        // "portrait" becomes a face too.
        for (const Entry::Property& word : entry.properties)
            if (word.name != "portrait" && word.name != "shown")
                speaker.faces[word.name] = entry.number(word.name, 0);
    }
    return speakers;
}

void write_people(const Folders& folders) {
    constexpr std::size_t kMinRows = 205;
    const auto speakers = read_speakers(folders.content);
    CppFile out(folders.generated / "people.cpp", {"data/texts/names.h"});
    out.begin_array("GDAT", "List<std::string_view>", "chr_name_tbl");
    // Fills the table up to 205 rows with empty names; more speakers than that make it longer.
    for (std::size_t i = 0; i < std::max(speakers.size(), kMinRows); ++i)
        out.add_row(literal(i < speakers.size() ? speakers[i].shown_name : ""), std::to_string(i));
    out.end_array();
    out.write();
}

}  // namespace tables
