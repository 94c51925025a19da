#include <algorithm>
#include <iterator>
#include <stdexcept>

#include "tables/tables.h"

namespace tables {

Names names_of(const std::vector<Entry>& entries) {
    Names names;
    for (const Entry& entry : entries) {
        const std::size_t number = entry.id < 0 ? names.size() : static_cast<std::size_t>(entry.id);
        names.resize(std::max(names.size(), number + 1));
        names[number] = entry.name;
    }
    return names;
}

Names item_names(const std::filesystem::path& content) {
    std::vector<Entry> all;
    for (const char* file : {"supplies", "weapons", "armour", "accessories", "key_items"})
        std::ranges::move(read_entries(content / "data" / (std::string(file) + ".txt")),
                          std::back_inserter(all));
    return names_of(all);
}

Names monster_names(const std::filesystem::path& content) {
    return names_of(read_entries(content / "data/monsters.txt"));
}

void write_all(const Folders& folders) {
    using WriteTables = void (*)(const Folders&);
    // `write_monsters` also returns the monsters' stats, which aren't needed here.
    constexpr WriteTables write_monster_tables = [](const Folders& into) { write_monsters(into); };
    // Collect one error for each kind of content, so that a single build shows all of them.
    std::string errors;
    for (const auto write :
         {write_items, write_skills, write_quests, write_people, write_shops, write_groups,
          write_looks, write_members, write_prizes, write_formations, write_missions, write_texts,
          write_sentences, write_maps, write_monster_tables}) {
        try {
            write(folders);
        } catch (const std::runtime_error& error) {
            const std::string message = error.what();  // several kinds may report the same one
            if (errors.find(message) == errors.npos)
                errors += (errors.empty() ? "" : "\n") + message;
        }
    }
    if (!errors.empty()) throw std::runtime_error(errors);
}

}  // namespace tables
