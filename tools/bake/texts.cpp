#include "bake/baker.h"

namespace bake {

std::vector<Job> text_jobs(const Folders& folders) {
    return {code_table_job(folders), enemy_stats_job(folders)};
}

}  // namespace bake
