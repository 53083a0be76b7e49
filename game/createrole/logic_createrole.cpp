/*
 * Leads a new player through naming or, once the naming guide is finished, through the first cue;
 * both ways end by leaving for "guideHitBall". start picks the way from what userInfo holds: a
 * finished guide opens the cues, a nickname without that mark goes straight to accepted, and
 * otherwise the scene asks for a name. The scene raises events, and the checks, requests and guide
 * marks are made here. refused_, shown_, pack_ and said_ carry the state from one event to the
 * next.
 */
#include "game/createrole/logic_createrole.h"

#include "engine/core/number.h"
#include "framework/log/log_manager.h"
#include "game/base/analysismanager.h"
#include "game/base/install_tracking.h"
#include "game/base/text_view.h"
#include "game/frame/data.h"
#include "game/general/config_talk.h"
#include "game/rules/first_cue.h"
#include "game/rules/guides.h"
#include "game/rules/nickname.h"
#include "game/session/net_guide.h"
#include "game/session/net_newcue.h"
#include "game/session/net_newequip.h"
#include "game/session/net_profile.h"
#include "game/session/role_report.h"
#include "game/session/user_info.h"

#include <utility>

namespace {
// What is wrong with a name, and the marks that tell the server how far the player got.
struct Verdict {
    // Codes travel as text: what limitString and the server give is compared with this number
    // written in decimal.
    nickname::Verdict code;
    // localMark reports a refusal found here, serverMark one that came back from the server. An
    // empty mark reports nothing.
    const char *text, *localMark, *serverMark;
};
constexpr Verdict verdicts[] = {
    {nickname::taken, "${CREATE_NAME_TAKEN}", "", guides::nameTaken},
    {nickname::badCharacter, "${CREATE_NAME_LETTERS}", guides::nameUnfit, guides::nameRefusedAsUnfit},
    {nickname::tooLong, "${CREATE_NAME_LONG}", guides::nameTooLong, guides::nameRefusedAsLong},
    {nickname::empty, "${CREATE_NAME_EMPTY}", guides::nameMissing, guides::nameRefusedAsMissing},
};

// Null for a code outside the table. confirm takes that as a name fit to be sent.
const Verdict* verdict(const std::string& code) {
    for (const Verdict& one : verdicts)
        if (code == std::to_string(one.code)) return &one;
    return nullptr;
}
} // namespace

void Logic_createRole::start(const Args&) {
    Net_guide& guide = net<Net_guide>();
    guide.finishGuide(guides::masterRoad);
    guide.finishGameGuide(guides::namingOpened);
    scene_ = make<Scene_createrole>();
    if (userInfo().getIsGuideEnd(guides::naming)) return showCues();
    // The game ended between the name and its mark.
    if (!userInfo().getNickname().empty()) return accepted();
    on(scene_->evEnsureNickname, [this](const std::string& nickname) { confirm(nickname); });
    on(scene_->evTyped, [this](const std::string& name) {
        // A tip stays while the typed name earns the same code: a name that is cut by a letter but
        // is still too long keeps it.
        if (limitString(name) != refused_) scene_->setTipsInfo("");
    });
    scene_->initSurface(true, [this] {
        const std::string& line = GameConfig::readDataByID(guides::naming)["basicData"]["sound"].text();
        if (!line.empty()) voice_.playMusicOnce(line);
    });
}

void Logic_createRole::confirm(const std::string& nickname) {
    Net_guide& guide = net<Net_guide>();
    guide.finishGameGuide(guides::nameTyped);
    const std::string code = limitString(nickname);
    // A name refused here ends the attempt without a request to the server.
    if (const Verdict* bad = verdict(code)) return refuse(code, bad->localMark);
    guide.finishGameGuide(guides::nameSent);
    scene_->setTipsInfo("");
    net<Net_profile>().setNickname(nickname, bound([this, nickname](const Value& error, const Value&) {
                                       if (!error.truth()) {
                                           // Tracked for a name given just now, not for one that
                                           // start found in userInfo and passed to accepted.
                                           installTracking::newRole(nickname);
                                           return accepted();
                                       }
                                       const std::string why = written(error);
                                       const Verdict* bad = verdict(why);
                                       // With an unknown code there is no mark, and refuse hides
                                       // the tip because it has no text for it.
                                       refuse(why, bad ? bad->serverMark : "");
                                   }));
}

void Logic_createRole::refuse(const std::string& code, const char* mark) {
    if (*mark) net<Net_guide>().finishGameGuide(mark);
    // The code is kept even when it isn't in the table, since evTyped compares the next names with
    // it.
    const Verdict* bad = verdict(refused_ = code);
    scene_->setTipsInfo(bad ? bad->text : "");
}

// The name is taken now, by this player: whatever happens to the marks, the way leads on.
void Logic_createRole::accepted() {
    net<Net_guide>().finishGameGuide(guides::nameGiven);
    if (userInfo().getIsGuideEnd(guides::naming)) return leave();
    // After an error the guide stays unfinished in userInfo, so a start that finds the nickname
    // without it makes this request again. The player leaves either way.
    net<Net_guide>().finishSendMailGuide(guides::naming, bound([this](const Value& error, const Value&) {
                                             if (error.truth())
                                                 print(Category::LOGIC, Level::ERROR, "guide ",
                                                       guides::naming, ": ", error);
                                             else
                                                 userInfo().setFinishGuides(guides::naming);
                                             leave();
                                         }));
}

void Logic_createRole::leave() {
    analysismanager::logEvent("name_nameConfirm");
    net<Net_guide>().finishGameGuide(guides::namingLeft);
    reportRole(RoleMoment::named);
    leaveFor("guideHitBall");
}

void Logic_createRole::showCues() {
    on(scene_->evNextCue, [this] { browse(1); });
    on(scene_->evLastCue, [this] { browse(-1); });
    on(scene_->evSeeEquip, [this] { scene_->changeStep(2, 3); });
    on(scene_->evLast, [this] { scene_->changeStep(3, 2); });
    on(scene_->evTalk, [this] { talk(); });
    on(scene_->evEnter, [this] { takeCue(); });
    scene_->initSurface(false);
    // Must come before initEquipBtn, whose buttons read their parts from the cue that is stored
    // here.
    scene_->initCues(cue());
    scene_->initEquipBtn();
    offerVoices();
}

// The table has one voice today: there is nothing to choose then.
void Logic_createRole::offerVoices() {
    const Value& packs = Config_talk::getInitialTalkPackIDList();
    pack_ = packs[1][1].text();
    // A player without the first pack speaks with the first one held, and gets no cities to choose
    // from.
    if (!userInfo().checkHavedTalkPack(pack_)) { // chosen before the game ended
        pack_ = userInfo().get("talkPacks")[1].text();
    } else if (packs.size() > 1) {
        on(scene_->evTalkPack, [this](const std::string& pack) {
            // said_ counts in the list of one pack, so another pack starts from its first phrase.
            // The same pack reported again leaves the count alone.
            if (std::exchange(pack_, pack) != pack) said_ = 0;
        });
        // Reports the first city's pack while it builds the list, so the listener above has to be
        // there already.
        scene_->initCitys();
    }
}

CuePtr Logic_createRole::cue() const {
    // The list and its rows count from 1, as shown_ does.
    return Config_newCue::getCueByID(Config_newCue::getInitialCueIDList()[shown_][1].text());
}

void Logic_createRole::browse(int step) {
    const int last = Config_newCue::getInitialCueIDList().size();
    // Keeps shown_ between 1 and last, round both ends. With three cues, a step of -1 from 1 gives
    // (1 - 1 - 1 + 3) % 3 + 1 = 3. The list must not be empty.
    const int before = std::exchange(shown_, (shown_ - 1 + step + last) % last + 1);
    scene_->changeCue(cue());
    // The difference, not the step: from 1 back to 3 it is 2, by which changeDotPos knows that the
    // dot runs round the end.
    scene_->changeDotPos(shown_ - before);
}

// One phrase after the other, and round again.
void Logic_createRole::talk() {
    const Value& phrases = Config_talk::getTalkPackData(pack_)["talkData"];
    // Also keeps the remainder below from dividing by zero.
    if (phrases.size() == 0) return;
    // With three phrases said_ goes 0, 1, 2, 3, 1; 0 means that none has been said.
    said_ = said_ % phrases.size() + 1;
    scene_->talk(Config_talk::getSoundData(phrases[said_].text()));
}

// Without its cue no player can begin; the list of cues and the parts can also come later.
void Logic_createRole::takeCue() {
    if (!userInfo().checkHavedTalkPack(pack_)) net<Net_profile>().setInitialTalkPack(pack_, nullptr);
    // Asks for firstCue whichever cue is on show: browsing doesn't change what the player gets.
    // After a refusal the scene stays, and evEnter can try again.
    net<Net_profile>().setInitialCue(
        firstCue, bound([this](const Value& refused, const Value&) {
            if (refused.truth()) return print(Category::LOGIC, Level::ERROR, "set first cue fail!");
            net<Net_newCue>().updateMyCues(bound([this](const Value&, const Value&) { takeParts(); }));
        }));
}

void Logic_createRole::takeParts() {
    // The answer isn't looked at: with or without the parts the player goes on.
    net<Net_newEquip>().getBaseEquip(bound([](const Value&, const Value&) {
        reportRole(RoleMoment::cueTaken);
        leaveFor("guideHitBall");
    }));
}
