/*
 * Shows where a received case lies and lets permitted staff assign, transfer or escalate it. The
 * case details come from the thread store of the desk, and the section stays hidden until they
 * belong to the enquiry on screen. One mode state decides between the row of buttons and the form;
 * the form hands its input to handOn and reports back through onDone, which closes it and leaves a
 * result message. The history below is drawn from the same details.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { formatMoment } from '@/base/dates';
import { shortIds } from '@/base/inWords';
import type { EnquiryCase } from '@/contract/kelbo/enquiries';
import { useDraft } from '@/store/useDraft';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { ChipChoices } from '@/ui/forms/Choices';
import { IntoView } from '@/ui/ShowPart';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { draftName } from '../../workspace/desk';
import { Divider, PanelInput } from '../../workspace/screens/kit';
import type { CaseSectionProps } from '../../workspace/screens/roomScreens';
import { useDesk } from '../../workspace/screens/useDesk';
import { threadOf } from '../enquiries';
import { type HandoverMode, handOn, handoverResults, queuesOf } from '../handover';
import { joined } from '../matches';

/**
 * Serves both the buttons and the form's title. The Record type makes the compiler ask for a name
 * when a HandoverMode is added.
 */
const names: Record<HandoverMode, string> = {
  assign: 'Assign',
  transfer: 'Transfer',
  escalate: 'Escalate',
};

/** Where a received enquiry lies within the business, and who takes care of it. */
export function KelboCaseHandover({ enquiry, perspective }: CaseSectionProps) {
  // The thread store belongs to the desk and not to one enquiry, so its details may be absent or
  // belong to another case. Comparing the ids keeps one case's queue, staff and permissions from
  // appearing under another.
  const details = useStore(threadOf(useDesk()), (now) => now.details);
  if (perspective !== 'received' || details?.caseId !== enquiry.id) return null;
  return <Handover details={details} />;
}

/**
 * Holds the mode and the result above the form, so that the result message outlives the form that
 * caused it.
 */
function Handover({ details }: { details: EnquiryCase }) {
  // Null means that no form is open, and the buttons show instead.
  const [mode, setMode] = useState<HandoverMode | null>(null);
  const [result, setResult] = useState('');
  const { caseId, departmentName, assigneeName, status, canHandover } = details;
  // Stands where the handler's name would be, so it appears just when the case has no assignee.
  const waiting = status === 'escalated' ? 'Escalated' : 'Awaiting assignment';
  // Clears the last result first; otherwise the message of an earlier handover would stand below
  // the new form.
  const begin = (chosen: HandoverMode) => {
    setResult('');
    setMode(chosen);
  };
  const button = (one: HandoverMode) => (
    <Button compact kind="outlined" label={names[one]} onPress={() => begin(one)} />
  );
  return (
    <>
      <Divider />
      <View>
        <Text variant="strong">Case routing</Text>
        <Text variant="caption" color="mutedText">{`Case ID ${shortIds(caseId)}`}</Text>
        <Text variant="note" color="softText">
          {joined(departmentName || 'General queue', assigneeName || waiting)}
        </Text>
      </View>
      {canHandover &&
        (mode ? (
          <HandoverForm
            key={mode}
            details={details}
            mode={mode}
            onClose={() => setMode(null)}
            onDone={() => {
              // The mode read in the next line is the one this callback was rendered with, so
              // setting it to null here doesn't affect the message.
              setMode(null);
              setResult(`${handoverResults[mode]}.`);
            }}
          />
        ) : (
          <ButtonRow>
            {!assigneeName && button('assign')}
            {button('transfer')}
            {button('escalate')}
          </ButtonRow>
        ))}
      {result !== '' && <Banner message={result} />}
      <History details={details} />
    </>
  );
}

interface HandoverFormProps {
  /**
   * The case as it was last loaded. Its departmentId is where the form's queue choice starts.
   */
  details: EnquiryCase;
  mode: HandoverMode;
  /**
   * Leaves the form without a result message. The reason's draft isn't dropped on this path.
   */
  onClose: () => void;
  /**
   * Called after a handover has gone through, and not when it failed.
   */
  onDone: () => void;
}

/** The general queue's id is null, which a choice can't have. */
const general = '';

/**
 * Collects a queue, a handler and a reason, though not in every mode: the queue can be changed
 * just for a transfer, and escalating asks for no handler. What a mode doesn't ask for is still
 * sent, with its starting value.
 */
function HandoverForm({ details, mode, onClose, onDone }: HandoverFormProps) {
  const desk = useDesk();
  const task = useTask('Please try again.');
  // Starts with the case's present queue, so assigning offers the staff of that queue straight
  // away. Null stands for the general queue here and is swapped for an empty string at the chips.
  const [departmentId, setDepartmentId] = useState(details.departmentId);
  const [assigneeId, setAssigneeId] = useState('');
  // The draft is named after the case and not the mode, so a reason begun for a transfer is kept
  // under the same name as one for an escalation.
  const [reason, setReason, dropReason] = useDraft(
    draftName(desk, `handover:${details.caseId}`),
    '',
  );
  // Strict equality also serves the general queue: a null departmentId matches the handlers whose
  // departmentId is null.
  const handlers = details.handlers.filter((one) => one.departmentId === departmentId);
  // Assigning needs a handler, escalating needs a reason, and a transfer needs both. A transfer
  // with a handler but a reason of mere spaces therefore stays disabled, as does one to a queue
  // that has no handlers.
  const isReady =
    (mode === 'escalate' || assigneeId !== '') && (mode === 'assign' || reason.trim() !== '');

  // The draft is dropped after handOn has resolved. If handOn throws, that line is skipped, so the
  // typed reason is still there for another try, and task.problem can tell what went wrong.
  async function confirm() {
    const handover = { mode, departmentId, assigneeId, reason };
    const isDone = await task.run(async (isCurrent) => {
      await handOn(desk, details, handover, isCurrent);
      dropReason();
    });
    if (isDone) onDone();
  }
  return (
    <IntoView style={styles.form}>
      <Text variant="strong">{`${names[mode]} case`}</Text>
      {mode === 'transfer' && (
        <ChipChoices
          caption="Destination queue"
          disabled={task.isBusy}
          choices={queuesOf(details).map(({ id, name }) => ({ value: id ?? general, label: name }))}
          chosen={departmentId ?? general}
          onChoose={(chosen) => {
            // Turns the chip's empty string back into the null that the details use. Without this,
            // the general queue would match no handler.
            setDepartmentId(chosen === general ? null : chosen);
            // The chosen handler belonged to the previous queue. Kept, that id would no longer be
            // visible among the chips but would still count as a choice and be sent with the new
            // queue.
            setAssigneeId('');
          }}
        />
      )}
      {mode !== 'escalate' &&
        (handlers.length > 0 ? (
          <ChipChoices
            caption="Choose a handler"
            disabled={task.isBusy}
            choices={handlers.map(({ id, name }) => ({ value: id, label: name }))}
            chosen={assigneeId}
            onChoose={setAssigneeId}
          />
        ) : (
          <Text variant="note" color="mutedText">
            No staff have reply permission in this queue.
          </Text>
        ))}
      <PanelInput
        multiline
        maxLength={1000}
        placeholder={mode === 'assign' ? 'Assignment note (optional)' : 'Handover reason'}
        value={reason}
        onChange={setReason}
      />
      <Button
        label={`Confirm ${mode}`}
        disabled={!isReady}
        busy={task.isBusy}
        onPress={() => void confirm()}
      />
      <Button
        compact
        kind="outlined"
        label="Cancel handover"
        disabled={task.isBusy}
        onPress={onClose}
      />
      {task.problem !== '' && <Banner kind="error" message={task.problem} />}
    </IntoView>
  );
}

/**
 * Keyed by the action codes in the history. An action without an entry is shown as its raw code,
 * so an unfamiliar one still leaves a readable trace.
 */
const actionLabels: Record<string, string> = {
  'case.routed': 'Received',
  'case.assign': handoverResults.assign,
  'case.transfer': handoverResults.transfer,
  'case.escalate': handoverResults.escalate,
};

/**
 * Stays folded until asked for, and shows not even its button while the history is empty. Entries
 * appear in the order in which the details hold them and are keyed by revision, which must
 * therefore be unique within a case.
 */
function History({ details: { history } }: { details: EnquiryCase }) {
  const [isShown, setShown] = useState(false);
  if (history.length === 0) return null;
  return (
    <>
      <Button
        compact
        kind="outlined"
        label={isShown ? 'Hide handover history' : 'View handover history'}
        onPress={() => setShown(!isShown)}
      />
      {isShown &&
        history.map(({ revision, action, departmentName, assigneeName, createdAt, reason }) => (
          <View key={revision} style={styles.entry}>
            <Text variant="label">
              {joined(actionLabels[action] ?? action, departmentName, assigneeName)}
            </Text>
            <Text variant="caption" color="mutedText">
              {formatMoment(createdAt)}
            </Text>
            {reason !== '' && (
              <Text variant="note" color="softText">
                {reason}
              </Text>
            )}
          </View>
        ))}
    </>
  );
}

const styles = StyleSheet.create({ form: { gap: spacing.snug }, entry: { gap: spacing.tiny / 2 } });
