#include <gtest/gtest.h>

#include "party/gear.h"
#include "party/items.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "support/test_game.h"

using namespace seirinki;
