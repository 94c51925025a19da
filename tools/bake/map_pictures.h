#pragma once

#include "bake/baker.h"
#include "bake/map_painter.h"

namespace bake {

/// Makes the picture of a small map, with one dot for half a cell.
Job mini_map_job(const Folders& folders, const std::string& picture, const PaintedMap& map);

/// Make pictures for people who draw maps, under `maps/` beside the assets: the whole map, and the
/// same with marks for all that can't be seen on it. Scripts only change the second.
Job map_picture_job(const Folders& folders, const std::string& name, const PaintedMap& map);
Job marked_map_job(const Folders& folders, const fs::path& text, int number, const PaintedMap& map);

/// Puts all maps on one sheet.
Job contact_sheet_job(const Folders& folders, const std::vector<std::string>& names);

/// Makes a picture with all tiles and things of a family and their names.
Job tile_list_job(const Folders& folders, const std::string& family);

}  // namespace bake
