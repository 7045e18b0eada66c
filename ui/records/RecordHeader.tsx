import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';

import { IsMoved } from '../Screen';
import { ScreenHeader } from '../ScreenHeader';
import { type Colors, useColors } from '../theme';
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
  const colors = useColors();
  const borderColor = useContext(IsMoved) ? colors.border : 'transparent';
  return (
    <View style={[styles.header, { borderColor }]}>
      <ScreenHeader {...header}>
        {Boolean(state) && (
          <View style={styles.state}>
            <Pill label={state ?? ''} color={stateColor} />
          </View>
        )}
      </ScreenHeader>
    </View>
  );
}

const styles = StyleSheet.create({
  header: { minHeight: 60, justifyContent: 'center', borderBottomWidth: 1 },
  // Up to the edge of the cards below.
  state: { marginLeft: 10, marginRight: 10 },
});
