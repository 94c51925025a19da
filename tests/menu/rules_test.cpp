#include <gtest/gtest.h>

#include "party/gear.h"
#include "party/items.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/test_game.h"

using namespace seirinki;
