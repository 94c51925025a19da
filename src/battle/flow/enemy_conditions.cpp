#include "battle/flow/enemy_conditions.h"

#include <algorithm>

#include "battle/actions/ailments.h"
#include "battle/actions/living.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/warnings.h"
#include "data/tables/enemy_behaviour.h"
#include "party/roster.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kUnable = ailment::paralysis | ailment::rock;

int living_enemies(const GameLib& app) { return BtlLivingCountGet(app, Living::enemies); }

bool hp_at_most(const GameLib& app, int idx, int percent) {
    return BtlHpCalc(app.btl_chr_hp_max[idx], percent) >= app.btl_chr_hp[idx];
}

/// Whether the enemy had at most `percent` percent of its HP when it made its plan. What the enemy
/// says in its turn has to match its action, which was planned before the last hit.
bool hp_at_most_when_planned(const GameLib& app, int idx, int percent) {
    const auto& plan = app.btl_emy_act_keep[idx - app.btl_ply_max];
    const int hp = plan[enemy_plan::luck] ? plan[enemy_plan::hp] : app.btl_chr_hp[idx];
    return BtlHpCalc(app.btl_chr_hp_max[idx], percent) >= hp;
}

bool is_multiple(int turns, int of) { return of == 0 ? turns == 0 : turns % of == 0; }

bool somebody_fallen_for(const GameLib& app, int turns) {
    const auto fallen = app.btl_chr_death_turn.begin();
    return std::any_of(fallen, fallen + app.btl_emy_all_max,
                       [&](int count) { return count >= turns; });
}

/// Returns how many living enemies have none of these ailments. If `kind` is -1, counts enemies of
/// every kind.
int able_enemies(const GameLib& app, int kind, int ailments) {
    int count = 0;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_hp[idx] < 1 || (app.btl_chr_stat[idx] & ailments)) continue;
        count += kind < 0 || app.btl_emy_no[idx - app.btl_ply_max] == kind;
    }
    return count;
}

/// Counts the odd turns of a battler. Returns true on every `number`th of them.
bool is_odd_turn_number(GameLib& app, int idx, int number) {
    if (app.btl_chr_turn[idx] % 2 == 0 || ++app.btl_chr_kisuu_turn_cnt[idx] != number) return false;
    app.btl_chr_kisuu_turn_cnt[idx] = 0;
    return true;
}

bool members_fallen(const GameLib& app, int how_many) {
    constexpr int kAll = 6;
    const int members = BtlPlayerMaxGet(app);
    if (how_many == kAll) return app.btl_ply_death == members;
    const auto hp = app.btl_chr_hp.begin();
    return std::any_of(hp, hp + members, [](int one) { return one < 1; });
}

bool is_member(const GameLib& app, CharacterNo character) {
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        if (GetCharaID(app, idx) == character) return true;
    }
    return false;
}

int reflecting_members(const GameLib& app) {
    int count = 0;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        const int mirrors = mark::reflects_energy | mark::reflects_blow;
        count += app.btl_chr_hp[idx] > 0 && (app.btl_chr_flg[idx] & mirrors);
    }
    return count;
}

bool any_of_party(const GameLib& app, int ailments) {
    const auto stat = app.btl_chr_stat.begin();
    return std::any_of(stat, stat + app.btl_ply_max, [&](int one) { return one & ailments; });
}

/// Whether any member's maximum HP can still be lowered, which means that it isn't 1 yet.
bool party_has_hp(const GameLib& app) {
    const auto most = app.btl_chr_hp_max.begin();
    return std::any_of(most, most + BtlPlayerMaxGet(app), [](int hp) { return hp != 1; });
}

bool enemies_need_cure(const GameLib& app) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (GetIjyouAllNum(app, idx) || GetStatusDownAllNum(app, idx, false)) return true;
    }
    return false;
}

bool is_weakened(const GameLib& app, int idx) {
    constexpr int kAiling =
        ailment::any_target | ailment::any_poison | ailment::rampage | ailment::darkness;
    return app.btl_chr_add_agl[idx] < 0 || app.btl_chr_add_str[idx] < 0 ||
           app.btl_chr_add_def[idx] < 0 || app.btl_chr_add_mnd[idx] < 0 ||
           (app.btl_chr_stat[idx] & kAiling);
}

}  // namespace

bool holds_in_turn(GameLib& app, int idx, const BehaviourEntry& entry) {
    const int value = entry.parameter, turn = app.btl_chr_turn[idx];
    switch (entry.condition) {
        case behaviour::always:
            return true;
        case behaviour::hp_below:
        case behaviour::hp_below_turn:
            return hp_at_most(app, idx, value);
        case behaviour::every_turns:
            return is_multiple(turn, value);
        case behaviour::allies_at_most:
            return living_enemies(app) <= value;
        case behaviour::same_kind:
            return able_enemies(app, app.btl_emy_no[idx - app.btl_ply_max], kUnable) >= value;
        case behaviour::turn_is:
            return turn == value;
        case behaviour::fallen_for:
            return somebody_fallen_for(app, value);
        case behaviour::allies_at_least:
            return living_enemies(app) >= value;
        case behaviour::somebody_able:
            return (able_enemies(app, -1, kUnable) > 0) >= value;
        case behaviour::skill_count:
            return app.skl_count[idx] == value;
        case behaviour::odd_turn:
            return turn % 2 != 0;
        case behaviour::stock_at_least:
            return app.btl_ply_enazi[idx] >= value;
        case behaviour::odd_turn_count:
            return is_odd_turn_number(app, idx, value);
        default:
            return false;
    }
}

bool holds_as_event(const GameLib& app, int idx, const BehaviourEntry& entry) {
    const int value = entry.parameter, turn = app.btl_chr_turn[idx];
    const bool acts = IsBtlActiveChr(app, idx);
    switch (entry.condition) {
        case behaviour::hp_below:
            return hp_at_most(app, idx, value);
        case behaviour::hp_below_turn:
            return acts && hp_at_most_when_planned(app, idx, value);
        case behaviour::every_turns:
            return acts && is_multiple(turn, value);
        case behaviour::allies_at_most:
            return acts && living_enemies(app) <= value;
        case behaviour::member_fallen:
            return members_fallen(app, value);
        case behaviour::member_present:
            return is_member(app, value);
        case behaviour::turn_is:
            return acts && turn == value;
        case behaviour::fallen_for:
            return acts && somebody_fallen_for(app, value);
        case behaviour::mirrors_at_least:
            return acts && reflecting_members(app) >= value;
        case behaviour::somebody_able:
            return (able_enemies(app, -1, kUnable | ailment::seal) > 0) >= value;
        case behaviour::skill_count:
            return acts && app.skl_count[idx] == value;
        case behaviour::battle_turn:
            return app.btl_all_trun == value;
        case behaviour::odd_turn:
            return acts && turn % 2 != 0;
        case behaviour::stock_at_least:
            return app.btl_ply_enazi[idx] >= value;
        case behaviour::before_skill:
        case behaviour::before_great_blow:
            // Warn only during the party's turns, when the party can still react to the enemies'
            // plans.
            return IsBtlChr(app, acting_battler(app)) && has_warning(app, idx, entry);
        default:
            return false;
    }
}

bool BtlEmyAdditionalConditionCheck(const GameLib& app, int idx, int condition, bool event_skill) {
    switch (condition) {
        case behaviour::weakened:
            return is_weakened(app, idx);
        case behaviour::party_has_hp:
            return party_has_hp(app);
        case behaviour::friends_need_cure:
            return enemies_need_cure(app);
        case behaviour::skill_out_of_turn:
            return event_skill;
        case behaviour::ailing:
            return BtlIjouFlgChk(app, idx);
        case behaviour::unlinked:
            return app.BtlHpLinkIdx[idx] == -1;
        case behaviour::party_targeted:
            return any_of_party(app, ailment::any_target);
        case behaviour::even_turn:
            return app.btl_chr_turn[idx] % 2 == 0;
        default:
            return true;
    }
}

}  // namespace seirinki
