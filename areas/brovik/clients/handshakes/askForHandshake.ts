/*
 * Sends a client's handshake request to the business they have found, and words how that request
 * stands. The request is checked, stored under an id made from both sides, and followed by a
 * reload of the tailors before the business is told. The status text in the findTailor slice is
 * only a starting point: once it says that the client has asked, statusOf works out the current
 * standing from the reloaded lists. That is why the reload has to come before the status is set.
 */
import { useAppStore } from '@/store/appStore';
import {
  areConnected,
  type BrovikBusinessHandshake,
  upsertBusinessHandshake,
} from '../../records/people/handshakes';
import { normalizeTailorIdentity } from '../../records/people/tailorIdentity';
import { workspaceAlert } from '../../workspace/alerts';
import { createNotification } from '../../workspace/telling/notifications';
import { sendBrovikPush } from '../../workspace/telling/pushes';
import type { Workspace } from '../../workspace/workspace.types';
import { type FindTailor, type FoundTailor, findTailor, foundTailorRecord } from './findTailor';
import { reloadTailors, type Tailors } from './tailors';

/**
 * Also serves as a marker: statusOf compares the stored status with this very text, so both places
 * have to use the constant.
 */
const asked = 'Handshake request sent to business. Waiting for business acceptance.';
const connectedWith = (name: string) =>
  `You are connected with ${name}. You can request a service.`;

/** Whether the client waits for the business, or follows it, as those do whom it has accepted. */
export function standingWith(
  { clientHandshakes, followedBusinesses }: Tailors,
  found: FoundTailor | null,
): 'asked' | 'following' | null {
  // Spreading null gives an empty object, so a missing tailor takes the same path as a found one.
  const { businessUid } = normalizeTailorIdentity({ ...found });
  const isIt = (other: { businessUid: string }) => other.businessUid === businessUid;
  // A handshake that isn't declined outranks following. A declined one counts as none, so the
  // client may still show as following.
  if (clientHandshakes.some((one) => isIt(one) && one.status !== 'declined')) return 'asked';
  return followedBusinesses.some(isIt) ? 'following' : null;
}

/** What the last step led to. The business may have answered since. */
export function statusOf({ findTailorStatus, foundTailor }: FindTailor, known: Tailors): string {
  // Search results, selections and other messages pass through unchanged.
  if (findTailorStatus !== asked) return findTailorStatus;
  const standing = standingWith(known, foundTailor);
  if (standing === 'asked') return asked;
  // With neither a handshake nor a followed business left, as after a refusal, the text goes blank
  // instead of still promising an answer.
  return standing ? connectedWith(foundTailor?.businessName || 'the business') : '';
}

export async function sendClientHandshakeRequest(workspace: Workspace): Promise<void> {
  const { me } = workspace;
  const found = foundTailorRecord(workspace);
  const warn = (title: string, message: string) =>
    workspaceAlert(workspace, 'warning', title, message);
  if (!found) {
    return warn('No Tailor Found', 'Search and load a tailor before sending a handshake.');
  }
  const { businessUid, shopId, businessName } = found;
  if (businessUid === me) {
    return warn('Handshake Not Allowed', 'You cannot send a handshake to your own business.');
  }
  if (!businessUid || !shopId) {
    const message = 'This tailor record is missing the business route needed for handshake.';
    return warn('Handshake Incomplete', message);
  }
  const { user } = useAppStore.getState();
  // The same client and shop give the same id, so asking again addresses the same record instead
  // of adding another.
  const id = `BHI-${shopId}-${me}`;
  const clientName = user?.display_name || user?.name || 'Client';
  try {
    // Leaves before the write, which would carry a pending status for two sides that are connected
    // already. Nobody is notified either.
    if (await areConnected(me, businessUid)) {
      findTailor.change(workspace, {
        findTailorStatus: connectedWith(businessName),
      });
      return;
    }
    // The found record is spread first, so the fields named below it win over its own.
    await upsertBusinessHandshake(id, {
      ...found,
      tailorUid: businessUid,
      businessId: shopId,
      clientUid: me,
      clientName,
      clientPhone: user?.phone,
      clientAvatar: user?.avatar,
      type: 'business_handshake_request',
      source: clientInitiated,
      status: 'pending_business_acceptance',
    });
  } catch (error) {
    console.warn('[Brovik] handshake request failed', error);
    const message = 'Could not send handshake request now.';
    workspaceAlert(workspace, 'error', 'Handshake Failed', message);
    return;
  }
  // With the old lists, statusOf would find no handshake for this business and show an empty
  // status.
  await reloadTailors(workspace);
  findTailor.change(workspace, { findTailorStatus: asked, findTailorSection: 'handshake' });
  await sendBrovikPush(businessUid, 'brovik-handshake-request', id);
  // clientUid and clientName describe the receiver here, which is the business. The person who
  // asks is named in the message.
  await createNotification(workspace, {
    type: 'brovik_handshake_request',
    title: 'New Handshake Request',
    message: `${clientName} sent you a handshake request.`,
    clientUid: businessUid,
    clientName: businessName,
    sourceId: id,
    priority: 'high',
    action: { target: 'business_pending_handshakes', handshakeId: id },
  });
}

/** How a handshake tells that the client has asked for it. */
const clientInitiated = 'find_tailor_client_initiated';

/**
 * Tells these requests from handshakes that came about otherwise, such as by an accepted business
 * card, whose source is "business_card".
 */
export const isAskedByClient = ({ source }: BrovikBusinessHandshake): boolean =>
  source === clientInitiated;
