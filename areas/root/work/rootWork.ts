/*
 * Gathers the work of all areas into the one ordered list that the app runs. Most items are
 * constants from their areas, while telemetry, routes and pushes come from factories, because
 * their items share state with each other. The list only describes the work; nothing in it is
 * started here.
 */
import { accountKeyMigration, legacyMigrationFlag, unsentSignOuts } from '@/areas/account/appWork';
import type { WorkItem } from '@/areas/account/work/workItem';
import {
  calls,
  createFullScreenCallPrompt,
  incomingCallKeepAwake,
  incomingCallReceiver,
  incomingCalls,
  incomingRingtone,
  keptCallEnds,
  terminatedCallHistory,
} from '@/areas/calls/appWork';
import { deviceKeyRegistration, keySharing, outbox, revisions } from '@/areas/chat/appWork';
import {
  chatsReadElsewhere,
  contactIdentitySync,
  terminatedContent,
} from '@/areas/conversations/appWork';
import { groupRecovery } from '@/areas/groups/appWork';
import { createPushWork } from '@/areas/notifications/appWork';
import {
  acceptedContactRequests,
  presenceHeartbeat,
  relationshipEvents,
} from '@/areas/people/appWork';
import { automaticBackup, stateMappingSync } from '@/areas/settings/appWork';
import { createTelemetryWork } from '@/areas/telemetry/appWork';
import { fileHandOver } from '@/platform/media/fileHandOver';
import { alertBridge, launchScreenDismissal } from './gateWork';
import { createRouteWork, inboxClearing } from './routeWork';

/** Other apps have read by now what was shared with them. */
const sharedFileClearing: WorkItem = {
  // An empty list holds nothing that could change, so no later update gives a reason to run this
  // again.
  inputs: () => [],
  start: () => fileHandOver.forgetShared(),
};

/** What the app does by itself, in starting order: later work depends on earlier. */
export function createRootWork(): WorkItem[] {
  // Each call of this function makes fresh state, such as a new landing and a new flag for the
  // call prompt. With a second list, the person could be sent to the last route or asked about
  // calls twice.
  const telemetry = createTelemetryWork();
  const routes = createRouteWork();
  // Routes must exist before pushes: whenLanded lets push work wait until the last route has been
  // restored, which would otherwise replace a page opened from a notification.
  const pushes = createPushWork(routes.whenLanded);
  return [
    contactIdentitySync,
    alertBridge,
    telemetry.diagnosticsDelivery,
    telemetry.errorReporting,
    telemetry.usageSession,
    telemetry.usageArea,
    presenceHeartbeat,
    inboxClearing,
    routes.lastRouteMemory,
    calls,
    incomingCallReceiver,
    keptCallEnds,
    incomingCalls,
    incomingRingtone,
    terminatedCallHistory,
    incomingCallKeepAwake,
    pushes.notificationChannels,
    deviceKeyRegistration,
    keySharing,
    groupRecovery,
    outbox,
    revisions,
    createFullScreenCallPrompt(),
    stateMappingSync,
    automaticBackup,
    acceptedContactRequests,
    relationshipEvents,
    terminatedContent,
    chatsReadElsewhere,
    pushes.pushTokenRegistration,
    pushes.launchIntents,
    pushes.chatActionLinks,
    pushes.incomingCallLinks,
    pushes.foregroundPushes,
    legacyMigrationFlag,
    accountKeyMigration,
    unsentSignOuts,
    routes.routeGuard,
    pushes.taps,
    routes.pageOfLink,
    routes.cardResumeClearing,
    launchScreenDismissal,
    sharedFileClearing,
  ];
}
