// The records and small tools that all calls lean on.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/platform/Device.h"
#include "engine/scene/DataAsset.h"
#include "foundation/Foundation.h"
#include "tests/support/SelfSigned.h"
#include "tests/support/TestFolder.h"
#include "tests/support/WebClient.h"
#include "tests/support/WebServer.h"
#include "webservices/AccountEndpoints.h"
#include "webservices/BuddyEndpoints.h"
#include "webservices/CertificateVerifier.h"
#include "webservices/LoginName.h"
#include "webservices/Rijndael256.h"
#include "webservices/StringCipher.h"
#include "webservices/UniqueId.h"
#include "webservices/WebServices.h"

using namespace Tessivar;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

TEST(NetworkParametersTest, OnlyThisDeviceIsAskedInTheClear) {
  const std::pair<const char*, const char*> cases[] = {
      {"api.example.org", "https://api.example.org"},
      {"https://api.example.org/v2", "https://api.example.org/v2"},
      {"http://api.example.org", "https://api.example.org"},
      {"httpd.example.org", "https://httpd.example.org"},
      {"http://127.0.0.1:8080", "http://127.0.0.1:8080"},
      {"http://localhost/api", "http://localhost/api"},
      {"http://localhost:80/api", "http://localhost:80/api"},
      {"http://localhost80", "https://localhost80"},
      {"http://localhost:80:80", "https://localhost:80:80"},
      {"http://localhost.example.org", "https://localhost.example.org"},
      {"http://127.0.0.1:80@example.org", "https://127.0.0.1:80@example.org"},
      {"", "https://"}};
  for (auto& [host, url] : cases) {
    NetworkParameters parameters;
    parameters.RestAPIHostName = host;
    EXPECT_EQ(parameters.RestAPIBaseUrl(), url);
  }
}

TEST(NetworkParametersTest, TheGamesOwnAreComplete) {
  TestFolder folder;
  RegisterFoundation();
  RegisterWebServices();
  // Comes after both registrations, so that no factory they may have set is left when the asset
  // loads.
  CoreApplication::Factories() = {};
  auto parameters = Engine::DataAsset::Load<NetworkParameters>("NetworkParameters");
  ASSERT_TRUE(parameters);
  EXPECT_EQ(parameters->GameType, "QJ");
  // Pins the constant's length, so that a character lost or added while editing the asset is
  // noticed here.
  EXPECT_EQ(LoginName::Length(parameters->CipherConstant), 31u);
}

// A pinned key matches as it stands or behind exactly eleven other characters. "elevenchars" has
// eleven, while "tenletters" has ten, which shifts the key by one character and makes it fail.
TEST(CertificateVerifierTest, TrustsPinnedKeysOnly) {
  SelfSigned identity(SelfSigned::NewRsaKey());
  std::string key = identity.PublicKey(), der = identity.Der();
  EXPECT_EQ(key.size(), 540u);
  auto isTrusted = [](const std::vector<std::string>& keys, const std::string& certificate) {
    CertificateVerifier verifier(keys);
    // A new verifier has decided nothing, so both answers are false. After a certificate has been
    // checked exactly one of them is true, which lets callers tell "refused" from "never asked".
    EXPECT_FALSE(verifier.IsValid() || verifier.HasRefused());
    bool isValid = verifier.ValidateCertificate(certificate);
    EXPECT_EQ(isValid, verifier.IsValid());
    EXPECT_NE(isValid, verifier.HasRefused());
    return isValid;
  };
  EXPECT_TRUE(isTrusted({"", key}, der));
  EXPECT_TRUE(isTrusted({"elevenchars" + key}, der));
  EXPECT_FALSE(isTrusted({"tenletters" + key}, der));
  // Nothing is left of this entry once its eleven characters are taken off. Neither that empty
  // rest nor the empty entry may match, not even when the certificate can't be read and yields no
  // key to compare.
  EXPECT_FALSE(isTrusted({"", "elevenchars"}, der));
  EXPECT_FALSE(isTrusted({"", "elevenchars"}, "no certificate"));
}

// The same request has three outcomes: the server's key is pinned, another key is pinned, or
// nobody answers at the address. The last two must carry different errors, because a refused
// certificate also ends without a usable response.
TEST(CertificateVerifierTest, AForgedServerIsToldFromNone) {
  SelfSigned identity;
  WebServer server(&identity);
  server.On("/main/v2/oauth/token", {200, R"({"access_token": "t", "expires_in": 60, "scope": "public"})"});
  WebClient client(server.Address());
  auto ask = [&](const std::string& address, const std::string& pinnedKey) {
    client.parameters.RestAPIHostName = address;
    client.parameters.RestAPIPinPublicKeys = {pinnedKey};
    // The new address and key are set before the restart, and the gate is taken from the client
    // only after it, so no round uses a gate kept from the round before.
    client.Restart();
    std::string result;
    client.gate->GetPublicAccessToken([&](const OAuthError* error) { result = error ? error->error : "ok"; });
    // An empty result means that the callback hasn't run yet, so both outcomes have to write some
    // text to end the wait.
    client.Await([&] { return !result.empty(); });
    return result;
  };
  EXPECT_EQ(ask(server.Address(), identity.PublicKey()), "ok");
  EXPECT_EQ(ask(server.Address(), "another"), "public_key_pinning_error");
  EXPECT_EQ(ask("https://127.0.0.1:1", identity.PublicKey()), "no_response");
}

// Reads two hexadecimal digits per byte, so "2b7e" begins a block with 43 and 126. Text that ends
// too early makes stoi or substr throw; digits beyond the block are ignored.
Rijndael256::Block BlockOf(const std::string& hex) {
  Rijndael256::Block block;
  for (size_t i = 0; i < block.size(); ++i)
    block[i] = static_cast<uint8_t>(std::stoi(hex.substr(2 * i, 2), nullptr, 16));
  return block;
}

// Key and block are both 32 bytes here, 64 digits each. AES fixes the block at 16 bytes, so an AES
// routine can't take the cipher's place, whatever its key length.
TEST(StringCipherTest, IsRijndaelWithLargeBlocks) {
  Rijndael256 cipher(BlockOf("2b7e151628aed2a6abf7158809cf4f3c762e7160f38b4da56a784d9045190cfe"));
  // Encrypt and Decrypt work in place, so the plain block is kept apart for the last comparison.
  auto plain = BlockOf("3243f6a8885a308d313198a2e03707344a4093822299f31d0082efa98ec4e6c8"), block = plain;
  cipher.Encrypt(block);
  EXPECT_EQ(block, BlockOf("a49406115dfb30a40418aafa4869b7c6a886ff31602a7dd19c889dc64f7e4e7a"));
  cipher.Decrypt(block);
  EXPECT_EQ(block, plain);
}

// The sizes follow from Base64 over whole blocks of 32 bytes. 128 characters hold 96 bytes, which
// is 64 besides the text and one block for it, needed even when the text is empty. Forty letters
// take two blocks, 128 bytes in all, and so 172 characters.
TEST(StringCipherTest, OnlyTheSamePassPhraseReadsIt) {
  for (auto& [text, size] : {std::pair<std::string, size_t>("", 128), {std::string(40, 'x'), 172}, {"é\n§", 128}}) {
    auto enciphered = StringCipher::Encrypt(text, "phrase");
    EXPECT_EQ(enciphered.size(), size);
    // Enciphering the same text twice gives different results, so enciphered texts can't be
    // compared to find out whether their contents are equal.
    EXPECT_NE(enciphered, StringCipher::Encrypt(text, "phrase"));
    EXPECT_EQ(StringCipher::Decrypt(enciphered, "phrase"), text);
    // Compares with the text instead of expecting nullopt, since a wrong phrase may by chance
    // yield something that looks well formed.
    EXPECT_NE(StringCipher::Decrypt(enciphered, "phrases"), text);
  }
  // Damaged input gives nullopt and doesn't throw. "AAAA" is proper Base64 but holds just three
  // bytes, less than a single block.
  for (auto bad : {"", "no Base64!", "AAAA"}) EXPECT_EQ(StringCipher::Decrypt(bad, "phrase"), std::nullopt);
}

// The id depends on the constant, on something kept in the store and on the product version. Going
// back to the old version brings back the old id, so a change of version must not overwrite what
// is stored.
TEST(UniqueIdTest, BelongsToTheInstallationAndItsVersion) {
  WebClient client("");
  auto device = Engine::Device::Current();
  std::string id = UniqueId::GetUniqueId("constant");
  EXPECT_EQ(UniqueId::GetUniqueId("constant"), id);
  auto updated = device;
  updated.productVersion += "1";
  Engine::Device::Pretend(updated);
  EXPECT_NE(UniqueId::GetUniqueId("constant"), id);
  // The pretended device outlives the call, so the real one is put back before going on.
  Engine::Device::Pretend(device);
  EXPECT_EQ(UniqueId::GetUniqueId("constant"), id);
  KeyValueStore::SetString("key", "a");  // damaged
  EXPECT_NE(UniqueId::GetUniqueId("constant"), id);
  // A damaged entry is replaced once and the replacement is kept; otherwise two calls in a row
  // would differ.
  EXPECT_EQ(UniqueId::GetUniqueId("constant"), UniqueId::GetUniqueId("constant"));
}

TEST(WebTimeTest, ReadsWhatTheServiceWrites) {
  using namespace std::chrono;
  auto day = sys_days(2024y / March / 1);
  // Offsets are taken off to get UTC: 10:00 at +02:00 is 8:00, and 10:00 at -0130 is 11:30.
  // Seconds, fraction and zone may be missing, but trailing text such as " CET" spoils the whole.
  // A date must exist, so February 30 fails even in a leap year. Of a long fraction the first nine
  // digits count, the nanoseconds.
  const std::pair<const char*, std::optional<Engine::UtcTime>> cases[] = {
      {"2024-03-01", day},
      {"2024-03-01 10:00:00", day + 10h},
      {"2024-03-01T10:00:00.25Z", day + 10h + 250ms},
      {"2024-03-01T10:00:00+02:00", day + 8h},
      {"2024-03-01 10:00-0130", day + 11h + 30min},
      {"", {}},
      {"2024-02-30", {}},
      {"0001-01-01", {}},
      {"2024-03-01 25:00:00", {}},
      {"2024-03-01 10:00:00 CET", {}},
      {"1 March 2024", {}},
      {"2024-03-01T10:00:00.123456789012345678901234567890", day + 10h + 123456789ns},
  };
  for (auto& [text, time] : cases) EXPECT_EQ(WebTime::Parse(text), time) << text;
  // Writing is coarser than reading: the 5 ms are dropped, so a time with a fraction doesn't
  // survive a round trip.
  EXPECT_EQ(WebTime::Text(day + 10h + 5ms), "2024-03-01T10:00:00Z");
}

// Builds strictly and returns one line per error, or nothing if the build succeeds. Reasons are
// cut to 21 characters, just the length of "User LoginName length", so that tests don't depend on
// the rest of the wording.
std::vector<std::string> ErrorsOf(const User::Builder& builder) {
  std::vector<std::string> fields;
  auto result = builder.Build(true);
  if (!result.Error()) return fields;
  for (auto& error : *result.Error()) fields.push_back(error.badField + " " + error.reason.substr(0, 21));
  return fields;
}

// Four characters are too few, five are enough and 51 are too many. Both checks run even if the
// first one fails: "a~b" is too short and has a forbidden character, and the length is reported
// first.
TEST(UserTest, ChecksNamesThatAreSent) {
  const char *tooLong = "User LoginName length", *forbidden = "User LoginName cannot";
  auto login = [](const std::string& name) {
    User::Builder builder;
    builder.LoginName = name;
    return ErrorsOf(builder);
  };
  std::string length = std::string("LoginName ") + tooLong, characters = std::string("LoginName ") + forbidden;
  EXPECT_THAT(login("abcd"), ElementsAre(length));
  EXPECT_THAT(login("abcde"), ElementsAre());
  EXPECT_THAT(login(std::string(51, 'a')), ElementsAre(length));
  EXPECT_THAT(login("français"), ElementsAre());
  EXPECT_THAT(login("six§six"), ElementsAre(characters));
  EXPECT_THAT(login("a~b"), ElementsAre(length, characters));
  User::Builder builder;
  // The login name stays unset here and adds no error of its own, so the one error belongs to the
  // name.
  builder.Name = std::string(81, 'a');
  EXPECT_EQ(ErrorsOf(builder).size(), 1u);
}

// Reading is lenient: an empty login name, a birthday that is no date and a null list all become
// nullopt, and the fields around them are still read. EmailValid is false when the service doesn't
// mention it, while Newsletter stays unset.
TEST(UserTest, ReadsWhatTheServiceKnows) {
  User::Builder builder;
  JsonFields::ReadData(R"({"data": {"user": {"user_id": 7, "login_name": "", "name": "Anna", "language": "fr",
      "birthday": "never", "gender": "FEMALE", "join_date": "2024-03-01 10:00:00", "features": null,
      "onlinegames": [{"game": "QJ", "rankscore": 12, "lastgame": "?"}]}}})",
                       static_cast<UserValues&>(builder));
  EXPECT_EQ(builder.LoginName, std::nullopt);
  EXPECT_EQ(builder.EmailValid, false);
  EXPECT_EQ(builder.Newsletter, std::nullopt);
  EXPECT_EQ(builder.Language, LocalizationManager::Language::fr_FR);
  EXPECT_EQ(builder.Birthday, std::nullopt);
  EXPECT_EQ(builder.Gender, User::UserGender::FEMALE);
  EXPECT_EQ(builder.Features, std::nullopt);
  EXPECT_EQ(builder.Onlinegames->at(0).rankScore, 12);
  // Set only so that the last check can show that ToString leaves the password out.
  builder.Password = "hidden";
  auto user = *builder.Build(false).Value();
  EXPECT_THAT(user->ToString(), HasSubstr("_name: Anna, _gender: FEMALE, _birthday: , "));
  EXPECT_THAT(user->ToString(), testing::Not(HasSubstr("hidden")));
}

// Runs each call against fixed answers and compares method, target and body with what the server
// received. The answer for "/main/v1/user" also serves the longer paths below it, such as
// "/main/v1/user/42/password".
TEST(AccountEndpointsTest, AskForWhatTheyAreGiven) {
  WebServer server;
  server.On("/main/v2/oauth/token", {200, R"({"access_token": "t", "expires_in": 60, "scope": "public private"})"});
  server.On("/main/v1/user", {200, R"({"data": {"user": {"user_id": 42}}})"});
  server.On("/main/v2/user", {200, R"({"data": {"user_id": 42, "login_name": "anna"}})"});
  WebClient client(server.Address());
  client.GetToken();
  auto* gate = client.gate.get();
  User::Builder changes;
  changes.Name = "Anna B";
  // The time of day is there to be dropped: the update sends "2001-02-03" alone.
  changes.Birthday = WebTime::Parse("2001-02-03 10:00:00");
  using Features = UserOnlineFeatureAddRemoveFeaturesEndpoint;
  auto extras = Extras::Boardgames | Extras::Features;
  // The calls are wrapped in functions, so each endpoint is built and sent only when the loop
  // reaches it.
  struct {
    std::function<std::string()> run;
    std::string request;
  } cases[] = {
      {[&] { return client.ResultOf(UserUserGetUserDetailsEndpoint(extras, gate)); },
       "GET /main/v1/user/me?extras=boardgames,features "},
      {[&] { return client.ResultOf(UserUserGetUserDetailsEndpoint(Extras::None, gate)); }, "GET /main/v1/user/me "},
      {[&] { return client.ResultOf(UserUserGetUserDetailsEndpoint(42, Extras::Partners, gate)); },
       "GET /main/v1/user/42?extras=partners "},
      {[&] { return client.ResultOf(UserUserSignUpEndpoint("", "pw", "a@b.cc", true, gate)); },
       R"(POST /main/v2/user {"password":"pw","email":"a@b.cc","newsletter":true})"},
      {[&] { return client.ResultOf(UserUserUpdateDetailsEndpoint(*changes.Build(true).Value(), gate)); },
       R"(PUT /main/v1/user/me {"name":"Anna B","birthday":"2001-02-03"})"},
      {[&] { return client.ResultOf(UserPasswordResetPasswordEndpoint(gate)); }, "DELETE /main/v1/user/me/password {}"},
      {[&] { return client.ResultOf(UserPasswordResetPasswordEndpoint(42, gate)); },
       "DELETE /main/v1/user/42/password {}"},
      {[&] { return client.ResultOf(Features({}, {"a"}, gate)); },
       R"(PATCH /main/v1/user/me/features {"remove":["a"]})"},
      {[&] { return client.ResultOf(Features(42, {"a"}, {}, gate)); },
       R"(PATCH /main/v1/user/42/features {"add":["a"]})"},
      {[&] { return client.ResultOf(UserOnlineFeatureGiveEndpoint("a", gate)); },
       R"(POST /main/v2/user/me/features {"tag":"a"})"},
  };
  for (auto& [run, expected] : cases) {
    EXPECT_EQ(run(), "ok") << expected;
    auto request = server.Requests().back();
    // A GET has no body, which is why its expected text ends in a space.
    EXPECT_EQ(request.method + " " + request.target + " " + request.body, expected);
  }
  // The sign-up above sent this password in its body, so a log that copied bodies would contain it
  // in quotes.
  EXPECT_FALSE(client.log.Has("\"pw\""));

  // Wrong arguments throw in the constructor, before anything is sent. An empty login name is no
  // such error: the sign-up above just leaves it out of the body.
  EXPECT_THROW(UserUserSignUpEndpoint("anna", "", "a@b.cc", true, gate), std::invalid_argument);
  EXPECT_THROW(UserUserUpdateDetailsEndpoint(nullptr, gate), std::invalid_argument);
  EXPECT_THROW(Features({}, {}, gate), std::invalid_argument);
  EXPECT_THROW(UserOnlineFeatureGiveEndpoint(" ", gate), std::invalid_argument);
  EXPECT_THROW(UserPasswordResetPasswordEndpoint(42), std::invalid_argument);  // the application has no gate
}

// Arguments can't change the shape of the path. A slash inside one becomes %2F, and a segment that
// is just ".." becomes "__", as servers would otherwise climb a level. Joined puts bare commas
// between its items and escapes those within them, so "a,b" and "c" remain two names.
TEST(UrlPathTest, ArgumentsStayWhatTheyAre) {
  std::vector<std::string> names{"a,b", "c"};
  std::vector<int32_t> ids{12, 7};
  EXPECT_EQ(UrlPath("/game/{}/{}?ids={}&names={}", "QJ/../x?y", "..", Joined{ids}, Joined{names}),
            "/game/QJ%2F..%2Fx%3Fy/__?ids=12,7&names=a%2Cb,c");
  EXPECT_EQ(WithPage("/a", 20, 10), "/a?offset=20&limit=10");
  // An offset of 0 and negative values are left out, and a path that has a query already goes on
  // with & instead of a second question mark.
  EXPECT_EQ(WithPage("/a?b=c", 0, 10) + WithPage("/a", -1, -1), "/a?b=c&limit=10/a");
}

}  // namespace
