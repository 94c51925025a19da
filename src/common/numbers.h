#pragma once

#include <type_traits>

// What a number counts. Characters, party slots, cells and maps are all small numbers, easily taken
// for each other. Functions that others call say which one they want and give: plain ints go in and
// out, another kind doesn't compile.

namespace seirinki {

/// Kinds whose numbers agree.
template <class From, class To>
inline constexpr bool counts_as = std::is_same_v<From, To>;

template <class Kind>
class NumberOf {
  public:
    constexpr NumberOf() = default;
    constexpr NumberOf(int value) : value_(value) {}
    template <class Other>
    constexpr NumberOf(NumberOf<Other> other) : value_(other) {
        static_assert(counts_as<Other, Kind>, "one kind of number is taken for another");
    }
    constexpr operator int() const { return value_; }

  private:
    int value_ = 0;
};

using CharacterNo = NumberOf<struct CharacterKind>;  ///< 0 to 5: who, wherever they are
using SlotNo = NumberOf<struct SlotKind>;            ///< a slot of the party, by order
using CellNo = NumberOf<struct CellKind>;            ///< of a formation: row x 6 + column
using BattlerNo = NumberOf<struct BattlerKind>;      ///< 0 to 14: party, then enemies
using AreaNo = NumberOf<struct AreaKind>;            ///< 0 to 26: a square of the battle grid
using EncounterAreaNo = NumberOf<struct EncounterAreaKind>;  ///< of a map's encounter grid
using GroupNo = NumberOf<struct GroupKind>;                  ///< monsters that come together
using MapNo = NumberOf<struct MapNumberKind>;                ///< a map's files
using PlaceNo = NumberOf<struct PlaceKind>;                  ///< a name in the list of places

// Members fight under the number of their slot, and the party's cells are the first areas.
template <>
inline constexpr bool counts_as<SlotKind, BattlerKind> = true;
template <>
inline constexpr bool counts_as<BattlerKind, SlotKind> = true;
template <>
inline constexpr bool counts_as<CellKind, AreaKind> = true;

}  // namespace seirinki
