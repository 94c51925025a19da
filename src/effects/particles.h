#pragma once

#include <functional>

#include "effects/looks.h"
#include "runtime/renderer.h"

namespace seirinki {

/// Shows an effect in the plane that its object faces, and removes the object when it is over. All
/// places follow from the time alone, so it can be shown at any speed.
class Particles : public rt::MeshRenderer {
  public:
    Particles(const EffectLook& look, std::shared_ptr<rt::Texture> grains);

    float wait = 0;                ///< seconds before it begins
    const float* pace = nullptr;   ///< how fast its time goes, 1 without one
    std::function<void()> begins;  ///< once, when the wait is over
    std::function<void()> ends;    ///< once, when it is over

  protected:
    void animate() override;

  private:
    void rebuild();
    void add(const Shower& stream, int number);
    void add_particle(const Shower& stream, int number, int particle);

    const EffectLook* look_;
    float time_ = 0;
    bool begun_ = false;
};

}  // namespace seirinki
