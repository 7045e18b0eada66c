import { latestOnly } from '@/base/async';
import { useAppStore } from '@/store/appStore';
import {
  type BrovikBusinessProfile,
  findBusinessProfiles,
  getBusinessProfileByShopId,
} from '../../records/people/businessProfiles';
import {
  type FollowedBusiness,
  followTailor,
  unfollowBusiness,
} from '../../records/people/following';
import {
  areConnected,
  type BrovikBusinessHandshake,
  upsertBusinessHandshake,
} from '../../records/people/handshakes';
import { normalizeTailorIdentity } from '../../records/people/tailorIdentity';
import { workspaceAlert } from '../../workspace/alerts';
import { openTab } from '../../workspace/frame';
import { slice } from '../../workspace/slices';
import { createNotification } from '../../workspace/telling/notifications';
import { sendBrovikPush } from '../../workspace/telling/pushes';
import type { Workspace } from '../../workspace/workspace.types';
import { reloadTailors, type Tailors, tailors } from './tailors';

type FindTailorSection = 'businessCard' | 'handshake' | 'following';

/** A business that was found, or one that the client follows. */
type FoundTailor = BrovikBusinessProfile | FollowedBusiness;

interface FindTailor {
  findTailorSection: FindTailorSection;
  tailorSearchText: string;
  tailorResults: BrovikBusinessProfile[];
  /** Whom the person looks at, and handshakes go to. */
  foundTailor: FoundTailor | null;
  /** Whom the request that is being written goes to, whoever else is looked at meanwhile. */
  requestTailor: FoundTailor | null;
  findTailorStatus: string;
}

export const findTailor = slice<FindTailor>(
  'findTailor',
  () => ({
    findTailorSection: 'businessCard',
    tailorSearchText: '',
    tailorResults: [],
    foundTailor: null,
    requestTailor: null,
    findTailorStatus: '',
  }),
  ['requestTailor'],
);

const searching = 'Searching...';

export const isSearching = ({ findTailorStatus }: FindTailor) => findTailorStatus === searching;

const nothingFound = { foundTailor: null, tailorResults: [], findTailorStatus: '' };

const beginSearch = latestOnly();

/** Emptying the text clears the choice, editing it doesn't. */
export function changeTailorSearch(workspace: Workspace, tailorSearchText: string): void {
  const isEmpty = !tailorSearchText.trim();
  if (isEmpty) beginSearch();
  findTailor.change(workspace, {
    tailorSearchText,
    ...(isEmpty && nothingFound),
  });
}

/** From a business card in a chat. Whoever was found before is somebody else. */
export function loadShopId(workspace: Workspace, shopId: string): void {
  beginSearch();
  findTailor.change(workspace, {
    ...nothingFound,
    findTailorSection: 'handshake',
    tailorSearchText: shopId,
    findTailorStatus: `Business Card Shop ID loaded: ${shopId}. Tap Find Tailor to continue.`,
  });
}

/** "shop afh 1234" and "afh1234" are SHOP-AFH-1234. */
const shopIdIn = (typed: string): string =>
  typed
    .toUpperCase()
    .replace(/[\s-]/g, '')
    .replace(/^(?:SHOP)?([A-Z\d]{3})(\d{4})$/, 'SHOP-$1-$2');

/** The one with this shop id comes first. */
async function search(me: string, query: string): Promise<BrovikBusinessProfile[]> {
  const [exact, profiles] = await Promise.all([
    getBusinessProfileByShopId(shopIdIn(query)),
    findBusinessProfiles(query),
  ]);
  const isOther = ({ id }: BrovikBusinessProfile) => id !== exact?.id;
  const found = exact?.isActive ? [exact, ...profiles.filter(isOther)] : profiles;
  return found.filter(({ ownerUid }) => ownerUid !== me);
}

export async function findTailorById(workspace: Workspace): Promise<void> {
  const query = findTailor.of(workspace).tailorSearchText.trim().toLowerCase();
  const isLatest = beginSearch();
  findTailor.change(workspace, { ...nothingFound, findTailorStatus: query && searching });
  if (!query) return;
  const outcome = await search(workspace.me, query).then(
    (tailorResults) => {
      const count = tailorResults.length;
      const businesses = `matching business${count === 1 ? '' : 'es'}`;
      const findTailorStatus = count
        ? `${count} ${businesses} found. Tap one to view details.`
        : 'No matching business found';
      return { tailorResults, findTailorStatus };
    },
    (error) => {
      console.warn('[Brovik] tailor search failed', error);
      return { findTailorStatus: 'Search failed' };
    },
  );
  if (isLatest()) findTailor.change(workspace, outcome);
}

export function chooseTailor(workspace: Workspace, foundTailor: BrovikBusinessProfile): void {
  const name = foundTailor.businessName || 'business';
  findTailor.change(workspace, {
    foundTailor,
    findTailorStatus: `Selected ${name}. Review the details before sending a handshake.`,
  });
}

/** For a request to a tailor whom the client follows. */
export function loadFollowedTailor(workspace: Workspace, followed: FollowedBusiness): void {
  findTailor.change(workspace, {
    tailorSearchText: normalizeTailorIdentity(followed).shopId,
    tailorResults: [],
    foundTailor: followed,
    requestTailor: followed,
    findTailorStatus: `Loaded ${followed.businessName || 'business'} for service request.`,
  });
  openTab(workspace, 'requests');
}

/** The tailor whom the person looks at gets the request. */
export function requestFromFound(workspace: Workspace): void {
  findTailor.change(workspace, ({ foundTailor }) => ({ requestTailor: foundTailor }));
  openTab(workspace, 'requests');
}

function foundTailorRecord(workspace: Workspace) {
  const { foundTailor } = findTailor.of(workspace);
  return foundTailor && normalizeTailorIdentity(foundTailor);
}

export function requestTailorRecord(workspace: Workspace) {
  const { requestTailor, foundTailor } = findTailor.of(workspace);
  const tailor = requestTailor ?? foundTailor;
  return tailor && normalizeTailorIdentity(tailor);
}

const asked = 'Handshake request sent to business. Waiting for business acceptance.';
const connectedWith = (name: string) =>
  `You are connected with ${name}. You can request a service.`;

/** Whether the client waits for the business, or follows it, as those do whom it has accepted. */
export function standingWith(
  { clientHandshakes, followedBusinesses }: Tailors,
  found: FoundTailor | null,
): 'asked' | 'following' | null {
  const { businessUid } = normalizeTailorIdentity({ ...found });
  const isIt = (other: { businessUid: string }) => other.businessUid === businessUid;
  if (clientHandshakes.some((one) => isIt(one) && one.status !== 'declined')) return 'asked';
  return followedBusinesses.some(isIt) ? 'following' : null;
}

/** What the last step led to. The business may have answered since. */
export function statusOf({ findTailorStatus, foundTailor }: FindTailor, known: Tailors): string {
  if (findTailorStatus !== asked) return findTailorStatus;
  const standing = standingWith(known, foundTailor);
  if (standing === 'asked') return asked;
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
  const id = `BHI-${shopId}-${me}`;
  const clientName = user?.display_name || user?.name || 'Client';
  try {
    if (await areConnected(me, businessUid)) {
      findTailor.change(workspace, {
        findTailorStatus: connectedWith(businessName),
      });
      return;
    }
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
  await reloadTailors(workspace);
  findTailor.change(workspace, { findTailorStatus: asked, findTailorSection: 'handshake' });
  await sendBrovikPush(businessUid, 'brovik-handshake-request', id);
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

export const isAskedByClient = ({ source }: BrovikBusinessHandshake): boolean =>
  source === clientInitiated;

export async function followBusiness(workspace: Workspace): Promise<void> {
  const found = foundTailorRecord(workspace);
  if (!found) {
    const message = 'Search and load a tailor before following.';
    workspaceAlert(workspace, 'warning', 'No Tailor Found', message);
    return;
  }
  try {
    await followTailor(workspace.me, found);
  } catch (error) {
    console.warn('[Brovik] business not followed', error);
    const message = 'Could not follow this business now.';
    workspaceAlert(workspace, 'error', 'Follow Failed', message);
    return;
  }
  findTailor.change(workspace, {
    findTailorStatus: 'Business followed. You can now request service.',
  });
  requestFromFound(workspace);
  await reloadTailors(workspace);
}

export function confirmUnfollowBusiness(workspace: Workspace, followed: FollowedBusiness): void {
  async function unfollow() {
    try {
      await unfollowBusiness(followed.id);
      tailors.change(workspace, ({ followedBusinesses }) => ({
        followedBusinesses: followedBusinesses.filter(({ id }) => id !== followed.id),
      }));
    } catch (error) {
      console.warn('[Brovik] business still followed', error);
      const message = 'Could not remove this business now.';
      workspaceAlert(workspace, 'error', 'Remove Following', message);
    }
  }
  const name = followed.businessName || 'this business';
  const message = `Remove ${name} from your Following list?`;
  workspaceAlert(workspace, 'info', 'Remove Following', message, [
    { text: 'No', style: 'cancel' },
    { text: 'Yes', style: 'destructive', onPress: () => void unfollow() },
  ]);
}
