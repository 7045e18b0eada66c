import { Children, type PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';

import { Card } from '../Card';
import { spacing, useColors } from '../theme';

/** A long record as one card: each child is a part, with a line from edge to edge between them. */
export function CardParts({ children }: PropsWithChildren) {
  const colors = useColors();
  return (
    <Card padded={false}>
      {Children.toArray(children).map((part, index) => (
        <View
          key={index}
          style={[styles.part, index > 0 && { borderTopWidth: 1, borderColor: colors.border }]}
        >
          {part}
        </View>
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  part: { paddingTop: 14, paddingBottom: spacing.snug, paddingHorizontal: spacing.medium },
});
