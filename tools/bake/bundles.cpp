#include "bake/baker.h"

namespace bake {

std::vector<Job> bundle_jobs(const Folders&) { return {}; }

}  // namespace bake
