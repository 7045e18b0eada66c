import { StyleSheet, View } from 'react-native';

import { ScreenHeader } from '../ScreenHeader';
import type { Colors } from '../theme';
import { Pill } from './Pill';

interface RecordHeaderProps {
  /** The record's number or name. */
  title: string;
  /** Whose it is. */
  note?: string;
  state?: string;
  stateColor?: keyof Colors;
  onBack: () => void;
  /** For screen readers: where the arrow leads. */
  backLabel?: string;
}

/** The header of an order, an invoice or another record with a state. */
export function RecordHeader({ state, stateColor, ...header }: RecordHeaderProps) {
  return (
    <View style={styles.header}>
      <ScreenHeader {...header} state={state && <Pill label={state} color={stateColor} />} />
    </View>
  );
}

const styles = StyleSheet.create({
  header: { minHeight: 60, justifyContent: 'center' },
});
