#pragma once

#include <string_view>

#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

// A message may end in a choice. Its answers stand in rows over the field; each begins a section of
// the same message. `uin_cnt_copy` counts two marks an answer, as the last frame has drawn them.

/// A treasure box shows its thing in a window, whose phase is the item; with this when there is no
/// room for it.
inline constexpr int kNoRoomForFind = 0x1000;

/// `kaiwa_time` counts the frames since the answers came; where one must hurry, it runs up to this.
inline constexpr int kTimeUp = 270;
/// So long nobody has seen yet that they are asked. `kaiwa_sel_flg`, which is 1 where one must
/// hurry, begins that much higher and counts down.
inline constexpr int kFramesToNotice = 24;

/// Puts the answers in another order; what is stored stays the number in the script.
void shuffle_answers(GameLib& app);

int answer_count(const GameLib& app);
/// Whether the player may take it.
bool answer_open(const GameLib& app, int answer);
/// Top left of an answer's text.
Point answer_place(const GameLib& app, int answer);
/// What the keeper of a shop or an inn asks below the greeting. Each town has its own, unless a
/// script has set `shop_speaker`.
std::string_view keeper_question(const GameLib& app);

/// The rows behind the answers; each can be touched.
void draw_answer_rows(GameLib& app);
/// The player has tapped an answer outside these rows.
void choose_answer(GameLib& app, int answer);
/// Hears the player and goes on at the answer's section.
void choice_step(GameLib& app);

}  // namespace seirinki
