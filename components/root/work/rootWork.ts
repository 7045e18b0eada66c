/*
 * Puts the jobs of the other modules into one list and starts none of them itself. Most are
 * constants; the three route jobs are created here on each call and take separate places in the
 * list.
 */
import { accountKeyMigration, legacyMigrationFlag } from './accountKeyWork';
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
import { acceptedContactRequests, presenceHeartbeat, relationshipEvents } from './peopleWork';
import { createRouteWork } from './routeWork';
import {
  developmentSessionRefresh,
  expiryRevalidation,
  sessionValidation,
  validationRetry,
} from './sessionWork';
import type { WorkItem } from './workItem';

/** All jobs of the app as a whole, in the order in which they run: later ones read what earlier ones did. */
export function createRootWork(): WorkItem[] {
  const { routeGuard, lastRouteMemory, cardResumeClearing } = createRouteWork();
  // The position of a job matters. The legacy flag is removed, and the remembered key check
  // forgotten, before the account-key migration looks; the end of recovery mode comes after both.
  // A new job belongs behind those whose results it reads.
  return [
    agreementRead,
    networkWatch,
    admissionMirror,
    recoveryRequest,
    hydrationWatch,
    navigationReadiness,
    alertBridge,
    presenceHeartbeat,
    lastRouteMemory,
    sessionValidation,
    developmentSessionRefresh,
    expiryRevalidation,
    acceptedContactRequests,
    relationshipEvents,
    legacyMigrationFlag,
    accountKeyMigration,
    recoveryEnd,
    routeGuard,
    cardResumeClearing,
    validationRetry,
    launchScreenDismissal,
  ];
}
