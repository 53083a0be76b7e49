// TLS for "https": a socket inside a socket.
#pragma once

#include "engine/net/network.h"

// Speaks TLS as a client over a connected socket, whose peer must prove that it is `host`. The handshake goes
// on inside read and write; until it is done both move nothing. A certificate that does not hold is an error.
std::unique_ptr<Socket> secure(std::unique_ptr<Socket> socket, const std::string& host);

// Whom to trust, as PEM text or the path of a file or folder of such; by default the machine's own list.
void trustCertificates(const std::string& pemOrPath);
