import {
  array,
  constant,
  type DecoderType,
  integer,
  nullable,
  nullish,
  object,
  string,
} from 'decoders';

import { flag, text } from '../values';
import { kelboAction } from './paths';
import { closing, commercialTerms, dealSummary, ofDeal } from './terms';

/** Says exactly which text somebody has read. Each step sends it, and the server refuses an old one. */
export interface DraftIdentity {
  agreementId: string;
  agreementVersion: number;
  contentHash: string;
}

const draftIdentity = { agreementId: string, agreementVersion: integer, contentHash: string };

const agreementCase = object({
  ...ofDeal,
  ...closing,
  subject: text,
  partner: text,
  /** "accepted", "draft", "under-review", "awaiting-signatures", "executed", "cancelled" or "disputed". */
  status: string,
  /** These three are missing before there is a draft. */
  agreementId: text,
  agreementVersion: nullish(integer, 0),
  contentHash: text,
  offerVersion: integer,
  offerHash: string,
  quoteVersion: integer,
  acceptedAt: text,
  terms: commercialTerms,
  canCreate: flag,
  /** Changes with every step that a side, the witness or the office has taken on the draft. */
  progress: text,
});
export type AgreementCase = DecoderType<typeof agreementCase>;

export const agreementList = kelboAction('jantel.list', { reply: array(dealSummary) });
export const agreementDetails = kelboAction('jantel.details', {
  request: ofDeal,
  reply: agreementCase,
});
export const createAgreement = kelboAction('jantel.create', {
  request: { ...ofDeal, offerVersion: integer, offerHash: string },
  reply: agreementCase,
});

const review = object({
  /** "pending", "held", "approved" or "rejected". */
  status: string,
  agreementVersion: integer,
  decisionReason: text,
});
const reviewReply = object({ review: nullable(review) });
export type AgreementReview = DecoderType<typeof reviewReply>;

export const reviewState = kelboAction('jantel.review-state', {
  request: ofDeal,
  reply: reviewReply,
});
export const requestReview = kelboAction('jantel.review-request', {
  request: { ...ofDeal, ...draftIdentity, reason: string },
  reply: reviewReply,
});

const partyState = object({
  ...draftIdentity,
  buyerApprovedAt: text,
  buyerSignedAt: text,
  providerApprovedAt: text,
  providerSignedAt: text,
  /** Of the review. Empty if nobody has asked for one. */
  ccStatus: text,
  canApprove: flag,
  canSign: flag,
});
export type AgreementPartyState = DecoderType<typeof partyState>;

const confirmed = { ...draftIdentity, confirmed: constant(true) };
const partyStep = { request: { ...ofDeal, ...confirmed }, reply: partyState };
export const partyStateOf = kelboAction('jantel.party-state', {
  request: ofDeal,
  reply: partyState,
});
export const approveAgreement = kelboAction('jantel.approve', partyStep);
export const signAgreement = kelboAction('jantel.sign', partyStep);

const completionState = object({
  ...draftIdentity,
  partySignatures: integer,
  ownNomination: flag,
  /** Whom each side has named. */
  buyerWitness: text,
  providerWitness: text,
  /** Both sides have named the same person, who has still to confirm. */
  matchedWitness: flag,
  witnessReady: flag,
  witnessedAt: text,
  feeReady: flag,
  ccStatus: text,
  finalizedAt: text,
  ledmorId: text,
  packageHash: text,
  canNominate: flag,
  canFinalize: flag,
});
export type AgreementCompletionState = DecoderType<typeof completionState>;

export const completionStateOf = kelboAction('jantel.completion-state', {
  request: ofDeal,
  reply: completionState,
});
export const nominateWitness = kelboAction('jantel.witness-nominate', {
  request: { ...ofDeal, ...confirmed, witnessUserId: string },
  reply: completionState,
});
export const finalizeAgreement = kelboAction('jantel.finalize', {
  request: { ...ofDeal, ...confirmed },
  reply: completionState,
});

const invitation = object({
  caseId: string,
  subject: text,
  agreementVersion: integer,
  witnessed: flag,
});
export type WitnessInvitation = DecoderType<typeof invitation>;

const witnessAgreement = object({
  caseId: string,
  subject: text,
  ...draftIdentity,
  terms: commercialTerms,
  signers: array(object({ side: string, name: text, signedAt: string })),
  witnessedAt: text,
  canWitness: flag,
});
export type WitnessAgreement = DecoderType<typeof witnessAgreement>;

/** People are witnesses only as themselves, whatever they act as otherwise. */
export const witnessList = kelboAction('jantel.witness-list', { reply: array(invitation) });
export const witnessDetails = kelboAction('jantel.witness-details', {
  request: { caseId: string },
  reply: witnessAgreement,
});
export const witnessSign = kelboAction('jantel.witness-sign', {
  request: { caseId: string, ...confirmed },
  reply: witnessAgreement,
});
