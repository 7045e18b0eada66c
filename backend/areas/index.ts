import { account } from './account/account';
import type { Area } from './area';
import { biography } from './biography/biography';
import { brovik } from './brovik/brovik';
import { calls } from './calls/calls';
import { cards } from './cards/cards';
import { staffConsole } from './console/console';
import { kelbo } from './kelbo/kelbo';
import { messages } from './messages/messages';
import { modules } from './modules/modules';
import { notifications } from './notifications/notifications';
import { people } from './people/people';
import { root } from './root/root';
import { settings } from './settings/settings';
import { telemetry } from './telemetry/telemetry';
import { verification } from './verification/verification';
import { wallet } from './wallet/wallet';

/** The areas with routes or panels. Areas with only `.sql` files aren't listed. */
export const areas: Area[] = [
  account,
  people,
  messages,
  calls,
  modules,
  telemetry,
  verification,
  biography,
  cards,
  settings,
  wallet,
  brovik,
  kelbo,
  staffConsole,
  notifications,
  root,
];
