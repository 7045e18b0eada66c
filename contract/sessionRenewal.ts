import { number, regex, string, uuid } from 'decoders';

import { apiPath } from './api';
import { procedure } from './procedures';
import { flag, text } from './values';

/** First parts of the texts that a phone signs to renew its session. */
export const enrolmentLabel = 'orvanta-development-enrolment-v1';
export const renewalLabel = 'orvanta-development-renewal-v1';

const hex64 = regex(/^[\da-f]{64}$/, 'Must be 64 hexadecimal digits');
const base64 = regex(/^[\da-z+/]{1,400}={0,2}$/i, 'Must be Base64');
const signed = { nonce: hex64, signature: base64 };
const deadline = 12_000;

/** Refused with 401 when the session has ended. */
export const sessionStatus = apiPath('GET /auth/iam/status', {
  reply: { sessionId: text, expiresAt: text, renewalDue: flag, renewalEnabled: flag },
  deadline,
});

/** The id of the person whose session it is; null for a session that has ended. */
export const sessionOwner = procedure('orvanta_session_user_id', {
  p_session_token: 'text',
}).returns<string | null>();

/** The same for the session that asks. */
export const currentUser = procedure('session_user_id', {}).returns<string | null>();

/** Binds the session to a key of the phone. */
export const enrollPhoneKey = apiPath('POST /auth/iam/enroll', {
  request: { ...signed, publicKey: base64 },
  reply: { credentialId: uuid, renewalToken: hex64 },
  deadline,
});

/** No session is needed, as it may have expired: the signature says who asks. */
export const renewPhoneSession = apiPath('POST /auth/iam/renew', {
  request: {
    ...signed,
    credentialId: uuid,
    renewalToken: hex64,
    requestId: uuid,
    timestamp: number,
  },
  reply: { credentialId: uuid, renewalToken: hex64, ast: hex64, expiresAt: string },
  deadline,
  isAnonymous: true,
});
