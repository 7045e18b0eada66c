/*
 * Draws the row of tabs for the current mode and passes each press on to pressTab. While the
 * business side has its invoices open, the row holds the invoice tabs in place of the mode's own,
 * in another colour.
 */
import type { IconName } from '@/ui/Icon';
import { ModuleTabs } from '@/ui/modules/ModuleTabs';
import { frame, pressTab } from '../frame';
import { invoiceTabs, tabsOf } from '../tabs';
import { useSlice, useWorkspace } from './useWorkspace';

export function TabBar() {
  const workspace = useWorkspace();
  const mode = useSlice(frame, (now) => now.workspaceMode);
  const activeTab = useSlice(frame, (now) => now.activeTab);
  // Both conditions count: the individual side keeps its own tabs whatever is active.
  const isInvoiceBar = mode === 'business' && activeTab === 'invoices';
  const tabs = isInvoiceBar ? invoiceTabs : tabsOf(mode);
  return (
    <ModuleTabs
      // The two bars scroll apart from each other.
      key={String(isInvoiceBar)}
      tabs={tabs.map(({ key, label, icon }) => ({
        value: key,
        label,
        icon: `${icon}-outline` as IconName,
        openIcon: icon as IconName,
      }))}
      open={activeTab}
      onOpen={(tab) => pressTab(workspace, tab)}
      color={isInvoiceBar ? 'services' : 'accent'}
    />
  );
}
