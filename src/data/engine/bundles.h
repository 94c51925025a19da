#pragma once

#include "data/table.h"

// The data that can be downloaded lies in six bundles, first those with music, then those with
// other data.
namespace seirinki::SYSDAT {

extern const Table<std::string_view> bgm_in_bundle_tbl;
extern const Table<std::string_view> data_in_bundle_tbl;
/// By bundle: number of parts in which it is downloaded.
extern const List<int> sub_download_file_tbl;

}  // namespace seirinki::SYSDAT
