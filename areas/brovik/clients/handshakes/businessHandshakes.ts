/*
 * Keeps the list of clients who wait for the business, and carries out its answers. The loader
 * fills the list and names the rows to watch. An answer is stored first, then taken off the list,
 * and then the client is told by push and notification. Loads and answers share the counter
 * "answered", which keeps a slow read from bringing back a handshake that was answered while it
 * ran.
 */
import { failureOf } from '@/base/failure';
import {
  type BrovikBusinessHandshake,
  listPendingBusinessHandshakes,
  upsertBusinessHandshake,
} from '../../records/people/handshakes';
import { workspaceAlert } from '../../workspace/alerts';
import { business } from '../../workspace/business/business';
import { isBusiness } from '../../workspace/frame';
import { loader } from '../../workspace/jobs';
import { slice } from '../../workspace/slices';
import { createNotification } from '../../workspace/telling/notifications';
import { sendBrovikPush } from '../../workspace/telling/pushes';
import type { Workspace } from '../../workspace/workspace.types';

/** Clients who have found the business, and wait for its answer. */
export const businessHandshakes = slice('businessHandshakes', () => ({
  pendingClientHandshakes: [] as BrovikBusinessHandshake[],
  /** The id of the handshake that shows over the open tab. */
  shownHandshakeId: '',
  /** Rises whenever the server has taken an answer. */
  answered: 0,
}));

/**
 * Notes the counter, reads, and compares. If it was 3 before the read and is 4 after it, the rows
 * may still hold the answered handshake, so they are dropped and read again. The loop ends with
 * the first read during which no answer was counted.
 */
async function load(workspace: Workspace): Promise<BrovikBusinessHandshake[]> {
  for (;;) {
    const { answered } = businessHandshakes.of(workspace);
    const loaded = await listPendingBusinessHandshakes(workspace.me);
    // Otherwise, they were read before an answer that has arrived since.
    if (answered === businessHandshakes.of(workspace).answered) return loaded;
  }
}

export const pendingHandshakesLoader = loader({
  what: 'pending business handshakes',
  // Gives false for anybody but a business. The empty list is truthy, so it stays distinct from
  // that, and load needs nothing beyond the workspace.
  inputs: (workspace) => isBusiness(workspace) && [],
  load,
  take: (workspace, pendingClientHandshakes) =>
    businessHandshakes.change(workspace, { pendingClientHandshakes }),
  // Limits the watched rows to those addressed to this business.
  watch: ({ me }) => ({ brovik_business_handshakes: `business_uid=eq.${me}` }),
});

/**
 * Removes the handshake and raises the counter in one change, so a load can't see one without the
 * other. It works on the list as it is at that moment, not as it was when the answer was given.
 */
const withoutHandshake = (workspace: Workspace, id: string) =>
  businessHandshakes.change(workspace, ({ pendingClientHandshakes, answered }) => ({
    answered: answered + 1,
    pendingClientHandshakes: pendingClientHandshakes.filter((handshake) => handshake.id !== id),
  }));

const nameOf = ({ businessName }: BrovikBusinessHandshake) => businessName || 'Tailor Business';

/**
 * Stores the acceptance before anything changes on screen. If that fails, the handshake stays in
 * the list and can be answered again.
 */
export async function acceptClientHandshake(
  workspace: Workspace,
  handshake: BrovikBusinessHandshake,
): Promise<void> {
  const { id, clientUid, clientPhone } = handshake;
  const { me } = workspace;
  if (!id || !clientUid) {
    const message = 'This handshake is missing a client or business route.';
    workspaceAlert(workspace, 'warning', 'Handshake Incomplete', message);
    return;
  }
  // A handshake that names no shop gets the shop id of the business that accepts it.
  const shopId = handshake.shopId || business.of(workspace).stableShopId;
  const clientName = handshake.clientName || 'Client';
  const businessName = nameOf(handshake);
  // Spread after the handshake below, so these values win over what the record says about the
  // business side.
  const sides = { businessUid: me, tailorUid: me, shopId, businessId: shopId };
  try {
    // The server also enters the client into the book, and lets them follow the business.
    await upsertBusinessHandshake(id, { ...handshake, ...sides, status: 'accepted' });
  } catch (error) {
    console.warn('[BrovikManagerNative] accept client initiated handshake failed', error);
    const { message } = failureOf(error, 'Unknown error');
    const text = `Could not accept this handshake: ${message}`;
    workspaceAlert(workspace, 'error', 'Handshake Failed', text);
    return;
  }
  // Has to follow the write. If the counter rose earlier, a load begun in between could read the
  // row as pending, find the counter unchanged and put the handshake back.
  withoutHandshake(workspace, id);
  workspaceAlert(
    workspace,
    'success',
    'Handshake Accepted',
    `${clientName} has been added to C/C.`,
  );
  // From here on the answer is stored, and these steps only spread the news. The shop id goes
  // along in the action, which points to the client's followed businesses.
  await sendBrovikPush(clientUid, 'brovik-handshake-accepted', id);
  await createNotification(workspace, {
    type: 'brovik_handshake_accepted',
    title: 'Handshake Accepted',
    message: `${businessName} accepted your handshake.`,
    clientUid,
    clientPhone,
    clientName,
    sourceId: id,
    priority: 'high',
    action: { target: 'individual_following', handshakeId: id, shopId },
  });
}

/** The client hears of it once the refusal is stored. */
export async function declineClientHandshake(
  workspace: Workspace,
  handshake: BrovikBusinessHandshake,
): Promise<void> {
  const { id, clientUid, clientPhone, clientName } = handshake;
  const { me } = workspace;
  try {
    // Only the uids of the business are set. The shop id stays as the handshake has it, since a
    // refusal connects nobody.
    const sides = { businessUid: me, tailorUid: me };
    await upsertBusinessHandshake(id, { ...handshake, ...sides, status: 'declined' });
  } catch (error) {
    console.warn('[BrovikManagerNative] decline client initiated handshake failed', error);
    const { message } = failureOf(error, 'Unknown error');
    const text = `Could not decline this handshake: ${message}`;
    workspaceAlert(workspace, 'error', 'Decline Failed', text);
    return;
  }
  // As with an acceptance, the entry leaves the list only after the write has succeeded.
  withoutHandshake(workspace, id);
  workspaceAlert(
    workspace,
    'info',
    'Handshake Declined',
    'The client handshake request has been declined.',
  );
  // Unlike an acceptance, a refusal is stored even if the handshake names no client. There is just
  // nobody to tell then.
  if (!clientUid) return;
  await sendBrovikPush(clientUid, 'brovik-handshake-declined', id);
  await createNotification(workspace, {
    type: 'brovik_handshake_declined',
    title: 'Handshake Declined',
    message: `${nameOf(handshake)} declined your handshake.`,
    clientUid,
    clientPhone,
    clientName: clientName || 'Client',
    sourceId: id,
    action: { target: 'individual_handshakes', handshakeId: id },
  });
}
