#include "bake/baker.h"

namespace bake {
namespace {

/// Texts that the game reads as they stand.
Job copy_job(const fs::path& from, const fs::path& to) {
    return {from.filename().string(), {from}, {to}, [=] { write_file(to, read_file(from)); }};
}

/// Screens go where the list of templates looks for them.
std::vector<Job> screen_jobs(const Folders& folders) {
    const fs::path screens = folders.content / "screens", target = folders.assets / "XdGUI";
    std::vector<Job> jobs;
    for (const fs::path& file : files_below(screens, {".xml"})) {
        jobs.push_back(copy_job(file, target / "Prefab" / file.lexically_relative(screens)));
    }
    jobs.push_back(copy_job(screens / "sprites.txt", target / "sprites.txt"));
    jobs.push_back(copy_job(screens / "templates.txt", target / "XdGUIResourceCache_tbl.txt"));
    return jobs;
}

}  // namespace

std::vector<Job> text_jobs(const Folders& folders) {
    std::vector<Job> jobs = screen_jobs(folders);
    for (const fs::path& file : files_below(folders.content / "effects", {".effect", ".txt"})) {
        jobs.push_back(copy_job(file, folders.assets / "effects" / file.filename()));
    }
    jobs.push_back(code_table_job(folders));
    jobs.push_back(enemy_stats_job(folders));
    jobs.push_back(
        copy_job(folders.content / "scripts/quests.txt", folders.assets / "story/quests.txt"));
    jobs.push_back(
        copy_job(folders.content / "data/version.txt", folders.assets / "data/set1_150.bin"));
    return jobs;
}

}  // namespace bake
