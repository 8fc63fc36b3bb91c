// A PostgreSQL that goes with the test.
#pragma once

#include <csignal>
#include <stdexcept>

#include "Checkout.h"
#include "server/testing/ServerProcess.h"

struct Cluster {
    Cluster() {
        if (address.empty()) throw std::runtime_error("PostgreSQL has not started");
    }
    server::Process process{{std::string(SOURCES) + "/tests/server/postgres", std::to_string(server::FreePort())},
                            SIGTERM};
    // Must stay below process, since members are built in this order and the address is the first
    // line that the running process prints.
    const std::string address = process.ReadLine();
};
