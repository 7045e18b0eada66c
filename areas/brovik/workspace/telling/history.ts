/*
 * Builds entries for an order's timeline and reports steps to the `commander_audit_events`
 * collection. Both name the acting person through the same helper and spread `extra` last, so a
 * caller can replace any field set before it. An entry is only returned, so it is the caller who
 * has to store it, while a report is written to the server right here.
 */
import type { Fields } from '@/base/fields';
import { randomLetters } from '@/base/randomLetters';
import { sbSupabase } from '@/server/documents';
import { useAppStore } from '@/store/appStore';
import { business } from '../business/business';
import type { Workspace } from '../workspace.types';

/**
 * An empty name counts as none, as `||` passes over it: the user's own name, then the business's,
 * then the fixed one.
 */
const actorOf = (workspace: Workspace) => ({
  actorUid: workspace.me,
  actorName:
    useAppStore.getState().user?.name || business.of(workspace).businessName || 'Orvanta User',
});

export interface BrovikTimelineEntry extends Fields {
  id: string;
  type: string;
  title: string;
  message: string;
  /** In milliseconds. */
  createdAt: number;
}

/** For the end of an order's timeline. `extra` may replace any of the usual fields. */
export const buildTimelineEntry = (
  workspace: Workspace,
  type: string,
  title: string,
  extra: Fields = {},
): BrovikTimelineEntry => ({
  id: `TL-${Date.now()}-${randomLetters(5)}`,
  type,
  title,
  message: title,
  ...actorOf(workspace),
  module: 'brovik_manager',
  source: 'business',
  createdAt: Date.now(),
  ...extra,
});

/** Reports a step to the staff's console. Never fails. */
export async function sendCommandCenterAuditEvent(
  workspace: Workspace,
  eventType: string,
  title: string,
  extra: Fields = {},
): Promise<void> {
  const now = Date.now();
  const { businessName, tailorId, businessPhone } = business.of(workspace);
  try {
    await sbSupabase()
      .collection('commander_audit_events')
      .add({
        module: 'brovik_manager',
        eventType,
        title,
        businessName,
        tailorId,
        businessPhone,
        ...actorOf(workspace),
        source: 'brovik_manager_native',
        createdAt: now,
        updatedAt: now,
        ...extra,
      });
  } catch (error) {
    // A write that rejects ends here as a warning, so the step it tells of goes on.
    console.warn('[BrovikManagerNative] sendCommandCenterAuditEvent failed', error);
  }
}
