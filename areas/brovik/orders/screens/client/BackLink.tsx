/*
 * Gives a detail page its way back, by a link on the page and by the phone's back action, both of
 * which run the same onPress.
 */
import { StyleSheet } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { Icon } from '@/ui/Icon';
import { useOwnHeader } from '@/ui/OwnHeader';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { sizes, spacing } from '@/ui/theme';

/** Leads back to the list that a record was opened from, as does the phone's back action. */
export function BackLink({ label, onPress }: { label: string; onPress: () => void }) {
  useBack(onPress);
  useOwnHeader();
  return (
    <Touchable feedback="fade" onPress={onPress} style={styles.link}>
      <Icon name="chevron-back" size={20} color="accent" />
      <Text variant="label" color="accent">
        {label}
      </Text>
    </Touchable>
  );
}

/**
 * The negative margins take back some of the space that the full touch height adds around the
 * small label.
 */
const styles = StyleSheet.create({
  link: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: spacing.tiny,
    minHeight: sizes.touch,
    marginLeft: -6,
    marginVertical: -6,
  },
});
