// The route over the network, which RouteTo makes: it hands what the network's thread hears to the main thread.
#pragma once

#include "online/link/sockets/Network.h"

namespace online {

// Of any address, as Route::Fetch does it.
void FetchFromOutside(Network& network, const HttpRequest& request, HttpDone done);

}  // namespace online
