/*
 * Shows the current code and fetches the next one when it runs out. The state starts with a
 * validUntil of 0, so the first read is due at once; each answer brings a new validUntil, which
 * reruns the effect and sets the next timer. A failed read halts this chain until the retry button
 * clears the error. No timer runs while the screen is out of sight.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { failureOf } from '@/base/failure';
import type { TimeCode } from '@/contract/staffSecurity';
import { useLeave } from '@/navigation/useLeave';
import { serverNow } from '@/server/clock';
import { useSecondsUntil } from '@/server/useSecondsUntil';
import { ErrorState } from '@/ui/ErrorState';
import { useIsSeen } from '@/ui/IsShown';
import { LoadingState } from '@/ui/LoadingState';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { readTimeCode } from '../staff/staffSecurity';

/** The number with which staff prove themselves to their office. It changes every minute. */
export function TbanScreen() {
  const leave = useLeave();
  const isSeen = useIsSeen();
  const [{ code, validUntil }, setTimeCode] = useState<TimeCode>({ code: '', validUntil: 0 });
  const secondsLeft = useSecondsUntil(validUntil);
  const [error, setError] = useState('');

  useEffect(() => {
    // Since `error` is a dependency, clearing it is enough to start reading again.
    if (!isSeen || error) return undefined;
    let isCurrent = true;
    const readNext = () =>
      readTimeCode().then(
        (next) => {
          if (isCurrent) setTimeCode(next);
        },
        (failure) => {
          if (isCurrent)
            setError(failureOf(failure, 'Something went wrong. Please try again.').message);
        },
      );
    // The wait is measured on the server's clock, to which validUntil belongs. With 15,000 ms left
    // the timer waits that long; a time already past gives 0, so the read starts at once.
    const timer = setTimeout(readNext, Math.max(0, validUntil - serverNow()));
    // Clearing the timer can't stop a read that is already under way, so the flag makes its late
    // answer or error go unused.
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [isSeen, error, validUntil]);

  // The code appears in groups of three: '123456' becomes '123 456'. The lookahead asks for a
  // further digit, so no space is left at the end.
  return (
    <Screen header={<ScreenHeader title="Staff code" onBack={leave} />}>
      {error ? (
        <ErrorState title={error} onRetry={() => setError('')} />
      ) : code ? (
        <View style={styles.code}>
          <Text color="mutedText" style={styles.centred}>
            Your Staff Security authentication number
          </Text>
          <Text selectable variant="display" color="accent" style={styles.digits}>
            {code.replace(/(\d{3})(?=\d)/g, '$1 ')}
          </Text>
          <Text variant="note" color="mutedText">
            {secondsLeft > 0 ? `Changes in ${secondsLeft} s` : 'Changing…'}
          </Text>
        </View>
      ) : (
        <LoadingState />
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  code: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.snug },
  centred: { textAlign: 'center' },
  digits: { letterSpacing: 4 },
});
