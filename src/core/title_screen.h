#pragma once

namespace seirinki {
struct GameLib;

/// Draws the title: layers that fade in one after the other, the logo, six choices.
void TitleDraw(GameLib& app);

/// Handles the player's choice and goes on to its phase.
void TitleCtrl(GameLib& app);

/// Goes on to what the title choice `item` leads to: 0 new game, 1 the automatic save, 2 load,
/// 3 options, 4 help, 5 review.
void changeNextPhasePhaTit(GameLib& app, int item);

/// Draws the white notice that is shown from the start until the version is known, and frees it.
void init_start_draw(GameLib& app);
void init_start_end(GameLib& app);

}  // namespace seirinki
