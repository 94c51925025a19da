#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// The choices on the title.
namespace title_choice {
enum : int { new_game, automatic_save, load, options, help, review, count };
}

/// Returns the on-screen key of the choice with this text, or -1 if there is none.
int title_choice_key(std::string_view text);

/// Draws the title: layers that fade in one after the other, the logo, and six choices.
void TitleDraw(GameLib& app);

/// Handles the player's choice and switches to its phase.
void TitleCtrl(GameLib& app);

/// Switches to the phase of a title choice.
void changeNextPhasePhaTit(GameLib& app, int item);

/// Draw the logo on a white screen after the start, and free its image.
void init_start_draw(GameLib& app);
void init_start_end(GameLib& app);

}  // namespace seirinki
