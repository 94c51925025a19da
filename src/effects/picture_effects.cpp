#include "effects/picture_effects.h"

#include "effects/shaders.h"

namespace seirinki {

PictureEffect::PictureEffect(std::string_view shader) : material_((add_effect_shaders(), shader)) {}

void PictureEffect::on_image(const std::shared_ptr<rt::Texture>& source,
                             const std::shared_ptr<rt::Texture>& target) {
    tell(material_.parameters);
    rt::blit(source, target, material_);
}

}  // namespace seirinki
