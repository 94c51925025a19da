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
    fs::path content;  ///< source files that authors edit
    fs::path assets;   ///< files that the game reads
};

/// A build step. It runs again only if an input, the code that it depends on or `settings` has
/// changed, or if an output is missing. Jobs of the same stage run in parallel; a later stage may
/// read the outputs of earlier ones.
struct Job {
    std::string name;
    std::vector<fs::path> inputs;
    std::vector<fs::path> outputs;
    std::function<void()> run;  ///< throws std::runtime_error with file and line
    std::string settings;       ///< any other settings that affect the result
    int stage = 0;
    /// Source files that the job depends on. If empty, any change to the baker's source runs the
    /// job again.
    std::vector<fs::path> code;
    bool for_authors = false;  ///< only needed by authors, so the game doesn't wait for it
    bool is_skipped = false;   ///< skipped in this run, even if it is out of date
    /// Returns the outputs of earlier stages that the job has read. They are only known after it
    /// has run.
    std::function<std::vector<fs::path>()> dynamic_inputs{};
};

/// Runs the jobs that are out of date and deletes the outputs of jobs that no longer exist.
/// `folder` stores the records of earlier runs; only one run at a time can use it. Returns the
/// number of failed jobs and reports each of them in one line.
int run_jobs(const fs::path& folder, const std::vector<Job>& jobs);

/// Returns all files below `folder` with one of these extensions, sorted by path.
std::vector<fs::path> files_below(const fs::path& folder,
                                  const std::vector<std::string>& extensions);

/// Returns the baker's source files with these names, for `Job::code`.
std::vector<fs::path> code_files(const std::vector<std::string>& names);
/// Returns all source files of the baker whose names begin with `prefix`.
std::vector<fs::path> code_files_with_prefix(std::string_view prefix);

std::string read_file(const fs::path& file);
/// Writes a file in one step, so that readers never see an incomplete one. Creates its folder if
/// necessary.
void write_file(const fs::path& file, std::string_view bytes);

// The jobs for each kind of content. Each kind has its own source file.
std::vector<Job> picture_jobs(const Folders&);
std::vector<Job> sound_jobs(const Folders&);
std::vector<Job> font_jobs(const Folders&);
std::vector<Job> model_jobs(const Folders&);
std::vector<Job> script_jobs(const Folders&);  ///< event scripts
std::vector<Job> text_jobs(
    const Folders&);  ///< screen templates, tables and other text files that are copied unchanged
/// Packs the outputs of the other jobs into data bundles. These jobs run last.
std::vector<Job> bundle_jobs(const Folders&, const std::vector<Job>& other_jobs);

Job code_table_job(const Folders&);         ///< the table of Shift-JIS codes
Job enemy_stats_job(const Folders&);        ///< stats of the monsters
std::vector<Job> map_jobs(const Folders&);  ///< all maps

}  // namespace bake
