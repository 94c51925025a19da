#pragma once

#include <functional>
#include <string>

#include "workshop/play_walking.h"

namespace seirinki {
enum class Vehicle : int;

/// Travels from map to map on foot, by warp, ship or airship; also trains, shops and rests.
class PlayTravelling : public PlayWalking {
  public:
    using PlayWalking::PlayWalking;

    /// Goes to another map and enters it through its gate: on foot if possible, otherwise by warp,
    /// ship or airship. Continues through scenes on the way.
    void travel(int map);
    /// Goes to a cell of any map or, without arguments, to the map of the story's next goal. Does
    /// nothing if a scene is running.
    void visit(int map, int x, int y);
    void visit();
    /// Warps to a place that the world map lists.
    void warp(int destination);
    /// Fights random encounters until the party has reached a level.
    void train(int level);
    /// Fights random encounters until the party has `count` of an item that monsters drop.
    void hunt(const std::string& thing, int count);
    /// From now on, trains up to this level while travelling, in areas where the monsters are
    /// strong enough.
    void expect(int level) { expected_ = level; }
    /// Buys supplies if this map has a shop for them, then buys and equips better gear from the
    /// armourer, as far as the party's gold allows.
    void outfit();
    /// Sleeps at this map's inn.
    void rest();

  protected:
    /// Travels by warp, ship or airship to a place near a map that can't be reached on foot.
    void cross_over(int map);
    /// Boards or leaves a ship or airship: presses the confirm key, or taps its on-screen button.
    void press_button();
    void board(Vehicle vehicle);
    void land_near(int destination);
    void cross_to_shore(int x, int y);
    void land_at(int x, int y);
    /// Prepares to walk: wins a battle that may have started right after the last scene. Returns
    /// false if a scene is running.
    bool sets_out();
    void roam(const std::function<bool()>& enough);
    void grow_here();
    /// Walks to a shopkeeper, calls `buy` while the shop is open, and leaves it.
    void shop(const std::string& keeper, const std::function<void()>& buy);

    int expected_ = 0;
};

}  // namespace seirinki
