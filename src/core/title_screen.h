#pragma once

namespace seirinki {
struct GameLib;

/// Draws the title: layers that fade in one after the other, the logo, six choices.
void TitleDraw(GameLib& app);

/// Hears the player's choice and goes on to its phase.
void TitleCtrl(GameLib& app);

/// What the title choice `item` leads to: 0 new game, 1 the automatic save, 2 load, 3 options,
/// 4 help, 5 review.
void changeNextPhasePhaTit(GameLib& app, int item);

/// The white notice that is up from the start until the version is known, and its end.
void init_start_draw(GameLib& app);
void init_start_end(GameLib& app);

}  // namespace seirinki
