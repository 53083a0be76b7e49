// The store's own game service: achievements, and a board of who has the most chips. Where a build has none, nothing
// happens; and it never answers.
#pragma once

#include <optional>
#include <string>

struct Logic_achievement {
    // By the id of its record: so many steps on, or without them reached at once. The service keeps the counts.
    static void unlock(const std::string& id, std::optional<int> steps = {});
    static void showAchievements();
};

struct Logic_gameservice {
    static bool isThere();
    // Any board, by its id in the service.
    static void submitLeaderboardScore(const std::string& board, double score);
    static void showLeaderboard(const std::string& board);
    static void submitChipLeaderboardScore(double chips);
    static void showChipLeaderboard();
};
