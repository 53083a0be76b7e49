// Connects without holding up the frame.
#pragma once

#include "engine/net/network.h"

// Looks the host up and tries its addresses, polled once a frame, until one answers. Calls back once, on a
// later frame: with the connected socket, or with the error ("getaddrinfo failed" when the name leads
// nowhere) and no socket. Cancelled before that it closes what it has begun and stays silent; there is no
// time limit. With a `name` it connects by TLS, and the peer must prove that this is its own.
using Connected = std::function<void(const std::string& error, std::unique_ptr<Socket> socket)>;
Handle asyncConnect(const std::string& host, int port, Connected callback, const std::string& name = "");
