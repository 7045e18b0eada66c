import type { BcgCardDocument, CardOrientation } from '@/contract/cards/document';
import { refuseDimensions } from '@/contract/cards/document';
import { BCG_SAMPLE_CONTACT } from '@/contract/cards/sampleContact';
import type { BcgTemplateContact, TemplateId } from '../../templates/catalogue';
import { createBcgTemplate } from '../../templates/createTemplate';

export type TemplateStep = 'browse' | 'contact' | 'review';

/** What the person has chosen and typed for the next card. */
export interface Draft {
  step: TemplateStep;
  template: TemplateId;
  contact: BcgTemplateContact;
  /** Only for a blank card; the sizes as typed. */
  orientation: CardOrientation;
  width: string;
  height: string;
}

const usualSizes = {
  landscape: { width: '1050', height: '600' },
  portrait: { width: '600', height: '1050' },
} as const;

export const blankLook = (orientation: CardOrientation) => ({
  orientation,
  ...usualSizes[orientation],
});

export const newDraft: Draft = {
  step: 'browse',
  template: 'signature-navy',
  contact: { ...BCG_SAMPLE_CONTACT },
  ...blankLook('landscape'),
};

/** Why no blank card can have the typed size, or null. */
export const refuseBlank = ({ width, height, orientation }: Draft): string | null =>
  refuseDimensions(sizeOf(width), sizeOf(height), orientation);

const sizeOf = (typed: string) => (typed.trim() ? Number(typed) : Number.NaN);

/** The card as it would be created now. A size that makes no sense yet shows as the usual one. */
export function documentOf(draft: Draft): BcgCardDocument {
  const document = createBcgTemplate(draft.template, draft.contact);
  if (draft.template !== 'blank') return document;
  const { orientation } = draft;
  const within = (typed: string, usual: string) => {
    const size = sizeOf(typed);
    return size >= 100 && size <= 5000 ? size : Number(usual);
  };
  const usual = usualSizes[orientation];
  const width = within(draft.width, usual.width);
  const height = within(draft.height, usual.height);
  return { ...document, orientation, dimensions: { width, height, unit: 'px' } };
}
