#pragma once

#include "data/table.h"
#include "data/tables/places.h"

namespace seirinki {

/// How a normal attack of an enemy looks.
struct EnemyAttackLook {
    int effect;
    int hit_delay;  ///< delay in frames
    int flash;      ///< 0 = none, 1 = effect 704, 2 = effect 707
};

/// Shader settings of a mutated enemy; colour parts 0-255.
struct MutationColour {
    float red;
    float green;
    float blue;
    float alpha;
    float line_weight;
    float line_speed;
    float line_alpha;
};

namespace GDAT {

/// By animation: its name, and its type (0 = trigger, 1 = switch, 2 = never set).
extern const List<std::string_view> emy_anime_name_tbl;
extern const List<int> emy_anime_type_tbl;

// By enemy model 0-57.
extern const List<int> btlEmyBSkillMotion;  ///< animation for skills of motion 2
extern const List<EnemyAttackLook> btl_emy_atk_efe_dat;
extern const List<std::string_view> emyKageStalkerBoneName;  ///< bone that the shadow follows
/// Rows of `emyColerTbl` for mutations of strength, of speed, and of both. Other mutations use row
/// 5.
extern const Table<int> btlEmyHeniIdxTbl;
extern const List<MutationColour> emyColerTbl;

/// By kind of light that an effect emits: its position above the party.
extern const List<Place3> efePointLightPosTbl;
extern const List<Place3> efePointLightPosEmyTbl;  ///< the position above the enemies

// Not used yet.
/// Monsters whose texture changes during a battle.
extern const List<int> boss_tex_chg_monster;
extern const List<int> chgTexTbl;  ///< the texture that they change to
/// Materials of models that have their own texture.
extern const List<std::string_view> matNameTbl;
extern const List<int> itbl;                            ///< number of this texture
extern const List<int> multiMaterialChkObjTbl;          ///< models with several textures
extern const Table<int> multiMaterialChkTexTbl;         ///< the textures of these models
extern const Table<std::string_view> multiMaterialTbl;  ///< the materials that use them

}  // namespace GDAT
}  // namespace seirinki
