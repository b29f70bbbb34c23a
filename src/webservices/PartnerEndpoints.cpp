/*
 * Builds the PUT request that changes the player's partner links and turns the error details of
 * its reply into flat lists of PartnerError. The two lists given to the constructor become the
 * "add" and "remove" arrays of the body. If the service refuses some of them, the details read by
 * way of parseError go through the Extract methods, one for each array, which keep the order of
 * the entries.
 */
#include "webservices/PartnerEndpoints.h"

namespace Tessivar {

namespace {

Table LinksTo(const std::vector<UserPartnerPartnerData>& partners) {
  // Starts as an array, so that a side without partners is still sent as a list.
  Table links = Table::array();
  for (auto& partner : partners) {
    links.push_back({{"partner", partner.PartnerId}, {"partner_user", partner.PartnerUser}});
  }
  return links;
}

PartnerError ErrorFrom(const PartnerError::Details::RemoveDetails& details) {
  // The reply names only the platform and the user there, so the third member of the partner data
  // stays empty.
  return {{details.partner, details.partner_user, {}}, details.error_code, details.error_description, {}};
}

}  // namespace

std::vector<PartnerError> PartnerError::ExtractRemovePartnerError(const std::vector<Details::RemoveDetails>& details) {
  std::vector<PartnerError> errors;
  for (auto& detail : details) errors.push_back(ErrorFrom(detail));
  return errors;
}

std::vector<PartnerError> PartnerError::ExtractAddPartnerError(const std::vector<Details::AddDetails>& details) {
  std::vector<PartnerError> errors;
  for (auto& detail : details) {
    // AddDetails derives from RemoveDetails, so ErrorFrom fills the common part. The reference
    // holds only until the next emplace_back, which may move the elements.
    auto& error = errors.emplace_back(ErrorFrom(detail));
    if (auto& extra = detail.error_details) error.ExtraDetailsForAdd = {extra->conflict_id, extra->conflict_login};
  }
  return errors;
}

UserPartnerLinkUnlinkPartnersEndpoint::UserPartnerLinkUnlinkPartnersEndpoint(const Partners& add,
                                                                             const Partners& remove,
                                                                             OAuthGate* oauthGate)
    : Endpoint({.scope = kPrivate,
                .method = "PUT",
                .url = "/main/v1/user/me/link",
                .logName = ".User.Partner.PatchPartnerLink",
                .parameters = Table{{"add", LinksTo(add)}, {"remove", LinksTo(remove)}},
                .contentType = "application/prs.vmr-online-features-patch+json",
                .parseError = &EndpointRequest::ReadError<ApiResponseLinkUnlinkMultipleError>},
               oauthGate) {
  // One empty list is fine, both are not. This runs after the base has been built from the lists.
  Require(!add.empty() || !remove.empty(), "'add' and 'remove' arrays cannot both be null or empty");
}

}  // namespace Tessivar
