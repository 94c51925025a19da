/*
 * Generates missions.cpp from data/missions.txt and data/battle_pass.txt. Both inputs are sorted
 * by id and give one row per entry in the main arrays, while shared rewards go into shorter lists
 * that refer to those rows by index. `mission_reward` parses the same text for both kinds of list,
 * which keeps them consistent. The check for unread properties has to follow the arrays, because
 * building them is what reads the properties.
 */
#include "tables/cpp_file.h"
#include "tables/tables.h"

// The goals and rewards of missions, and the rewards of the battle pass.

namespace tables {
namespace {

struct MissionReward {
    // `shared_byte` is -1 if each save gets the reward for itself.
    int item, count, shared_byte;
};

/// Reads a reward such as "星晶石 30". "shared 302" after it means that all saves share the reward:
/// it is paid only once, which is stored in byte 302.
MissionReward mission_reward(const Entry& entry, std::string_view word, const Names& items) {
    std::string text = entry.text(word);
    int shared = -1;
    // "星晶石 30 shared 302" gives 302 here and leaves "星晶石 30", so that `read_quantity` sees only
    // the name and the count.
    if (const auto at = text.find(" shared "); at != text.npos) {
        shared = match_numbers(entry, std::string_view(text).substr(at), " shared N")[0];
        text.resize(at);
    }
    const auto [item, count] = read_quantity(entry, text, items);
    return {item, count, shared};
}

using Entries = std::vector<const Entry*>;

/// Writes the rewards that all saves share: their index in the list and their byte.
void write_shared_rewards(CppFile& out, const char* table, const Entries& all, const char* word,
                          const Names& items) {
    out.begin_array("GDAT", "List<SharedReward>", table);
    // `row` is the position in the sorted list, as in the main array, not the id. Byte 0 is a
    // valid place, so only negative numbers mean "not shared".
    for (std::size_t row = 0; row < all.size(); ++row)
        if (const int byte = mission_reward(*all[row], word, items).shared_byte; byte >= 0)
            out.add_row(braced_list({static_cast<int>(row), byte}), all[row]->name);
    out.end_array();
}

}  // namespace

void write_missions(const Folders& folders) {
    const Names items = item_names(folders.content);
    const auto missions = read_entries(folders.content / "data/missions.txt"),
               levels = read_entries(folders.content / "data/battle_pass.txt");
    // These hold pointers into `missions` and `levels`, which must therefore stay alive and
    // unchanged until the end.
    const Entries all = sorted_by_id(missions), pass = sorted_by_id(levels);
    constexpr std::size_t kMaxMissions = 40, kMaxPassLevels = 100;
    check_capacity(all, kMaxMissions);
    check_capacity(pass, kMaxPassLevels);
    CppFile out(folders.generated / "missions.cpp",
                {"data/tables/missions.h", "data/texts/names.h"});
    out.add_array("GDAT", "List<PanelMission>", "panelMissionData", all, [&](const Entry& e) {
        const MissionReward reward = mission_reward(e, "pays", items);
        return braced_list(
            {e.number("times", 1), e.number("rounds", 1), reward.item, reward.count});
    });
    write_shared_rewards(out, "missionShareSaveReward", all, "pays", items);
    out.add_array("GDAT", "List<PassLevel>", "btlPassData", pass, [&](const Entry& e) {
        const MissionReward reward = mission_reward(e, "pays", items),
                            pass_reward = mission_reward(e, "adds", items);
        constexpr int kPointsPerLevel = 100;
        // A level's name is its total of points: the entry with id 3 must be called "300".
        const int points = kPointsPerLevel * e.id;
        if (to_number(e, e.name) != points)
            e.fail("each level needs 100 points more than the previous one: write " +
                   std::to_string(points) + " instead of " + e.name);
        return braced_list(
            {points, reward.item, reward.count, pass_reward.item, pass_reward.count});
    });
    write_shared_rewards(out, "btlPassShareSaveReward", pass, "pays", items);
    write_shared_rewards(out, "pbtlPassShareSaveReward", pass, "adds", items);
    out.add_array("MSTR", "List<MissionText>", "mission_tbl", all, [](const Entry& e) {
        return "{" + literal(e.name) + ", " + braced_text_list(e.lines("tells")) + "}";
    });
    for (const Entry* entry : all) entry->check_all_read();
    for (const Entry* entry : pass) entry->check_all_read();
    out.write();
}

}  // namespace tables
