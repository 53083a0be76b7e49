/*
 * Maps a resource URI to the file that should be loaded, with its scale. Each filter turns a list
 * of candidates into a longer or reordered one, best first, and resolve() takes the first that
 * exists and remembers it. Because of that memory, the methods that change the filters call
 * forget() before they do.
 */
#include "framework/base/resource_filter.h"

#include "engine/io/files.h"
#include "engine/io/uri.h"

#include <algorithm>
#include <cmath>

int ResourceFilter::addFilter(Filter filter) {
    forget();
    filters_[++last_] = std::move(filter);
    return last_;
}

void ResourceFilter::removeFilter(int id) {
    forget();
    filters_.erase(id);
}

// Keeps the id of a filter that is there and adds a new one otherwise. So the setters below can be
// called again without piling up filters.
int ResourceFilter::replaceFilter(Filter filter, int old) {
    const auto found = filters_.find(old);
    if (found == filters_.end()) return addFilter(std::move(filter));
    forget();
    found->second = std::move(filter);
    return old;
}

ResourceFilter::Candidates ResourceFilter::filter(const std::string& uri) const {
    Candidates candidates = {{uri, 1}};
    for (const auto& [id, one] : filters_) candidates = one(candidates);
    return candidates;
}

Candidate ResourceFilter::resolve(const std::string& uri) {
    // A leading @ skips the filters and the check for existence; the rest is taken as it stands.
    if (!uri.empty() && uri[0] == '@') return {uri.substr(1), 1};
    // The entry starts as the plain URI at scale 1. If no candidate exists, that stays and is
    // remembered as well.
    const auto [known, fresh] = known_.try_emplace(uri, Candidate{uri, 1});
    if (!fresh) return known->second;
    const Candidates candidates = filter(uri);
    const auto found = std::find_if(candidates.begin(), candidates.end(),
                                    [](const Candidate& one) { return files::exists(one.uri); });
    if (found != candidates.end()) known->second = *found;
    return known->second;
}

namespace {
// Puts the changed name right before each original at the same scale, so the original remains the
// fallback. The list doubles with each such filter.
template <class Before> ResourceFilter::Filter preceded(Before before) {
    return [before](const ResourceFilter::Candidates& candidates) {
        ResourceFilter::Candidates all;
        for (const Candidate& one : candidates) {
            all.push_back({before(one.uri), one.scale});
            all.push_back(one);
        }
        return all;
    };
}
} // namespace

ResourceFilter::Filter ResourceFilter::variant(std::string tag) {
    // Without a tag the list stays as it is, instead of gaining names with an empty "@()".
    if (tag.empty()) return [](const Candidates& candidates) { return candidates; };
    return preceded([tag](const std::string& name) {
        const auto [base, extension] = uri::splitext(name);
        return base + "@(" + tag + ")" + extension;
    });
}

ResourceFilter::Filter ResourceFilter::variant(std::string extension, std::function<std::string()> tag) {
    return [extension = std::move(extension), tag = std::move(tag)](const Candidates& candidates) {
        // The first candidate decides for the whole list. tag() is asked when the filter runs, not
        // when it is made.
        const bool meant = !candidates.empty() && candidates[0].uri.ends_with(extension);
        return meant ? variant(tag())(candidates) : candidates;
    };
}

ResourceFilter::Filter ResourceFilter::overlay() {
    return preceded([](const std::string& name) {
        return name.rfind("res://", 0) == 0 ? "data://cache/" + name.substr(6) : name;
    });
}

void ResourceFilter::setContentScaleSuffixFilter(std::map<std::string, double> suffixes,
                                                 std::function<double()> scaleOfScreen) {
    // The plain name always takes part, at scale 1 unless the caller gave the empty suffix
    // another.
    suffixes.try_emplace("", 1);
    const auto nearestFirst = [suffixes, scaleOfScreen](const Candidates& candidates) {
        std::vector<std::pair<std::string, double>> order(suffixes.begin(), suffixes.end());
        const double wanted = scaleOfScreen();
        // With scales 1, 2 and 3 and a screen of 2.75 the order is 3, 2, 1. Equal distances keep
        // the map's order, by suffix.
        std::stable_sort(order.begin(), order.end(), [&](const auto& a, const auto& b) {
            return std::fabs(a.second - wanted) < std::fabs(b.second - wanted);
        });
        Candidates all;
        // All suffixes of one candidate come before the next candidate, so the choice of earlier
        // filters outweighs a closer scale.
        for (const Candidate& one : candidates) {
            const auto [base, extension] = uri::splitext(one.uri);
            for (const auto& [suffix, scale] : order)
                all.push_back({base + suffix + extension, one.scale * scale});
        }
        return all;
    };
    scale_ = replaceFilter(nearestFirst, scale_);
}

void ResourceFilter::setLocaleSubdirFilter(const std::string& locale) {
    const auto inFolder = [locale](const std::string& name) {
        const auto [folder, file] = uri::split(name);
        // For the locale "de", ui/a.png is looked for as ui/de/a.png first.
        return uri::normjoin({folder, locale, file});
    };
    locale_ = replaceFilter(preceded(inFolder), locale_);
}
