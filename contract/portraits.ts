import { procedure } from './procedures';

/** A photograph that somebody wants to show to everyone, and what the office says to it. */
export interface PortraitReview {
  portrait_id: string;
  status: string;
  review_reason: string | null;
}

/** The file lies in the bucket "quorel-pending" by then. */
export const submitPortrait = procedure('quorel_submit_portrait', {
  p_storage_path: 'text',
  p_content_type: 'text',
}).returns<PortraitReview | PortraitReview[]>();

/** The newest first. */
export const myPortraits = procedure('quorel_my_portraits', {}).returns<PortraitReview[]>();
