/*
 * Introduces the verification and offers one way onward. A signed-out person gets a warning and a
 * button to sign in, anyone else a button that calls start. If the journey already holds a case,
 * its number is shown and the button speaks of continuing, but the call is the same. The benefits
 * and the numbered steps are fixed content and don't reflect progress.
 */
import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { useTaskOf } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import type { Journey } from '../../journey/journey';
import { start } from '../../journey/steps';
import { Step } from '../pieces';
import { sixSteps } from '../sixSteps';
import { JourneyPage, useIsSignedOut } from './JourneyPage';

/**
 * The label also serves as the key of its card, so no two may be alike.
 */
const benefits: [IconName, string][] = [
  ['shield-checkmark-outline', 'Protects your account'],
  ['people-outline', 'Builds trust'],
  ['sparkles-outline', 'More opportunities'],
];

export function WelcomePage({ journey }: { journey: Journey }) {
  // Selects just the case, so other changes in the journey, such as a new position, don't render
  // this page's own content again.
  const current = useStore(journey.store, (state) => state.case);
  const { isBusy } = useTaskOf(journey.tasks);
  // Replaces the start button rather than disabling it. Signing in uses router.replace, which
  // takes this screen's place in the history instead of stacking on top of it.
  const isSignedOut = useIsSignedOut();
  // The step numbers are list positions plus one, so reordering sixSteps renumbers them. The first
  // row has no separator above it and is the one marked as next.
  return (
    <JourneyPage
      journey={journey}
      actions={
        isSignedOut ? (
          <Button label="Sign in again" onPress={() => router.replace('/auth')} />
        ) : (
          <Button
            label={current ? 'Continue Human Verification' : 'Begin Human Verification'}
            trailingIcon="arrow-forward"
            busy={isBusy}
            onPress={() => start(journey)}
          />
        )
      }
    >
      <IconTile icon="shield-checkmark" size={64} round />
      <Step
        n="ORVANTA HUMAN VERIFICATION"
        title="Establish Your Verified Identity"
        body="Human Verification helps Orvanta confirm that you are the person you say you are. It protects your account, builds trust and unlocks more opportunities."
      />
      <View style={styles.benefits}>
        {benefits.map(([icon, label]) => (
          <Card key={label} style={styles.benefit}>
            <Icon name={icon} size={22} color="accent" />
            <Text variant="caption" color="softText" style={styles.centred}>
              {label}
            </Text>
          </Card>
        ))}
      </View>
      {current && (
        <Text color="softText">
          We found case {current.case_number}. Continue when you’re ready.
        </Text>
      )}
      {isSignedOut && (
        <Banner
          kind="warning"
          message="For your security, please sign in again before starting identity verification."
        />
      )}
      <Card padded={false}>
        {sixSteps.map(({ icon, title, subtitle }, index) => (
          <ListRow
            key={title}
            inset
            separator={index > 0}
            title={title}
            note={subtitle}
            leading={<StepNumber number={index + 1} isNext={index === 0} />}
            trailing={<Icon name={icon} size={22} color="mutedText" />}
          />
        ))}
      </Card>
    </JourneyPage>
  );
}

/**
 * Font scaling is switched off because the circle has a fixed size, which a larger number could
 * outgrow.
 */
function StepNumber({ number, isNext }: { number: number; isNext: boolean }) {
  const colors = useColors();
  return (
    <View style={[styles.number, { backgroundColor: isNext ? colors.accent : colors.raised }]}>
      <Text variant="label" color={isNext ? 'onAccent' : 'softText'} allowFontScaling={false}>
        {number}
      </Text>
    </View>
  );
}

/**
 * The number's radius is half its width and height, 16 of 32, which makes it a circle. Change the
 * three together.
 */
const styles = StyleSheet.create({
  benefits: { flexDirection: 'row', gap: spacing.small },
  benefit: { flex: 1, alignItems: 'center', gap: spacing.small, paddingHorizontal: spacing.small },
  centred: { textAlign: 'center' },
  number: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 32,
    height: 32,
    borderRadius: 16,
  },
});
