// Which file is really opened when a resource is asked for: variants for a channel, a language or a screen,
// and updated copies, lie beside the plain file.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

struct Candidate {
    std::string uri;
    double scale = 1; // pixels for one unit
};

class ResourceFilter {
  public:
    using Candidates = std::vector<Candidate>;
    // Gets what the filters before it have made of the URI.
    using Filter = std::function<Candidates(const Candidates&)>;

    // Each comes behind those that are there.
    int addFilter(Filter filter);
    void removeFilter(int id);
    // The new one takes the place of the old; without an old one it comes last.
    int replaceFilter(Filter filter, int old);

    // The first candidate that exists, the URI itself when none does. One with a leading "@" is meant as it
    // stands. Answers are kept: call `forget` when files have come or gone.
    Candidate resolve(const std::string& uri);
    Candidates filter(const std::string& uri) const;
    void forget() { known_.clear(); }

    // Before each candidate its variant "name@(tag).ext"; none with an empty tag.
    static Filter variant(std::string tag);
    // The same for files of one extension only, with a tag that changes: call `forget` then.
    static Filter variant(std::string extension, std::function<std::string()> tag);
    // Before each packaged candidate its updated copy below "data://cache/".
    static Filter overlay();

    // For each suffix, such as "@2x" with 2, the candidate with it; the scale nearest to that of the screen
    // first.
    void setContentScaleSuffixFilter(std::map<std::string, double> suffixes,
                                     std::function<double()> scaleOfScreen);
    void removeScaleFilter() { removeFilter(scale_); }
    // Before each candidate the one of its name in a folder "en-US" beside it.
    void setLocaleSubdirFilter(const std::string& locale);
    void removeLocaleFilter() { removeFilter(locale_); }

  private:
    std::map<int, Filter> filters_;
    std::unordered_map<std::string, Candidate> known_;
    int last_ = 0, scale_ = 0, locale_ = 0;
};
