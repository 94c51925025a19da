#pragma once

namespace seirinki {
struct GameLib;

/// Whether the story has passed one of its gates (0 to 29), which open features and places.
bool StoryHensuChk(const GameLib& app, int gate);

/// How far the story is, as one bit: the goods and finds of that time carry the same one.
int StoryShopRankGet(const GameLib& app);
/// The number of that bit: 0, or 2 to 12.
int StoryShopRankIdxGet(const GameLib& app);

}  // namespace seirinki
