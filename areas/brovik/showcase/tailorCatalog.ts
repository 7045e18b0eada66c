import { PlainFailure } from '@/base/failure';
import { numberOf } from '@/base/fields';
import {
  type BrovikJobRating,
  listPublicBrovikJobRatingsForBusiness,
} from '../records/proof/ratings';
import {
  type BrovikCatalogItem,
  listClientVisibleBrovikCatalog,
} from '../records/showcase/catalogue';
import { slice } from '../workspace/slices';

/** A finished work, with what the client of its order has said of it. */
export interface RatedWork {
  work: BrovikCatalogItem;
  rating?: BrovikJobRating;
}

export interface TailorCatalog {
  works: RatedWork[];
  /** Of all rated orders, also of those that aren't shown. */
  ratingCount: number;
  /** 0 without ratings. */
  averageRating: number;
}

/** What a client looks at of the tailor whose catalogue is open, also between visits of other tabs. */
export const tailorWorks = slice('tailorWorks', () => ({
  /** Null until it has loaded. */
  catalog: null as TailorCatalog | null,
  openedId: '',
  search: '',
}));

const isCounted = ({ verifiedJob, status, overallRating }: BrovikJobRating) =>
  verifiedJob !== false && status !== 'hidden' && overallRating >= 1;

export async function loadTailorCatalog(businessUid: string): Promise<TailorCatalog> {
  if (!businessUid) throw new PlainFailure('Unable to load this tailor Catalog.');
  const [works, ratings] = await Promise.all([
    listClientVisibleBrovikCatalog(businessUid),
    listPublicBrovikJobRatingsForBusiness(businessUid),
  ]);
  const counted = ratings.filter(isCounted);
  const byOrder = new Map(counted.map((rating) => [rating.orderId, rating]));
  const sum = counted.reduce((total, { overallRating }) => total + numberOf(overallRating), 0);
  return {
    works: works.map((work) => ({ work, rating: byOrder.get(work.relatedOrderId) })),
    ratingCount: counted.length,
    averageRating: counted.length ? sum / counted.length : 0,
  };
}
