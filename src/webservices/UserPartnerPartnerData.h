/*
 * Holds one link between an account and a partner's account, reads it from JSON and lets links be
 * compared, hashed and printed.
 */
#pragma once

#include <fmt/format.h>

#include <optional>
#include <string>

#include "webservices/Equality.h"
#include "webservices/JsonFields.h"

namespace Tessivar {

// An account's link to one of a partner platform.
struct UserPartnerPartnerData {
  int32_t PartnerId = 0;
  std::string PartnerUser;
  std::optional<Engine::UtcTime> CreatedAt;

  // CreatedAt doesn't count, here or in the hash, so links that are equal also have equal hashes.
  bool operator==(const UserPartnerPartnerData& other) const {
    return PartnerId == other.PartnerId && PartnerUser == other.PartnerUser;
  }
  uint32_t GetHashCode() const { return XorHash(PartnerId, PartnerUser); }
  std::string ToString() const { return fmt::format("Partner({}, {})", PartnerId, PartnerUser); }

  void Describe(JsonFields& fields) {
    fields("partner_id", PartnerId);
    fields("partner_user_id", PartnerUser);
    fields.IfReadable("created_at", CreatedAt);
  }
};

}  // namespace Tessivar
