#pragma once

namespace seirinki {
struct GameLib;

/// Actions of the party that are counted, for example by the missions and the battle pass.
enum class CountedAction {
    changed_options,
    read_help,
    changed_tactics,
    played_roulette,
    bought_item,
    exchanged_ring,
    filled_pot,
    gained_element,
    completed_request,
    won_arena_1,
    won_arena_2,
    won_arena_3,
    completed_story_quest,
    won_battle,
    defeated_enemy,
    defeated_variant,
    met_monster,
    opened_treasure_box,
    used_energy_skill,
    used_break_skill,
    learned_compound_skill,
    changed_formation,
    dealt_record_damage,  ///< a blow with more damage than ever before (`saved::max_damage_dealt`)
    took_record_damage,
};

/// Reports to all functions registered with `on_counted_action` that the party has done something
/// `times` times.
void count_action(GameLib& app, CountedAction action, int times = 1);

/// Registers a function that `count_action` calls for every action, in every `GameLib` object.
/// Registering it again has no effect.
void on_counted_action(void (*callback)(GameLib& app, CountedAction action, int times));

}  // namespace seirinki
