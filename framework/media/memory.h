// How much memory loaded pictures and sounds take.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/removable.h"

#include <map>
#include <string>

class App;

// Made after the display and the audio service, by whoever wants to know.
class Memory : public Removable {
  public:
    explicit Memory(App& app);
    // What the program itself has in use, in bytes; 0 where the system doesn't tell.
    static double heapInUse();
    ~Memory() override { onRemove(); }

    using Sums = std::map<std::string, double>; // by kind: "texture", "audio"
    const Sums& bytes() const { return bytes_; }
    const Sums& counts() const { return counts_; }
    double total() const { return total_; }

    // After everything that was loaded or unloaded: bytes of each kind, of all, and how many there are of
    // each kind.
    Event<const Sums&, double, const Sums&> evRes;

  protected:
    void onRemove() override;

  private:
    void add(const std::string& kind, size_t size, int sign);
    void count(const std::string& kind, const std::string& uri, size_t size, int sign);
    void report() const;

    Agent rtAgent_;
    Sums bytes_, counts_;
    double total_ = 0;
    double reportTime_ = 5;
};
