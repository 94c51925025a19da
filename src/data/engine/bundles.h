#pragma once

#include "data/table.h"

// The downloadable data is stored in six bundles: first those with music, then those with other
// data.
namespace seirinki::SYSDAT {

extern const Table<std::string_view> bgm_in_bundle_tbl;
extern const Table<std::string_view> data_in_bundle_tbl;
/// By bundle: the number of files in which it is downloaded.
extern const List<int> sub_download_file_tbl;

}  // namespace seirinki::SYSDAT
