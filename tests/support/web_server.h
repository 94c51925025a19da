#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <thread>
#include <vector>

/// The server's response. If `body_limit` is set, the response stops after that many bytes of its
/// body: the server closes the connection or, with `hangs`, keeps it open without sending anything
/// more.
struct WebResponse {
    std::string body;
    int status = 200;
    std::size_t body_limit = std::string::npos;
    bool hangs = false;
};

/// A small web server on this machine that runs during the lifetime of the object. `handler`
/// receives the path and query without the leading "/". It is called from other threads.
class WebServer {
  public:
    using RequestHandler = std::function<WebResponse(const std::string& path)>;

    explicit WebServer(RequestHandler handler);
    ~WebServer();
    WebServer(const WebServer&) = delete;
    WebServer& operator=(const WebServer&) = delete;

    /// "http://127.0.0.1:PORT/"
    const std::string& address() const { return address_; }
    int request_count() const { return request_count_; }

  private:
    void accept_connections();
    void handle_connection(int connection);

    RequestHandler handler_;
    std::string address_;
    int listener_;
    std::atomic<int> request_count_ = 0;
    std::atomic<bool> is_stopping_ = false;
    std::vector<std::thread> connection_threads_;
    std::thread accept_thread_;
};
