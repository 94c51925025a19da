#include <algorithm>
#include <cstdio>
#include <exception>
#include <iterator>
#include <stdexcept>

#include "bake/baker.h"

int main(int argc, char** argv) try {
    if (argc < 3) {
        std::fprintf(
            stderr,
            "usage: bake CONTENT ASSETS [NAME]\n"
            "With a name only what has it in its own: bake content build/assets m0_map02\n");
        return 2;
    }
    const bake::Folders folders{argv[1], argv[2]};
    std::vector<bake::Job> jobs;
    try {
        for (const auto kind :
             {bake::picture_jobs, bake::sound_jobs, bake::font_jobs, bake::model_jobs,
              bake::text_jobs, bake::map_jobs, bake::script_jobs}) {
            std::ranges::move(kind(folders), std::back_inserter(jobs));
        }
        std::ranges::move(bake::bundle_jobs(folders, jobs), std::back_inserter(jobs));
    } catch (const std::runtime_error& error) {  // a thing that scripts or maps call by name
        return std::fprintf(stderr, "%s\n", error.what()), 1;
    }
    for (bake::Job& job : jobs) {
        job.left_out = argc > 3 && job.name.find(argv[3]) == std::string::npos;
    }
    return bake::run(folders, jobs) == 0 ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
