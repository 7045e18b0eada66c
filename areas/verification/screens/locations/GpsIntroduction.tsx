/*
 * Explains what the GPS check involves and asks whether the person is ready for it. The answer
 * goes into the store of the locations and is read back from there, so the choice survives when
 * this component is unmounted. Nothing here asks for a permission or takes a sample.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { LocationType } from '@/contract/verification/records';
import { Card } from '@/ui/Card';
import { Choices } from '@/ui/forms/Choices';
import { Icon } from '@/ui/Icon';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { Locations } from '../../locations/locations';

interface GpsIntroductionProps {
  locations: Locations;
  kind: LocationType;
}

/**
 * The constant assertion keeps the values as the literals 'yes' and 'later' instead of plain
 * strings, so the type checker can compare them with what the store accepts as readiness.
 */
const choices = [
  { value: 'yes', label: 'Yes, I’m ready' },
  { value: 'later', label: 'Not now' },
] as const;

export function GpsIntroduction({ locations, kind }: GpsIntroductionProps) {
  const readiness = useStore(locations.store, (state) => state.readiness);
  // Built on each render because the first line names the kind of place. Each text is also the key
  // of its line, so they must differ.
  const conditions = [
    `You are physically at the claimed ${kind}`,
    'Android will ask for precise location permission',
    'Three GPS samples will be captured in sequence',
    'You can stop and continue later',
  ];
  // Choosing writes readiness alone, and the store's merge keeps its other fields. Since the
  // highlighted choice comes from the store, a change made elsewhere shows here too.
  return (
    <>
      <Text variant="title">Are you at your {kind} now?</Text>
      <Text color="softText">
        Orvanta will collect 3 precise GPS samples to confirm your device is at your claimed {kind}.
        This supports location evidence only; it does not prove ownership or employment.
      </Text>
      <Card style={styles.card}>
        <Text variant="strong">Before we collect GPS</Text>
        {conditions.map((condition) => (
          <View key={condition} style={styles.line}>
            <Icon name="checkmark-circle-outline" size={20} color="accent" />
            <Text variant="note" color="softText" style={styles.fill}>
              {condition}
            </Text>
          </View>
        ))}
      </Card>
      <Card style={styles.card}>
        <Text variant="strong">Privacy & use</Text>
        <Text variant="note" color="softText">
          Location evidence is used only for this Human Verification case, fraud prevention and
          required review. GPS does not establish that an address belongs to you.
        </Text>
      </Card>
      <SectionLabel>ARE YOU READY TO PROCEED?</SectionLabel>
      <Choices
        choices={choices}
        chosen={readiness}
        onChoose={(value) => locations.store.setState({ readiness: value })}
      />
    </>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  card: { gap: spacing.small },
  line: { flexDirection: 'row', gap: spacing.small },
});
