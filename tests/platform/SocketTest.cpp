/*
 * Exchanges datagrams and a connection over the loopback addresses of one machine, so no network
 * is needed. The setting "Local Address" decides where a datagram socket is bound and has to be
 * set before OpenDatagram. Receiving tells three cases apart: -1 when nothing is there, 0 for an
 * empty datagram or a closed connection, and otherwise the number of bytes.
 */
#include "platform/Socket.h"
#include "platform/files/Settings.h"
#include "tests/platform/TestFolder.h"

#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

// For a name without an address, at() throws and the test fails there.
std::uint32_t Ip(const char* text) { return LookUpHost(text).at(0); }

} // namespace

TEST(Socket, DatagramsBetweenProgramsOfOneMachine)
{
    const TestFolder folder;
    Socket host, client;
    SetSetting("Local Address", "127.0.0.2");
    ASSERT_TRUE(host.OpenDatagram());
    // No port was asked for, so the system chose one, and it has to be read back.
    const SocketAddress hostAddress = host.LocalAddress();
    EXPECT_EQ(DottedAddress(hostAddress.ip), "127.0.0.2");
    EXPECT_EQ(OwnAddress(), hostAddress.ip);
    EXPECT_FALSE(client.OpenDatagram(hostAddress.Port())) << "the port is taken";
    SetSetting("Local Address", "127.0.0.3");
    // The same port is free again on another address: a port is taken for one address, not for the
    // machine.
    ASSERT_TRUE(client.OpenDatagram(hostAddress.Port()));

    char buffer[8];
    SocketAddress from;
    EXPECT_FALSE(host.CanRead());
    EXPECT_EQ(host.ReceiveFrom(buffer, sizeof buffer, from), -1);
    EXPECT_TRUE(client.CanWrite());
    EXPECT_TRUE(client.SendTo("", 0, hostAddress));
    EXPECT_TRUE(client.SendTo("too long for it", 15, hostAddress));
    ASSERT_TRUE(host.CanRead(5));
    EXPECT_EQ(host.ReceiveFrom(buffer, sizeof buffer, from), 0);
    EXPECT_EQ(from, SocketAddress(Ip("127.0.0.3"), hostAddress.Port()));
    // Of the 15 bytes 8 fit into the buffer; the rest of the datagram is lost.
    EXPECT_EQ(host.ReceiveFrom(buffer, sizeof buffer, from), 8);

    // A host may have several addresses, and is answered from the one that was asked.
    const SocketAddress asked(Ip("127.0.1.1"), hostAddress.Port());
    ASSERT_TRUE(client.OpenDatagram());
    SetSetting("Local Address", "");
    host.Close();
    ASSERT_TRUE(host.OpenDatagram(asked.Port()));
    EXPECT_TRUE(client.SendTo("?", 1, asked));
    ASSERT_TRUE(host.CanRead(5));
    EXPECT_EQ(host.ReceiveFrom(buffer, sizeof buffer, from), 1);
    EXPECT_TRUE(host.SendTo("!", 1, from));
    ASSERT_TRUE(client.CanRead(5));
    EXPECT_EQ(client.ReceiveFrom(buffer, sizeof buffer, from), 1);
    // The answer must carry the address the client wrote to, or the client could not match it with
    // its question.
    EXPECT_EQ(from, asked);

    // The first belongs to no interface here, the second is incomplete and the third is a name.
    // Opening has to fail instead of settling for another address.
    for (const char* wrong : {"203.0.113.1", "127.0.0.", "localhost"}) {
        SetSetting("Local Address", wrong);
        EXPECT_FALSE(client.OpenDatagram()) << wrong;
    }
}

TEST(Socket, ConnectionsAreMadeUsedAndRefused)
{
    const TestFolder folder;
    const int listener = socket(AF_INET, SOCK_STREAM, 0);
    // Port 0 lets the system choose; getsockname then writes the real port into the same variable.
    SocketAddress address(Ip("127.0.0.1"), 0);
    socklen_t size = sizeof address;
    ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size), 0);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);

    Socket socket;
    char buffer[16];
    // The port is bound but does not listen yet. Connect may report the refusal at once or begin
    // and let it show on the first Receive.
    EXPECT_TRUE(!socket.Connect(address) || (socket.CanRead(5) && socket.Receive(buffer, sizeof buffer) <= 0))
        << "nobody listens yet";
    listen(listener, 1);
    ASSERT_TRUE(socket.Connect(address));
    const int other = accept(listener, nullptr, nullptr);
    // Nothing has been sent yet, and Receive says so without waiting.
    EXPECT_EQ(socket.Receive(buffer, sizeof buffer), -1);
    EXPECT_TRUE(socket.Send("\\list\\"));
    // Two backslashes and four letters: the zero at the end of the string is not sent.
    EXPECT_EQ(recv(other, buffer, sizeof buffer, 0), 6);
    close(other);
    ASSERT_TRUE(socket.CanRead(5));
    EXPECT_EQ(socket.Receive(buffer, sizeof buffer), 0);
    socket.Close();
    close(listener);
}

TEST(Socket, ResolvesAddressesAndHostNames)
{
    const TestFolder folder;
    // Addresses are kept in network byte order: 7F 00 00 01 in memory reads as 0x0100007F on a
    // little-endian machine.
    EXPECT_EQ(Ip("127.0.0.1"), 0x0100007Fu);
    // A valid address although all its bits are set, so that value cannot stand for failure; an
    // empty list does.
    EXPECT_EQ(Ip("255.255.255.255"), 0xFFFFFFFFu);
    EXPECT_EQ(Ip("localhost"), 0x0100007Fu);
    EXPECT_EQ(DottedAddress(Ip("1.2.3.4")), "1.2.3.4");
    EXPECT_TRUE(LookUpHost("").empty());
    EXPECT_TRUE(LookUpHost("no.such.host.invalid").empty());
    EXPECT_NE(OwnAddress(Ip("127.0.0.1")), Ip("127.0.0.1")) << "a second game on the host's machine is another player";
}
