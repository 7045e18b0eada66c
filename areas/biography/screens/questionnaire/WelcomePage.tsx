/*
 * Introduces the questionnaire and previews its chapters before anything is asked. The main button
 * writes page: 'question' to the questionnaire's store, so the change of page depends on whoever
 * renders this component watching that field. The chapter list comes from MIREL_CHAPTERS, the same
 * list that the progress bar counts, with an icon looked up by name, so a chapter added there
 * appears here without a change. Chapter names double as React keys and must therefore be unique.
 */
import { StyleSheet, View } from 'react-native';

import { useLeave } from '@/navigation/useLeave';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { Screen } from '@/ui/Screen';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { MIREL_CHAPTERS } from '../../questionnaire/nodes';
import type { Questionnaire } from '../../questionnaire/questionnaire';
import { chapterIcon } from './chapterIcon';

/** Before the first question. */
export function WelcomePage({ questionnaire }: { questionnaire: Questionnaire }) {
  // Passed straight to the link for doing this later. Nothing is saved or written to the store on
  // that way out, unlike on the question page, where the current point is saved first.
  const leave = useLeave();
  return (
    <Screen
      style={styles.page}
      footer={
        <View style={styles.footer}>
          <Button
            label="Build My Professional Identity"
            onPress={() => questionnaire.store.setState({ page: 'question' })}
          />
          <Button kind="link" compact label="I’ll do this later" onPress={leave} />
        </View>
      }
    >
      <View>
        <Text variant="heading" color="accent">
          Mirel
        </Text>
        <SectionLabel>Orvanta Professional Biography</SectionLabel>
      </View>
      <View>
        <Text variant="title">Every professional journey is unique.</Text>
        <Text variant="title">Let’s discover yours.</Text>
      </View>
      <Text color="softText">
        Orvanta is Business Media, not Social Media. Build a professional identity people can
        discover, understand and trust — so the right professionals, clients and businesses can find
        your capability, associate with trust, generate income and grow business.
      </Text>
      <Card style={styles.chapters}>
        {MIREL_CHAPTERS.map((chapter) => (
          <View key={chapter} style={styles.chapter}>
            <Icon name={chapterIcon(chapter)} size={20} color="mutedText" />
            <Text>{chapter}</Text>
          </View>
        ))}
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { paddingTop: spacing.large },
  chapters: { gap: spacing.snug },
  chapter: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  footer: { gap: spacing.tiny, paddingHorizontal: spacing.gutter, paddingTop: spacing.snug },
});
