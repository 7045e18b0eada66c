import { uncheckedPath } from './api';

/** Tells an invited person of the invitation, once. Only whoever has invited may ask for it. */
export const announceInvitation = uncheckedPath<{
  invitationId: string;
  recipientOvUserId: string;
}>('POST', '/push/group-invitation');
