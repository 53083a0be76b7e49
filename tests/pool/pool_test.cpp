/*
 * Compiles with pool/pool.h included first and compares two constants.
 */
#include "pool/pool.h"

#include <doctest/doctest.h>

TEST_CASE("x") { CHECK(1 == 1); }
