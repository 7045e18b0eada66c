import { dealsScreens } from '../deals/screens';
import { networkScreens } from '../network/screens';
import { registrationScreens } from '../registration/screens';
import { workspaceScreens } from '../workspace/screens';

/** Sections of several rooms show in this order. */
export const roomScreens = [workspaceScreens, networkScreens, registrationScreens, dealsScreens];
