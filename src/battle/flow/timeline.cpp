#include "battle/flow/timeline.h"

#include <algorithm>
#include <array>
#include <span>
#include <utility>

#include "battle/actions/skill_rows.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/chains.h"
#include "battle/flow/messages.h"
#include "common/clear.h"
#include "common/random.h"
#include "data/tables/skills.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/worn.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"
#include "state/message_marks.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kTurnUnits = 40;  ///< length of a turn, as a multiple of the average speed
constexpr int kGauge = 422;     ///< length of the gauge that shows a waiting time
/// All waiting times decrease step by step until a battler can act. If none can after this many
/// steps, the first one acts anyway.
constexpr int kMostRounds = 201;
constexpr int kBannerFrames = 90;

/// How a battle opens.
enum class Opening { normal, first_strike, surprised };

/// Calls `visit` for each battler that is in the timeline when it starts, in the order of slots.
template <class Visit>
void for_each_fighter(const GameLib& app, Visit visit) {
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        const bool companion = app.btl_mayose_next_btl_flg && app.btl_chr_hp[idx] > 0;
        if (IsBtlPlayer(app, idx) || IsBtlEnemy(app, idx) || companion) visit(idx);
    }
}

std::span<std::int16_t> live_queue(const GameLib& app, Timeline& line) {
    return {line.btl_act_que_tbl.data(), static_cast<std::size_t>(queue_length(app))};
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
    for_each_fighter(
        app, [&](int idx) { app.btl_act_que_tbl[count++] = static_cast<std::int16_t>(idx); });
    exchange_sort({app.btl_act_que_tbl.data(), count}, [&](int later, int earlier) {
        return app.btl_chr_agl[earlier] < app.btl_chr_agl[later];
    });
}

/// Shortens the first wait of one side, most of all for the fastest battler. The more battlers take
/// part, the more it is shortened.
void stagger(GameLib& app, bool party, int fighters) {
    int ahead = fighters - 1;
    for (const int idx : live_queue(app, app)) {
        if (IsBtlChr(app, idx) != party) continue;
        int& counter = app.btl_act_que_time_cnt[idx];
        counter = counter * ((kGauge * 100 - 1300 * ahead--) / kGauge) / 100;
    }
}

/// Sets the waiting times so that one side acts before the other one gets a turn.
void put_first(GameLib& app, bool party) {
    int place = 0;
    for (const int idx : live_queue(app, app)) {
        if (IsBtlChr(app, idx) != party) continue;
        app.btl_act_que_time_cnt[idx] = place++ * app.btlChrAverageSpd * 520 / kGauge;
    }
}

void BtlActQueDataSet(GameLib& app, Opening opening) {
    if (opening == Opening::normal) {
        app.btlCountTime = 0;
        app.moji_time = 0;
        BtlActQueTblInit(app);
        const int fighters =
            std::max<int>(app.btl_ply_max - app.btl_ply_death, app.btl_emy_all_max);
        stagger(app, true, fighters);
        stagger(app, false, fighters);
        return;
    }
    const bool party = opening == Opening::first_strike;
    app.btl_moji_flg |= party ? message_mark::first_strike : message_mark::surprised;
    BtlActQueTblInit(app);
    put_first(app, party);
    stagger(app, !party, party ? app.btl_emy_all_max : BtlPlayerMaxGet(app));
    app.sensei_msg_wait = kBannerFrames;
    (party ? app.sensei_flg : app.fuiuchi_flg) = true;
    BtlMessageReq(app, party ? say::party_strikes_first : say::taken_by_surprise, {},
                  kBannerFrames);
}

/// Probabilities of the two special openings, in percent.
struct OpeningChances {
    int first_strike, surprised;
};
OpeningChances opening_chances(const GameLib& app) {
    const bool rolls = app.normalBtlMode && !app.btl_mayose_next_btl_flg && !is_won_at_once(app);
    OpeningChances chances{};
    if (rolls) chances = {8 + soubi_kouka_chk(app, -1, WornEffect::first_strikes), 3};
    if (!get(app, place::difficulty) || app.big_emy_flg || player_num_get(app) != kCharacters ||
        is_precious_lure(get(app, place::monster_group)))
        chances.surprised = 0;
    if (app.player_max >= kCharacters &&
        Formation{app.btl_jinkei_type} == Formation::no_encounters && app.normalBtlMode &&
        !app.mayose_btl_flg)
        chances.surprised = 100;
    return chances;
}

Opening choose_opening(GameLib& app) {
    OpeningChances chances{0, app.fuiuchi_flg ? 100 : 0};
    if (!app.btl_retry_flg) {
        chances = opening_chances(app);
    } else if (app.sensei_flg) {
        srnd(app);
        return Opening::first_strike;
    }
    if (srnd(app) % 100 < chances.first_strike) return Opening::first_strike;
    return srnd(app) % 100 < chances.surprised ? Opening::surprised : Opening::normal;
}

bool is_present(const GameLib& app, int idx) {
    return app.btl_chr_hp[idx] > 0 || (app.btl_chr_flg3[idx] & mark3::isolated);
}

bool gets_turns(const GameLib& app, int idx) {
    return is_present(app, idx) && !(app.btl_chr_stat[idx] & ailment::rock);
}

/// Returns by how much a battler's waiting time decreases in each round.
int speed_of(const GameLib& app, const Timeline& line, int idx) {
    constexpr int kHighestRank = 30;
    const int base = app.btl_chr_agl[idx], rank = line.btl_chr_add_agl[idx];
    const bool more = rank == kHighestRank && IsBtlPlayer(app, idx);
    const int bonus = more ? soubi_kouka_chk(app, idx, WornEffect::more_top_speed) : 0;
    const int speed = base + app.btl_chr_agl2[idx] + app.btl_chr_agl3[idx] +
                      base * (bonus + rank + app.btl_chr_add_agl2[idx]) / 100;
    return app.btl_chr_flg2[idx] & mark2::half_speed ? speed - speed / 2 : speed;
}

/// Whether the waiting time of any battler is over. If so, sorts the queue, so that its first
/// battler can act.
bool is_ready(const GameLib& app, Timeline& line) {
    const auto queue = live_queue(app, line);
    const auto& counters = line.btl_act_que_time_cnt;
    const bool ready = std::ranges::any_of(
        queue, [&](int idx) { return gets_turns(app, idx) && counters[idx] <= 0; });
    if (ready) {
        exchange_sort(queue,
                      [&](int later, int earlier) { return counters[later] < counters[earlier]; });
    }
    return ready;
}

/// Decreases the waiting times until a battler can act. Returns false if none can.
bool run_on(const GameLib& app, Timeline& line) {
    std::array<int, kBattlers> steps{};
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (gets_turns(app, idx)) steps[idx] = speed_of(app, line, idx);
    }
    for (int round = 0; round < kMostRounds; ++round) {
        for (int idx = 0; idx < app.btl_chr_max; ++idx) {
            if (!gets_turns(app, idx)) continue;
            int& counter = line.btl_act_que_time_cnt[idx];
            counter = std::max(0, counter - steps[idx]);
        }
        if (is_ready(app, line)) return true;
    }
    return false;
}

/// Returns how much sooner a battler's next turn comes because of its action, in percent of a turn.
int time_won(const GameLib& app, int idx, const Turn& turn) {
    const SkillRow skill = skill_row(turn.skill);
    const auto worn = [&](WornEffect effect) {
        return IsBtlPlayer(app, idx) ? soubi_kouka_chk(app, idx, effect) : 0;
    };
    int won = 0;
    const int kind = app.main_koudou_data[0][1];
    if (IsBtlChr(app, idx) && kind == 3) won += worn(WornEffect::sooner_after_item);
    if (IsBtlChr(app, idx) && kind == 0) won += worn(WornEffect::sooner_after_blow);
    if (!app.isSkillActionMiss && skill.effect1 == SkillCode::comes_sooner) won += skill.param1;
    if (app.ijyou_huyo_flg) won += worn(WornEffect::sooner_after_ailment);
    if (app.tag_emy_mahi_flg) won += skill.param1;
    if (!turn.earned) return won;
    return won + (app.isTuigekiKasokuSet ? 150 : 0) + (app.isTaikiKasoku ? 20 : 0) +
           app.jakutenKasokuValue + app.killKasokuValue + app.apShouhiKasoku;
}

/// The wait that a skill adds, in percent of a turn: `of_row` according to the skill's data, `paid`
/// as the battler actually has to pay it.
struct SkillCost {
    int of_row = 0, paid = 0;
};
SkillCost skill_cost(const GameLib& app, int idx, const Turn& turn) {
    constexpr int kChest = 999;
    if (!turn.pays_skill) return {};
    const int wait = skill_row(turn.skill).wait, paid = SkillHandouGet(app, idx, turn.skill);
    if (IsBtlEnemy(app, idx))
        return {wait, app.btl_emy_no[idx - app.btl_ply_max] == kChest ? paid / 2 : paid};
    const bool free = app.use_skill_kill_flg ||
                      (turn.skill < kPartySkills &&
                       soubi_kouka_chk(app, idx, WornEffect::own_skills_without_wait)) ||
                      (IsSkillTypeMagic(turn.skill) &&
                       soubi_kouka_chk(app, idx, WornEffect::energy_skills_without_wait));
    return {wait, free ? 0 : paid};
}

/// Returns the current turn of a battler, to be passed to `pay_turn`.
Turn turn_now(const GameLib& app, int idx) {
    const int kind = app.main_koudou_data[0][1];
    const bool used = app.other_flg & action_mark::skill_wait;
    // After a counterattack by the target, `selectSkillIdx` is the skill of the counterattack. The
    // skill that the battler itself has used is in `btl_chr_skill`.
    const bool answered = used && (app.other_flg & action_mark::counterattack);
    return {answered ? int{app.btl_chr_skill[idx]} : app.selectSkillIdx,
            used && (IsBtlEnemy(app, idx) || kind == 1 || kind == 2), true};
}

/// How long a battler waits after a turn. `later` is the difference between the actual delay and
/// the one in the skill's data, in percent of a turn. It is negative if the battler acts sooner.
struct Wait {
    int counter, later;
};
Wait BtlActQueTimeWaitGet(const GameLib& app, int idx, const Turn& turn) {
    const bool changes = !(app.other_flg & action_mark::no_wait_change);
    SkillCost cost = skill_cost(app, idx, turn);
    if (IsBtlEnemy(app, idx)) cost.paid += soubi_kouka_chk(app, -1, WornEffect::enemies_later);
    Wait wait{turn_length(app), 0};
    if (changes || idx == app.btl_union_target[0]) {
        if (changes) cost.paid -= time_won(app, idx, turn);
        wait.counter += app.btlChrAverageSpd * cost.paid * kTurnUnits / 100;
    }
    wait.later = cost.paid - cost.of_row;
    return wait;
}

/// Clears the bonuses that shorten a single wait, once they have been used.
void spend_won_time(GameLib& app, int idx) {
    if (app.other_flg & action_mark::no_wait_change) return;
    clear(app.isTuigekiKasokuSet, app.isTaikiKasoku, app.jakutenKasokuValue, app.killKasokuValue,
          app.apShouhiKasoku, app.use_skill_kill_flg, app.MaeAtkChk, app.TwoRankFlg,
          app.EmySizeChk);
    if (app.BtlWaitDownSkillUseFlg) ++app.BtlWaitDownSkillUseCount[idx];
}

}  // namespace

void BtlActQueInit(GameLib& app) {
    app.btlChrAverageSpd = static_cast<std::int16_t>(BtlChrAverageSpdGet(app));
    std::fill_n(app.btl_act_que_time_cnt.begin(), app.btl_chr_max, turn_length(app));
    BtlActQueDataSet(app, choose_opening(app));
}

void BtlActQueCtrl(GameLib& app, bool turn_ended, bool first) {
    if (!turn_ended && !first) return;
    const bool ready = is_ready(app, app);
    if (!ready && app.act_chr_flg) return;
    if (!ready && run_on(app, app) && !first) {
        for (auto& row : app.keep_act_order_tbl) row[3] = 1;
    }
    app.act_chr_flg = true;
    app.btl_chr_flg[acting_battler(app)] &= ~mark::quick;
}

int pay_turn(const GameLib& app, Timeline& line, int idx, const Turn& turn) {
    const Wait wait = BtlActQueTimeWaitGet(app, idx, turn);
    int& counter = line.btl_act_que_time_cnt[idx];
    counter = std::max(counter + wait.counter, -turn_length(app) / 2);
    return wait.later;
}

void BtlActEndTimeSet(GameLib& app, int idx) {
    const int later = pay_turn(app, app, idx, turn_now(app, idx));
    spend_won_time(app, idx);
    if (later) show_on_battler(app, later < 0 ? kEffectSooner : kEffectLater, idx);
}

void show_order(GameLib& app, Timeline line) {
    for (std::size_t i = 0; i < app.btl_act_order_tbl.size(); ++i) {
        const std::int16_t head = line.btl_act_que_tbl[0];
        app.btl_act_order_tbl[i] = head;
        if (i > 0) pay_turn(app, line, head, {});
        if (!is_ready(app, line)) run_on(app, line);
    }
}

void BtlActOrderTblSet(GameLib& app) {
    const int head = acting_battler(app);
    Turn turn = turn_now(app, head);
    turn.pays_skill = turn.pays_skill && !IsBtlTwoAtionTurn(app, head);
    Timeline line = app;
    pay_turn(app, line, head, turn);
    show_order(app, line);
}

int queue_length(const GameLib& app) {
    return std::clamp(app.btl_chr_max - app.btl_chr_death, 0, kBattlers);
}

int BtlActQueTblIdxGet(const GameLib& app, int idx, int absent) {
    const auto end = app.btl_act_que_tbl.begin() + app.btl_chr_max;
    const auto at = std::find(app.btl_act_que_tbl.begin(), end, idx);
    return at == end ? absent : static_cast<int>(at - app.btl_act_que_tbl.begin());
}

void BtlActQueTblIdxDelete(GameLib& app, int idx) {
    const auto queue = live_queue(app, app);
    const auto at = std::ranges::find(queue, idx);
    if (at != queue.end()) std::copy(at + 1, queue.end(), at);
}

bool IsBtlTwoAtionTurn(const GameLib& app, int idx) {
    if (app.action_two_flg[idx]) return false;
    if (app.two_active_flg || (app.btl_chr_flg2[idx] & mark2::two_actions)) return true;
    return app.soubi_first_turn_act_two_flg && IsBtlPlayer(app, idx) && GetCharaID(app, idx) == 0;
}

int BtlChrAverageSpdGet(const GameLib& app) {
    int sum = 0, count = 0;
    for_each_fighter(app, [&](int idx) {
        sum += app.btl_chr_agl[idx];
        ++count;
    });
    return count ? sum / count : 0;
}

int turn_length(const GameLib& app) { return kTurnUnits * app.btlChrAverageSpd; }

int BtlActQuePosGet(const GameLib& app, int idx) {
    const int turn = turn_length(app);
    if (turn <= 0) return 0;
    return std::clamp(app.btl_act_que_time_cnt[idx] * kGauge / turn, 0, kGauge);
}

}  // namespace seirinki
