#pragma once

namespace seirinki {
struct GameLib;

// What scripts tell of shops, once the scene is over.

enum class StoryNews {
    listed = 0,
    goods = 1,
    exchange = 2
};  ///< by the variable that asks: 5874 to 5876

/// `value` is the notice, counted from 1, or the shop whose goods are new.
void tell_story_news(GameLib& app, StoryNews kind, int value);

}  // namespace seirinki
