#pragma once

namespace seirinki {
struct GameLib;

/// Applies what gear, skills and the formation do when a battle begins: readied revivals, an early
/// first turn, raised and lowered values, ailments on both sides.
void PhaBtlInitKoukaChk(GameLib& app);

}  // namespace seirinki
