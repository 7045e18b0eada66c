/*
 * Shows the number to call, the time remaining and a button to check by hand, and offers RCS or
 * SMS as other ways to verify. All values come from the sign-in store, and the presses call
 * functions of the sign-in modules that receive the same signIn object. The chosen method decides
 * which extra panel and which links appear.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { groupNumber } from '@/base/phoneCountries';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import {
  changeNumber,
  pollCallVerification,
  startRcsVerification,
  startSmsVerification,
} from '../../signIn/numberSteps';
import { openCallDialer, openRcsComposer, openSmsComposer } from '../../signIn/outsideApps';
import type { SignIn } from '../../signIn/signIn';
import { BackLink, CodePanel, ErrorLine, StepHeading, useWork } from './stepPieces';

/**
 * Counted in seconds and inclusive: 11 still has the normal colour, 10 has the warning colour. At
 * 0 the warning colour stays and a note says that calling is still possible.
 */
const lastSeconds = 10;

/**
 * The keys must match the values of method other than 'call', as CallStep looks its entry up by
 * that name. Hint, line and open belong together, so the text people read fits the app that the
 * press opens.
 */
const composers = {
  rcs: {
    hint: 'Tap to copy code and open messaging',
    line: 'Send this code to the Orvanta verification number using RCS.',
    open: openRcsComposer,
  },
  sms: {
    hint: 'Tap to copy code and open SMS',
    line: 'Send this code to the Orvanta verification number by SMS.',
    open: openSmsComposer,
  },
};

/**
 * The method moves one way through the links offered here. With 'call' both RCS and SMS are
 * offered and there is no code panel; with 'rcs' the panel appears and SMS remains; with 'sms'
 * there is the panel and no link. The number to call stays visible in all three cases.
 */
export function CallStep({ signIn }: { signIn: SignIn }) {
  // Reads the store without a selector, so each change of countdown renders the step again, which
  // keeps the seconds current.
  const { verificationPhone, targetNumber, method, challenge, countdown, message } = useStore(
    signIn.store,
  );
  const isBusy = useWork(signIn);
  // Null stands for calling, where there is no code to send. Testing for 'call' first also narrows
  // the type, so the lookup can't miss.
  const composer = method === 'call' ? null : composers[method];
  return (
    <>
      <StepHeading
        title="Verify your phone number"
        line="Call the number below from the phone number you entered."
      />
      {/* Shown because a mistyped number would wait for ever. */}
      <Text variant="label">{`You entered ${groupNumber(verificationPhone)}`}</Text>
      <CodePanel
        label="VERIFICATION NUMBER"
        value={groupNumber(targetNumber) || 'Loading...'}
        hint="Tap to copy number and open dialer"
        onPress={() => openCallDialer(signIn)}
      />
      <Text variant="note" color="mutedText">
        When Orvanta receives the call, verification will continue automatically.
      </Text>
      <View style={styles.time}>
        <Text variant="overline" color="mutedText">
          TIME REMAINING
        </Text>
        <Text
          variant="heading"
          accessibilityRole="none"
          color={countdown <= lastSeconds ? 'warning' : 'text'}
        >
          {`${countdown}s`}
        </Text>
      </View>
      {countdown === 0 && <Text variant="note">You can still call the number above.</Text>}
      <ErrorLine message={message} />
      <Button
        kind="quiet"
        label="Check verification"
        busy={isBusy('check')}
        onPress={() => pollCallVerification(signIn, true)}
      />
      {composer && (
        <>
          <CodePanel
            label="VERIFICATION CODE"
            value={challenge}
            hint={composer.hint}
            onPress={() => composer.open(signIn)}
          />
          <Text variant="note" color="mutedText">
            {composer.line}
          </Text>
        </>
      )}
      {method !== 'sms' && (
        <View style={styles.others}>
          {method === 'call' && (
            <Button
              compact
              kind="link"
              label="Verify with RCS"
              busy={isBusy('rcs')}
              style={styles.other}
              onPress={() => startRcsVerification(signIn)}
            />
          )}
          <Button
            compact
            kind="link"
            label="Verify with SMS"
            busy={isBusy('sms')}
            style={styles.other}
            onPress={() => startSmsVerification(signIn)}
          />
        </View>
      )}
      <BackLink label="← Back to phone number" onPress={() => changeNumber(signIn)} />
    </>
  );
}

/**
 * The negative margin takes back part of the card's gap around the links. flexGrow shares the row
 * between two links or gives it all to one, and flexWrap moves the second link down when large
 * fonts need the room.
 */
const styles = StyleSheet.create({
  time: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  others: { flexDirection: 'row', flexWrap: 'wrap', marginVertical: -spacing.small },
  other: { flexGrow: 1, paddingHorizontal: spacing.small },
});
