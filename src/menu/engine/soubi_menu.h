#pragma once

namespace seirinki {
struct GameLib;

/// Opens the engine's equipment menu above the open menu. It shows what a party member wears, and
/// what the bag has instead. The cursor begins on `slot` (`party/worn.h`).
void menu_soubi_init(GameLib& app, int member, int slot);

}  // namespace seirinki
