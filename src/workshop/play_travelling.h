#pragma once

#include <functional>
#include <string>

#include "workshop/play_walking.h"

namespace seirinki {
enum class Vehicle : int;

/// Goes from map to map, on foot, by warp, ship or airship, and trains and shops on the way.
class PlayTravelling : public PlayWalking {
  public:
    using PlayWalking::PlayWalking;

    /// Goes to another map and enters it by its gate: on foot, else by warp, ship or airship.
    /// Scenes on the way are read.
    void travel(int map);
    /// Goes to a cell of any map, or, without a cell, to the map of the story's next goal. Does
    /// nothing if a scene holds the party already.
    void visit(int map, int x, int y);
    void visit();
    /// Warps to a place that the world map lists.
    void warp(int destination);
    /// Fights where monsters live until the party has reached a level.
    void train(int level);
    /// Fights until the party has so many of a thing that monsters leave behind.
    void hunt(const std::string& thing, int count);
    /// From now on trains up to this level while travelling, wherever monsters are strong enough to
    /// learn from.
    void expect(int level) { expected_ = level; }
    /// Buys supplies if this map sells them, then gear from its armourer that is better than the
    /// party's, as far as the gold goes, and wears the best.
    void outfit();
    /// Sleeps at this map's inn.
    void rest();

  protected:
    /// Gets near a map to which no way leads on foot: by warp, ship or airship.
    void cross_over(int map);
    /// Goes aboard or ashore: presses the confirm key, or taps the button that is drawn for it.
    void press_button();
    void board(Vehicle vehicle);
    void land_near(int destination);
    void cross_to_shore(int x, int y);
    void land_at(int x, int y);
    /// Wins a battle that may have begun just as the last scene ended; false while a scene holds
    /// the party.
    bool sets_out();
    void roam(const std::function<bool()>& enough);
    void grow_here();
    /// Walks to a shopkeeper, calls `buy` while the shop is open, and leaves it.
    void shop(const std::string& keeper, const std::function<void()>& buy);

    int expected_ = 0;
};

}  // namespace seirinki
