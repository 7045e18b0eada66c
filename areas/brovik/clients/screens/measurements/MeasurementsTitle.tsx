/*
 * Heads the measurements tab with a single line where `useIsShort` holds, or else with a taller
 * title that also tells the number of fields.
 */
import { View } from 'react-native';

import { Text } from '@/ui/Text';
import { useIsShort } from './MeasurementEditor';

/** Of a tab, which has no header of its own. */
export const MeasurementsTitle = ({ count }: { count: number }) =>
  useIsShort() ? <Text variant="title">Body Measurements</Text> : <WholeTitle count={count} />;

/**
 * Both words sit in one outer text, split by the line break; the inner one gives up its role.
 */
const WholeTitle = ({ count }: { count: number }) => (
  <View>
    <Text variant="overline" color="mutedText">
      BROVIK MANAGER
    </Text>
    <Text variant="title">
      {'Body\n'}
      <Text variant="title" color="accent" accessibilityRole="none">
        Measurements
      </Text>
    </Text>
    <Text variant="note" color="mutedText">
      {`Precision tailoring metrics — ${count} fields`}
    </Text>
  </View>
);
