#include "bake/baker.h"

namespace bake {

std::vector<Job> text_jobs(const Folders&) { return {}; }

}  // namespace bake
