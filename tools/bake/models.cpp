#include "bake/baker.h"

namespace bake {

std::vector<Job> model_jobs(const Folders&) { return {}; }

}  // namespace bake
