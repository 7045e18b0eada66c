/*
 * Lays out the whole workspace: the mode chooser while no mode is set, and otherwise the header,
 * the body and the tab bar. The rooms' sheets and the alert are drawn in both cases, after the
 * rest. Body finds its screen among those that the rooms offer, by the detail or the tab that the
 * frame's state names, so a change of the frame is what moves the person on.
 */
import { type ComponentType, createElement } from 'react';
import { StyleSheet, View } from 'react-native';

import { useBack } from '@/navigation/useBack';
import BrovikAlert from '@/ui/alerts/BrovikAlert';
import { DoublePressShield } from '@/ui/DoublePressShield';
import { IconButton } from '@/ui/IconButton';
import { BelowHeader } from '@/ui/OwnHeader';
import { useIsCramped } from '@/ui/useIsCramped';
import { useKeyboardShown } from '@/ui/useKeyboardShown';
import { hideWorkspaceAlert } from '../alerts';
import { frame, goBack, shownDetailOf } from '../frame';
import { shownTabOf, tabsOf } from '../tabs';
import { ModeChooser } from './ModeChooser';
import { useRoomScreens } from './roomScreens';
import { TabBar } from './TabBar';
import { TabErrorBoundary } from './TabErrorBoundary';
import { useSlice, useWorkspace } from './useWorkspace';
import { WorkspaceHeader } from './WorkspaceHeader';

interface WorkspaceFrameProps {
  onClose: () => void;
}

/** Draws the open tab of the workspace, or the record that covers it. */
export function WorkspaceFrame({ onClose }: WorkspaceFrameProps) {
  const workspace = useWorkspace();
  const rooms = useRoomScreens();
  const isKeyboardShown = useKeyboardShown();
  const isCramped = useIsCramped();
  const mode = useSlice(frame, (now) => now.workspaceMode);
  // Back goes through the workspace's own steps first. Only when goBack reports that it took none
  // does the workspace close.
  useBack(() => {
    if (!goBack(workspace)) onClose();
  });
  return (
    <View style={styles.frame}>
      {mode === null ? (
        <View style={styles.frame}>
          <IconButton
            icon="chevron-back"
            label="Close Brovik Manager"
            onPress={onClose}
            style={styles.close}
          />
          <ModeChooser onChoose={(workspaceMode) => frame.change(workspace, { workspaceMode })} />
        </View>
      ) : (
        <>
          <BelowHeader header={!isCramped && <WorkspaceHeader />}>
            <Body />
          </BelowHeader>
          {!isKeyboardShown && <TabBar />}
        </>
      )}
      {rooms
        .flatMap(({ sheets = [] }) => sheets)
        .map((Sheet, index) => (
          <Sheet key={index} />
        ))}
      <Alert />
    </View>
  );
}

/**
 * The order of the rooms decides: if two have a screen for the same place, the earlier one is
 * drawn.
 */
const firstOf = (screens: readonly (ComponentType | undefined)[]) => screens.find(Boolean);

function Body() {
  const rooms = useRoomScreens();
  const mode = useSlice(frame, (now) => now.workspaceMode) ?? 'individual';
  const detail = useSlice(frame, shownDetailOf);
  const tab = useSlice(frame, (now) => shownTabOf(now.workspaceMode, now.activeTab));
  // A detail that no room can draw gives no cover, and the tab below stays in view.
  const cover = detail && firstOf(rooms.map(({ details }) => details?.[detail]));
  const screen = cover || firstOf(rooms.map((room) => room[mode]?.[tab]));
  // The tab's label also names an error in a detail that covers it. Without a label the notice
  // reads "This tab crashed".
  const label = tabsOf(mode).find(({ key }) => key === tab)?.label ?? 'This';
  // On the clients tab of the business side the key is "business-clients"; a detail that is drawn
  // puts its own name in place of the tab's. A new key also mounts a new error boundary, so a
  // crash in one screen doesn't keep the next from showing.
  return (
    // Another screen starts anew, at its top.
    <View key={`${mode}-${cover ? detail : tab}`} style={styles.frame}>
      <TabErrorBoundary tabName={label}>{screen && createElement(screen)}</TabErrorBoundary>
      <DoublePressShield />
    </View>
  );
}

/**
 * The alert's fields become props as they are. The onOk after them wins over a field of that name,
 * so OK hides the alert.
 */
function Alert() {
  const workspace = useWorkspace();
  const alert = useSlice(frame, (now) => now.alert);
  if (!alert) return null;
  return <BrovikAlert visible {...alert} onOk={() => hideWorkspaceAlert(workspace)} />;
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  close: { alignSelf: 'flex-end', marginRight: 10 },
});
