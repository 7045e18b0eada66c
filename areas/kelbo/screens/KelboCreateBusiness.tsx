/*
 * Shows the short business application as four steps, with a header, a row of step numbers and one
 * card at a time. What is typed, the current step, the verification result and the problem line
 * live in the session's store; the cards read them there and keep no state of their own. Each
 * focus of the screen checks the verification again, and the last step offers submission in place
 * of going on. The step number is an index into both `stepNames` and `stepCards`, so these have to
 * keep the same order.
 */
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { inTitle } from '@/base/inWords';
import { useLeave } from '@/navigation/useLeave';
import { useAppStore } from '@/store/appStore';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { LoadingState } from '@/ui/LoadingState';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { radii, spacing, useColors } from '@/ui/theme';
import type { ApplicationForm } from '../registration/application';
import { lastStep, openCreateBusiness } from '../registration/createBusiness';

/**
 * What the step cards are given: the store with the form, and the calls that work on it.
 */
type Session = ReturnType<typeof openCreateBusiness>;

/** The short application for a business, outside of the feature. */
export function KelboCreateBusiness() {
  const leave = useLeave();
  const userId = useAppStore(({ user }) => user?.ovUserId ?? '');
  // With another person the key changes, so the session is made anew and nothing typed by the one
  // before remains.
  if (userId) return <CreateBusiness key={userId} userId={userId} />;
  return (
    <Screen>
      <Text>Business registration is unavailable.</Text>
      <Button kind="link" label="Return" onPress={leave} />
    </Screen>
  );
}

/**
 * Owns the session for as long as it is mounted, and draws the frame around the current card.
 */
function CreateBusiness({ userId }: { userId: string }) {
  const leave = useLeave();
  // The initializer runs on the first render only. Called directly, it would open another session
  // on every render.
  const [session] = useState(() => openCreateBusiness(userId));
  useEffect(() => session.close, [session]);
  // Also runs when somebody returns from the verification page, so that a new result shows without
  // a restart. The stable callback keeps it from running after each render.
  useFocusEffect(useCallback(() => session.check(), [session]));
  const { step, access, problem } = useStore(session.store);
  // Only `undefined` counts as still checking. Another empty value lets the card show, with "Not
  // checked yet" and a button to try again.
  const isChecking = access === undefined;
  const { isBusy } = useTaskOf(session.tasks);

  async function submit() {
    // If it was not submitted the screen stays as it is, with the form still filled in. The way
    // out is offered only after success.
    if (!(await session.submit())) return;
    brovikAlertAlert(
      'Application submitted',
      'Your business application is now waiting for Ridaviv Ozozaz review.',
      [{ text: 'Done', onPress: leave }],
    );
  }
  // The list of cards stands further down, which works because it is read while rendering, after
  // the whole module has run.
  const Step = stepCards[step] ?? Information;
  return (
    <Screen header={<ScreenHeader title="Create My Business" note="Kelbo" onBack={leave} />}>
      <Text color="softText">
        Create your business from Profile. Approval and management remain governed by Orvanta.
      </Text>
      <Steps open={step} />
      {isChecking ? (
        <LoadingState />
      ) : (
        <Card style={styles.card}>
          <Text variant="heading">{stepNames[step]}</Text>
          <Step session={session} />
        </Card>
      )}
      {problem !== '' && (
        <Text color="dangerText" accessibilityLiveRegion="polite">
          {problem}
        </Text>
      )}
      {step < lastStep ? (
        <Button label="Continue" onPress={session.goOn} />
      ) : (
        <Button
          label="Submit for review"
          busy={isBusy}
          busyLabel="Submitting…"
          disabled={isChecking}
          onPress={submit}
        />
      )}
      {step > 0 && <Button kind="quiet" label="Back" disabled={isBusy} onPress={session.goBack} />}
    </Screen>
  );
}

/**
 * Headings by step number, also used as keys in `Steps`, so no two may be equal. `lastStep` has to
 * match the last index here.
 */
const stepNames = [
  'Business information',
  'Identity verification',
  'Business documents',
  'Review & submission',
];

/**
 * Marks the way so far. With `open` at 2, the circles 1 to 3 have the accent colour, circle 4 is
 * plain, and only the third name is in full text colour.
 */
function Steps({ open }: { open: number }) {
  const colors = useColors();
  return (
    <View style={styles.steps}>
      {stepNames.map((name, index) => {
        const isReached = index <= open;
        return (
          <View key={name} style={styles.step}>
            <View
              style={[
                styles.number,
                { backgroundColor: isReached ? colors.accent : colors.raised },
              ]}
            >
              <Text variant="label" color={isReached ? 'onAccent' : 'mutedText'}>
                {index + 1}
              </Text>
            </View>
            <Text
              variant="caption"
              color={index === open ? 'text' : 'mutedText'}
              style={styles.name}
            >
              {name}
            </Text>
          </View>
        );
      })}
    </View>
  );
}

/**
 * The fields in the order in which they show. `sent` is left out because it is not something to
 * type. The number is the most characters the field accepts.
 */
const inputs: [key: Exclude<keyof ApplicationForm, 'sent'>, placeholder: string, limit: number][] =
  [
    ['legalName', 'Legal business name', 180],
    ['tradingName', 'Trading name (optional)', 180],
    ['category', 'Category', 180],
    ['description', 'What does the business do?', 4000],
  ];

/**
 * Draws one field per entry of `inputs`. A change copies the form and replaces a single key, so
 * the other answers stay, also when the person goes to another step and back.
 */
function Information({ session: { store } }: { session: Session }) {
  const { form } = useStore(store);
  return inputs.map(([key, placeholder, limit]) => (
    <TextField
      key={key}
      hidesLabel
      label={placeholder}
      placeholder={placeholder}
      maxLength={limit}
      multiline={key === 'description'}
      value={form[key]}
      onChangeText={(text) => store.setState({ form: { ...form, [key]: text } })}
    />
  ));
}

/**
 * Opens the page on top of this one; the check on focus picks up the result afterwards.
 */
const VerificationButton = () => (
  <Button
    compact
    kind="quiet"
    label="Open Human Verification"
    onPress={() => router.push('/human-verification')}
  />
);

/**
 * Shared by the verification card and the summary, so that both say the same about a missing
 * check.
 */
const unchecked = 'Not checked yet';

/**
 * Reads only `access` from the store, so typing in the form doesn't concern it.
 */
function Verification({ session }: { session: Session }) {
  const access = useStore(session.store, (now) => now.access);
  // A temporary grant is worth a mention only while full verification is lacking; with both, the
  // addition is left out.
  const isTemporary = access?.popActive && !access.fullVerified;
  // Three cases: no result yet, a result with a case, and a result without one. The icon goes by
  // `allowed` instead, so text and icon can differ.
  const status = !access
    ? unchecked
    : access.case
      ? `HV: ${inTitle(access.case.status)}${isTemporary ? ' · Dezev ir Edad active (temporary)' : ''}`
      : 'No Human Verification case found.';
  return (
    <>
      <Text color="softText">
        Kelbo uses your existing Human Verification record. You can submit after full Human
        Verification or while an authorized temporary Dezev ir Edad (PoP) grant is active.
      </Text>
      <View style={styles.line}>
        <Icon
          name={access?.allowed ? 'checkmark-circle' : 'alert-circle'}
          color={access?.allowed ? 'accent' : 'pending'}
        />
        <Text style={styles.fill}>{status}</Text>
      </View>
      {access ? (
        <VerificationButton />
      ) : (
        <Button compact kind="quiet" label="Try again" onPress={session.check} />
      )}
    </>
  );
}

/**
 * Text and a link only: it takes nothing from the session and stores nothing.
 */
const Documents = () => (
  <>
    <Text color="softText">
      Business document submission is subject to Ridaviv Ozozaz review. No document upload is
      claimed complete here.
    </Text>
    <VerificationButton />
  </>
);

/**
 * Reads the answers from the store for a last look. A result without a case shows as "Not
 * completed", a missing result as "Not checked yet".
 */
function Review({ session: { store } }: { session: Session }) {
  const { form, access } = useStore(store);
  return (
    <>
      <Text>{`Legal name: ${form.legalName}`}</Text>
      <Text>{`Category: ${form.category}`}</Text>
      <Text>{`Human Verification: ${access ? (access.case?.status ?? 'Not completed') : unchecked}`}</Text>
      <Text variant="note" color="mutedText">
        After submission, Ridaviv Ozozaz reviews the application. It is not publicly visible while
        pending.
      </Text>
    </>
  );
}

/**
 * By step number, like `stepNames`. `Documents` and the array are both constants, so the array has
 * to stand below it.
 */
const stepCards = [Information, Verification, Documents, Review];

/**
 * `step` takes an equal share of the row, so the circles stay evenly spaced however long the names
 * are.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  steps: { flexDirection: 'row', gap: spacing.small },
  step: { flex: 1, alignItems: 'center', gap: spacing.tiny },
  number: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 28,
    height: 28,
    borderRadius: radii.round,
  },
  name: { textAlign: 'center' },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  fill: { flex: 1 },
});
