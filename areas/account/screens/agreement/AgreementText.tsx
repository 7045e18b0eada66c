/*
 * Lays out the agreement from the texts in eulaText: the lead, a highlighted notice, the titled
 * sections and the closing acceptance. It returns a fragment without scrolling of its own, so the
 * parent supplies the scroll view and the padding.
 */
import { StyleSheet, View } from 'react-native';

import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import {
  eulaAcceptance,
  eulaLead,
  eulaNotice,
  ORVANTA_EULA_SECTIONS,
} from '../../agreement/eulaText';

/**
 * Titles, paragraphs and bullets serve as their own React keys, so a title must be unique in the
 * agreement, and a paragraph or bullet within its section. A section without bullets falls back to
 * an empty list.
 */
export function AgreementText() {
  const colors = useColors();
  return (
    <>
      <Paragraph>{eulaLead}</Paragraph>
      <View style={[styles.notice, { backgroundColor: colors.warningSoft }]}>
        <Icon name="alert-circle-outline" size={20} style={styles.noticeIcon} />
        <Text variant="note" style={styles.noticeWords}>
          {eulaNotice}
        </Text>
      </View>
      {ORVANTA_EULA_SECTIONS.map(({ title, paragraphs, bullets = [] }) => (
        <View key={title} style={styles.section}>
          <Text variant="strong" accessibilityRole="header">
            {title}
          </Text>
          {paragraphs.map((paragraph) => (
            <Paragraph key={paragraph}>{paragraph}</Paragraph>
          ))}
          {bullets.map((bullet) => (
            <View key={bullet} style={styles.bullet}>
              <Paragraph>•</Paragraph>
              <View style={styles.bulletWords}>
                <Paragraph>{bullet}</Paragraph>
              </View>
            </View>
          ))}
        </View>
      ))}
      <View style={[styles.acceptance, { backgroundColor: colors.raised }]}>
        <Text variant="strong" accessibilityRole="header">
          Acceptance
        </Text>
        <Paragraph>{eulaAcceptance}</Paragraph>
      </View>
    </>
  );
}

/**
 * Takes a plain string, which lets the lead, the section texts, the bullet signs and the
 * acceptance share one line height and colour.
 */
function Paragraph({ children }: { children: string }) {
  return (
    <Text variant="note" color="softText" style={styles.paragraph}>
      {children}
    </Text>
  );
}

/**
 * The notice colours written out here don't follow the theme, unlike its background, so a change
 * of theme colours needs a check of their contrast.
 */
const styles = StyleSheet.create({
  paragraph: { lineHeight: 21 },
  notice: {
    flexDirection: 'row',
    gap: spacing.snug,
    marginTop: spacing.medium,
    paddingHorizontal: 14,
    paddingVertical: spacing.snug,
    borderRadius: radii.medium,
  },
  noticeIcon: { color: '#F0C060' },
  noticeWords: { flex: 1, lineHeight: 21, color: '#F3DDAE' },
  section: { gap: spacing.small, marginTop: 22 },
  bullet: { flexDirection: 'row', gap: spacing.small },
  bulletWords: { flex: 1 },
  acceptance: {
    gap: spacing.small,
    marginTop: spacing.large,
    padding: 14,
    borderRadius: radii.medium,
  },
});
