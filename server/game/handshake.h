// Says why somebody didn't get through TLS.
#pragma once

#include "engine/net/tls.h"

// Speaks TLS over the socket, and calls `refused` when it ends before a word has passed: with a reason for whoever runs
// the server.
std::unique_ptr<Socket> watchHandshake(std::unique_ptr<Socket> socket,
                                       std::shared_ptr<const Identity> identity,
                                       std::function<void(const std::string& reason)> refused);
