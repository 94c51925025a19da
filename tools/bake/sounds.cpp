#include "bake/baker.h"

namespace bake {

std::vector<Job> sound_jobs(const Folders&) { return {}; }

}  // namespace bake
