import { procedure } from './procedures';

export const profileIdentities = procedure('orvanta_get_profile_identity_metadata', {
  p_user_ids: 'text[]',
}).returns<unknown>();

/** Null leaves a field as it is; "" empties it. */
export const updateOwnProfile = procedure('orvanta_update_own_profile_identity', {
  p_display_name: 'text',
  p_photo_url: 'text',
}).returns<unknown>();

/** For staff: by words of a name, part of a number, or an id, of which the beginning is enough. */
export const searchPeople = procedure('orvanta_search_users_for_staff', {
  p_query: 'text',
}).returns<unknown>();

/** Finds the account behind a legacy id or a phone number. */
export const resolveIdentity = procedure('orvanta_resolve_contact_identity', {
  p_requester_user_id: 'uuid',
  p_legacy_uid: 'text',
  p_phone: 'text',
}).returns<unknown>();
