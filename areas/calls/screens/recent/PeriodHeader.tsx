/*
 * Renders the pressable heading of a period, with a chevron that points down while it is open and
 * forward while it is closed; it keeps no state, so the parent has to change isOpen when onToggle
 * is called.
 */
import { StyleSheet } from 'react-native';

import { Icon } from '@/ui/Icon';
import { SectionLabel } from '@/ui/SectionLabel';
import { Touchable } from '@/ui/Touchable';
import { sizes, spacing } from '@/ui/theme';

interface PeriodHeaderProps {
  label: string;
  isOpen: boolean;
  onToggle: () => void;
}

export const PeriodHeader = ({ label, isOpen, onToggle }: PeriodHeaderProps) => (
  <Touchable aria-expanded={isOpen} onPress={onToggle} style={styles.header}>
    <SectionLabel>{label}</SectionLabel>
    <Icon name={isOpen ? 'chevron-down' : 'chevron-forward'} size={14} color="mutedText" />
  </Touchable>
);

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: sizes.touch,
    paddingHorizontal: spacing.gutter,
  },
});
