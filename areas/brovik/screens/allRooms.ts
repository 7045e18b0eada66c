import { clientsScreens } from '../clients/screens';
import { garmentsScreens } from '../garments/screens';
import { moneyScreens } from '../money/screens';
import { ordersScreens } from '../orders/screens';
import { partnersScreens } from '../partners/screens';
import { policiesScreens } from '../policies/screens';
import { proofScreens } from '../proof/screens';
import { requestsScreens } from '../requests/screens';
import { showcaseScreens } from '../showcase/screens';
import { tryOnScreens } from '../tryOn/screens';
import { workshopScreens } from '../workshop/screens';
import { workspaceScreens } from '../workspace/screens';

/** Sections and rows of several rooms show in this order. */
export const roomScreens = [
  workspaceScreens,
  policiesScreens,
  clientsScreens,
  garmentsScreens,
  requestsScreens,
  ordersScreens,
  moneyScreens,
  proofScreens,
  showcaseScreens,
  partnersScreens,
  workshopScreens,
  tryOnScreens,
];
