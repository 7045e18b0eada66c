import { natural, string } from 'decoders';

import { apiPath } from './api';
import { text } from './values';

/** Tells an invited person of the invitation, once. Only whoever has invited may ask for it. */
export const announceInvitation = apiPath('POST /push/group-invitation', {
  request: { invitationId: string, recipientOvUserId: text },
  reply: { sent: natural },
});
