#include <boost/asio/connect.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include "net/connection.h"

namespace tolvi {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;

namespace {

// Trusts whom the system trusts, or SSL_CERT_FILE.
asio::ssl::context& Tls() {
    static asio::ssl::context& context = *[] {
        auto* made = new asio::ssl::context(asio::ssl::context::tls_client);
        SSL_CTX_set_min_proto_version(made->native_handle(), TLS1_2_VERSION);
        made->set_default_verify_paths();
        made->set_verify_mode(asio::ssl::verify_peer);
        return made;
    }();
    return context;
}

// One binary WebSocket message for each message, over TLS.
class WebSocketClient : public Connection {
  public:
    explicit WebSocketClient(NetWorkHooks hooks) : Connection(std::move(hooks)) {
        stream_.binary(true);
        stream_.auto_fragment(false);
        stream_.read_message_max(longest_message);
    }

  private:
    Awaitable<> Open(const Addresses& server) override {
        const std::string host = server.begin()->host_name();
        co_await asio::async_connect(Socket(), server, asio::use_awaitable);
        Socket().set_option(tcp::no_delay(true));

        boost::system::error_code no_address;
        asio::ip::make_address(host, no_address);
        if (no_address) SSL_set_tlsext_host_name(stream_.next_layer().native_handle(), host.c_str());
        stream_.next_layer().set_verify_callback(asio::ssl::host_name_verification(host));
        co_await stream_.next_layer().async_handshake(asio::ssl::stream_base::client, asio::use_awaitable);
        co_await stream_.async_handshake(host + ":" + server.begin()->service_name(), "/",
                                         asio::use_awaitable);
    }

    Awaitable<> Receive() override {
        beast::flat_buffer buffer;
        for (;;) {
            co_await stream_.async_read(buffer, asio::use_awaitable);
            const auto content = buffer.cdata();
            Deliver(ByteBuf({static_cast<const uint8_t*>(content.data()), content.size()},
                            ByteBuf::Content::Copied));
            buffer.clear();
        }
    }

    Awaitable<> Write(const ByteBuf& message) override {
        const engine::ByteView content = message.GetRaw();
        co_await stream_.async_write(asio::buffer(content.data(), content.size()), asio::use_awaitable);
    }

    Awaitable<> SayGoodbye() override {
        co_await stream_.async_close({beast::websocket::close_code::normal, "Normal Closure"},
                                     asio::use_awaitable);
    }

    void Close() override {
        boost::system::error_code ignored;
        Socket().close(ignored);
    }

    tcp::socket& Socket() { return stream_.next_layer().next_layer(); }

    // The last word leaves compression out: it is never offered.
    beast::websocket::stream<asio::ssl::stream<tcp::socket>, false> stream_{NetworkThread(), Tls()};
};

}  // namespace

std::shared_ptr<Connection> MakeWebSocketClient(NetWorkHooks hooks) {
    return std::make_shared<WebSocketClient>(std::move(hooks));
}

}  // namespace tolvi
