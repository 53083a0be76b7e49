#include "engine/core/app.h"
#include "engine/core/json.h"
#include "engine/io/digest.h"
#include "engine/io/files.h"
#include "game/launcher/archive_update.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>
#include <mbedtls/ctr_drbg.h>
#include <mbedtls/entropy.h>
#include <mbedtls/pk.h>
#include <zip.h>

#include <map>

namespace {
using Files = std::map<std::string, std::string>;

// Whoever may bring newer files: a key made for the occasion.
class Signer {
  public:
    Signer() {
        mbedtls_entropy_init(&entropy_);
        mbedtls_ctr_drbg_init(&chance_);
        mbedtls_pk_init(&key_);
        REQUIRE(mbedtls_ctr_drbg_seed(&chance_, mbedtls_entropy_func, &entropy_, nullptr, 0) == 0);
        REQUIRE(mbedtls_pk_setup(&key_, mbedtls_pk_info_from_type(MBEDTLS_PK_ECKEY)) == 0);
        REQUIRE(mbedtls_ecp_gen_key(MBEDTLS_ECP_DP_SECP256R1, mbedtls_pk_ec(key_), mbedtls_ctr_drbg_random,
                                    &chance_) == 0);
    }
    ~Signer() {
        mbedtls_pk_free(&key_);
        mbedtls_ctr_drbg_free(&chance_);
        mbedtls_entropy_free(&entropy_);
    }

    std::string publicKey() {
        unsigned char text[1024];
        REQUIRE(mbedtls_pk_write_pubkey_pem(&key_, text, sizeof text) == 0);
        return reinterpret_cast<const char*>(text);
    }

    std::string sign(const std::string& bytes) {
        unsigned char sum[32], signature[MBEDTLS_PK_SIGNATURE_MAX_SIZE];
        size_t size = 0;
        mbedtls_md(mbedtls_md_info_from_type(MBEDTLS_MD_SHA256),
                   reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), sum);
        REQUIRE(mbedtls_pk_sign(&key_, MBEDTLS_MD_SHA256, sum, sizeof sum, signature, &size,
                                mbedtls_ctr_drbg_random, &chance_) == 0);
        std::string text;
        for (size_t i = 0; i < size; ++i)
            for (const int digit : {signature[i] >> 4, signature[i] & 15}) text += "0123456789abcdef"[digit];
        return text;
    }

  private:
    mbedtls_entropy_context entropy_;
    mbedtls_ctr_drbg_context chance_;
    mbedtls_pk_context key_;
};

std::string archiveOf(const Files& entries, const TestFolder& folder) {
    const std::string path = folder.path + "/made.zip";
    ::zip* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const auto& [name, bytes] : entries)
        if (name.back() == '/')
            zip_dir_add(archive, name.c_str(), 0);
        else
            zip_file_add(archive, name.c_str(), zip_source_buffer(archive, bytes.data(), bytes.size(), 0), 0);
    REQUIRE(zip_close(archive) == 0);
    files::setRoots({folder.path, folder.path});
    std::string bytes;
    REQUIRE(files::read("res://made.zip", bytes));
    return bytes;
}

void put(const std::string& name, const std::string& bytes) {
    files::makeFolder("data://cache/");
    REQUIRE(files::write("data://cache/" + name, bytes) == "");
}

// A phone with an old file, and servers that hold what `served` names by address.
struct Phone {
    Phone() { files::setRoots({folder.path + "/package", folder.path + "/data"}); }

    void offer(int revision, const Files& entries) {
        const std::string name = "pool.zip." + std::to_string(revision), bytes = archiveOf(entries, folder);
        files::setRoots({folder.path + "/package", folder.path + "/data"});
        served["http://a/" + name] = bytes;
        served["http://a/pool.info." + std::to_string(revision)] = writeJson(Value::of(
            {{"size", bytes.size()}, {"md5val", md5(bytes)}, {"sign", signer.sign(name + "\n" + bytes)}}));
        served["http://a/pool.packrev"] = std::to_string(revision) + "\n";
    }

    // The outcome, "" when all is up to date.
    std::string update() {
        std::string outcome = "never ended";
        asked.clear(), unpacked.clear();
        archive_update::download(args(), [&](const Value& error) {
            REQUIRE(outcome == "never ended");
            outcome = error.isNumber() ? std::to_string(error.whole()) : error.text();
        });
        app.run(3);
        return outcome;
    }

    archive_update::Args args() {
        archive_update::Args args;
        args.fetch = [this](const std::string& url, auto done, auto progress) {
            asked += url.substr(url.rfind('/') + 1) + " ";
            const auto found = served.find(url);
            app.root()->nextTick([=, this] {
                if (found == served.end()) return done("404 Not Found", "");
                const std::string body = found->second;
                if (progress) progress(body.size());
                done("", body);
            });
        };
        args.remoteDir = servers;
        args.localDir = "data://cache/";
        args.publicKey = key;
        args.onUnzip = [this](const std::string&, int current, int total) {
            unpacked += std::to_string(current) + "/" + std::to_string(total) + " ";
        };
        return args;
    }

    static std::string has(const std::string& name) {
        std::string bytes;
        return files::read("data://cache/" + name, bytes) ? bytes : "nothing";
    }

    App app;
    TestFolder folder;
    Signer signer;
    std::string key = signer.publicKey();
    std::vector<std::string> servers = {"http://a/"};
    Files served;
    std::string asked, unpacked;
};
} // namespace

TEST_CASE("missing revisions are fetched, unpacked entry by entry, and remembered") {
    Phone phone;
    put("pool.packrev", "3");
    phone.served["http://a/pool.info.4"] = R"({"size": -1, "md5val": "0"})";
    phone.offer(5, {{"a.txt", "new"}, {"b/", ""}, {"b/c.txt", "deep"}, {"../../out.txt", "out"}});
    CHECK(phone.update() == "");
    CHECK(phone.asked == "pool.packrev pool.info.4 pool.info.5 pool.zip.5 ");
    CHECK(phone.unpacked == "1/4 2/4 3/4 4/4 ");
    CHECK(phone.has("a.txt") + phone.has("b/c.txt") + phone.has("pool.packrev") == "newdeep5");
    CHECK_FALSE(files::exists("data://out.txt"));
    CHECK(phone.update() == "");
    CHECK(phone.asked == "pool.packrev ");
}

TEST_CASE("only what is whole and signed is installed, and what was wrong is fetched anew") {
    Phone phone;
    put("a.txt", "old");
    phone.offer(1, {{"a.txt", "new"}});
    const Files good = phone.served;
    Signer stranger;
    const std::string zip = good.at("http://a/pool.zip.1"), other = stranger.sign("pool.zip.1\n" + zip),
                      older = phone.signer.sign("pool.zip.0\n" + zip);
    const auto described = [&](const std::string& sign) {
        return writeJson(Value::of({{"size", zip.size()}, {"md5val", md5(zip)}, {"sign", sign}}));
    };
    for (const std::string& info : {described(other), described(older), described(""), described("0"),
                                    std::string("{}"), std::string("<html>"), std::string()}) {
        CAPTURE(info);
        phone.served["http://a/pool.info.1"] = info;
        CHECK(phone.update() != "");
        CHECK(phone.has("a.txt") + phone.has("pool.packrev") == "oldnothing");
    }
    phone.served = good;
    phone.key = "";
    CHECK(phone.update() != "");
    phone.key = phone.signer.publicKey();
    CHECK(phone.update() == "");
    CHECK(phone.has("a.txt") + phone.has("pool.packrev") == "new1");
}

TEST_CASE("five hundred damaged archives leave the old state") {
    Phone phone;
    put("a.txt", "old");
    phone.offer(1, {{"a.txt", "new"}, {"b.txt", std::string(300, 'b')}});
    const std::string good = phone.served["http://a/pool.zip.1"];
    int installed = 0;
    for (int i = 0; i < 500; ++i) {
        std::string bad = good;
        for (int times = phone.app.random.whole(1, 8); times > 0; --times)
            bad[static_cast<size_t>(phone.app.random.whole(0, static_cast<int>(bad.size()) - 1))] ^=
                static_cast<char>(phone.app.random.whole(1, 255));
        if (i % 5 == 0) bad.resize(bad.size() / 2);
        phone.served["http://a/pool.zip.1"] = bad;
        // Half of them were damaged before they were signed.
        if (i % 2 == 0)
            phone.served["http://a/pool.info.1"] =
                writeJson(Value::of({{"size", bad.size()},
                                     {"md5val", md5(bad)},
                                     {"sign", phone.signer.sign("pool.zip.1\n" + bad)}}));
        if (phone.update().empty()) {
            // Some bytes of an archive say nothing about its files.
            CHECK(phone.has("pool.packrev") == "1");
            ++installed;
            files::remove("data://cache/pool.packrev");
            files::remove("data://cache/b.txt");
            put("a.txt", "old");
            files::remove("data://zipdownload/pool.zip.1");
            continue;
        }
        CHECK(phone.has("a.txt") + phone.has("b.txt") + phone.has("pool.packrev") == "oldnothingnothing");
    }
    CHECK(installed < 250);
}

TEST_CASE("a full disk or an end at any moment leaves the old files or the new ones") {
    Phone phone;
    phone.offer(1, {{"a.txt", "new"}, {"b.txt", "new"}});
    for (int space = 0;; space += 40) {
        CAPTURE(space);
        put("a.txt", "old");
        put("b.txt", "old");
        files::setSpace(space);
        const std::string outcome = phone.update();
        files::setSpace(-1);
        archive_update::resume(phone.args()); // the next start
        const std::string there = phone.has("a.txt") + phone.has("b.txt");
        CHECK((there == "oldold" || there == "newnew"));
        if (outcome.empty()) break;
        REQUIRE(space < 4000);
    }
    CHECK(phone.has("pool.packrev") == "1");
}

TEST_CASE("another server is asked when the first one fails; whoever is asked may say no") {
    Phone phone;
    phone.offer(1, {{"a.txt", "new"}});
    phone.servers = {"http://b/", "http://a/"};
    archive_update::Args args = phone.args();
    args.onRevisionDone = [](int, int, const archive_update::Response& response) { response(false); };
    Value outcome;
    archive_update::download(args, [&](const Value& error) { outcome = error; });
    phone.app.run(1);
    CHECK(outcome == 1);
    CHECK(phone.has("a.txt") == "nothing");
    CHECK(phone.update() == "");
    CHECK(phone.has("a.txt") == "new");
    phone.servers = {"http://b/"};
    CHECK(phone.update() == "404 Not Found");
}
