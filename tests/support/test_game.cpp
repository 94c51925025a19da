#include "support/test_game.h"

TestGame::TestGame() {
    app.width = 1136;
    app.height = 640;
}
