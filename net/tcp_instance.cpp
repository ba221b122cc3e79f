/*
 * Carries messages over a TCP stream, which has no message borders of its own: Write puts the
 * length before the content, and Receive reads the length and then exactly that many bytes.
 * HandleReceive gets each message only when it is whole.
 */
#include <array>
#include <boost/asio/connect.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/write.hpp>

#include "engine/core/text.h"
#include "net/connection.h"
#include "net/stream_progress.h"

namespace tolvi {

namespace asio = boost::asio;
using asio::ip::tcp;

namespace {

// Messages one after the other, each behind its length in 4 bytes, the most significant first.
class TCPInstance : public Connection, public StreamProgress {
  public:
    using Connection::Connection;

  private:
    Awaitable<> Open(const Addresses& server) override {
        co_await asio::async_connect(socket_, server, asio::use_awaitable);
        socket_.set_option(tcp::no_delay(true));
        // Only now is the handle settled, as async_connect may open the socket anew for each
        // address it tries.
        Follow(socket_.native_handle());
    }

    Awaitable<> Receive() override {
        for (;;) {
            ByteBuf prefix(4);
            co_await ReadInto(prefix, 4);
            const int32_t length = prefix.ReadInt32();
            // Checked before a buffer of that size is made. Four bytes of 0xFF read as -1 and are
            // refused, as is 0.
            if (length < 1 || length > longest_message) {
                engine::Throw(engine::ErrorKind::Format, engine::Concat("a message of ", length, " bytes"));
            }
            ByteBuf message(length);
            co_await ReadInto(message, length);
            HandleReceive(std::move(message));
        }
    }

    Awaitable<> ReadInto(ByteBuf& buffer, int32_t count) {
        // async_read fills the memory behind the buffer's back and completes only with all `count`
        // bytes, so the writer index is set by hand afterwards. It is set, not advanced: the
        // buffer has to be empty before.
        const std::span<uint8_t> room = buffer.GetWritable().first(static_cast<size_t>(count));
        co_await asio::async_read(socket_, asio::buffer(room.data(), room.size()), asio::use_awaitable);
        buffer.WriterIndex(count);
    }

    Awaitable<> Write(const ByteBuf& message) override {
        ByteBuf prefix(4);
        prefix.Write(message.ReadableBytes());
        const engine::ByteView length = prefix.GetRaw();
        const engine::ByteView content = message.GetRaw();
        // These only point to the bytes; prefix and message have to live until the write has
        // completed.
        const std::array frame = {asio::buffer(length.data(), length.size()),
                                  asio::buffer(content.data(), content.size())};
        co_await asio::async_write(socket_, frame, asio::use_awaitable);
    }

    void Close() override {
        boost::system::error_code ignored;
        // Before the close, after which the system may give the same number to another socket.
        Forget();
        socket_.shutdown(tcp::socket::shutdown_both, ignored);
        socket_.close(ignored);
    }

    tcp::socket socket_{NetworkThread()};
};

}  // namespace

std::shared_ptr<Connection> MakeTCPInstance(NetWorkHooks hooks) {
    return std::make_shared<TCPInstance>(std::move(hooks));
}

}  // namespace tolvi
