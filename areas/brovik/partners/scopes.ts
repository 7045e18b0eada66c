import type { SentRequest } from '@/server/sendOnce';
import type { BrovikSubletOffer } from '../records/work/subletOffers';
import type { BrovikSublet } from '../records/work/sublets';

export const SUBLET_STAGE_OPTIONS = [
  'Cutting',
  'Sewing',
  'Embroidery',
  'Beading',
  'Finishing',
  'Alteration',
] as const;

export interface SubletScope {
  scopeMode: string;
  scopeItems: string[];
  customScope: string;
}

/** An offer as it is being written. */
export interface SubletOfferDraft extends SubletScope {
  /** The link with the business that is to do the work. */
  relationshipId: string;
  amount: string;
  completionDate: string;
  materialResponsibility: string;
  notes: string;
  handoverMethod: string;
  returnMethod: string;
  includesMeasurements: boolean;
  includesStyles: boolean;
  /** What was sent, until the server has answered. */
  sent: SentRequest | null;
}

export const emptyDraft: SubletOfferDraft = {
  scopeMode: '',
  scopeItems: [],
  customScope: '',
  relationshipId: '',
  amount: '',
  completionDate: '',
  materialResponsibility: 'originating',
  notes: '',
  handoverMethod: '',
  returnMethod: '',
  includesMeasurements: true,
  includesStyles: true,
  sent: null,
};

/** "" if nothing has been chosen. */
export const scopeText = ({ scopeMode, scopeItems, customScope }: SubletScope): string =>
  scopeMode === 'whole'
    ? 'Entire Production Job'
    : [...scopeItems, customScope.trim()].filter(Boolean).join(' · ');

/** Of the order that it is for. */
export const codeOfOffer = ({
  parentOrderSerial,
  parentOrderId,
}: Pick<BrovikSubletOffer, 'parentOrderSerial' | 'parentOrderId'>): string =>
  parentOrderSerial || parentOrderId || 'Sublet Offer';

/** The same with the garment: "Agbada: Embroidery". */
export const workText = (terms: SubletScope & { garmentType: string }): string =>
  [terms.garmentType, scopeText(terms)].filter(Boolean).join(': ');

export const isActive = ({ status }: BrovikSublet): boolean =>
  !['completed', 'cancelled', 'disputed'].includes(status);

export const isOver = ({ status }: BrovikSublet): boolean =>
  ['completed', 'cancelled'].includes(status);

const plain = (part: string) => part.trim().toLowerCase();

/** The sublets of the same order that include a part of this scope. */
export function findScopeConflicts(
  scope: SubletScope,
  orderId: string,
  sublets: readonly BrovikSublet[],
): BrovikSublet[] {
  if (!scopeText(scope)) return [];
  const parts = scope.scopeItems.map(plain);
  return sublets.filter(
    (other) =>
      other.parentOrderId === orderId &&
      isActive(other) &&
      (scope.scopeMode === 'whole' ||
        other.scopeMode === 'whole' ||
        other.scopeItems.some((part) => plain(part) && parts.includes(plain(part))) ||
        (plain(scope.customScope) !== '' && plain(scope.customScope) === plain(other.customScope))),
  );
}
