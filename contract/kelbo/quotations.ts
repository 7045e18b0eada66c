/*
 * Describes how a quotation for an enquiry is drafted, issued and decided. Everything starts from
 * quoteDetails, whose reply holds both numbers that later steps send back: the draft's revision
 * and the version of what was issued.
 */
import { array, type DecoderType, integer, nullish, object, string } from 'decoders';

import { flag, text } from '../values';
import { kelboAction } from './paths';
import { closing, commercialTerms, dealSide, offeredTerms, once } from './terms';

const quotationVersion = object({
  version: integer,
  /** "issued", "accepted", "declined" or "superseded". */
  status: string,
  expiresAt: string,
  terms: commercialTerms,
  decidedAt: text,
});
export type QuotationVersion = DecoderType<typeof quotationVersion>;

/**
 * A missing or null revision decodes to 0, so there is a number to send before any draft exists.
 */
const quotationDetails = object({
  ...closing,
  /** In which the business quotes prices. Without one it can't. */
  currency: text,
  /** Of the draft, which only the provider sees. */
  revision: nullish(integer, 0),
  draft: nullish(commercialTerms),
  canEdit: flag,
  canDecide: flag,
  /** The newest first. */
  versions: array(quotationVersion),
  legacy: array(object({ id: string, currency: text, status: text })),
});
export type QuotationDetails = DecoderType<typeof quotationDetails>;

const ofEnquiry = { enquiryId: string };

export const quoteDetails = kelboAction('quote.details', {
  request: { ...ofEnquiry, perspective: dealSide },
  reply: quotationDetails,
});

/**
 * Issuing sends no terms, only the draft's revision, so changed terms have to go through quoteSave
 * first.
 */
const draftMove = { ...ofEnquiry, ...once, expectedRevision: integer };
export const quoteSave = kelboAction('quote.save', {
  request: { ...draftMove, terms: offeredTerms },
});
export const quoteIssue = kelboAction('quote.issue', { request: draftMove });

/**
 * Decisions name an issued version, not a draft revision: the two count separately.
 */
const decision = { request: { ...ofEnquiry, ...once, expectedVersion: integer } };
export const quoteAccept = kelboAction('quote.accept', decision);
export const quoteDecline = kelboAction('quote.decline', decision);
