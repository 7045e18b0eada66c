import { startEmptyServices } from '@/e2e/services';

/** Runs beside a benchmark, so that the phones' time is not the services'. */
void startEmptyServices().then(({ address }) => process.send?.(address));
process.once('disconnect', () => process.exit());
