// Simulates the battles of the whole game many times, from the first region to the last, and prints
// statistics: see docs/balance.md.
#include <algorithm>
#include <cstdio>
#include <fstream>
#include <iterator>
#include <string>

#include "balance/fight.h"
#include "data/tables/encounters.h"
#include "data/tables/enemies.h"
#include "data/tables/growth.h"
#include "data/tables/shops.h"

namespace seirinki::balance {
namespace {

constexpr int kBattleCount = 1500;  // simulated for each line of the table
constexpr int kBattlesPerInn = 8;
constexpr double kActionSeconds = 1.6;
// The time between two battles, including the beginning of a battle and its result.
constexpr double kWalkSeconds = 16;

struct Region {
    const char* name;
    int area;   ///< encounter area
    int level;  ///< the party's level on arrival
    int members;
    Gear gear;
};

constexpr Region kRegions[] = {
    {"西方研究所", 20, 2, 1, {0, 197}},
    {"セレナ村周辺", 0, 4, 2, {0, 197}},
    {"ルント村周辺", 1, 6, 2, {0, 198}},
    {"ルントの洞窟", 21, 9, 3, {1, 199}},
    {"フェルン監視哨周辺", 2, 11, 3, {1, 199}},
    {"フェルン監視哨", 22, 14, 3, {1, 200}},
    {"西アンデラ戦略洞", 24, 18, 4, {1, 200}},
    {"フェルンの町周辺", 3, 21, 4, {2, 203}},
    {"関所周辺", 4, 23, 4, {2, 203}},
    {"火の神殿", 26, 26, 4, {2, 203}},
    {"セントリアの町周辺", 5, 28, 4, {3, 207}},
    {"ハイム海峡", 27, 32, 5, {3, 207}},
    {"王都ノルドハイム周辺", 6, 35, 5, {4, 211}},
    {"エナジタワー", 29, 41, 5, {4, 211}},
    {"リン村周辺", 7, 45, 5, {5, 215}},
    {"サンドラ通路", 31, 50, 6, {5, 215}},
    {"カシュナの町周辺", 8, 53, 6, {5, 215}},
    {"スモールタウン周辺", 9, 58, 6, {6, 219}},
    {"スノエルの住処", 33, 64, 6, {6, 219}},
    {"スノエル村周辺", 10, 67, 6, {7, 223}},
    {"水の神殿周辺", 11, 70, 6, {7, 223}},
    {"水の神殿", 35, 73, 6, {7, 223}},
    {"海", 51, 75, 6, {7, 223}},
    {"ガルヘルの町周辺", 12, 76, 6, {12, 239}},
    {"風の神殿", 36, 80, 6, {12, 239}},
    {"土の神殿", 39, 82, 6, {12, 239}},
    {"光の神殿", 37, 84, 6, {12, 239}},
    {"闇の神殿", 38, 86, 6, {12, 239}},
    {"クロム峠", 40, 90, 6, {12, 239}},
    {"西方研究所 (later)", 42, 94, 6, {8, 227}},
    {"クリスタルタワー", 44, 107, 6, {8, 227}},
    {"ミスリルタワー", 46, 114, 6, {9, 229}},
    {"クロムシルト城", 49, 124, 6, {9, 229}},
    {"クロムの東の森", 13, 144, 6, {10, 230}},
    {"山間地帯", 14, 250, 6, {11, 234}},
    {"黄昏の洞窟", 52, 350, 6, {11, 234}},
    {"Lv350地帯", 16, 385, 6, {11, 236}},
    {"忘却の研究室", 53, 650, 6, {11, 236}},
    {"Lv650地帯", 17, 668, 6, {11, 236}},
    {"Lv850地帯", 18, 865, 6, {11, 237}},
};

/// The average results of the battles in one region.
struct Report {
    double enemy_level = 0;
    double enemies = 0;
    double turns = 0;     ///< turns per member and battle
    double hp_lost = 0;   ///< percent of the party's HP, per battle
    double defeated = 0;  ///< defeated members per ten battles
    double won = 0;       ///< percent of battles
    double seconds = 0;   ///< per battle, including the walk to it
    double exp = 0;       ///< per battle
    double gold = 0;      ///< per battle, minus the price of potions
    double skill_points = 0;
    double potions = 0;
};

/// Returns the rate for experience and gold in percent: enemies above the party's level give more,
/// enemies below it less.
int level_rate(int party_level, int enemy_level) {
    const int level_difference = party_level - enemy_level;
    const int percent_per_level = level_difference < 1 ? 30 : 10;
    return std::clamp(100 - percent_per_level * level_difference, 15, 500);
}

std::vector<Fighter> make_party(const Region& region, int level) {
    std::vector<Fighter> party;
    for (int character = 0; character < region.members; ++character) {
        party.push_back(make_member(character, level, region.gear));
    }
    return party;
}

int total_max_hp(const std::vector<Fighter>& party) {
    int total = 0;
    for (const Fighter& member : party) total += member.max_hp;
    return total;
}

/// Revives and heals the party, as after every battle. An inn also restores the energy.
void heal_after_battle(std::vector<Fighter>& party, bool at_inn) {
    for (Fighter& member : party) {
        member.hp = member.max_hp;
        if (at_inn) member.ep = member.max_ep;
    }
}

/// Returns the points for element ranks that a defeated enemy gives.
int skill_points_of(const EnemyStats& enemy, int level) {
    constexpr int kMoreSkillPoints = 2;
    return enemy.flags & kMoreSkillPoints ? level / 4 + 5 : level / 6 + 1;
}

/// Returns the averages for the sums of all battles.
Report average(Report sum) {
    sum.enemy_level /= sum.enemies;
    for (double* value : {&sum.enemies, &sum.turns, &sum.hp_lost, &sum.defeated, &sum.won,
                          &sum.seconds, &sum.exp, &sum.gold, &sum.skill_points}) {
        *value /= kBattleCount;
    }
    return sum;
}

/// Simulates battles in a region without levelling up, so that the results apply to a single level.
Report simulate_region(const Region& region, int rank, const std::vector<EnemyStats>& stats,
                       Random& random) {
    Report sum;
    std::vector<Fighter> party = make_party(region, region.level);
    const int party_hp = total_max_hp(party);
    const List<int> groups = GDAT::map_monster_group_tbl[region.area];
    for (int battle = 0; battle < kBattleCount; ++battle) {
        heal_after_battle(party, battle % kBattlesPerInn == 0);
        std::vector<Fighter> enemies;
        for (const int monster : random_monsters(groups[random() % groups.size()], random)) {
            const EnemyStats& row = stats[monster];
            const int level = GDAT::monster_dat_tbl2[monster].level;
            const int rate = level_rate(region.level, level);
            enemies.push_back(make_monster(monster, row));
            sum.exp += stat_at_level(row.exp, level, enemy_stat::exp) * rate / 100.0;
            sum.gold += stat_at_level(row.gold, level, enemy_stat::gold) * rate / 100.0;
            sum.skill_points += skill_points_of(row, level);
            sum.enemy_level += level;
            ++sum.enemies;
        }
        const Outcome outcome = fight(party, std::move(enemies), stats, rank, random);
        sum.turns += static_cast<double>(outcome.party_actions) / region.members;
        sum.hp_lost += 100.0 * outcome.hp_lost / party_hp;
        sum.defeated += 10.0 * outcome.defeated;  // reported per ten battles
        sum.won += outcome.won ? 100 : 0;
        sum.seconds += kWalkSeconds + kActionSeconds * outcome.actions;
        sum.gold -= outcome.potions * GDAT::item_price_tbl[potion_for_level(region.level)];
    }
    return average(sum);
}

/// Prints a warning if a region gives lower rewards than the one before it.
void warn_if_lower(const char* region, const char* reward, double& previous, double current) {
    if (current < previous)
        std::fprintf(stderr, "%s: the party gets less %s per hour than in the previous region\n",
                     region, reward);
    previous = current;
}

/// Returns the experience that a character needs at this level for the next one. Levels start at 1.
/// The first table has a row for each level, the second one for each hundred levels from 100 on.
int experience_for_next_level(int level) {
    constexpr int kLastOfFirstTable = 98;
    if (level <= kLastOfFirstTable) return GDAT::ply_next_lv[level - 1];
    const int row = (level - 100) / 100;
    return GDAT::ply_next_lv2[std::clamp(row, 0, GDAT::ply_next_lv2.size() - 1)];
}

/// Returns the experience that a character needs to get from one level to another.
double experience_between(int from, int to) {
    double sum = 0;
    for (int level = from; level < to; ++level) sum += experience_for_next_level(level);
    return sum;
}

/// Returns the price of a weapon and armour of this tier for all members.
int gear_price(const Region& region) {
    constexpr int kFirstWeapon = 66;
    const int weapon = std::max(GDAT::item_price_tbl[kFirstWeapon + region.gear.weapon_tier], 0);
    const int armour = std::max(GDAT::item_price_tbl[region.gear.armour], 0);
    return region.members * (weapon + armour);
}

/// Returns how long the party has to fight for new gear. Late gear is found, not bought.
std::string hours_for_new_gear(const Region& region, double gold_per_hour) {
    const int price = gear_price(region);
    if (price == 0 || gold_per_hour <= 0) return "–";
    char text[16];
    std::snprintf(text, sizeof text, "%.1f h", price / gold_per_hour);
    return text;
}

std::vector<EnemyStats> load_stats(const char* file_name) {
    std::ifstream file(file_name, std::ios::binary);
    return unpack_enemy_stats(std::string{std::istreambuf_iterator<char>(file), {}});
}

/// The element rank of all members, and their points towards the next one.
struct ElementProgress {
    int rank = 2;
    double points = 0;

    void add_points(double gained) {
        constexpr int kMaxRank = 99;
        points += gained;
        while (rank < kMaxRank && points >= GDAT::ply_next_skill_lv[rank - 1]) {
            points -= GDAT::ply_next_skill_lv[rank - 1];
            ++rank;
        }
    }
};

void print_regions(const std::vector<EnemyStats>& stats) {
    std::printf(
        "| region | party | enemy level | enemies per battle | turns per member | HP lost | "
        "fallen in 10 battles | won | EXP per hour | gold per hour | levels per hour | "
        "hours to next region | hours for new gear | element rank |\n"
        "|---|---|---|---|---|---|---|---|---|---|---|---|---|---|\n");
    Random random(1);
    double previous_exp = 0;
    double previous_gold = 0;
    ElementProgress element;
    for (std::size_t i = 0; i < std::size(kRegions); ++i) {
        const Region& region = kRegions[i];
        const Report report = simulate_region(region, element.rank, stats, random);
        const int next_level = i + 1 < std::size(kRegions) ? kRegions[i + 1].level : 999;
        const double battles = experience_between(region.level, next_level) / report.exp;
        const double hours = battles * report.seconds / 3600;
        const double exp_per_hour = report.exp * 3600 / report.seconds;
        const double gold_per_hour = report.gold * 3600 / report.seconds;
        warn_if_lower(region.name, "experience", previous_exp, exp_per_hour);
        warn_if_lower(region.name, "gold", previous_gold, gold_per_hour);
        std::printf(
            "| %s | %d × Lv%d | Lv%.0f | %.1f | %.1f | %.0f %% | %.1f | %.0f %% | %.0f | %.0f | "
            "%.1f | %.1f | %s | %d |\n",
            region.name, region.members, region.level, report.enemy_level, report.enemies,
            report.turns, report.hp_lost, report.defeated, report.won, exp_per_hour, gold_per_hour,
            (next_level - region.level) / std::max(hours, 0.01), hours,
            hours_for_new_gear(region, gold_per_hour).c_str(), element.rank);
        element.add_points(battles * report.skill_points);
    }
}

/// A battle of the story or an arena, and the party's level at that point.
struct Challenge {
    const char* name;
    int group;
    int level;
};

constexpr Challenge kChallenges[] = {
    {"幻影体", 151, 3},
    {"ファングリーダー", 152, 11},
    {"連合国　二佐", 154, 16},
    {"ストーンゴーレム", 153, 20},
    {"火の魔人", 156, 27},
    {"ベルナースネーク", 157, 34},
    {"エナジー１４００", 158, 43},
    {"ギゼル、最初の出会い", 159, 44},
    {"ベヒモス", 161, 52},
    {"皇国兵　中佐", 163, 56},
    {"スノエル", 165, 66},
    {"水の魔人", 166, 75},
    {"風の魔人", 167, 81},
    {"土の魔人", 168, 83},
    {"光の魔人", 169, 85},
    {"闇の魔人", 170, 87},
    {"ナランダ", 172, 93},
    {"エナジー００１４", 177, 97},
    {"エナジー０００４", 178, 112},
    {"エナジー０００９", 179, 119},
    {"忠実なローズガルド兵長", 174, 124},
    {"ギゼル", 187, 129},
    {"クラウゼ", 189, 131},
    {"エナジー０００１覚醒体", 176, 134},
    {"エイネルギア", 175, 138},
    {"闘技場１ ブロンズ", 194, 30},
    {"闘技場１ プラチナ", 209, 45},
    {"闘技場２ ブロンズ", 214, 70},
    {"闘技場２ プラチナ", 229, 85},
    {"闘技場３ ブロンズ", 234, 90},
    {"闘技場３ プラチナ", 249, 105},
    {"闘技場４ ブロンズ", 254, 140},
    {"闘技場４ プラチナ", 269, 155},
};

/// Returns the party at this level, with the members and gear of the last region that it has
/// visited.
Region region_at_level(int level) {
    Region result = kRegions[0];
    for (const Region& region : kRegions) {
        if (region.level <= level) result = region;
    }
    result.level = level;
    return result;
}

double group_experience(int group, int party_level, const std::vector<EnemyStats>& stats,
                        Random& random) {
    double sum = 0;
    for (const int monster : random_monsters(group, random)) {
        const int level = GDAT::monster_dat_tbl2[monster].level;
        sum += stat_at_level(stats[monster].exp, level, enemy_stat::exp) *
               level_rate(party_level, level) / 100.0;
    }
    return sum;
}

/// Returns how many ordinary battles of the region give the same experience as a battle with this
/// group.
double equivalent_battles(int group, const Region& region, const std::vector<EnemyStats>& stats,
                          Random& random) {
    constexpr int kFightCount = 300;
    const List<int> region_groups = GDAT::map_monster_group_tbl[region.area];
    double region_experience = 0;
    for (int i = 0; i < kFightCount; ++i)
        region_experience +=
            group_experience(region_groups[i % region_groups.size()], region.level, stats, random);
    return group_experience(group, region.level, stats, random) * kFightCount / region_experience;
}

/// Simulates an important battle many times, each time with a fully healed party.
Report simulate_challenge(int group, const Region& region, const std::vector<EnemyStats>& stats,
                          Random& random) {
    Report sum;
    for (int battle = 0; battle < kBattleCount; ++battle) {
        std::vector<Fighter> party = make_party(region, region.level);
        const int party_hp = total_max_hp(party);
        std::vector<Fighter> enemies;
        for (const int monster : random_monsters(group, random))
            enemies.push_back(make_monster(monster, stats[monster]));
        const Outcome outcome =
            fight(party, std::move(enemies), stats, std::min(region.level, 99), random);
        sum.turns += static_cast<double>(outcome.party_actions) / region.members;
        sum.hp_lost += 100.0 * outcome.hp_lost / party_hp;
        sum.won += outcome.won ? 100 : 0;
        sum.potions += outcome.potions;
    }
    for (double* total : {&sum.turns, &sum.hp_lost, &sum.won, &sum.potions}) *total /= kBattleCount;
    return sum;
}

void print_challenges(const std::vector<EnemyStats>& stats) {
    constexpr int kFirstArenaGroup = 190;
    std::printf(
        "\n| battle | party | turns per member | HP lost | potions | won | "
        "ordinary battles with the same EXP |\n"
        "|---|---|---|---|---|---|---|\n");
    Random random(2);
    for (const Challenge& challenge : kChallenges) {
        const Region region = region_at_level(challenge.level);
        const Report report = simulate_challenge(challenge.group, region, stats, random);
        std::printf("| %s | %d × Lv%d | %.0f | %.0f %% | %.0f | %.0f %% | ", challenge.name,
                    region.members, region.level, report.turns, report.hp_lost, report.potions,
                    report.won);
        const double equivalents = challenge.group < kFirstArenaGroup
                                       ? equivalent_battles(challenge.group, region, stats, random)
                                       : 0;
        if (equivalents > 0)
            std::printf("%.1f |\n", equivalents);
        else
            std::printf("– |\n");
    }
}

}  // namespace
}  // namespace seirinki::balance

int main(int argc, char** argv) {
    using namespace seirinki::balance;
    const auto stats = load_stats(argc > 1 ? argv[1] : "build/assets/data/set1_023.bin");
    if (stats.empty()) {
        std::fprintf(stderr, "usage: balance FILE   (the packed enemy statistics)\n");
        return 2;
    }
    print_regions(stats);
    print_challenges(stats);
    return 0;
}
