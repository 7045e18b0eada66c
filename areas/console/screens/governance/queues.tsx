/*
 * Builds the five governance queues from descriptions: which list to show, how a row turns into
 * text, and which actions its buttons run. queueOf turns each description into a component that
 * draws a Queue, leaves out buttons the user's roles don't allow, and hands a pressed row to
 * runGovernanceAction. The small helpers fill in words for fields a row lacks, so no line stays
 * blank.
 */
import { firstText } from '@/base/fields';
import { inTitle } from '@/base/inWords';
import { useAppStore } from '@/store/appStore';
import {
  type GovernanceActionName,
  rolesFor,
  runGovernanceAction,
} from '../../governance/governanceActions';
import {
  cases,
  exportRequests,
  investigations,
  notices,
  workflows,
} from '../../governance/governanceLists';
import type { DocumentRow, LiveList } from '../../liveList';
import { hasRole } from '../../roles';
import { Queue } from '../pieces/Queue';
import { useConsole } from '../useConsole';

/**
 * What sets one queue apart from another. Everything else, such as the role check and the limit of
 * 8, is shared in queueOf.
 */
interface GovernanceQueue {
  title: string;
  list: LiveList<DocumentRow>;
  /**
   * Taken from the props of Queue, so the two types can't drift apart.
   */
  empty: Parameters<typeof Queue>[0]['empty'];
  /** The lines of an entry. */
  describe: (row: DocumentRow) => [title: string, state: string, detail: string];
  /**
   * The action name does double duty: it selects the roles that see the button and the work done
   * on a press.
   */
  buttons: [label: string, action: GovernanceActionName][];
}

/**
 * Called once per queue as the module loads, which gives each component a lasting identity.
 * Calling it during a render would make a new component type each time, and React would mount the
 * queue afresh. The inner function may share its name with the interface because types and values
 * have separate namespaces.
 */
const queueOf = ({ title, list, empty, describe, buttons }: GovernanceQueue) =>
  function GovernanceQueue() {
    const page = useConsole();
    const user = useAppStore((state) => state.user);
    // May end up empty, in which case the rows are still listed but have no actions.
    const own = buttons.filter(([, action]) => hasRole(user, rolesFor(action)));
    return (
      <Queue
        title={title}
        list={list}
        max={8}
        empty={empty}
        describe={(row) => {
          // The first text becomes the title and the rest the notes, so the order inside each
          // describe tuple matters.
          const [name, ...notes] = describe(row);
          return {
            title: name,
            notes,
            buttons: own.map(([label, action]) => ({
              label,
              onPress: () => void runGovernanceAction(page, action, row),
            })),
          };
        }}
      />
    );
  };

/**
 * The initial word stands for rows without a status: no status with "queued" gives "QUEUED". Only
 * the case changes, so "in_review" shows as "IN_REVIEW".
 */
const statusOf = (row: DocumentRow, initial: string) =>
  (firstText(row, 'status') || initial).toUpperCase();

const requesterOf = (row: DocumentRow) =>
  firstText(row, 'requestedByName', 'requestedByUid') || 'Unknown commander';

export const NoticeQueue = queueOf({
  title: 'Mobile Governance Notifications',
  list: notices,
  empty: {
    icon: 'megaphone-outline',
    title: 'No governance notice',
    note: 'Durvane governance notices will appear here.',
  },
  describe: (row) => [
    firstText(row, 'title') || 'Governance Notice',
    `${inTitle(firstText(row, 'audience') || 'commanders')} · ${statusOf(row, 'sent')}`,
    firstText(row, 'message') || 'No message',
  ],
  buttons: [['ARCHIVE', 'archiveMobileNotification']],
});

export const ExportQueue = queueOf({
  title: 'Mobile Export Queue',
  list: exportRequests,
  empty: {
    icon: 'download-outline',
    title: 'No export request',
    note: 'Durvane export requests will appear here.',
  },
  describe: (row) => [
    firstText(row, 'reportType') || 'Export Request',
    `${inTitle(firstText(row, 'period') || 'period')} · ${statusOf(row, 'queued')}`,
    requesterOf(row),
  ],
  buttons: [['COMPLETE', 'completeMobileExport']],
});

export const InvestigationQueue = queueOf({
  title: 'Mobile Investigation Queue',
  list: investigations,
  empty: {
    icon: 'search-outline',
    title: 'No investigation',
    note: 'Durvane investigations will appear here.',
  },
  // The type backs up a missing subject, so such a row shows its type both as the title and in the
  // line below.
  describe: (row) => [
    firstText(row, 'subject', 'investigationType') || 'Investigation',
    `${inTitle(firstText(row, 'investigationType') || 'investigation')} · ${statusOf(row, 'open')}`,
    firstText(row, 'target') || 'No target',
  ],
  buttons: [['RESOLVE', 'resolveMobileInvestigation']],
});

export const CaseQueue = queueOf({
  title: 'Mobile Cases Queue',
  list: cases,
  empty: {
    icon: 'briefcase-outline',
    title: 'No governance case',
    note: 'Durvane governance cases will appear here.',
  },
  // The middle line joins type, status and priority. A row with none of them still gets all three
  // parts, from "case", "open" and "medium".
  describe: (row) => [
    firstText(row, 'title', 'caseType') || 'Governance Case',
    [
      inTitle(firstText(row, 'caseType') || 'case'),
      statusOf(row, 'open'),
      inTitle(firstText(row, 'priority') || 'medium'),
    ].join(' · '),
    firstText(row, 'target') || 'No target',
  ],
  buttons: [['CLOSE CASE', 'closeMobileCase']],
});

export const WorkflowQueue = queueOf({
  title: 'Mobile Workflow Queue',
  list: workflows,
  empty: {
    icon: 'git-branch-outline',
    title: 'No workflow request',
    note: 'Durvane approval workflows will appear here.',
  },
  // The only queue here with two actions on a row. Each is checked against its own roles, so a
  // user may see just one of them.
  describe: (row) => [
    firstText(row, 'title', 'workflowType') || 'Workflow Request',
    `${inTitle(firstText(row, 'workflowType') || 'workflow')} · ${statusOf(row, 'pending')}`,
    requesterOf(row),
  ],
  buttons: [
    ['APPROVE', 'approveMobileWorkflow'],
    ['REJECT', 'rejectMobileWorkflow'],
  ],
});
