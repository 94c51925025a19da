#pragma once

namespace seirinki {
struct GameLib;

/// Applies the effects that equipment, skills and the formation have at the start of a battle:
/// prepared revivals, an early first turn, raised and lowered stats, and ailments on both sides.
void PhaBtlInitKoukaChk(GameLib& app);

}  // namespace seirinki
