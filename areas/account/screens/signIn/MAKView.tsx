/*
 * Tells somebody with a verified number which way into the account comes next. It keeps no state
 * and reads no store: the parent passes in the journey, the loading flag and the error, and gets
 * presses back through callbacks. While loading, a spinner stands in place of the journey's texts;
 * afterwards labelJourney and messageForJourney supply them.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Icon, type IconName } from '@/ui/Icon';
import { SectionLabel } from '@/ui/SectionLabel';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { type Colors, radii, spacing, useColors } from '@/ui/theme';
import { labelJourney, messageForJourney } from '../../signIn/journeys';
import { BackLink, ErrorLine, StepHeading } from './stepPieces';

/**
 * Fixed rows, not a live status: they look the same whatever the props say. The label is also the
 * React key, so it has to be unique.
 */
const progress: { icon: IconName; color: keyof Colors; label: string }[] = [
  { icon: 'checkmark', color: 'success', label: 'Communication Verified' },
  { icon: 'checkmark', color: 'success', label: 'Identity Verified' },
  { icon: 'ellipse', color: 'warning', label: 'Authentication Pending MAK' },
];

interface MAKViewProps {
  /** "" until the server has chosen it. */
  journey: string;
  /**
   * Hides the journey and disables Continue, even if an earlier journey is still set.
   */
  loading: boolean;
  /**
   * Empty for no error. Other text shows the error line and the retry button, but doesn't by
   * itself disable Continue.
   */
  error: string;
  /**
   * Not called before loading has ended and a journey is set.
   */
  onContinue: () => void;
  onRetry: () => void;
  onBack: () => void;
}

/** Shows how the person gets from the verified number to the account. */
export function MAKView({ journey, loading, error, onContinue, onRetry, onBack }: MAKViewProps) {
  const colors = useColors();
  const panel = [styles.panel, { backgroundColor: colors.raised }];
  return (
    <>
      <StepHeading
        title="Orvanta Identity"
        line="Phone verification is complete. MAK will now decide the correct Identity journey."
      />
      <View style={panel}>
        <SectionLabel>IDENTITY STATUS</SectionLabel>
        {progress.map(({ icon, color, label }) => (
          <View key={label} style={styles.row}>
            <View style={styles.mark}>
              <Icon name={icon} size={icon === 'ellipse' ? 8 : 18} color={color} />
            </View>
            <Text variant="label" style={styles.fill}>
              {label}
            </Text>
          </View>
        ))}
      </View>
      <View style={panel}>
        <SectionLabel>MAK JOURNEY</SectionLabel>
        {loading ? (
          <View style={styles.row}>
            <Spinner size={18} />
            <Text variant="label" color="mutedText">
              Evaluating Identity...
            </Text>
          </View>
        ) : (
          <>
            <Text variant="strong">{labelJourney(journey)}</Text>
            <Text variant="note" color="softText">
              {messageForJourney(journey)}
            </Text>
            {journey === 'new_registration' && (
              <Text variant="note">Your MAK is a 16-digit key that you get next.</Text>
            )}
          </>
        )}
      </View>
      <ErrorLine message={error} />
      <Button label="Continue" disabled={loading || !journey} onPress={onContinue} />
      {error !== '' && <Button kind="quiet" label="Retry MAK Evaluation" onPress={onRetry} />}
      <BackLink label="← Back to verification" onPress={onBack} />
    </>
  );
}

/**
 * The mark is as wide as the checkmark, 18, so the labels line up: the dot of 8 is centred with 5
 * on either side.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  panel: { gap: spacing.small, padding: 14, borderRadius: radii.medium },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  mark: { alignItems: 'center', width: 18 },
});
