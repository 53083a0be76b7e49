// The texts of the player's language.
#pragma once

#include "engine/core/value.h"

// While it lives, text keys stand for its entries.
class Strings {
  public:
    Strings();
    ~Strings();
    Strings(const Strings&) = delete;
    Strings& operator=(const Strings&) = delete;

    // Reads the table again, as for another language; one that can't be read changes nothing. Texts that are
    // on the screen stay as they are.
    void load();

  private:
    Value table_;
};
