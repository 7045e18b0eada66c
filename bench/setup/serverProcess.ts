import { startEmptyServer } from '@/e2e/server';

/** Run by `startServer`. Sends back its address, and ends with the benchmark. */
void startEmptyServer().then(({ address }) => process.send?.(address));
process.once('disconnect', () => process.exit());
