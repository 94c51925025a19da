#pragma once

#include <string>
#include <vector>

#include "data/tables/activities.h"
#include "data/tables/auto_battle.h"
#include "data/tables/battle_cast.h"
#include "data/tables/battle_items.h"
#include "data/tables/crafting.h"
#include "data/tables/encounters.h"
#include "data/tables/enemies.h"
#include "data/tables/enemy_behaviour.h"
#include "data/tables/enemy_stats.h"
#include "data/tables/equipment.h"
#include "data/tables/formations.h"
#include "data/tables/growth.h"
#include "data/tables/items.h"
#include "data/tables/missions.h"
#include "data/tables/monster_book.h"
#include "data/tables/shops.h"
#include "data/tables/skill_lists.h"
#include "data/tables/skills.h"

namespace seirinki {

/// Modifiable copies of the tables that refer to each other, so that a test can break a single row.
struct DesignTables {
    DesignTables();

    std::vector<SkillRow> skills;
    std::vector<std::vector<int>> compound_ranks;
    std::vector<SupportChoice> support;

    std::vector<MonsterKind> monsters;
    std::vector<EnemyStats> stats;
    std::vector<std::vector<int>> skill_sets;
    std::vector<BehaviourScript> scripts;
    std::vector<std::vector<int>> groups;
    std::vector<std::vector<int>> area_groups;
    std::vector<int> monster_book;
    std::vector<EnemySpeech> speeches;

    std::vector<ItemRow> items;
    std::vector<BattleItem> battle_items;
    std::vector<int> prices;
    std::vector<std::vector<ShopStock>> shops;
    std::vector<BoxPrize> gacha_prizes;
    std::vector<PanelMission> missions;
    std::vector<ItemCount> roulette;
    std::vector<StartingMember> members;
    std::vector<std::vector<FormationGoal>> formation_goals;
};

/// Returns all errors in the tables, one per line: "table row: error".
std::vector<std::string> find_table_errors(const DesignTables& design);

}  // namespace seirinki
