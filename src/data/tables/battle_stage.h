#pragma once

#include "data/table.h"
#include "data/tables/places.h"

namespace seirinki {

/// A part of a map (scroll stop area, 99 any) with a battle background or light of its own.
struct AreaStage {
    int area;
    int stage;
};

/// Ground patterns low ... high fight on this background.
struct GroundStage {
    int low;
    int high;
    int stage;
};

/// The sun of a battle background; colour parts 0-255.
struct StageLight {
    Place3 angles;
    float intensity;
    float red;
    float green;
    float blue;
};

struct PartyPlace {
    Place3 position;
    Place3 angles;
};

namespace GDAT {

// Which background: by map - 1, then by ground on the world map.
extern const List<int> btl_btbg_tbl;
extern const Table<AreaStage> btl_btbg_chg_tbl;
extern const Table<GroundStage> world_ptn_btl_btbg_tbl;   ///< base layer
extern const Table<GroundStage> world_ptn_btl_btbg_tbl2;  ///< layers 1 and 2
extern const List<int> world_default_btl_btbg_tbl;

// By background 0-25.
extern const List<StageLight> btl_d_light_tbl;
extern const List<int> btbgBloomTbl;  ///< bloom preset, 0 none
/// By map: parts that have the light of another background.
extern const Table<AreaStage> btlLightUseScrollStopTbl;

/// Row 1 while fewer than five members fight.
extern const List<CameraView> btl_cam_dat;

extern const List<PartyPlace> btl_chr_pos_dat_sub;  ///< by party area
extern const List<Place2> btl_chr_scale_data;       ///< by character
extern const List<Place2> cpos_tbl;  ///< by party slot or enemy area - 18, parts of the screen

extern const List<float> sortingLineData;  ///< depth of the first line, and of each further one

// Nobody asks for these yet; each says what it is for.
extern const List<int> layerKoteiBtlTbl;  ///< battles with fighters on fixed layers
/// By background: its light from all sides, for models that are lit.
extern const Table<float> btlAmbientLightTbl;
extern const List<int> btbgLightType;           ///< 1 the background has a lamp of its own, 2 a sun
extern const List<int> btbgLightTypeException;  ///< maps that keep the usual light all the same
/// How models of the party are turned; ours are drawn turned.
extern const List<float> btl_chr_angle_data;
extern const List<std::string_view> sortLayerNameTbl;  ///< layers of a battle, back to front
extern const List<std::string_view> layerNameTbl;      ///< layers of its fighters; ours go by depth

}  // namespace GDAT
}  // namespace seirinki
