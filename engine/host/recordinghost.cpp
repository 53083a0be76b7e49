/*
 * Plays the host application with objects that know only their name and ask the RecordingHost for
 * all else. A call first looks for an answer set under its object's name and method. Failing that,
 * the application, the game and the activity answer about the build, and other calls are recorded
 * and return an empty value. Answers are looked up at each call, so they may be set after binding.
 */
#include "engine/host/recordinghost.h"

namespace {
constexpr char application[] = "com.tarbello.dravikgame.DravikGameApplication";
constexpr char game[] = "com.tarbello.dravikgame.DravikGame";
constexpr char activity[] = "activity";
constexpr size_t mostCalls = 10000; // a desktop that runs for days need not remember all of them

class RecordedObject final : public HostObject {
  public:
    RecordedObject(RecordingHost& host, std::string name) : host_(host), name_(std::move(name)) {}

    bool has(const std::string&) const override { return true; }

    HostValue call(const std::string& method, const HostValues& arguments) override {
        if (const auto known = host_.answers.find(name_); known != host_.answers.end())
            if (const auto answer = known->second.find(method); answer != known->second.end()) {
                // Recorded before the answer runs, so calls made from within the answer come after
                // this one.
                record(method, arguments);
                return answer->second(arguments);
            }
        if (name_ == application) return askApplication(method);
        if (name_ == game && method == "getActivity") return object(activity);
        if (name_ == activity)
            return askActivity(method, arguments.empty() ? "" : arguments[0].value().text());
        record(method, arguments);
        return {};
    }

  private:
    HostValue object(const std::string& name) {
        return HostObjectPtr(std::make_shared<RecordedObject>(host_, name));
    }

    void record(const std::string& method, const HostValues& arguments) {
        // Keeps the first 10000 calls and drops later ones.
        if (host_.calls.size() < mostCalls) host_.calls.push_back({name_, method, arguments});
    }

    HostValue askApplication(const std::string& method) const {
        if (method == "getChannel") return host_.channel;
        if (method == "getSubChannel") return host_.subChannel;
        if (method == "getVersion") return host_.version;
        if (method == "getBuild") return host_.build;
        return {};
    }

    HostValue askActivity(const std::string& method, const std::string& tag) {
        if (method == "isUseSdk") return host_.sdks.contains(tag);
        // The helper's name is its tag, which is how answers["HUAWEI"] reaches it.
        if (method == "getSdkHelper") return host_.sdks.contains(tag) ? object(tag) : HostValue();
        if (method == "getPackageName") return host_.package;
        return {};
    }

    // Not owned: the host must outlive every object that it hands out.
    RecordingHost& host_;
    std::string name_;
};
} // namespace

HostObjectPtr RecordingHost::bind(const std::string& className) {
    return std::make_shared<RecordedObject>(*this, className);
}
