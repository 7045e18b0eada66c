import { integer, optional, string } from 'decoders';

import { apiPath } from './api';
import { procedure } from './procedures';

/** What tailors and clients tell each other by push, and the field with the id of the record. */
export const tailoringPushes = {
  'brovik-handshake-request': 'handshakeId',
  'brovik-handshake-accepted': 'handshakeId',
  'brovik-handshake-declined': 'handshakeId',
  'brovik-business-card': 'cardId',
  'brovik-business-card-accepted': 'cardId',
  'brovik-job-request': 'requestId',
  'brovik-job-terms-proposed': 'requestId',
  'brovik-job-terms-countered': 'requestId',
  'brovik-job-terms-approved': 'requestId',
  'brovik-job-request-accepted': 'requestId',
  'brovik-job-request-declined': 'requestId',
  'brovik-proforma-invoice': 'piId',
  'brovik-market-fulfilment': 'agreementId',
} as const;

export type TailoringPush = keyof typeof tailoringPushes;

/** Lets the caller send one push to somebody they do business with, within a few minutes. */
export const pushTicket = procedure('orvanta_get_fcm_token', { p_user_id: 'text' }).returns<{
  ok: boolean;
  token?: string;
}>();

const id = optional(string);

/** The server takes all that the push says from the record, which has to be stored before. */
export const sendTailoringPush = (name: TailoringPush) =>
  apiPath(`POST /push/${name}`, {
    request: {
      token: string,
      handshakeId: id,
      cardId: id,
      requestId: id,
      piId: id,
      agreementId: id,
    },
    reply: { sent: integer },
  });
