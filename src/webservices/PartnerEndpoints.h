/*
 * Describes the request that adds and removes partner links, and the two shapes its failures take.
 * ApiResponseLinkUnlinkMultipleError mirrors the JSON reply, with nested types whose Describe
 * methods bind members to JSON names. PartnerError is the flat form for callers, and its Extract
 * methods take the "add" or the "remove" list out of such a reply. Both lists have to be passed
 * through their own method, since only failed additions carry a conflict.
 */
#pragma once

#include "webservices/Endpoint.h"
#include "webservices/Equality.h"
#include "webservices/UserPartnerPartnerData.h"

namespace Tessivar {

// Tells of every link that could not be made or undone.
struct ApiResponseLinkUnlinkMultipleError : ApiResponseError {
  struct Details {
    struct RemoveDetails {
      int32_t partner = 0;
      std::string partner_user, error_code, error_description;

      void Describe(JsonFields& fields) {
        fields("partner", partner);
        fields("partner_user", partner_user);
        fields("error_code", error_code);
        fields("error_description", error_description);
      }
    };
    struct AddDetails : RemoveDetails {
      // Who has that partner's account already.
      struct ExtraDetails {
        int32_t conflict_id = 0;
        std::string conflict_login;

        void Describe(JsonFields& fields) {
          fields("conflict_id", conflict_id);
          fields("conflict_login", conflict_login);
        }
      };
      // Stays empty when the service names no conflicting account, and ExtraDetailsForAdd of the
      // PartnerError is then empty too.
      std::optional<ExtraDetails> error_details;

      void Describe(JsonFields& fields) {
        // The base goes first, because an entry of "add" has all fields of an entry of "remove"
        // and one more beside them, not nested.
        RemoveDetails::Describe(fields);
        fields("error_details", error_details);
      }
    };
    std::vector<AddDetails> add;
    std::vector<RemoveDetails> remove;

    void Describe(JsonFields& fields) {
      fields("add", add);
      fields("remove", remove);
    }
  };
  Details error_details;

  void Describe(JsonFields& fields) {
    ApiResponseError::Describe(fields);
    fields.IfReadable("error_details", error_details);
  }
};

// One link that failed.
struct PartnerError {
  using Details = ApiResponseLinkUnlinkMultipleError::Details;

  struct ExtraDetails {
    int32_t ConflictId = 0;
    std::string ConflictLogin;

    bool operator==(const ExtraDetails&) const = default;
    // Takes in the same two members that the defaulted comparison looks at, so equal values get
    // equal hashes.
    uint32_t GetHashCode() const { return XorHash(ConflictLogin, ConflictId); }
  };

  UserPartnerPartnerData Partner;
  std::string ApiErrorCode, ApiErrorDescription;
  // Set by ExtractAddPartnerError alone; it is empty for each error that comes from a removal.
  std::optional<ExtraDetails> ExtraDetailsForAdd;

  static std::vector<PartnerError> ExtractRemovePartnerError(const std::vector<Details::RemoveDetails>& details);
  static std::vector<PartnerError> ExtractAddPartnerError(const std::vector<Details::AddDetails>& details);

  bool operator==(const PartnerError&) const = default;
  uint32_t GetHashCode() const { return XorHash(Partner, ApiErrorCode, ApiErrorDescription, ExtraDetailsForAdd); }
};

// Links the signed-in player's account to those of partner platforms, and ends such links. Some may fail, others not.
struct UserPartnerLinkUnlinkPartnersEndpoint : Endpoint<> {
  using Partners = std::vector<UserPartnerPartnerData>;

  // At least one of the lists must have an element. The lists are copied into the request's
  // parameters, so the caller needn't keep them.
  UserPartnerLinkUnlinkPartnersEndpoint(const Partners& add, const Partners& remove, OAuthGate* oauthGate = nullptr);
};

}  // namespace Tessivar
