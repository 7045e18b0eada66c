/*
 * Decides which page a notification or link opens, and when. The tables of the areas are merged
 * into one, keyed by push type. A payload meant for the current user gets its target from that
 * table, which is pushed at once if the session is online or the page is a tab, and otherwise
 * handed to openWhenOnline.
 */
import { type Href, router } from 'expo-router';

import { biographyTargets } from '@/areas/biography/pushTargets';
import { brovikTargets } from '@/areas/brovik/pushTargets';
import { currentCall } from '@/areas/calls/engine/call';
import { callEngine } from '@/areas/calls/phone/phoneEngine';
import { callTargets } from '@/areas/calls/pushTargets';
import { cardTargets } from '@/areas/cards/pushTargets';
import { conversationTargets } from '@/areas/conversations/pushTargets';
import { groupTargets } from '@/areas/groups/pushTargets';
import { kelboTargets, openBusinessRegistration } from '@/areas/kelbo/pushTargets';
import { peopleTargets } from '@/areas/people/pushTargets';
import { settingsTargets } from '@/areas/settings/pushTargets';
import { verificationTargets } from '@/areas/verification/pushTargets';
import { walletTargets } from '@/areas/wallet/pushTargets';
import { type Fields, fieldsOf } from '@/base/fields';
import { HOME_PATH } from '@/navigation/routePath';
import { hasOnlineAccess } from '@/server/access';
import { isForUser, type PushTargets, pushType } from '@/server/pushFields';
import { useAppStore } from '@/store/appStore';
import { openWhenOnline } from './openWhenOnline';

/**
 * If two areas list the same type, the later one here wins.
 */
const targets: PushTargets = {
  ...peopleTargets,
  ...groupTargets,
  ...conversationTargets,
  ...callTargets,
  ...walletTargets,
  ...kelboTargets,
  ...brovikTargets,
  ...biographyTargets,
  ...cardTargets,
  ...verificationTargets,
  ...settingsTargets,
};

/**
 * Finding a target can also leave entries in the inbox, so this runs once per tap and only after
 * the check of the user.
 */
function targetOf(push: Fields): Href {
  const actions = [push.action, fieldsOf(push.metadata).action];
  if (actions.includes('open_kelbo_business_registration')) return openBusinessRegistration();
  const type = pushType(push);
  // Unknown types, and targets that return nothing, lead to the home page.
  return Object.hasOwn(targets, type) ? (targets[type]?.(push) ?? HOME_PATH) : HOME_PATH;
}

/** The tabs show what the phone has. Other pages ask the server first. */
const opensOffline = (target: Href): boolean =>
  (typeof target === 'string' ? target : target.pathname).startsWith(HOME_PATH);

/** Opens the screen for a tapped notification or link, unless it is for somebody else who uses this phone. */
export function handleNotificationNavigation(payload: unknown): void {
  if (!payload || !isForUser(useAppStore.getState().user?.ovUserId ?? '', fieldsOf(payload)))
    return;
  // What opens would lie behind the screen of the call.
  if (currentCall(callEngine)) callEngine.store.setState({ isMinimised: true });
  const target = targetOf(fieldsOf(payload));
  // Offline, "/(tabs)/messages" opens at once, while "/in-app" has to wait for the session.
  if (hasOnlineAccess() || opensOffline(target)) router.push(target);
  else openWhenOnline(target);
}
