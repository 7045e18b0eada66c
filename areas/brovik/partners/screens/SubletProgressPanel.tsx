/*
 * Lists the progress entries of a sublet and lets the receiving business add to them while the
 * sublet is active. Entries are read from subletDesk's records, and the panel tells apart a list
 * that isn't loaded from one that is empty. AddProgress keeps the unsent note and photo as a draft
 * under the sublet's id. Saving goes through saveSubletProgress, which reports partial progress
 * back into that draft, and the draft and its files are removed only after it succeeds.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import type { PickedMedia } from '@/platform/media/imageLibrary';
import { keepDraftFile, removeDraftFiles } from '@/store/draftFiles';
import { useDraft } from '@/store/useDraft';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { PictureField } from '@/ui/forms/PictureField';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { radii, spacing } from '@/ui/theme';
import type { BrovikSublet, BrovikSubletProgressEntry } from '../../records/work/sublets';
import { workspaceAlert } from '../../workspace/alerts';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { isActive, isOver } from '../scopes';
import { subletDesk } from '../subletDesk';
import { type ProgressUpdate, saveSubletProgress, titleOfStatus } from '../subletSteps';
import { ProgressPhoto } from './ProgressPhoto';
import { useSubletTask } from './useSubletTask';

interface PanelProps {
  sublet: BrovikSublet;
  /** Why the newest entries may be missing, or "". */
  problem: string;
}

/** What the one who does the work has noted and photographed, the oldest first. */
export function SubletProgressPanel({ sublet, problem }: PanelProps) {
  const { me } = useWorkspace();
  // Undefined means not loaded and is kept apart from an empty array: the title then shows a dash
  // instead of 0, and the "nothing yet" text stays hidden, because it tests for a length of
  // exactly 0.
  const loaded = useSlice(subletDesk, (now) => now.records[sublet.id]?.progress);
  const entries = loaded ?? [];
  const isHistory = isOver(sublet);
  return (
    <Card style={styles.card}>
      <View>
        <CardTitle>Progress Evidence · {loaded ? loaded.length : '—'}</CardTitle>
        <Text variant="note" color="mutedText">
          Append-only production notes and photos. The originating T/B can see every update with its
          timestamp and production stage.
        </Text>
      </View>
      {problem !== '' && (
        <Text variant="note" color="warning">
          {problem}
        </Text>
      )}
      {loaded?.length === 0 && (
        <Text variant="note" color="softText">
          {isHistory
            ? 'No progress evidence was submitted.'
            : 'No production progress evidence has been added yet.'}
        </Text>
      )}
      {entries.map((entry) => (
        <Entry
          key={entry.id}
          entry={entry}
          unnoted={isHistory ? 'Photo progress update' : ''}
          isOfReceiver={entry.authorBusinessUid === sublet.receivingBusinessUid}
        />
      ))}
      {me === sublet.receivingBusinessUid && isActive(sublet) && <AddProgress sublet={sublet} />}
    </Card>
  );
}

interface EntryProps {
  /**
   * Empty while the work goes on, so a photo without a note then shows no text line at all.
   */
  entry: BrovikSubletProgressEntry;
  /** Stands for the note of a mere photo. */
  unnoted: string;
  isOfReceiver: boolean;
}

function Entry({ entry, unnoted, isOfReceiver }: EntryProps) {
  const { note, photoUrl, statusSnapshot, createdAt } = entry;
  return (
    <View style={styles.entry}>
      <SectionLabel accessibilityRole="none">
        {isOfReceiver ? 'RECEIVING T/B' : 'ORIGINATING T/B'}
      </SectionLabel>
      <Text variant="caption" color="mutedText">
        {[formatMoment(createdAt), `Stage: ${titleOfStatus(statusSnapshot)}`]
          .filter(Boolean)
          .join(' · ')}
      </Text>
      {(note || unnoted) !== '' && <Text variant="note">{note || unnoted}</Text>}
      {photoUrl && <ProgressPhoto address={photoUrl} style={styles.photo} />}
    </View>
  );
}

/**
 * Shared as the starting value for every sublet's draft, so it must never be changed in place; the
 * updates below build new objects.
 */
const emptyUpdate: ProgressUpdate = { note: '', photos: [], sent: null };

function AddProgress({ sublet }: { sublet: BrovikSublet }) {
  const workspace = useWorkspace();
  const [update, setUpdate, dropUpdate] = useDraft(`sublet-progress:${sublet.id}`, emptyUpdate);
  const { note, photos } = update;
  const [isSaved, setSaved] = useState(false);
  const save = useSubletTask('Progress Evidence Failed', 'Unable to save production progress.');
  // Handles both picking and clearing: null leaves the list empty, and a new picture replaces the
  // old one, so there is at most one. The new file is kept before the draft points to it, and the
  // former files go last, so the draft never names a file that has already been removed.
  const choose = async (chosen: PickedMedia | null) => {
    const kept = chosen && (await keepDraftFile(chosen));
    setUpdate((now) => ({ ...now, photos: kept ? [kept] : [] }));
    removeDraftFiles(photos);
  };
  const add = async () => {
    // A note of spaces alone counts as empty, yet a photo without a note is enough to pass.
    if (!note.trim() && !photos.length) {
      const message = 'Add a production note or progress photo before saving.';
      workspaceAlert(workspace, 'info', 'Progress Evidence Required', message);
      return;
    }
    setSaved(false);
    // Waits for the task's outcome, which decides below whether the saved message appears.
    const isDone = await save.run(async () => {
      // What the callback receives is stored as sent in the draft while the save is still running.
      // Should a later step fail, the next attempt passes it in again with update, so
      // saveSubletProgress can see how far the last one got.
      await saveSubletProgress(workspace, sublet, update, (sent) =>
        setUpdate((now) => ({ ...now, sent })),
      );
      // Reached only if the save didn't throw. The draft is dropped before its files, so nothing
      // stored still refers to them when they are deleted.
      dropUpdate();
      removeDraftFiles(photos);
    });
    setSaved(isDone);
  };
  // Busy is tested first, so a running save shows its own text whatever isSaved holds.
  const status = save.isBusy
    ? 'Saving production progress…'
    : isSaved
      ? 'Production progress saved.'
      : '';
  return (
    <>
      <TextField
        multiline
        label="Add Production Update"
        placeholder="What has been completed, what is in progress, or what needs attention?"
        value={note}
        editable={!save.isBusy}
        onChangeText={(text) => {
          // The functional form changes only the note and keeps the photo and sent as they are at
          // that moment. Typing also clears the saved message, which would otherwise seem to cover
          // the new text.
          setUpdate((now) => ({ ...now, note: text }));
          setSaved(false);
        }}
      />
      <PictureField label="Photo" picture={photos[0]} onChange={(chosen) => void choose(chosen)} />
      <Button kind="quiet" label="Save Update" busy={save.isBusy} onPress={() => void add()} />
      {status !== '' && (
        <Text
          variant="note"
          color={isSaved ? 'success' : 'mutedText'}
          accessibilityLiveRegion="polite"
        >
          {status}
        </Text>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  entry: { gap: spacing.tiny },
  photo: { height: 180, borderRadius: radii.medium },
});
