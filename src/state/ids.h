#pragma once

// Numbers that are easily mixed up, as types of their own. Use them where one room hands such a
// number to another: `Character{2}`, and `number(who)` for the plain number.

namespace seirinki {

enum class Character : int { none = -1 };  ///< who it is: 0 to 5
enum class PartySlot : int { none = -1 };  ///< place in the party's line: 0 to 5
enum class BattlerSlot : int {
    none = -1
};  ///< place among all who fight: party first, enemies after
enum class BattleArea : int { none = -1 };  ///< cell of the battle grid
enum class ItemId : int { none = -1 };      ///< a kind of item, weapons and armour included
enum class PieceId : int { none = -1 };     ///< one single weapon or piece of armour
enum class SkillId : int { none = -1 };
enum class EnemyId : int { none = -1 };  ///< a kind of enemy
enum class GroupId : int { none = -1 };  ///< enemies that come together

template <class Id>
constexpr int number(Id id) {
    return static_cast<int>(id);
}

}  // namespace seirinki
