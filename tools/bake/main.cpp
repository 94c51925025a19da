#include <algorithm>
#include <cstdio>
#include <exception>
#include <functional>
#include <future>
#include <iterator>
#include <string>
#include <utility>
#include <vector>

#include "bake/baker.h"

namespace {

/// Returns the jobs for all kinds of content. Throws if a script or map contains a wrong name, for
/// example.
std::vector<bake::Job> prepare_jobs(const bake::Folders& folders) {
    // The kinds are prepared in parallel, because each reads its own files.
    std::vector<std::future<std::vector<bake::Job>>> kinds;
    for (const auto kind : {bake::picture_jobs, bake::sound_jobs, bake::font_jobs, bake::model_jobs,
                            bake::text_jobs, bake::map_jobs, bake::script_jobs}) {
        kinds.push_back(std::async(std::launch::async, kind, std::cref(folders)));
    }
    std::vector<bake::Job> jobs;
    for (auto& kind : kinds) std::ranges::move(kind.get(), std::back_inserter(jobs));
    std::ranges::move(bake::bundle_jobs(folders, jobs), std::back_inserter(jobs));
    return jobs;
}

}  // namespace

int main(int argc, char** argv) try {
    const std::string filter = argc > 3 ? argv[3] : "";
    const bool has_name_filter = !filter.starts_with("--");
    if (argc < 3 || (!has_name_filter && filter != "--game" && filter != "--makers")) {
        std::fprintf(
            stderr,
            "usage: bake CONTENT ASSETS [NAME | --game | --makers]\n"
            "Converts the files in CONTENT to those that the game reads, in ASSETS.\n"
            "  NAME      converts only what has this in its name, such as m0_map02\n"
            "  --game    makes only the files that the game reads\n"
            "  --makers  makes only the pictures for authors, such as maps with marked cells\n");
        return 2;
    }
    const bake::Folders folders{argv[1], argv[2]};
    std::vector<bake::Job> game_jobs, author_jobs;
    for (bake::Job& job : prepare_jobs(folders)) {
        // Every name contains the empty filter.
        job.is_skipped = has_name_filter && job.name.find(filter) == std::string::npos;
        (job.for_authors ? author_jobs : game_jobs).push_back(std::move(job));
    }
    // First make everything that the game reads, so that developers don't have to wait for the
    // images that are only for map authors.
    int failed = 0;
    if (filter != "--makers") failed += bake::run_jobs(folders.assets, game_jobs);
    if (filter != "--game") failed += bake::run_jobs(folders.assets / "../maps", author_jobs);
    return failed == 0 ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
