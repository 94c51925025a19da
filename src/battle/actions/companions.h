#pragma once

namespace seirinki {
struct GameLib;

// Companions: little helpers that a skill calls. They take an empty place beside their master, are
// as strong as it to some percent, and act by themselves. Their eight kinds stand in
// `hitogataStatusTbl`.

/// Calls whom the chosen skill calls, one or four.
void BtlHitogataShoukan(GameLib& app);
/// A companion whose turn it is prepares the skill that its kind knows.
void BtlHitogataSkillSet(GameLib& app);

}  // namespace seirinki
