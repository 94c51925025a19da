/*
 * Sends requests to a local web server and checks what each one reports once it is done. The path
 * alone decides the answer, so a test picks a good or a broken reply by the address it asks for.
 * Every test declares its server before its requests, so the server outlives them.
 */
#include "runtime/net/http.h"

#include <gtest/gtest.h>

#include <chrono>

#include "support/web_server.h"

namespace {

/// Waits for the end of a request as the game does: by asking now and then.
void wait_until_done(const rt::HttpRequest& request) {
    while (!request.is_done()) std::this_thread::sleep_for(std::chrono::milliseconds(2));
}

WebResponse respond(const std::string& path) {
    if (path == "long") return {std::string(300'000, 'x')};
    if (path == "cut") return {std::string(1000, 'x'), 200, 500};
    if (path == "silent") return {std::string(1000, 'x'), 200, 500, true};
    // The part after `say?` comes back without decoding, so a test can see exactly what was sent.
    if (path.starts_with("say?")) return {path.substr(4)};
    return {"not here", 404};
}

TEST(Http, GivesBytesAndProgress) {
    const WebServer server(respond);
    const rt::HttpRequest request(server.address() + "long");
    wait_until_done(request);
    EXPECT_EQ(request.error(), "");
    EXPECT_EQ(request.text(), std::string(300'000, 'x'));
    EXPECT_EQ(request.received_bytes(), 300'000u);
    EXPECT_EQ(request.progress(), 1);
}

TEST(Http, EscapedTextArrivesAsItIs) {
    const WebServer server(respond);
    const rt::HttpRequest request(server.address() + "say?" + rt::escape_uri("a b&c=\"%星\n"));
    wait_until_done(request);
    EXPECT_EQ(request.text(), "a%20b%26c%3D%22%25%E6%98%9F%0A");
}

TEST(Http, EveryFailureEndsWithAnErrorAndNoBytes) {
    const WebServer server(respond);
    // With `{10, 1000}` the 300,000 bytes of `long` are refused, although the same path succeeds
    // under the default limits.
    struct {
        std::string address;
        rt::HttpLimits limits;
    } cases[] = {
        {server.address() + "nothing", {}},
        {server.address() + "cut", {}},
        {server.address() + "silent", {0.2}},
        {server.address() + "long", {10, 1000}},
        {"http://127.0.0.1:1/", {}},
        {"file:///etc/hostname", {}},
        {"not an address", {}},
        {"", {}},
    };
    for (const auto& [address, limits] : cases) {
        const rt::HttpRequest request(address, limits);
        wait_until_done(request);
        EXPECT_NE(request.error(), "") << address;
        EXPECT_TRUE(request.bytes().empty()) << address;
    }
}

TEST(Http, CancellingDoesNotWaitForTheServer) {
    const WebServer server(respond);
    const auto start = std::chrono::steady_clock::now();
    {
        // Once some bytes have arrived, the answer is under way but unfinished, so leaving the
        // block destroys a running request. That must end long before its limit of 120.
        const rt::HttpRequest request(server.address() + "silent", {120});
        while (request.received_bytes() == 0) std::this_thread::yield();
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(60));
}

}  // namespace
