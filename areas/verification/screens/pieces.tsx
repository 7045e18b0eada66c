import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { countryNameOf } from '@/contract/countries';
import { Banner } from '@/ui/Banner';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';

interface StepProps {
  /** A small line above the title, for example "PRIVACY 1 OF 4". */
  n: string;
  title: string;
  body?: string;
}

/** The heading of a page. */
export const Step = ({ n, title, body }: StepProps) => (
  <View style={styles.step}>
    <SectionLabel accessibilityRole="none">{n}</SectionLabel>
    <Text variant="title">{title}</Text>
    {body && <Text color="softText">{body}</Text>}
  </View>
);

/** In the field of a country code: who types "Nigeria" gets "NI", which is Nicaragua. */
export const CountryName = ({ code }: { code: string }) =>
  code.length === 2 && (
    <Text variant="note" color="mutedText">
      {countryNameOf(code)}
    </Text>
  );

interface NoticeProps {
  text: string;
  icon?: IconName;
}

interface PartProps {
  title: string;
  text: string;
}

/** The heading of a part of a long page. */
export const Part = ({ title, text }: PartProps) => (
  <View style={styles.part}>
    <Text variant="heading">{title}</Text>
    <Text color="softText">{text}</Text>
  </View>
);

export const Notice = ({ text, icon = 'lock-closed-outline' }: NoticeProps) => (
  <Card style={styles.notice}>
    <Icon name={icon} size={20} color="accent" />
    <Text variant="note" color="softText" style={styles.fill}>
      {text}
    </Text>
  </Card>
);

/** The office's reason for a correction. */
export const RequestedCorrection = ({ reason }: { reason: string }) =>
  reason ? (
    <Notice icon="alert-circle-outline" text={`Ridaviv Ozozaz requested: ${reason}`} />
  ) : null;

interface ActionsProps {
  error?: string;
  children: ReactNode;
}

/** The buttons below a page. They stay visible while it scrolls. */
export const Actions = ({ error, children }: ActionsProps) => (
  <View style={styles.actions}>
    {Boolean(error) && <Banner kind="error" message={error ?? ''} />}
    {children}
  </View>
);

/** `fraction` is between 0 and 1. */
export function ProgressBar({ fraction }: { fraction: number }) {
  const colors = useColors();
  const percent = Math.round(fraction * 100);
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityValue={{ min: 0, max: 100, now: percent }}
      style={[styles.track, { backgroundColor: colors.raised }]}
    >
      <View style={[styles.bar, { width: `${percent}%`, backgroundColor: colors.accent }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  step: { gap: spacing.small },
  part: { gap: spacing.tiny, marginTop: spacing.small },
  notice: { flexDirection: 'row', gap: spacing.snug },
  actions: {
    gap: spacing.small,
    paddingHorizontal: spacing.gutter,
    paddingTop: spacing.snug,
    paddingBottom: spacing.snug,
  },
  track: { height: 3, borderRadius: radii.round },
  bar: { height: 3, borderRadius: radii.round },
});
