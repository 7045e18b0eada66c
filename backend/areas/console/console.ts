/*
 * Joins the console's answers on users and on the catalogue policy with its developer panel into
 * one area.
 */
import type { Area } from '../area';
import { answerCatalogPolicy } from './catalogPolicy';
import { samplesPanel } from './samplesPanel';
import { answerUserLookup } from './userRoutes';

export const staffConsole: Area = {
  answerPaths(answer, backend) {
    answerUserLookup(answer, backend);
    answerCatalogPolicy(answer, backend);
  },
  panels: [samplesPanel],
};
