import { nullish, number, optional } from 'decoders';

import { device } from './account';
import { pathsWith } from './api';
import type { Fields } from './fields';
import { objectOf, text } from './values';

/**
 * The way into an account. What a reply holds depends on the next step, so each step reads it itself.
 * The server may have to think about it, and networks can be slow.
 */
const signInPaths = { envelope: 'none', deadline: 30_000 } as const;
const path = pathsWith({ ...signInPaths, isAnonymous: true });
const ownPath = pathsWith(signInPaths);
const reply = objectOf<Fields>();

const verification = { verificationId: text };
/** The version of the rules for account keys (MAK) that the app knows. */
const aboutKey = { ...device, makProtocolVersion: optional(number) };
const ofKey = { ...aboutKey, ...verification };
const newAccount = { journey: text, profileData: nullish(objectOf<object>()) };

/** For the purpose "number_change", the request has to name a session. */
export const startCallVerification = path('POST /auth/start-call-verification', {
  request: { ...device, phone: text, purpose: optional(text) },
  reply,
});
export const checkCallVerification = path('POST /auth/check-call-verification', {
  request: verification,
  reply,
});
export const startTextVerification = {
  rcs: path('POST /auth/start-rcs-verification', { request: verification, reply }),
  sms: path('POST /auth/start-sms-verification', { request: verification, reply }),
};
export const verifyCode = path('POST /auth/verify-call-otp', {
  request: { ...ofKey, otp: text },
  reply,
});
export const changeNumber = ownPath('POST /auth/number-change/complete', {
  request: { ...ofKey, mak: text },
  reply,
});

export const evaluateKey = path('POST /auth/evaluate-mak', { request: ofKey, reply });
export const issueKey = path('POST /auth/issue-mak', {
  request: { ...ofKey, ...newAccount },
  reply,
});
export const completeKey = path('POST /auth/complete-mak', {
  request: { ...ofKey, ...newAccount, mak: text, makIssuanceToken: optional(text) },
  reply,
});

export const startKeyRecovery = path('POST /auth/mak-recovery/start', {
  request: { ...ofKey, reason: optional(text) },
  reply,
});
export const completeKeyRecovery = path('POST /auth/mak-recovery/complete', {
  request: { ...ofKey, recoveryId: text, mak: text, makIssuanceToken: text },
  reply,
});

/** For accounts from before there were keys. */
export const keyUpgradeStatus = ownPath('POST /auth/mak-migration-status', {
  request: device,
  reply,
});
export const startKeyUpgrade = ownPath('POST /auth/migrate-existing-mak/start', {
  request: device,
  reply,
});
export const claimKeyUpgrade = path('POST /auth/migrate-existing-mak/device-claim', {
  request: { ...device, userId: text, phone: text, pushToken: text },
  reply,
});
