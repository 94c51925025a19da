#pragma once

#include "data/table.h"

namespace seirinki {

// Battlers have a number: 0 none, 1 fire, 2 water, 3 earth, 4 wind, 5 light, 6 dark. Skills have a
// set, bit number - 1.

/// Icon of a compound skill with exactly these elements.
struct ElementSetIcon {
    int elements;
    int icon;
};

/// Sets of elements that hurt a battler more and less.
struct ElementRelation {
    int weak_to;
    int resists;
};

namespace GDAT {

extern const List<int> zokuIconTbl;  ///< by element - 1
extern const List<ElementSetIcon> compMagicZokuIconTbl;
extern const Table<int> skillZokuIconTbl;           ///< by character, for their own skills
extern const List<int> emyZokuIconTbl;              ///< by element
extern const List<ElementRelation> zokuJakutenTbl;  ///< by element - 1

}  // namespace GDAT
}  // namespace seirinki
