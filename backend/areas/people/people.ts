/*
 * Sets up the routes for relationships, contact requests and returning people on one shared
 * backend, and offers the developer panel for people.
 */
import type { Area } from '../area';
import { peoplePanel } from './peoplePanel';
import { answerRelationships } from './relationshipRoutes';
import { answerRequests } from './requestRoutes';
import { answerReturns } from './returnRoutes';

export const people: Area = {
  answerPaths(answer, backend) {
    answerRelationships(answer, backend);
    answerRequests(answer, backend);
    answerReturns(answer, backend);
  },

  panels: [peoplePanel],
};
