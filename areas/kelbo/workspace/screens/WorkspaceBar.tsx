/*
 * Renders the bar that names the current area and offers going back, choosing another module and
 * reloading. What it shows comes from the route in the workspace's store, while leaving for the
 * module choice writes to the separate `kelbo` store. The back action belongs to the parent; this
 * component only decides how the button is labelled.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing } from '@/ui/theme';
import { runAfterRegistrationSave } from '../registrationGuard';
import { KelboProfileAvatar } from './KelboProfileAvatar';
import { useDesk, useDeskState } from './useDesk';

/**
 * Keyed by the area of the route, so each area needs an entry here to have a title.
 */
const titles = { bn: 'Business & Networks', cr: 'Clients & Relations' };

interface WorkspaceBarProps {
  /**
   * While true, the "Acting as" line is left out, even if `acting` is set.
   */
  canSwitchCompany: boolean;
  onBack: () => void;
}

/** Below the header of the feature: where one is, and as whom. */
export function WorkspaceBar({ canSwitchCompany, onBack }: WorkspaceBarProps) {
  // `isCompanyChecked` decides what the refresh button does: `loadCompanies(true)` on the
  // workspace when it is set, otherwise the desk's own `load`.
  const { workspace, acting, label, isCompanyChecked, load } = useDesk();
  const { area, destination } = useStore(workspace.store, ({ route }) => route);
  // Home alone isn't enough: with a record selected or More open, there is still something to go
  // back from. This changes only the button's label, as `onBack` is called either way.
  const isAtStart = useDeskState(
    ({ selection, isMoreOpen }) => destination === 'Home' && !selection && !isMoreOpen,
  );
  const { store, registrationLeave } = workspace.kelbo;
  // Clearing `area` leaves the workspace, so it is handed to `runAfterRegistrationSave` as a
  // callback and not done directly. Calling `setState` here without it would bypass the handling
  // of a registration that is being filled in.
  const chooseModule = () =>
    runAfterRegistrationSave(registrationLeave, () => store.setState({ area: null }));
  return (
    <View style={styles.bar}>
      <IconButton
        icon="arrow-back"
        label={isAtStart ? 'Choose Kelbo Module' : 'Back'}
        onPress={onBack}
      />
      <Touchable
        accessibilityLabel="Choose Kelbo Module"
        onPress={chooseModule}
        style={styles.title}
      >
        <View style={styles.line}>
          <Text
            variant="strong"
            numberOfLines={1}
            adjustsFontSizeToFit
            minimumFontScale={0.8}
            maxFontSizeMultiplier={1.2}
            style={styles.shrink}
          >
            {titles[area]}
          </Text>
          <Icon name="chevron-down" size={16} color="mutedText" />
        </View>
        {acting && !canSwitchCompany && (
          <Text variant="caption" color="mutedText" numberOfLines={1}>
            {`Acting as ${label}`}
          </Text>
        )}
      </Touchable>
      <KelboProfileAvatar />
      <IconButton
        icon="refresh"
        label="Reload Kelbo data"
        size={22}
        onPress={() => (isCompanyChecked ? workspace.loadCompanies(true) : load())}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: sizes.header,
    paddingHorizontal: spacing.small,
  },
  title: {
    flex: 1,
    justifyContent: 'center',
    minWidth: 0,
    minHeight: sizes.touch,
    paddingHorizontal: spacing.tiny,
    borderRadius: radii.small,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.tiny },
  shrink: { flexShrink: 1 },
});
