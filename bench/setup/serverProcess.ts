import { startEmptyServer } from '@/e2e/server';

/** What `startServer` runs: it tells its address, and ends with the benchmark. */
void startEmptyServer().then(({ address }) => process.send?.(address));
process.once('disconnect', () => process.exit());
