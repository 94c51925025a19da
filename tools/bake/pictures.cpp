#include "bake/baker.h"

namespace bake {

std::vector<Job> picture_jobs(const Folders&) { return {}; }

}  // namespace bake
