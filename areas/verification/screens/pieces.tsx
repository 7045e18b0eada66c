/*
 * Supplies the small pieces that the verification screens are built from: headings, notices, the
 * frame for the buttons and a progress bar. They keep no state and take what they show from their
 * props and the theme. RequestedCorrection is a Notice with a composed text; the other pieces
 * don't depend on each other.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { inWords } from '@/base/inWords';
import type { CaseSection } from '@/contract/verification/records';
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

interface NoticeProps {
  text: string;
  /**
   * A padlock unless the caller chooses otherwise; notices about a correction pass an alert icon.
   */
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

interface RequestedCorrectionProps {
  /**
   * May be empty. Its line then becomes an empty text, which `filter(Boolean)` removes, so the
   * notice has two lines instead of three and no gap between them.
   */
  reason: string;
  /**
   * If this is empty, nothing is rendered, even with a reason, because there would be no section
   * to name. ['residence', 'workplace'] become one list separated by a comma.
   */
  sections: readonly CaseSection[];
}

/** Why the office has returned the case, and what to do now. */
export const RequestedCorrection = ({ reason, sections }: RequestedCorrectionProps) =>
  sections.length > 0 && (
    <Notice
      icon="alert-circle-outline"
      text={[
        'Your verification has come back for a correction.',
        reason && `Ridaviv Ozozaz requested: ${reason}`,
        `Correct your ${sections.map(inWords).join(', ')}, then submit everything again. The rest is kept.`,
      ]
        .filter(Boolean)
        .join('\n')}
    />
  );

interface ActionsProps {
  /**
   * An empty text counts as no error and shows no banner.
   */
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
  // Rounded once for both uses, so the drawn width and the value for screen readers agree: 2 of 3
  // gives 67 for both. Nothing limits the range here, so the caller has to keep to it.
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

/**
 * The track and the bar have the same height, and the bar's width is a percentage of the track.
 * `fill` lets the text of a notice take the space beside the icon and wrap there.
 */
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
