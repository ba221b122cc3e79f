#include <boost/asio/connect.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include "net/connection.h"
#include "net/stream_progress.h"

namespace tolvi {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;
using boost::system::error_code;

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

using TlsStream = asio::ssl::stream<tcp::socket>;

// The operations of WebSocket nest a dozen deep. This forgets which of them waits for one of TLS: the
// compiler makes those once, not for each.
class PlainTlsStream : public TlsStream {
  public:
    using TlsStream::TlsStream;

    template <class Buffers, class Token>
    auto async_read_some(const Buffers& buffers, Token&& token) {
        return asio::async_initiate<Token, void(error_code, size_t)>(
            [this](auto done, asio::mutable_buffer room) { Read(room, Keep(std::move(done))); }, token,
            First<asio::mutable_buffer>(buffers));
    }
    template <class Buffers, class Token>
    auto async_write_some(const Buffers& buffers, Token&& token) {
        return asio::async_initiate<Token, void(error_code, size_t)>(
            [this](auto done, asio::const_buffer data) { Write(data, Keep(std::move(done))); }, token,
            Together(buffers));
    }
    template <class Done>
    friend void async_teardown(beast::role_type role, PlainTlsStream& stream, Done&& done) {
        stream.TearDown(role, Keep(std::forward<Done>(done)));
    }

  private:
    void Read(asio::mutable_buffer room, std::function<void(error_code, size_t)> done) {
        TlsStream::async_read_some(room, std::move(done));
    }
    void Write(asio::const_buffer data, std::function<void(error_code, size_t)> done) {
        TlsStream::async_write_some(data, std::move(done));
    }
    void TearDown(beast::role_type role, std::function<void(error_code)> done) {
        beast::async_teardown(role, static_cast<TlsStream&>(*this), std::move(done));
    }

    // Handlers that wait can't be copied, as functions are.
    template <class Done>
    static auto Keep(Done done) {
        return [kept = std::make_shared<Done>(std::move(done))](error_code error, auto... size) {
            std::move (*kept)(error, size...);
        };
    }
    template <class Buffer, class Buffers>
    static Buffer First(const Buffers& buffers) {
        const auto end = asio::buffer_sequence_end(buffers);
        for (auto it = asio::buffer_sequence_begin(buffers); it != end; ++it) {
            if (const Buffer buffer = *it; buffer.size() > 0) return buffer;
        }
        return {};
    }
    // The head of a message and its begin travel in one packet.
    template <class Buffers>
    asio::const_buffer Together(const Buffers& buffers) {
        const auto first = First<asio::const_buffer>(buffers);
        const size_t size = asio::buffer_copy(asio::buffer(together_), buffers);
        return first.size() < size ? asio::buffer(together_, size) : first;
    }

    std::array<uint8_t, 8192> together_;  // while it is written
};

// One binary WebSocket message for each message, over TLS.
class WebSocketClient : public Connection, public StreamProgress {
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
        Follow(Socket().native_handle());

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
            HandleReceive(ByteBuf({static_cast<const uint8_t*>(content.data()), content.size()},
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
        Forget();
        Socket().close(ignored);
    }

    tcp::socket& Socket() { return stream_.next_layer().next_layer(); }

    // The last word leaves compression out: it is never offered.
    beast::websocket::stream<PlainTlsStream, false> stream_{NetworkThread(), Tls()};
};

}  // namespace

std::shared_ptr<Connection> MakeWebSocketClient(NetWorkHooks hooks) {
    return std::make_shared<WebSocketClient>(std::move(hooks));
}

}  // namespace tolvi
