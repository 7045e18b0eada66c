/*
 * Opens one Kelbo state for the person and shows the landing page until an area is chosen, then
 * that area's workspace. The rooms' screens reach the workspace through a context.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';

import { onReturnToForeground } from '@/platform/app/appState';
import { useAppStore } from '@/store/appStore';
import { followNotice } from '../network/notified';
import { openKelbo } from '../workspace/kelbo';
import { KelboTheme } from '../workspace/screens/KelboTheme';
import { KelboWorkspace } from '../workspace/screens/KelboWorkspace';
import { KelboLanding } from '../workspace/screens/landing/KelboLanding';
import { RoomScreensContext } from '../workspace/screens/roomScreens';
import { roomScreens } from './allRooms';

/**
 * The destination with which the workspace begins in each area.
 */
const entries = { bn: 'home', cr: 'cr-home' };

/** All that the feature Kelbo shows. The frame mounts it anew for each person. */
export function KelboFeatureRoot() {
  const userId = useAppStore(({ user }) => user?.ovUserId ?? '');
  const [kelbo] = useState(() => openKelbo(userId));
  // Both are in the workspace's key: a new visit mounts it afresh, even in the same area.
  const { area, visits } = useStore(kelbo.store);
  useEffect(() => {
    // Looks for a notice at once, and again on each return to the foreground.
    const look = () => void followNotice(kelbo);
    look();
    return onReturnToForeground(look);
  }, [kelbo]);
  return (
    <KelboTheme preferences={kelbo.preferences}>
      <RoomScreensContext value={roomScreens}>
        {area ? (
          <KelboWorkspace key={`${area} ${visits}`} kelbo={kelbo} entry={entries[area]} />
        ) : (
          <KelboLanding kelbo={kelbo} />
        )}
      </RoomScreensContext>
    </KelboTheme>
  );
}
