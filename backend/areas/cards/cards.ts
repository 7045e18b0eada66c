/*
 * Passes the same answer and backend to the card routes and the sharing routes.
 */
import type { Area } from '../area';
import { answerCards } from './routes';
import { answerSharing } from './sharingRoutes';

export const cards: Area = {
  answerPaths(answer, backend) {
    answerCards(answer, backend);
    answerSharing(answer, backend);
  },
};
