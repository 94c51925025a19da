#pragma once

#include <type_traits>

// Types that distinguish numbers of different kinds. Characters, party slots, cells and maps are
// all small numbers and easily confused, so functions declare which kind they take and return.
// Plain ints convert in both directions. A number of another kind doesn't compile.

namespace seirinki {

/// Whether a number of kind `From` may be used as one of kind `To`.
template <class From, class To>
inline constexpr bool counts_as = std::is_same_v<From, To>;

template <class Kind>
class NumberOf {
  public:
    constexpr NumberOf() = default;
    constexpr NumberOf(int value) : value_(value) {}
    template <class Other>
    constexpr NumberOf(NumberOf<Other> other) : value_(other) {
        static_assert(
            counts_as<Other, Kind>,
            "this is the number of another kind of thing, such as an item instead of a skill");
    }
    constexpr operator int() const { return value_; }

  private:
    int value_ = 0;
};

using CharacterNo = NumberOf<struct CharacterKind>;  ///< 0 to 5: a party member, in any slot
using SlotNo = NumberOf<struct SlotKind>;            ///< 0 to 5: a slot of the party
using CellNo = NumberOf<struct CellKind>;            ///< a cell of a formation: row x 6 + column
using BattlerNo = NumberOf<struct BattlerKind>;      ///< 0 to 14: the party, then the enemies
using AreaNo = NumberOf<struct AreaKind>;            ///< 0 to 26: a square of the battle grid
using EncounterAreaNo = NumberOf<struct EncounterAreaKind>;  ///< a map area with its own monsters
using GroupNo = NumberOf<struct GroupKind>;    ///< a group of monsters that fight together
using MapNo = NumberOf<struct MapNumberKind>;  ///< a map, which can contain several places
using PlaceNo = NumberOf<struct PlaceKind>;    ///< a location with a name

// In a battle, party members are numbered like their party slots, and the first areas of the battle
// grid are the cells of the party's formation.
template <>
inline constexpr bool counts_as<SlotKind, BattlerKind> = true;
template <>
inline constexpr bool counts_as<BattlerKind, SlotKind> = true;
template <>
inline constexpr bool counts_as<CellKind, AreaKind> = true;

}  // namespace seirinki
