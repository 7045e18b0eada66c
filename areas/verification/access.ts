import type { HumanVerificationCase } from '@/contract/verification/records';
import { getCurrentHumanVerification } from './requests/cases';

/** Whether the server open to a person what only people with a known identity may do. */
export interface HumanVerificationAccess {
  case?: HumanVerificationCase | null;
  fullVerified: boolean;
  /** Access for some days, while the case is reviewed. */
  popActive: boolean;
  allowed: boolean;
  submitted: boolean;
}

const verified = ['verified_standard', 'verified_enhanced'];
const submitted = ['submitted', 'processing', 'manual_review', ...verified];

/** The server say whether temporary access still holds: the phone's clock may be wrong. */
const isActive = (pop: HumanVerificationCase['pop']): boolean =>
  pop?.status === 'active' && pop.active === true && !Number.isNaN(Date.parse(pop.expires_at));

/** Asks anew each time: what was true before may have ended. */
export async function getHumanVerificationAccess(): Promise<HumanVerificationAccess> {
  const { case: current } = await getCurrentHumanVerification();
  const status = current?.status ?? '';
  const fullVerified = verified.includes(status);
  const popActive = isActive(current?.pop);
  return {
    case: current,
    fullVerified,
    popActive,
    allowed: fullVerified || popActive,
    submitted: submitted.includes(status),
  };
}
