import { Children, type PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';

/** Equally wide buttons side by side. They stack when a label would have to wrap. */
export function ButtonRow({ children }: PropsWithChildren) {
  return (
    <View style={styles.row}>
      {Children.map(children, (button) => button && <View style={styles.cell}>{button}</View>)}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  cell: { flexGrow: 1, minWidth: '46%' },
});
