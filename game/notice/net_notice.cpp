#include "game/notice/net_notice.h"

#include "engine/io/files.h"
#include "game/general/fetch_picture.h"

void Net_notice::getNoticeList(
    const std::string& type,
    std::function<void(const Value& error, const std::vector<Value>& notices)> callback) {
    sendRequest(
        [callback = std::move(callback)](const Value& error, const Value& reply) {
            const Table* notices = reply["notices"].table();
            callback(error, notices ? notices->list() : std::vector<Value>());
        },
        "notice.obtainNotice", Value::of({{"type", type}}));
}

// Beside each picture lies the address that it came from: all players of this phone share them, and a failed
// fetch is tried again.
void Net_notice::downloadDataFromUri(const std::string& url, int place, const std::string& kind,
                                     std::function<void(const std::string& error)> callback) {
    if (kind != "banner" && kind != "icon") return callback("unknown kind");
    const std::string file = folder + pictureOf(kind, place), source = file + ".url";
    std::string known;
    if (files::exists(file) && files::read(source, known) && known == url) return callback("");
    fetchPicture(url, file, [url, source, callback = std::move(callback)](const std::string& error) {
        callback(error.empty() ? files::write(source, url) : error);
    });
}
