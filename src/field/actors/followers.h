#pragma once

namespace seirinki {
struct GameLib;

// One member of the party is seen on the map. The others follow unseen until a scene shows them,
// and the player can put the next one in front: a hop with a turn in the air.

/// One frame of the change; true while it goes on.
bool TopChrChgCtrl(GameLib& app);
/// Whether nothing stands in the way of asking for a change.
bool isEnableChangeFrontCharacter(const GameLib& app);
/// Looks for what asks for a change: the key, or two quick taps on a leader who stands still.
/// `tapped` is where a finger has just come down on the map (in dots, x -1 for none). True when it
/// was meant for the leader.
bool ask_for_change(GameLib& app, bool walks, int tapped_x, int tapped_y);

/// On the map the leader looks like this member of the party.
void look_like_member(GameLib& app, int member);
/// Scenes bring the other five along, and some maps have them stand about: there the party is the
/// hero, whoever leads. Once a frame.
void look_like_hero_in_scenes(GameLib& app);
/// Whether that is so here.
bool only_hero_leads(const GameLib& app);
/// Puts a member of the party in front.
void lead_with(GameLib& app, int member);

/// Sets up the followers behind whoever leads.
void fairy_narabi_reset(GameLib& app);
void fairy_init(GameLib& app);
/// People of the map who walk behind the party (`movement::follows`), each a cell after the one
/// before, and things that drift towards it (20). Once a field frame.
void run_companions(GameLib& app);
/// Brings the followers in, before they are hidden. One frame.
void fairy_end_ctrl(GameLib& app);

}  // namespace seirinki
