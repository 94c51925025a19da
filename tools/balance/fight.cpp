#include "balance/fight.h"

#include <algorithm>
#include <utility>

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
constexpr int kTurn = 40;
constexpr int kMostActions = 2000;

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
        int speed = 0;
        for (Fighter* fighter : everybody()) speed += fighter->agl;
        average_speed_ = std::max(1, speed / static_cast<int>(everybody().size()));
        for (Fighter* fighter : everybody()) {
            fighter->wait = kTurn * average_speed_ * (80 + roll(20)) / 100;
        }
        while (count(party_) > 0 && count(enemies_) > 0 && outcome_.actions < kMostActions) {
            Fighter& actor = next();
            ++actor.turns;
            ++outcome_.actions;
            actor.wait += kTurn * average_speed_;
            if (actor.enemy)
                enemy_turn(actor);
            else
                party_turn(actor);
        }
        outcome_.won = count(enemies_) == 0;
        outcome_.fallen = static_cast<int>(party_.size()) - count(party_);
        return outcome_;
    }

  private:
    int roll(int sides) { return static_cast<int>(random_() % sides); }

    static int count(const std::vector<Fighter>& side) {
        return static_cast<int>(std::ranges::count_if(side, &Fighter::alive));
    }

    std::vector<Fighter*> everybody() {
        std::vector<Fighter*> all;
        for (Fighter& fighter : party_) all.push_back(&fighter);
        for (Fighter& fighter : enemies_) all.push_back(&fighter);
        return all;
    }

    /// Advances the time until a fighter has a turn.
    Fighter& next() {
        Fighter* first = nullptr;
        double soonest = 0;
        for (Fighter* fighter : everybody()) {
            if (!fighter->alive()) continue;
            const double time = static_cast<double>(fighter->wait) / std::max(1, fighter->agl);
            if (first == nullptr || time < soonest) {
                first = fighter;
                soonest = time;
            }
        }
        for (Fighter* fighter : everybody()) {
            fighter->wait = std::max(0, fighter->wait - static_cast<int>(soonest * fighter->agl));
        }
        first->wait = 0;
        return *first;
    }

    Fighter& anybody(std::vector<Fighter>& side) {
        int place = roll(count(side));
        for (Fighter& fighter : side) {
            if (fighter.alive() && place-- == 0) return fighter;
        }
        return side.front();
    }

    static int element_percent(const SkillRow* skill, const Fighter& target) {
        if (skill == nullptr || !target.enemy) return 100;
        const int element = GDAT::monster_dat_tbl2[target.id].element;
        if (element == 0) return 100;
        const ElementRelation relation = GDAT::zokuJakutenTbl[element - 1];
        if (skill->elements & relation.weak_to) return 150;
        return skill->elements & relation.resists ? 50 : 100;
    }

    /// Returns the average damage, without random variation: attack against defence, or MND against
    /// energy defence.
    static long long expected(const Fighter& actor, const Fighter& target, const SkillRow* skill) {
        const bool energy = skill != nullptr && skill->type <= skill_type::multi_damage;
        long long force = energy ? actor.mnd : actor.atk;
        if (skill != nullptr && skill->effect1 == SkillCode::atk_adds)
            force += actor.atk * skill->param1 / 100;
        const long long guard = energy ? target.mdef : target.def;
        if (guard < 0) return 1;
        long long damage = force * force / std::max(1LL, guard);
        if (skill != nullptr) damage = damage * skill->power * skill->hits / 100;
        return std::max(1LL, damage * element_percent(skill, target) / 100);
    }

    void hit(const Fighter& actor, Fighter& target, const SkillRow* skill) {
        long long damage = expected(actor, target, skill) * (100 + actor.breath) / 100;
        if (skill == nullptr && roll(100) < 2) return;
        if (roll(100) < 3) damage = damage * 125 / 100;
        damage = damage * (90 + roll(21)) / 100;
        damage = std::clamp(damage, 1LL, static_cast<long long>(target.hp));
        target.hp -= static_cast<int>(damage);
        if (!target.enemy) outcome_.hp_lost += static_cast<int>(damage);
    }

    void heal(const Fighter& actor, Fighter& target, const SkillRow& skill) {
        target.hp = std::min(target.max_hp, target.hp + actor.mnd * skill.power / 100);
    }

    /// Returns how many targets a skill hits. Its range codes stand for a column, a row or the
    /// whole side.
    int reach(const SkillRow& skill, const std::vector<Fighter>& side) const {
        const int alive = count(side);
        if (skill.range == 23) return alive;
        if (skill.range == 11) return (alive + 1) / 2;
        return skill.range == 7 ? std::min(alive, 2) : 1;
    }

    void attack(Fighter& actor, Fighter& target, const SkillRow* skill,
                std::vector<Fighter>& side) {
        const bool spread = skill != nullptr && one_each_hit(*skill);
        if (spread) {
            SkillRow blow = *skill;
            blow.hits = 1;
            for (int i = 0; i < skill->hits && count(side) > 0; ++i)
                hit(actor, anybody(side), &blow);
            return;
        }
        hit(actor, target, skill);
        int more = skill == nullptr ? 0 : reach(*skill, side) - 1;
        for (Fighter& other : side) {
            if (more <= 0) break;
            if (&other == &target || !other.alive()) continue;
            hit(actor, other, skill);
            --more;
        }
    }

    static bool one_each_hit(const SkillRow& skill) {
        return skill.type == skill_type::multi_damage ||
               skill.type == skill_type::multi_strike_area;
    }

    // ---- the party

    bool party_heals(Fighter& actor) {
        Fighter& worst = *std::ranges::min_element(party_, {}, [](const Fighter& member) {
            return member.alive() ? static_cast<double>(member.hp) / member.max_hp : 2.0;
        });
        if (worst.hp * 100 > worst.max_hp * 40) return false;
        if (actor.id == 1) {
            for (const int id : {83, 78, 75, 72, 68}) {
                const SkillRow skill = GDAT::skill_data_tbl[id];
                if (skill.learn_rank > rank_ || skill.cost > actor.ep) continue;
                actor.ep -= skill.cost;
                heal(actor, worst, skill);
                return true;
            }
        }
        const int heals = GDAT::btlItemDataTbl[potion_of(worst.level)].amount;
        worst.hp = std::min(worst.max_hp, worst.hp + heals);
        ++outcome_.potions;
        return true;
    }

    /// Returns the fighter's best skill that is clearly worth its energy, or null.
    const SkillRow* party_skill(const Fighter& actor, const Fighter& target) {
        const int tab = GDAT::init_ply_data[actor.id].elements[0];
        const int first = GDAT::skl_start_tbl[tab];
        const long long plain = std::min<long long>(expected(actor, target, nullptr), target.hp);
        const SkillRow* best = nullptr;
        long long best_total = plain * 3 / 2;
        for (int id = first; id < first + 17; ++id) {
            const SkillRow& skill = GDAT::skill_data_tbl.cells.begin()[id];
            if (skill.type > skill_type::strike || skill.learn_rank > rank_) continue;
            if (skill.cost * 4 > actor.ep) continue;  // save some energy for later turns
            const long long one = std::min<long long>(expected(actor, target, &skill), target.hp);
            const long long total = one * reach(skill, enemies_);
            if (total <= best_total) continue;
            best = &skill;
            best_total = total;
        }
        return best;
    }

    void party_turn(Fighter& actor) {
        ++outcome_.party_actions;
        if (party_heals(actor)) return;
        // All members attack the weakest enemy.
        Fighter& target = *std::ranges::min_element(enemies_, {}, [](const Fighter& enemy) {
            return enemy.alive() ? enemy.hp : 2'000'000'000;
        });
        const SkillRow* skill = party_skill(actor, target);
        if (skill != nullptr) actor.ep -= skill->cost;
        attack(actor, target, skill, enemies_);
    }

    // ---- the enemies

    bool holds(const Fighter& actor, const BehaviourEntry& entry) const {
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
                return count(enemies_) >= parameter;
            case behaviour::turn_is:
                return actor.turns == parameter;
            case behaviour::odd_turn:
                return actor.turns % 2 == 1;
            case behaviour::same_kind:
                return count(enemies_) >= parameter;
            default:
                return false;
        }
    }

    /// Returns the skill that the enemy's script chooses for this turn, or 0 for a normal attack.
    int enemy_choice(Fighter& actor) {
        if (std::exchange(actor.follows, false))
            return GDAT::monster_skill_tbl[stats_[actor.id].skills - 1][4];
        const BehaviourScript script = GDAT::btl_emy_thk_tbl[stats_[actor.id].script];
        for (int i = 0; const BehaviourEntry& entry : script.entries) {
            int& used = actor.used[i++];
            if (entry.action > 100 && entry.action != behaviour::use_skill) continue;
            if ((entry.uses > 0 && used >= entry.uses) || !holds(actor, entry)) continue;
            ++used;
            if (entry.action == behaviour::use_skill) return entry.argument;
            return enemy_skill(actor, entry.action);
        }
        return 0;
    }

    int enemy_skill(Fighter& actor, int action_row) {
        int code = 0;
        for (const ChanceCode& chance : GDAT::btl_emy_act_tbl[action_row]) {
            code = chance.code;
            if (roll(100) < chance.percent) break;
        }
        const int set = stats_[actor.id].skills - 1;
        if (code < 2 || set < 0) return 0;
        constexpr int kThenLast = 10;  // the fourth skill now, the fifth in the next turn
        actor.follows = code == kThenLast;
        const int slot = code >= 3 && code <= 7 ? code - 3 : actor.follows ? 3 : actor.turns % 4;
        const int skill = GDAT::monster_skill_tbl[set][slot];
        return skill < 300 ? skill : 0;
    }

    void enemy_turn(Fighter& actor) {
        const int id = enemy_choice(actor);
        const SkillRow row = id == 0 ? SkillRow{} : GDAT::skill_data_tbl[id];
        if (id != 0 && (row.type == skill_type::heal || row.type == skill_type::heal_strike)) {
            for (Fighter& enemy : enemies_) {
                if (enemy.alive() && (row.range == 23 || &enemy == &actor)) heal(actor, enemy, row);
            }
            return;
        }
        if (row.effect1 == SkillCode::next_damage) {
            actor.breath = row.param1;
            actor.wait += kTurn * average_speed_ * row.wait / 100;
            return;
        }
        // Ignore other skills that weaken a target or prepare an attack. Their effects aren't
        // simulated, so the enemy would only lose its turn.
        if (id != 0 && (row.type > skill_type::strike || row.power == 0)) return;
        attack(actor, anybody(party_), id == 0 ? nullptr : &row, party_);
        actor.breath = 0;
    }

    std::vector<Fighter>& party_;
    std::vector<Fighter> enemies_;
    const std::vector<EnemyStats>& stats_;
    int rank_;
    Random& random_;
    int average_speed_ = 1;
    Outcome outcome_;
};

int areas_of(int monster) {
    const int size = GDAT::monster_dat_tbl2[monster].size;
    return size == 1 ? 4 : size == 6 || size == 7 ? 2 : 1;
}

}  // namespace

Outcome fight(std::vector<Fighter>& party, std::vector<Fighter> enemies,
              const std::vector<EnemyStats>& stats, int rank, Random& random) {
    return Fight(party, std::move(enemies), stats, rank, random).run();
}

std::vector<int> draw_group(int group, Random& random) {
    const List<int> row = GDAT::monster_group_tbl[group];
    std::vector<int> monsters;
    if (group >= 150) {
        std::ranges::copy_if(row, std::back_inserter(monsters), [](int id) { return id >= 0; });
        return monsters;
    }
    const int wanted = row[4] + static_cast<int>(random() % (row[5] - row[4] + 1));
    for (int areas = 0, draws = 0; areas < wanted && draws < 201; ++draws) {
        const int luck = static_cast<int>(random() % 100);
        const int monster = row[luck < 40 ? 0 : luck < 70 ? 1 : luck < 90 ? 2 : 3];
        if (monster < 0) continue;
        const auto held = std::ranges::count(monsters, monster);
        if ((monster == row[6] && held >= row[7]) || (monster == row[8] && held >= row[9]))
            continue;
        monsters.push_back(monster);
        areas += areas_of(monster);
    }
    return monsters;
}

}  // namespace seirinki::balance
