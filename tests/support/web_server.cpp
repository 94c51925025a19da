/*
 * Answers HTTP requests on a local port, as the handler decides. One thread accepts connections
 * and gives each its own thread, which reads one request, sends one response and closes the
 * connection. They wait for data in short steps and check `is_stopping_` in between, so that the
 * destructor can end and join them.
 */
#include "support/web_server.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>

namespace {

/// Waits until there is data to read or the other side has closed the connection. Returns false if
/// nothing happens for 20 ms.
bool wait_for_data(int socket) {
    pollfd descriptor{socket, POLLIN, 0};
    return poll(&descriptor, 1, 20) > 0;
}

}  // namespace

WebServer::WebServer(RequestHandler handler) : handler_(std::move(handler)) {
    listener_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // The port stays 0, so the system picks a free one; getsockname then reads it back for the
    // address.
    sockaddr_in local_address{};
    local_address.sin_family = AF_INET;
    local_address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof local_address;
    auto* generic_address = reinterpret_cast<sockaddr*>(&local_address);
    if (bind(listener_, generic_address, size) != 0 || listen(listener_, 16) != 0 ||
        getsockname(listener_, generic_address, &size) != 0) {
        throw std::runtime_error("cannot start a web server");
    }
    address_ = "http://127.0.0.1:" + std::to_string(ntohs(local_address.sin_port)) + "/";
    accept_thread_ = std::thread([this] { accept_connections(); });
}

WebServer::~WebServer() {
    is_stopping_ = true;
    // The accepting thread must end first, because it adds to the list that the loop below goes
    // through.
    accept_thread_.join();
    for (std::thread& connection : connection_threads_) connection.join();
    close(listener_);
}

void WebServer::accept_connections() {
    while (!is_stopping_) {
        if (!wait_for_data(listener_)) continue;
        const int connection = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
        if (connection >= 0)
            connection_threads_.emplace_back([this, connection] { handle_connection(connection); });
    }
}

void WebServer::handle_connection(int connection) {
    std::string request;
    char buffer[1024];
    while (!is_stopping_ && request.find("\r\n\r\n") == std::string::npos) {
        if (!wait_for_data(connection)) continue;
        const ssize_t received = read(connection, buffer, sizeof buffer);
        if (received <= 0) break;
        request.append(buffer, static_cast<std::size_t>(received));
    }
    const std::size_t path = request.find('/');
    if (path != std::string::npos) {
        ++request_count_;
        // For `GET /a?b=1 HTTP/1.1` the slash is at 4 and the next space at 10, so the handler
        // gets 5 characters: `a?b=1`.
        const WebResponse response =
            handler_(request.substr(path + 1, request.find(' ', path) - path - 1));
        // The announced length is that of the whole body even if less is sent: with 10 bytes and a
        // limit of 4, the client misses 6.
        const std::string response_text = "HTTP/1.1 " + std::to_string(response.status) +
                                          " answer\r\nConnection: close\r\nContent-Length: " +
                                          std::to_string(response.body.size()) + "\r\n\r\n" +
                                          response.body.substr(0, response.body_limit);
        for (std::size_t sent = 0; sent < response_text.size();) {
            // send may take only part of the text, hence the loop. MSG_NOSIGNAL turns a closed
            // connection into an error instead of a signal that would end the tests.
            const ssize_t n = send(connection, response_text.data() + sent,
                                   response_text.size() - sent, MSG_NOSIGNAL);
            if (n <= 0) break;
            sent += static_cast<std::size_t>(n);
        }
        while (response.hangs && !is_stopping_ && !wait_for_data(connection)) {
        }
    }
    close(connection);
}
