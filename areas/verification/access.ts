import type { HumanVerificationCase } from '@/contract/verification/records';
import { getCurrentHumanVerification } from './requests/cases';

/** Whether the person may use features that need a verified identity. */
export interface HumanVerificationAccess {
  case?: HumanVerificationCase | null;
  fullVerified: boolean;
  /** Temporary access during the review. */
  popActive: boolean;
  allowed: boolean;
  submitted: boolean;
}

const verified = ['verified_standard', 'verified_enhanced'];
const submitted = ['submitted', 'processing', 'manual_review', ...verified];

/** Uses the server's own answer, as the phone's clock may be wrong. */
const isActive = (pop: HumanVerificationCase['pop']): boolean =>
  pop?.status === 'active' && pop.active === true && !Number.isNaN(Date.parse(pop.expires_at));

/** Never cached, as access can end at any time. */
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
