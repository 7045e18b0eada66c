/*
 * Requests that open a person's case, read it and save their NIN, consents and claims. Each passes
 * a path and its fields to `ask`, with one shared failure text. Apart from opening and finding the
 * current case, they need the id of the case.
 */
import * as paths from '@/contract/verification/paths';
import type {
  HumanVerificationClaims,
  HumanVerificationConsent,
  HumanVerificationProgress,
} from '@/contract/verification/records';
import { ask } from '@/server/ask';

const options = { failure: 'Human Verification is temporarily unavailable.' };

export const startOrResumeHumanVerification = () => ask(paths.openCase, {}, options);

export const getCurrentHumanVerification = () => ask(paths.readCurrentCase, {}, options);

export const getHumanVerificationProgress = (id: string) =>
  ask(paths.readProgress, { id }, options);

/** How far the person's case has come. Null without one. */
export async function loadOwnProgress(): Promise<HumanVerificationProgress | null> {
  // Takes two requests, as the first only tells which case is current and the second reads its
  // progress. If either fails, the error reaches the caller, so null means only that there is no
  // case.
  const { case: current } = await getCurrentHumanVerification();
  return current ? (await getHumanVerificationProgress(current.id)).progress : null;
}

export async function saveHumanVerificationNIN(id: string, nin: string) {
  // Refused before anything is sent. Ten digits, spaces or hyphens fail, so the caller must strip
  // separators.
  if (!/^\d{11}$/.test(nin)) throw new Error('Enter a complete 11-digit NIN.');
  return ask(paths.saveNin, { id, nin }, options);
}

/**
 * `accepted` comes after the spread, so nothing in the consent can override it.
 */
export const acceptHumanVerificationConsent = (id: string, consent: HumanVerificationConsent) =>
  ask(paths.acceptConsent, { id, ...consent, accepted: true }, options);

export const saveHumanVerificationClaims = (id: string, claims: HumanVerificationClaims) =>
  ask(paths.saveClaims, { id, ...claims }, options);
