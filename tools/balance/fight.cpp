#include "balance/fight.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "battle/flow/enemy_areas.h"
#include "battle/flow/targets.h"
#include "data/tables/battle_items.h"
#include "data/tables/elements.h"
#include "data/tables/encounters.h"
#include "data/tables/enemies.h"
#include "data/tables/enemy_behaviour.h"
#include "data/tables/growth.h"
#include "data/tables/skills.h"

namespace seirinki::balance {
namespace {

// How long a fighter of average speed waits for the next turn.
constexpr int kTurnDuration = 40;
constexpr int kMaxActions = 2000;

// In `skill_type`, energy skills that deal damage come first, then physical ones, then all others.
// Skills that two battlers use together count as others, because they aren't simulated.
bool is_energy_attack(const SkillRow& skill) { return skill.type <= skill_type::multi_damage; }
bool deals_damage(const SkillRow& skill) { return skill.type <= skill_type::strike; }

/// Actions in `btl_emy_act_tbl`.
enum EnemyAction {
    kNormalAttack = 0,
    kFlee = 1,
    kFirstSkill = 3,
    kFifthSkill = 7,
    kFourthThenFifthSkill = 10,  ///< the fifth skill follows in the next turn
};

/// One battle in progress.
class Fight {
  public:
    Fight(std::vector<Fighter>& party, std::vector<Fighter> enemies,
          const std::vector<EnemyStats>& stats, int rank, Random& random)
        : party_(party),
          enemies_(std::move(enemies)),
          stats_(stats),
          rank_(rank),
          random_(random) {}

    Outcome run() {
        schedule_first_turns();
        while (count(party_) > 0 && count(enemies_) > 0 && outcome_.actions < kMaxActions) {
            Fighter& actor = advance_to_next_turn();
            ++actor.turns;
            ++outcome_.actions;
            actor.wait += kTurnDuration * average_speed_;
            if (actor.is_enemy)
                take_enemy_turn(actor);
            else
                take_party_turn(actor);
        }
        outcome_.won = count(enemies_) == 0;
        outcome_.defeated = static_cast<int>(party_.size()) - count(party_);
        return outcome_;
    }

  private:
    int roll(int sides) { return static_cast<int>(random_() % sides); }

    static int count(const std::vector<Fighter>& side) {
        return static_cast<int>(std::ranges::count_if(side, &Fighter::is_alive));
    }

    std::vector<Fighter*> all_fighters() {
        std::vector<Fighter*> all;
        for (Fighter& fighter : party_) all.push_back(&fighter);
        for (Fighter& fighter : enemies_) all.push_back(&fighter);
        return all;
    }

    void schedule_first_turns() {
        const std::vector<Fighter*> all = all_fighters();
        int total_speed = 0;
        for (const Fighter* fighter : all) total_speed += fighter->agl;
        average_speed_ = std::max(1, total_speed / static_cast<int>(all.size()));
        for (Fighter* fighter : all) {
            const int percent = 80 + roll(20);  // varies the order
            fighter->wait = kTurnDuration * average_speed_ * percent / 100;
        }
    }

    /// Advances the time until a fighter has a turn.
    Fighter& advance_to_next_turn() {
        Fighter* first = nullptr;
        double shortest_time = 0;
        for (Fighter* fighter : all_fighters()) {
            if (!fighter->is_alive()) continue;
            const double time = static_cast<double>(fighter->wait) / std::max(1, fighter->agl);
            if (first == nullptr || time < shortest_time) {
                first = fighter;
                shortest_time = time;
            }
        }
        for (Fighter* fighter : all_fighters()) {
            fighter->wait =
                std::max(0, fighter->wait - static_cast<int>(shortest_time * fighter->agl));
        }
        first->wait = 0;
        return *first;
    }

    Fighter& random_living(std::vector<Fighter>& side) {
        int skipped = roll(count(side));
        for (Fighter& fighter : side) {
            if (!fighter.is_alive()) continue;
            if (skipped == 0) return fighter;
            --skipped;
        }
        return side.front();
    }

    static int element_percent(const SkillRow* skill, const Fighter& target) {
        if (skill == nullptr || !target.is_enemy) return 100;
        const int element = GDAT::monster_dat_tbl2[target.id].element;
        if (element == 0) return 100;
        const ElementRelation relation = GDAT::zokuJakutenTbl[element - 1];
        if (skill->elements & relation.weak_to) return 150;
        return skill->elements & relation.resists ? 50 : 100;
    }

    /// Returns the average damage, without random variation: attack against defence, or MND against
    /// energy defence.
    static long long expected_damage(const Fighter& actor, const Fighter& target,
                                     const SkillRow* skill) {
        const bool uses_energy = skill != nullptr && is_energy_attack(*skill);
        long long attack_stat = uses_energy ? actor.mnd : actor.atk;
        if (skill != nullptr && skill->effect1 == SkillCode::atk_scaling)
            attack_stat += actor.atk * skill->param1 / 100;
        const long long defence_stat = uses_energy ? target.mdef : target.def;
        if (defence_stat < 0) return 1;
        long long damage = attack_stat * attack_stat / std::max(1LL, defence_stat);
        if (skill != nullptr) damage = damage * skill->power * skill->hits / 100;
        return std::max(1LL, damage * element_percent(skill, target) / 100);
    }

    void hit(const Fighter& actor, Fighter& target, const SkillRow* skill) {
        long long damage =
            expected_damage(actor, target, skill) * (100 + actor.next_attack_bonus) / 100;
        constexpr int kMissPercent = 2, kCriticalPercent = 3, kCriticalDamagePercent = 125;
        if (skill == nullptr && roll(100) < kMissPercent) return;
        if (roll(100) < kCriticalPercent) damage = damage * kCriticalDamagePercent / 100;
        damage = damage * (90 + roll(21)) / 100;  // varies by 10 %
        damage = std::clamp(damage, 1LL, static_cast<long long>(target.hp));
        target.hp -= static_cast<int>(damage);
        if (!target.is_enemy) outcome_.hp_lost += static_cast<int>(damage);
    }

    void heal(const Fighter& actor, Fighter& target, const SkillRow& skill) {
        target.hp = std::min(target.max_hp, target.hp + actor.mnd * skill.power / 100);
    }

    /// Returns how many targets a skill typically hits.
    static int target_count(const SkillRow& skill, const std::vector<Fighter>& side) {
        const int alive = count(side);
        switch (skill.range) {
            case range_code::side:
                return alive;
            case range_code::row:
                return (alive + 1) / 2;
            case range_code::column:
                return std::min(alive, 2);
            default:
                return 1;
        }
    }

    void attack(Fighter& actor, Fighter& target, const SkillRow* skill,
                std::vector<Fighter>& side) {
        const bool random_targets = skill != nullptr && hits_random_targets(*skill);
        if (random_targets) {
            SkillRow single_hit = *skill;
            single_hit.hits = 1;
            for (int i = 0; i < skill->hits && count(side) > 0; ++i)
                hit(actor, random_living(side), &single_hit);
            return;
        }
        hit(actor, target, skill);
        int remaining_targets = skill == nullptr ? 0 : target_count(*skill, side) - 1;
        for (Fighter& neighbour : side) {
            if (remaining_targets <= 0) break;
            if (&neighbour == &target || !neighbour.is_alive()) continue;
            hit(actor, neighbour, skill);
            --remaining_targets;
        }
    }

    static bool hits_random_targets(const SkillRow& skill) {
        return skill.type == skill_type::multi_damage ||
               skill.type == skill_type::multi_strike_area;
    }

    // ---- the party

    /// Heals the weakest member. Returns false if nobody needs it.
    bool try_to_heal(Fighter& actor) {
        constexpr int kLowHpPercent = 40;
        constexpr double kDefeated = 2;  // more than any fraction of HP, so never the lowest
        Fighter& weakest = *std::ranges::min_element(party_, {}, [](const Fighter& member) {
            return member.is_alive() ? static_cast<double>(member.hp) / member.max_hp : kDefeated;
        });
        if (weakest.hp * 100 > weakest.max_hp * kLowHpPercent) return false;
        constexpr int kHealer = 1;
        if (actor.id == kHealer) {
            for (const int id : {83, 78, 75, 72, 68}) {  // her healing skills, the best one first
                const SkillRow skill = GDAT::skill_data_tbl[id];
                if (skill.learn_rank > rank_ || skill.cost > actor.ep) continue;
                actor.ep -= skill.cost;
                heal(actor, weakest, skill);
                return true;
            }
        }
        const int healed_hp = GDAT::btlItemDataTbl[potion_for_level(weakest.level)].amount;
        weakest.hp = std::min(weakest.max_hp, weakest.hp + healed_hp);
        ++outcome_.potions;
        return true;
    }

    /// Returns the fighter's best skill that is clearly worth its energy, or null.
    const SkillRow* best_party_skill(const Fighter& actor, const Fighter& target) {
        constexpr int kSkillsPerElement = 17;
        const int element = GDAT::init_ply_data[actor.id].elements[0];
        const int first = GDAT::skl_start_tbl[element];
        const long long attack_damage =
            std::min<long long>(expected_damage(actor, target, nullptr), target.hp);
        const SkillRow* best = nullptr;
        long long best_total = attack_damage * 3 / 2;
        for (int id = first; id < first + kSkillsPerElement; ++id) {
            const SkillRow& skill = GDAT::skill_data_tbl.cells.begin()[id];
            if (!deals_damage(skill) || skill.learn_rank > rank_) continue;
            if (skill.cost * 4 > actor.ep) continue;  // save some energy for later turns
            const long long damage =
                std::min<long long>(expected_damage(actor, target, &skill), target.hp);
            const long long total = damage * target_count(skill, enemies_);
            if (total <= best_total) continue;
            best = &skill;
            best_total = total;
        }
        return best;
    }

    void take_party_turn(Fighter& actor) {
        ++outcome_.party_actions;
        if (try_to_heal(actor)) return;
        // All members attack the weakest enemy.
        constexpr int kDefeated = std::numeric_limits<int>::max();  // never the lowest HP
        Fighter& target = *std::ranges::min_element(enemies_, {}, [](const Fighter& enemy) {
            return enemy.is_alive() ? enemy.hp : kDefeated;
        });
        const SkillRow* skill = best_party_skill(actor, target);
        if (skill != nullptr) actor.ep -= skill->cost;
        attack(actor, target, skill, enemies_);
    }

    // ---- the enemies

    /// Whether an enemy follows an entry of its behaviour. All conditions on other enemies are
    /// simplified to the number of living ones.
    bool is_condition_met(const Fighter& actor, const BehaviourEntry& entry) const {
        const int parameter = entry.parameter;
        switch (entry.condition) {
            case behaviour::always:
                return true;
            case behaviour::hp_below:
            case behaviour::hp_below_turn:
                return static_cast<long long>(actor.max_hp) * parameter / 100 >= actor.hp;
            case behaviour::every_turns:
                return parameter > 0 && actor.turns % parameter == 0;
            case behaviour::allies_at_most:
                return count(enemies_) <= parameter;
            case behaviour::allies_at_least:
            case behaviour::same_kind:
                return count(enemies_) >= parameter;
            case behaviour::turn_is:
                return actor.turns == parameter;
            case behaviour::odd_turn:
                return actor.turns % 2 == 1;
            default:
                return false;
        }
    }

    /// Returns the skill that the enemy's script chooses for this turn, or 0 for a normal attack.
    int choose_enemy_skill(Fighter& actor) {
        constexpr int kFifthSkillIndex = 4, kLastChancesRow = 100;
        if (std::exchange(actor.has_follow_up, false))
            return GDAT::monster_skill_tbl[stats_[actor.id].skills - 1][kFifthSkillIndex];
        const BehaviourScript script = GDAT::btl_emy_thk_tbl[stats_[actor.id].script];
        int index = 0;
        for (const BehaviourEntry& entry : script.entries) {
            int& use_count = actor.use_counts[index];
            ++index;
            const bool is_chances_row = entry.action <= kLastChancesRow;
            const bool is_skill = entry.action == behaviour::use_skill;
            if (!is_chances_row && !is_skill) continue;  // other events aren't simulated
            const bool is_used_up = entry.uses > 0 && use_count >= entry.uses;
            if (is_used_up || !is_condition_met(actor, entry)) continue;
            ++use_count;
            return is_skill ? entry.argument : roll_enemy_skill(actor, entry.action);
        }
        return 0;
    }

    /// Picks an action from a row of `btl_emy_act_tbl`. Returns its skill, or 0 for a normal
    /// attack, which also replaces fleeing and skills that the simulation doesn't know.
    int roll_enemy_skill(Fighter& actor, int chances_row) {
        constexpr int kSkillCount = 300;
        int action = kNormalAttack;
        for (const ChanceCode& chance : GDAT::btl_emy_act_tbl[chances_row]) {
            action = chance.code;  // the last one is used if no roll succeeds
            if (roll(100) < chance.percent) break;
        }
        const int skill_set = stats_[actor.id].skills - 1;
        if (action == kNormalAttack || action == kFlee || skill_set < 0) return 0;
        const int skill = GDAT::monster_skill_tbl[skill_set][choose_skill_index(actor, action)];
        return skill < kSkillCount ? skill : 0;
    }

    /// Returns which of its five skills an enemy uses, from 0 to 4. Also stores whether the fifth
    /// skill follows in the next turn.
    static int choose_skill_index(Fighter& actor, int action) {
        const bool is_single_skill = action >= kFirstSkill && action <= kFifthSkill;
        if (is_single_skill) return action - kFirstSkill;
        constexpr int kFourthSkillIndex = 3, kSkillsInTurn = 4;
        actor.has_follow_up = action == kFourthThenFifthSkill;
        return actor.has_follow_up ? kFourthSkillIndex : actor.turns % kSkillsInTurn;
    }

    /// Attacks a random member with a skill, or normally if `skill` is null.
    void attack_party(Fighter& actor, const SkillRow* skill) {
        attack(actor, random_living(party_), skill, party_);
        actor.next_attack_bonus = 0;
    }

    void take_enemy_turn(Fighter& actor) {
        const int id = choose_enemy_skill(actor);
        if (id == 0) return attack_party(actor, nullptr);
        const SkillRow row = GDAT::skill_data_tbl[id];
        if (row.type == skill_type::heal || row.type == skill_type::heal_strike) {
            for (Fighter& enemy : enemies_) {
                if (enemy.is_alive() && (row.range == range_code::side || &enemy == &actor))
                    heal(actor, enemy, row);
            }
            return;
        }
        if (row.effect1 == SkillCode::next_damage_bonus) {
            actor.next_attack_bonus = row.param1;
            actor.wait += kTurnDuration * average_speed_ * row.wait / 100;
            return;
        }
        // Ignore other skills that weaken a target or prepare an attack. Their effects aren't
        // simulated, so the enemy would only lose its turn.
        if (!deals_damage(row) || row.power == 0) return;
        attack_party(actor, &row);
    }

    std::vector<Fighter>& party_;
    std::vector<Fighter> enemies_;
    const std::vector<EnemyStats>& stats_;
    int rank_;
    Random& random_;
    int average_speed_ = 1;
    Outcome outcome_;
};

int occupied_areas(int monster) {
    switch (GDAT::monster_dat_tbl2[monster].size) {
        case enemy_size::block:
            return 4;
        case enemy_size::pair_in_row:
        case enemy_size::pair_in_column:
            return 2;
        default:
            return 1;
    }
}

/// Picks one of the four monsters of a random group, with chances of 40, 30, 20 and 10 %. Returns
/// -1 if the group has fewer monsters and a missing one was picked.
int random_monster(const List<int>& group, Random& random) {
    const int roll = static_cast<int>(random() % 100);
    if (roll < 40) return group[0];
    if (roll < 70) return group[1];
    return group[roll < 90 ? 2 : 3];
}

}  // namespace

Outcome fight(std::vector<Fighter>& party, std::vector<Fighter> enemies,
              const std::vector<EnemyStats>& stats, int rank, Random& random) {
    return Fight(party, std::move(enemies), stats, rank, random).run();
}

std::vector<int> random_monsters(int group, Random& random) {
    constexpr int kFirstFixedGroup = 150;
    const List<int> row = GDAT::monster_group_tbl[group];
    std::vector<int> monsters;
    if (group >= kFirstFixedGroup) {
        std::ranges::copy_if(row, std::back_inserter(monsters), [](int id) { return id >= 0; });
        return monsters;
    }
    constexpr int kMaxDraws = 201;  // the limits may leave no monster that fits
    const int min_areas = row[4], max_areas = row[5];
    const int limited_monster1 = row[6], max_count1 = row[7];
    const int limited_monster2 = row[8], max_count2 = row[9];
    const int target_areas = min_areas + static_cast<int>(random() % (max_areas - min_areas + 1));
    for (int areas = 0, draws = 0; areas < target_areas && draws < kMaxDraws; ++draws) {
        const int monster = random_monster(row, random);
        if (monster < 0) continue;
        const auto count = std::ranges::count(monsters, monster);
        const auto has_reached_limit = [&](int limited_monster, int max_count) {
            return monster == limited_monster && count >= max_count;
        };
        if (has_reached_limit(limited_monster1, max_count1) ||
            has_reached_limit(limited_monster2, max_count2))
            continue;
        monsters.push_back(monster);
        areas += occupied_areas(monster);
    }
    return monsters;
}

}  // namespace seirinki::balance
