import { StyleSheet, View } from 'react-native';

import { audioSession } from '@/platform/calls/audioSession';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { CallStatus } from '../CallStatus';
import { useCallEngine } from '../useCallEngine';

export function CallInformation() {
  const { contact, isVideoCall, networkStatus, callQuality, audioRoute, isScreenSharing } =
    useCallEngine((state) => state);
  const facts = {
    Contact: contact?.name || 'Unknown',
    Type: isVideoCall ? 'Video call' : 'Audio call',
    Network: networkStatus,
    'Your connection': callQuality,
    ...(audioSession.hasRoutes && { Audio: audioRoute }),
    'Screen sharing': isScreenSharing ? 'On' : 'Off',
  };
  return (
    <>
      {Object.entries(facts).map(([label, value]) => (
        <View key={label} style={styles.fact}>
          <Text color="mutedText">{label}</Text>
          <Text variant="strong" numberOfLines={2} style={styles.value}>
            {value}
          </Text>
        </View>
      ))}
      <View style={styles.fact}>
        <Text color="mutedText">Duration</Text>
        <CallStatus variant="strong" />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  fact: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.medium },
  value: { flexShrink: 1, textAlign: 'right' },
});
