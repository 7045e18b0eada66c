import { getProfileIdentityMetadata } from '@/areas/account/profiles/usersRepository';
import { failureOf } from '@/base/failure';
import { getBusinessProfile } from '../../records/people/businessProfiles';
import { type BrovikClient, changedClient } from '../../records/people/clients';
import {
  type BrovikB2BRelationship,
  listB2BRelationshipsForBusiness,
} from '../../records/people/partnerships';
import { frame } from '../../workspace/frame';
import { loader } from '../../workspace/jobs';
import { slice } from '../../workspace/slices';
import type { Workspace } from '../../workspace/workspace.types';

/** A linked business, as its own profile describes it. */
export type BrovikColleagueEntry = BrovikClient & {
  isB2BColleague: true;
  b2bRelationshipId: string;
  authoritativeBusinessUid: string;
  businessName: string;
  ownerName: string;
  shopId: string;
  stableShopId: string;
  businessPhone: string;
  businessEmail: string;
  businessAddress: string;
  businessLogoUri: string;
};

interface LinkedBusinesses {
  b2bRelationships: BrovikB2BRelationship[];
  businessColleagues: BrovikColleagueEntry[];
  /** The names of the businesses that are linked, were so or ask to be, by the id of the link. */
  partnerNames: Readonly<Record<string, string>>;
  /** What the last step with another business led to. */
  b2bStatusText: string;
}

/** The links with other businesses, and those that can be given work. */
export const linkedBusinesses = slice<LinkedBusinesses>(
  'linkedBusinesses',
  () => ({ b2bRelationships: [], businessColleagues: [], partnerNames: {}, b2bStatusText: '' }),
  ['b2bRelationships', 'businessColleagues', 'partnerNames'],
);

async function colleagueOf(
  me: string,
  link: BrovikB2BRelationship,
): Promise<BrovikColleagueEntry | null> {
  const isFirst = link.businessAUid === me;
  const uid = isFirst ? link.businessBUid : link.businessAUid;
  const [profile, identities] = await Promise.all([
    getBusinessProfile(uid),
    // Only for the owner's name.
    getProfileIdentityMetadata([uid]).catch(() => []),
  ]);
  if (!profile) return null;
  const shopId = profile.stableShopId || (isFirst ? link.businessBShopId : link.businessAShopId);
  const { businessName, businessPhone, businessEmail, businessAddress, businessLogoUri } = profile;
  return {
    ...changedClient(undefined, `b2b-colleague-${link.id}`, {
      uid,
      name: businessName || shopId || 'Registered T/B',
      phone: businessPhone,
      email: businessEmail,
      photo: businessLogoUri,
      type: 'Business Colleague',
    }),
    isB2BColleague: true,
    b2bRelationshipId: link.id,
    authoritativeBusinessUid: uid,
    businessName,
    businessPhone,
    businessEmail,
    businessAddress,
    businessLogoUri,
    shopId,
    stableShopId: shopId,
    ownerName: identities[0]?.display_name ?? '',
  };
}

/** Loads the links anew, with the businesses at their other ends. */
async function loadLinkedBusinesses(workspace: Workspace) {
  const { me } = workspace;
  const b2bRelationships = await listB2BRelationshipsForBusiness(me);
  const { partnerNames } = linkedBusinesses.of(workspace);
  const current = b2bRelationships.filter(
    // What was done together still goes by the name of a former partner.
    ({ id, status }) => ['active', 'pending'].includes(status) || !(id in partnerNames),
  );
  const found = await Promise.all(current.map((link) => colleagueOf(me, link)));
  const partners = found.filter((each) => each !== null);
  const active = new Set(current.filter(({ status }) => status === 'active').map(({ id }) => id));
  return {
    b2bRelationships,
    businessColleagues: partners.filter(({ b2bRelationshipId: id }) => active.has(id)),
    partnerNames: {
      ...partnerNames,
      ...Object.fromEntries(
        partners.map(({ b2bRelationshipId, fullName }) => [b2bRelationshipId, fullName]),
      ),
    },
  };
}

export const reloadLinkedBusinesses = async (workspace: Workspace): Promise<void> =>
  linkedBusinesses.change(workspace, await loadLinkedBusinesses(workspace));

/** Says above the list what becomes of a link. */
export const tellOfLinks = (workspace: Workspace, b2bStatusText: string): void =>
  linkedBusinesses.change(workspace, { b2bStatusText });

const failure = 'Unable to load B2B relationships.';

export const linkedBusinessesLoader = loader({
  what: 'B2B relationship',
  inputs(workspace) {
    const { workspaceMode, activeTab } = frame.of(workspace);
    return workspaceMode === 'business' && [activeTab === 'clients', activeTab === 'sublet'];
  },
  load: loadLinkedBusinesses,
  take: (workspace, loaded) => linkedBusinesses.change(workspace, { ...loaded, b2bStatusText: '' }),
  // The server gives notice of what the other business does.
  watch: ({ me }) => ({ brovik_sublet_notifications: `recipient_business_uid=eq.${me}` }),
  failure,
  onFailure(workspace, error) {
    const { message } = failureOf(error, failure);
    linkedBusinesses.change(workspace, { b2bStatusText: message });
  },
});
