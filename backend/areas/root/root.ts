import type { Area } from '../area';
import { forgetOld, retentionPanel } from './retention';

const hour = 3_600_000;

/** What the server does by itself. */
export const root: Area = {
  answerPaths(_answer, backend) {
    const run = () =>
      forgetOld(backend).catch((error) => console.warn('[Retention] old rows stay', error));
    setInterval(() => void run(), hour).unref();
  },
  panels: [retentionPanel],
};
