import { array, type DecoderType, integer, object, string, uuid } from 'decoders';

import { flag, text } from '../values';

/** How much the fields hold, and how many items there can be. */
export const termLimits = {
  scope: 4000,
  deliveryTerms: 1000,
  label: 180,
  quantity: 1_000_000,
  lines: 50,
} as const;

const terms = {
  scope: string,
  deliveryTerms: string,
  /** Of ISO 4217. */
  currency: string,
  expiresAt: string,
  lines: array(object({ label: string, quantity: integer, unitAmountMinor: integer })),
};

/** What one side offers. The server counts the total. */
export const offeredTerms = object(terms);
export type OfferedTerms = DecoderType<typeof offeredTerms>;

/** Amounts are whole minor units, such as kobo. */
export const commercialTerms = object({ ...terms, amountMinor: integer });
export type CommercialTerms = DecoderType<typeof commercialTerms>;

const sides = ['buyer', 'provider'] as const;
export type DealSide = (typeof sides)[number];

/** Who has asked is the buyer, whoever acts for the business that was asked is the provider. */
export const dealSide = string.refine(
  (value): value is DealSide => (sides as readonly string[]).includes(value),
  'Must be a side of a deal',
);

/** A deal has the id of the enquiry from which it began. */
export const ofDeal = { caseId: string, side: dealSide };

/** A line in a list of deals. */
export const dealSummary = object({
  ...ofDeal,
  subject: text,
  /** The name of the other side. */
  partner: text,
  status: text,
  isOwnTurn: flag,
});
export type DealSummary = DecoderType<typeof dealSummary>;

/** Why nothing new can be agreed with the other side, such as a suspended business. */
export const closing = { closedBecause: text };

/** The phone sends it again with a repeated request. */
export const once = { requestId: uuid };
