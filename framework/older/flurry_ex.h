// Counts each module as an event that lasts as long as the module is open, where the host carries Flurry.
#pragma once

#include "engine/core/removable.h"
#include "engine/core/value.h"
#include "framework/older/module_loader.h"

namespace older {
class FlurryEx : public Removable {
  public:
    explicit FlurryEx(Director& director);

    Value args = Value::of(); // told with the next module; gone once that is left
};
} // namespace older
