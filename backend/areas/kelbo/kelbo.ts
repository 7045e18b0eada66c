/*
 * Puts the Kelbo area together from its network, deals and registration parts. Each part registers
 * its own handlers when answerPaths runs, and the developer panels are listed beside them.
 */
import type { Area } from '../area';
import { actionsOn } from './acting';
import { businessesPanel } from './businessesPanel';
import { answerAgreements } from './deals/agreements';
import { answerBargains } from './deals/bargains';
import { answerQuotations } from './deals/quotations';
import { reviewsPanel } from './deals/reviewsPanel';
import { answerWitnesses } from './deals/witnesses';
import { answerCases } from './network/cases';
import { answerNetwork } from './network/directory';
import { answerEnquiries } from './network/enquiries';
import { answerDrafts } from './registration/drafts';
import { answerEvidence } from './registration/evidence';
import { officePanel } from './registration/officePanel';
import { answerOwnBusinesses } from './registration/ownBusinesses';
import { policyPanel } from './registration/policyPanel';
import { answerPolicyUpdates } from './registration/policyUpdates';
import { answerProfessionalProfile } from './registration/professionalProfile';

export const kelbo: Area = {
  answerPaths(answer, backend) {
    const { database } = backend;
    // One act is built from answer and the database and shared by the parts whose requests are
    // made on behalf of an actor. Parts that take answer as well also have requests that go
    // without one.
    const act = actionsOn(answer, database);
    answerNetwork(answer, act, database);
    answerEnquiries(answer, act, database);
    answerCases(act, database);
    answerOwnBusinesses(answer, database);
    answerDrafts(answer, database);
    // This part gets the whole backend, where the others get by with the database.
    answerEvidence(answer, backend);
    answerPolicyUpdates(answer, database);
    answerProfessionalProfile(answer, database);
    answerQuotations(act, database);
    answerBargains(act, database);
    answerAgreements(act, database);
    answerWitnesses(act, database);
  },
  panels: [businessesPanel, officePanel, policyPanel, reviewsPanel],
};
