#pragma once

#include <type_traits>

// Types that distinguish numbers of different kinds. Characters, party slots, cells and maps are
// all small numbers and easily confused, so functions declare which kind they take and return.
// Plain ints convert in both directions. A number of another kind doesn't compile.

namespace seirinki {

/// Whether a number of kind `From` may be used as one of kind `To`.
template <class From, class To>
inline constexpr bool converts_to = std::is_same_v<From, To>;

template <class Kind>
class TypedId {
  public:
    constexpr TypedId() = default;
    constexpr TypedId(int value) : value_(value) {}
    template <class Other>
    constexpr TypedId(TypedId<Other> other) : value_(other) {
        static_assert(
            converts_to<Other, Kind>,
            "this is the number of another kind of thing, such as an item instead of a skill");
    }
    constexpr operator int() const { return value_; }

  private:
    int value_ = 0;
};

using CharacterId = TypedId<struct CharacterKind>;  ///< 0 to 5: a party member, in any slot
using PartySlot = TypedId<struct SlotKind>;         ///< 0 to 5: a slot of the party
using FormationCell = TypedId<struct CellKind>;     ///< a cell of a formation: row x 6 + column
using BattlerIndex = TypedId<struct BattlerKind>;   ///< 0 to 14: the party, then the enemies
using BattleArea = TypedId<struct AreaKind>;        ///< 0 to 26: a square of the battle grid
using EncounterAreaId = TypedId<struct EncounterAreaKind>;  ///< a map area with its own monsters
using EnemyGroupId = TypedId<struct GroupKind>;   ///< a group of monsters that fight together
using MapId = TypedId<struct MapNumberKind>;      ///< a map, which can contain several places
using LocationId = TypedId<struct LocationKind>;  ///< a location with a name

// In a battle, party members are numbered like their party slots, and the first areas of the battle
// grid are the cells of the party's formation.
template <>
inline constexpr bool converts_to<SlotKind, BattlerKind> = true;
template <>
inline constexpr bool converts_to<BattlerKind, SlotKind> = true;
template <>
inline constexpr bool converts_to<CellKind, AreaKind> = true;

}  // namespace seirinki
