#pragma once

#include "data/table.h"
#include "data/tables/points.h"

namespace seirinki {

/// A part of a map with its own battle background or light. `area` is a scroll-stop area, or 99 for
/// any.
struct AreaBackground {
    int area;
    int background;
};

/// Battles on the ground patterns from `first_pattern` to `last_pattern` use this background.
struct GroundBackground {
    int first_pattern;
    int last_pattern;
    int background;
};

/// The sunlight of a battle background. Colour components range from 0 to 255.
struct BackgroundLight {
    Point3 angles;
    float intensity;
    float red;
    float green;
    float blue;
};

struct MemberPosition {
    Point3 position;
    Point3 angles;
};

namespace GDAT {

// The background of a battle: by map - 1, and by ground on the world map.
extern const List<int> btl_btbg_tbl;
extern const Table<AreaBackground> btl_btbg_chg_tbl;
extern const Table<GroundBackground> world_ptn_btl_btbg_tbl;   ///< base layer
extern const Table<GroundBackground> world_ptn_btl_btbg_tbl2;  ///< layers 1 and 2
extern const List<int> world_default_btl_btbg_tbl;

// Indexed by background 0-25.
extern const List<BackgroundLight> btl_d_light_tbl;
extern const List<int> btbgBloomTbl;  ///< bloom preset, 0 = none
/// By map: the parts that use the light of another background.
extern const Table<AreaBackground> btlLightUseScrollStopTbl;

/// The camera of a battle: row 1 while fewer than five members fight, otherwise row 0.
extern const List<CameraView> btl_cam_dat;

extern const List<MemberPosition>
    btl_chr_pos_dat_sub;  ///< positions of party members, indexed by area
/// Sizes of party members, indexed by character.
extern const List<Point2> btl_chr_scale_data;
/// Positions that are used for battlers without a model, as fractions of the screen. Indexed by
/// party slot, or by enemy area - 18.
extern const List<Point2> cpos_tbl;

/// The drawing layers of a battle, which sort the battlers by depth: where the first layer begins,
/// and the depth of each layer.
extern const List<float> sortingLineData;

// Not used yet: everything below.
extern const List<int> layerKoteiBtlTbl;  ///< battles whose battlers are drawn on fixed layers
/// By background: its ambient light, for models that react to light.
extern const Table<float> btlAmbientLightTbl;
extern const List<int> btbgLightType;           ///< 1 = the background has its own lamp, 2 = a sun
extern const List<int> btbgLightTypeException;  ///< maps that keep the usual light nevertheless
/// Rotation of the party's models; the present models are already drawn rotated.
extern const List<float> btl_chr_angle_data;
extern const List<std::string_view> sortLayerNameTbl;  ///< layers of a battle, back to front
/// Layers for the battlers of a battle. Unused, because the battlers are sorted by depth.
extern const List<std::string_view> layerNameTbl;

}  // namespace GDAT
}  // namespace seirinki
