/*
 * Shows an empty state in place of a tab's content, with the tab's icon, its label and a sentence
 * on its purpose. The mode and the tab come from the frame, and one key finds both the tab's entry
 * and the sentence, so the two can't disagree.
 */
import { EmptyState } from '@/ui/EmptyState';
import type { IconName } from '@/ui/Icon';
import { frame } from '../frame';
import { type BrovikTabKey, shownTabOf, tabsOf } from '../tabs';
import { useSlice } from './useWorkspace';
import { WorkspacePage } from './WorkspacePage';

/** What a tab is for, until its room has a screen. */
const purposes: Partial<Record<BrovikTabKey, string>> = {
  dashboard: 'What needs you today will stand here.',
  clients: 'Your clients and colleagues, with their measurements.',
  businessOrders: 'Jobs from request to delivery.',
  funds: 'What clients have paid, and when you can withdraw it.',
  sublet: 'Work that you give to other tailors, or take over.',
  invoices: 'Proforma invoices, official ones and receipts.',
  catalog: 'Your finished works.',
  marketplace: 'Garments that are ready to wear.',
  reports: 'What came in, and what is still open.',
  profile: 'Your business, and how it works.',
  notifications: 'What waits for your answer.',
  production: 'Where each job stands.',
  measurements: 'The measurements that tailors need.',
  findTailor: 'Find a tailor by the shop ID on a card.',
  requests: 'Ask a tailor for a garment.',
  myOrders: 'What tailors make for you.',
  clientInvoices: 'What you were asked to pay, and your receipts.',
};

export function FirstScreen() {
  const mode = useSlice(frame, (now) => now.workspaceMode);
  const key = useSlice(frame, (now) => shownTabOf(now.workspaceMode, now.activeTab));
  // A key that the mode's tabs don't have leaves this undefined. Then the icon is cut-outline and
  // the title Brovik Manager, while the note still goes by the key. A key without a purpose gives
  // no note.
  const tab = tabsOf(mode).find((each) => each.key === key);
  return (
    <WorkspacePage>
      <EmptyState
        icon={`${tab?.icon ?? 'cut'}-outline` as IconName}
        title={tab?.label ?? 'Brovik Manager'}
        note={purposes[key]}
      />
    </WorkspacePage>
  );
}
