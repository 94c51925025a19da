#include "platform/sound.h"

#include "runtime/log.h"

namespace seirinki {

void snd_req_sub(GameLib&, int, int) { rt::log_once("sound is not built yet"); }

}  // namespace seirinki
