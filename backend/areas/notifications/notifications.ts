/*
 * Starts following waiting pushes when the answers are set up, adding none.
 */
import type { Area } from '../area';
import { followWaitingPushes } from './waitingPushes';

export const notifications: Area = {
  answerPaths: (_answer, backend) => followWaitingPushes(backend),
};
