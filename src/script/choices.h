#pragma once

#include <string_view>

#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

// A message may end in a choice. Its answers stand in rows over the field; each leads to a section
// of the same message. `uin_cnt_copy` is twice the number of answers that the last frame has drawn,
// since each stands between two marks.

/// The window that shows what was in a treasure box gets the item's number as its phase, plus this
/// if the party has no room for the item.
inline constexpr int kNoRoomForFind = 0x1000;

/// `kaiwa_time` counts the frames since the answers appeared. In a timed choice, time is up when it
/// reaches this.
inline constexpr int kTimeUp = 270;
/// Frames that a player needs to notice a new choice; keys don't answer it until then. In a timed
/// choice `kaiwa_sel_flg`, which is then 1, begins that much higher and counts down.
inline constexpr int kFramesToNotice = 24;

/// Shuffles the answers on the screen. What is stored is still the answer's number in the script.
void shuffle_answers(GameLib& app);

int answer_count(const GameLib& app);
/// Whether the player may choose this answer.
bool answer_open(const GameLib& app, int answer);
/// Top left of an answer's text.
Point answer_place(const GameLib& app, int answer);
/// Returns what the keeper of a shop or an inn asks below the greeting, or nothing elsewhere. Each
/// town has its own questions, unless a script has set `shop_speaker`.
std::string_view keeper_question(const GameLib& app);

/// Draws the rows behind the answers. Each can be tapped.
void draw_answer_rows(GameLib& app);
/// Chooses an answer that the player has tapped in a window of its own, not in these rows.
void choose_answer(GameLib& app, int answer);
/// Handles the player's input, and goes on at the section of the chosen answer.
void choice_step(GameLib& app);

}  // namespace seirinki
