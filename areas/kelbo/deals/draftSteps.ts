import type { AgreementCase, DraftIdentity } from '@/contract/kelbo/agreements';
import type { KelboAction } from '@/contract/kelbo/paths';
import { actInKelboCapacity } from '../service/kelboService';
import type { Desk } from '../workspace/desk';
import { actingOf, OutdatedRecord } from './record';

export const identityOf = ({ agreementId, agreementVersion, contentHash }: DraftIdentity) => ({
  agreementId,
  agreementVersion,
  contentHash,
});

const isSame = (one: DraftIdentity, other: DraftIdentity): boolean =>
  one.agreementId === other.agreementId &&
  one.agreementVersion === other.agreementVersion &&
  one.contentHash === other.contentHash;

export interface DraftSectionProps {
  agreement: AgreementCase;
  /** Each step can open or close the other sections. */
  onChanged: () => Promise<unknown>;
}

/**
 * Steps on exactly the draft that is shown. An answer about another one is refused with `changed`, so
 * that nobody confirms what they haven't read.
 */
export function stepsOn(desk: Desk, shown: AgreementCase, changed: string) {
  const { caseId, side } = shown;
  const deal = { caseId, side };
  async function check<Reply extends DraftIdentity>(reply: Promise<Reply>): Promise<Reply> {
    const state = await reply;
    if (!isSame(state, shown)) throw new OutdatedRecord(changed);
    return state;
  }
  return {
    read: <Reply extends DraftIdentity>(action: KelboAction<typeof deal, Reply>) =>
      check(actInKelboCapacity(actingOf(desk), action, deal)),
    confirmation: { ...deal, ...identityOf(shown), confirmed: true as const },
    check,
  };
}
