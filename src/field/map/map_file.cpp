/*
 * Picks the map whose files are loaded and reads them into memory. Both readers pass the map
 * number through MapFileIdxChgChk first, so that layers and terrain kinds change together.
 */
#include "field/map/map_file.h"

#include "data/tables/map_files.h"
#include "platform/data_files.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

MapFile read_map_file(const GameLib& app, const std::string& name) {
    if (name.empty()) return {};
    const rt::FileContent file = read_data_file(app, name);
    const auto* bytes = reinterpret_cast<const std::int8_t*>(file.bytes.data());
    return MapFile({bytes, bytes + file.bytes.size()});
}

}  // namespace

int MapFileIdxChgChk(const GameLib& app, MapId map) {
    // The first matching row wins and its result isn't looked up again. If two rows test the same
    // variable for a map, the one with min_value 20 must precede the one with 10.
    for (int i = 0; i < GDAT::mapLoadFileChgTbl.size(); ++i) {
        const List<int> row = GDAT::mapLoadFileChgTbl[i];
        const int changed_map = row[0], variable = row[1], min_value = row[2], other_map = row[3];
        if (changed_map == map && get(app, saved::save16(variable)) >= min_value) return other_map;
    }
    return map;
}

MapFile map_data_read(const GameLib& app, MapFileKind kind, MapId map) {
    return read_map_file(app, map_ptn_file(MapFileIdxChgChk(app, map), kind));
}

MapFile read_terrain_kinds(const GameLib& app, MapId map) {
    return read_map_file(app, map_cell_file(MapFileIdxChgChk(app, map)));
}

}  // namespace seirinki
