/*
 * Holds the client's job ratings in a slice by order id, loads them for clients and submits new
 * ones. A rating goes to the server first, and what the server returns is put into the slice
 * before the business is notified and the client sees an alert. If the server refuses with PT409,
 * the rating it already has is looked up and shown in place of the error.
 */
import { fieldsOf } from '@/base/fields';
import { withSecondTry } from '@/server/secondTry';
import {
  type BrovikJobRating,
  type JobRatingInput,
  listMyBrovikJobRatings,
  submitBrovikJobRating,
} from '../records/proof/ratings';
import type { BrovikOrder } from '../records/work/orders';
import { workspaceAlert } from '../workspace/alerts';
import { isClient } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import { createNotification } from '../workspace/telling/notifications';
import type { Workspace } from '../workspace/workspace.types';

/** What the client has said of orders, by their ids. */
export const ratings = slice('ratings', () => ({
  jobRatingsByOrder: {} as Readonly<Record<string, BrovikJobRating>>,
}));

/** Whether its client can rate it. */
export const isCompletedJob = ({ status, deliveredAt }: Partial<BrovikOrder>): boolean =>
  status === 'delivered' || Number(deliveredAt) > 0;

export const ratingsLoader = loader({
  what: 'job ratings',
  // Gives false for anyone who is not a client, and an empty list for a client, since the load
  // depends on nothing else.
  inputs: (workspace) => isClient(workspace) && [],
  load: listMyBrovikJobRatings,
  // Replaces the whole record. Ratings without an order id are dropped because they would have no
  // usable key, and of two for the same order the later one in the list stays.
  take: (workspace, loaded) =>
    ratings.change(workspace, {
      jobRatingsByOrder: Object.fromEntries(
        loaded.filter(({ orderId }) => orderId).map((rating) => [rating.orderId, rating]),
      ),
    }),
});

const keep = (workspace: Workspace, rating: BrovikJobRating): void =>
  ratings.change(workspace, ({ jobRatingsByOrder }) => ({
    jobRatingsByOrder: { ...jobRatingsByOrder, [rating.orderId]: rating },
  }));

/** Shows the rating that an order has already. False if it has none. */
async function showStoredRating(workspace: Workspace, orderId: string): Promise<boolean> {
  const stored = (await listMyBrovikJobRatings()).find((each) => each.orderId === orderId);
  if (!stored) return false;
  keep(workspace, stored);
  const message = 'Your first try had arrived. This is the rating that counts for the order.';
  workspaceAlert(workspace, 'info', 'Already Rated', message);
  return true;
}

/** Stores it and tells the business. */
export async function submitJobRating(
  workspace: Workspace,
  { id: orderId, businessUid, businessName }: BrovikOrder,
  input: Omit<JobRatingInput, 'orderId'>,
): Promise<void> {
  let rating: BrovikJobRating;
  try {
    rating = await withSecondTry(() => submitBrovikJobRating({ ...input, orderId }));
  } catch (error) {
    // Other errors are thrown on, and so is PT409 when no rating for the order is found. The
    // business is not notified on this path.
    const isTooLate = fieldsOf(error).code === 'PT409';
    if (isTooLate && (await showStoredRating(workspace, orderId))) return;
    throw error;
  }
  keep(workspace, rating);
  if (businessUid) {
    await createNotification(workspace, {
      type: 'brovik_verified_job_rating',
      title: 'New Verified Customer Rating',
      message: `A completed job received ${rating.overallRating}/5 stars.`,
      clientUid: businessUid,
      clientName: businessName || 'Tailor Business',
      sourceId: orderId,
      action: { target: 'business_orders', orderId },
    });
  }
  workspaceAlert(
    workspace,
    'success',
    'Rating Submitted',
    'Your verified rating is now linked to this completed job and can appear on its client-visible Catalog work.',
  );
}
