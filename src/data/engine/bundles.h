#pragma once

#include "data/table.h"

// Six bundles hold what can be downloaded. Music bundles come first, data bundles after them.
namespace seirinki::SYSDAT {

extern const Table<std::string_view> bgm_in_bundle_tbl;
extern const Table<std::string_view> data_in_bundle_tbl;
extern const List<int> sub_download_file_tbl;  ///< by bundle: parts that it is fetched in

}  // namespace seirinki::SYSDAT
