#pragma once

#include "engine/objects/NiObject.h"
#include "platform/Socket.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>

// What is known of one game server: its address, its ping, and the keys and values that it has sent. All of these texts
// are untrusted. Keys are compared without regard to case.
//
// It is reference counted, because events, buttons and the lobby's selection outlive the list. Scripts know it as a
// GServer.
class ServerRecord : public NiObject {
public:
    static constexpr NiRTTI ms_RTTI{"GServer", &NiObject::ms_RTTI};
    const NiRTTI& GetRTTI() const override { return ms_RTTI; }

    struct LessIgnoringCase {
        using is_transparent = void;
        bool operator()(std::string_view a, std::string_view b) const;
    };
    static constexpr std::int32_t NO_PING = 9999;

    explicit ServerRecord(const SocketAddress& address_) : address(address_) {}

    const SocketAddress& GetAddress() const { return address; }
    std::string GetAddressString() const { return DottedAddress(address.ip); }
    std::int32_t GetPort() const { return address.Port(); }
    std::int32_t GetPing() const { return ping; } // milliseconds
    void SetPing(std::int32_t milliseconds) { ping = milliseconds; }

    void SetValue(std::string_view key, std::string_view value) { values[std::string(key)] = value; }
    // The key "hostaddr" gives the address.
    std::optional<std::string> GetStringValue(std::string_view key) const;
    // The number that the value begins with. The key "ping" gives the ping.
    std::int32_t GetIntValue(std::string_view key, std::int32_t missing = 0) const;
    std::optional<std::string> GetPlayerStringValue(std::int32_t index, const char* key) const; // of "<key>_<index>"

private:
    SocketAddress address;
    std::int32_t ping = NO_PING;
    std::map<std::string, std::string, LessIgnoringCase> values;
};
