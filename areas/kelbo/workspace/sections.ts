/*
 * Describes how the workspace gets its records: which list each named section fills, in which
 * areas it belongs, and which request loads it. A section's `load` takes the acting context and
 * resolves to a partial `WorkspaceLists`, to be merged into lists that start out as `emptyLists`.
 * With a context the request runs as an action in that capacity, without one as a plain request.
 * The section names also identify failed loads, from which `isMissingSomething` tells whether a
 * page is incomplete.
 */
import type { ApiPath } from '@/contract/api';
import {
  type KelboBusiness,
  type KelboOpportunity,
  type KelboRelationship,
  myRelationships,
  openOpportunities,
  publicBusinesses,
  relationshipList,
} from '@/contract/kelbo/businesses';
import {
  enquiryInbox,
  enquirySent,
  type KelboEnquiry,
  receivedEnquiries,
  sentEnquiries,
} from '@/contract/kelbo/enquiries';
import { type KelboOwnedBusiness, myBusinesses } from '@/contract/kelbo/ownBusinesses';
import type { KelboActingContext, KelboAction } from '@/contract/kelbo/paths';
import {
  type KelboWork,
  purchasedWork,
  soldWork,
  workPurchases,
  workSales,
} from '@/contract/kelbo/work';
import { actInKelboCapacity, kelboRequest } from '../service/kelboService';
import type { KelboArea, KelboRoute } from './routes';

export interface WorkspaceLists {
  /** Its first page. */
  directory: readonly KelboBusiness[];
  /** How many are in the whole directory. */
  directoryCount: number;
  /** With those that the office hasn't accepted yet. */
  ownBusinesses: readonly KelboOwnedBusiness[];
  opportunities: readonly KelboOpportunity[];
  /**
   * The one list that belongs to both areas.
   */
  relationships: readonly KelboRelationship[];
  purchases: readonly KelboWork[];
  sales: readonly KelboWork[];
  sent: readonly KelboEnquiry[];
  received: readonly KelboEnquiry[];
}

/** The lists that depend on the capacity in which somebody acts. */
export const noCapacityLists = {
  relationships: [],
  purchases: [],
  sales: [],
  sent: [],
  received: [],
};

export const emptyLists: WorkspaceLists = {
  directory: [],
  directoryCount: 0,
  ownBusinesses: [],
  opportunities: [],
  ...noCapacityLists,
};

type Acting = KelboActingContext | undefined;

const none = {};

/** Loads the records of the capacity in which somebody acts, or all of theirs without one. */
const byCapacity =
  <Reply>(path: ApiPath<object, Reply>, action: KelboAction<object, Reply>) =>
  (acting: Acting) =>
    acting ? actInKelboCapacity(acting, action) : kelboRequest(path, none);

/**
 * Ties a list's name to a loader of the same type, so that a request for one list can't be entered
 * under another. `directoryCount` is excluded because it is a number that arrives along with the
 * directory.
 */
const section = <Field extends Exclude<keyof WorkspaceLists, 'directoryCount'>>(
  list: Field,
  areas: readonly KelboArea[],
  load: (acting: Acting) => Promise<WorkspaceLists[Field]>,
) => ({
  list,
  areas,
  // The cast is needed because TypeScript doesn't keep the link between a computed key and its
  // value's type.
  load: async (acting: Acting) => ({ [list]: await load(acting) }) as Partial<WorkspaceLists>,
});

/** What the workspace loads, in this order. The names are those of `failures`. */
export const sections = {
  Discover: {
    ...section('directory', ['bn'], async () => []),
    // Replaces the `load` that the spread brought in, because one reply fills two fields here. It
    // has to stay below the spread, or the empty placeholder would win.
    async load(): Promise<Partial<WorkspaceLists>> {
      const { businesses, count } = await kelboRequest(publicBusinesses, none);
      return { directory: businesses, directoryCount: count };
    },
  },
  'Business Profile': section('ownBusinesses', ['bn'], () => kelboRequest(myBusinesses, none)),
  Opportunities: section('opportunities', ['bn'], () => kelboRequest(openOpportunities, none)),
  Work: section('purchases', ['cr'], byCapacity(purchasedWork, workPurchases)),
  'Sales Work': section('sales', ['cr'], byCapacity(soldWork, workSales)),
  'Outgoing Enquiries': section('sent', ['cr'], byCapacity(sentEnquiries, enquirySent)),
  'Incoming Enquiries': section('received', ['cr'], byCapacity(receivedEnquiries, enquiryInbox)),
  Networks: section('relationships', ['bn', 'cr'], byCapacity(myRelationships, relationshipList)),
};

export type SectionName = keyof typeof sections;

/**
 * `Object.keys` returns these names in the order in which they are written above, so moving an
 * entry changes this order too.
 */
export const sectionNames = Object.keys(sections) as SectionName[];

/**
 * Only pages whose sections differ from their own name need an entry. An empty list means that no
 * failure matters to the page.
 */
const concerned: Partial<Record<string, SectionName[]>> = {
  'cr Home': ['Work', 'Outgoing Enquiries', 'Incoming Enquiries', 'Sales Work', 'Networks'],
  'bn Home': [],
  'bn Settings': [],
  'cr Settings': [],
  'cr Enquiries': ['Outgoing Enquiries', 'Incoming Enquiries'],
  'cr Relations': ['Networks'],
  'cr Work': ['Work', 'Sales Work'],
  'cr Records': ['Work', 'Sales Work'],
  'bn Marketplace': ['Discover'],
};

/** Whether a destination lacks something that could not be loaded. */
export function isMissingSomething(
  { area, destination }: KelboRoute,
  failures: readonly SectionName[],
): boolean {
  // 'bn Discover' has no entry, so it depends on the section 'Discover'. 'bn Home' has an empty
  // one, which `??` keeps, so nothing is ever missing there.
  const names = concerned[`${area} ${destination}`] ?? [destination];
  return failures.some((name) => (names as readonly string[]).includes(name));
}
