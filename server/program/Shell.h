// The sockets around the core: WebSocket and HTTP on one port, on one thread.
#pragma once

#include "server/Core.h"
#include "server/program/Certificate.h"

namespace server {

class Shell {
public:
    // Listens from here on, or throws. Port 0: any that is free. Without a certificate: in the clear.
    Shell(const std::string& address, uint16_t port, Certificate certificate);
    ~Shell();

    static void HoldBackHangUps();  // those that come from here on are heard by the shell, once there is one
    uint16_t Port() const;
    // Until SIGINT or SIGTERM. After the latter, battles may go on for `patience` seconds. SIGHUP only
    // renews the certificate, and only where `renew` is given.
    void Serve(Core::Options options, int64_t patience, std::function<Certificate()> renew);

private:
    class Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace server
