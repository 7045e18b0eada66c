/*
 * Draws the screen on which an owner chooses claims, reads drafts and approves a biography. One
 * composer, made with the screen, holds the shared state: the panels subscribe to its store, their
 * buttons call step functions that change the store, and the panels draw again from it. One effect
 * starts the loading, one tells the parent about approvals and withdrawals, and one takes in
 * changed claims. Removing an approved story takes two presses, with the open question kept in the
 * store between them.
 */
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { useTaskOf } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Confirmation } from '@/ui/forms/Confirmation';
import { Icon } from '@/ui/Icon';
import { LoadingState } from '@/ui/LoadingState';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { type Composer, createComposer } from '../../story/composer';
import { confirmRemoveApproved, reviewHistory } from '../../story/steps';
import { DraftPanel } from './DraftPanel';
import { SelectionPanel } from './SelectionPanel';
import { VersionHistory } from './VersionHistory';

interface StoryComposerProps {
  /** Below what was approved. */
  afterApproval?: ReactNode;
  onApprovedChanged?: () => void;
  /** Changes when the claims may have. */
  claimsVersion?: unknown;
}

/** Where the owner of a biography writes, reads and approves it. */
export function MirelStoryComposer({
  afterApproval,
  onApprovedChanged,
  claimsVersion,
}: StoryComposerProps) {
  // The function is handed over uncalled, so React keeps one composer for as long as the screen is
  // mounted. Calling it here would build a new store at each render, only to throw it away.
  const [composer] = useState(createComposer);
  const { claims, draft, approvals, published } = useStore(composer.store);
  // Calls the newest onApprovedChanged, so a parent that passes a new function at each render
  // doesn't start the effect below again.
  const tellChange = useEffectEvent(() => onApprovedChanged?.());
  // Loading starts its requests and returns at once; the answers arrive through the store. The
  // close function is returned uncalled, as React runs it when the screen goes.
  useEffect(() => {
    composer.load();
    return composer.tasks.close;
  }, [composer]);
  // The count starts at 0, so mounting tells the parent nothing. As it grows instead of switching,
  // an approval followed by a withdrawal (0, 1, 2) tells the parent twice.
  useEffect(() => {
    if (approvals > 0) tellChange();
  }, [approvals]);
  // On the first run the claims are still undefined and load has already asked for them, so they
  // aren't fetched twice. A later claimsVersion refreshes the claims and leaves the open draft and
  // its editor alone.
  useEffect(() => {
    if (composer.store.getState().claims) void composer.refreshClaims();
  }, [composer, claimsVersion]);

  return (
    <View style={styles.composer}>
      <View style={styles.title}>
        <Icon name="document-text-outline" color="accent" />
        <Text variant="heading">My Professional Story</Text>
      </View>
      <Text color="softText">
        Your professional story is prepared privately from your approved Mirel facts. Only the exact
        version you approve can be shown to authorized viewers.
      </Text>
      <UpdateNotice composer={composer} />
      <PublishedStory composer={composer} />
      <HistoryButton composer={composer} label="View biography revision history" />
      <VersionHistory composer={composer} />
      {claims ? <SelectionPanel composer={composer} claims={claims} /> : <LoadingState />}
      {claims && draft && <DraftPanel composer={composer} draft={draft} />}
      {afterApproval && published && !draft && (
        <Banner
          message={
            published.is_shown
              ? 'You have approved this story. Others see what you have chosen below.'
              : 'You have approved this story. Now choose what others see of it: until you save that, nobody sees it.'
          }
        />
      )}
      {afterApproval}
    </View>
  );
}

interface PanelProps {
  composer: Composer;
}

/**
 * Needs no result from reviewHistory: that puts the list into the store, from which VersionHistory
 * draws it.
 */
function HistoryButton({ composer, label }: PanelProps & { label: string }) {
  const { isBusy } = useTaskOf(composer.tasks);
  return (
    <Button
      compact
      kind="quiet"
      label={label}
      disabled={isBusy}
      onPress={() => void reviewHistory(composer)}
    />
  );
}

function UpdateNotice({ composer }: PanelProps) {
  // Selecting this one flag keeps the notice from drawing again whenever something else in the
  // store changes, such as typed text.
  const hasUpdate = useStore(composer.store, (state) => state.hasUpdate);
  if (!hasUpdate) return null;
  return (
    <Card style={styles.card}>
      <Text variant="strong">Professional information changed</Text>
      <Text variant="note" color="softText">
        Your previously approved story is preserved in version history. It is not shared while its
        source facts or disclosure permissions differ. Choose your current Mirel facts and generate
        a new unpublished draft when ready.
      </Text>
      <HistoryButton composer={composer} label="Review previous versions" />
    </Card>
  );
}

function PublishedStory({ composer }: PanelProps) {
  // The composer's own style stands in when the published version has an empty one: "" with
  // "general" is shown as GENERAL.
  const { published, asking, style } = useStore(composer.store);
  const { isBusy } = useTaskOf(composer.tasks);
  if (!published) return null;
  // Sends nothing yet. It swaps the button for the question, and confirmRemoveApproved makes the
  // request. Showing or closing a draft also resets asking, which takes the question away
  // unanswered.
  const removeApproved = () => composer.store.setState({ asking: 'withdraw' });
  return (
    <Card style={styles.card}>
      <SectionLabel>
        {published.is_shown ? 'Published' : 'Approved'} biography ·{' '}
        {(published.style || style).toUpperCase()}
      </SectionLabel>
      <Text selectable>{published.short_text}</Text>
      <Text variant="strong">Full story</Text>
      <Text selectable color="softText">
        {published.full_text}
      </Text>
      <Text variant="note" color="mutedText">
        {published.is_shown
          ? 'Visible according to your chosen audience. Changing a source fact or withdrawing consent will prevent this version from being shown. Facts that you show to fewer people are left out for the others.'
          : 'Nobody else sees it at present. Choose what others see of it, and check who may see the facts of its introduction.'}
      </Text>
      {asking === 'withdraw' ? (
        <Confirmation
          isDangerous
          sentence="Remove this published story from all viewers? Its source facts and audit history will remain."
          action="Confirm withdrawal"
          cancelLabel="Keep published version"
          isBusy={isBusy}
          onConfirm={() => void confirmRemoveApproved(composer)}
          onCancel={() => composer.store.setState({ asking: undefined })}
        />
      ) : (
        <Button
          compact
          kind="danger"
          label="Remove Approved Story"
          disabled={isBusy}
          onPress={removeApproved}
        />
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  composer: { gap: spacing.medium },
  title: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  card: { gap: spacing.small },
});
