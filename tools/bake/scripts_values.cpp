/*
 * Parses a table of numbered values and flags, then resolves names and checks writes against it.
 * The constructor sorts each line into either the free ranges or the named rows, and maps each
 * kind and name to its number. read_id turns a name or plain number into an id without looking at
 * owners, so code that writes must also call check_write, which compares the rows' owners with the
 * script of the map. A refused write ends with suggestions drawn from the free ranges.
 */
#include <algorithm>
#include <sstream>

#include "bake/baker.h"
#include "bake/message_commands.h"
#include "bake/scripts.h"
#include "script/writable.h"

// The values and flags of the story: their names, the scripts that write them, and the free
// numbers.

namespace bake {
namespace {

// The first stands in an owner list in place of script numbers, the second in place of a row's
// name.
constexpr std::string_view kAll = "all", kFree = "free";

/// Returns the name of a number in a range: "quest-69" is the first one, and the following names
/// count up.
std::string name_in_range(const StoryValues::Row& row, int number) {
    if (row.first == row.last) return row.name;
    const std::size_t digits = row.name.find_last_not_of("0123456789") + 1;
    // If "quest-69" names 200-202, number 201 gives 69 + 201 - 200, so "quest-70". The name of a
    // range must end in digits, because std::stoi throws without them.
    return row.name.substr(0, digits) +
           std::to_string(std::stoi(row.name.substr(digits)) + number - row.first);
}

/// Reads a line such as "value 118 fern-lamps 004 016: lamps that burn again".
StoryValues::Row read_value_row(const ScriptLine& line) {
    // Without a colon, find returns npos, which is cut to the line's length: the whole line is
    // then read as words and the meaning stays empty.
    const std::size_t colon = std::min(line.text.find(':'), line.text.size());
    WordReader words(line, std::string_view(line.text).substr(0, colon));
    StoryValues::Row row;
    if (words.accept("flag"))
        row.kind = StoryValues::flag;
    else if (!words.accept("value"))
        words.fail("expected \"value NUMBER NAME SCRIPTS: MEANING\" or \"flag …\"");
    const std::string number = words.read_word("a number");
    const std::size_t dash = number.find('-');
    if (!is_number(number.substr(0, dash))) words.fail("expected a number, not '" + number + "'");
    // std::stoi stops at the dash, so "200-202" first sets both ends to 200, and the next line
    // moves the last one to 202.
    row.first = row.last = std::stoi(number);
    if (dash != number.npos) row.last = std::stoi(number.substr(dash + 1));
    row.name = words.read_word("a name");
    while (!words.at_end()) row.owners.push_back(words.read_word("a script"));
    if (row.name != kFree && row.owners.empty())
        words.fail("expected the scripts that write " + row.name +
                   ", such as \"004 016\" or \"all\"");
    // The space after the colon stays in the meaning, so check_write adds only ":" before it.
    if (colon < line.text.size()) row.meaning = line.text.substr(colon + 1);
    return row;
}

bool has_number(const StoryValues::Row& row, StoryValues::Kind kind, int number) {
    return row.kind == kind && row.first <= number && number <= row.last;
}

bool has_owner(const StoryValues::Row& row, std::string_view script) {
    return std::ranges::find(row.owners, script) != row.owners.end();
}

/// Whether two rows can't share a number. Several scripts may use the same number for separate
/// purposes, but a value that all scripts write needs its own number.
bool have_conflict(const StoryValues::Row& row, const StoryValues::Row& second) {
    // Both ends are inclusive: 10-14 and 14-20 overlap at 14. Flags and values are numbered
    // separately, so they never conflict.
    if (row.kind != second.kind || row.last < second.first || second.last < row.first) return false;
    return has_owner(row, kAll) || has_owner(second, kAll) ||
           std::ranges::any_of(row.owners,
                               [&](const std::string& owner) { return has_owner(second, owner); });
}

}  // namespace

StoryValues::StoryValues(std::string_view text) {
    std::istringstream lines{std::string(text)};
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        // Skipped lines count too, so that errors show the real line number.
        ++number;
        if (line.empty() || line[0] == '#') continue;
        const ScriptLine source{number, 0, line};
        const Row row = read_value_row(source);
        // Free rows get no names and no conflict check, so many rows can share this name.
        if (row.name == kFree) {
            free_.push_back(row);
            continue;
        }
        for (int id = row.first; id <= row.last; ++id) {
            if (!names_.emplace(std::pair(row.kind, name_in_range(row, id)), id).second)
                script_error(source, "the name " + row.name + " is already used");
        }
        // The search has to come before the row is added, or the row would conflict with itself.
        const auto taken = std::ranges::find_if(
            rows_, [&](const Row& other) { return have_conflict(row, other); });
        if (taken != rows_.end())
            script_error(source, row.name + " has the same number as " + taken->name);
        rows_.push_back(row);
    }
}

std::optional<int> StoryValues::find(Kind kind, std::string_view name) const {
    const auto found = names_.find({kind, std::string(name)});
    return found == names_.end() ? std::nullopt : std::optional(found->second);
}

int StoryValues::read_id(WordReader& words, Kind kind) const {
    if (const auto number = find(kind, words.peek())) {
        words.read_word("a name");
        return *number;
    }
    const std::string name(words.peek());
    // A plain number is accepted even if no row lists it; check_write rejects that for map
    // scripts.
    if (is_number(name)) return words.read_number();
    std::vector<std::string> options;
    for (const auto& [key, number] : names_)
        if (key.first == kind) options.push_back(key.second);
    words.fail((kind == flag ? "there is no flag '" : "there is no value '") + name + "'" +
               did_you_mean(name, options) + " (new ones need a line in values.txt)");
}

std::string StoryValues::free_numbers_hint(Kind kind) const {
    constexpr int kMaxListed = 5;
    std::string text;
    int listed = 0;
    for (const Row& range : free_) {
        if (range.kind != kind) continue;
        for (int id = range.first; id <= range.last && listed < kMaxListed; ++id) {
            // Named rows are subtracted here, so a free range may stay as it is when one of its
            // numbers gets a name. With 10-20 free and 10 and 12 named, the hint is 11, 13, 14,
            // 15, 16.
            const bool is_taken = std::ranges::any_of(
                rows_, [&](const Row& row) { return has_number(row, kind, id); });
            if (is_taken) continue;
            text += (listed > 0 ? ", " : "") + std::to_string(id);
            ++listed;
        }
    }
    return "; free numbers: " + text;
}

void StoryValues::check_write(const WordReader& words, Kind kind, int number, int map) const {
    const std::string description = (kind == flag ? "flag " : "value ") + std::to_string(number);
    const bool is_writable = kind == flag ? seirinki::scripts_may_write_flag(number)
                                          : seirinki::scripts_may_write_value(number);
    // This applies to every caller, while the owners below matter only for a map's script, which a
    // negative map skips.
    if (!is_writable) words.fail("scripts can't change " + description + free_numbers_hint(kind));
    const bool is_map_script = map >= 0;
    if (!is_map_script) return;
    // Map 3 belongs to script "004".
    const std::string script = zero_padded(map + 1, 3);  // as in its file name
    const Row* row_of_others = nullptr;
    for (const Row& row : rows_) {
        if (!has_number(row, kind, number)) continue;
        if (has_owner(row, kAll) || has_owner(row, script)) return;
        // Keep looking, since separate scripts can have their own rows for the same number. If
        // none fits, the error describes the last one found.
        row_of_others = &row;
    }
    if (!row_of_others)
        words.fail(description + " has no name yet: add \"" + description + " NAME " + script +
                   ": MEANING\" to values.txt" + free_numbers_hint(kind));
    std::string owners;
    for (const std::string& owner : row_of_others->owners) owners += " " + owner;
    words.fail(description + " is already used by script" + owners + " (" + row_of_others->name +
               ":" + row_of_others->meaning + "); add " + script +
               " to its line in values.txt, or use another" + free_numbers_hint(kind));
}

}  // namespace bake
