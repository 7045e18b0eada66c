/*
 * Offers one row for each kind of sample, with a button that runs its function. The titles in the
 * table of samples tie it together: they are shown, serve as keys and pick the function when
 * `fill` is called.
 */
import type { Backend, DevPanel } from '../area';
import { addGovernance } from './samples/governance';
import { addLogins } from './samples/logins';
import { addVerifications, addWithdrawals } from './samples/wallets';

/** Each fills a queue of the staff's console with a few believable cases. */
const samples: Record<string, (backend: Backend) => Promise<unknown>> = {
  'Staff logins': addLogins,
  Verifications: addVerifications,
  Withdrawals: addWithdrawals,
  Governance: addGovernance,
};

export const samplesPanel: DevPanel = {
  id: 'console',
  title: "The staff's console",
  hint: 'Here you give the staff something to do.',
  // Built from the same table that `fill` looks titles up in, so a new entry there needs nothing
  // here. A title that isn't in it does nothing.
  rows: async () =>
    Object.keys(samples).map((title) => ({
      key: title,
      title,
      actions: { fill: 'Add a few cases' },
    })),
  actions: { fill: async (backend, title) => samples[title]?.(backend) },
};
