/*
 * Runs each HTTP GET request on a thread of its own, with a libcurl that is loaded at run time.
 * The constructor fills in a `Transfer` and starts the thread; `run` sets up the request,
 * `perform` drives it, and libcurl passes the answer piece by piece to `receive`. Both threads
 * share the `Transfer`: its atomics may be read at any time, but `bytes` and `error` must not be
 * read by the game's thread before `done` is set. The destructor stops and joins the thread before
 * the `Transfer` is freed.
 */
#include "runtime/net/http.h"

#include <curl/curl.h>
#include <dlfcn.h>

#include <atomic>
#include <thread>

namespace rt {
namespace {

/// The address of a function in a loaded library. Converts to any function pointer type.
struct Symbol {
    void* address;
    template <class Function>
    operator Function*() const {
        return reinterpret_cast<Function*>(address);
    }
};

/// The functions of libcurl. The library is only loaded for the first request, because it loads two
/// dozen other libraries, and most players never connect to a server.
struct Curl {
    // Must stay the first member: members are initialised in the order of their declaration, and
    // each `find` below reads `library`. If loading fails, all the function pointers are null, so
    // callers have to check `library` first.
    void* library = dlopen("libcurl.so.4", RTLD_NOW);
    Symbol find(const char* name) const { return {library ? dlsym(library, name) : nullptr}; }

    decltype(&curl_global_init) global_init = find("curl_global_init");
    decltype(&curl_easy_init) easy_init = find("curl_easy_init");
    decltype(&curl_easy_setopt) easy_setopt = find("curl_easy_setopt");
    decltype(&curl_easy_getinfo) easy_getinfo = find("curl_easy_getinfo");
    decltype(&curl_easy_strerror) easy_strerror = find("curl_easy_strerror");
    decltype(&curl_easy_cleanup) easy_cleanup = find("curl_easy_cleanup");
    decltype(&curl_multi_init) multi_init = find("curl_multi_init");
    decltype(&curl_multi_add_handle) multi_add_handle = find("curl_multi_add_handle");
    decltype(&curl_multi_remove_handle) multi_remove_handle = find("curl_multi_remove_handle");
    decltype(&curl_multi_perform) multi_perform = find("curl_multi_perform");
    decltype(&curl_multi_poll) multi_poll = find("curl_multi_poll");
    decltype(&curl_multi_info_read) multi_info_read = find("curl_multi_info_read");
    decltype(&curl_multi_wakeup) multi_wakeup = find("curl_multi_wakeup");
    decltype(&curl_multi_cleanup) multi_cleanup = find("curl_multi_cleanup");

    Curl() {
        if (library) global_init(CURL_GLOBAL_DEFAULT);
    }
};

const Curl& curl() {
    // Initialised by the first call, which the constructor of `HttpRequest` makes before it starts
    // a thread. `global_init` has therefore finished before any transfer uses libcurl.
    static const Curl loaded;
    return loaded;
}

}  // namespace

/// Data shared by the game's thread and the transfer's thread.
struct HttpRequest::Transfer {
    std::string address;
    HttpLimits limits;
    // Null if libcurl could not be loaded or started. In that case no thread exists, and the
    // destructor has nothing to stop.
    CURLM* multi_handle = nullptr;
    std::atomic<std::size_t> received = 0;
    std::atomic<std::size_t> expected = 0;
    std::atomic<bool> done = false;
    std::atomic<bool> cancelled = false;
    // Only written by the transfer's thread, and no longer changed once `done` is set.
    Bytes bytes;
    std::string error;
    std::thread thread;

    void run();
    void perform(CURL* request);
    static std::size_t receive(char* data, std::size_t one, std::size_t count, void* self);
};

std::size_t HttpRequest::Transfer::receive(char* data, std::size_t, std::size_t count, void* self) {
    Transfer& transfer = *static_cast<Transfer*>(self);
    // An answer of exactly `max_bytes` is accepted. With a limit of 10 and 8 bytes stored, a piece
    // of 2 still fits, but a piece of 3 ends the transfer.
    if (transfer.bytes.size() + count > transfer.limits.max_bytes) {
        transfer.error = "the server's answer is too long";
        return 0;  // ends the transfer
    }
    const auto* first = reinterpret_cast<const std::byte*>(data);
    transfer.bytes.insert(transfer.bytes.end(), first, first + count);
    transfer.received = transfer.bytes.size();
    return count;
}

void HttpRequest::Transfer::run() {
    CURL* request = curl().easy_init();
    curl().easy_setopt(request, CURLOPT_URL, address.c_str());
    curl().easy_setopt(request, CURLOPT_PROTOCOLS_STR, "http,https");
    curl().easy_setopt(request, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl().easy_setopt(request, CURLOPT_FOLLOWLOCATION, 1L);
    curl().easy_setopt(request, CURLOPT_MAXREDIRS, 5L);
    // Makes a status of 400 or above a failed transfer, so that an error page doesn't end up as
    // the response.
    curl().easy_setopt(request, CURLOPT_FAILONERROR, 1L);
    // Keeps libcurl from using signals for timeouts, which would affect the whole process and not
    // just this thread.
    curl().easy_setopt(request, CURLOPT_NOSIGNAL, 1L);
    // Don't wait for a name lookup that is still running.
    curl().easy_setopt(request, CURLOPT_QUICK_EXIT, 1L);
    curl().easy_setopt(request, CURLOPT_TIMEOUT_MS,
                       static_cast<long>(limits.timeout_seconds * 1000));
    curl().easy_setopt(request, CURLOPT_WRITEFUNCTION, &Transfer::receive);
    curl().easy_setopt(request, CURLOPT_WRITEDATA, this);
    curl().multi_add_handle(multi_handle, request);
    perform(request);
    curl().multi_remove_handle(multi_handle, request);
    curl().easy_cleanup(request);
    // Has to come last: once another thread sees `done`, it reads `bytes` and `error` without a
    // lock.
    done = true;
}

void HttpRequest::Transfer::perform(CURL* request) {
    for (int running = 1; running && !cancelled;) {
        curl().multi_perform(multi_handle, &running);
        curl_off_t length = 0;
        curl().easy_getinfo(request, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        // libcurl reports -1 for an unknown length, which becomes 0 here.
        expected = length > 0 ? static_cast<std::size_t>(length) : 0;
        constexpr int kMaxWaitMs = 1000;
        // Sleeps until there is network activity, `multi_wakeup` is called or the time is up. A
        // wakeup sent shortly before the call isn't lost; it makes the call return at once.
        if (running) curl().multi_poll(multi_handle, nullptr, 0, kMaxWaitMs, nullptr);
    }
    int left = 0;
    const CURLMsg* message = curl().multi_info_read(multi_handle, &left);
    // An error set by `receive` is kept, since it says more than libcurl's general write error. A
    // missing message means that the loop ended before the transfer did. Setting `error` here also
    // keeps the next condition from using the null `message`.
    if (error.empty() && !message) error = "cancelled";
    if (error.empty() && message->data.result != CURLE_OK) {
        error = curl().easy_strerror(message->data.result);
    }
}

HttpRequest::HttpRequest(const std::string& address, HttpLimits limits)
    : transfer_(std::make_unique<Transfer>()) {
    if (curl().library) transfer_->multi_handle = curl().multi_init();
    if (!transfer_->multi_handle) {
        transfer_->error = curl().library ? "libcurl can't be started" : "libcurl is missing";
        transfer_->done = true;
        return;
    }
    transfer_->address = address;
    transfer_->limits = limits;
    // The thread gets a plain pointer, which stays valid because the destructor joins the thread
    // before `transfer_` is freed. Address and limits must be set before this line.
    transfer_->thread = std::thread([transfer = transfer_.get()] { transfer->run(); });
}

HttpRequest::~HttpRequest() {
    if (!transfer_->multi_handle) return;
    // Set before the wakeup; otherwise the thread could wake up, find nothing changed and sleep
    // for up to another second.
    transfer_->cancelled = true;
    curl().multi_wakeup(transfer_->multi_handle);
    transfer_->thread.join();
    curl().multi_cleanup(transfer_->multi_handle);
}

bool HttpRequest::is_done() const { return transfer_->done; }

std::string HttpRequest::error() const { return is_done() ? transfer_->error : ""; }

float HttpRequest::progress() const {
    const std::size_t expected = transfer_->expected;
    // Without a known length, progress jumps from 0 to 1 when the request succeeds. `is_done` is
    // checked first because `error` may still be changing until then.
    if (expected == 0) return is_done() && transfer_->error.empty() ? 1.0f : 0.0f;
    return static_cast<float>(received_bytes()) / static_cast<float>(expected);
}

std::size_t HttpRequest::received_bytes() const { return transfer_->received; }

const Bytes& HttpRequest::bytes() const {
    static const Bytes none;
    // A failed request gives an empty response, even if part of the answer had arrived.
    return is_done() && transfer_->error.empty() ? transfer_->bytes : none;
}

std::string escape_uri(std::string_view text) {
    constexpr std::string_view kPlain =
        "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
    constexpr char kDigits[] = "0123456789ABCDEF";
    std::string escaped;
    for (const char c : text) {
        // `char` may be signed, and a negative value would give a negative index into `kDigits`. A
        // space (0x20) becomes %20, and the two UTF-8 bytes C3 A9 become %C3%A9.
        const auto code = static_cast<unsigned char>(c);
        if (kPlain.find(c) != kPlain.npos) {
            escaped += c;
        } else {
            escaped += {'%', kDigits[code >> 4], kDigits[code & 15]};
        }
    }
    return escaped;
}

}  // namespace rt
