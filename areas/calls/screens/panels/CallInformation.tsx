/*
 * Shows the facts of the current call as rows of label and value, followed by its duration and its
 * people. Everything is derived from the engine's state at each render, and rows that don't apply
 * are left out.
 */
import { StyleSheet, View } from 'react-native';

import { audioSession } from '@/platform/calls/audioSession';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { CallHealth } from '../../engine/health/health.types';
import { CallStatus } from '../CallStatus';
import { useCallEngine } from '../useCallEngine';
import { CallPeople } from './CallPeople';

export function CallInformation() {
  // Selects the whole state, so the panel renders again at every change of it, including those it
  // doesn't show.
  const { contact, isVideoCall, networkStatus, callQuality, audioRoute, ...state } = useCallEngine(
    (all) => all,
  );
  const kind = isVideoCall ? 'Video call' : 'Audio call';
  // Among several people, nobody would know who is meant.
  const isPair = !contact?.isGroup && state.callParticipants.length < 2;
  // The order of the keys is the order of the rows, and each label also serves as the React key.
  // Spreading false adds nothing, which is how a conditional row disappears.
  const facts = {
    Contact: contact?.name || 'Unknown',
    Type: contact?.isGroup ? `Group ${kind.toLowerCase()}` : kind,
    Network: networkStatus,
    'Your connection': callQuality,
    ...(isPair && factsOf(state.remoteCallHealth)),
    ...(audioSession.hasRoutes && { Audio: audioRoute }),
    'Screen sharing': state.isScreenSharing ? 'On' : 'Off',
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
      <CallPeople />
    </>
  );
}

/**
 * Checks the battery against null and not for truthiness, so 0 still gives "0%". With 80 and
 * charging the row reads "80% · charging"; without a report it is missing, and the connection
 * reads "unknown".
 */
function factsOf(other: CallHealth | null) {
  const battery = other?.batteryPercent ?? null;
  return {
    'Other person’s connection': other?.internetQuality ?? 'unknown',
    ...(battery !== null && {
      'Other person’s battery': `${battery}%${other?.charging ? ' · charging' : ''}`,
    }),
  };
}

const styles = StyleSheet.create({
  fact: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.medium },
  value: { flexShrink: 1, textAlign: 'right' },
});
