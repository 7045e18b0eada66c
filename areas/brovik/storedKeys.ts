import type { Fields } from '@/base/fields';
import { storedFolder, storedJson } from '@/base/storage/storedKey';

/** What the tailoring workspace shows without a network: one entry for each person and slice. */
export const workspaceSnapshotKey = storedJson<Fields>(
  'orvanta_brovik_manager_native_v1:',
  'account',
);

/** Pictures that the other side has sent with requests and orders. */
export const relayMediaFolder = storedFolder('Orvanta/brovik-manager/relay-media', 'account');

/** Photos of clients who have no account, and so no picture on the server. */
export const clientPhotoFolder = storedFolder('Orvanta/brovik-manager/client-photos', 'account');

/** Pictures of looks on their way to the server or a tailor. */
export const lookFolder = storedFolder('Orvanta/brovik-manager/looks', 'account');

/** Stock lists that this phone had before the business's phones shared one. Nobody reads them back. */
export const formerStockKey = storedJson<unknown[]>('orvanta_bm_inventory_unbound_v1', 'account');
