import { accounts } from './accounts/accounts';
import { activity } from './activity/activity';
import type { Area } from './area';
import { features } from './features/features';
import { groups } from './groups/groups';
import { messaging } from './messaging/messaging';
import { people } from './people/people';
import { signIn } from './signIn/signIn';
import { verification } from './verification/verification';

/** An area comes after those whose tables it refers to. */
export const areas: Area[] = [
  accounts,
  signIn,
  verification,
  people,
  messaging,
  groups,
  features,
  activity,
];
