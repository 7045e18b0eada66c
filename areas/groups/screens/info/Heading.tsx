import { StyleSheet, View } from 'react-native';

import { CardTitle } from '@/ui/CardTitle';
import { Text } from '@/ui/Text';

/** The title of a section, and what it is about. */
export const Heading = ({ title, note }: { title: string; note?: string }) => (
  <View style={styles.words}>
    <CardTitle>{title}</CardTitle>
    {Boolean(note) && (
      <Text variant="note" color="mutedText">
        {note}
      </Text>
    )}
  </View>
);

const styles = StyleSheet.create({
  words: { flex: 1 },
});
