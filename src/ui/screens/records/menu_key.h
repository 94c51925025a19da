#pragma once

#include <memory>

#include "ui/framework/soft_button.h"

namespace seirinki::XdGUI {

/// The key "メニューへ" of screens that may lie over the field; hidden where the menu lies below.
std::unique_ptr<UiSoftButton> menu_key(GameLib& app, const Mapper& screen);

}  // namespace seirinki::XdGUI
