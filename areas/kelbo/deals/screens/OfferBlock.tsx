/*
 * Shows one version of a bargain offer: who made it, its status, the quotation it builds on, its
 * terms and how long it is valid. The status wording and the test for an open offer are exported
 * as well.
 */
import type { BargainOffer } from '@/contract/kelbo/bargains';
import { Text } from '@/ui/Text';
import { sideLabel } from './DealList';
import { Moment, TermsBlock } from './TermsBlock';

export const offerStatuses: Record<string, string> = {
  quotation: 'Ready from quotation',
  offered: 'Open offer',
  countered: 'Open counteroffer',
  accepted: 'Accepted',
  rejected: 'Rejected',
  withdrawn: 'Withdrawn',
  expired: 'Expired',
  converted: 'Agreement created',
  superseded: 'Superseded',
};

export const isOpenOffer = ({ status }: BargainOffer): boolean =>
  status === 'offered' || status === 'countered';

interface OfferBlockProps {
  offer: BargainOffer;
  /** While it is shown as the newest one. */
  hasExpired?: boolean;
}

export function OfferBlock({ offer, hasExpired = false }: OfferBlockProps) {
  const { version, side, status, quoteVersion, terms, expiresAt } = offer;
  // Expiry outranks the stored status: an 'offered' offer with `hasExpired` reads 'Expired', not
  // 'Open offer'. An unlisted status is shown as it came.
  const label = hasExpired ? offerStatuses.expired : (offerStatuses[status] ?? status);
  return (
    <>
      <Text variant="strong">{`Offer ${version} · ${sideLabel(side)} · ${label}`}</Text>
      <Text variant="note" color="mutedText">{`Based on quotation version ${quoteVersion}`}</Text>
      <TermsBlock terms={terms} total="Offer total" />
      <Moment words="Valid until" moment={expiresAt} />
    </>
  );
}
