/*
 * Holds what staff have chosen in the audit viewer, and decides which entries match it. The filter
 * and the search go into an export request, and the retention into a policy. Both are sent through
 * `runGovernanceAction`, with a record made up here in place of a row from a list.
 */
import { createStore } from 'zustand/vanilla';

import { textOf } from '@/base/fields';
import { pageState } from '@/store/pageState';
import type { ConsolePage } from '../consolePage';
import type { DocumentRow } from '../liveList';
import { runGovernanceAction } from './governanceActions';

export const auditFilters = [
  'all',
  'cofra',
  'verification',
  'workflow',
  'case',
  'investigation',
  'export',
  'notification',
] as const;

export const retentions = ['30_days', '90_days', '180_days', '365_days', 'indefinite'] as const;

interface AuditViewer {
  filter: (typeof auditFilters)[number];
  search: string;
  retention: (typeof retentions)[number];
}

export const auditViewer = pageState(() =>
  createStore<AuditViewer>(() => ({ filter: 'all', search: '', retention: '90_days' })),
);

const searchedFields = [
  'action',
  'module',
  'targetType',
  'targetId',
  'summary',
  'commanderName',
  'actorUid',
  'commanderUid',
];

/** Both look anywhere in the entry, so "case" also finds a showcase. */
export function matchesAudit(
  entry: DocumentRow,
  { filter, search }: Pick<AuditViewer, 'filter' | 'search'>,
): boolean {
  // The fields become one lower-case text, so a search can also span two neighbours:
  // 'role_assigned governance' matches an action followed by its module.
  const text = searchedFields
    .map((field) => textOf(entry[field]))
    .join(' ')
    .toLowerCase();
  return (filter === 'all' || text.includes(filter)) && text.includes(search.trim().toLowerCase());
}

export function requestMobileAuditExport(page: ConsolePage): Promise<void> {
  const { filter, search } = auditViewer(page).getState();
  // The id becomes the `reportType` of the new request and the `targetId` of its audit entry.
  const report = { id: 'mobile_durvane_audit', filter, search };
  return runGovernanceAction(page, 'requestMobileAuditExport', report);
}

export function saveMobileAuditRetentionPolicy(page: ConsolePage): Promise<void> {
  const { retention } = auditViewer(page).getState();
  // The id names the document in `wallet_policies`, so each save updates the same one.
  const policy = { id: 'mobile_audit_retention', retention };
  return runGovernanceAction(page, 'saveMobileAuditRetentionPolicy', policy);
}
