/*
 * Lays out the editor for the open card: header, card and stage bar stay fixed above, the tools
 * scroll below, and the tabs form the footer. The card, the chosen tab and the unsaved state are
 * read from the shared studio state, while zoom and the guided step are held here and passed down.
 * Leaving goes through closeCard, whether by the header's arrow or by the back handler, and saving
 * goes through saveCard.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { Button } from '@/ui/Button';
import { IconButton } from '@/ui/IconButton';
import { LoadingState } from '@/ui/LoadingState';
import { Screen } from '@/ui/Screen';
import { Text } from '@/ui/Text';
import { sizes, spacing } from '@/ui/theme';
import { closeCard, saveCard } from '../../studio/library';
import { currentDocument } from '../../studio/studio';
import { stepsFor } from '../../studio/typedWords';
import { StudioMessage } from '../StudioMessage';
import { useIsBusy, useStudio, useStudioState, useTypedWords } from '../studioContext';
import { useLittleRoom } from '../useLittleRoom';
import { CardStage } from './CardStage';
import { GuidedDesign, type GuidedStep } from './GuidedDesign';
import { StageBar } from './StageBar';
import { ToolTabs } from './ToolTabs';
import { ToolPanel } from './tools/ToolPanel';

/** The open card with its tools: the card stays in sight, whatever is done with it. */
export function CardEditor() {
  const studio = useStudio();
  // Selects a yes or no and not the document, so the value stays the same through edits and
  // changes only when a document comes or goes.
  const hasDocument = useStudioState((state) => Boolean(currentDocument(state)));
  const toolTab = useStudioState((state) => state.toolTab);
  // Held above both the stage and its bar, since one draws with it and the other changes it. It
  // also outlasts the bar, which goes away when there is little room.
  const [zoom, setZoom] = useState(1);
  const isTight = useLittleRoom();
  // Must stay outside the ScrollView. That is keyed by tab and mounted anew with each change of
  // tab, and the guide changes tabs itself, so a step kept inside would be lost at once.
  const [guidedStep, setGuidedStep] = useState<GuidedStep | null>(null);
  useBack(() => void closeCard(studio));
  return (
    <Screen
      scrolls={false}
      header={
        <>
          <EditorHeader />
          {hasDocument ? <CardStage zoom={zoom} /> : <LoadingState label="Loading the card" />}
          {!isTight && <StageBar zoom={zoom} onZoom={setZoom} />}
        </>
      }
      footer={!isTight && <ToolTabs />}
    >
      <StudioMessage />
      {/* Other tools begin at their top. */}
      <ScrollView
        key={toolTab}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.tools}
      >
        <GuidedDesign step={guidedStep} onStep={setGuidedStep} />
        <ToolPanel />
      </ScrollView>
    </Screen>
  );
}

function EditorHeader() {
  const studio = useStudio();
  // An empty title in the document also falls back to the title of the card.
  const title = useStudioState((state) => currentDocument(state)?.title || state.card?.title);
  const [words] = useTypedWords();
  const document = useStudioState(currentDocument);
  // Words that are typed but not yet in the document count as unsaved too: one step needed to
  // bring them in is enough.
  const isTyped = document !== undefined && stepsFor(words, document).length > 0;
  const isDirty = useStudioState((state) => state.session?.dirty ?? false) || isTyped;
  const version = useStudioState((state) => state.card?.version);
  const disabled = useIsBusy();
  // Save stays usable with nothing changed and then makes a new revision. While the studio is
  // busy, a changed card shows the button as busy, and an unchanged one shows it as disabled.
  return (
    <View style={styles.header}>
      <IconButton
        icon="arrow-back"
        label="Cards"
        hint="Back to your card designs"
        color="text"
        onPress={() => void closeCard(studio)}
        style={styles.back}
      />
      <View style={styles.title}>
        <Text variant="strong" numberOfLines={1}>
          {title}
        </Text>
        <Text variant="caption" color={isDirty ? 'warning' : 'mutedText'}>
          {isDirty ? 'UNSAVED' : 'SAVED'} · v{version}
        </Text>
      </View>
      <Button
        compact
        kind={isDirty ? 'filled' : 'quiet'}
        label="Save"
        accessibilityLabel={
          disabled ? 'Saving…' : isDirty ? 'Save card design' : 'Save as new revision'
        }
        disabled={disabled && !isDirty}
        busy={disabled && isDirty}
        onPress={() => void saveCard(studio)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: sizes.header,
    paddingVertical: spacing.tiny,
    paddingHorizontal: spacing.gutter,
  },
  back: { marginLeft: -spacing.snug, marginRight: spacing.tiny },
  title: { flex: 1, minWidth: 0, marginRight: spacing.small },
  tools: { gap: spacing.medium, paddingHorizontal: spacing.gutter, paddingVertical: spacing.snug },
});
