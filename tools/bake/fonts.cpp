#include "bake/baker.h"

namespace bake {

std::vector<Job> font_jobs(const Folders&) { return {}; }

}  // namespace bake
