#include "runtime/animator.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "runtime/lines.h"

namespace rt {
namespace {

using Kind = AnimatorPlan::Kind;

Kind kind_named(const std::string& name) {
    if (name == "trigger") return Kind::trigger;
    if (name == "bool") return Kind::boolean;
    if (name == "int") return Kind::integer;
    if (name == "float") return Kind::number;
    throw std::runtime_error("the type of a parameter must be trigger, bool, int or float, not \"" +
                             name + "\"");
}

AnimatorPlan::State read_state(Words words) {
    AnimatorPlan::State state{word_at(words, 1), {}};
    for (std::size_t i = 2; i < words.size(); ++i) {
        if (words[i] == "clip")
            state.motion = word_at(words, ++i);
        else if (words[i] == "loop")
            state.loop = true;
        else if (words[i] == "speed")
            state.speed = number_at(words, ++i);
        else if (words[i] == "note") {
            state.notes.assign(words.begin() + static_cast<std::ptrdiff_t>(i) + 1, words.end());
            break;
        } else
            throw std::runtime_error("unknown word in a state: \"" + words[i] + "\"");
    }
    return state;
}

AnimatorPlan::Condition read_condition(const std::string& word, const AnimatorPlan& plan) {
    AnimatorPlan::Condition condition{0, '+'};
    std::string name = word;
    if (name[0] == '!') {
        condition.test = '!';
        name.erase(0, 1);
    } else if (const std::size_t at = name.find_first_of("=<>"); at != name.npos) {
        condition.test = name[at];
        const std::string number = name.substr(at + 1);
        condition.value = number_at(std::span(&number, 1), 0);
        name.resize(at);
    }
    const auto known = std::ranges::find(plan.parameters, name, &AnimatorPlan::Parameter::name);
    if (known == plan.parameters.end())
        throw std::runtime_error("there is no parameter \"" + name + "\"");
    condition.parameter = static_cast<std::size_t>(known - plan.parameters.begin());
    return condition;
}

AnimatorPlan::Way read_way(Words words, const AnimatorPlan& plan) {
    const auto state = [&](const std::string& name) {
        const int found = plan.state(name);
        if (found < 0) throw std::runtime_error("there is no state \"" + name + "\"");
        return found;
    };
    AnimatorPlan::Way way{
        word_at(words, 1) == "any" ? -1 : state(words[1]), state(word_at(words, 2)), {}};
    for (std::size_t i = 3; i < words.size(); ++i) {
        if (words[i] == "when") continue;
        if (words[i] == "fade")
            way.fade = number_at(words, ++i);
        else if (words[i] == "at" && word_at(words, i + 1) == "end")
            way.at_end = true, ++i;
        else
            way.when.push_back(read_condition(words[i], plan));
    }
    return way;
}

/// Returns the value of a channel at a given time, interpolated between its keys.
Vec4 sample(const Motion::Channel& channel, float seconds) {
    const auto& times = channel.times;
    const bool cubic = channel.between == Motion::Between::cubic;
    const auto value = [&](std::size_t key) { return channel.values[cubic ? key * 3 + 1 : key]; };
    const auto later = std::ranges::upper_bound(times, seconds);
    if (later == times.begin()) return value(0);
    const std::size_t next = static_cast<std::size_t>(later - times.begin()), last = next - 1;
    if (next == times.size() || channel.between == Motion::Between::step) return value(last);

    const float span = times[next] - times[last];
    const float t = (seconds - times[last]) / span;
    if (cubic) {
        const float t2 = t * t, t3 = t2 * t;
        return value(last) * (2 * t3 - 3 * t2 + 1) +
               channel.values[last * 3 + 2] * (span * (t3 - 2 * t2 + t)) +
               value(next) * (3 * t2 - 2 * t3) + channel.values[next * 3] * (span * (t3 - t2));
    }
    // A quaternion and its negative represent the same rotation. Picks the sign that gives the
    // shorter rotation.
    const bool turned =
        channel.moves == Motion::Moves::rotation && glm::dot(value(last), value(next)) < 0;
    return glm::mix(value(last), turned ? -value(next) : value(next), t);
}

}  // namespace

std::shared_ptr<const AnimatorPlan> AnimatorPlan::read(std::string_view text,
                                                       std::string_view file) {
    auto plan = std::make_shared<AnimatorPlan>();
    each_line(text, file, [&](Words words, int) {
        if (words[0] == "parameter") {
            plan->parameters.push_back({word_at(words, 1), ParameterId(words[1]),
                                        kind_named(word_at(words, 2)),
                                        words.size() > 3 ? number_at(words, 3) : 0});
        } else if (words[0] == "state") {
            plan->states.push_back(read_state(words));
        } else if (words[0] == "go") {
            plan->ways.push_back(read_way(words, *plan));
        } else {
            throw std::runtime_error("a line must start with parameter, state or go, not \"" +
                                     words[0] + "\"");
        }
    });
    if (plan->states.empty())
        throw std::runtime_error(std::string(file) + ": the file has no state");
    return plan;
}

int AnimatorPlan::state(std::string_view name) const {
    const auto found = std::ranges::find(states, name, &State::name);
    return found == states.end() ? -1 : static_cast<int>(found - states.begin());
}

Animator::Animator(std::shared_ptr<const AnimatorPlan> plan, Motions motions)
    : plan_(std::move(plan)), motions_(std::move(motions)) {
    for (const AnimatorPlan::State& state : plan_->states) {
        const auto found = std::ranges::find(*motions_, state.motion, &Motion::name);
        motion_of_.push_back(found == motions_->end() ? nullptr : &*found);
    }
    for (const AnimatorPlan::Parameter& parameter : plan_->parameters)
        values_.push_back(parameter.start);
}

void Animator::created() {
    const std::vector<Object*> tree = object().tree();
    nodes_.assign(tree.size(), nullptr);
    for (const Motion& motion : *motions_) {
        for (const Motion::Channel& channel : motion.channels) {
            const std::size_t node = static_cast<std::size_t>(channel.node);
            if (node < tree.size()) nodes_[node] = tree[node];
        }
    }
    rest_.clear();
    for (const Object* node : tree)
        rest_.push_back({node->position(), node->rotation(), node->scale()});
}

void Animator::set(ParameterId id, float value) {
    for (std::size_t i = 0; i < values_.size(); ++i) {
        const AnimatorPlan::Parameter& parameter = plan_->parameters[i];
        if (parameter.id != id) continue;
        values_[i] = parameter.kind == Kind::integer ? std::trunc(value) : value;
    }
}

float Animator::value(ParameterId id) const {
    const auto found = std::ranges::find(plan_->parameters, id, &AnimatorPlan::Parameter::id);
    return found == plan_->parameters.end()
               ? 0
               : values_[static_cast<std::size_t>(found - plan_->parameters.begin())];
}

void Animator::play(std::string_view name, float at) {
    const int state = plan_->state(name);
    if (state >= 0) enter(state, at, 0);
}

void Animator::restart() {
    for (std::size_t i = 0; i < values_.size(); ++i) values_[i] = plan_->parameters[i].start;
    enter(0, 0, 0);
}

float Animator::progress() const {
    const Motion* motion = this->motion(now_.state);
    return motion && motion->seconds > 0 ? now_.seconds / motion->seconds : now_.seconds;
}

void Animator::enter(int state, float at, float fade) {
    before_ = now_;
    now_ = {state, at};
    fade_ = fade;
    faded_ = 0;
    for (const auto& component : object().components()) {
        if (auto* listener = dynamic_cast<StateListener*>(component.get())) {
            listener->entered(*this, plan_->states[static_cast<std::size_t>(state)]);
        }
    }
}

bool Animator::holds(const AnimatorPlan::Condition& condition) const {
    const float value = values_[condition.parameter];
    switch (condition.test) {
        case '!':
            return value == 0;
        case '=':
            return value == condition.value;
        case '<':
            return value < condition.value;
        case '>':
            return value > condition.value;
        default:
            return value != 0;
    }
}

const AnimatorPlan::Way* Animator::open_way() const {
    for (const AnimatorPlan::Way& way : plan_->ways) {
        const bool again = std::ranges::any_of(way.when, [&](const auto& condition) {
            return plan_->parameters[condition.parameter].kind == Kind::trigger;
        });
        const bool starts_here =
            way.from == now_.state || (way.from < 0 && (way.to != now_.state || again));
        if (!starts_here || (way.at_end && progress() < 1)) continue;
        if (std::ranges::all_of(way.when, [&](const auto& condition) { return holds(condition); }))
            return &way;
    }
    return nullptr;
}

void Animator::animate() {
    const float seconds = scene().clock.delta * speed;
    now_.seconds += seconds * plan_->states[static_cast<std::size_t>(now_.state)].speed;
    before_.seconds += seconds * plan_->states[static_cast<std::size_t>(before_.state)].speed;
    faded_ += seconds;

    if (const AnimatorPlan::Way* way = open_way()) {
        for (const AnimatorPlan::Condition& condition : way->when) {
            if (plan_->parameters[condition.parameter].kind == Kind::trigger)
                values_[condition.parameter] = 0;
        }
        enter(way->to, 0, way->fade);
    }

    pose(now_, places_);
    const float share = fade_ > 0 ? std::min(faded_ / fade_, 1.0f) : 1;
    if (share < 1) pose(before_, old_places_);
    for (std::size_t i = 0; i < nodes_.size(); ++i) {
        Object* node = nodes_[i].get();
        if (!node) continue;
        Place place = places_[i];
        if (share < 1) {
            const Place& old = old_places_[i];
            // Parts that appear or disappear do so immediately instead of growing or shrinking.
            const bool seen = old.scale != Vec3(0) && place.scale != Vec3(0);
            place = {glm::mix(old.position, place.position, share),
                     blend(old.rotation, place.rotation, share),
                     seen ? glm::mix(old.scale, place.scale, share) : place.scale};
        }
        node->set_position(place.position);
        node->set_rotation(place.rotation);
        node->set_scale(place.scale);
    }
}

void Animator::pose(const Playing& playing, std::vector<Place>& places) const {
    places = rest_;
    const Motion* motion = this->motion(playing.state);
    if (!motion) return;
    float at = playing.seconds;
    if (plan_->states[static_cast<std::size_t>(playing.state)].loop && motion->seconds > 0) {
        at = std::fmod(at, motion->seconds);
    }
    for (const Motion::Channel& channel : motion->channels) {
        if (static_cast<std::size_t>(channel.node) >= places.size()) continue;
        Place& place = places[static_cast<std::size_t>(channel.node)];
        const Vec4 value = sample(channel, at);
        switch (channel.moves) {
            case Motion::Moves::position:
                place.position = Vec3(value);
                break;
            case Motion::Moves::rotation:
                place.rotation = glm::normalize(Quat(value.w, value.x, value.y, value.z));
                break;
            case Motion::Moves::scale:
                place.scale = Vec3(value);
                break;
        }
    }
}

}  // namespace rt
