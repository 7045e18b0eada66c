/*
 * Opens the workspace for the signed-in person and hands it, with the table of room screens, to
 * everything below through context. The frame appears only when the workspace exists and its kept
 * state has been restored.
 */
import { useMainApp } from '@/navigation/feature/MainApp';
import { useAppStore } from '@/store/appStore';
import { LoadingState } from '@/ui/LoadingState';
import { useOpened } from '@/ui/useOpened';
import { openWorkspace } from '../openWorkspace';
import { frame } from '../workspace/frame';
import { RoomScreensContext } from '../workspace/screens/roomScreens';
import { useSlice, WorkspaceContext } from '../workspace/screens/useWorkspace';
import { WorkspaceFrame } from '../workspace/screens/WorkspaceFrame';
import type { BrovikWorkspaceMode } from '../workspace/tabs';
import { roomScreens } from './allRooms';

interface BrovikManagerNativeProps {
  initialMode: BrovikWorkspaceMode;
}

/** The workspace of the signed-in person. */
export function BrovikManagerNative({ initialMode }: BrovikManagerNativeProps) {
  // An empty id stands in while nobody is signed in.
  const me = useAppStore(({ user }) => user?.ovUserId ?? '');
  // Until there is a workspace, nothing is rendered inside the context, so RestoredWorkspace can
  // count on having one.
  const workspace = useOpened(() => openWorkspace({ me, mode: initialMode }));
  return (
    <RoomScreensContext value={roomScreens}>
      <WorkspaceContext value={workspace}>{workspace && <RestoredWorkspace />}</WorkspaceContext>
    </RoomScreensContext>
  );
}

/** What the phone kept is read in a moment. Until then, lists would look empty. */
function RestoredWorkspace() {
  const { showServices } = useMainApp();
  // Follows the frame's slice, so the loading state gives way by itself once the flag turns true.
  const isRestored = useSlice(frame, (now) => now.isRestored);
  return isRestored ? <WorkspaceFrame onClose={showServices} /> : <LoadingState />;
}
