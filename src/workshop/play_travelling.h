#pragma once

#include <functional>
#include <string>

#include "workshop/play_walking.h"

namespace seirinki {
enum class Vehicle : int;

/// Goes from map to map, on foot, by warp or aboard, and grows and shops on the way.
class PlayTravelling : public PlayWalking {
  public:
    using PlayWalking::PlayWalking;

    /// Goes to another map and in by its gate: on foot, else by warp, ship or airship. Scenes on
    /// the way are read.
    void travel(int map);
    /// Goes to a cell of any map, unless a scene holds the party already; or to where the story's
    /// mark is.
    void visit(int map, int x, int y);
    void visit();
    /// To a place that the list of the world map offers.
    void warp(int destination);
    /// Fights where monsters live until the party has reached a level.
    void train(int level);
    /// The same until it has so many of a thing that they leave behind.
    void hunt(const std::string& thing, int count);
    /// As `train` on the journey, wherever monsters are strong enough to learn from.
    void expect(int level) { expected_ = level; }
    /// Buys from this map's armourer what is better than the party's gear, as far as the purse
    /// goes, and wears the best; then supplies.
    void outfit();
    /// Sleeps at this map's inn.
    void rest();

  protected:
    /// To near a map to which no way leads on foot.
    void cross_over(int map);
    /// Goes aboard or ashore, by what is drawn for it.
    void press_button();
    void board(Vehicle vehicle);
    void land_near(int destination);
    void cross_to_shore(int x, int y);
    void land_at(int x, int y);
    /// False while a scene holds the party. Monsters may have come as the last one ended.
    bool sets_out();
    void roam(const std::function<bool()>& enough);
    void grow_here();
    /// Walks to somebody who keeps a shop, and buys there.
    void shop(const std::string& keeper, const std::function<void()>& buy);

    int expected_ = 0;
};

}  // namespace seirinki
