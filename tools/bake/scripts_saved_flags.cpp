/*
 * Reads the list of saved flags, grouped by script, and compares such a group with the current
 * flags in both directions. The check looks for listed names that no longer exist and throws an
 * error with possible new names. The opposite comparison returns rows for current names that
 * aren't listed yet. Both go by the exact name, not by the number.
 */
#include <algorithm>
#include <stdexcept>

#include "bake/scripts.h"

// The flags that saves contain. `content/scripts/saved_flags.txt` lists them, because their numbers
// must stay the same when a person, a scene or a place gets a new name.

namespace bake {
namespace {

/// Returns the end of a flag's name that stays the same when a person or place is renamed:
/// " once 2" for "少女 once 2", or nothing for "朝".
std::string_view name_suffix(std::string_view name) {
    for (const std::string_view word : {" once ", " until "})
        if (const std::size_t at = name.rfind(word); at != name.npos) return name.substr(at);
    return {};
}

bool is_saved(const SavedFlags& saved, const std::string& name) {
    return std::ranges::find(saved, name, &SavedFlag::name) != saved.end();
}

}  // namespace

std::map<int, SavedFlags> read_saved_flags(const std::filesystem::path& file) {
    std::map<int, SavedFlags> flags_by_map;
    for (const tables::Entry& script : tables::read_entries(file)) {
        const std::string number = script.name.substr(0, 3);
        if (!is_number(number)) script.fail("expected the name of a script, such as 003_runt");
        // The keys start at 0: "003_runt" gives the number 3 and so the key 2. A script without
        // rows still gets an empty list.
        SavedFlags& flags = flags_by_map[std::stoi(number) - 1];
        for (const tables::Entry::Property& row : script.properties) {
            if (!is_number(row.name))
                script.fail("expected a number before the flag, as in \"217 少女 once 1\"",
                            row.line);
            const int flag = std::stoi(row.name);
            // Rows without a name count too, so the number of a deleted flag can't be given to
            // another one.
            if (std::ranges::find(flags, flag, &SavedFlag::number) != flags.end())
                script.fail("the number " + row.name + " is already used", row.line);
            flags.push_back({flag, row.value, row.line});
        }
    }
    return flags_by_map;
}

void check_saved_flags(const SavedFlags& saved, const std::map<std::string, int>& flags) {
    std::string message;
    for (const SavedFlag& lost : saved) {
        if (lost.name.empty() || flags.contains(lost.name)) continue;
        const std::string number = std::to_string(lost.number);
        std::string suggestions;
        for (const auto& [name, id] : flags) {
            // If "少女 once 2" is lost, an unlisted "娘 once 2" is suggested, but "娘 once 1" isn't.
            // Names without such an ending match each other, because both suffixes are empty.
            const bool may_be_new_name =
                !is_saved(saved, name) && name_suffix(name) == name_suffix(lost.name);
            if (may_be_new_name)
                suggestions +=
                    (suggestions.empty() ? ": \"" : " or \"") + number + " " + name + "\"";
        }
        message += (message.empty() ? "" : "\n") + ("\"" + lost.name) +
                   "\" is missing, but saves contain it. If it has a new name, write that in "
                   "content/scripts/saved_flags.txt:" +
                   std::to_string(lost.line) + suggestions +
                   ". If you have deleted it, write only \"" + number + "\" there";
    }
    // The messages are collected first, so that one error reports all lost flags.
    if (!message.empty()) throw std::runtime_error(message);
}

// The rows are sorted by name, like the map, and the result is empty if nothing is missing.
std::string missing_flag_lines(const SavedFlags& saved, const std::map<std::string, int>& flags) {
    std::string lines;
    for (const auto& [name, number] : flags)
        if (!is_saved(saved, name)) lines += "  " + std::to_string(number) + " " + name + "\n";
    return lines;
}

}  // namespace bake
