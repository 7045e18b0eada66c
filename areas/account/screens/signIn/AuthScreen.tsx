/*
 * Hosts the whole sign-in: it creates one SignIn object, runs its jobs while mounted and shows the
 * view for the current step. Steps share their state through signIn.store, and a change of step
 * there swaps the page. The landing page has its own layout, while the other steps appear in a
 * card between a common header and footer.
 */
import { type ComponentType, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { cipherName } from '@/base/crypto/deviceKeys';
import { Card } from '@/ui/Card';
import { DoublePressShield } from '@/ui/DoublePressShield';
import { Icon } from '@/ui/Icon';
import { Logo } from '@/ui/Logo';
import { Screen } from '@/ui/Screen';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { useKeyboardShown } from '@/ui/useKeyboardShown';
import { continueMakJourney, evaluateMak } from '../../signIn/keySteps';
import { createSignIn, goBack, type SignIn, type SignInStep } from '../../signIn/signIn';
import { runSignIn } from '../../signIn/signInJobs';
import { CallStep } from './CallStep';
import { CodeStep } from './CodeStep';
import { KeyEntryStep, RecoveryReviewStep } from './KeyEntryStep';
import { IssuedKeyStep, RecoveredKeyStep } from './KeyShownStep';
import { LandingPage } from './LandingPage';
import { MAKView } from './MAKView';
import { PhoneStep } from './PhoneStep';
import { ProfileStep } from './ProfileStep';
import { ProductName, useWork } from './stepPieces';

/**
 * The Record type demands a view for each step except landing, so a new SignInStep won't compile
 * until it has an entry here.
 */
const stepViews: Record<Exclude<SignInStep, 'landing'>, ComponentType<{ signIn: SignIn }>> = {
  phone: PhoneStep,
  call: CallStep,
  otp: CodeStep,
  profile: ProfileStep,
  mak: JourneyStep,
  mak_entry: KeyEntryStep,
  mak_issued: IssuedKeyStep,
  mak_recovery_issued: RecoveredKeyStep,
  mak_recovery_manual: RecoveryReviewStep,
};

/**
 * Adapts MAKView, which works with plain props, to the signIn object that the other step views
 * take directly. Going back from here leads to the otp step.
 */
function JourneyStep({ signIn }: { signIn: SignIn }) {
  // Without a selector this follows the whole store, so any change in it renders the step again.
  const { journey, keyError } = useStore(signIn.store);
  const isBusy = useWork(signIn);
  return (
    <MAKView
      journey={journey}
      loading={isBusy('key')}
      error={keyError}
      onContinue={() => continueMakJourney(signIn)}
      onRetry={() => evaluateMak(signIn)}
      onBack={() => goBack(signIn, 'otp')}
    />
  );
}

/** Signs in or registers. The root layout leaves this screen as soon as there is an account. */
export function AuthScreen() {
  // The function itself is passed, not its result, so React calls it for the first render and
  // keeps that one object until the screen unmounts.
  const [signIn] = useState(createSignIn);
  // What runSignIn returns becomes the cleanup of the effect, so the arrow must keep returning it.
  useEffect(() => runSignIn(signIn), [signIn]);
  // Both selectors stand above the early return because hooks must run on each render. They also
  // limit renders here to changes of these two values, so typing in a field doesn't redraw the
  // whole page.
  const isReady = useStore(signIn.store, (state) => state.isReady);
  const step = useStore(signIn.store, (state) => state.step);
  // Wait for the saved state: the landing page would only flash up.
  if (!isReady) return <Screen>{null}</Screen>;
  return (
    <View style={styles.fill}>
      {step === 'landing' ? (
        <LandingPage signIn={signIn} />
      ) : (
        <StepPage signIn={signIn} step={step} />
      )}
      <DoublePressShield page={step} />
    </View>
  );
}

/**
 * Landing is excluded because stepViews has no entry for it. AuthScreen has to branch on it before
 * rendering StepPage.
 */
interface StepPageProps {
  signIn: SignIn;
  step: Exclude<SignInStep, 'landing'>;
}

function StepPage({ signIn, step }: StepPageProps) {
  const StepView = stepViews[step];
  // On small phones the header and the open keyboard leave no room for the form.
  const hasHeader = !useKeyboardShown();
  // A changed key also mounts the page anew, so component state inside a step is lost on leaving
  // it. Anything a later step needs belongs in signIn.store.
  return (
    // The key scrolls each step to its top.
    <Screen key={step} style={styles.page}>
      {hasHeader && (
        <View style={styles.header}>
          <Logo size={64} />
          <ProductName variant="title" style={styles.name} />
          <Text variant="overline" color="mutedText" style={styles.centred}>
            ORVANTA ACCOUNT VERIFICATION
          </Text>
        </View>
      )}
      <Card style={styles.card}>
        <StepView signIn={signIn} />
      </Card>
      <View style={styles.footer}>
        <Icon name="lock-closed" size={13} color="mutedText" />
        <Text variant="caption" color="mutedText" style={styles.shrink}>
          End-to-end encrypted · {cipherName}
        </Text>
      </View>
    </Screen>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  page: { justifyContent: 'center', gap: spacing.gutter, paddingTop: spacing.gutter },
  header: { alignItems: 'center', gap: spacing.tiny },
  name: { marginTop: 10 },
  centred: { textAlign: 'center' },
  card: { gap: spacing.medium, paddingTop: spacing.large, paddingHorizontal: spacing.gutter },
  shrink: { flexShrink: 1 },
  footer: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6 },
});
