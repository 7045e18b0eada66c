/*
 * Closes the request form with a card on how far its pictures and videos are stored and a button
 * that sends the request to the chosen tailor. Both parts read the same requestForm state, so a
 * running preparation moves the card's bar and also keeps the button busy. Sending runs through
 * useTask, which holds the busy state and the problem text drawn in the banner. The button isn't
 * blocked by what is missing; a change there just clears the last problem.
 */
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet, View } from 'react-native';

import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { type Colors, spacing, useColors } from '@/ui/theme';
import { findTailor, requestTailorRecord } from '../../../clients/handshakes/findTailor';
import { ownMeasurements } from '../../../clients/measurements/ownMeasurements';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { requestForm } from '../../requestForm';
import { mediaOfForm, prepareRequestMedia, stylesOf } from '../../requestMedia';
import { missingInRequest, sendJobRequestToTailor } from '../../sendRequest';

/** The button, with all that may be in its way. */
export function SendRequest() {
  const workspace = useWorkspace();
  const { preparing, reading } = useSlice(requestForm, (now) => now);
  const sending = useTask('Send failed. Please try again.');
  // Drawn again whenever another one is chosen.
  useSlice(findTailor, (now) => now.requestTailor);
  const name = requestTailorRecord(workspace)?.businessName;
  // The result is dropped on purpose: the call is here for its subscription. missingInRequest gets
  // just the workspace, so without this line a newly saved measurement would not draw the button
  // again and an outdated problem could stay on screen.
  useSlice(ownMeasurements, (now) => now.individualMeasurements);
  const missing = missingInRequest(workspace);
  // As an effect event, clear can be called without being a dependency, so the effect below runs
  // when missing changes and not after each drawing. Otherwise the banner could vanish right after
  // a failed try.
  const forgetProblem = useEffectEvent(sending.clear);
  // What the last try has said was missing may be there now.
  useEffect(() => forgetProblem(), [missing]);
  // The busy label names the first cause that holds: with reading at 2 and preparing true, it says
  // that pictures are loading, and the sending text is left for when neither applies.
  return (
    <View style={styles.group}>
      <Preparation />
      {sending.problem !== '' && <Banner kind="error" message={sending.problem} />}
      <Button
        label={name ? `Send Request to ${name}` : 'Send Request'}
        busy={sending.isBusy || preparing || reading > 0}
        busyLabel={
          reading
            ? 'Loading Your Pictures...'
            : preparing
              ? 'Preparing Fabric & Style...'
              : 'Sending Request...'
        }
        onPress={() => void sending.run(() => sendJobRequestToTailor(workspace))}
      />
      <Text variant="caption" color="mutedText" style={styles.hint}>
        The tailor will review these details and confirm pricing before your order opens.
      </Text>
    </View>
  );
}

/** How far the pictures and videos are stored for the tailor. */
function Preparation() {
  const workspace = useWorkspace();
  const colors = useColors();
  const form = useSlice(requestForm, (now) => now);
  const { preparing, preparationError: error } = form;
  const media = mediaOfForm(form);
  // With no media at all, every() gives true, so an empty form counts as ready and gets its own
  // message below.
  const isReady = media.every(({ stored }) => stored);
  // A percentage left from an earlier run must not count for new media. If progress is 100 and a
  // picture that isn't stored is added, both conditions are false and the bar falls back to 0.
  const progress = preparing || isReady ? form.progress : 0;
  // stateOf is hoisted, but it reads error, progress, media and isReady, so this call has to stay
  // below those constants.
  const [state, color, message] = stateOf();

  function stateOf(): [string, keyof Colors, string] {
    // A failure is tested before preparing, so its message wins when both are set.
    if (error) {
      return [
        'FAILED',
        'dangerText',
        'Your fabric or style reference could not be prepared. Please retry before sending.',
      ];
    }
    if (preparing) {
      return [`${progress}%`, 'softText', 'Preparing your fabric and style references...'];
    }
    if (!isReady) {
      return [`${progress}%`, 'mutedText', 'Waiting for fabric and style preparation.'];
    }
    return [
      '100% READY',
      'success',
      media.length
        ? 'Your fabric and style references are ready.'
        : 'No fabric or style reference attached — request is ready.',
    ];
  }

  // The card shows how it went.
  const prepare = () => void prepareRequestMedia(workspace).catch(() => {});
  return (
    <Card style={styles.card}>
      <View style={styles.line}>
        <Text variant="strong" style={styles.fill}>
          Fabric & Style Preparation
        </Text>
        <Text variant="overline" color={color} accessibilityLiveRegion="polite">
          {state}
        </Text>
      </View>
      <View style={[styles.track, { backgroundColor: colors.pressed }]}>
        <View style={[styles.bar, { width: `${progress}%`, backgroundColor: colors.accent }]} />
      </View>
      <Text variant="note" color="mutedText">
        {message}
      </Text>
      {error !== '' && (
        <>
          <Text selectable variant="caption" color="mutedText">
            {`Test detail: ${error}`}
          </Text>
          <Button compact kind="quiet" label="Retry Fabric & Style" onPress={prepare} />
        </>
      )}
      {error === '' && !preparing && !isReady && stylesOf(form).length > 0 && (
        <Button compact kind="quiet" label="Prepare Style References" onPress={prepare} />
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  group: { gap: spacing.snug },
  hint: { textAlign: 'center' },
  card: { gap: spacing.small },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  fill: { flex: 1 },
  track: { height: 3, borderRadius: 2, overflow: 'hidden' },
  bar: { height: 3, borderRadius: 2 },
});
