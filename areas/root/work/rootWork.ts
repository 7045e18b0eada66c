import { accountKeyMigration, legacyMigrationFlag } from './accountKeyWork';
import { automaticBackup, stateMappingSync } from './backupWork';
import {
  createFullScreenCallPrompt,
  deviceKeyRegistration,
  groupRecovery,
  incomingCallKeepAwake,
} from './deviceWork';
import {
  admissionMirror,
  agreementRead,
  alertBridge,
  hydrationWatch,
  launchScreenDismissal,
  navigationReadiness,
  networkWatch,
  recoveryEnd,
  recoveryRequest,
} from './gateWork';
import { outbox } from './outboxWork';
import {
  acceptedContactRequests,
  contactIdentitySync,
  presenceHeartbeat,
  relationshipEvents,
  terminatedContent,
} from './peopleWork';
import { createPushWork } from './pushWork';
import { createRouteWork, inboxClearing } from './routeWork';
import {
  developmentSessionRefresh,
  expiryRevalidation,
  sessionValidation,
  validationRetry,
} from './sessionWork';
import { createTelemetryWork } from './telemetryWork';
import type { WorkItem } from './workItem';

/** What the app does by itself, in starting order: later work depends on earlier. */
export function createRootWork(): WorkItem[] {
  const telemetry = createTelemetryWork();
  const routes = createRouteWork();
  const pushes = createPushWork();
  return [
    agreementRead,
    networkWatch,
    admissionMirror,
    recoveryRequest,
    contactIdentitySync,
    hydrationWatch,
    navigationReadiness,
    alertBridge,
    telemetry.diagnosticsDelivery,
    telemetry.errorReporting,
    telemetry.usageSession,
    telemetry.usageArea,
    presenceHeartbeat,
    inboxClearing,
    routes.lastRouteMemory,
    sessionValidation,
    developmentSessionRefresh,
    expiryRevalidation,
    incomingCallKeepAwake,
    pushes.notificationChannels,
    deviceKeyRegistration,
    groupRecovery,
    outbox,
    createFullScreenCallPrompt(),
    stateMappingSync,
    automaticBackup,
    acceptedContactRequests,
    relationshipEvents,
    terminatedContent,
    pushes.pushTokenRegistration,
    pushes.launchIntents,
    pushes.chatActionLinks,
    pushes.incomingCallLinks,
    pushes.pushesAndTaps,
    legacyMigrationFlag,
    accountKeyMigration,
    recoveryEnd,
    routes.routeGuard,
    routes.cardResumeClearing,
    validationRetry,
    launchScreenDismissal,
  ];
}
