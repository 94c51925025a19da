#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace bake {

namespace fs = std::filesystem;

/// Where a run reads and writes.
struct Folders {
    fs::path content;  ///< sources that people edit
    fs::path assets;   ///< files that the game reads
};

/// One thing to make. It is made again only when an input, the code that makes it or `settings`
/// changed, or when an output is gone. Jobs of one stage run side by side; a later stage may read
/// what an earlier one wrote.
struct Job {
    std::string name;
    std::vector<fs::path> inputs;
    std::vector<fs::path> outputs;
    std::function<void()>
        make;              ///< throws std::runtime_error with file and line when a source is wrong
    std::string settings;  ///< anything else that decides the result
    int stage = 0;
    /// Sources that make it; without them, any change of the baker counts.
    std::vector<fs::path> code;
    bool for_makers = false;  ///< the game doesn't read it, so nobody who plays waits for it
    bool left_out = false;    ///< stays as it is in this run
    /// What it has read of earlier stages, which only shows when it is made.
    std::function<std::vector<fs::path>()> found{};
};

/// Runs what is out of date and removes outputs of jobs that are no longer there. The folder keeps
/// what is known of them; runs of one folder take turns.
/// Returns the number of jobs that failed; each failure is told in one line.
int run(const fs::path& folder, const std::vector<Job>& jobs);

/// All files below `folder` with one of these endings, sorted by path.
std::vector<fs::path> files_below(const fs::path& folder, const std::vector<std::string>& endings);

/// Sources of the baker by name, for `Job::code`.
std::vector<fs::path> code_files(const std::vector<std::string>& names);
/// All of them whose names begin so.
std::vector<fs::path> code_about(std::string_view subject);

std::string read_file(const fs::path& file);
/// Writes a file whole, making its folder first.
void write_file(const fs::path& file, std::string_view bytes);

// What each kind of content adds; one source file a kind.
std::vector<Job> picture_jobs(const Folders&);
std::vector<Job> sound_jobs(const Folders&);
std::vector<Job> font_jobs(const Folders&);
std::vector<Job> model_jobs(const Folders&);
std::vector<Job> script_jobs(const Folders&);  ///< event scripts
std::vector<Job> text_jobs(
    const Folders&);  ///< screen templates, tables and other text as it stands
/// Data bundles, packed last from what the other jobs make.
std::vector<Job> bundle_jobs(const Folders&, const std::vector<Job>& others);

Job code_table_job(const Folders&);         ///< the table "sjis"
Job enemy_stats_job(const Folders&);        ///< statistics of the monsters
std::vector<Job> map_jobs(const Folders&);  ///< the lands that people walk on

}  // namespace bake
