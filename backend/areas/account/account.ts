/*
 * Gathers the account features into the one `Area` value exported here: the answers to API paths,
 * a page for browsers and the panels. The functions called in `answerPaths` share the same
 * `answer` and `backend`, and those for keys, numbers and devices register their own handlers
 * there, so their paths exist only once `answerPaths` has run.
 */
import type { Area } from '../area';
import { accountsPanel } from './accountsPanel';
import { answerDeletion } from './deletionRoutes';
import { answerDevices } from './deviceRoutes';
import { answerKeys } from './keyRoutes';
import { keysPanel } from './keysPanel';
import { answerNumberChange } from './numberChangeRoutes';
import { answerNumbers } from './numberRoutes';
import { portraitsPanel } from './portraitsPanel';
import { privacyPolicyPage } from './privacyPolicy';
import { answerRecovery } from './recoveryRoutes';
import { answerSessions } from './renewalRoutes';
import { staffPanel } from './staffPanel';
import { telephonePanel } from './telephonePanel';
import { answerUpgrades } from './upgradeRoutes';

export const account: Area = {
  answerPaths(answer, backend) {
    answerNumbers(answer, backend);
    answerNumberChange(answer, backend);
    answerKeys(answer, backend);
    answerRecovery(answer, backend);
    answerUpgrades(answer, backend);
    answerDevices(answer, backend);
    answerDeletion(answer, backend);
    answerSessions(answer, backend);
  },

  // A page for browsers.
  addRoutes(router) {
    // A plain GET outside the `answer` handlers: it sends ready HTML.
    router.get('/push/privacy-policy', (context) => context.html(privacyPolicyPage));
  },

  // The telephone comes first: nobody signs in without it.
  panels: [telephonePanel, accountsPanel, keysPanel, staffPanel, portraitsPanel],
};
