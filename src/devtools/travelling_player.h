#pragma once

#include <functional>
#include <string>

#include "devtools/walking_player.h"

namespace seirinki {
enum class Vehicle : int;

/// Travels from map to map on foot, by warp, ship or airship; also trains, shops and rests.
class TravellingPlayer : public WalkingPlayer {
  public:
    using WalkingPlayer::WalkingPlayer;

    /// Goes to another map and enters it through its gate: on foot if possible, otherwise by warp,
    /// ship or airship. Continues through scenes on the way.
    void travel_to_map(int map);
    /// Goes to a cell of any map or, without arguments, to the map of the story's next goal. Does
    /// nothing if a scene is running.
    void travel_to_cell(int map, int x, int y);
    void travel_to_goal();
    /// Warps to a place that the world map lists.
    void warp_to_place(int destination);
    /// Fights random encounters until the party has reached a level.
    void train_to_level(int level);
    /// Fights random encounters until the party has `count` of an item that monsters drop.
    void hunt_item(const std::string& name, int count);
    /// From now on, trains up to this level while travelling, in areas where the monsters are
    /// strong enough.
    void set_expected_level(int level) { expected_level_ = level; }
    /// Buys supplies if this map has a shop for them, then buys and equips better gear from the
    /// armourer, as far as the party's gold allows. Uses up the gear left in the bag to enhance the
    /// gear that the party wears.
    void outfit_party();
    /// Sleeps at this map's inn.
    void rest_at_inn();

  protected:
    /// Travels by warp, ship or airship to a place near a map that can't be reached on foot.
    void travel_by_warp_or_vehicle(int map);
    /// Warps out of a cave or dungeon: to its entrance if possible, otherwise to any place.
    void warp_out_of_map(int map);
    /// Boards or leaves a ship or airship: presses the confirm key, or taps its on-screen button.
    void press_vehicle_button();
    void board_vehicle(Vehicle vehicle);
    void land_near(int destination);  ///< a place, as numbered in `world_places`
    /// Flies to a cell of the world map if it can't be reached on foot. Needed for shores without a
    /// town to warp to.
    void fly_to_shore(Position cell);
    /// Steers the ship or airship to a cell and goes ashore beside it.
    void land_at(Position cell);
    /// Prepares to walk: wins a battle that may have started right after the last scene. Returns
    /// false if a scene is running.
    bool prepare_to_walk();
    void fight_until(const std::function<bool()>& is_done);
    /// Whether monsters attack the party where it is now.
    bool has_random_encounters() const;
    /// Trains up to the expected level, if the monsters here are strong enough for that.
    void train_here();
    /// Walks to a shopkeeper, calls `buy` while the shop is open, and leaves it.
    void visit_shop(const std::string& keeper, const std::function<void()>& buy);

    static constexpr int kNoTraining = 0;
    int expected_level_ = kNoTraining;  ///< see `set_expected_level`
};

}  // namespace seirinki
