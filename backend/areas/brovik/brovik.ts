/*
 * Gathers the brovik area in one object for whoever takes an Area: a function that passes the same
 * answer and backend on to six route modules, one after another, and the list of its four panels.
 */
import type { Area } from '../area';
import { answerProduction } from './orders/productionRoutes';
import { subletsPanel } from './partners/subletsPanel';
import { policiesPanel } from './policies/policiesPanel';
import { casesPanel } from './proof/casesPanel';
import { answerRecords } from './records/recordRoutes';
import { answerCatalogMedia } from './showcase/catalogMedia';
import { answerTryOn } from './tryOn/looks';
import { tryOnPanel } from './tryOn/tryOnPanel';
import { answerStock } from './workshop/stockRoutes';
import { answerPushes } from './workspace/pushes';

export const brovik: Area = {
  // None of the six calls is awaited or has its result looked at. A route module that is imported
  // but not called here gets neither argument.
  answerPaths(answer, backend) {
    answerPushes(answer, backend);
    answerCatalogMedia(answer, backend);
    answerRecords(answer, backend);
    answerProduction(answer, backend);
    answerTryOn(answer, backend);
    answerStock(answer, backend);
  },
  panels: [policiesPanel, casesPanel, subletsPanel, tryOnPanel],
};
