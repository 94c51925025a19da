#include "battle/flow/timeline.h"

#include <algorithm>
#include <array>
#include <span>
#include <utility>

#include "battle/actions/living_battlers.h"
#include "battle/actions/skill_properties.h"
#include "battle/commands/menu.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battle_series.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "common/clear.h"
#include "common/random.h"
#include "data/tables/skills.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/message_flags.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kTurnUnits = 40;     ///< length of a turn, as a multiple of the average speed
constexpr int kGaugeLength = 422;  ///< length of the gauge that shows a waiting time
/// All waiting times decrease step by step until a battler can act. If none can after this many
/// steps, the first one acts anyway.
constexpr int kMaxRounds = 201;
/// Distance on the gauge between the first waits of two battlers.
constexpr int kFirstWaitStep = 13;
constexpr int kBannerFrames = 90;

/// How a battle opens.
enum class Opening { normal, first_strike, surprised };

/// Calls `visit` for each battler that is in the timeline when it starts, in the order of slots:
/// members, enemies, and companions from the previous battle of a chain.
template <class Visit>
void for_each_participant(const GameLib& app, Visit visit) {
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        const bool is_earlier_companion = app.btl_mayose_next_btl_flg && app.btl_chr_hp[idx] > 0;
        if (IsBtlPlayer(app, idx) || IsBtlEnemy(app, idx) || is_earlier_companion) visit(idx);
    }
}

std::span<std::int16_t> active_queue(const GameLib& app, Timeline& timeline) {
    return {timeline.btl_act_que_tbl.data(), static_cast<std::size_t>(queue_length(app))};
}

/// Returns the queue of the battle itself, not of a copy of its timeline.
std::span<std::int16_t> active_queue(GameLib& app) {
    return active_queue(app, current_timeline(app));
}

/// Sorts by swapping two entries whenever the later one belongs before the earlier one. Other
/// sorting algorithms would order ties differently.
template <class Before>
void exchange_sort(std::span<std::int16_t> queue, Before before) {
    for (std::size_t i = 0; i < queue.size(); ++i) {
        for (std::size_t k = i + 1; k < queue.size(); ++k) {
            if (before(queue[k], queue[i])) std::swap(queue[i], queue[k]);
        }
    }
}

void BtlActQueTblInit(GameLib& app) {
    std::size_t count = 0;
    for_each_participant(app, [&](int idx) {
        app.btl_act_que_tbl[count] = static_cast<std::int16_t>(idx);
        ++count;
    });
    exchange_sort({app.btl_act_que_tbl.data(), count}, [&](int later, int earlier) {
        return app.btl_chr_agl[earlier] < app.btl_chr_agl[later];
    });
}

/// Shortens the first wait of one side, most of all for the fastest battler. The more battlers take
/// part, the more it is shortened.
void shorten_first_waits(GameLib& app, bool is_party_side, int battler_count) {
    int slower_battlers = battler_count;
    for (const int idx : active_queue(app)) {
        if (IsBtlChr(app, idx) != is_party_side) continue;
        --slower_battlers;
        const int percent = 100 * (kGaugeLength - kFirstWaitStep * slower_battlers) / kGaugeLength;
        app.btl_act_que_time_cnt[idx] = app.btl_act_que_time_cnt[idx] * percent / 100;
    }
}

/// Sets the waiting times so that one side acts before the other one gets a turn.
void let_side_act_first(GameLib& app, bool is_party_side) {
    int position = 0;
    for (const int idx : active_queue(app)) {
        if (IsBtlChr(app, idx) != is_party_side) continue;
        app.btl_act_que_time_cnt[idx] =
            position * kFirstWaitStep * average_turn_length(app) / kGaugeLength;
        ++position;
    }
}

void open_normally(GameLib& app) {
    app.btlCountTime = 0;
    app.moji_time = 0;
    const int battler_count =
        std::max<int>(app.btl_ply_max - app.btl_ply_death, app.btl_emy_all_max);
    for (const bool is_party_side : {true, false})
        shorten_first_waits(app, is_party_side, battler_count);
}

/// Opens a battle in which one side takes the other by surprise, and shows a banner about it.
void open_with_surprise(GameLib& app, bool is_party_first) {
    app.btl_moji_flg |= is_party_first ? message_flag::first_strike : message_flag::surprised;
    let_side_act_first(app, is_party_first);
    const bool is_surprised_side_party = !is_party_first;
    shorten_first_waits(app, is_surprised_side_party,
                        is_surprised_side_party ? BtlPlayerMaxGet(app) : app.btl_emy_all_max);
    app.sensei_msg_wait = kBannerFrames;
    if (is_party_first) {
        app.sensei_flg = true;
    } else {
        app.fuiuchi_flg = true;
    }
    BtlMessageReq(app, is_party_first ? message::party_strikes_first : message::taken_by_surprise,
                  {}, kBannerFrames);
}

void BtlActQueDataSet(GameLib& app, Opening opening) {
    BtlActQueTblInit(app);
    if (opening == Opening::normal) {
        open_normally(app);
    } else {
        open_with_surprise(app, opening == Opening::first_strike);
    }
}

/// Probabilities of the two special openings, in percent.
struct OpeningChances {
    int first_strike, surprised;
};
OpeningChances opening_chances(const GameLib& app) {
    const bool is_random =
        app.normalBtlMode && !app.btl_mayose_next_btl_flg && !is_instant_win(app);
    OpeningChances chances{};
    if (is_random) {
        chances = {
            .first_strike = 8 + soubi_kouka_chk(app, kAllMembers, GearEffect::first_strike_chance),
            .surprised = 3};
    }
    const bool is_protected = get(app, saved::difficulty) == kEasy || app.big_emy_flg ||
                              player_num_get(app) != kCharacters ||
                              is_precious_lure(get(app, saved::monster_group));
    if (is_protected) chances.surprised = 0;
    const bool uses_sneaking_formation =
        app.player_max >= kCharacters && Formation{app.btl_jinkei_type} == Formation::no_encounters;
    if (uses_sneaking_formation && app.normalBtlMode && !app.mayose_btl_flg)
        chances.surprised = 100;
    return chances;
}

Opening choose_opening(GameLib& app) {
    // A battle that is fought again opens like the first time.
    if (app.btl_retry_flg && app.sensei_flg) {
        srnd(app);  // the first attempt has used a random number here, too
        return Opening::first_strike;
    }
    const OpeningChances chances =
        app.btl_retry_flg
            ? OpeningChances{.first_strike = 0, .surprised = app.fuiuchi_flg ? 100 : 0}
            : opening_chances(app);
    if (srnd(app) % 100 < chances.first_strike) return Opening::first_strike;
    return srnd(app) % 100 < chances.surprised ? Opening::surprised : Opening::normal;
}

bool can_take_turns(const GameLib& app, int idx) {
    return IsBtlAliveChr(app, idx) && !(app.btl_chr_stat[idx] & ailment::petrified);
}

/// Returns by how much a battler's waiting time decreases in each round.
int speed_of(const GameLib& app, const Timeline& timeline, int idx) {
    constexpr int kMaxAgilityBonus = 30;
    const int base = app.btl_chr_agl[idx], agility_bonus = timeline.btl_chr_add_agl[idx];
    const int gear_bonus = agility_bonus == kMaxAgilityBonus
                               ? soubi_kouka_chk(app, idx, GearEffect::speed_at_max_agl_buff)
                               : 0;
    const int speed = base + app.btl_chr_agl2[idx] + app.btl_chr_agl3[idx] +
                      base * (gear_bonus + agility_bonus + app.btl_chr_add_agl2[idx]) / 100;
    const int half_speed = speed - speed / 2;  // rounded up
    return app.btl_chr_flg2[idx] & battler_flag2::half_speed ? half_speed : speed;
}

/// Sorts the queue if the waiting time of any battler is over, so that its first battler can act.
/// Otherwise, returns false.
bool sort_if_ready(const GameLib& app, Timeline& timeline) {
    const auto queue = active_queue(app, timeline);
    const auto& waiting_times = timeline.btl_act_que_time_cnt;
    const bool is_ready = std::ranges::any_of(
        queue, [&](int idx) { return can_take_turns(app, idx) && waiting_times[idx] <= 0; });
    if (!is_ready) return false;
    exchange_sort(queue, [&](int later, int earlier) {
        return waiting_times[later] < waiting_times[earlier];
    });
    return true;
}

/// Decreases the waiting times until a battler can act. Returns false if none can.
bool advance_time(const GameLib& app, Timeline& timeline) {
    std::array<int, kBattlers> speeds{};
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (can_take_turns(app, idx)) speeds[idx] = speed_of(app, timeline, idx);
    }
    for (int round = 0; round < kMaxRounds; ++round) {
        for (int idx = 0; idx < app.btl_chr_max; ++idx) {
            if (!can_take_turns(app, idx)) continue;
            int& waiting_time = timeline.btl_act_que_time_cnt[idx];
            waiting_time = std::max(0, waiting_time - speeds[idx]);
        }
        if (sort_if_ready(app, timeline)) return true;
    }
    return false;
}

/// Returns how much sooner a battler's next turn comes because of its action, in percent of a turn.
int wait_reduction_percent(const GameLib& app, int idx, const Turn& turn) {
    const SkillRow skill = skill_row(turn.skill);
    const auto gear_bonus = [&](GearEffect effect) { return soubi_kouka_chk(app, idx, effect); };
    int percent = 0;
    const int command = app.main_koudou_data[kept_command::current_row][kept_command::command];
    if (command == menu_command::item) percent += gear_bonus(GearEffect::haste_after_item);
    if (command == menu_command::attack) percent += gear_bonus(GearEffect::haste_after_attack);
    if (!app.isSkillActionMiss && skill.effect1 == SkillCode::self_haste) percent += skill.param1;
    if (app.ijyou_huyo_flg) percent += gear_bonus(GearEffect::haste_on_ailment_inflicted);
    if (app.tag_emy_mahi_flg) percent += skill.param1;  // the skill has hit a paralysed target
    if (!turn.uses_bonuses) return percent;
    constexpr int kFollowUpPercent = 150, kWaitingPercent = 20;
    if (app.isTuigekiKasokuSet) percent += kFollowUpPercent;
    if (app.isTaikiKasoku) percent += kWaitingPercent;
    return percent + app.jakutenKasokuValue + app.killKasokuValue + app.apShouhiKasoku;
}

/// The wait that a skill adds, in percent of a turn: `base_percent` according to the skill's data,
/// `actual_percent` as the battler actually has to pay it.
struct SkillWait {
    int base_percent = 0, actual_percent = 0;
};
SkillWait skill_wait(const GameLib& app, int idx, const Turn& turn) {
    if (!turn.adds_skill_wait) return {};
    const int base_percent = skill_row(turn.skill).wait,
              actual_percent = SkillHandouGet(app, idx, turn.skill);
    if (IsBtlEnemy(app, idx)) {
        const bool is_first_mimic = enemy_kind(app, idx) == kFirstSpecialEnemy;
        return {base_percent, is_first_mimic ? actual_percent / 2 : actual_percent};
    }
    const bool is_free =
        app.use_skill_kill_flg ||
        (turn.skill < kPartySkills && soubi_kouka_chk(app, idx, GearEffect::no_skill_delay)) ||
        (IsSkillTypeMagic(turn.skill) &&
         soubi_kouka_chk(app, idx, GearEffect::no_energy_skill_delay));
    return {base_percent, is_free ? 0 : actual_percent};
}

/// Returns the skill that a battler has used in this turn. If the target has counterattacked since,
/// `selectSkillIdx` is the skill of the counterattack.
int skill_used_by(const GameLib& app, int idx) {
    const bool was_countered =
        (app.other_flg & action_flag::skill_wait) && (app.other_flg & action_flag::counterattack);
    return was_countered ? int{app.btl_chr_skill[idx]} : app.selectSkillIdx;
}

/// Returns the current turn of a battler, to be passed to `add_turn_wait`.
Turn current_turn(const GameLib& app, int idx) {
    const int command = app.main_koudou_data[kept_command::current_row][kept_command::command];
    const bool has_chosen_skill =
        command == menu_command::skill || command == menu_command::break_skill;
    const bool has_used_skill = app.other_flg & action_flag::skill_wait;
    return {.skill = skill_used_by(app, idx),
            .adds_skill_wait = has_used_skill && (IsBtlEnemy(app, idx) || has_chosen_skill),
            .uses_bonuses = true};
}

/// How long a battler waits after a turn. `change_percent` is the difference between the actual
/// delay and the one in the skill's data, in percent of a turn. It is negative if the battler acts
/// sooner.
struct TurnWait {
    int duration, change_percent;
};
TurnWait BtlActQueTimeWaitGet(const GameLib& app, int idx, const Turn& turn) {
    const bool is_gone = app.other_flg & action_flag::actor_is_gone;
    auto [base_percent, actual_percent] = skill_wait(app, idx, turn);
    if (IsBtlEnemy(app, idx))
        actual_percent += soubi_kouka_chk(app, kAllMembers, GearEffect::enemy_delay);
    if (!is_gone) actual_percent -= wait_reduction_percent(app, idx, turn);
    // An enemy that has merged with another one counts as gone, but the new enemy in its slot has
    // to wait, too.
    const bool has_merged = idx == app.btl_union_target[0];
    const int added_percent = is_gone && !has_merged ? 0 : actual_percent;
    return {.duration = average_turn_length(app) + added_percent * average_turn_length(app) / 100,
            .change_percent = actual_percent - base_percent};
}

/// Clears the bonuses that shorten a single wait, once they have been used.
void clear_wait_bonuses(GameLib& app, int idx) {
    if (app.other_flg & action_flag::actor_is_gone) return;
    clear(app.isTuigekiKasokuSet, app.isTaikiKasoku, app.jakutenKasokuValue, app.killKasokuValue,
          app.apShouhiKasoku, app.use_skill_kill_flg, app.MaeAtkChk, app.TwoRankFlg,
          app.EmySizeChk);
    if (app.BtlWaitDownSkillUseFlg) ++app.BtlWaitDownSkillUseCount[idx];
}

}  // namespace

Timeline& current_timeline(GameLib& app) { return app; }
const Timeline& current_timeline(const GameLib& app) { return app; }

void BtlActQueInit(GameLib& app) {
    app.btlChrAverageSpd = static_cast<std::int16_t>(BtlChrAverageSpdGet(app));
    std::fill_n(app.btl_act_que_time_cnt.begin(), app.btl_chr_max, average_turn_length(app));
    BtlActQueDataSet(app, choose_opening(app));
}

void BtlActQueCtrl(GameLib& app) {
    Timeline& timeline = current_timeline(app);
    if (!sort_if_ready(app, timeline)) {
        if (app.act_chr_flg) return;  // the same battler continues its turn
        if (advance_time(app, timeline)) move_icons_for_new_turn(app);
    }
    app.act_chr_flg = true;
    app.btl_chr_flg[acting_battler(app)] &= ~battler_flag::acts_next;
}

int add_turn_wait(const GameLib& app, Timeline& timeline, int idx, const Turn& turn) {
    const TurnWait wait = BtlActQueTimeWaitGet(app, idx, turn);
    int& waiting_time = timeline.btl_act_que_time_cnt[idx];
    waiting_time = std::max(waiting_time + wait.duration, -average_turn_length(app) / 2);
    return wait.change_percent;
}

void BtlActEndTimeSet(GameLib& app, int idx) {
    Timeline& timeline = current_timeline(app);
    const int delay = add_turn_wait(app, timeline, idx, current_turn(app, idx));
    clear_wait_bonuses(app, idx);
    if (delay) show_battler_effect(app, delay < 0 ? kEffectHastened : kEffectDelayed, idx);
}

void write_turn_order(GameLib& app, Timeline timeline) {
    for (std::size_t i = 0; i < app.btl_act_order_tbl.size(); ++i) {
        const std::int16_t head = timeline.btl_act_que_tbl[0];
        app.btl_act_order_tbl[i] = head;
        if (i > 0) add_turn_wait(app, timeline, head, {});  // the current turn is already included
        if (!sort_if_ready(app, timeline)) advance_time(app, timeline);
    }
}

void BtlActOrderTblSet(GameLib& app) {
    const int head = acting_battler(app);
    Turn turn = current_turn(app, head);
    // The skill's own wait counts only if the battler doesn't get another action first.
    if (IsBtlTwoAtionTurn(app, head)) turn.adds_skill_wait = false;
    Timeline timeline = current_timeline(app);
    add_turn_wait(app, timeline, head, turn);
    write_turn_order(app, timeline);
}

int queue_length(const GameLib& app) {
    return std::clamp(app.btl_chr_max - app.btl_chr_death, 0, kBattlers);
}

void add_to_queue(GameLib& app, int idx) {
    app.btl_act_que_time_cnt[idx] = average_turn_length(app);
    const int last = queue_length(app) - 1;  // the length already includes the new battler
    app.btl_act_que_tbl[last] = static_cast<std::int16_t>(idx);
}

int BtlActQueTblIdxGet(const GameLib& app, int idx, int absent) {
    const auto end = app.btl_act_que_tbl.begin() + app.btl_chr_max;
    const auto at = std::find(app.btl_act_que_tbl.begin(), end, idx);
    return at == end ? absent : static_cast<int>(at - app.btl_act_que_tbl.begin());
}

void BtlActQueTblIdxDelete(GameLib& app, int idx) {
    const auto queue = active_queue(app);
    const auto at = std::ranges::find(queue, idx);
    if (at != queue.end()) std::copy(at + 1, queue.end(), at);
}

bool IsBtlTwoAtionTurn(const GameLib& app, int idx) {
    if (app.action_two_flg[idx]) return false;
    if (app.two_active_flg || (app.btl_chr_flg2[idx] & battler_flag2::two_actions)) return true;
    constexpr int kHero = 0;
    return app.soubi_first_turn_act_two_flg && BtlChrChk(app, idx, kHero);
}

int BtlChrAverageSpdGet(const GameLib& app) {
    int sum = 0, count = 0;
    for_each_participant(app, [&](int idx) {
        sum += app.btl_chr_agl[idx];
        ++count;
    });
    return count ? sum / count : 0;
}

int average_turn_length(const GameLib& app) { return kTurnUnits * app.btlChrAverageSpd; }

int BtlActQuePosGet(const GameLib& app, int idx) {
    const int turn = average_turn_length(app);
    if (turn <= 0) return 0;
    return std::clamp(app.btl_act_que_time_cnt[idx] * kGaugeLength / turn, 0, kGaugeLength);
}

}  // namespace seirinki
