/*
 * Turns the filled-in request form into one stored request for the chosen tailor, then tells the
 * business about it. Sending first checks what is missing, has the pictures prepared, and only
 * then reads the form and builds the record from it, the person's own measurements and the
 * signed-in user. The form also keeps the state that sendOnce works with, so it must not be reset
 * before the request is stored. What follows the storing, such as the alert, the file records and
 * the push, relies on the id of the stored request.
 */
import { failureOf, PlainFailure } from '@/base/failure';
import type { Fields } from '@/base/fields';
import { type SentRequest, sendOnce } from '@/server/sendOnce';
import { sharedFileAddress } from '@/server/storageDownloads';
import { useAppStore } from '@/store/appStore';
import { findTailor, requestTailorRecord } from '../clients/handshakes/findTailor';
import { ownMeasurements } from '../clients/measurements/ownMeasurements';
import type { TailorIdentity } from '../records/people/tailorIdentity';
import { type BrovikJobRequest, upsertBrovikJobRequest } from '../records/work/jobRequests';
import {
  type RelayAttachmentType,
  upsertBrovikRelayAttachment,
} from '../records/work/relayAttachments';
import { type Wish, wishOf } from '../records/work/wish';
import { workspaceAlert } from '../workspace/alerts';
import { openTab } from '../workspace/frame';
import { showTarget } from '../workspace/pendingTargets';
import { pictureBucket } from '../workspace/pictures';
import { createNotification } from '../workspace/telling/notifications';
import { sendBrovikPush } from '../workspace/telling/pushes';
import type { Workspace } from '../workspace/workspace.types';
import { jobRequests, showRequest } from './jobRequests';
import { type RequestMedia, requestForm, resetRequestForm } from './requestForm';
import { mediaOfForm, newRequestId, prepareRequestMedia, stylesOf } from './requestMedia';

/** Those that have a value. */
const measurementsToSend = (workspace: Workspace) =>
  ownMeasurements.of(workspace).individualMeasurements.filter(({ value }) => value.trim() !== '');

/** "OVJ-20261102-123456" */
function newJobRef(now: number): string {
  // Both parts come from the same instant, and the day is the UTC one, which can differ from the
  // phone's near midnight. The number is the end of the millisecond clock: 1793577600000 gives
  // OVJ-20261102-600000.
  const day = new Date(now).toISOString().slice(0, 10).replace(/-/g, '');
  return `OVJ-${day}-${String(now).slice(-6)}`;
}

const addressOf = (media: RequestMedia | null | undefined) =>
  sharedFileAddress(media?.stored?.url ?? '');

/**
 * The sequence counts from 1 in the order of the form's style pictures. A missing duration is
 * written as null.
 */
const referenceOf = ({ id, type, name, mime, duration, stored }: RequestMedia, index: number) => ({
  id,
  type,
  url: stored?.url,
  sequence: index + 1,
  originalName: name,
  mimeType: mime,
  duration: duration ?? null,
  status: 'prepared',
});

/**
 * The chosen design, with the addresses under which the tailor finds its pictures. One that the person has
 * taken out of the form stays with them.
 */
function lookToSend(form: ReturnType<typeof requestForm.of>): Fields | null {
  const item = form.selectedCatalogItem;
  if (!item) return null;
  // Keyed by the uri that a picture has in the form, because the design names its pictures by the
  // same uri.
  const stored = new Map<unknown, string>();
  for (const { uri, stored: file } of mediaOfForm(form)) if (file) stored.set(uri, file.url);
  const pictures = ['image', 'fabricImage', 'designImage', 'bodyImage'].map((name) => [
    name,
    stored.get(item[name]) ?? null,
  ]);
  // The four picture fields come last to win over those of the item. If image is "a" and the form
  // still has "a" stored, it becomes the stored url; if "a" was taken out, it becomes null.
  return { ...item, ...Object.fromEntries(pictures) };
}

/** What the form says, with the pictures as they are stored and the person's own measurements. */
function wishToSend(workspace: Workspace): Wish {
  const form = requestForm.of(workspace);
  const styleReferences = stylesOf(form).map(referenceOf);
  // The fields of wishOf come first, so that the stored addresses and the measurements below
  // replace whatever it gives under the same names.
  return {
    ...wishOf(form),
    fabricImage: addressOf(form.fabricPhoto),
    styleImage: addressOf(form.styleImages[0]),
    styleReferences,
    styleReferenceSnapshot: styleReferences.map((reference) => ({
      ...reference,
      acceptedAt: null,
      acceptedBy: null,
    })),
    measurements: measurementsToSend(workspace).map((entry) => ({ ...entry })),
    measurementUnit: ownMeasurements.of(workspace).individualMeasurementUnit,
    selectedCatalogItem: lookToSend(form),
  };
}

/** All that the tailor needs to know. */
function requestOf(workspace: Workspace, tailor: TailorIdentity): Fields {
  const { description, deliveryMethod } = requestForm.of(workspace);
  const { user } = useAppStore.getState();
  const wish = wishToSend(workspace);
  // The wish is spread first, so the fields below win, including the trimmed description. An empty
  // name gets the fallback as well as a missing one, and a garment type "Kaftan" gives the title
  // "Kaftan Request". With this status and stage, isNewRequest counts the request as new.
  return {
    ...wish,
    senderUid: workspace.me,
    fromName: user?.name || 'Orvanta User',
    fromPhone: user?.phone ?? '',
    receiverUid: tailor.businessUid,
    businessId: tailor.shopId,
    businessName: tailor.businessName,
    title: wish.garmentType ? `${wish.garmentType} Request` : 'Tailoring Job Request',
    description: description.trim(),
    deliveryMethod,
    status: 'pending',
    workflowStage: 'pending_review',
  };
}

/** What is still missing, as a sentence. */
export function missingInRequest(workspace: Workspace): string {
  // The checks run in order and the first gap is the one reported; an empty result means that the
  // form can be sent.
  const { garmentType, description } = requestForm.of(workspace);
  if (!requestTailorRecord(workspace)?.businessUid) return 'Missing details — load a tailor first.';
  // Either of the two is enough; text made only of spaces counts as missing.
  if (!garmentType.trim() && !description.trim()) {
    return 'Please describe the job or select a garment type.';
  }
  // Uses the same filter as the sending, so a list with nothing but blank values doesn't pass.
  if (!measurementsToSend(workspace).length) {
    return 'Please save your measurements before sending this request.';
  }
  return '';
}

/**
 * Sends the form to the chosen tailor. Rejects, with words for people, until the server has the
 * request; the form then keeps what it has.
 */
export async function sendJobRequestToTailor(workspace: Workspace): Promise<void> {
  const tailor = requestTailorRecord(workspace);
  const missing = missingInRequest(workspace);
  // Without a tailor the text is never empty, since missingInRequest looks for the tailor's
  // businessUid first.
  if (!tailor || missing) throw new PlainFailure(missing);
  await prepareRequestMedia(workspace);
  // Read only after the wait, because the form may have changed while the pictures were being
  // prepared. No wait lies between this and requestOf, so the record is built from the form that
  // is checked here.
  const form = requestForm.of(workspace);
  // One picture without a stored file stops the sending; otherwise its reference would go out
  // without a url.
  if (form.reading || mediaOfForm(form).some(({ stored }) => !stored)) {
    throw new PlainFailure('Your pictures are still being prepared. Please try again.');
  }
  const stored = await store(workspace, requestOf(workspace, tailor));
  // From here on the request is stored, so it can be shown and the form emptied. The file records
  // below use the form as it was read before the reset.
  showRequest(workspace, stored);
  resetRequestForm(workspace);
  workspaceAlert(
    workspace,
    'info',
    'Request Sent',
    `Your request has been sent to ${tailor.businessName} successfully.`,
    [{ text: 'OK', onPress: () => leaveSent(workspace) }],
  );
  // Not awaited, so the file records don't hold up the news to the business. recordMedia catches
  // its own failures, so nothing is left unhandled.
  void recordMedia(stored, 'fabric_image', form.fabricPhoto);
  void recordMedia(stored, 'style_image', form.styleImages[0]);
  await tellBusiness(workspace, stored, tailor);
}

/** Shows the client's requests, where the answers arrive. */
export function openSentRequests(workspace: Workspace): void {
  openTab(workspace, 'myOrders');
  showTarget(workspace, 'sent_requests', '');
}

/** The next request may be for another tailor, so nobody is chosen. */
function leaveSent(workspace: Workspace): void {
  // Runs when OK is pressed. The tailor stays chosen until then.
  openSentRequests(workspace);
  findTailor.change(workspace, { requestTailor: null });
}

/** What the person sees among their requests was sent, whomever the form goes to next. */
const isSentTo = (workspace: Workspace, id: string, otherThan: unknown): boolean =>
  jobRequests
    .of(workspace)
    .sentRequests.some((shown) => shown.id === id && shown.receiverUid !== otherThan);

async function store(workspace: Workspace, request: Fields): Promise<BrovikJobRequest> {
  const failure = 'Could not save the request. Please try again.';
  const now = Date.now();
  // The state of the sending lives in the form, so another try after a failure starts from what
  // the last one kept.
  const form = {
    kept: requestForm.of(workspace).sent,
    keep: (sent: SentRequest) => requestForm.change(workspace, { sent }),
    newId: newRequestId,
  };
  try {
    const stored = await sendOnce(request, form, ({ id, earlier }) => {
      // Earlier ids are replaced unless the person sees them as sent to somebody else. With a
      // request now for tailor B, an earlier r1 that is listed for tailor A stays, while r2,
      // listed for B or not listed at all, is replaced.
      const replaces = earlier.filter((sent) => !isSentTo(workspace, sent, request.receiverUid));
      const dated = { jobRef: newJobRef(now), replaces };
      return upsertBrovikJobRequest(id, { ...request, ...dated });
    });
    // An empty result counts as a failure too, and falls through to the last throw.
    if (stored) return stored;
  } catch (error) {
    console.warn('[Brovik] request not sent', error);
    // Whatever went wrong becomes a PlainFailure, the same kind that the checks before the sending
    // throw.
    throw new PlainFailure(failureOf(error, failure).message);
  }
  throw new PlainFailure(failure);
}

/** The tailor's phone fetches the file once, and keeps it. Without this, it shows the stored one. */
async function recordMedia(
  { id, senderUid, receiverUid }: BrovikJobRequest,
  attachmentType: RelayAttachmentType,
  media: RequestMedia | null | undefined,
): Promise<void> {
  // Nothing to record for a picture that the form doesn't have.
  if (!media?.stored) return;
  try {
    await upsertBrovikRelayAttachment({
      requestId: id,
      attachmentType,
      storageBucket: pictureBucket,
      storagePath: media.stored.path,
      originalName: media.name,
      mimeType: media.mime,
      sizeBytes: media.size,
      senderUid,
      receiverUid,
    });
  } catch (error) {
    console.warn('[Brovik] relay attachment not recorded', error);
  }
}

/**
 * The push is awaited first, and the notification is created once it has resolved. Its client
 * fields hold the business as the one addressed, while the message names the sender. Both carry
 * the request's id.
 */
async function tellBusiness(
  workspace: Workspace,
  { id, receiverUid, garmentType, ...request }: BrovikJobRequest,
  tailor: { businessName: string; businessPhone: string },
): Promise<void> {
  await sendBrovikPush(receiverUid, 'brovik-job-request', id);
  await createNotification(workspace, {
    type: 'brovik_job_request',
    title: 'New Incoming Job',
    message: `${request.clientName || 'A Client'} sent a ${garmentType || 'job'} request.`,
    clientUid: receiverUid,
    clientName: tailor.businessName,
    clientPhone: tailor.businessPhone,
    sourceId: id,
    action: { screen: 'orders', subTab: 'incoming', requestId: id },
    priority: 'high',
  });
}
