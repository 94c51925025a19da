#pragma once

#include <string>

#include "runtime/routine.h"

// Data bundles from a file server. The host starts the tasks (`HostLoad`), and they say in
// `data_download_end_flg` how they ended.

namespace seirinki {
struct GameLib;

enum DownloadEnd : int {
    kDownloadRuns = 0,
    kDownloadDone = 1,
    kTransferFailed = 2,
    kStoringFailed = 3
};

/// Whether a server is set that could be asked.
bool file_server_set(const GameLib& app);

/// The player begins to wait for the server.
void begin_waiting(const GameLib& app);
/// The player has waited in vain for as long as anybody should.
bool waited_in_vain(const GameLib& app);

/// Looks at one bundle: the copy in the storage folder, then the installed one. The first that is
/// whole will be used. False when there is none.
bool check_bundle(GameLib& app, int bundle);
/// Begins to look at all bundles beside what else the game does.
void begin_digests(const GameLib& app);
/// Whether there is a copy of any bundle, whole or not.
bool any_bundle_there(const GameLib& app);
/// Forgets digests that the server sent and nothing here fits, so that what is there counts as it
/// is.
void forget_news(GameLib& app);

/// Fetches bundle `data_download_tbl[data_download_idx]`. It is stored only when it fits its
/// digest.
rt::Routine data_download_task(GameLib& app);
/// Fetches the newest digest of bundle `data_download_idx`.
rt::Routine data_chk_task(GameLib& app);
/// Fetches the text `download_file_name` into `download_text`.
rt::Routine ver_download_task(GameLib& app);

}  // namespace seirinki
