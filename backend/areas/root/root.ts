import type { Area } from '../area';
import { forgetOld, retentionPanel } from './retention';

const hour = 3_600_000;

/** What the server does by itself. */
export const root: Area = {
  answerPaths(_answer, backend) {
    setInterval(() => void forgetOld(backend), hour).unref();
  },
  panels: [retentionPanel],
};
