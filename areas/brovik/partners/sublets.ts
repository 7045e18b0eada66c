import type { BrovikOrder } from '../records/work/orders';
import { type BrovikSublet, listSubletsForBusiness } from '../records/work/sublets';
import { isBusiness } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import { newestNotice, subletNotices } from './subletNotices';

/** Work that the business has given to others, or taken over from them. */
export const sublets = slice('sublets', () => ({ sublets: [] as BrovikSublet[] }), ['sublets']);

/** Work on this order. Some of it names the order by its serial number alone. */
export const childSubletsOf = (
  all: readonly BrovikSublet[],
  { id, serialNo, businessUid }: Pick<BrovikOrder, 'id' | 'serialNo' | 'businessUid'>,
): BrovikSublet[] =>
  all.filter(
    ({ parentOrderId, parentOrderSerial, originBusinessUid }) =>
      parentOrderId === id ||
      // Another business may have an order of the same number.
      (serialNo !== '' && parentOrderSerial === serialNo && originBusinessUid === businessUid),
  );

/** Whether the order must still wait for it. */
export const awaitsReturn = ({ status }: BrovikSublet): boolean =>
  !['approved', 'completed', 'cancelled', 'disputed'].includes(status);

export const subletsLoader = loader({
  what: 'authoritative Sublet',
  inputs: (workspace) => isBusiness(workspace) && [newestNotice(subletNotices.of(workspace))],
  load: ({ me }) => listSubletsForBusiness(me),
  take: (workspace, loaded) => sublets.change(workspace, { sublets: loaded }),
  failure: 'Your Sublets could not be loaded.',
});
