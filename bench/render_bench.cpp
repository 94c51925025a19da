#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <vector>

#include "allocations.h"
#include "render/colours.h"
#include "render/images.h"
#include "render/layers.h"
#include "render/patterns.h"
#include "render/requests.h"
#include "render/text.h"
#include "render/windows.h"
#include "runtime/mesh.h"
#include "runtime/resources.h"
#include "runtime/scene.h"
#include "state/game_system.h"

using namespace seirinki;

namespace {

/// The renderer without any output: quads are only written to the layers' meshes.
struct Renderer {
    rt::Scene scene;
    rt::Resources resources{SEIRINKI_ASSETS};
    std::unique_ptr<gameSystem> sys = std::make_unique<gameSystem>();
    GameLib& app = sys->gameLibWork;

    Renderer() {
        g2d_init(app, scene, resources, 1136, 640);
        sys->isCamChkStart = true;
        char_font_set(app, kMainSheet);
    }
    template <class Draw>
    void pass(Draw draw) {
        req_init(app);
        g2d_req_init(app, 1, -1);
        draw();
        req_flush(app, false, 0);
        req_end(app, false);
    }
    void draw_patterns(int count) {
        for (int i = 0; i < count; ++i) {
            draw_ptn_sub2(app, i % 60, static_cast<float>(i % 1000), static_cast<float>(i / 40));
        }
    }
    /// Draws a busy screen: 5,000 patterns, 40 windows and 2,000 characters.
    void draw_screen() {
        draw_patterns(5000);
        for (int i = 0; i < 40; ++i) {
            window_draw(app, i % 8 * 140, i / 8 * 120, 130, 110, kWindowPanel);
            setColor(app, 0xffffff);
            for (int line = 0; line < 5; ++line) {
                drawString_sub(app, "十文字の長さの行です", i % 8 * 140, i / 8 * 120 + line * 20,
                               kOutlined);
            }
        }
    }
};

/// Computes and writes the same vertices in a simple loop, as a reference.
void write_quads(std::vector<rt::Vertex>& vertices, const std::int16_t* patterns, int quads) {
    vertices.clear();
    for (int i = 0; i < quads; ++i) {
        const std::int16_t* p = patterns + i % 60 * 4;
        const float x = static_cast<float>(i % 1000), y = static_cast<float>(i / 40);
        const float w = p[2], h = p[3];
        const float left = p[0] / 1024.0f, right = (p[0] + w) / 1024.0f;
        const float top = 1 - p[1] / 1400.0f, bottom = 1 - (p[1] + h) / 1400.0f;
        vertices.push_back({{x, y, 0}, {left, top}, {}});
        vertices.push_back({{x + w, y, 0}, {right, top}, {}});
        vertices.push_back({{x + w, y + h, 0}, {right, bottom}, {}});
        vertices.push_back({{x, y + h, 0}, {left, bottom}, {}});
    }
    benchmark::DoNotOptimize(vertices.data());
    benchmark::ClobberMemory();
}

/// Measures drawing passes after warming up. They must not allocate memory. "ratio" is the time of
/// a pass, divided by the time that a simple loop needs for the same number of quads. For both,
/// only the fastest run counts. In a sum of all runs, an interruption of the short loop would make
/// drawing look cheaper than it is.
template <class Draw>
void measure(benchmark::State& state, Draw draw) {
    using Clock = std::chrono::steady_clock;
    Renderer renderer;
    int quads = 0;
    const auto pass = [&] {
        renderer.pass([&] {
            draw(renderer);
            quads = renderer.sys->req_cnt;
        });
    };
    for (int i = 0; i < 5; ++i) pass();
    std::vector<rt::Vertex> vertices;
    vertices.reserve(static_cast<std::size_t>(quads) * 4);
    const long before = allocations;
    auto fastest_pass = Clock::duration::max(), fastest_loop = fastest_pass;
    for (auto _ : state) {
        const auto start = Clock::now();
        pass();
        const auto pass_end = Clock::now();
        write_quads(vertices, renderer.app.all_ptn.data(), quads);
        fastest_pass = std::min(fastest_pass, pass_end - start);
        fastest_loop = std::min(fastest_loop, Clock::now() - pass_end);
    }
    if (allocations != before)
        state.SkipWithError("after the first pass, drawing must not allocate memory");
    const auto cost = static_cast<double>(fastest_pass.count());
    state.counters["ratio"] = cost / static_cast<double>(fastest_loop.count());
    state.counters["quads"] = quads;
    state.counters["us_a_pass"] = cost / 1000;
}

void patterns(benchmark::State& state) {
    measure(state, [](Renderer& renderer) { renderer.draw_patterns(20000); });
}
BENCHMARK(patterns);

void busy_screen(benchmark::State& state) {
    measure(state, [](Renderer& renderer) { renderer.draw_screen(); });
}
BENCHMARK(busy_screen);

}  // namespace
