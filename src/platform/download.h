#pragma once

#include <string>

#include "runtime/routine.h"

// Downloads data bundles from a file server. The host starts the tasks (`HostLoad`), and each task
// tells in `data_download_end_flg` how it ended.

namespace seirinki {
struct GameLib;

enum DownloadEnd : int {
    kDownloadRuns = 0,
    kDownloadDone = 1,
    kTransferFailed = 2,
    kStoringFailed = 3
};

/// Whether the settings name a file server.
bool file_server_set(const GameLib& app);

/// Starts to measure how long the player waits for the server.
void begin_waiting(const GameLib& app);
/// Whether the player has waited too long for a server that sends nothing, or next to nothing.
bool waited_in_vain(const GameLib& app);

/// Checks one bundle: the copy in the storage folder, then the installed one. The first undamaged
/// copy will be used. False when there is none.
bool check_bundle(GameLib& app, int bundle);
/// Starts to compute the digests of all bundles in the background.
void begin_digests(const GameLib& app);
/// Whether there is a copy of any bundle, damaged or not.
bool any_bundle_there(const GameLib& app);
/// Deletes the server's digest of every bundle of which no copy here fits it. The installed copy
/// then counts as valid again.
void forget_news(GameLib& app);

/// Fetches bundle `data_download_tbl[data_download_idx]`. It is stored only when it fits its
/// digest.
rt::Routine data_download_task(GameLib& app);
/// Fetches the newest digest of bundle `data_download_idx`.
rt::Routine data_chk_task(GameLib& app);
/// Fetches the text `download_file_name` into `download_text`.
rt::Routine ver_download_task(GameLib& app);

}  // namespace seirinki
