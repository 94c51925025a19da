#pragma once

namespace seirinki {
struct GameLib;

/// Actions of the party that are counted, for example by the missions and the battle pass.
enum class Deed {
    changed_options,
    read_help,
    changed_tactics,
    played_roulette,
    bought,
    exchanged_ring,
    filled_pot,
    gained_element,
    did_request,
    won_arena_1,
    won_arena_2,
    won_arena_3,
    did_story_quest,
    won_battle,
    defeated_enemy,
    defeated_grand_enemy,
    met_monster,
    opened_box,
    used_energy_skill,
    used_break_skill,
    learned_compound,
    changed_formation,
    dealt_most,  ///< a blow with more damage than ever before (`place::most_damage_dealt`)
    took_most,
};

/// Reports to all functions registered with `count_deeds` that the party has done something `times`
/// times.
void did(GameLib& app, Deed deed, int times = 1);

/// Registers a function that `did` calls for every action, in every `GameLib` object. Registering
/// it again has no effect.
void count_deeds(void (*step)(GameLib& app, Deed deed, int times));

}  // namespace seirinki
