#pragma once

#include "bake/baker.h"
#include "bake/map_painter.h"

namespace bake {

/// Creates the image of a small map, with one pixel per half cell.
Job mini_map_job(const Folders& folders, const std::string& picture, const MapPainter& map);

/// Create images for map authors in the folder `maps/` next to the assets: the whole map, and the
/// same with markers for everything that is invisible on it. Scripts only affect the second one.
Job map_picture_job(const Folders& folders, const std::string& name, const MapPainter& map);
Job marked_map_job(const Folders& folders, const fs::path& text, int number, const MapPainter& map);

/// Creates an image that shows all maps.
Job contact_sheet_job(const Folders& folders, const std::vector<std::string>& names);

/// Creates an image of all tiles and things of a tile family, with their names.
Job tile_list_job(const Folders& folders, const std::string& family);

}  // namespace bake
