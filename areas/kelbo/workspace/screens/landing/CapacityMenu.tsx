/*
 * Shows the menu for choosing in which capacity to act, with a second list for picking a business.
 * The offers come from `options` in the `kelbo` store, and a choice is written back to that same
 * store, after which the menu closes. Progress and problems of the permission check come from the
 * `kelbo` tasks and are shown below the capacities. The check made on opening is started by the
 * parent; from here it is only retried.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { useBack } from '@/navigation/useBack';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { RadioRow } from '@/ui/forms/Radio';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { elevation, spacing, useColors } from '@/ui/theme';
import {
  checkActingOptions,
  type Kelbo,
  type KelboCapacityChoice,
  type KelboState,
} from '../../kelbo';

interface CapacityMenuProps {
  kelbo: Kelbo;
  onClose: () => void;
}

/**
 * The hint about a Professional Profile appears only once `options` are there and don't offer it.
 * Before that, nothing is known about the profile, so the general sentence is used.
 */
const statusOf = ({ options }: KelboState): string =>
  options && !options.professional
    ? 'Professional requires a current Professional Profile. Business permissions are verified by Orvanta.'
    : 'Acting permissions are verified by Orvanta.';

/** In which capacity somebody acts. */
export function CapacityMenu({ kelbo, onClose }: CapacityMenuProps) {
  // Registered before the branch on `isListOpen`, so it applies to both views and closes the whole
  // menu. Going from the businesses to the capacities is done by the link button.
  useBack(onClose);
  const colors = useColors();
  const state = useStore(kelbo.store);
  const { choice, options } = state;
  const { isBusy, problem } = useTaskOf(kelbo.tasks);
  // Local to the menu. It starts as false on each mount, so a reopened menu begins with the
  // capacities.
  const [isListOpen, setListOpen] = useState(false);
  // Empty both when the options are missing and when no business is available. The note at the
  // bottom therefore checks `options` as well, so as not to report a lack of businesses too early.
  const businesses = options?.businesses ?? [];

  // `business` is reset first and then overridden by what was chosen. Switching from a business to
  // Personal thus stores null, while `{ choice: 'Representative', business }` keeps its business.
  // If the spread came first, the business just picked would be lost.
  function choose(chosen: Partial<KelboState>) {
    kelbo.store.setState({ business: null, ...chosen });
    onClose();
  }
  if (isListOpen) {
    return (
      <Card padded={false} style={[styles.menu, { backgroundColor: colors.raised }]}>
        <Text variant="note" color="mutedText" style={styles.note}>
          Choose the business you will act for.
        </Text>
        <ScrollView style={styles.list}>
          {businesses.map((business, index) => (
            <ListRow
              key={business.id}
              inset
              separator={index > 0}
              title={business.name}
              accessibilityLabel={`Act for ${business.name}`}
              leading={<Icon name="business-outline" color="accent" />}
              onPress={() => choose({ choice: 'Representative', business })}
            />
          ))}
        </ScrollView>
        <Button
          compact
          kind="link"
          label="Back to acting capacities"
          onPress={() => setListOpen(false)}
        />
      </Card>
    );
  }
  // Each capacity is listed whether or not it is offered; those that aren't are disabled. Personal
  // is offered even before any options have arrived.
  const capacities: {
    value: KelboCapacityChoice;
    label: string;
    isOffered: boolean;
    onPress: () => void;
  }[] = [
    {
      value: 'Personal',
      label: 'Personal',
      isOffered: true,
      onPress: () => choose({ choice: 'Personal' }),
    },
    {
      value: 'Professional',
      label: 'Professional',
      isOffered: options?.professional === true,
      // Reachable only if `options.professional` is exactly true, as the row is disabled
      // otherwise.
      onPress: () => choose({ choice: 'Professional' }),
    },
    {
      value: 'Representative',
      label: 'Authorized Business Representative',
      isOffered: businesses.length > 0,
      // Stores nothing yet. The capacity becomes Representative only together with a business, so
      // backing out of the list leaves the earlier choice in force.
      onPress: () => setListOpen(true),
    },
  ];
  // The status line shows one thing at a time: a running check hides an earlier problem, and a
  // problem hides the general status. The retry button depends on the problem alone.
  return (
    <Card padded={false} style={[styles.menu, { backgroundColor: colors.raised }]}>
      {capacities.map(({ value, label, isOffered, onPress }, index) => (
        <RadioRow
          key={value}
          inset
          isChosen={value === choice}
          trailing={null}
          separator={index > 0}
          title={label}
          disabled={!isOffered}
          leading={
            <Icon
              name={value === choice ? 'checkmark-circle' : 'ellipse-outline'}
              color={value === choice ? 'accent' : isOffered ? 'mutedText' : 'disabledText'}
            />
          }
          onPress={onPress}
        />
      ))}
      <View style={styles.note}>
        <Text variant="caption" color="mutedText" accessibilityLiveRegion="polite">
          {isBusy ? 'Checking acting permissions…' : problem || statusOf(state)}
        </Text>
        {options && businesses.length === 0 && (
          <Text variant="caption" color="mutedText">
            No active business permissions are available.
          </Text>
        )}
      </View>
      {problem !== '' && (
        <Button
          compact
          kind="link"
          label="Retry permissions"
          onPress={() => checkActingOptions(kelbo)}
        />
      )}
    </Card>
  );
}

/**
 * `bottom: '100%'` puts the menu's lower edge at the top of its parent, so the parent must wrap
 * just the selector. The list of businesses scrolls beyond a height of 180.
 */
const styles = StyleSheet.create({
  // Above the selector, over what lies there.
  menu: {
    position: 'absolute',
    right: 0,
    bottom: '100%',
    left: 0,
    marginBottom: spacing.small,
    paddingBottom: spacing.small,
    boxShadow: elevation.floating,
  },
  note: { gap: spacing.tiny, paddingHorizontal: 14, paddingVertical: spacing.small },
  list: { maxHeight: 180 },
});
