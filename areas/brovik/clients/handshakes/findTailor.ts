/*
 * Finds businesses by name or shop id, and remembers which one the client looks at and which one a
 * request is meant for. A search clears the previous find, shows that it is running, and writes
 * its outcome only if nothing newer has begun. The two choices are separate because a request may
 * be under way while the client looks at others. Handshakes and follows read the found tailor,
 * requests read their own and fall back on the found one.
 */
import { latestOnly } from '@/base/async';
import {
  type BrovikBusinessProfile,
  findBusinessProfiles,
  getBusinessProfileByShopId,
} from '../../records/people/businessProfiles';
import type { FollowedBusiness } from '../../records/people/following';
import { normalizeTailorIdentity } from '../../records/people/tailorIdentity';
import { openTab } from '../../workspace/frame';
import { slice } from '../../workspace/slices';
import type { Workspace } from '../../workspace/workspace.types';

type FindTailorSection = 'businessCard' | 'handshake' | 'following';

/** A business that was found, or one that the client follows. */
export type FoundTailor = BrovikBusinessProfile | FollowedBusiness;

export interface FindTailor {
  findTailorSection: FindTailorSection;
  tailorSearchText: string;
  /**
   * Never holds the searcher's own business, which search filters out.
   */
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

/**
 * Doubles as the sign that a search is running: isSearching compares the status with this text.
 */
const searching = 'Searching...';

export const isSearching = ({ findTailorStatus }: FindTailor) => findTailorStatus === searching;

const nothingFound = { foundTailor: null, tailorResults: [], findTailorStatus: '' };

/**
 * Each call outdates the searches begun before it. Callers that don't search use it just for that,
 * and ignore what it returns.
 */
const beginSearch = latestOnly();

/** Emptying the text clears the choice, editing it doesn't. */
export function changeTailorSearch(workspace: Workspace, tailorSearchText: string): void {
  const isEmpty = !tailorSearchText.trim();
  // Without this, a search still running would fill the results again after the text was emptied.
  if (isEmpty) beginSearch();
  // While there is text, isEmpty is false, and spreading false adds nothing, so results, choice
  // and status stay.
  findTailor.change(workspace, {
    tailorSearchText,
    ...(isEmpty && nothingFound),
  });
}

/** From a business card in a chat. Whoever was found before is somebody else. */
export function loadShopId(workspace: Workspace, shopId: string): void {
  // Drops the outcome of a running search, which would otherwise replace the message about the
  // loaded shop id.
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
  // Both lookups run side by side, and if either fails, the whole search fails.
  const [exact, profiles] = await Promise.all([
    getBusinessProfileByShopId(shopIdIn(query)),
    findBusinessProfiles(query),
  ]);
  // Keeps the exact match from being listed twice when the general search returns it too. An
  // inactive exact match isn't put in front.
  const isOther = ({ id }: BrovikBusinessProfile) => id !== exact?.id;
  const found = exact?.isActive ? [exact, ...profiles.filter(isOther)] : profiles;
  // Nobody can send a handshake to their own business, so it isn't offered.
  return found.filter(({ ownerUid }) => ownerUid !== me);
}

export async function findTailorById(workspace: Workspace): Promise<void> {
  const query = findTailor.of(workspace).tailorSearchText.trim().toLowerCase();
  // Begun before the check for an empty query, so an empty search also outdates the one before it.
  const isLatest = beginSearch();
  // An empty query yields an empty status here, so "Searching..." doesn't stay on with nothing
  // running.
  findTailor.change(workspace, { ...nothingFound, findTailorStatus: query && searching });
  if (!query) return;
  // Success and failure both become a change to the slice, so the one check below guards both. A
  // late failure can't overwrite the results of a newer search.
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

/**
 * Leaves the results in place, so another one can still be tapped.
 */
export function chooseTailor(workspace: Workspace, foundTailor: BrovikBusinessProfile): void {
  const name = foundTailor.businessName || 'business';
  findTailor.change(workspace, {
    foundTailor,
    findTailorStatus: `Selected ${name}. Review the details before sending a handshake.`,
  });
}

/** For a request to a tailor whom the client follows. */
export function loadFollowedTailor(workspace: Workspace, followed: FollowedBusiness): void {
  // Sets both choices at once: the followed business is the one looked at and the one the request
  // goes to.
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
  // Copies the choice, so looking at another business later doesn't redirect the request.
  findTailor.change(workspace, ({ foundTailor }) => ({ requestTailor: foundTailor }));
  openTab(workspace, 'requests');
}

export function foundTailorRecord(workspace: Workspace) {
  const { foundTailor } = findTailor.of(workspace);
  return foundTailor && normalizeTailorIdentity(foundTailor);
}

export function requestTailorRecord(workspace: Workspace) {
  const { requestTailor, foundTailor } = findTailor.of(workspace);
  // Until a request has a tailor of its own, it goes to the one looked at.
  const tailor = requestTailor ?? foundTailor;
  return tailor && normalizeTailorIdentity(tailor);
}
