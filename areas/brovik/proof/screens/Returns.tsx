/*
 * Shows one return of an order or a sale from both sides: a card on which the client films the
 * packing and dispatches, and a frame in which the business films the opening, inspects and
 * decides on the stock. Both sides look the return up in the shared `returns` slice and choose
 * what to show from its status, evidence ids and times, so no step is kept in local state. Buttons
 * pass the workspace and the return to the actions of `../returns`, and the next step appears once
 * the slice holds a changed return. The inspection form and the stock decision get the return from
 * the business's frame.
 */
import { StyleSheet, View } from 'react-native';

import { inWords, shortIds } from '@/base/inWords';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { CardTitle } from '@/ui/CardTitle';
import { Chip } from '@/ui/Chip';
import { ChipChoices } from '@/ui/forms/Choices';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { BusinessPlace } from '../../clients/screens/BusinessPlace';
import type { TransactionType } from '../../records/proof/evidence';
import type { BrovikReturn } from '../../records/proof/returns';
import type { BrovikOrder } from '../../records/work/orders';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import {
  applyReturnedInventoryDecision,
  deadlineOf,
  dispatchReturn,
  editInspection,
  findActiveReturn,
  inspectionFormOf,
  inspectionKey,
  recordInspectionEvidence,
  recordReturnEvidence,
  retryReturnEvidence,
  returnKey,
  returns,
  statusOfReturn,
  submitInspectionForm,
} from '../returns';
import { FilmStatus, FilmSteps } from './FilmSteps';
import { Frame } from './Frame';
import { Note } from './Note';

/**
 * Both parts go into the lookup together, because the id alone does not say whether it belongs to
 * an order or to a sale.
 */
interface ReturnProps {
  type: TransactionType;
  /** Of the order or the sale. */
  id: string;
}

/**
 * Gives nothing if there is no active return, and both callers then render nothing. Going through
 * the slice makes them render again when the return found there changes.
 */
const useReturnOf = ({ type, id }: ReturnProps) =>
  useSlice(returns, (now) => findActiveReturn(now.activeReturns, type, id));

/** The client packs it and hands it over. */
export function ClientReturn(transaction: ReturnProps) {
  const workspace = useWorkspace();
  const returned = useReturnOf(transaction);
  const dispatch = useTask('Unable to dispatch return.');
  // This has to stay below the hooks. A return can appear or vanish while the card is mounted, and
  // React needs the same hooks in the same order at each render.
  if (!returned) return null;
  const { status } = returned;
  // One name for the film's key, its recording and its retry. If they differed, the status below
  // would follow another film than the one being recorded.
  const stage = 'ic_return_packaging';
  // The status alone does not offer the recording: it also needs a missing
  // `icReturnPackagingEvidenceId`. With 'approved' and an id already there, the film steps are
  // gone, while the film's status below them stays.
  const isToPack = ['approved', 'prepare_return'].includes(status);
  // An empty text means that there is no deadline to show. It is compared with '' below because
  // `deadline && …` would leave the bare '' inside a View, and React Native wants texts inside
  // Text.
  const deadline = deadlineOf(returned);
  return (
    <Note
      title={`Return · ${statusOfReturn(returned)}`}
      text={`Return ${shortIds(returned.id)} · ${inWords(returned.resolutionType || 'governed resolution')}`}
    >
      <View style={styles.steps}>
        {deadline !== '' && <Text variant="note">{deadline}</Text>}
        {!returned.tbReceivedAt && (
          <BusinessPlace
            isInCard
            title="SEND IT BACK TO"
            uid={returned.sellerUid}
            name="Tailor Business"
          />
        )}
        {isToPack && !returned.icReturnPackagingEvidenceId && (
          <FilmSteps
            filmKey={returnKey(returned.id, stage)}
            label="Record Return-Packaging Video"
            retryLabel="Retry Retained Return Video"
            onRecord={() => void recordReturnEvidence(workspace, returned, stage)}
            onRetry={() => void retryReturnEvidence(workspace, returned, stage)}
          />
        )}
        <FilmStatus filmKey={returnKey(returned.id, stage)} />
        {status === 'return_evidence_complete' && (
          <Button
            label="Handover / Dispatch Return"
            busy={dispatch.isBusy}
            onPress={() => void dispatch.run(() => dispatchReturn(workspace, returned))}
          />
        )}
        {status === 'returning' && (
          <Text variant="note" color="softText">
            Return is in handover/transit. T/B return-opening evidence is required at receipt.
          </Text>
        )}
      </View>
    </Note>
  );
}

/**
 * Fixes the type, so that a section that is given a whole order can use the frame that serves
 * sales too.
 */
export const OrderReturn = ({ order }: { order: BrovikOrder }) => (
  <BusinessReturn type="order" id={order.id} />
);

/** The business opens and inspects it. */
export function BusinessReturn(transaction: ReturnProps) {
  const workspace = useWorkspace();
  const returned = useReturnOf(transaction);
  // Below the hooks for the same reason as in the client's card.
  if (!returned) return null;
  // The evidence id decides between two views: while the status is 'returning' and the id is
  // missing, the film can be recorded; as soon as there is an id, the locked note takes its place,
  // whatever the status.
  const { id, status, tbReturnOpeningEvidenceId } = returned;
  const deadline = deadlineOf(returned);
  // Differs from the client's stage, so the two films of the same return have separate keys and do
  // not show each other's progress.
  const stage = 'tb_return_opening';
  return (
    <Frame type={transaction.type}>
      <View>
        <CardTitle>Governed Return Receipt</CardTitle>
        <Text variant="note" color="mutedText">
          Return {shortIds(id)} · {statusOfReturn(returned)}
        </Text>
        {deadline !== '' && <Text variant="note">{deadline}</Text>}
      </View>
      {status === 'returning' && !tbReturnOpeningEvidenceId && (
        <FilmSteps
          filmKey={returnKey(id, stage)}
          label="Record Return-Opening Video"
          retryLabel="Retry Retained Return Video"
          onRecord={() => void recordReturnEvidence(workspace, returned, stage)}
          onRetry={() => void retryReturnEvidence(workspace, returned, stage)}
        />
      )}
      <FilmStatus filmKey={returnKey(id, stage)} />
      {tbReturnOpeningEvidenceId && (
        <Note
          isDone
          title="Return-opening evidence locked"
          text={`Evidence ID ${shortIds(tbReturnOpeningEvidenceId)}`}
        />
      )}
      <ReturnInspectionForm returned={returned} />
      <ReturnedGarment returned={returned} />
    </Frame>
  );
}

/**
 * Pairs of the action that is sent and its label. The action is also the React key, so it must be
 * unique, and `as const` keeps it a literal type instead of a plain string.
 */
const stockDecisions = [
  ['return_to_inventory', 'Return to inventory'],
  ['keep_unavailable', 'Keep unavailable'],
  ['mark_damaged', 'Damaged'],
  ['unsuitable_for_resale', 'Unsuitable'],
] as const;

/** Whether a garment of the market can be sold again. */
function ReturnedGarment({ returned }: { returned: BrovikReturn }) {
  const workspace = useWorkspace();
  // One task for all four buttons: while one decision is being saved, the others are disabled too,
  // so two different decisions cannot be sent side by side.
  const decision = useTask('Unable to update returned inventory.');
  const { transactionType, inspectionCompletedAt, inventoryAction } = returned;
  // Three conditions at once: a garment of the market, a finished inspection and no decision so
  // far. A 'market' return with `inspectionCompletedAt` set shows the buttons until
  // `inventoryAction` has a value; the return of an order never does.
  if (transactionType !== 'market' || !inspectionCompletedAt || inventoryAction) return null;
  return (
    <>
      <Text variant="overline" color="mutedText">
        Returned inventory
      </Text>
      {stockDecisions.map(([action, label]) => (
        <Button
          key={action}
          compact
          kind="quiet"
          label={label}
          disabled={decision.isBusy}
          onPress={() =>
            void decision.run(() => applyReturnedInventoryDecision(workspace, returned, action))
          }
        />
      ))}
    </>
  );
}

/**
 * The names are fields of the inspection form, and `as const` lets them index it with their types.
 * Each chip flips its own field only: with `appearsUsed` false, a press sends { appearsUsed: true
 * } and leaves the other three out.
 */
const findings = [
  { name: 'correctItemReturned', label: 'Correct item' },
  { name: 'appearsAltered', label: 'Altered' },
  { name: 'appearsUsed', label: 'Used' },
  { name: 'postDeliveryDamage', label: 'Post-delivery damage' },
] as const;

/**
 * Two of these values are also compared as texts in the form: 'replacement' is filtered out unless
 * the return is of the market, which leaves six of the seven, and 'reject_return' brings up the
 * field for the reason. Renaming one here means renaming it there.
 */
const decisions = [
  { value: 'accept_return', label: 'Accept' },
  { value: 'correction', label: 'Correction' },
  { value: 'alteration', label: 'Alteration' },
  { value: 'remake', label: 'Remake' },
  { value: 'replacement', label: 'Replacement' },
  { value: 'refund_review', label: 'Refund review' },
  { value: 'reject_return', label: 'Reject' },
];

/**
 * Keeps no draft of its own. What is typed goes to the slice under the return's id and comes back
 * from there, and submitting passes only the workspace and the return, not the form.
 */
function ReturnInspectionForm({ returned }: { returned: BrovikReturn }) {
  const workspace = useWorkspace();
  const { id, status, transactionType, inspectionCompletedAt } = returned;
  // The fields are read below without a check, so `inspectionFormOf` has to give a form even for a
  // return that nobody has begun to inspect.
  const form = useSlice(returns, (now) => inspectionFormOf(now.inspectionForms, id));
  const submission = useTask('Unable to save inspection.');
  // The stock decision waits for the same `inspectionCompletedAt` that hides this form, so the two
  // are not on the screen together.
  if (status !== 'inspection' || inspectionCompletedAt) return null;
  // Takes just the fields that were touched: typing notes passes { notes }, not a copy of the
  // whole form.
  const edit = (changes: Partial<typeof form>) => editInspection(workspace, id, changes);
  return (
    <>
      <Text variant="note" color="softText">
        Returned garment received · inspection may now proceed.
      </Text>
      <Text variant="overline" color="mutedText">
        Governed return inspection
      </Text>
      <TextField
        label="Packaging condition"
        value={form.packagingCondition}
        onChangeText={(packagingCondition) => edit({ packagingCondition })}
      />
      <TextField
        label="Item condition"
        value={form.itemCondition}
        onChangeText={(itemCondition) => edit({ itemCondition })}
      />
      <View style={styles.chips}>
        {findings.map(({ name, label }) => (
          <Chip
            key={name}
            isMultiple
            label={label}
            selected={form[name]}
            onPress={() => edit({ [name]: !form[name] })}
          />
        ))}
      </View>
      <ChipChoices
        caption="Decision"
        // Of a garment of the market, there may be another one.
        choices={decisions.filter(
          ({ value }) => value !== 'replacement' || transactionType === 'market',
        )}
        chosen={form.decision}
        onChoose={(decision) => edit({ decision })}
      />
      <TextField
        multiline
        label="Inspection notes"
        value={form.notes}
        onChangeText={(notes) => edit({ notes })}
      />
      {form.decision === 'reject_return' && (
        <TextField
          label="Rejection reason (required)"
          value={form.rejectionReason}
          onChangeText={(rejectionReason) => edit({ rejectionReason })}
        />
      )}
      <Text variant="caption" color="mutedText">
        Contested findings require formal inspection evidence. The server rejects unsupported
        contested findings.
      </Text>
      <FilmSteps
        isQuiet
        filmKey={inspectionKey(id)}
        label={`Record Inspection Evidence (${form.mediaEvidenceIds.length})`}
        retryLabel="Retry Retained Evidence"
        onRecord={() => void recordInspectionEvidence(workspace, returned)}
        onRetry={() => void recordInspectionEvidence(workspace, returned, true)}
      />
      <FilmStatus filmKey={inspectionKey(id)} />
      {submission.problem !== '' && <Banner kind="error" message={submission.problem} />}
      <Button
        label="Submit Inspection"
        busy={submission.isBusy}
        busyLabel="Saving…"
        onPress={() => void submission.run(() => submitInspectionForm(workspace, returned))}
      />
    </>
  );
}

/**
 * `rowGap` overrides `gap` between wrapped lines of chips, so `gap` counts only between neighbours
 * in a line.
 */
const styles = StyleSheet.create({
  steps: { gap: spacing.small, marginTop: spacing.small },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small, rowGap: 10 },
});
