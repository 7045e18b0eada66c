/*
 * Keeps a client's lists of received cards, open handshakes and followed businesses in the
 * `tailors` slice. `loadTailors` fetches all three, and both the loader and `reloadTailors` put
 * its result into the slice as a whole. Followed businesses are completed with the profiles of
 * their owners on the way.
 */
import { listBusinessProfilesOf } from '../../records/people/businessProfiles';
import { type FollowedBusiness, listFollowedBusinesses } from '../../records/people/following';
import {
  type BrovikBusinessHandshake,
  type BrovikReceivedBusinessCard,
  listClientBusinessHandshakes,
  listReceivedBusinessCards,
} from '../../records/people/handshakes';
import { isClient } from '../../workspace/frame';
import { loader } from '../../workspace/jobs';
import { slice } from '../../workspace/slices';
import type { Workspace } from '../../workspace/workspace.types';

export interface Tailors {
  receivedBusinessCards: BrovikReceivedBusinessCard[];
  /** Those that haven't led to a connection yet. */
  clientHandshakes: BrovikBusinessHandshake[];
  followedBusinesses: FollowedBusiness[];
}

/** The tailors of a client. */
export const tailors = slice<Tailors>(
  'tailors',
  () => ({ receivedBusinessCards: [], clientHandshakes: [], followedBusinesses: [] }),
  ['receivedBusinessCards', 'clientHandshakes', 'followedBusinesses'],
);

/** As the businesses describe themselves now. */
async function listFollowed(me: string): Promise<FollowedBusiness[]> {
  const followed = await listFollowedBusinesses(me);
  // Asks for each owner once and skips empty ids: from a, a and an empty one, only a remains.
  const owners = [...new Set(followed.map(({ businessUid }) => businessUid))].filter(Boolean);
  const profiles = await listBusinessProfilesOf(owners);
  return followed.map((business) => {
    const profile = profiles.find(({ ownerUid }) => ownerUid === business.businessUid);
    // Without a profile, the details stored with the following are shown.
    if (!profile) return business;
    // The profile's values replace the stored ones, including empty ones; the rest of the record
    // stays.
    const { businessName, businessPhone, businessAddress, businessLogoUri, stableShopId } = profile;
    return {
      ...business,
      ...{ businessName, businessPhone, businessAddress, businessLogoUri },
      shopId: stableShopId,
      businessCategories: profile.businessCategories,
      garmentSpecializations: profile.garmentSpecializations,
    };
  });
}

/** All three together, as one step changes several of them. */
async function loadTailors({ me }: Workspace): Promise<Tailors> {
  // If one of the requests fails, the whole load rejects and the slice keeps its earlier lists, so
  // new and old lists never mix.
  const [receivedBusinessCards, handshakes, followedBusinesses] = await Promise.all([
    listReceivedBusinessCards(me),
    listClientBusinessHandshakes(me),
    listFollowed(me),
  ]);
  return {
    receivedBusinessCards,
    clientHandshakes: handshakes.filter(({ status }) => status !== 'accepted'),
    followedBusinesses,
  };
}

/** The lists load by themselves, too; this only shows a step at once. */
export const reloadTailors = (workspace: Workspace): Promise<void> =>
  loadTailors(workspace).then(
    (loaded) => tailors.change(workspace, loaded),
    (error) => console.warn('[Brovik] tailors not loaded', error),
  );

export const tailorsLoader = loader({
  what: 'tailors',
  // False for anybody who isn't a client. The empty list means that loading depends on no further
  // values.
  inputs: (workspace) => isClient(workspace) && [],
  load: loadTailors,
  take: (workspace, loaded) => tailors.change(workspace, loaded),
  failure: 'Your tailors could not be loaded.',
  // Both filters limit the watched rows to those of this client.
  watch: ({ me }) => ({
    brovik_business_handshakes: `client_uid=eq.${me}`,
    brovik_following_businesses: `client_uid=eq.${me}`,
  }),
});
