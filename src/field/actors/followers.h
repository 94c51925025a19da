#pragma once

namespace seirinki {
struct GameLib;

// The map shows one member of the party, the leader. The others follow invisibly until a scene
// shows them. The player can make the next member the leader: the character hops, turns in the air
// and changes its appearance.

/// Runs one frame of a change of the leader. Returns true until the change is complete.
bool TopChrChgCtrl(GameLib& app);
/// Whether the player can change the leader now.
bool isEnableChangeFrontCharacter(const GameLib& app);
/// Starts a change of the leader if the player requests one: by the key, or by two quick taps on a
/// leader who stands still. `tapped_x` and `tapped_y` are the position on the map, in pixels, that
/// a finger has just touched; `tapped_x` is -1 if there is none. Returns true if that tap was on
/// the leader.
bool handle_leader_change_input(GameLib& app, bool is_walking, int tapped_x, int tapped_y);

/// The image of the leader on the map. Its pictures depend on which member leads the party.
inline constexpr int kLeaderImage = 1;
/// Gives the leader on the map the appearance of this party member.
void set_leader_appearance(GameLib& app, int member);
/// In scenes, and on maps where party members stand around as separate characters, shows the party
/// as the hero, whoever leads it. Call once per frame.
void update_leader_appearance(GameLib& app);
/// Whether the party currently has to look like the hero (see `update_leader_appearance`).
bool must_look_like_hero(const GameLib& app);
/// Makes a party member the leader.
void set_leader(GameLib& app, int member);

/// Sets up the order of the followers behind the leader. `fairy_init` also moves them to the
/// leader's position.
void fairy_narabi_reset(GameLib& app);
void fairy_init(GameLib& app);
/// Moves the map's characters that walk behind the party (`movement::companion`), each a cell
/// behind the previous one, and those that drift towards it (`movement::drifts_to_party`). Call
/// once per field frame.
void update_companions(GameLib& app);
/// Runs one frame of the followers that a scene has shown: they walk along the leader's trail. If
/// they have to disappear (`fairy_end_flg`), hides them once all of them have reached the leader.
void fairy_end_ctrl(GameLib& app);

}  // namespace seirinki
