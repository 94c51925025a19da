#pragma once

#include <optional>

#include "state/types.h"

namespace seirinki {
struct GameLib;
struct EffectRequest;

// What battles ask of effects.

/// Whether the player wants to see them now.
bool IsBtlEffectDrawOk(const GameLib& app);
/// Whether they are to leave out what moves the picture or makes it flicker.
bool effects_are_light(const GameLib& app);
/// Whether the effect that the battle waits for, `battle_efe_idx`, has hit or is over.
bool IsBtlEffectDrawEnd(const GameLib& app);
/// Whether anything still burns, flies or moves somebody; the rest dies down by itself.
bool effects_are_busy(const GameLib& app);
/// Lets a battler, or with -1 everybody, suffer who is about to be hurt.
void seize(GameLib& app, int battler);
/// Whether what has struck a battler still burns, blows or shines on it.
bool is_under_effect(const GameLib& app, int battler);
/// Whether a miss, or a guard that takes it all, is everything that came of it.
bool was_missed(const GameLib& app, int battler);

/// Makes battler `act_idx` the one who acts in the effects asked for next.
void BtlEffectRequestInit(GameLib& app, int act_idx);

/// What an enemy's plain blow is seen to be: a sword cuts, a large fist smashes. `usual` where
/// nothing else is said.
int seen_blow(const GameLib& app, int attacker, int usual);
/// Whether it strikes, shoots or spits from where it stands.
bool strikes_from_afar(const GameLib& app, int attacker);

inline constexpr int kWhereItIs = 2;  ///< a mode: not its own place, but where its model is now
/// Writes a battler's place, in hundredths of a unit, to `efe_pos`. A battler that stands nowhere
/// changes nothing.
void efe_pos_set(GameLib& app, int idx, int mode = 0);
/// Asks for an effect on a battler; the request's place counts from theirs. Its entry, or -1.
int request_effect_on(GameLib& app, int idx, const EffectRequest& request, int mode = 0);
/// The same place in scene units; none for an enemy without an area, such as a defeated one.
std::optional<Vec3> standing_place(const GameLib& app, int idx);
/// The same, moved by `ofsX` hundredths.
Vec3 tag_pos_vec_get(const GameLib& app, int idx, int ofsX = 0);

/// Lets the effects on the targets of this action begin one after the other, ten frames apart, and
/// forgets that again.
void BtlEffectWaitSet(GameLib& app);
void BtlEffectWaitClear(GameLib& app);

/// The sign that a blow is thrown back at `idx`.
void BtlReflectEffect(GameLib& app, int idx, int wait);
inline constexpr int kAfterMirror = 20;  ///< frames until what is thrown back arrives

bool IsNonEffectSkill(int sklID);
int BtlSkillHatudouEffectNoGet(const GameLib& app);  ///< shown before a skill
int BtlDropItemEffectNoGet(int item_no, int rare);   ///< `rare` from 0 to 2

/// Where the light of the next effect is, seen from the effect, by how its targets stand (-1: as
/// the effect itself has it) and an area of their side.
void efe_point_light_set(GameLib& app, int type, int area);
Vec3 GetEfePointLightPos(const GameLib& app);
constexpr float kOwnPlace = 99;  ///< in its parts: there the effect's own place counts
constexpr int kLitSide = 3;      ///< a type: the middle of a whole side

/// All that a battle has shown and asked for goes at once.
void remove_battle_effects(GameLib& app);
/// Stops them, unseen, and lets them go on.
void pause_battle_effects(GameLib& app, bool paused);

/// The battle's camera, for `draw3d_camera`.
void BtlCameraSet(GameLib& app, int type);

}  // namespace seirinki
