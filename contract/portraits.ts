import { procedure } from './procedures';

/** A photograph that somebody wants to show to everyone, and the office's review. */
export interface PortraitReview {
  portrait_id: string;
  status: string;
  review_reason: string | null;
}

/** Upload the file to the bucket "quorel-pending" first. */
export const submitPortrait = procedure('quorel_submit_portrait', {
  p_storage_path: 'text',
  p_content_type: 'text',
}).returns<PortraitReview | PortraitReview[]>();

/** Newest first. */
export const myPortraits = procedure('quorel_my_portraits', {}).returns<PortraitReview[]>();
