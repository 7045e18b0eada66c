/*
 * Shows the info page and the delete sheet above a group's chat. Each follows a flag in the
 * group's store, so code that holds the group can open them by setting the flag, as the info page
 * does for the sheet. The sheet stands beside the page, not within it, and so doesn't need the
 * page to be open.
 */
import { useStore } from 'zustand';

import { lazyPage } from '@/navigation/lazyPage';
import { closeGroupInfo } from '../../info/loadGroupInfo';
import type { OpenGroup } from '../../openGroup';
import { DeleteGroupSheet } from './DeleteGroupSheet';
import type { KnownGroup, ViewPhoto } from './Identity';

/**
 * The import sits inside a function, so the page's module is asked for when lazyPage calls it and
 * not when this module loads.
 */
const GroupInfoPage = lazyPage(async () => (await import('./GroupInfoPage')).GroupInfoPage);

interface GroupPagesProps {
  group: OpenGroup;
  known: KnownGroup;
  onViewPhoto: ViewPhoto;
}

/** What opens above the chat of a group. */
export function GroupPages({ group, known, onViewPhoto }: GroupPagesProps) {
  const { store } = group;
  // The page is mounted only while this is set, so its search text is gone after closing. The
  // sheet stays mounted and gets its flag as isOpen.
  const isInfoOpen = useStore(store, (state) => state.groupInfoVisible);
  const isDeleteOpen = useStore(store, (state) => state.deleteGroupConfirmVisible);
  return (
    <>
      {isInfoOpen && (
        <GroupInfoPage
          group={group}
          known={known}
          onViewPhoto={onViewPhoto}
          onClose={() => closeGroupInfo(group)}
        />
      )}
      <DeleteGroupSheet
        group={group}
        knownName={known.name}
        isOpen={isDeleteOpen}
        onClose={() => store.setState({ deleteGroupConfirmVisible: false })}
      />
    </>
  );
}
