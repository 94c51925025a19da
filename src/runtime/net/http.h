#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>

#include "runtime/files/files.h"

namespace rt {

struct HttpLimits {
    double timeout_seconds = 30;         ///< for the whole request; 0 = no limit
    std::size_t max_bytes = 256u << 20;  ///< a longer response counts as failed
};

/// An HTTP or HTTPS GET request that runs in the background. Create it, call `is_done` once per
/// frame, then read the response. Destroying the object cancels the request.
class HttpRequest {
  public:
    explicit HttpRequest(const std::string& address, HttpLimits limits = {});
    ~HttpRequest();
    HttpRequest(const HttpRequest&) = delete;
    HttpRequest& operator=(const HttpRequest&) = delete;

    bool is_done() const;
    /// Returns why the request failed (unreachable, timeout, response too long, a status other than
    /// 2xx), or an empty string if there was no error so far.
    std::string error() const;

    float progress() const;  ///< 0 to 1; stays 0 while the length is unknown
    std::size_t received_bytes() const;

    /// Returns the response. Only valid once the request is done without an error.
    const Bytes& bytes() const;
    std::string_view text() const { return as_text(bytes()); }

  private:
    struct Transfer;
    std::unique_ptr<Transfer> transfer_;
};

/// Escapes text for use in a URL: everything except letters, digits and "-._~" becomes %XX.
std::string escape_uri(std::string_view text);

}  // namespace rt
