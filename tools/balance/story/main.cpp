// Runs the battles of the story in the game itself, each with the party of its quest. Prints how
// hard they are for players with good and with simple tactics: see docs/balance.md.
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "balance/fighter.h"
#include "balance/story/tactics.h"
#include "battle/flow/battlers.h"
#include "battle/flow/dialogue.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_groups.h"
#include "battle/flow/field_transition.h"
#include "battle/flow/phases.h"
#include "battle/flow/start.h"
#include "common/random.h"
#include "core/host.h"
#include "data/tables/battle_items.h"
#include "data/texts/battle.h"
#include "devtools/start_point.h"
#include "input/keys.h"
#include "party/items.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "platform/settings.h"
#include "runtime/machine.h"
#include "script/party_changes.h"
#include "state/battler_flags.h"
#include "state/features.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_layout.h"

namespace seirinki::balance {
namespace {

struct StoryFight {
    const char* name;
    int quest, group;
    std::optional<int> level{};  ///< if it differs from the level at the start of the quest
};

constexpr StoryFight kFights[] = {
    {"幻影体", 0, 151},
    {"two guards", 1, 150},
    {"ファングリーダー", 5, 152, 8},
    {"連合国　二佐", 9, 154},
    {"ストーンゴーレム", 11, 153},
    {"ゴロツキ", 13, 155},
    {"火の魔人", 18, 156},
    {"ベルナースネーク", 23, 157},
    {"guards of the capital", 25, 160},
    {"エナジー１４００", 26, 158},
    {"ギゼル, first meeting", 26, 159},
    {"ベヒモス", 32, 161},
    {"patrol of カシュナ", 33, 162},
    {"皇国兵　中佐", 34, 163},
    {"用心棒", 35, 164},
    {"スノエル", 38, 165},
    {"水の魔人", 46, 166},
    {"風の魔人", 47, 167},
    {"土の魔人", 47, 168},
    {"光の魔人", 47, 169},
    {"闇の魔人", 47, 170},
    {"火の魔人, again", 47, 171},
    {"ナランダ", 51, 172},
    {"エナジー００１４", 60, 177},
    {"エナジー０００４", 64, 178},
    {"エナジー０００９", 65, 179},
    {"ローズガルド兵長", 66, 174},
    {"castle, east", 66, 180, 124},
    {"castle, west", 66, 181, 125},
    {"バルザード", 66, 182, 126},
    {"ライゼン", 66, 183, 127},
    {"００１４ in the castle", 66, 184, 127},
    {"０００４ in the castle", 66, 185, 127},
    {"０００９ in the castle", 66, 186, 127},
    {"ギゼル", 66, 187, 130},
    {"制御脳", 66, 188, 130},
    {"クラウゼ", 66, 189, 130},
    {"エナジー０００１覚醒体", 67, 176},
    {"エイネルギア", 67, 175},
    // Random battles on the way. Their monsters are picked again for each battle.
    {"around セレナ村", 2, 0},
    {"around ルント村", 3, 1},
    {"cave of ルント", 5, 40},
    {"フェルン監視哨", 9, 41},
    {"around フェルン", 12, 3},
    {"火の神殿", 17, 45},
    {"around セントリア", 20, 5},
    {"ハイム海峡", 23, 46},
    {"エナジタワー", 26, 48},
    {"around リン村", 29, 7},
    {"サンドラ通路", 32, 50},
    {"around スモールタウン", 38, 9},
    {"スノエルの住処", 38, 52},
    {"風の神殿", 47, 56},
    {"クロム峠", 51, 60},
    {"クリスタルタワー", 64, 64},
    {"クロムシルト城", 66, 68},
};

/// The ranks of the arenas: five battles in a row, at the given level.
constexpr StoryFight kArenaRanks[] = {
    {"arena 1, bronze", 24, 190, 30},  {"arena 1, silver", 24, 195, 35},
    {"arena 1, gold", 28, 200, 40},    {"arena 1, platinum", 29, 205, 45},
    {"arena 2, bronze", 43, 210, 70},  {"arena 2, silver", 43, 215, 75},
    {"arena 2, gold", 47, 220, 80},    {"arena 2, platinum", 49, 225, 85},
    {"arena 3, bronze", 53, 230, 90},  {"arena 3, silver", 53, 235, 95},
    {"arena 3, gold", 61, 240, 100},   {"arena 3, platinum", 62, 245, 105},
    {"arena 4, bronze", 67, 250, 140}, {"arena 4, silver", 67, 255, 145},
    {"arena 4, gold", 67, 260, 150},   {"arena 4, platinum", 67, 265, 155},
};

constexpr int kPotionCount = 7, kArenaPotionCount = 20;

/// The totals of all battles against one group with one of the tactics.
struct Report {
    int won = 0, potions = 0;
    double turns = 0, hp_lost_percent = 0;
};

int turn_count = 0;
bool is_verbose = false;
int difficulty = 1;
Tactic current_tactic = nullptr;

/// Prints whose turn it is, the text on the screen and the actions that the enemies plan.
void print_turn(GameLib& app) {
    const int line = displayed_line(app);
    std::printf("%s %d/%d: %s\n   ", BtlChrNameGet(app, acting_battler(app), true).c_str(),
                app.btl_chr_hp[acting_battler(app)], app.btl_chr_hp_max[acting_battler(app)],
                line < 0 ? "–" : get_pname_chg(app, GDAT::btl_msg_tbl[line]).c_str());
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const auto& plan = app.btl_emy_act_keep[idx - app.btl_ply_max];
        if (app.btl_chr_hp[idx] < 1) continue;
        const bool skill = plan[enemy_plan::action] == action::skill;
        std::printf(" %s %d %%: %s%s", BtlChrNameGet(app, idx, true).c_str(),
                    100 * app.btl_chr_hp[idx] / app.btl_chr_hp_max[idx],
                    skill ? std::string(GetSkillName(plan[enemy_plan::skill])).c_str() : "attack",
                    app.btl_chr_flg3[idx] & battler_flag3::next_damage_up ? "!" : "");
    }
    std::printf("\n");
}

void choose_command(GameLib& app) {
    ++turn_count;
    if (is_verbose) print_turn(app);
    current_tactic(app);
}

double party_hp(const GameLib& app) {
    double sum = 0;
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) sum += app.btl_chr_hp[idx];
    return sum;
}

bool is_finished(const GameLib& app) {
    return app.gamPha != kPhaseBattle || app.btl_pha == battle_phase::victory ||
           app.btl_pha == battle_phase::defeat;
}

void begin_fight(GameLib& app, int group) {
    constexpr int kFirstStoryGroup = 150;
    const bool belongs_to_story = group >= kFirstStoryGroup;
    // Scenes start the battles of the story with a request. Random battles have none.
    set(app, saved::feature_request_state,
        belongs_to_story ? feature_state::requested : feature_state::none);
    set(app, saved::monster_group, group);
    PhaBtlInit(app);
    PhaBtlInitData(app);
    PhaBtlInitPlyMake(app);
    PhaBtlInitEmyMake(app);
    PhaBtlInitData2(app);
}

/// Heals the party and gives it this number of potions of the kind that suits its level. Returns
/// the item number of the potion.
int prepare_party(GameLib& app, int potions, int seed) {
    const int potion = potion_for_level(get(app, saved::level_index[0]) + 1);
    for (int item = 0; item < GDAT::btlItemDataTbl.size(); ++item) item_set(app, item, 0);
    item_set(app, potion, potions);
    heal_party(app);
    set_seed(app, RandomStream::game, seed);
    turn_count = 0;
    return potion;
}

/// Runs the battle until one side has won. Returns how many HP the party has lost, including those
/// that it has healed.
double run_fight(GameLib& app) {
    constexpr int kMaxFrames = 400'000;
    double previous_hp = party_hp(app), hp_lost = 0;
    for (int frame = 0; frame < kMaxFrames && !is_finished(app); ++frame) {
        app.joyTrg = kSelect;  // to continue after a message
        PhaBtlMain(app);
        const double current_hp = party_hp(app);
        hp_lost += std::max(0.0, previous_hp - current_hp);
        previous_hp = current_hp;
    }
    return hp_lost;
}

void fight_group(GameLib& app, int group, int seed, Report& report) {
    const int potion = prepare_party(app, kPotionCount, seed);
    begin_fight(app, group);
    double max_hp = 0;
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) max_hp += app.btl_chr_hp_max[idx];
    const double hp_lost = run_fight(app);
    report.won += app.btl_pha == battle_phase::victory;
    report.turns += static_cast<double>(turn_count) / BtlPlayerMaxGet(app);
    report.hp_lost_percent += 100 * hp_lost / max_hp;
    report.potions += kPotionCount - item_get(app, potion);
}

/// Runs a phase of a battle without the parts that only affect rendering.
void run_phase(GameLib& app) {
    switch (app.gamPha) {
        case kPhaseBattleRetry:
            return PhaBtlRetryInit(app);
        case kPhaseBattleScene:
            return PhaBtlInitImg(app);
        case kPhaseBattleData:
            return PhaBtlInitData(app);
        case kPhasePartyModels:
            return load_party_models(app);
        case kPhasePartyBattlers:
            PhaBtlInitPlyMake(app);
            PhaBtlInitEmyMake(app);
            return PhaBtlInitData2(app);
        default:
            app.joyTrg = kSelect;  // to continue after a message
            return PhaBtlMain(app);
    }
}

/// Runs five battles in a row. The party's HP and items carry over from one battle to the next.
void fight_arena_rank(GameLib& app, int group, int seed, Report& report) {
    constexpr int kMaxFrames = 4'000'000, kBattleSeries = 2, kEnergyPotionOffset = 5,
                  kRevivalItem = 20;
    const int potion = prepare_party(app, kArenaPotionCount, seed);
    for (const int item : {potion + kEnergyPotionOffset, kRevivalItem})
        item_set(app, item, kArenaPotionCount);
    set(app, saved::feature_request_state, feature_state::requested);
    set(app, saved::requested_feature, feature::losable_battle);
    set(app, saved::arena_battle, kBattleSeries);
    set(app, saved::monster_group, group);
    PhaBtlInit(app);
    const auto is_lost = [&] {
        return app.gamPha == kPhaseBattle && app.btl_pha == battle_phase::defeat;
    };
    for (int frame = 0; frame < kMaxFrames && app.gamPha != kPhaseBattleEnd && !is_lost(); ++frame)
        run_phase(app);
    report.won += app.gamPha == kPhaseBattleEnd;
    report.turns += static_cast<double>(turn_count) / BtlPlayerMaxGet(app);
    report.potions += kArenaPotionCount - item_get(app, potion);
}

void lower_levels(GameLib& app, int amount) {
    for (int c = 0; c < kCharacters; ++c) {
        const int level_index = get(app, saved::level_index[c]) - amount;
        set(app, saved::level_index[c], std::max(0, level_index));
        lvup_dat_set(app, c, NextExp::set);
        all_stat_add(app, c);
    }
}

using FightFunction = void (*)(GameLib& app, int group, int seed, Report& report);

/// Prepares a game without graphics, at the point of the story where the battle takes place.
void start_before_battle(rt::Machine& machine, GameLib& app, const StoryFight& battle,
                         int levels_below) {
    start_in_story(machine, app, {.quest = battle.quest, .level = battle.level},
                   std::filesystem::path(SEIRINKI_ASSETS) / "story/quests.txt");
    lower_levels(app, levels_below);
    set(app, saved::difficulty, difficulty);
    app.sys->stage = {};  // nothing is drawn
    app.sys->effects = {};
    app.sys->BtlPlyCommandCtrl = choose_command;
}

/// Repeats a battle with the same save and different random numbers. Returns the sum of all
/// results.
Report repeat_fight(GameLib& app, FightFunction fight, int group, int repetitions) {
    const SavedGame saved_game = app;
    Report sum;
    for (int seed = 1; seed <= repetitions; ++seed) {
        static_cast<SavedGame&>(app) = saved_game;
        fight(app, group, seed, sum);
    }
    static_cast<SavedGame&>(app) = saved_game;
    return sum;
}

/// Prints a row of the table: the results of a battle with each tactic.
void print_fight(const StoryFight& battle, FightFunction fight, int repetitions, int levels_below) {
    const std::filesystem::path storage =
        std::filesystem::temp_directory_path() / ("story_fights_" + std::to_string(getpid()));
    rt::Machine machine({.width = 284, .height = 160, .headless = true, .assets = SEIRINKI_ASSETS});
    Host host(machine, {.storage = storage, .seed = 7});
    GameLib& app = host.app();
    start_before_battle(machine, app, battle, levels_below);
    std::printf("| %s | Lv%d |", battle.name, get(app, saved::level_index[0]) + 1);
    for (const Tactic tactic : {attack_first_enemy, choose_automatically, choose_best_action}) {
        current_tactic = tactic;
        const Report sum = repeat_fight(app, fight, battle.group, repetitions);
        std::printf(" %d %% · %.0f · ", 100 * sum.won / repetitions, sum.turns / repetitions);
        if (fight == fight_arena_rank) {
            std::printf("%d |", sum.potions / repetitions);
        } else {
            std::printf("%.0f %% |", sum.hp_lost_percent / repetitions);
        }
        std::fflush(stdout);
    }
    std::printf("\n");
    std::filesystem::remove_all(storage);
}

}  // namespace
}  // namespace seirinki::balance

/// Arguments, all optional: a part of the battles' names, the number of repetitions, by how many
/// levels to lower the party's level, then any of the words "aloud", "hard" and "harder".
int main(int argc, char** argv) {
    using namespace seirinki::balance;
    const char* name_filter = argc > 1 ? argv[1] : "";
    for (int i = 4; i < argc; ++i) {
        is_verbose |= argv[i] == std::string_view("aloud");
        if (argv[i] == std::string_view("hard")) difficulty = seirinki::kHard;
        if (argv[i] == std::string_view("harder")) difficulty = seirinki::kVeryHard;
    }
    const int repetitions = argc > 2 ? std::atoi(argv[2]) : 20,
              levels_below = argc > 3 ? std::atoi(argv[3]) : 0;
    const auto print_table = [&](const char* title, const auto& fights, FightFunction fight) {
        std::printf("| %s | party | only 攻撃 | オート | thinking |\n|---|---|---|---|---|\n",
                    title);
        for (const StoryFight& battle : fights) {
            if (std::string_view(battle.name).find(name_filter) != std::string_view::npos)
                print_fight(battle, fight, repetitions, levels_below);
        }
    };
    print_table("fight", kFights, fight_group);
    print_table("rank", kArenaRanks, fight_arena_rank);
    return 0;
}
