/*
 * Draws the bar above a tab, with a name and a note for the side one is on and a button that calls
 * leaveTab. The business side can also have a bell there, taken from the rooms.
 */
import { IconButton } from '@/ui/IconButton';
import { WorkplaceBar } from '@/ui/modules/WorkplaceBar';
import { frame, leaveTab } from '../frame';
import { useRoomScreens } from './roomScreens';
import { useSlice, useWorkspace } from './useWorkspace';

/** Says on which side one is. A business's invoices have the whole screen. */
export function WorkspaceHeader() {
  const workspace = useWorkspace();
  const rooms = useRoomScreens();
  const isBusiness = useSlice(frame, ({ workspaceMode }) => workspaceMode === 'business');
  const activeTab = useSlice(frame, (now) => now.activeTab);
  // Stands below the hooks, since they must run on each draw, even when nothing is shown.
  if (isBusiness && activeTab === 'invoices') return null;
  // The first room that has a bell provides it.
  const Bell = rooms.find(({ bell }) => bell)?.bell;
  return (
    <WorkplaceBar
      icon="cut-outline"
      name={isBusiness ? 'Brovik Manager' : 'My Tailoring'}
      note={isBusiness ? 'Tailoring ERP System' : 'Individual Account'}
    >
      {isBusiness && Bell && <Bell />}
      <IconButton
        icon="chevron-back"
        size={20}
        label={activeTab === 'dashboard' ? 'Choose a side' : 'Home'}
        onPress={() => leaveTab(workspace)}
      />
    </WorkplaceBar>
  );
}
