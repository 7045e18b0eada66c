/*
 * Shows an unpublished draft in full and offers what can be done with it: rewrite a section, edit,
 * regenerate, approve or revoke. The draft comes in as a prop, while the open edit, the pending
 * question and the review tick live in the composer's store, which DraftPanel and Approval both
 * read. Actions go to the story steps, and their task state comes back through composer.tasks to
 * disable the buttons. An open edit blocks rewriting and approval until it is saved or cancelled.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { inTitle } from '@/base/inWords';
import { useTaskOf } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CheckBox } from '@/ui/forms/CheckBox';
import { Confirmation } from '@/ui/forms/Confirmation';
import { Icon } from '@/ui/Icon';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing } from '@/ui/theme';
import type { Composer, Draft } from '../../story/composer';
import { approve, askToRevoke, build, rewriteSection, startEditing } from '../../story/steps';
import { DraftEditor } from './DraftEditor';
import { readers } from './SelectionPanel';

interface DraftPanelProps {
  composer: Composer;
  draft: Draft;
}

/** The draft, to be read word for word before it is approved. */
export function DraftPanel({ composer, draft }: DraftPanelProps) {
  // An edit replaces the edit button with DraftEditor, while the draft's own text stays readable
  // above it. Independently of that, asking decides whether the regenerate button or its
  // confirmation is shown.
  const { style, edit, asking } = useStore(composer.store);
  const { isBusy } = useTaskOf(composer.tasks);
  // Returns a handler. With 'regenerate' it opens the confirmation; without an argument it stores
  // undefined, which closes it again. Confirming calls build with the draft's id, whereas the
  // first generation in SelectionPanel calls it without one.
  const ask = (question?: 'regenerate') => () => composer.store.setState({ asking: question });
  return (
    <>
      <SectionLabel>Unpublished draft · {inTitle(style)} style</SectionLabel>
      <View style={styles.text}>
        <Text variant="heading">Short introduction</Text>
        <Text selectable>{draft.shortText}</Text>
      </View>
      <View style={styles.text}>
        <Text variant="heading">Full biography</Text>
        {draft.sections.map((section, index) => (
          <View key={index}>
            <Text selectable>{section}</Text>
            <RewriteButton
              number={index + 1}
              disabled={isBusy || Boolean(edit) || draft.isLocked}
              onPress={() => void rewriteSection(composer, index)}
            />
          </View>
        ))}
      </View>
      {edit ? (
        <DraftEditor composer={composer} edit={edit} />
      ) : (
        <Button
          compact
          kind="quiet"
          label="Edit biography wording and formatting"
          disabled={isBusy}
          onPress={() => startEditing(composer)}
        />
      )}
      {asking === 'regenerate' ? (
        <Confirmation
          sentence="A new unpublished version will be generated using the same selected Mirel facts and writing style. The previous version stays in history."
          action="Confirm regeneration"
          cancelLabel="Keep current version"
          isBusy={isBusy}
          onConfirm={() => void build(composer, draft.id)}
          onCancel={ask()}
        />
      ) : (
        <Button
          compact
          kind="quiet"
          label="Regenerate whole biography"
          disabled={isBusy}
          onPress={ask('regenerate')}
        />
      )}
      <Approval composer={composer} draft={draft} />
    </>
  );
}

interface RewriteProps {
  /**
   * Counts from 1 for the reader. The handler beside it uses the index from 0, so 'Rewrite section
   * 3' calls rewriteSection with 2.
   */
  number: number;
  disabled: boolean;
  onPress: () => void;
}

/** Quiet: there is one below each section. */
const RewriteButton = ({ number, disabled, onPress }: RewriteProps) => (
  <Touchable disabled={disabled} onPress={onPress} style={styles.rewrite}>
    <Icon name="refresh" size={18} color={disabled ? 'disabledText' : 'mutedText'} />
    <Text variant="label" color={disabled ? 'disabledText' : 'mutedText'} style={styles.label}>
      Rewrite section {number} from its Mirel sources (offline)
    </Text>
  </Touchable>
);

/**
 * Takes the owner's approval of the exact text above. Approving needs the review tick, no open
 * edit, no running task and an unlocked draft. The lock is checked on the button as well as on the
 * box, so a tick that is already in the store can't get a locked draft approved. Revoking depends
 * on none of this except that no task is running.
 */
function Approval({ composer, draft }: DraftPanelProps) {
  // While an edit is open, the words in the editor can differ from the draft that was reviewed,
  // which is why edit takes part in the approval check.
  const { isReviewed, audience, edit } = useStore(composer.store);
  // This card is where the panel shows a problem from composer.tasks, below the approve button.
  const { isBusy, problem } = useTaskOf(composer.tasks);
  // The consent sentence names the readers by label, so it follows the audience in the store:
  // 'contacts' reads as 'Contacts Only'. An audience missing from readers would leave 'undefined'
  // in that sentence.
  const audienceLabel = readers.find(({ value }) => value === audience)?.label;
  return (
    <Card style={styles.approval}>
      {draft.isLocked && (
        <Text variant="note" color="dangerText">
          This revised text contains factual changes that are not yet supported by your Mirel source
          records. It is saved privately, but publication is locked. Update your Mirel facts and
          regenerate to produce an approvable version.
        </Text>
      )}
      <Text variant="note" color="mutedText">
        Draft only. Review both versions carefully. Nothing is presented to another user until you
        approve this exact text.
      </Text>
      <CheckBox
        label={`I have reviewed this exact professional story and approve its presentation to ${audienceLabel}. I understand I can withdraw this approval.`}
        isChecked={isReviewed}
        disabled={draft.isLocked}
        onChange={(checked) => composer.store.setState({ isReviewed: checked })}
      />
      <Button
        label="Approve This Professional Story"
        disabled={!isReviewed || Boolean(edit) || isBusy || draft.isLocked}
        onPress={() => void approve(composer)}
      />
      {problem !== '' && <Banner kind="error" message={problem} />}
      <Button
        compact
        kind="danger"
        label="Revoke biography permission"
        disabled={isBusy}
        onPress={() => askToRevoke(composer)}
      />
    </Card>
  );
}

const styles = StyleSheet.create({
  text: { gap: spacing.small },
  rewrite: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: sizes.touch,
    borderRadius: radii.small,
  },
  label: { flex: 1 },
  approval: { gap: spacing.snug },
});
