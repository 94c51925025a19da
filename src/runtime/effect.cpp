#include "runtime/effect.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "runtime/particles.h"
#include "runtime/resources.h"
#include "runtime/sound_source.h"

namespace rt {
namespace {

Between between(Words words) {
    const float low = number_at(words, 1);
    return {low, words.size() > 2 ? number_at(words, 2) : low};
}

Vec3 vector(Words words) { return {number_at(words, 1), number_at(words, 2), number_at(words, 3)}; }

std::vector<float> numbers(Words words) {
    std::vector<float> numbers{number_at(words, 1)};
    for (std::size_t i = 2; i < words.size(); ++i) numbers.push_back(number_at(words, i));
    return numbers;
}

std::vector<Colour> colours(Words words) {
    std::vector<Colour> colours{colour_at(words, 1)};
    for (std::size_t i = 2; i < words.size(); ++i) colours.push_back(colour_at(words, i));
    return colours;
}

int cells(Words words, std::size_t index) {
    const float count = number_at(words, index);
    if (count < 1 || count > 64)
        throw std::runtime_error("the number of columns or rows must be from 1 to 64");
    return static_cast<int>(count);
}

/// Handles the lines that set the material. Particles and trails have them in common.
void dress(std::shared_ptr<Material>& material, Words words, Resources& resources) {
    if (words[0] == "picture") material->set_texture(resources.texture(word_at(words, 1)));
    if (words[0] == "additive") material->blend = Blend::additive;
}
bool dresses(const std::string& word) { return word == "picture" || word == "additive"; }

template <class Style>
using Lines = std::map<std::string, void (*)(Style&, Words), std::less<>>;

const Lines<ParticleStyle> kParticleLines{
    {"delay", [](ParticleStyle& s, Words w) { s.delay = number_at(w, 1); }},
    {"emits", [](ParticleStyle& s, Words w) { s.emits = number_at(w, 1); }},
    {"loop", [](ParticleStyle& s, Words) { s.loop = true; }},
    {"rate",
     [](ParticleStyle& s, Words w) { s.rate = std::clamp(number_at(w, 1), 0.0f, 10000.0f); }},
    {"burst",
     [](ParticleStyle& s, Words w) {
         s.burst = static_cast<int>(std::clamp(number_at(w, 1), 0.0f, 10000.0f));
     }},
    {"life", [](ParticleStyle& s, Words w) { s.life = between(w); }},
    {"speed", [](ParticleStyle& s, Words w) { s.speed = between(w); }},
    {"spread", [](ParticleStyle& s, Words w) { s.spread = number_at(w, 1); }},
    {"area", [](ParticleStyle& s, Words w) { s.area = vector(w); }},
    {"flat", [](ParticleStyle& s, Words) { s.flat = true; }},
    {"radius", [](ParticleStyle& s, Words w) { s.radius = between(w); }},
    {"rise", [](ParticleStyle& s, Words w) { s.rise = between(w); }},
    {"fall", [](ParticleStyle& s, Words w) { s.fall = number_at(w, 1); }},
    {"orbit", [](ParticleStyle& s, Words w) { s.orbit = number_at(w, 1); }},
    {"drag", [](ParticleStyle& s, Words w) { s.drag = number_at(w, 1); }},
    {"size", [](ParticleStyle& s, Words w) { s.size = between(w); }},
    {"wide", [](ParticleStyle& s, Words w) { s.wide = number_at(w, 1); }},
    {"angle", [](ParticleStyle& s, Words w) { s.turn = between(w); }},
    {"spin", [](ParticleStyle& s, Words w) { s.spin = between(w); }},
    {"stretch", [](ParticleStyle& s, Words w) { s.stretch = number_at(w, 1); }},
    {"lies", [](ParticleStyle& s, Words) { s.lies = true; }},
    {"stays", [](ParticleStyle& s, Words) { s.stays = true; }},
    {"tints", [](ParticleStyle& s, Words w) { s.tints = colours(w); }},
    {"colours", [](ParticleStyle& s, Words w) { s.colours = colours(w); }},
    {"grow", [](ParticleStyle& s, Words w) { s.grow = numbers(w); }},
    {"cells", [](ParticleStyle& s, Words w) { s.columns = cells(w, 1), s.rows = cells(w, 2); }},
};

const Lines<Trail::Style> kTrailLines{
    {"seconds", [](Trail::Style& s, Words w) { s.seconds = std::max(number_at(w, 1), 0.01f); }},
    {"width", [](Trail::Style& s, Words w) { s.width = numbers(w); }},
    {"colours", [](Trail::Style& s, Words w) { s.colours = colours(w); }},
    {"step", [](Trail::Style& s, Words w) { s.step = std::max(number_at(w, 1), 0.001f); }},
};

const Lines<Object> kPartLines{
    {"at", [](Object& o, Words w) { o.set_position(vector(w)); }},
    {"turn", [](Object& o, Words w) { o.set_rotation(quat_of_euler(vector(w))); }},
    {"scale", [](Object& o, Words w) { o.set_scale(vector(w)); }},
    {"order",
     [](Object& o, Words w) {
         for (Renderer* renderer : o.all<Renderer>())
             renderer->sort_order = static_cast<int>(number_at(w, 1));
     }},
};

std::map<std::string, std::function<void(Object&, Words)>, std::less<>>& own_lines() {
    static std::map<std::string, std::function<void(Object&, Words)>, std::less<>> lines;
    return lines;
}

/// The object and the component to which the next lines of the effect file apply.
struct Reading {
    Resources& resources;
    Object* part;
    std::shared_ptr<ParticleStyle> particles;
    std::shared_ptr<Trail::Style> trail;

    void start_part(Object& fresh) {
        part = &fresh;
        particles = nullptr;
        trail = nullptr;
    }
    void start_particles() {
        particles = std::make_shared<ParticleStyle>();
        trail = nullptr;
        particles->material = std::make_shared<Material>("picture");
        part->add<Particles>(particles);
    }
    void start_trail() {
        trail = std::make_shared<Trail::Style>();
        particles = nullptr;
        trail->material = std::make_shared<Material>("picture");
        part->add<Trail>(trail);
    }

    void add_sound(Words words) const {
        SoundSource& source = part->add<SoundSource>(resources.sound(word_at(words, 1)));
        source.starts = words.size() > 2 ? number_at(words, 2) : 0;
    }

    template <class Style>
    static bool apply(const Lines<Style>& lines, Style& style, Words words) {
        const auto line = lines.find(words[0]);
        if (line == lines.end()) return false;
        line->second(style, words);
        return true;
    }

    void read(Words words) {
        if (words[0] == "particles") return start_particles();
        if (words[0] == "trail") return start_trail();
        if (particles && apply(kParticleLines, *particles, words)) return;
        if (trail && apply(kTrailLines, *trail, words)) return;
        if (particles && dresses(words[0])) return dress(particles->material, words, resources);
        if (trail && dresses(words[0])) return dress(trail->material, words, resources);
        if (apply(kPartLines, *part, words)) return;
        const auto own = own_lines().find(words[0]);
        if (own != own_lines().end()) return own->second(*part, words);
        if (words[0] == "sound") return add_sound(words);
        throw std::runtime_error("\"" + words[0] +
                                 "\" isn't a command, or can't be used in this part");
    }
};

}  // namespace

Effect::Effect(std::string_view text, const std::string& file, Resources& resources) {
    const std::size_t name = file.rfind('/') + 1;
    root_ = &shelf_.create(file.substr(name, file.rfind('.') - name));
    Reading reading{resources, root_, nullptr, nullptr};
    each_line(text, file, [&](Words words, int) {
        if (words[0] != "part") return reading.read(words);
        Object* parent = root_;
        if (words.size() > 2 && words[2] == "in") parent = root_->find(word_at(words, 3));
        if (!parent)
            throw std::runtime_error("there is no part \"" + words[3] + "\" above this line");
        reading.start_part(shelf_.create(word_at(words, 1), parent));
    });
}

void Effect::add_line(std::string word, std::function<void(Object&, Words)> read) {
    own_lines()[std::move(word)] = std::move(read);
}

}  // namespace rt
