/*
 * Sends a client's rating of a job and lists ratings by three views: one's own, those of an order,
 * and the public ones of a business. Each answer goes through the same mapping, which accepts
 * names in camel case and in snake case. Lists that aren't lists become empty, and a public list
 * for an empty business uid is empty without a call.
 */
import type { Fields } from '@/base/fields';
import { isFields } from '@/base/fields';
import {
  listMyJobRatings,
  listPublicJobRatings,
  ratingOfOrder,
  submitJobRating,
} from '@/contract/tailoringProof';
import { runProcedure } from '@/server/runProcedure';
import { fieldsEach, filled, given, mapFields, type RecordOf } from '../mapping/choices';

/**
 * Each field is sought under its camel case name first, then under its column name. The four part
 * ratings have no default, so one that was left out stays distinct from a low score; overallRating
 * is made a number.
 */
const rating = {
  id: filled('id', 'ratingId').or(''),
  ...fieldsEach('orderId businessUid clientUid reviewText', (name, column) =>
    filled(name, column).or(''),
  ),
  overallRating: given('overallRating', 'overall_rating').number(),
  ...fieldsEach(
    'workmanshipRating fitRating timelinessRating communicationRating',
    (name, column) => given<number>(name, column),
  ),
  customerDisplayName: filled('customerDisplayName', 'customer_display_name').or(
    'Verified Orvanta Client',
  ),
  attributionMode: filled('attributionMode', 'attribution_mode').or('verified_client'),
  verifiedJob: given<boolean>('verifiedJob', 'verified_job').or(true),
  status: filled('status').or('published'),
  ...fieldsEach('ratedAt createdAt', (name, column) => filled(name, column)),
};

export type BrovikJobRating = RecordOf<typeof rating>;

const normalizeBrovikJobRating = (answer: Fields): BrovikJobRating => mapFields(rating, answer);

/**
 * Entries that aren't objects are dropped before mapping, so they don't turn into ratings made of
 * defaults.
 */
const ratingsIn = (answer: unknown): BrovikJobRating[] =>
  Array.isArray(answer) ? answer.filter(isFields).map(normalizeBrovikJobRating) : [];

export interface JobRatingInput {
  orderId: string;
  /**
   * The only score that must be given. The four after it may be left out or null.
   */
  overallRating: number;
  workmanshipRating?: number | null;
  fitRating?: number | null;
  timelinessRating?: number | null;
  communicationRating?: number | null;
  reviewText?: string;
  attributionMode?: string;
}

/**
 * Drops the fraction without rounding: 4.7 becomes 4. Null and undefined both become null and not
 * 0, so that an unanswered part isn't sent as a score.
 */
const whole = (score: number | null | undefined) => (score == null ? null : Math.trunc(score));

/**
 * The text is trimmed, and text that is missing is sent as ''. A blank attributionMode becomes
 * 'verified_client', the same default as in the mapping.
 */
export async function submitBrovikJobRating(input: JobRatingInput): Promise<BrovikJobRating> {
  const answer = await runProcedure(submitJobRating, {
    p_order_id: input.orderId,
    p_overall_rating: Math.trunc(input.overallRating),
    p_workmanship_rating: whole(input.workmanshipRating),
    p_fit_rating: whole(input.fitRating),
    p_timeliness_rating: whole(input.timelinessRating),
    p_communication_rating: whole(input.communicationRating),
    p_review_text: (input.reviewText ?? '').trim(),
    p_attribution_mode: input.attributionMode || 'verified_client',
  });
  // If the answer is null, the result is a record of defaults, whose id is ''.
  return normalizeBrovikJobRating(answer ?? {});
}

/**
 * No person is passed as an argument; whose ratings these are is not chosen by the caller.
 */
export const listMyBrovikJobRatings = async (): Promise<BrovikJobRating[]> =>
  ratingsIn(await runProcedure(listMyJobRatings, {}));

/** What the client has said of an order of one's business: one rating or none. */
export const listRatingsOfOrder = async (orderId: string): Promise<BrovikJobRating[]> =>
  ratingsIn(await runProcedure(ratingOfOrder, { p_order_id: orderId }));

/** What clients have said of a business. */
export const listPublicBrovikJobRatingsForBusiness = async (
  businessUid: string,
): Promise<BrovikJobRating[]> =>
  businessUid
    ? ratingsIn(await runProcedure(listPublicJobRatings, { p_business_uid: businessUid }))
    : [];
