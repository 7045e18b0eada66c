/*
 * Leads a person through changing the account's phone number inside one sheet. A NumberChange
 * carries the whole flow: its store holds the open state, the step and the typed values, and its
 * tasks hold the busy flag and the problem to show. The sheet turns the step into a component,
 * each step hands its action to runStep, and another step appears when the store's step changes.
 * The components do not set the step themselves, so the order is not decided here. Typed text is
 * filtered or formatted before typeInto stores it.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { CodePanel, ErrorLine } from '@/areas/account/screens/signIn/stepPieces';
import { formatKey, isWholeKey } from '@/areas/account/signIn/keySteps';
import { groupNumber } from '@/base/phoneCountries';
import { copyText } from '@/platform/touch/clipboard';
import { useAppStore } from '@/store/appStore';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { SectionLabel } from '@/ui/SectionLabel';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import {
  checkPhoneChangeVerification,
  closeNumberChange,
  completePhoneChange,
  type NumberChange,
  runStep,
  startPhoneChangeVerification,
  typeInto,
  verifyPhoneChangeOtp,
} from '../../profile/numberChange';
import { useSettings } from '../shell/useSettings';

interface StepProps {
  /**
   * Passed down by the sheet, so that all steps work on the same store and tasks as the sheet
   * itself.
   */
  change: NumberChange;
}

/**
 * The keys must match the values that step takes in the store; a new step needs an entry here.
 */
const steps = { phone: NumberStep, call: CallStep, otp: CodeStep, mak: KeyStep };

/** Three proofs in turn: a call from the new number, the code that follows, and the account's key. */
export function NumberChangeSheet({ change }: StepProps) {
  const { isOpen, step } = useStore(change.store);
  // One error line below the step serves all of them, so a step shows no problem of its own.
  const { isBusy, problem } = useTaskOf(change.tasks);
  // Comes from the signed-in user and not from the change, so it stays the old number until the
  // user in the app store is updated. Without a user or a phone, Not available can stand in.
  const phone = useAppStore((state) => state.user?.phone);
  const Step = steps[step];
  // Used by the sheet's own close and by Cancel. Only Cancel is disabled while busy, so
  // closeNumberChange can also be called in the middle of a step.
  const close = () => closeNumberChange(change);
  return (
    <Sheet visible={isOpen} title="Change phone number" onClose={close}>
      <Text variant="note" color="mutedText">
        Your Orvanta Identity will remain the same. The new number must be verified and your MAK is
        required.
      </Text>
      <View style={styles.current}>
        <SectionLabel>CURRENT NUMBER</SectionLabel>
        <Text variant="strong">{groupNumber(phone ?? '') || 'Not available'}</Text>
      </View>
      <Step change={change} />
      <ErrorLine message={problem} />
      <Button compact kind="quiet" label="Cancel" disabled={isBusy} onPress={close} />
    </Sheet>
  );
}

/**
 * Takes a single string as its child; text with values in it has to be joined before it is passed.
 */
const Note = ({ children }: { children: string }) => (
  <Text variant="note" color="mutedText">
    {children}
  </Text>
);

/**
 * Everything but digits and plus signs is dropped while typing, so +234 803-123 is stored as
 * +234803123.
 */
function NumberStep({ change }: StepProps) {
  const { newNumber } = useStore(change.store);
  const { isBusy } = useTaskOf(change.tasks);
  // Shared by the keyboard's submit key and the button. The number is not passed along; the action
  // has to find it in the change.
  const verify = () => void runStep(change, startPhoneChangeVerification);
  return (
    <>
      <TextField
        label="NEW PHONE NUMBER"
        placeholder="+2348031234567"
        keyboardType="phone-pad"
        autoComplete="tel"
        value={newNumber}
        onChangeText={(text) => typeInto(change, { newNumber: text.replace(/[^\d+]/g, '') })}
        onSubmitEditing={verify}
      />
      <Note>Enter the complete international number including the + country code.</Note>
      <Button label="Verify new number" busy={isBusy} onPress={verify} />
    </>
  );
}

/**
 * The proof runs from the person to the service: they call from the new number, and the button
 * then asks whether that call has been noticed. Nothing is typed in this step.
 */
function CallStep({ change }: StepProps) {
  // The number to call, not the new one. It is shown grouped but copied as stored, and a dash
  // stands in when it is empty. A failed copy is passed over in silence; the number stays on
  // screen and can be selected by hand.
  const { targetNumber } = useStore(change.store);
  const { isBusy } = useTaskOf(change.tasks);
  return (
    <>
      <Note>
        Using the new phone number, place a call to the Orvanta verification number below. The call
        does not need to be answered.
      </Note>
      <CodePanel
        selectable
        label="FLASH CALL VERIFICATION"
        value={groupNumber(targetNumber) || '—'}
        hint="Tap to copy"
        onPress={() => void copyText(targetNumber).catch(() => {})}
      />
      <Button
        label="I have called — check verification"
        busy={isBusy}
        onPress={() => void runStep(change, checkPhoneChangeVerification)}
      />
    </>
  );
}

/**
 * A received code is not filled in by itself. It shows as a panel, and a tap on that puts it into
 * the field; while it is empty there is no panel and the code has to be typed.
 */
function CodeStep({ change }: StepProps) {
  // typedCode loses its non-digits first and is cut to six after that: 12 34-5678 becomes 12345678
  // and then 123456. Cutting first would let the space and the dash use up places and leave only
  // 1234.
  const { receivedCode, typedCode } = useStore(change.store);
  const { isBusy } = useTaskOf(change.tasks);
  const verify = () => void runStep(change, verifyPhoneChangeOtp);
  return (
    <>
      {receivedCode !== '' && (
        <CodePanel
          label="RECEIVED OTP"
          value={receivedCode}
          onPress={() => typeInto(change, { typedCode: receivedCode })}
        />
      )}
      <TextField
        label="AUTHENTICATION OTP"
        placeholder="Enter OTP"
        keyboardType="number-pad"
        autoComplete="one-time-code"
        value={typedCode}
        onChangeText={(text) =>
          typeInto(change, { typedCode: text.replace(/\D/g, '').slice(0, 6) })
        }
        onSubmitEditing={verify}
      />
      <Button label="Verify OTP" busy={isBusy} onPress={verify} />
    </>
  );
}

/**
 * The button stays disabled until isWholeKey accepts the key. Unlike the number and code fields,
 * this one has no submit handler, so the change is authorized by a press of the button alone.
 */
function KeyStep({ change }: StepProps) {
  // Only this step needs the page: completePhoneChange takes it and returns the action for
  // runStep, while the other actions are passed as they are.
  const page = useSettings();
  // Stored as formatKey returns it, so isWholeKey has to understand the formatted text.
  const { typedKey } = useStore(change.store);
  const { isBusy } = useTaskOf(change.tasks);
  return (
    <>
      <Note>
        The new number is verified. Enter the MAK permanently assigned to this Orvanta Identity to
        authorize the change.
      </Note>
      <TextField
        secureTextEntry
        label="MASTER ACCESS KEY"
        placeholder="0000-0000-0000-0000"
        keyboardType="number-pad"
        autoComplete="off"
        value={typedKey}
        onChangeText={(text) => typeInto(change, { typedKey: formatKey(text) })}
      />
      <Button
        label="Authorize number change"
        busy={isBusy}
        disabled={!isWholeKey(typedKey)}
        onPress={() => void runStep(change, completePhoneChange(page))}
      />
    </>
  );
}

const styles = StyleSheet.create({ current: { gap: spacing.tiny } });
