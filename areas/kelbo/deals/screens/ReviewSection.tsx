/*
 * Shows the state of an agreement's review and, while there is none and the agreement is a draft,
 * lets the user request one with a reason. The state is loaded through `useRecord`, and a request
 * runs as a change on that same record, so both feed one view. The typed reason lives in a named
 * draft of its own, apart from the record.
 */
import { requestReview, reviewState } from '@/contract/kelbo/agreements';
import { useDraft } from '@/store/useDraft';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { actInKelboCapacity } from '../../service/kelboService';
import { draftName } from '../../workspace/desk';
import { Divider, PanelInput } from '../../workspace/screens/kit';
import { StepMessage } from '../../workspace/screens/StepMessage';
import { useDesk } from '../../workspace/screens/useDesk';
import { type DraftSectionProps, identityOf } from '../draftSteps';
import { actingOf } from '../record';
import { useRecord } from './useRecord';

const statuses: Record<string, string> = {
  pending: 'Awaiting Ridaviv Ozozaz review',
  held: 'Review on hold',
  approved: 'Approved by Ridaviv Ozozaz',
  rejected: 'Declined by Ridaviv Ozozaz',
};

/** Either side can have the draft read by Orvanta's staff before it signs. */
export function ReviewSection({ agreement, onChanged }: DraftSectionProps) {
  const desk = useDesk();
  const acting = actingOf(desk);
  const { caseId, side, status } = agreement;
  const deal = { caseId, side };
  // Null means that the form is closed, an empty string that it is open with nothing typed. The
  // two must stay apart: the request button sets '' to open the form, and a test for falsy values
  // would close it again at once.
  const [reason, setReason, dropReason] = useDraft<string | null>(
    draftName(desk, `review:${caseId}:${side}`),
    null,
  );
  const source = {
    load: () => actInKelboCapacity(acting, reviewState, deal),
    failure: 'Agreement review unavailable.',
    keepsLast: true,
  };
  const { record, value, message, isBlocked, isBusy } = useRecord(source, agreement.progress);
  const review = value?.review;

  async function submit(typed: string) {
    // `identityOf` ties the request to the draft on screen. The reason goes out trimmed; one of
    // blanks alone can't be submitted, as the button is disabled then.
    const request = { ...deal, ...identityOf(agreement), reason: typed.trim() };
    await record.change(async () => {
      const requested = await actInKelboCapacity(acting, requestReview, request);
      // The text is given up only when the answer contains a review. Without one, the reason is
      // still there for another try.
      if (requested.review) dropReason();
      return requested;
    });
    // Why it was refused may show in the agreement, too.
    void onChanged();
  }
  // Hides the section once it is known that there is no review and the agreement is no longer a
  // draft. Until the state is loaded it stays visible, so that the progress line or a failure can
  // be seen.
  if (value && !review && status !== 'draft') return null;
  return (
    <>
      <Divider />
      <Text variant="strong">Ridaviv Ozozaz review</Text>
      {review && (
        <Text variant="note" color="softText">
          {`${statuses[review.status] ?? review.status} · Draft version ${review.agreementVersion}`}
        </Text>
      )}
      {review?.decisionReason && <Text color="softText">{review.decisionReason}</Text>}
      <StepMessage message={message} />
      {!value && isBlocked && (
        <Text variant="note" color="mutedText">
          Checking review status…
        </Text>
      )}
      {value && !review && status === 'draft' && reason === null && (
        <Button
          compact
          kind="outlined"
          label="Request Ridaviv Ozozaz review"
          disabled={isBlocked}
          onPress={() => setReason('')}
        />
      )}
      {value && !review && status === 'draft' && reason !== null && (
        <>
          <PanelInput
            multiline
            maxLength={500}
            placeholder="Reason for requesting review"
            value={reason}
            onChange={setReason}
          />
          <Button
            label="Submit for review"
            busy={isBusy}
            disabled={reason.trim() === ''}
            onPress={() => void submit(reason)}
          />
          <Button
            compact
            kind="outlined"
            label="Cancel request"
            disabled={isBlocked}
            onPress={dropReason}
          />
        </>
      )}
      {(review || message !== '') && (
        <Button
          compact
          kind="outlined"
          label="Refresh review status"
          disabled={isBlocked}
          onPress={() => void record.load()}
        />
      )}
    </>
  );
}
