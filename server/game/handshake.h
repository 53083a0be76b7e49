// Says why somebody didn't get through TLS.
#pragma once

#include "engine/net/network.h"

// The same socket, `secure` already, which calls `refused` when it ends before a word has passed: with a reason for
// whoever runs the server.
std::unique_ptr<Socket> watchHandshake(std::unique_ptr<Socket> socket,
                                       std::function<void(const std::string& reason)> refused);
