#pragma once

namespace seirinki {
struct GameLib;

/// Opens the engine's equipment menu on top of the open menu. It shows the equipment of a party
/// member and the alternatives in the bag. The cursor starts on `slot` (`party/equipped_gear.h`).
void menu_soubi_init(GameLib& app, int member, int slot);

}  // namespace seirinki
