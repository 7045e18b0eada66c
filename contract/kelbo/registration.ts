import {
  array,
  type DecoderType,
  integer,
  nullish,
  object,
  record,
  string,
  unknown,
  uuid,
} from 'decoders';

import { text } from '../values';
import { kelboPath } from './paths';

const minute = 60_000;

const evidence = object({
  id: string,
  /** A kind of paper, or "policy_" and the key of what a new rule asks for. */
  slot: text,
  original_name: text,
  mime_type: text,
  byte_size: integer,
  /** "received_unreviewed" once the server has the file. */
  upload_state: text,
});
export type RegistrationEvidence = DecoderType<typeof evidence>;
export const evidenceList = nullish(array(evidence)).transform((list) => list ?? []);

export const editableStatus = 'corrections_requested';

const reviewFields = {
  /** "submitted", "held", "corrections_requested", "review_cleared" or "rejected". */
  status: text,
  version: integer,
  reason: text,
};
/** What the office says to a submitted registration. */
const review = object(reviewFields);
/** The same, with the registration that it is about. */
export const reviewedRegistration = object({ ...reviewFields, draft_id: string });
export type RegistrationReview = DecoderType<typeof review>;

const form = {
  id: uuid,
  /** 0 until the server has stored it. */
  revision: integer,
  current_section: integer,
  form_data: record(unknown),
};

const draft = object({ ...form, evidence: evidenceList, created_at: text, updated_at: text });
export type StoredRegistration = DecoderType<typeof draft>;

/** A registration that somebody works on. */
export interface RegistrationDraft extends StoredRegistration {
  review?: RegistrationReview;
}

export const registrationDrafts = kelboPath('GET /registration-drafts', { reply: array(draft) });
export const registrationReviews = kelboPath('GET /registration-reviews', {
  reply: array(object({ draft_id: string, review })),
});
export const saveRegistration = kelboPath('POST /registration-drafts', {
  request: form,
  reply: draft,
  // All fields filled to their limits, in an alphabet of three bytes a letter.
  maxBody: 300_000,
});
export const submitRegistration = kelboPath('POST /registration-drafts/:id/submit', {
  request: { id: uuid, revision: integer },
  reply: review,
});
export const uploadEvidence = kelboPath('POST /registration-drafts/:id/evidence', {
  request: {
    id: uuid,
    slot: string,
    original_name: string,
    mime_type: string,
    byte_size: integer,
    content_base64: string,
  },
  reply: object({ id: string, slot: text, upload_state: text }),
  maxBody: 15_000_000,
  deadline: 3 * minute,
});
