/*
 * Leads the player through the host's lessons: she talks, pages or balls follow, and the player is
 * invited to tap. Logic_mainLessons lets the welcome run first, then the entry chain, whose
 * evOpenBalls leads to openBalls. From there control passes by callbacks through openFirst,
 * teachNext, teach and invite. The scene is locked and rewards are held between takePlayer and
 * leavePlayer, so each way through must end in leavePlayer.
 */
#include "game/lobby/lobby_lessons.h"

#include "game/base/analysismanager.h"
#include "game/frame/dialog.h"
#include "game/general/config_guide.h"
#include "game/general/main_master.h"
#include "game/lobby/entry_chain.h"
#include "game/lobby/room.h"
#include "game/lobby/scene_main.h"
#include "game/rules/guides.h"
#include "game/session/booked.h"
#include "game/session/config_reward.h"
#include "game/session/net_guide.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"

struct BallLesson {
    const char* guide;
    std::vector<int> balls;
    const char *talkEvent, *pagesEvent; // for those who count how far players come
};

namespace {
constexpr double lookAgain = 0.25; // seconds

// Balls. Nothing answers a tap on the first of these yet.
constexpr int withoutMode = 3, ladder = 4, league = 5, topActivity = 6;
// The first entry is also where a player begins anew. The last has no event for pages, because
// teach opens its several balls instead of showing any. Callbacks keep references to these
// entries, so the table must stay static.
const BallLesson ballLessons[] = {
    {guides::masterRoad, {1}, "main_masterTalkFin", "main_masterGuideClose"},
    {guides::grandPrix, {2}, "main_pkTalkFin", "main_pkGuideClose"},
    {guides::moreModes, {withoutMode, ladder, league}, "main_play3ModeFin", ""},
};

const BallLesson* ballLesson(const std::string& guide) {
    for (const BallLesson& one : ballLessons)
        if (guide == one.guide) return &one;
    return nullptr;
}

// A lesson known here is taken as asked. Otherwise the due one counts, and a due lobbyVisited
// becomes titles: the shorter welcome is given just to those who ask for it by name.
std::string chosen(const std::string& guide) {
    if (guide == guides::titles || guide == guides::lobbyVisited || ballLesson(guide)) return guide;
    const std::string due = Net_guide::checkIsSystemGuide();
    return due == guides::lobbyVisited ? guides::titles : due;
}

bool isMarked(const std::string& guide) {
    return userInfo().getIsGuideEnd(guide);
}

// Marks a lesson that pays; the server knows whether it has. What it brings is shown wherever the player is by then.
void finish(const std::string& lesson, std::function<void()> done = nullptr) {
    net<Net_guide>().finishGuide(
        lesson, booked([lesson, done = std::move(done)](const Value& error, const Value& data) {
            // After an error the lesson stays unmarked here.
            if (!error.truth()) userInfo().setFinishGuides(lesson);
            if (data["reward"].size() > 0) showRewards(Config_reward::getRewardList(data["reward"]));
            // Runs after a failed answer too; otherwise askTheWay would never get to open the
            // balls.
            if (done) done();
        }));
}

// What she says of it, and shows; nothing when the player has seen all of that elsewhere. Who has the lesson again sees
// it again.
std::string linkOf(const std::string& lesson) {
    const Value& links = Config_guide::getGuideData(lesson)["linkData"]["guideID"];
    // With links A, seen, and B, unseen, a new lesson gives B; a lesson already marked gives A
    // again.
    for (int i = 1; i <= links.size(); ++i)
        if (isMarked(lesson) || !isMarked(links[i].text())) return links[i].text();
    return "";
}
} // namespace

void Logic_mainLessons::start(const Args& args) {
    // Must come first: Logic_main::start ends in enter, which reads it.
    lesson_ = args[0].text();
    Logic_main::start(args);
}

void Logic_mainLessons::enter() {
    const auto lessons = make<LobbyLessons>(*scene_, lesson_);
    lessons->welcome([this, lessons = lessons.get()] {
        // Passed as a first visit whatever the marks say, since the chain sends evOpenBalls on a
        // first visit alone.
        chain_ = make<EntryChain>(rtAgent, true);
        on(chain_->evOpenBalls, [lessons] { lessons->openBalls(); });
        chain_->start();
    });
}

LobbyLessons::LobbyLessons(Scene_main& scene, const std::string& lesson)
    : GameObject(scene.rtAgent), scene_(scene), lesson_(chosen(lesson)) {
    // These wait to be opened by openFirst or by a lesson. Ball 5 is closed just for those who
    // don't know the modes.
    for (const int ball : {1, 2, ladder, topActivity}) scene.closeBall(ball);
    if (!knowsModes()) scene.closeBall(league);
}

// A player who repeats moreModes counts as not knowing them, so that the lesson has closed balls
// to open.
bool LobbyLessons::knowsModes() const {
    return isMarked(guides::moreModes) && lesson_ != guides::moreModes;
}

void LobbyLessons::welcome(std::function<void()> done) {
    const bool isAboutTitles = lesson_ == guides::titles;
    // Lessons about balls have no welcome; the day's steps follow at once, with the player never
    // taken.
    if (!isAboutTitles && lesson_ != guides::lobbyVisited) return done();
    takePlayer();
    say(lesson_, [this, isAboutTitles, done = std::move(done)] {
        analysismanager::logEvent(isAboutTitles ? "main_titleTalkFin" : "main_play2ModeFin");
        // Marked after the talk, so one who leaves during it is welcomed again.
        mark(guides::lobbyVisited);
        const auto end = [this, done] {
            // Let go before the day's steps, which may open dialogs and show rewards; openBalls
            // takes the player again.
            leavePlayer();
            done();
        };
        if (!isAboutTitles) return end();
        mark(guides::titles);
        showPages(guides::titles, "main_titleGuideClose", end);
    });
}

void LobbyLessons::say(const std::string& guide, std::function<void()> done) {
    scene_.NPCWidget->talkShow(Config_guide::getGuideData(guide), bound(std::move(done)));
}

// Not over a friend's invitation; one that comes later cuts it, and then it comes again.
void LobbyLessons::ask(const char* dialog, const Args& args, std::function<void(const Value& answer)> done) {
    if (dialogManager().isAnyOpen()) {
        rtAgent->after(lookAgain, [=, this] { ask(dialog, args, done); });
        return;
    }
    // Everything is copied, not moved, since a dialog that was cut needs it all for the next try.
    openDialog(dialog, args, bound([=, this](const Value& answer) {
                   answer.isNothing() ? ask(dialog, args, done) : done(answer);
               }));
}

void LobbyLessons::showPages(const std::string& guide, const char* event, std::function<void()> done) {
    ask("Dialog_guideInstructions", {guide}, [event, done = std::move(done)](const Value&) {
        analysismanager::logEvent(event);
        done();
    });
}

void LobbyLessons::openBalls() {
    takePlayer();
    lesson_ == guides::titles ? askTheWay() : openFirst();
}

void LobbyLessons::askTheWay() {
    ask("Dialog_skipHint", {guides::clubHint, true}, [this](const Value& way) {
        // Answer 2 says that the player knows the way. The introductory guides are then marked
        // without being shown.
        knowsWay_ = way.whole() == 2;
        if (!knowsWay_) return openFirst();
        mark(guides::clubVisited);
        mark(guides::modesShown);
        // The balls wait for this mark and for the server's answer, so that teachNext sees what is
        // due after both.
        mark(guides::lobbyVisited,
             bound([this] { finish(guides::masterRoad, bound([this] { openFirst(); })); }));
    });
}

void LobbyLessons::open(std::vector<int> balls, std::function<void()> done) {
    if (balls.empty()) return done();
    const int next = balls.front();
    // Takes one ball off and hands on the rest: {1, 2, 4} opens 1 with {2, 4} left, then 2, then
    // 4, and the empty list calls done.
    balls.erase(balls.begin());
    scene_.room->bringIntoView(next);
    scene_.setOneBallState(next,
                           [this, balls = std::move(balls), done = std::move(done)] { open(balls, done); });
}

void LobbyLessons::openFirst() {
    std::vector<int> balls = {1, 2};
    // The same condition left ball 5 open in the constructor.
    if (knowsModes()) balls.push_back(ladder);
    open(balls, [this] { teachNext(); });
}

// Who has learnt it all, and asks again, begins anew.
void LobbyLessons::teachNext() {
    const BallLesson* lesson = ballLesson(lesson_);
    // The asked lesson goes first, then the due one. If neither has balls, the first lesson is
    // given, except to a player who said that they know the way.
    if (!lesson) lesson = ballLesson(Net_guide::checkIsSystemGuide());
    if (!lesson && !knowsWay_) lesson = ballLessons;
    lesson ? teach(*lesson) : leavePlayer();
}

void LobbyLessons::teach(const BallLesson& lesson) {
    // The number passed is one above the first ball: 2 for masterRoad, 3 for grandPrix, 4 for
    // moreModes.
    mark(Config_guide::getStartGuideID(lesson.balls.front() + 1));
    const std::string link = linkOf(lesson.guide);
    say(link.empty() ? lesson.guide : link, [this, &lesson, link] {
        analysismanager::logEvent(lesson.talkEvent);
        const auto end = [this, &lesson] { invite(lesson); };
        // Several balls take the place of pages, even when there is a link.
        if (lesson.balls.size() > 1) return open(lesson.balls, end);
        link.empty() ? end() : showPages(link, lesson.pagesEvent, end);
    });
}

void LobbyLessons::invite(const BallLesson& lesson) {
    for (const int ball : lesson.balls)
        if (ball != withoutMode) scene_.showBallClickFX(ball);
    // Not waited for: the player is let go at once, and the reward shows when the answer comes.
    finish(lesson.guide);
    mark(guides::lobbyEntered);
    leavePlayer();
}

// The scene alone takes no touches: a friend who calls meanwhile is answered.
void LobbyLessons::takePlayer() {
    scene_.lockUI();
    // The hold lasts as long as this pointer, so it ends with this object too if the lesson is
    // broken off.
    quiet_ = net<RewardQueue>().hold();
}

void LobbyLessons::leavePlayer() {
    scene_.unlockUI();
    quiet_.reset();
}
