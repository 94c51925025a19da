#pragma once

#include "data/table.h"
#include "data/tables/points.h"

namespace seirinki {

/// How a normal attack of an enemy looks.
struct EnemyAttackLook {
    int effect;
    int hit_delay;  ///< frames until the hit
    int run;        ///< 0 = attacks from its place, 1 = runs to the target, 2 = runs fast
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

/// By animation: the name of the animator parameter that starts it, and how this parameter is set
/// (0 = once, as a trigger, 1 = on and off, 2 = never).
extern const List<std::string_view> emy_anime_name_tbl;
extern const List<int> emy_anime_type_tbl;

// Indexed by enemy model 0-57.
extern const List<int> btlEmyBSkillMotion;  ///< animation if `skl_hatudou_motion_type` is 2
extern const List<EnemyAttackLook> btl_emy_atk_efe_dat;
extern const List<std::string_view> emyKageStalkerBoneName;  ///< bone that the shadow follows
/// Rows of `emyColerTbl` for mutations of strength, of speed, and of both. Other mutations use row
/// 5.
extern const Table<int> btlEmyHeniIdxTbl;
extern const List<MutationColour> emyColerTbl;

/// By kind of light that an effect emits: its position above the party.
extern const List<Point3> efePointLightPosTbl;
extern const List<Point3> efePointLightPosEmyTbl;  ///< the position above the enemies

// Not used yet: everything below.
/// Monsters whose texture changes during a battle.
extern const List<int> boss_tex_chg_monster;
extern const List<int> chgTexTbl;  ///< the texture that they change to
/// Materials of models that have their own texture.
extern const List<std::string_view> matNameTbl;
extern const List<int> itbl;                            ///< the texture of each of these materials
extern const List<int> multiMaterialChkObjTbl;          ///< models with several textures
extern const Table<int> multiMaterialChkTexTbl;         ///< the textures of these models
extern const Table<std::string_view> multiMaterialTbl;  ///< the materials that use them

}  // namespace GDAT
}  // namespace seirinki
