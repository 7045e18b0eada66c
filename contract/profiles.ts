import { procedure } from './procedures';

export const profileIdentities = procedure('orvanta_get_profile_identity_metadata', {
  p_user_ids: 'text[]',
}).returns<unknown>();

/** Null leaves a field as it is; "" empties it. */
export const updateOwnProfile = procedure('orvanta_update_own_profile_identity', {
  p_display_name: 'text',
  p_photo_url: 'text',
}).returns<unknown>();

/** Finds the account behind a legacy id or a phone number. */
export const resolveIdentity = procedure('orvanta_resolve_contact_identity', {
  p_requester_user_id: 'uuid',
  p_legacy_uid: 'text',
  p_phone: 'text',
}).returns<unknown>();
