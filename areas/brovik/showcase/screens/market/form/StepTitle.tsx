import { View } from 'react-native';

import { Text } from '@/ui/Text';

/** What a step asks, and why. */
export const StepTitle = ({ title, note }: { title: string; note: string }) => (
  <View>
    <Text variant="heading">{title}</Text>
    <Text variant="note" color="mutedText">
      {note}
    </Text>
  </View>
);
