/*
 * Shows a key that the server has issued, so that the person can save it before going on. One step
 * serves an issued key, the other a replacement after recovery; both read the key and its token
 * from the sign-in store, offer copying by panel and button, and end by confirming that key. The
 * confirmation stays disabled until the values it checks for are there.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { upgradeJourney } from '../../signIn/journeys';
import { confirmIssuedKey, confirmRecoveredKey } from '../../signIn/keySteps';
import { copyToClipboard } from '../../signIn/outsideApps';
import type { SignIn } from '../../signIn/signIn';
import { CodePanel, ErrorLine, StepHeading, useWork } from './stepPieces';

/** The server has made another key since, so one that was written down opens nothing. */
const ReplacementNotice = ({ signIn }: { signIn: SignIn }) =>
  useStore(signIn.store, (state) => state.replacesKey) && (
    <Banner
      kind="warning"
      message="This is a new MAK. One that you saved before no longer counts."
    />
  );

/** The key is shown only once. */
export function IssuedKeyStep({ signIn }: { signIn: SignIn }) {
  const colors = useColors();
  const state = useStore(signIn.store);
  // The button needs both issuedKey and issuanceToken: with a key but an empty token, it stays
  // disabled. An upgrade leaves out the line about saving under the heading, but the label and the
  // notice further down remain. An empty copyNotice shows no banner.
  const { issuedKey, issuanceToken, issuedJourney, copyNotice, message } = state;
  const isBusy = useWork(signIn);
  // The panel and the button share this, so both copy the same key under the same name.
  const copy = () => copyToClipboard(signIn, issuedKey, 'MAK');
  return (
    <>
      <View style={styles.heading}>
        <Text variant="heading">Your Orvanta MAK</Text>
        {issuedJourney !== upgradeJourney && (
          <Text variant="note" color="mutedText">
            Save this MAK before continuing.
          </Text>
        )}
      </View>
      <ReplacementNotice signIn={signIn} />
      <CodePanel label="YOUR MAK" value={issuedKey} selectable onPress={copy} />
      <Button kind="quiet" icon="copy-outline" label="Copy MAK" onPress={copy} />
      <Text variant="label">Save this MAK.</Text>
      <View style={[styles.notice, { backgroundColor: colors.warningSoft }]}>
        <Text variant="label">Protect your Master Access Key (MAK)</Text>
        <Text variant="note" color="softText">
          This is your Master Access Key (MAK). Store it securely and do not share it. This exact
          MAK cannot be re-issued. If it is lost, account recovery must create a replacement MAK and
          invalidate the old one.
        </Text>
      </View>
      {copyNotice !== '' && <Banner message={copyNotice} />}
      <ErrorLine message={message} />
      <Button
        label="Continue"
        busy={isBusy('main')}
        disabled={!issuedKey || !issuanceToken}
        onPress={() => confirmIssuedKey(signIn)}
      />
    </>
  );
}

/**
 * Differs from IssuedKeyStep in what it needs and where its errors come from: the button also
 * waits for recoveryId, the work is 'key' rather than 'main', and errors are read from keyError
 * instead of message. Mixing up these names would leave the button without its busy state or the
 * error unseen.
 */
export function RecoveredKeyStep({ signIn }: { signIn: SignIn }) {
  const { issuedKey, issuanceToken, recoveryId, keyError } = useStore(signIn.store);
  const isBusy = useWork(signIn);
  const copy = () => copyToClipboard(signIn, issuedKey, 'Replacement MAK');
  return (
    <>
      <StepHeading
        title="Your replacement MAK"
        line="Orvanta approved recovery from this authorized device. Save this new MAK securely. Your old MAK will stop working after recovery completes."
      />
      <ReplacementNotice signIn={signIn} />
      <CodePanel label="REPLACEMENT MAK" value={issuedKey} selectable onPress={copy} />
      <Button kind="quiet" icon="copy-outline" label="Copy replacement MAK" onPress={copy} />
      <ErrorLine message={keyError} />
      <Button
        label="I have saved my new MAK"
        busy={isBusy('key')}
        disabled={!issuedKey || !issuanceToken || !recoveryId}
        onPress={() => confirmRecoveredKey(signIn)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  heading: { gap: spacing.tiny },
  notice: { gap: spacing.tiny, padding: 14, borderRadius: radii.medium },
});
