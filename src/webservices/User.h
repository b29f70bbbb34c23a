#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Builder.h"
#include "foundation/LocalizationManager.h"
#include "webservices/UserPartnerPartnerData.h"

namespace Tessivar {

// What an account of the web service may say of its player. Whatever isn't set is unknown.
struct UserValues {
  enum class UserGender : int32_t { MALE, FEMALE, UNSPECIFIED };

  struct BoardGame {
    std::string code, name;
    std::optional<Engine::UtcTime> registeredDate;
    void Describe(JsonFields& fields);
  };

  // How he does in one online game.
  struct OnlineGame {
    std::string game;
    int32_t nbGames = 0, karma = 0;
    float rankScore = 0;
    int32_t rank = 0;
    std::optional<Engine::UtcTime> lastGame;
    std::string variant;
    void Describe(JsonFields& fields);
  };

  using Text = std::optional<std::string>;
  using Time = std::optional<Engine::UtcTime>;

  Text Email, LoginName;
  Text Password;  // only in a record that is sent
  Text Name;
  std::optional<UserGender> Gender;
  Time Birthday;
  Text Zipcode, Country;
  std::optional<LocalizationManager::Language> Language;
  Text TimeZone;
  std::optional<bool> Coppa;  // the law for children's privacy holds for him
  std::optional<bool> Newsletter;
  Text Avatar;
  std::optional<bool> SendSignUpEmail;
  Text Wc;
  int32_t UserId = -1;
  std::optional<bool> EmailValid;
  int32_t PostedMsgCount = -1, LastPostId = -1;
  std::optional<bool> Validated;
  Time JoinDate, LastVisit;
  std::optional<std::vector<std::string>> Features;
  std::optional<std::vector<BoardGame>> Boardgames;
  std::optional<std::vector<OnlineGame>> Onlinegames;
  std::optional<std::vector<UserPartnerPartnerData>> Partners;

  // In the service's answer.
  void Describe(JsonFields& data);
};

// An account record. It never changes: set a builder's values to make one.
class User : public UserValues {
 public:
  class Builder;

  bool operator==(const User& other) const { return UserId == other.UserId; }
  uint32_t GetHashCode() const { return static_cast<uint32_t>(UserId); }
  // For the log: all but the password.
  std::string ToString() const;

 private:
  explicit User(const UserValues& values) : UserValues(values) {}
};

class User::Builder : public Tessivar::Builder<User>, public UserValues {
 public:
  static constexpr size_t kLoginNameMinimalLength = 5, kLoginNameMaximalLength = 50;
  static constexpr size_t kNameMinimalLength = 5, kNameMaximalLength = 80;

 protected:
  std::vector<BuilderErrors> Validate() const override;
  std::shared_ptr<const User> Create() const override { return std::shared_ptr<const User>(new User(*this)); }
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::UserValues::UserGender> {
  using UserGender = Tessivar::UserValues::UserGender;
  static constexpr std::pair<std::string_view, UserGender> kNames[] = {
      {"MALE", UserGender::MALE}, {"FEMALE", UserGender::FEMALE}, {"UNSPECIFIED", UserGender::UNSPECIFIED}};
};
