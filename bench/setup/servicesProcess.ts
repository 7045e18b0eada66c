import { startEmptyServices } from '@/e2e/services';

/** What `startServices` runs: it tells its address, and ends with the benchmark. */
void startEmptyServices().then(({ address }) => process.send?.(address));
process.once('disconnect', () => process.exit());
