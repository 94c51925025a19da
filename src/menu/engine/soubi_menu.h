#pragma once

namespace seirinki {
struct GameLib;

/// The engine's equipment menu, above an open menu: what a member of the party wears, and what the
/// bag has instead. `slot` is where its cursor begins (`party/worn.h`).
void menu_soubi_init(GameLib& app, int member, int slot);

}  // namespace seirinki
