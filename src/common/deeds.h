#pragma once

namespace seirinki {
struct GameLib;

/// What the party does, as far as anybody keeps count.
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
    dealt_most,  ///< more damage than ever before: `place::most_damage_dealt`
    took_most,
};

/// It has happened, so many times. Missions, the pass and whoever else keeps count hear of it.
void did(GameLib& app, Deed deed, int times = 1);

/// From now on `step` hears of all deeds, in every game.
void count_deeds(void (*step)(GameLib& app, Deed deed, int times));

}  // namespace seirinki
