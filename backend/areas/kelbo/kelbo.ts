import type { Area } from '../area';
import { actionsOn } from './acting';
import { businessesPanel } from './businessesPanel';
import { answerCases } from './network/cases';
import { answerNetwork } from './network/directory';
import { answerEnquiries } from './network/enquiries';
import { answerOwnBusinesses } from './registration/ownBusinesses';

export const kelbo: Area = {
  answerPaths(answer, { database }) {
    const act = actionsOn(answer, database);
    answerNetwork(answer, act, database);
    answerEnquiries(answer, act, database);
    answerCases(act, database);
    answerOwnBusinesses(answer, database);
  },
  panels: [businessesPanel],
};
