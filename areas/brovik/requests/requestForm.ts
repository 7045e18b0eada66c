import { isSame } from '@/base/fields';
import type { PickedMedia } from '@/platform/media/imageLibrary';
import type { SentRequest } from '@/server/sendOnce';
import { removeDraftFiles } from '@/store/draftFiles';
import { noWish } from '../records/work/wish';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';

/** A picture or video for the tailor. */
export interface RequestMedia extends PickedMedia {
  id: string;
  type: 'image' | 'video';
  /** Where it is stored for the tailor, once it is, and since when. */
  stored?: { path: string; url: string; at?: number };
}

const emptyForm = {
  /** What is picked or measured on this phone comes in when it is sent: see `wishToSend`. */
  ...noWish,
  /** Words that don't count as the garment yet. */
  garmentSearch: '',
  garmentAccepted: false,
  /** For requests with a design, which say what it is. */
  description: '',
  deliveryMethod: 'pickup' as 'pickup' | 'delivery',
  fabricPhoto: null as RequestMedia | null,
  styleImages: [] as RequestMedia[],
  styleVideos: [] as RequestMedia[],
  /** What was sent, until the server has answered. */
  sent: null as SentRequest | null,
};

type RequestForm = typeof emptyForm;

const readyMedia = {
  preparing: false,
  /** In percent. */
  progress: 100,
  preparationError: '',
  /** The folder of the stored pictures. */
  mediaBatch: '',
};

/** What a client asks of a tailor. */
export const requestForm = slice(
  'requestForm',
  () => ({
    ...emptyForm,
    ...readyMedia,
    /** How often pictures are being chosen or read now. That goes on when the form is emptied. */
    reading: 0,
  }),
  [...(Object.keys(emptyForm) as (keyof RequestForm)[]), 'mediaBatch'],
);

/** Whether there is anything in it yet. */
export const isBegun = (form: RequestForm): boolean =>
  (Object.keys(emptyForm) as (keyof RequestForm)[]).some(
    (name) => !isSame(form[name], emptyForm[name]),
  );

export const editRequest = (workspace: Workspace, edits: Partial<RequestForm>): void =>
  requestForm.change(workspace, edits);

/** The phone's copies of its pictures go, too. */
export function resetRequestForm(workspace: Workspace): void {
  const { fabricPhoto, styleImages, styleVideos } = requestForm.of(workspace);
  requestForm.change(workspace, { ...emptyForm, ...readyMedia });
  removeDraftFiles([...(fabricPhoto ? [fabricPhoto] : []), ...styleImages, ...styleVideos]);
}
