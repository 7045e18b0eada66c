/*
 * Shows the licence agreement and holds people there until they have reached its end and their
 * acceptance is stored. The card's scroll and layout events feed useReachedEnd, which reveals the
 * accept button. Pressing it runs the recording as a task, and onAccepted follows when that
 * succeeds. A failure appears as text in the footer and leaves the button in place for another
 * try.
 */
import { ScrollView, StyleSheet, View } from 'react-native';

import { PlainFailure } from '@/base/failure';
import { pushApiUrl } from '@/config/environment';
import { openBrowser } from '@/platform/links/browser';
import { useTask } from '@/store/useTask';
import { Badge } from '@/ui/Badge';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { Screen } from '@/ui/Screen';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { darkColors, radii, sizes, spacing, ThemeColors } from '@/ui/theme';
import {
  ORVANTA_EULA_EFFECTIVE_DATE,
  ORVANTA_EULA_VERSION,
  recordEulaAcceptance,
} from '../../agreement/eula';
import { eulaIntroduction } from '../../agreement/eulaText';
import { AgreementText } from './AgreementText';
import { useReachedEnd } from './useReachedEnd';

/**
 * Serves both as the message of the failure thrown in record and as the text handed to useTask, so
 * people read the same words either way.
 */
const notRecorded = 'Orvanta could not record your acceptance on this device. Please try again.';

/**
 * Whatever goes wrong while saving is replaced by a PlainFailure with words meant for people. The
 * original error is not passed on.
 */
async function record(): Promise<void> {
  try {
    await recordEulaAcceptance();
  } catch {
    throw new PlainFailure(notRecorded);
  }
}

interface OrvantaEulaGateProps {
  /** Called once the acceptance is saved on this device. */
  onAccepted: () => void;
}

/**
 * Declining has no handler: without an acceptance onAccepted isn't called, and the footer tells
 * people to close the app.
 */
export default function OrvantaEulaGate({ onAccepted }: OrvantaEulaGateProps) {
  // Once true, isReviewed stays true while this screen is mounted, even after scrolling back up.
  // watchScrolling also carries a ref, so all of it must be spread on the one ScrollView that
  // holds the agreement.
  const [isReviewed, watchScrolling] = useReachedEnd();
  const recording = useTask(notRecorded);

  // Awaiting the task first means that onAccepted can't run ahead of the saved record. When run
  // reports no success, nothing else happens here and recording.problem supplies the message.
  async function accept() {
    if (await recording.run(record)) onAccepted();
  }

  // ThemeColors gives everything below it the dark palette, whatever the rest of the app uses. The
  // card is nested in a page that can scroll too, hence nestedScrollEnabled, which Android needs
  // for the inner view to scroll.
  return (
    <ThemeColors value={darkColors}>
      <Screen style={styles.screen}>
        <Header />
        <ScrollView
          nestedScrollEnabled
          style={styles.card}
          contentContainerStyle={styles.document}
          {...watchScrolling}
        >
          <AgreementText />
        </ScrollView>
        <View style={styles.footer}>
          <View style={styles.progress}>
            <Icon
              name={isReviewed ? 'checkmark-circle' : 'arrow-down-circle-outline'}
              size={18}
              color={isReviewed ? 'accent' : 'mutedText'}
            />
            <Text variant="label" color={isReviewed ? 'accent' : 'mutedText'} style={styles.shrink}>
              {isReviewed ? 'Agreement reviewed' : 'Scroll to review the full agreement'}
            </Text>
          </View>
          {recording.problem !== '' && (
            <Text variant="note" color="dangerText" accessibilityRole="alert" style={styles.middle}>
              {recording.problem}
            </Text>
          )}
          {isReviewed && (
            <Button
              label="Accept & Continue"
              trailingIcon="arrow-forward"
              busy={recording.isBusy}
              busyLabel="Recording acceptance…"
              onPress={accept}
            />
          )}
          <Text variant="caption" color="mutedText" style={styles.middle}>
            To decline, close Orvanta without accepting this Agreement.
          </Text>
        </View>
      </Screen>
    </ThemeColors>
  );
}

/**
 * Stands outside the card, so its height comes off the room for the agreement, and reading it
 * doesn't count towards reaching the end.
 */
function Header() {
  return (
    <View style={styles.header}>
      <View style={styles.brand}>
        <View aria-hidden style={styles.logo}>
          <Text allowFontScaling={false} style={styles.logoLetter}>
            O
          </Text>
        </View>
        <View style={styles.fill}>
          <Text variant="heading">Orvanta</Text>
          <Text variant="overline" color="mutedText">
            END USER LICENCE AGREEMENT
          </Text>
        </View>
        <Badge label={`v${ORVANTA_EULA_VERSION}`} />
      </View>
      <Text variant="note" color="mutedText" style={styles.effective}>
        Effective {ORVANTA_EULA_EFFECTIVE_DATE}
      </Text>
      <Text variant="note" color="softText">
        {eulaIntroduction}
      </Text>
      <Touchable
        accessibilityRole="link"
        feedback="fade"
        // Nothing to do without a browser: the agreement itself is on this page.
        onPress={() => openBrowser(pushApiUrl('/push/privacy-policy')).catch(() => {})}
        style={styles.link}
      >
        <Icon name="shield-checkmark-outline" size={18} color="accent" />
        <Text variant="label" color="accent" style={styles.shrink}>
          Read Orvanta Privacy Policy
        </Text>
        <Icon name="open-outline" size={15} color="accent" />
      </Touchable>
    </View>
  );
}

/**
 * These styles are built once, outside the component, where the ThemeColors context can't be read.
 * The card therefore takes its border and background from darkColors directly, and both places
 * must change together if the palette does. The accept button makes the footer taller and the card
 * shorter when it appears, and useReachedEnd answers that by scrolling to the end again.
 */
const styles = StyleSheet.create({
  screen: { gap: 0 },
  fill: { flex: 1 },
  shrink: { flexShrink: 1 },
  header: { gap: spacing.tiny, paddingTop: 14, paddingBottom: spacing.small },
  brand: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  logo: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 44,
    height: 44,
    borderRadius: 13,
    backgroundColor: '#1196E8',
  },
  logoLetter: { fontSize: 22, lineHeight: 28, fontWeight: '700', color: '#FFFFFF' },
  effective: { marginTop: spacing.snug },
  link: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: spacing.small,
    minHeight: sizes.touch,
  },
  // Takes the room that is left. With large fonts that is little, and then the whole page scrolls.
  card: {
    flexBasis: 0,
    flexGrow: 1,
    minHeight: 220,
    borderWidth: 1,
    borderColor: darkColors.border,
    borderRadius: radii.large,
    backgroundColor: darkColors.surface,
  },
  document: { padding: 18 },
  footer: { gap: spacing.snug, paddingTop: 14 },
  progress: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.small,
  },
  middle: { textAlign: 'center' },
});
