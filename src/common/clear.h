#pragma once

#include <tuple>

namespace seirinki {
struct GameLib;

/// Resets fields to the empty value of their type.
template <class... Field>
void clear(Field&... fields) {
    ((fields = Field{}), ...);
}

/// Resets a part of the game's state to the values in its declaration: `reset_state<OneTurn>(app)`.
template <class Part>
void reset_state(Part& part) {
    part = Part{};
}

/// Saves parts of the game's state and restores them at the end of the scope:
/// `const StateRestorer<OneAction, OneTurn> kept(app);`
template <class... Parts>
class StateRestorer : Parts... {
    GameLib& app_;

  public:
    explicit StateRestorer(GameLib& app) : Parts(app)..., app_(app) {}
    ~StateRestorer() { ((static_cast<Parts&>(app_) = static_cast<const Parts&>(*this)), ...); }
    StateRestorer(const StateRestorer&) = delete;
    StateRestorer& operator=(const StateRestorer&) = delete;
};

/// Saves single fields and restores them at the end of the scope:
/// `const FieldRestorer kept(app.one, app.other);`
template <class... Field>
class FieldRestorer {
    std::tuple<Field&...> fields_;
    const std::tuple<Field...> saved_;

  public:
    explicit FieldRestorer(Field&... fields) : fields_(fields...), saved_(fields...) {}
    ~FieldRestorer() { fields_ = saved_; }
    FieldRestorer(const FieldRestorer&) = delete;
    FieldRestorer& operator=(const FieldRestorer&) = delete;
};

}  // namespace seirinki
