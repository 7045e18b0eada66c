import * as paths from '@/contract/verification/paths';
import type {
  HumanVerificationClaims,
  HumanVerificationConsent,
} from '@/contract/verification/records';
import { askVerification } from './request';

export const startOrResumeHumanVerification = () => askVerification('case', paths.openCase, {});

export const getCurrentHumanVerification = () => askVerification('case', paths.readCurrentCase, {});

export const getHumanVerificationProgress = (id: string) =>
  askVerification('case', paths.readProgress, { id });

export async function saveHumanVerificationNIN(id: string, nin: string) {
  if (!/^\d{11}$/.test(nin)) throw new Error('Enter a complete 11-digit NIN.');
  return askVerification('case', paths.saveNin, { id, nin });
}

export const acceptHumanVerificationConsent = (id: string, consent: HumanVerificationConsent) =>
  askVerification('case', paths.acceptConsent, { id, ...consent, accepted: true });

export const saveHumanVerificationClaims = (id: string, claims: HumanVerificationClaims) =>
  askVerification('case', paths.saveClaims, { id, ...claims });
