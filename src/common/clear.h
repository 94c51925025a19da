#pragma once

#include <tuple>

namespace seirinki {
struct GameLib;

/// Resets fields to the empty value of their type.
template <class... Field>
void clear(Field&... fields) {
    ((fields = Field{}), ...);
}

/// Resets a part of the game's state to the values in its declaration: `begin<OneTurn>(app)`.
template <class Part>
void begin(Part& part) {
    part = Part{};
}

/// Saves parts of the game's state and restores them at the end of the scope:
/// `const Unchanged<OneAction, OneTurn> kept(app);`
template <class... Parts>
class Unchanged : Parts... {
    GameLib& app_;

  public:
    explicit Unchanged(GameLib& app) : Parts(app)..., app_(app) {}
    ~Unchanged() { ((static_cast<Parts&>(app_) = static_cast<const Parts&>(*this)), ...); }
    Unchanged(const Unchanged&) = delete;
    Unchanged& operator=(const Unchanged&) = delete;
};

/// Saves single fields and restores them at the end of the scope:
/// `const UnchangedFields kept(app.one, app.other);`
template <class... Field>
class UnchangedFields {
    std::tuple<Field&...> fields_;
    const std::tuple<Field...> before_;

  public:
    explicit UnchangedFields(Field&... fields) : fields_(fields...), before_(fields...) {}
    ~UnchangedFields() { fields_ = before_; }
    UnchangedFields(const UnchangedFields&) = delete;
    UnchangedFields& operator=(const UnchangedFields&) = delete;
};

}  // namespace seirinki
