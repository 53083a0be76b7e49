// TLS, for "https" and the game's own line: a socket inside a socket.
#pragma once

#include "engine/net/network.h"

// Speaks TLS as a client over a connected socket, whose peer must prove that it is `host`. The handshake goes
// on inside stage, read and write, and never waits; until it is done the last two move nothing. A certificate that does
// not hold is an error, and nothing of what was written has left by then.
std::unique_ptr<Socket> secure(std::unique_ptr<Socket> socket, const std::string& host);

// How the error begins when the peer has not proved its name.
constexpr std::string_view unproven = "TLS: not proved: ";
// And when nothing but the date is wrong: its certificate has ended, or this machine's clock is.
constexpr std::string_view outdated = "TLS: not proved: not valid today: ";

// Whom to trust, as PEM text or the path of a file or folder of such; by default the machine's own list, or the
// package's.
void trustCertificates(const std::string& pemOrPath);

// Who a server is: its certificate, with those above it, and its key.
struct Identity;
// Either as PEM text or the path of a file of such. None, and the reason in `error`, when they are none or don't belong
// together.
std::shared_ptr<const Identity> readIdentity(const std::string& certificate, const std::string& key,
                                             std::string& error);
// The moment at which its certificate ends, in seconds since 1970.
double endOf(const Identity& identity);

// Speaks TLS as that server over an accepted socket. Shaking hands takes milliseconds of work: a crowd that calls at
// once waits for one another, not the frame for them.
std::unique_ptr<Socket> secure(std::unique_ptr<Socket> socket, std::shared_ptr<const Identity> identity);
