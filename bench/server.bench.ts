import { fork } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';

import { startOwnServer } from '@/backend/testing/ownServer';
import type { Row, Rows } from './measure';

export const rows: Rows = async () => {
  const { address, database, stop } = await startOwnServer();
  // In a process of its own, with the compilers that phones go without.
  const phones = fork(join(__dirname, 'setup/chattingPhones.ts'), [database], {
    execArgv: ['--import', 'tsx'],
    env: { ...process.env, TEST_SERVER_ADDRESS: address },
  });
  const [measured] = (await once(phones, 'message')) as [Row[]];
  stop();
  return measured;
};
