#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace bake {

namespace fs = std::filesystem;

/// The folders that a run reads and writes.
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
    /// Sources of the code that makes it; if there are none, any change of the baker makes it
    /// again.
    std::vector<fs::path> code;
    bool for_makers = false;  ///< only people who edit content need it: players don't wait for it
    bool left_out = false;    ///< isn't made in this run, even if it is out of date
    /// The files of earlier stages that it has read, which are only known once it was made.
    std::function<std::vector<fs::path>()> found{};
};

/// Makes what is out of date and removes outputs of jobs that are no longer there. `folder` keeps
/// the records of earlier runs; runs of one folder take turns. Returns the number of jobs that
/// failed; each failure is reported in one line.
int run(const fs::path& folder, const std::vector<Job>& jobs);

/// All files below `folder` with one of these endings, sorted by path.
std::vector<fs::path> files_below(const fs::path& folder, const std::vector<std::string>& endings);

/// Sources of the baker by name, for `Job::code`.
std::vector<fs::path> code_files(const std::vector<std::string>& names);
/// All sources of the baker whose names begin with `subject`.
std::vector<fs::path> code_about(std::string_view subject);

std::string read_file(const fs::path& file);
/// Writes a file whole, making its folder first.
void write_file(const fs::path& file, std::string_view bytes);

// The jobs for each kind of content; each kind has a source file of its own.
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
std::vector<Job> map_jobs(const Folders&);  ///< the maps that people walk on

}  // namespace bake
