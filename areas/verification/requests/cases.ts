import type {
  HumanVerificationCase,
  HumanVerificationClaims,
  HumanVerificationConsent,
  HumanVerificationProgress,
  SavedNin,
} from '@/contract/verification';
import { askVerification } from './request';

export const startOrResumeHumanVerification = () =>
  askVerification<{ case: HumanVerificationCase; locked: boolean }>('case', 'POST', '/cases');

export const getCurrentHumanVerification = () =>
  askVerification<{ case?: HumanVerificationCase | null }>('case', 'GET', '/cases/current');

export const getHumanVerificationProgress = (caseId: string) =>
  askVerification<{ progress: HumanVerificationProgress }>(
    'case',
    'GET',
    `/cases/${caseId}/progress`,
  );

export async function saveHumanVerificationNIN(caseId: string, nin: string) {
  if (!/^\d{11}$/.test(nin)) throw new Error('Enter a complete 11-digit NIN.');
  return askVerification<{ nin: SavedNin }>('case', 'PUT', `/cases/${caseId}/nin`, { nin });
}

export const acceptHumanVerificationConsent = (caseId: string, consent: HumanVerificationConsent) =>
  askVerification('case', 'POST', `/cases/${caseId}/consents`, { ...consent, accepted: true });

export const saveHumanVerificationClaims = (caseId: string, claims: HumanVerificationClaims) =>
  askVerification('case', 'PUT', `/cases/${caseId}/claims`, claims);
