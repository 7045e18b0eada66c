/*
 * Draws one alert as a dark card over a scrim: service label, glyph tile, title, message and a
 * column of answer buttons. It keeps no state: the caller decides when the card is visible, and
 * pressing an answer only runs that answer's callback. The kind of alert picks accent, glyph and
 * fill from a shared table, while a button's own style can override the fill. The palette is set
 * to the dark one for the card's contents, whatever theme the screens below use.
 */
import { ScrollView, StyleSheet, View } from 'react-native';

import { type AlertButton, DEFAULT_ALERT_BUTTON } from '@/base/alerts/alertBus';
import { translucent } from '../colors';
import { Overlay } from '../Overlay';
import { Text } from '../Text';
import { Touchable } from '../Touchable';
import { darkColors, radii, spacing, ThemeColors } from '../theme';
import { type AlertKind, alertKinds } from './alertKinds';

interface BrovikAlertProps {
  visible: boolean;
  /** Unknown kinds look like "success". */
  type?: AlertKind | (string & {});
  title: string;
  message: string;
  /**
   * Runs for the single button that stands in for an empty list, and for a close request when no
   * answer has the cancel style.
   */
  onOk?: () => void;
  okLabel?: string;
  /**
   * An empty list still gives one button, made from `okLabel` and `onOk`.
   */
  buttons?: AlertButton[];
  serviceLabel?: string;
  /** Draws nothing by itself: `type` has the colours of a brand. */
  brand?: string;
}

export default function BrovikAlert({
  visible,
  type = 'success',
  title,
  message,
  onOk,
  okLabel = 'OK',
  buttons = [],
  serviceLabel = 'Orvanta',
}: BrovikAlertProps) {
  // A kind missing from the table, say "notice", gets the green tick of "success" instead of
  // undefined colours.
  const { accent, glyph, tintShare, fill } =
    alertKinds[type in alertKinds ? (type as AlertKind) : 'success'];
  // Never empty, so the card can't appear without a way to answer it. `okLabel` counts only when
  // the caller passes no buttons.
  const answers = buttons.length > 0 ? buttons : [{ text: okLabel, onPress: onOk }];
  // The first cancel answer also takes the overlay's close request, so going back has the same
  // result as pressing it. If that answer has no callback, the request does nothing: `onOk` isn't
  // tried in its place.
  const cancel = answers.find((button) => button.style === 'cancel');
  // `translucent` appends the opacity as two hex digits, so accents must be written as #RRGGBB.
  // For "success" the border becomes #22C55E73, as 0.45 × 255 rounds to 115, which is 73 in hex.
  const tile = {
    backgroundColor: translucent(accent, tintShare),
    borderColor: translucent(accent, 0.45),
  };

  // A destructive answer takes the red of the error kind even in an "info" alert. Answers without
  // a style take the fill of the alert's own kind.
  function fillOf(button: AlertButton) {
    if (button.style === 'cancel') return styles.cancel;
    return { backgroundColor: button.style === 'destructive' ? alertKinds.error.fill : fill };
  }

  return (
    <Overlay
      transparent
      visible={visible}
      aria-label={title}
      animationType="fade"
      onRequestClose={cancel ? cancel.onPress : onOk}
    >
      <ThemeColors value={darkColors}>
        <ScrollView style={styles.backdrop} contentContainerStyle={styles.middle}>
          <View accessibilityRole="alert" accessibilityViewIsModal style={styles.card}>
            <Text variant="overline" style={[styles.service, { color: accent }]}>
              {serviceLabel}
            </Text>
            <View aria-hidden style={[styles.tile, tile]}>
              <Text allowFontScaling={false} style={[styles.glyph, { color: accent }]}>
                {glyph}
              </Text>
            </View>
            <Text variant="heading" style={styles.title}>
              {title}
            </Text>
            <Text variant="note" color="mutedText" style={styles.message}>
              {message}
            </Text>
            <View style={styles.answers}>
              {answers.map((button, index) => (
                <Touchable
                  key={index}
                  feedback="fade"
                  onPress={button.onPress}
                  style={[styles.answer, fillOf(button)]}
                >
                  <Text style={styles.answerLabel}>{button.text || DEFAULT_ALERT_BUTTON.text}</Text>
                </Touchable>
              ))}
            </View>
          </View>
        </ScrollView>
      </ThemeColors>
    </Overlay>
  );
}

/**
 * `middle` grows to at least the height of the scroll view, which centres a short card, and lets a
 * card with a long message scroll. The fixed light text colours rely on the card staying dark.
 */
const styles = StyleSheet.create({
  backdrop: { flex: 1, backgroundColor: darkColors.alertScrim },
  middle: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: spacing.gutter,
  },
  card: {
    alignItems: 'center',
    width: '100%',
    maxWidth: 320,
    paddingTop: spacing.large,
    paddingHorizontal: spacing.gutter,
    paddingBottom: spacing.gutter,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.10)',
    borderRadius: 24,
    backgroundColor: darkColors.surface,
  },
  service: { fontWeight: '700', letterSpacing: 1.4 },
  tile: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 64,
    height: 64,
    marginVertical: spacing.medium,
    borderWidth: 1,
    borderRadius: 20,
  },
  glyph: { fontSize: 28, lineHeight: 32, fontWeight: '500' },
  title: { fontWeight: '700', textAlign: 'center', color: '#F8FAFC' },
  message: { marginTop: spacing.small, textAlign: 'center' },
  answers: { alignSelf: 'stretch', gap: 10, marginTop: 22 },
  answer: {
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: 50,
    paddingHorizontal: spacing.snug,
    paddingVertical: spacing.small,
    borderRadius: radii.medium,
  },
  cancel: {
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.12)',
    backgroundColor: 'rgba(255,255,255,0.06)',
  },
  answerLabel: { fontWeight: '700', textAlign: 'center', color: '#FFFFFF' },
});
