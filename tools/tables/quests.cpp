/*
 * Generates quests.cpp from the story, the side quests and the advice, and supplies quest names,
 * starts and ends to other code. Small parsers turn the words of an entry into the fields of a
 * row, and the `write_` functions collect these rows into arrays. Some arrays follow the quests'
 * numbers and others the order of quests.txt, so each writer depends on which list `write_quests`
 * gives it. Reading a property also marks it as known, so `check_quests` has to run after the
 * writers.
 */
#include <algorithm>
#include <array>
#include <optional>

#include "common/text.h"
#include "data/texts/quests.h"
#include "tables/cpp_file.h"
#include "tables/tables.h"

// Quests of the story and side quests: their texts in the book, their rewards and the places of
// their clients. Scripts determine when they begin and end.

namespace tables {
namespace {

constexpr int kFirstSideQuest = 69, kNameCount = 166;
/// From this number on, `quest_name_tbl` contains the side quests a second time, in a different
/// order. These names are never shown.
constexpr int kSecondListStart = 130;
// Each number from 69 to 97 occurs once, which makes 29 names. They fill rows 130 to 158 of
// `quest_name_tbl`.
constexpr std::array kSecondOrder{69, 70, 77, 81, 71, 78, 86, 72, 73, 75, 74, 80, 89, 76, 79,
                                  83, 84, 82, 91, 85, 90, 87, 88, 92, 93, 94, 95, 96, 97};
// The position of a word is the number that `warp_row` writes, so "right" is 0 and "down" is 3.
// Reordering the words would turn the party in a different direction.
const Names kFacings{"right", "up", "left", "down"};
// The speaker's name before the colon of an advice, and the number written for it in the first
// field of the row.
const std::map<std::string, int> kFaces{
    {"タミー", 188}, {"フォルク", 189}, {"ラウル", 190}, {"ミレア", 191}, {"エルネ", 192}};

/// Returns the name of a quest. Daily hunts and quests after the end of the story have none.
std::string name_of(const Entry& quest) { return quest.name == "-" ? "" : quest.name; }

namespace reward_kind {
// These numbers are written to the first field of a reward, so they must stay as the game expects
// them.
enum { item = 2, gold = 3, hunt_points = 15 };
}

// The meaning of the second and third field depends on the kind: "500 gold" gives {3, 500, 1},
// with the amount in the second field, and "hunt 5 20" gives {15, 5, 20}. Anything else is read as
// an item and its count.
seirinki::QuestReward read_reward(const Entry& quest, const Names& items) {
    const std::string text = quest.text("pays");
    if (text.ends_with(" gold"))
        return {reward_kind::gold, match_numbers(quest, text, "N gold")[0], 1};
    if (text.starts_with("hunt ")) {
        const auto numbers = match_numbers(quest, text, "hunt N N");
        return {reward_kind::hunt_points, numbers[0], numbers[1]};
    }
    const auto [item, count] = read_quantity(quest, text, items);
    return {reward_kind::item, item, count};
}

// For an item, `value` is its index in `items` and `count` the number of copies; for gold, `value`
// is the amount itself.
std::string reward_text(const Entry& quest, const Names& items) {
    const auto [kind, value, count] = read_reward(quest, items);
    if (kind == reward_kind::item)
        return items[static_cast<std::size_t>(value)] + "×" + seirinki::full_width(count);
    return seirinki::full_width(value) + "ＧＯＬＤ";
}

/// Returns a condition for completing a quest: "value 130 >= 3", "flag 560 >= 1" or "item
/// ヒールドロップ >= 10".
std::string completion_condition(const Entry& quest, const std::string& text, const Names& items) {
    // The order matters, because the numbers 0, 1 and 2 are written to the table. "flag 560 >= 1"
    // becomes {0, 560, 1} and "value 130 >= 3" becomes {1, 130, 3}.
    enum Type { kFlagType, kValueType, kItemType };
    constexpr std::string_view kItemWord = "item ", kSign = " >= ";
    if (text.starts_with(kItemWord)) {
        // The name is whatever stands between "item " and " >= ", so it can contain spaces. The
        // position is checked before it is used to cut the text.
        const auto name_end = text.find(kSign);
        if (name_end == text.npos)
            quest.fail("expected \"item NAME >= N\" after \"done\", not \"" + text + "\"");
        const std::string name = text.substr(kItemWord.size(), name_end - kItemWord.size()),
                          count = text.substr(name_end + kSign.size());
        return braced_list({kItemType, id_of(quest, name, items), to_number(quest, count)});
    }
    const bool is_value = text.starts_with("value ");
    const auto numbers = match_numbers(quest, text, is_value ? "value N >= N" : "flag N >= N");
    return braced_list({is_value ? kValueType : kFlagType, numbers[0], numbers[1]});
}

std::string completion_conditions(const Entry& quest, const Names& items) {
    std::string row;
    // The first condition opens the outer brace and the others follow after a comma: "flag 560 >=
    // 1, value 130 >= 3" becomes {{0, 560, 1}, {1, 130, 3}}.
    for (const std::string& condition : quest.comma_separated("done"))
        row += (row.empty() ? "{" : ", ") + completion_condition(quest, condition, items);
    return row + "}";
}

/// Returns the condition for showing a quest's marker on the map: "flag 560", "no flag 560", "item
/// ヒールドロップ 3", or a comparison such as "1 >= 30" (the story's value 1 is at least 30),
/// "1 = 30", "1 <= 30" or "1 != 30-39".
std::string marker_condition(const Entry& quest, const std::string& part, const Names& items) {
    using seirinki::CommandData;
    // Flag conditions have no number to compare with, so their last field is 0.
    if (part.starts_with("no "))
        return braced_list({CommandData::no_flag, match_numbers(quest, part, "no flag N")[0], 0});
    if (part.starts_with("flag "))
        return braced_list({CommandData::flag, match_numbers(quest, part, "flag N")[0], 0});
    if (part.starts_with("item ")) {
        const auto [item, count] = read_quantity(quest, part.substr(5), items);
        return braced_list({CommandData::has_items, item, count});
    }
    if (part.find(" != ") != part.npos) {
        const auto range = match_numbers(quest, part, "N != N-N");
        // The end of the range is stored as the first number after it: "1 != 30-39" gives 1, 30
        // and 40.
        return braced_list({CommandData::outside, range[0], range[1], range[2] + 1});
    }
    const auto comparison = [&](int command, const char* pattern) {
        const auto numbers = match_numbers(quest, part, pattern);
        return braced_list({command, numbers[0], numbers[1]});
    };
    // The spaces are part of the search, so " = " isn't found inside " <= " or " >= ".
    if (part.find(" = ") != part.npos) return comparison(CommandData::equal, "N = N");
    if (part.find(" <= ") != part.npos) return comparison(CommandData::at_most, "N <= N");
    // Text that fits none of the forms above also ends up here, and `match_numbers` then reports
    // it.
    return comparison(CommandData::at_least, "N >= N");
}

// Builds the row for a quest's marker, or an empty one if the quest has no "marked". For "marked
// 12 when 1 >= 30, flag 560", the commas are split first, so the first part is "12 when 1 >= 30".
// Its place, 12, is taken off, and what remains are the two conditions "1 >= 30" and "flag 560".
std::string marker_row(const Entry& quest, const Names& items) {
    auto parts = quest.comma_separated("marked");
    if (parts.empty()) return "{}";
    constexpr std::string_view kWhen = " when ";
    const auto when = parts[0].find(kWhen);
    if (when == parts[0].npos) quest.fail("expected \"marked PLACE when VALUE >= N\"");
    const int location = to_number(quest, parts[0].substr(0, when));
    parts[0].erase(0, when + kWhen.size());  // leave only the first condition
    if (parts.size() > 3) quest.fail("\"marked\" has more than three conditions");
    std::string row = "{" + std::to_string(location) + ", {{";
    // The comma after the last condition is allowed in a C++ initializer list.
    for (const std::string& part : parts) row += marker_condition(quest, part, items) + ", ";
    return row + "}}}";
}

// "warp 3 8 89 right" becomes {3, {8, 89}, 0}. A quest without "warp" still gets a row, filled
// with -1, because `sub_quest_rura_tbl` needs one row for each listed quest.
std::string warp_row(const Entry& quest) {
    const auto words = split(quest.text("warp"), " ");
    if (words.empty()) return "{-1, {-1, -1}, -1}";
    if (words.size() != 4)
        quest.fail(
            "expected \"warp PLACE X Y DIRECTION\", as in \"warp 3 8 89 right\"; PLACE is the "
            "number after \"warp\" in the map file, plus 1");
    return "{" + words[0] + ", {" + words[1] + ", " + words[2] + "}, " +
           std::to_string(index_of(quest, words[3], kFacings)) + "}";
}

void write_story(CppFile& out, const std::vector<Entry>& story) {
    // This marks the words as known; otherwise `check_all_read` in `check_quests` would report
    // them. `story_starts` evaluates them, but on entries that it reads itself, so its reading
    // doesn't count for these.
    for (const Entry& quest : story)  // scripts use these words to set up the quest
        quest.ignore({"begins", "level", "party", "map", "stands", "mark", "advice", "played"});
    // The labels 場所： and 目的： are added here and take up space on the line, so `check_quests`
    // measures the texts with them.
    out.add_array("QDAT", "List<StoryQuest>", "quest_setumei_tbl", sorted_by_id(story),
                  [](const Entry& e) {
                      return "{" + braced_text_list(with_name_codes(e.lines("tells"))) + ", " +
                             literal("場所：" + e.text("in")) + ", " +
                             literal(with_name_codes("目的：" + e.text("goal"))) + "}";
                  });
}

// Writes the advice in the order of the ids. The name of an entry is the whole spoken line, such
// as "タミー：…": the part before the colon selects the face, and only the part after it is shown as
// text.
void write_advice(CppFile& out, const std::vector<Entry>& advice) {
    out.begin_array("QDAT", "List<Hint>", "siorData");
    for (const Entry* line : sorted_by_id(advice)) {
        const auto colon = line->name.find("：");
        // Without a colon, `substr` returns the whole line, which is not a known speaker, so the
        // check below also catches that case. After it, `colon` is a valid position.
        const auto face = kFaces.find(line->name.substr(0, colon));
        if (face == kFaces.end())
            line->fail(
                "this advice must begin with タミー：, フォルク：, ラウル：, ミレア： or エルネ：");
        // The full-width colon takes several bytes in UTF-8, so its size has to be added instead
        // of 1.
        const std::string said = line->name.substr(colon + std::string("：").size());
        line->check_length({said}, 26);
        line->check_length({"場所：" + line->text("in"), "目的：" + line->text("goal")}, 20);
        // "goal" and "in" are optional. If one is missing, its label is left out as well and the
        // text is empty.
        out.add_row(
            "{" + std::to_string(face->second) + ", " + literal(with_name_codes(said)) + ", " +
                literal(with_name_codes(line->has("goal") ? "目的：" + line->text("goal") : "")) +
                ", " + literal(line->has("in") ? "場所：" + line->text("in") : "") + "}",
            std::to_string(line->id));
        line->check_all_read();
    }
    out.end_array();
}

/// Returns the number after `word`, or -1 if the quest doesn't have this word. The number has to be
/// unique, because two quests with the same one would be counted or announced together.
int unique_id(const Entry& quest, const char* word, std::map<int, std::string>& quests_by_id) {
    const int number = quest.number(word, -1);
    // -1 isn't entered in the map, so any number of quests can lack the word.
    if (number < 0) return number;
    // `try_emplace` keeps the entry that is already there, so the message can name the quest that
    // used the number first.
    const auto [existing, is_new] = quests_by_id.try_emplace(number, quest.name);
    if (!is_new)
        quest.fail("\"" + std::string(word) + " " + std::to_string(number) +
                       "\" is already used by \"" + existing->second +
                       "\"; content/scripts/values.txt lists free numbers",
                   quest.find(word)->line);
    return number;
}

constexpr int kFirstState = 400;  ///< where saves store the state of the first quest

/// The items or monsters that a quest counts.
struct CountedGoal {
    // `target` is an index into the items if `is_item` is true, and into the monsters otherwise.
    bool is_item;
    int target, count;
};
// Returns nothing for quests that count neither items nor monsters. "wants" is looked at first, so
// "defeats" matters only without it.
std::optional<CountedGoal> read_counted_goal(const Entry& quest, const Names& items,
                                             const Names& monsters) {
    if (quest.has("wants")) {
        const auto [item, count] = read_quantity(quest, quest.text("wants"), items);
        return CountedGoal{.is_item = true, .target = item, .count = count};
    }
    if (!quest.has("defeats")) return std::nullopt;
    const auto [monster, count] = read_quantity(quest, quest.text("defeats"), monsters);
    // Without this check, `unique_id` would return -1 for the missing word and the row would have
    // no counter or flag.
    if (!quest.has("counted") || !quest.has("noticed"))
        quest.fail("\"defeats\" also needs \"counted VALUE\" and \"noticed FLAG\"");
    return CountedGoal{.is_item = false, .target = monster, .count = count};
}

/// Writes the items and monsters that quests count.
void write_counted_goals(CppFile& out, const std::vector<const Entry*>& quests, const Names& items,
                         const Names& monsters) {
    // Counters and flags are numbered separately, so each has its own map: a counter and a flag
    // may have the same number, but two counters may not.
    std::map<int, std::string> counters, notice_flags;
    out.begin_array("QDAT", "List<QuestCount>", "sub_quest_mon_cnt");
    for (const Entry* quest : quests) {
        const std::optional<CountedGoal> goal = read_counted_goal(*quest, items, monsters);
        if (!goal) continue;
        const int counter = unique_id(*quest, "counted", counters),
                  notice_flag = unique_id(*quest, "noticed", notice_flags);
        // Only quests with a goal get a row, so the row carries the quest's number and the place
        // of its state: quest 69 has its state at 400 + 69 = 469. Goals without "counted" or
        // "noticed" have -1 in these fields.
        out.add_row(braced_list({quest->id, kFirstState + quest->id, goal->count, counter,
                                 goal->target, goal->is_item, notice_flag}),
                    quest->name);
    }
    out.end_array();
}

/// Writes the areas whose monsters attack parties of any level while a quest runs.
void write_encounter_changes(CppFile& out, const std::vector<const Entry*>& quests) {
    // Rows exist only for quests with "alarms". They are identified by the place of the quest's
    // state, not by its number.
    out.begin_array("QDAT", "List<QuestEncounters>", "sub_quest_encount_up");
    for (const Entry* quest : quests)
        if (quest->has("alarms"))
            out.add_row(braced_list({kFirstState + quest->id, quest->number("alarms", 0)}),
                        quest->name);
    out.end_array();
}

/// Writes when the party can't warp to a quest's client.
void write_warp_locks(CppFile& out, const std::vector<const Entry*>& quests) {
    out.begin_array("QDAT", "List<QuestWarpLock>", "sub_quest_rura_lock_tbl");
    // `index` is the position in the list passed in, not the quest's number. `write_quests` passes
    // the same list that it uses for `sub_quest_rura_tbl`, so the index refers to a row of that
    // table; the two must keep the same order.
    for (std::size_t index = 0; index < quests.size(); ++index) {
        const auto lock = quests[index]->matched_numbers("no-warp", "when N = N-N");
        if (lock.empty()) continue;
        const int value_id = lock[0], first_value = lock[1], last_value = lock[2];
        // The last value is stored plus 1, as the end of the range: "no-warp when 1 = 30-39" gives
        // 1, 30 and 40.
        out.add_row(braced_list({static_cast<int>(index), value_id, first_value, last_value + 1}),
                    quests[index]->name);
    }
    out.end_array();
}

/// Fails if a change of the state isn't written like "4=80" or, for the arrays with these letters,
/// "B[54]=1".
void check_changes(const Entry& quest, const std::vector<std::string>& changes,
                   std::string_view arrays) {
    for (const std::string& change : changes) {
        // With the arrays "B", "B[54]=1" is compared with "B[N]=N". A letter that isn't in
        // `arrays` falls back to "N=N" and is rejected.
        const bool is_in_array = arrays.find(change[0]) != arrays.npos;
        match_numbers(quest, change, is_in_array ? change.substr(0, 1) + "[N]=N" : "N=N");
    }
}

/// Fails if a quest doesn't change the value of the chapter before it. `chapter_value` is the
/// number of that value.
void check_previous_chapter(const Entry& quest, const std::vector<std::string>& changes,
                            const std::string& chapter_value) {
    const auto changes_chapter = [&](const std::string& change) {
        // The "=" belongs to the comparison; without it, value 4 would also be found in "40=1".
        return change.starts_with(chapter_value + "=");
    };
    if (std::ranges::none_of(changes, changes_chapter))
        quest.fail("\"begins\" must also contain \"" + chapter_value +
                   "=…\"; otherwise the last scene that this value starts would play again");
}

/// Returns the names of the side quests for the second list.
Names second_names(const Names& names) {
    // This quest has a different name in the second list, so its name can't be copied from the
    // first.
    constexpr int kRenamedQuest = 80;
    Names second;
    for (const int quest : kSecondOrder)
        second.push_back(quest == kRenamedQuest ? "仕入れをお手伝い"
                                                : names[static_cast<std::size_t>(quest)]);
    return second;
}

/// Writes the names of all quests, and those of the side quests again from `kSecondListStart` on.
void write_names(CppFile& out, Names names) {
    // The second list has to be built first, because it looks up names by quest number in the full
    // list. Then the names are cut or filled with empty ones to 130 rows, the 29 others follow up
    // to row 158, and empty names fill the rest up to 166.
    const Names second = second_names(names);
    names.resize(kSecondListStart);
    names.insert(names.end(), second.begin(), second.end());
    names.resize(kNameCount);
    out.begin_array("QDAT", "List<std::string_view>", "quest_name_tbl");
    for (std::size_t id = 0; id < names.size(); ++id)
        out.add_row(literal(with_name_codes(names[id])), std::to_string(id));
    out.end_array();
}

/// Fails if a text is too long for its place on the screen, or a property is unknown.
void check_quests(const std::vector<Entry>& story, const std::vector<const Entry*>& side_quests) {
    for (const Entry& quest : story) {
        quest.check_length({quest.name}, 12);
        quest.check_length(quest.lines("tells"), 20);
        quest.check_length({"場所：" + quest.text("in"), "目的：" + quest.text("goal")}, 20);
        quest.check_all_read();
    }
    for (const Entry* quest : side_quests) {
        quest->check_length({quest->name}, 12);
        quest->check_length({quest->text("client"), quest->text("in")}, 14);
        quest->check_length(quest->lines("asks"), 22);
        quest->check_all_read();
    }
}

}  // namespace

// Returns the names of the story's quests followed by those of quests.txt, each sorted by id.
// `write_names` uses the position as the quest's number, so the story has to fill exactly the
// positions before 69. Quests without a name keep an empty place, so that the following ones don't
// move.
Names quest_names(const std::filesystem::path& content) {
    Names names;
    for (const char* file : {"story.txt", "quests.txt"}) {
        const auto quests = read_entries(content / "data" / file);
        for (const Entry* quest : sorted_by_id(quests)) names.push_back(name_of(*quest));
    }
    return names;
}

// Reads what has to be set to start the story at each quest, and checks that the chapters connect.
// It goes through the quests in the order of the file, because each one is compared with the one
// before it.
std::vector<QuestStart> story_starts(const std::filesystem::path& content) {
    // The letters of the arrays that changes can refer to, see `QuestStart`.
    constexpr std::string_view kQuestArrays = "B", kPlayerArrays = "BW";
    std::vector<QuestStart> starts;
    std::string previous_chapter_value;
    for (const Entry& quest : read_entries(content / "data/story.txt")) {
        const auto changes = split(quest.text("begins"), " ");
        if (changes.empty())
            quest.fail(
                "\"begins\" is missing: it sets a value of the story, such as \"begins 4=80\"");
        check_changes(quest, changes, kQuestArrays);
        const bool is_first_quest = previous_chapter_value.empty();
        if (!is_first_quest) check_previous_chapter(quest, changes, previous_chapter_value);
        // The first change of "begins" names the chapter's own value, so its position matters.
        // After "begins 4=80", the next quest can have "begins 5=10 4=90": it contains "4=", and
        // from then on 5 is the value that the following quest must change.
        previous_chapter_value = changes[0].substr(0, changes[0].find('='));
        // "played" may be missing, which gives no changes. Unlike "begins", it can also refer to
        // the array W.
        const auto player_changes = split(quest.text("played"), " ");
        check_changes(quest, player_changes, kPlayerArrays);
        starts.push_back({.quest = quest.id,
                          .level = quest.number("level", 1),
                          .party = quest.number("party", 1),
                          .map = quest.number("map", 1),
                          .marker = quest.number("mark", -1),
                          .advice = quest.number("advice", 0),
                          .cell = quest.matched_numbers("stands", "N N"),
                          .changes = changes,
                          .player_changes = player_changes});
    }
    return starts;
}

// Returns the value that completes each side quest with a name, in the order of the file: "done
// value 130 >= 3" gives 130 and 3 after the quest's number. Entries called "-" are skipped before
// "done" is read, so they don't need this form.
std::vector<QuestEnd> quest_ends(const std::filesystem::path& content) {
    std::vector<QuestEnd> ends;
    for (const Entry& quest : read_entries(content / "data/quests.txt")) {
        if (quest.name == "-") continue;
        const auto done = quest.matched_numbers("done", "value N >= N");
        if (done.empty()) quest.fail("\"done value N >= N\" is missing");
        ends.push_back({quest.id, done[0], done[1]});
    }
    return ends;
}

// Writes all tables of the quests. Three lists of the same entries are used: `all` is sorted by id
// and includes daily hunts, `side_quests` is its first part without them, and `listed` has the
// same quests in the order of the file. They point into `entries`, which must stay unchanged.
void write_quests(const Folders& folders) {
    story_starts(folders.content);  // written by `bake` for scripts; only checked here
    const auto data = folders.content / "data";
    const Names items = item_names(folders.content);
    const auto story = read_entries(data / "story.txt"),
               entries = read_entries(data / "quests.txt");
    const auto all = sorted_by_id(entries);
    std::vector<const Entry*> listed;  // in the order of the game's quest list
    for (const Entry& quest : entries)
        if (quest.name != "-") listed.push_back(&quest);
    // Taking the first entries gives the quests with names only if all entries called "-" have the
    // highest numbers.
    const std::vector side_quests(all.begin(),
                                  all.begin() + static_cast<std::ptrdiff_t>(listed.size()));
    if (all[0]->id != kFirstSideQuest || side_quests.back()->name == "-")
        all[0]->fail(
            "the first side quest must have number 69, and daily hunts (\"-\") must have the last "
            "numbers");

    CppFile out(folders.generated / "quests.cpp", {"data/texts/quests.h"});
    write_names(out, quest_names(folders.content));
    write_story(out, story);
    out.add_array("QDAT", "List<SubQuestText>", "sub_quest_setumei_tbl", side_quests,
                  [&](const Entry& e) {
                      return "{" + literal(e.text("client")) + ", " + literal(e.text("in")) + ", " +
                             braced_text_list(with_name_codes(e.lines("asks"))) + ", " +
                             literal(reward_text(e, items)) + "}";
                  });
    write_advice(out, read_entries(folders.content / "texts/advice.txt"));

    out.begin_array("QDAT", "List<int>", "sub_quest_narabi_tbl");
    for (const Entry* quest : listed) out.add_row(std::to_string(quest->id), quest->name);
    out.end_array();
    // Rewards and conditions are written for daily hunts too, so these two tables are longer than
    // the one with the texts.
    out.add_array("QDAT", "List<QuestReward>", "sub_quest_item_tbl", all, [&](const Entry& e) {
        const auto [kind, value, count] = read_reward(e, items);
        return braced_list({kind, value, count});
    });
    out.add_array("QDAT", "Table<QuestCondition>", "sub_quest_clear_tbl", all,
                  [&](const Entry& e) { return completion_conditions(e, items); });
    // The minimum is one more than the number of quests, so an empty row follows the last one.
    out.add_array(
        "QDAT", "List<WarpQuestData>", "warp_quest_tbl", side_quests,
        [&](const Entry& e) { return marker_row(e, items); }, side_quests.size() + 1, "{}");
    out.begin_array("QDAT", "List<QuestWarp>", "sub_quest_rura_tbl");
    for (const Entry* quest : listed) out.add_row(warp_row(*quest), quest->name);
    // One more row of -1 after the last quest, the same as for a quest without "warp".
    out.add_row("{-1, {-1, -1}, -1}");
    out.end_array();
    write_counted_goals(out, listed, items, monster_names(folders.content));
    write_encounter_changes(out, listed);
    write_warp_locks(out, listed);
    // This has to stay behind the writers above, which read the properties, and before the file is
    // written.
    check_quests(story, all);
    out.write();
}

}  // namespace tables
