/*
 * Lays out the tiles for what else can be done during a call. Some tiles ask the parent for
 * another panel through onOpen, some act and leave this panel open, and others close it before
 * they act. The screen share and caption tiles take their labels from the call engine's state, so
 * they change when the engine does and not when they are pressed.
 */
import { StyleSheet, View } from 'react-native';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { audioSession } from '@/platform/calls/audioSession';
import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { toggleLiveCaptions } from '../../../engine/captions';
import { toggleScreenShare } from '../../../engine/controls';
import { callEngine } from '../../../phone/phoneEngine';
import {
  openChatOfCall,
  shareFile,
  shareLocation,
  sharePhoto,
} from '../../../sharing/shareIntoChat';
import { useCallEngine } from '../../useCallEngine';
import { reportCallProblem } from './reportCallProblem';

/**
 * The tiles below lead to four of these; 'more' is the one that no tile opens.
 */
export type CallPanel = 'more' | 'people' | 'audio' | 'keypad' | 'information';

interface Action {
  icon: IconName;
  /**
   * Also the React key of the tile, so two actions in the list must not share a label. When it
   * changes, as from 'Screen share' to 'Stop screen share', the tile is mounted anew.
   */
  label: string;
  act: () => void;
}

interface MoreActionsProps {
  /**
   * Null stands for no panel.
   */
  onOpen: (panel: CallPanel | null) => void;
}

/** What a call offers beside its buttons. It stays open while people choose what to share. */
export function MoreActions({ onOpen }: MoreActionsProps) {
  const isSharing = useCallEngine((state) => state.isScreenSharing);
  const hasCaptions = useCallEngine((state) => state.liveCaptionsEnabled);
  // Wraps an action so that the parent is told to close the panel before the action starts.
  const instead = (act: () => void) => () => {
    onOpen(null);
    act();
  };
  // Kept in a constant because it is used twice, as a tile and as a choice in the share dialog.
  // From the dialog, too, it closes this panel first.
  const screen: Action = {
    icon: 'phone-portrait-outline',
    label: isSharing ? 'Stop screen share' : 'Screen share',
    act: instead(() => void toggleScreenShare(callEngine)),
  };
  const actions: Action[] = [
    { icon: 'person-add-outline', label: 'Add person', act: () => onOpen('people') },
    { icon: 'chatbubble-ellipses-outline', label: 'Open chat', act: openChatOfCall },
    { icon: 'document-outline', label: 'Send file', act: () => void shareFile() },
    { icon: 'image-outline', label: 'Share photo', act: () => void sharePhoto() },
    { icon: 'location-outline', label: 'Share location', act: () => void shareLocation() },
    { icon: 'share-social-outline', label: 'Share', act: () => askWhatToShare(screen) },
    screen,
    { icon: 'keypad-outline', label: 'DTMF keypad', act: () => onOpen('keypad') },
    {
      icon: 'information-circle-outline',
      label: 'Call information',
      act: () => onOpen('information'),
    },
    { icon: 'flag-outline', label: 'Report call problem', act: instead(reportCallProblem) },
    {
      icon: hasCaptions ? 'text' : 'text-outline',
      label: hasCaptions ? 'Live captions on' : 'Live captions',
      act: () => toggleLiveCaptions(callEngine),
    },
  ];
  // Without routes to choose from, the tile is left out, not disabled. It is added last, so the
  // other tiles keep their places either way.
  if (audioSession.hasRoutes) {
    actions.push({ icon: 'headset-outline', label: 'Audio device', act: () => onOpen('audio') });
  }
  return (
    <View style={styles.actions}>
      {actions.map((action) => (
        <ActionTile key={action.label} {...action} />
      ))}
    </View>
  );
}

function ActionTile({ icon, label, act }: Action) {
  const colors = useColors();
  return (
    <Touchable onPress={act} style={[styles.action, { backgroundColor: colors.raised }]}>
      <Icon name={icon} size={22} color="accent" />
      <Text variant="label" maxFontSizeMultiplier={1.3} style={styles.label}>
        {label}
      </Text>
    </Touchable>
  );
}

/**
 * Gets the screen action ready-made, since its label and its closing of the panel depend on state
 * and props that only the component has.
 */
function askWhatToShare(screen: Action): void {
  brovikAlertAlert('Share', 'Choose what to share during this call.', [
    { text: 'File', onPress: () => void shareFile() },
    { text: 'Photo', onPress: () => void sharePhoto() },
    { text: 'Location', onPress: () => void shareLocation() },
    { text: screen.label, onPress: screen.act },
    { text: 'Cancel', style: 'cancel' },
  ]);
}

const styles = StyleSheet.create({
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  action: {
    // Two in a row.
    flexBasis: '45%',
    flexGrow: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: 52,
    paddingHorizontal: spacing.snug,
    borderRadius: radii.medium,
  },
  label: { flexShrink: 1 },
});
