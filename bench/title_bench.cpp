#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>

#include "allocations.h"
#include "core/host.h"
#include "core/phases.h"
#include "platform/clock.h"
#include "runtime/machine.h"
#include "state/game_system.h"

namespace {

/// The game at its title screen.
struct Title {
    rt::Machine machine{{.headless = true, .assets = SEIRINKI_ASSETS}};
    seirinki::Host host{machine, {std::filesystem::temp_directory_path() / "seirinki-bench", 1}};

    Title() {
        while (host.app().gamPha != seirinki::kPhaseTitle || host.app().fade_cnt > 0) {
            host.app().tapStartFlg = false;
            machine.run_frame();
        }
        for (int i = 0; i < 100; ++i) machine.run_frame();
        machine.framebuffer();  // the first frame loads all images
    }
};

/// Measures the engine's part of a frame at the title screen: input, sound, game logic and queueing
/// all images. It doesn't include uploading and drawing them.
void title_pass(benchmark::State& state) {
    Title title;
    const long before = allocations;
    for (auto _ : state) title.machine.host.on_frame();
    state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(title_pass)->Unit(benchmark::kMicrosecond);

/// Measures the whole frame, drawn in software by one thread.
void title_frame(benchmark::State& state) {
    Title title;
    for (auto _ : state) {
        title.machine.run_frame();
        title.machine.framebuffer();
    }
}
BENCHMARK(title_frame)->Unit(benchmark::kMillisecond);

/// Like `title_frame`, but with a date server that accepts the game's request and never answers.
void title_frame_beside_silent_server(benchmark::State& state) {
    Title title;
    sockaddr_in address{};
    socklen_t size = sizeof address;
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const int server = socket(AF_INET, SOCK_STREAM, 0);
    auto* any = reinterpret_cast<sockaddr*>(&address);
    if (bind(server, any, size) || listen(server, 1) || getsockname(server, any, &size))
        return state.SkipWithError("the local test server can't be started");

    seirinki::GameLib& app = title.host.app();
    app.sys->date_host = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    app.sys->date_timeout_seconds = 0;  // never time out
    seirinki::keepUtcTimeReset(app);
    for (auto _ : state) {
        title.machine.run_frame();
        title.machine.framebuffer();
    }
    if (!app.sys->date_request)
        state.SkipWithError("the game should still be waiting for the date server");
    close(server);
}
BENCHMARK(title_frame_beside_silent_server)->Unit(benchmark::kMillisecond);

}  // namespace
