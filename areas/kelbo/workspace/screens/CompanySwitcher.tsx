/*
 * Shows the current company in a trigger and opens a sheet to choose another. Whether the sheet is
 * open, the list and its loading state all live in the workspace's store, so other code can open
 * the picker too. The trigger and the rows only call the workspace, and the desk's `companyId`
 * decides which row is marked.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { Button } from '@/ui/Button';
import { RadioGroup, RadioRow } from '@/ui/forms/Radio';
import { Icon } from '@/ui/Icon';
import { Sheet } from '@/ui/Sheet';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { sizes, spacing } from '@/ui/theme';
import { useDesk } from './useDesk';

/** Shows for which company somebody acts, and lets them choose another one. */
export function KelboCompanySwitcher() {
  const { workspace, label } = useDesk();
  const isOpen = useStore(workspace.store, ({ isPickerOpen }) => isPickerOpen);
  return (
    <>
      <Touchable
        accessibilityLabel="Switch company"
        accessibilityHint={`Acting as ${label}`}
        onPress={workspace.openPicker}
        style={styles.trigger}
      >
        <Text variant="label" color="mutedText" numberOfLines={2} style={styles.fill}>
          {'Acting as '}
          <Text variant="label">{label}</Text>
        </Text>
        <Icon name="chevron-down" size={18} color="mutedText" />
      </Touchable>
      <Sheet visible={isOpen} title="Switch company" onClose={workspace.closePicker}>
        <Companies />
      </Sheet>
    </>
  );
}

/**
 * The order of the checks matters: loading hides an earlier problem, and a problem is shown before
 * the list is judged to be empty.
 */
function Companies() {
  const { workspace, companyId } = useDesk();
  const { companies, isLoading, problem } = useStore(workspace.store);
  if (isLoading) {
    return (
      <View aria-label="Checking company access" role="progressbar" style={styles.state}>
        <Spinner />
      </View>
    );
  }
  if (problem) {
    return (
      <View style={styles.state}>
        <Text accessibilityLiveRegion="polite">{problem}</Text>
        <Button
          compact
          kind="outlined"
          label="Retry company access"
          onPress={() => workspace.loadCompanies()}
        />
      </View>
    );
  }
  // Covers both a list that is still null and one without entries.
  if (!companies?.length) {
    return <Text color="mutedText">There are no companies available for this account.</Text>;
  }
  const rows = companies.map((company, index) => {
    const { id, name, access, actions, isSuspended } = company;
    const role = access === 'owner' ? 'Owned business' : 'Authorized representative';
    // Used only for a company without any actions, whose note becomes, for instance, "Owned
    // business · Suspended". With at least one action the note is the role alone, even if the
    // company is suspended.
    const limit = isSuspended ? 'Suspended' : 'No C&R permissions';
    return (
      <RadioRow
        key={id}
        inset
        isChosen={id === companyId}
        separator={index > 0}
        title={name}
        accessibilityLabel={`Switch to ${name}`}
        note={actions.length ? role : `${role} · ${limit}`}
        trailing={id === companyId && <Icon name="checkmark" color="accent" />}
        onPress={() => workspace.select(company)}
      />
    );
  });
  // Reached only with at least one company, so the group is never empty.
  return <RadioGroup style={styles.rows}>{rows}</RadioGroup>;
}

const styles = StyleSheet.create({
  trigger: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: sizes.touch,
    paddingHorizontal: spacing.gutter,
  },
  fill: { flex: 1 },
  // Their text begins where the sheet's title does.
  rows: { marginHorizontal: -14 },
  state: { alignItems: 'center', gap: spacing.snug, padding: spacing.medium },
});
