#include <algorithm>
#include <cstdio>
#include <exception>
#include <functional>
#include <future>
#include <iterator>
#include <stdexcept>
#include <string>

#include "bake/baker.h"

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
    std::vector<bake::Job> jobs;
    try {
        // Prepare the kinds of content in parallel, because each reads its own files.
        std::vector<std::future<std::vector<bake::Job>>> kinds;
        for (const auto kind :
             {bake::picture_jobs, bake::sound_jobs, bake::font_jobs, bake::model_jobs,
              bake::text_jobs, bake::map_jobs, bake::script_jobs}) {
            kinds.push_back(std::async(std::launch::async, kind, std::cref(folders)));
        }
        for (auto& kind : kinds) std::ranges::move(kind.get(), std::back_inserter(jobs));
        std::ranges::move(bake::bundle_jobs(folders, jobs), std::back_inserter(jobs));
    } catch (const std::runtime_error& error) {  // such as a wrong name in a script or map
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    for (bake::Job& job : jobs)
        job.is_skipped = has_name_filter && job.name.find(filter) == std::string::npos;
    // First make everything that the game reads, so that developers don't have to wait for the
    // images that are only for map authors.
    const auto first_author_job =
        std::ranges::stable_partition(jobs, std::not_fn(&bake::Job::for_authors));
    const std::vector<bake::Job> author_jobs(first_author_job.begin(), first_author_job.end());
    jobs.erase(first_author_job.begin(), first_author_job.end());
    int failed = 0;
    if (filter != "--makers") failed += bake::run_jobs(folders.assets, jobs);
    if (filter != "--game") failed += bake::run_jobs(folders.assets / "../maps", author_jobs);
    return failed == 0 ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
