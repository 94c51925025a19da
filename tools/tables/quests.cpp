#include <algorithm>
#include <array>

#include "common/text.h"
#include "tables/cpp_file.h"
#include "tables/tables.h"

// Quests of the story and side quests: their texts in the book, their rewards and the places of
// their clients. Scripts determine when they begin and end.

namespace tables {
namespace {

constexpr int kFirstSideQuest = 69, kNames = 166;
/// From this number on, `quest_name_tbl` contains the side quests a second time, in a different
/// order. These names are never shown.
constexpr int kSecondList = 130;
constexpr std::array kSecondOrder{69, 70, 77, 81, 71, 78, 86, 72, 73, 75, 74, 80, 89, 76, 79,
                                  83, 84, 82, 91, 85, 90, 87, 88, 92, 93, 94, 95, 96, 97};
const Names kFacings{"right", "up", "left", "down"};
const std::map<std::string, int> kFaces{
    {"タミー", 188}, {"フォルク", 189}, {"ラウル", 190}, {"ミレア", 191}, {"エルネ", 192}};

/// Returns the name of a quest. Daily hunts and quests after the end of the story have none.
std::string name_of(const Entry& quest) { return quest.name == "-" ? "" : quest.name; }

struct Reward {
    int kind, value, count;
};

Reward reward(const Entry& quest, const Names& items) {
    constexpr int kThings = 2, kGold = 3, kHunt = 15;
    const std::string text = quest.text("pays");
    if (text.ends_with(" gold")) return {kGold, match(quest, text, "N gold")[0], 1};
    if (text.starts_with("hunt ")) {
        const auto numbers = match(quest, text, "hunt N N");
        return {kHunt, numbers[0], numbers[1]};
    }
    const auto [item, count] = counted(quest, text, items);
    return {kThings, item, count};
}

std::string promise(const Entry& quest, const Names& items) {
    const Reward paid = reward(quest, items);
    return paid.kind == 2 ? items[static_cast<std::size_t>(paid.value)] + "×" +
                                seirinki::full_width(paid.count)
                          : seirinki::full_width(paid.value) + "ＧＯＬＤ";
}

/// Returns the conditions for completing a quest, separated by commas: "value 130 >= 3", "flag 560
/// >= 1" or "item ヒールドロップ >= 10".
std::string done(const Entry& quest, const Names& items) {
    std::string row;
    for (const std::string& part : quest.parts("done")) {
        std::vector<int> cells;
        if (part.starts_with("item ")) {
            const auto sign = part.find(" >= ");
            if (sign == part.npos)
                quest.fail("expected \"item NAME >= N\" after \"done\", not \"" + part + "\"");
            cells = {2, number_of(quest, part.substr(5, sign - 5), items),
                     to_number(quest, part.substr(sign + 4))};
        } else {
            const bool value = part.starts_with("value ");
            const auto numbers = match(quest, part, value ? "value N >= N" : "flag N >= N");
            cells = {value, numbers[0], numbers[1]};
        }
        row += (row.empty() ? "{" : ", ") + braced(cells);
    }
    return row + "}";
}

/// Returns the condition for showing a quest's marker on the map: "flag 560", "no flag 560", "item
/// ヒールドロップ 3", or a comparison such as "1 >= 30" (the story's value 1 is at least 30),
/// "1 = 30" or "1 <= 30".
std::string mark_condition(const Entry& quest, const std::string& part, const Names& items) {
    constexpr int kLeast = 512, kEqual = 1024, kMost = 2048, kNoFlag = 4096, kFlag = 8192,
                  kThings = 16384;
    if (part.starts_with("no ")) return braced({kNoFlag, match(quest, part, "no flag N")[0], 0});
    if (part.starts_with("flag ")) return braced({kFlag, match(quest, part, "flag N")[0], 0});
    if (part.starts_with("item ")) {
        const auto [item, count] = counted(quest, part.substr(5), items);
        return braced({kThings, item, count});
    }
    const bool equal = part.find(" = ") != part.npos, most = part.find(" <= ") != part.npos;
    const auto numbers = match(quest, part, equal ? "N = N" : most ? "N <= N" : "N >= N");
    return braced({equal ? kEqual : most ? kMost : kLeast, numbers[0], numbers[1]});
}

std::string mark(const Entry& quest, const Names& items) {
    auto parts = quest.parts("marked");
    if (parts.empty()) return "{}";
    const auto when = parts[0].find(" when ");
    if (when == parts[0].npos) quest.fail("expected \"marked PLACE when VALUE >= N\"");
    const int place = to_number(quest, parts[0].substr(0, when));
    parts[0].erase(0, when + 6);
    if (parts.size() > 3) quest.fail("\"marked\" has more than three conditions");
    std::string row = "{" + std::to_string(place) + ", {{";
    for (const std::string& part : parts) row += mark_condition(quest, part, items) + ", ";
    return row + "}}}";
}

std::string warp(const Entry& quest) {
    const auto words = split(quest.text("warp"), " ");
    if (words.empty()) return "{-1, {-1, -1}, -1}";
    if (words.size() != 4)
        quest.fail(
            "expected \"warp PLACE X Y DIRECTION\", as in \"warp 3 8 89 right\"; PLACE is the "
            "number after \"warp\" in the map file, plus 1");
    return "{" + words[0] + ", {" + words[1] + ", " + words[2] + "}, " +
           std::to_string(place_of(quest, words[3], kFacings)) + "}";
}

void write_story(CppFile& out, const std::vector<Entry>& story) {
    for (const Entry& quest : story)  // scripts use these words to set up the quest
        quest.leave({"begins", "level", "party", "map", "stands", "mark", "advice", "played"});
    out.array("QDAT", "List<StoryQuest>", "quest_setumei_tbl", by_number(story),
              [](const Entry& e) {
                  return "{" + braced_texts(with_given_names(e.lines("tells"))) + ", " +
                         literal("場所：" + e.text("in")) + ", " +
                         literal(with_given_names("目的：" + e.text("goal"))) + "}";
              });
}

void write_advice(CppFile& out, const std::vector<Entry>& advice) {
    out.begin("QDAT", "List<Hint>", "siorData");
    for (const Entry* line : by_number(advice)) {
        const auto colon = line->name.find("：");
        const auto face = kFaces.find(line->name.substr(0, colon));
        if (face == kFaces.end())
            line->fail(
                "this advice must begin with タミー：, フォルク：, ラウル：, ミレア： or エルネ：");
        const std::string said = line->name.substr(colon + std::string("：").size());
        line->fit({said}, 26);
        line->fit({"場所：" + line->text("in"), "目的：" + line->text("goal")}, 20);
        out.add(
            "{" + std::to_string(face->second) + ", " + literal(with_given_names(said)) + ", " +
                literal(with_given_names(line->has("goal") ? "目的：" + line->text("goal") : "")) +
                ", " + literal(line->has("in") ? "場所：" + line->text("in") : "") + "}",
            std::to_string(line->id));
    }
    out.end();
}

/// Returns the number after `word`. It has to be unique, because two quests with the same number
/// would be counted or announced together.
int own_number(const Entry& quest, const char* word, std::map<int, std::string>& taken) {
    const int number = quest.number(word, -1);
    if (number < 0) return number;
    const auto [known, is_new] = taken.try_emplace(number, quest.name);
    if (!is_new)
        quest.fail("\"" + std::string(word) + " " + std::to_string(number) +
                       "\" is already used by \"" + known->second +
                       "\"; content/scripts/values.txt lists free numbers",
                   quest.find(word)->line);
    return number;
}

/// Writes the properties that only some quests have. Each row contains the number of its quest.
void write_specials(CppFile& out, const std::vector<const Entry*>& quests, const Names& items,
                    const Names& monsters) {
    constexpr int kFirstState = 400;
    std::map<int, std::string> counters, notices;
    out.begin("QDAT", "List<QuestCount>", "sub_quest_mon_cnt");
    for (const Entry* quest : quests) {
        const bool things = quest->has("wants");
        if (!things && !quest->has("defeats")) continue;
        const auto [target, count] = things ? counted(*quest, quest->text("wants"), items)
                                            : counted(*quest, quest->text("defeats"), monsters);
        if (!things && !(quest->has("counted") && quest->has("noticed")))
            quest->fail("\"defeats\" also needs \"counted VALUE\" and \"noticed FLAG\"");
        out.add(braced({quest->id, kFirstState + quest->id, count,
                        own_number(*quest, "counted", counters), target, things,
                        own_number(*quest, "noticed", notices)}),
                quest->name);
    }
    out.end();
    out.begin("QDAT", "List<QuestEncounters>", "sub_quest_encount_up");
    for (const Entry* quest : quests)
        if (quest->has("alarms"))
            out.add(braced({kFirstState + quest->id, quest->number("alarms", 0)}), quest->name);
    out.end();
    out.begin("QDAT", "List<QuestWarpLock>", "sub_quest_rura_lock_tbl");
    for (std::size_t place = 0; place < quests.size(); ++place) {
        const auto lock = quests[place]->numbers("no-warp", "when N = N-N");
        if (!lock.empty())
            out.add(braced({static_cast<int>(place), lock[0], lock[1], lock[2] + 1}),
                    quests[place]->name);
    }
    out.end();
}

}  // namespace

Names quest_names(const std::filesystem::path& content) {
    Names names;
    for (const char* file : {"story.txt", "quests.txt"}) {
        const auto quests = read_entries(content / "data" / file);
        for (const Entry* quest : by_number(quests)) names.push_back(name_of(*quest));
    }
    return names;
}

std::vector<QuestStart> story_starts(const std::filesystem::path& content) {
    std::vector<QuestStart> starts;
    std::string before;
    for (const Entry& quest : read_entries(content / "data/story.txt")) {
        const auto changes = split(quest.text("begins"), " ");
        if (changes.empty())
            quest.fail(
                "\"begins\" is missing: it sets a value of the story, such as \"begins 4=80\"");
        for (const std::string& change : changes)
            match(quest, change, change.starts_with("B") ? "B[N]=N" : "N=N");
        const std::string chapter = changes[0].substr(0, changes[0].find('=') + 1);
        const bool moved =
            before.empty() || std::ranges::any_of(changes, [&](const std::string& change) {
                return change.starts_with(before);
            });
        if (!moved)
            quest.fail("\"begins\" must also contain \"" + before +
                       "…\"; otherwise the last scene that this value starts would play again");
        before = chapter;
        const auto played = split(quest.text("played"), " ");
        for (const std::string& change : played)
            match(quest, change,
                  change.starts_with("B")   ? "B[N]=N"
                  : change.starts_with("W") ? "W[N]=N"
                                            : "N=N");
        starts.push_back({quest.id, quest.number("level", 1), quest.number("party", 1),
                          quest.number("map", 1), quest.number("mark", -1),
                          quest.number("advice", 0), quest.numbers("stands", "N N"), changes,
                          played});
    }
    return starts;
}

std::vector<QuestEnd> quest_ends(const std::filesystem::path& content) {
    std::vector<QuestEnd> ends;
    for (const Entry& quest : read_entries(content / "data/quests.txt")) {
        if (quest.name == "-") continue;
        const auto done = quest.numbers("done", "value N >= N");
        if (done.empty()) quest.fail("\"done value N >= N\" is missing");
        ends.push_back({quest.id, done[0], done[1]});
    }
    return ends;
}

void write_quests(const Folders& folders) {
    story_starts(folders.content);  // written by `bake` for scripts; only checked here
    const auto data = folders.content / "data";
    const Names items = item_names(folders.content);
    const auto story = read_entries(data / "story.txt"), read = read_entries(data / "quests.txt");
    const auto all = by_number(read);
    std::vector<const Entry*> shown;  // in the order of the game's quest list
    for (const Entry& quest : read)
        if (quest.name != "-") shown.push_back(&quest);
    const std::vector side(all.begin(), all.begin() + static_cast<std::ptrdiff_t>(shown.size()));
    if (all[0]->id != kFirstSideQuest || side.back()->name == "-")
        all[0]->fail(
            "the first side quest must have number 69, and daily hunts (\"-\") must have the last "
            "numbers");

    CppFile out(folders.made / "quests.cpp", {"data/texts/quests.h"});
    Names names = quest_names(folders.content);
    names.resize(kSecondList);
    for (const int quest : kSecondOrder)
        names.push_back(quest == 80 ? "仕入れをお手伝い" : names[static_cast<std::size_t>(quest)]);
    names.resize(kNames);
    out.begin("QDAT", "List<std::string_view>", "quest_name_tbl");
    for (std::size_t id = 0; id < names.size(); ++id)
        out.add(literal(with_given_names(names[id])), std::to_string(id));
    out.end();
    write_story(out, story);
    out.array("QDAT", "List<SubQuestText>", "sub_quest_setumei_tbl", side, [&](const Entry& e) {
        return "{" + literal(e.text("client")) + ", " + literal(e.text("in")) + ", " +
               braced_texts(with_given_names(e.lines("asks"))) + ", " + literal(promise(e, items)) +
               "}";
    });
    write_advice(out, read_entries(folders.content / "texts/advice.txt"));

    out.begin("QDAT", "List<int>", "sub_quest_narabi_tbl");
    for (const Entry* quest : shown) out.add(std::to_string(quest->id), quest->name);
    out.end();
    out.array("QDAT", "List<QuestReward>", "sub_quest_item_tbl", all, [&](const Entry& e) {
        const Reward paid = reward(e, items);
        return braced({paid.kind, paid.value, paid.count});
    });
    out.array("QDAT", "Table<QuestCondition>", "sub_quest_clear_tbl", all,
              [&](const Entry& e) { return done(e, items); });
    out.array(
        "QDAT", "List<WarpQuestData>", "warp_quest_tbl", side,
        [&](const Entry& e) { return mark(e, items); }, side.size() + 1, "{}");
    out.begin("QDAT", "List<QuestWarp>", "sub_quest_rura_tbl");
    for (const Entry* quest : shown) out.add(warp(*quest), quest->name);
    out.add("{-1, {-1, -1}, -1}");
    out.end();
    write_specials(out, shown, items, monster_names(folders.content));
    for (const Entry& quest : story) {
        quest.fit({quest.name}, 12);
        quest.fit(quest.lines("tells"), 20);
        quest.fit({"場所：" + quest.text("in"), "目的：" + quest.text("goal")}, 20);
        quest.finish();
    }
    for (const Entry* quest : all) {
        quest->fit({quest->name}, 12);
        quest->fit({quest->text("client"), quest->text("in")}, 14);
        quest->fit(quest->lines("asks"), 22);
        quest->finish();
    }
    out.write();
}

}  // namespace tables
