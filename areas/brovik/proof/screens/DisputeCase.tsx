/*
 * Shows the open dispute case over the rest of the app: its summary, its formal evidence, the
 * conversation and, unless the case has ended, the composer. The cases slice says which case is
 * open and holds its detail, its thread and the last problem, and the components here read from
 * it. Closing, reloading and signing files go back through the functions of that module. Formal
 * evidence comes from the thread as a list of categories, which is compared with the films that a
 * transaction can have.
 */
import { useContext, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { timeOf } from '@/base/fields';
import { inSentence } from '@/base/inWords';
import { openBrowser } from '@/platform/links/browser';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { Overlay } from '@/ui/Overlay';
import { RecordStatus } from '@/ui/RecordStatus';
import { Facts } from '@/ui/records/Facts';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { ShowPart } from '@/ui/ShowPart';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import type { BrovikDisputeCase, CaseAttachment, CaseMessage } from '../../records/proof/cases';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { cases, closeDisputeCase, reloadCase, signCaseFile } from '../cases';
import { CaseComposer } from './CaseComposer';
import { Note } from './Note';

/** "Fit problem" */
const wordsOf = (code: string): string => inSentence(code) || '—';

/** A reported problem, which both sides and the office follow. */
export function DisputeCaseModal() {
  const workspace = useWorkspace();
  // Without an open case nothing is drawn. The id is also the key of Case, so a change to another
  // case mounts everything anew and ends a voice recording that was made for the earlier one.
  const id = useSlice(cases, (now) => now.openCaseId);
  if (!id) return null;
  const close = () => closeDisputeCase(workspace);
  return (
    <Overlay animationType="slide" aria-label="Tovrin Case" onRequestClose={close}>
      <Case key={id} id={id} onClose={close} />
    </Overlay>
  );
}

/**
 * Until the thread is there, only the loading state or the problem with a retry is shown. A
 * problem after that becomes a banner above the thread, which stays readable. The footer tests
 * isOpen against false, so a case whose detail is still missing isn't called ended, and the
 * composer waits only for the thread.
 */
function Case({ id, onClose }: { id: string; onClose: () => void }) {
  const workspace = useWorkspace();
  const detail = useSlice(cases, (now) => now.detail);
  const thread = useSlice(cases, (now) => now.thread);
  const problem = useSlice(cases, (now) => now.problem);
  return (
    <Screen
      header={
        <ScreenHeader
          title={detail?.caseReference || 'Tovrin Case'}
          note={`Tovrin parent case · ${wordsOf(detail?.status ?? 'new')}`}
          onBack={onClose}
        />
      }
      footer={
        detail?.isOpen === false ? (
          <Text variant="note" color="mutedText" style={styles.ended}>
            This case has ended.
          </Text>
        ) : (
          thread && <CaseComposer id={id} />
        )
      }
      style={styles.content}
    >
      {!thread && <RecordStatus problem={problem} onRetry={() => reloadCase(workspace)} />}
      {thread && problem !== '' && <Banner kind="error" message={problem} />}
      {thread && (
        <>
          {detail && <Summary report={detail} />}
          <FormalEvidence categories={thread.formalEvidence.map((each) => each.evidenceCategory)} />
          <Text variant="heading">Case Conversation</Text>
          <Text variant="note" color="mutedText">
            Text, images, video, voice notes and permitted documents are retained in chronology.
            Audio/video calling is not available inside a dispute case.
          </Text>
          {thread.messages.map((message, index) => (
            <DisputeCaseMessageBubble
              key={message.id}
              message={message}
              // Whoever reports a problem first sees what goes with the report.
              isAnswer={index > 0 && index === thread.messages.length - 1}
              file={thread.attachments.find(({ messageId }) => messageId === message.id)}
            />
          ))}
          {!thread.messages.length && <Text color="mutedText">No case messages yet.</Text>}
        </>
      )}
    </Screen>
  );
}

/**
 * Empty names, references and codes become a dash, so their rows stay in place. A policy version
 * of 3 is shown as 'v3'.
 */
const Summary = ({ report }: { report: BrovikDisputeCase }) => (
  <Card style={styles.card}>
    <Text variant="overline" color="mutedText">
      Case summary
    </Text>
    <Facts
      facts={[
        { label: 'I/C', value: report.customerName || '—' },
        { label: 'T/B', value: report.tbName || '—' },
        { label: 'Business', value: report.businessName || '—' },
        { label: 'Transaction', value: report.transactionReference || '—' },
        { label: 'Issue', value: wordsOf(report.issueReason) },
        { label: 'Requested remedy', value: wordsOf(report.requestedOutcome) },
        { label: 'Policy', value: `v${report.policyVersion}` },
        { label: 'Opened', value: formatMoment(timeOf(report.openedAt)) || '—' },
      ]}
    />
    <Note
      title="Tovrin is already aware"
      text="This case belongs to Tovrin from creation until closure. Specialist escalation does not replace the Tovrin parent case."
    />
  </Card>
);

/**
 * The films in the order they are listed. Each category must equal the evidence type under which
 * the film is stored: receipts use 'ic_receipt_opening_video', and returns add '_video' to the
 * stage, so 'ic_return_packaging' becomes 'ic_return_packaging_video'. A different spelling would
 * leave the film marked as missing. Those marked isOfReturn are expected only if something is sent
 * back.
 */
const films = [
  { category: 'tb_original_packaging_video', label: 'T/B original packaging' },
  { category: 'ic_receipt_opening_video', label: 'I/C original opening' },
  { category: 'ic_return_packaging_video', label: 'I/C return packaging', isOfReturn: true },
  { category: 'tb_return_opening_video', label: 'T/B return opening', isOfReturn: true },
];

function FormalEvidence({ categories }: { categories: readonly string[] }) {
  // Whatever isn't one of the four films is listed below them. From 'ic_receipt_opening_video' and
  // 'inspection_evidence', the first ticks its film and the second becomes a line of its own. A
  // category can occur several times here, so those lines are keyed by index.
  const others = categories.filter((each) => !films.some(({ category }) => category === each));
  return (
    <Card style={styles.card}>
      <Text variant="overline" color="mutedText">
        Formal case evidence
      </Text>
      <Text variant="note" color="mutedText">
        Held apart from the files of the conversation.
      </Text>
      {films.map(({ category, label, isOfReturn }) => {
        // One piece of evidence of the category is enough, and further ones don't change the line.
        const isThere = categories.includes(category);
        return (
          <View
            key={category}
            accessible
            aria-label={`${label}: ${isThere ? 'there' : 'missing'}`}
            style={styles.line}
          >
            <Icon
              name={isThere ? 'checkmark-circle' : 'ellipse-outline'}
              size={20}
              color={isThere ? 'accent' : 'mutedText'}
            />
            <Text variant="note">
              {label}
              {isOfReturn && !isThere && ' · if return occurs'}
            </Text>
          </View>
        );
      })}
      {others.map((category, index) => (
        <Text key={index} variant="note" color="softText">
          • {wordsOf(category)}
        </Text>
      ))}
    </Card>
  );
}

/**
 * Keyed by plain strings, so a kind that isn't here, such as 'document', finds nothing and the
 * bubble falls back to the document icon.
 */
const icons: Record<string, IconName> = {
  image: 'image-outline',
  video: 'videocam-outline',
  audio: 'mic-outline',
};

interface BubbleProps {
  message: CaseMessage;
  /** The newest one, to which the screen scrolls. */
  isAnswer: boolean;
  /**
   * Undefined for a message without a file. The caller looks for the first attachment with the
   * message's id, so a bubble shows one file at most.
   */
  file: CaseAttachment | undefined;
}

function DisputeCaseMessageBubble({ message, isAnswer, file }: BubbleProps) {
  const showPart = useContext(ShowPart);
  // Scrolling needs the drawn view itself, so it waits for the layout. Only the last of several
  // messages asks for it: with three messages that is the third, and with a single message none
  // does.
  const bubble = useRef<View>(null);
  const { me } = useWorkspace();
  const colors = useColors();
  // Each bubble has its own task, so a file that can't be opened shows its problem beside that
  // file and leaves the others usable. The file is signed when it is pressed and not when the
  // bubble is drawn.
  const opening = useTask('This file can’t be opened now.');
  // Decides the side, the colour and the heading of the bubble. Messages of others are headed by
  // the sender's role, not by a name.
  const isOwn = message.senderUserId === me;
  return (
    <View
      ref={bubble}
      onLayout={() => isAnswer && bubble.current && showPart(bubble.current)}
      style={[
        styles.bubble,
        isOwn ? styles.own : styles.others,
        { backgroundColor: isOwn ? colors.ownBubble : colors.bubble },
      ]}
    >
      <Text variant="overline" color="mutedText">
        {isOwn ? 'You' : wordsOf(message.senderRole)}
      </Text>
      {message.body !== '' && <Text>{message.body}</Text>}
      {file && (
        <Touchable
          accessibilityRole="button"
          accessibilityLabel={`Open ${file.originalName || file.attachmentKind}`}
          disabled={opening.isBusy}
          onPress={() => void opening.run(async () => openBrowser(await signCaseFile(file)))}
          style={styles.file}
        >
          <Icon name={icons[file.attachmentKind] ?? 'document-outline'} color="accent" />
          <View style={styles.fileWords}>
            <Text variant="label" numberOfLines={1}>
              {file.originalName || file.attachmentKind}
            </Text>
            <Text variant="caption" color="mutedText">
              Hash {file.fileHash.slice(0, 12)}… · locked
            </Text>
          </View>
        </Touchable>
      )}
      {opening.problem !== '' && <Banner kind="error" message={opening.problem} />}
      <Text variant="caption" color="mutedText">
        {formatMoment(timeOf(message.sentAt))}
      </Text>
    </View>
  );
}

/**
 * Bubbles stay narrower than the screen, so the side they are aligned to can be seen even with
 * long texts. The words beside a file's icon may shrink, which lets a long file name be cut to one
 * line instead of pushing out of the bubble.
 */
const styles = StyleSheet.create({
  content: { gap: spacing.medium },
  card: { gap: spacing.snug },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  bubble: {
    maxWidth: '86%',
    gap: spacing.tiny,
    padding: spacing.snug,
    borderRadius: radii.bubble,
  },
  own: { alignSelf: 'flex-end' },
  others: { alignSelf: 'flex-start' },
  file: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: sizes.touch,
    gap: spacing.small,
  },
  fileWords: { flexShrink: 1, flexGrow: 1 },
  ended: { padding: spacing.gutter },
});
