/*
 * Lists the chapters of the biography with the state each one has reached. Nothing is stored here:
 * the status is worked out from the journey on every render, and then selects the icon, its colour
 * and the sentence below the label.
 */
import { StyleSheet, View } from 'react-native';

import type { MirelJourney } from '@/contract/biography/records';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { type ChapterStatus, chapterStatus } from '../../questionnaire/graph';

/**
 * The first text is shown, the second is the chapter name that chapterStatus looks up, and the two
 * may differ: 'Professional Identity' reports on 'Your Beginning'. The chapter is also the React
 * key, so it must be unique.
 */
const rows: [label: string, chapter: string][] = [
  ['Professional Presence', 'Professional Presence'],
  ['Professional Identity', 'Your Beginning'],
  ['Skills, Trades & Craft', 'Skills & Craft'],
  ['Languages & Communication', 'Languages & Communication'],
  ['Experience & Practice', "Where You've Worked"],
  ['Learning & Development', 'Learning & Development'],
  ['Projects & Portfolio', "What You've Built"],
  ['Achievements', 'Your Achievements'],
  ['Orvanta Journey', 'Your Orvanta Journey'],
];

/**
 * Being a Record, this fails to compile when a ChapterStatus has no sentence.
 */
const states: Record<ChapterStatus, string> = {
  done: 'Established in your story',
  skipped: 'Skipped — you can add this later',
  active: 'Building this chapter now',
  future: 'Not yet started',
};

/** What the biography has so far. */
export const ShapePanel = ({ journey }: { journey: MirelJourney }) => (
  <Card style={styles.panel}>
    <Text variant="strong">Your Mirel is taking shape</Text>
    {rows.map(([label, chapter]) => {
      // Icon and colour are chosen separately: an active chapter has the open circle in the accent
      // colour, a skipped one the same circle in the muted colour.
      const status = chapterStatus(chapter, journey);
      return (
        <View key={chapter} accessible style={styles.row}>
          <Icon
            name={status === 'done' ? 'checkmark-circle' : 'ellipse-outline'}
            size={20}
            color={status === 'done' || status === 'active' ? 'accent' : 'mutedText'}
          />
          <View style={styles.words}>
            <Text variant="label">{label}</Text>
            <Text variant="caption" color="mutedText">
              {states[status]}
            </Text>
          </View>
        </View>
      );
    })}
  </Card>
);

const styles = StyleSheet.create({
  panel: { gap: 14 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  words: { flex: 1, gap: 2 },
});
