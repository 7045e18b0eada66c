import { array, type DecoderType, integer, nullish, object, string } from 'decoders';

import { flag, text } from '../values';
import { kelboAction } from './paths';
import { closing, commercialTerms, dealSummary, ofDeal, offeredTerms, once } from './terms';

const bargainOffer = object({
  version: integer,
  /** Whose offer it is. */
  side: string,
  /** "offered", "countered", "accepted", "rejected", "withdrawn", "expired", "converted" or "superseded". */
  status: string,
  quoteVersion: integer,
  terms: commercialTerms,
  expiresAt: string,
});
export type BargainOffer = DecoderType<typeof bargainOffer>;

const bargain = object({
  ...ofDeal,
  ...closing,
  subject: text,
  partner: text,
  /** From which a first offer can start. */
  quote: nullish(object({ version: integer, terms: commercialTerms })),
  /** The newest first. */
  versions: array(bargainOffer),
  acceptedOffer: nullish(object({ version: integer })),
  canStart: flag,
  canCounter: flag,
  canRespond: flag,
  canWithdraw: flag,
});
export type BargainDetails = DecoderType<typeof bargain>;

export const bargainList = kelboAction('bargain.list', { reply: array(dealSummary) });
export const bargainDetails = kelboAction('bargain.details', { request: ofDeal, reply: bargain });

/** `expectedVersion` is that of the offer which the person has seen, 0 before the first one. */
const move = { ...ofDeal, ...once, expectedVersion: integer };
export const bargainStart = kelboAction('bargain.start', {
  request: { ...move, quoteVersion: integer, expiresAt: string },
});
export const bargainCounter = kelboAction('bargain.counter', {
  request: { ...move, terms: offeredTerms },
});
export const bargainAccept = kelboAction('bargain.accept', { request: move });
export const bargainReject = kelboAction('bargain.reject', { request: move });
export const bargainWithdraw = kelboAction('bargain.withdraw', { request: move });
