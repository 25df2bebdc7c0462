// A port of this machine that belongs to the test as long as this lives, also while no server listens there. Tests that
// run at the same time would otherwise get the port of a server that has stopped.
#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdint>
#include <stdexcept>

class OwnPort {
public:
    OwnPort() {
        sockaddr_in place{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof place;
        auto* address = reinterpret_cast<sockaddr*>(&place);
        // With this option on both sides, a server may listen on a port that is only bound.
        int isShared = 1;
        setsockopt(mHandle, SOL_SOCKET, SO_REUSEADDR, &isShared, sizeof isShared);
        if (bind(mHandle, address, size) || getsockname(mHandle, address, &size))
            throw std::runtime_error("there is no free port");
        mNumber = ntohs(place.sin_port);
    }
    ~OwnPort() { close(mHandle); }
    OwnPort(const OwnPort&) = delete;

    std::uint16_t Number() const { return mNumber; }
    // The bound socket, for a test that listens by itself.
    int Handle() const { return mHandle; }

private:
    int mHandle = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    std::uint16_t mNumber = 0;
};
