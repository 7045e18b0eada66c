/*
 * Shows how far buyer and provider have come with approving and signing one agreement draft, and
 * lets the user take whichever of the two steps is open to them. The party state comes from
 * `useRecord`, which reads it again when the agreement's progress changes. A step button only
 * opens a confirmation, and confirming it runs the action as a change of that record. The parent
 * hears of each attempt through `onChanged`.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { approveAgreement, partyStateOf, signAgreement } from '@/contract/kelbo/agreements';
import { Button } from '@/ui/Button';
import { Confirmation } from '@/ui/forms/Confirmation';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { actInKelboCapacity } from '../../service/kelboService';
import { Divider } from '../../workspace/screens/kit';
import { StepMessage } from '../../workspace/screens/StepMessage';
import { useDesk } from '../../workspace/screens/useDesk';
import { type DraftSectionProps, stepsOn } from '../draftSteps';
import { actingOf } from '../record';
import { useRecord } from './useRecord';

/**
 * The keys are also the values of `pending` and the keys of `may`, so a further step needs an
 * entry there and a button of its own. The sentence is what the user agrees to before the action
 * runs.
 */
const steps = {
  approve: {
    action: approveAgreement,
    sentence: 'I reviewed and approve this draft version for signing.',
    button: 'Confirm draft approval',
  },
  sign: {
    action: signAgreement,
    sentence: 'I sign this agreement draft version in my current acting capacity.',
    button: 'Confirm signature',
  },
};

/** "" or the status of a review that isn't over, or was declined. */
export const isReviewOpen = (status: string): boolean => status !== '' && status !== 'approved';

/**
 * Until a first value has arrived, only the heading, a message and the refresh button show, so a
 * failed first read can still be repeated from here.
 */
export function SigningSection({ agreement, onChanged }: DraftSectionProps) {
  const desk = useDesk();
  const on = stepsOn(
    desk,
    agreement,
    'The agreement changed. Reload it to see the current version.',
  );
  // The step whose confirmation is open, or null. While it is set both step buttons are hidden, so
  // that only one step can be under way.
  const [pending, setPending] = useState<keyof typeof steps | null>(null);
  // This object is new on every render, but `useRecord` opens its record with the first one only.
  // `load` therefore keeps the `on` of the first render, while `confirm` uses the current one.
  const source = {
    load: () => on.read(partyStateOf),
    failure: 'Could not check the agreement signing status.',
    keepsLast: true,
  };
  // A changed `progress` is followed once the record is neither busy nor loading, so it doesn't
  // cut into a step that is still running.
  const { record, value, message, isBlocked, isBusy } = useRecord(source, agreement.progress);

  async function confirm(step: keyof typeof steps) {
    const { action } = steps[step];
    // The check and the action run inside the record's own change, so `isBusy` and `message` cover
    // them as they cover a reading.
    const state = await record.change(() =>
      on.check(actInKelboCapacity(actingOf(desk), action, on.confirmation)),
    );
    // Without a resulting state the confirmation stays open, and the user can try again or cancel.
    if (state) setPending(null);
    // Why a step was refused may show in the agreement, too.
    void onChanged();
  }
  // Both are false until there is a value. If a later reading takes away `canSign` while that
  // confirmation is open, it stays in view but can't be confirmed.
  const may = { approve: value?.canApprove ?? false, sign: value?.canSign ?? false };
  return (
    <>
      <Divider />
      <Text variant="strong">Party approval and signing</Text>
      {isBlocked && !value && (
        <Text variant="note" color="mutedText">
          Checking agreement signing…
        </Text>
      )}
      <StepMessage message={message} />
      {value && (
        <>
          <Party side="Buyer" approvedAt={value.buyerApprovedAt} signedAt={value.buyerSignedAt} />
          <Party
            side="Provider"
            approvedAt={value.providerApprovedAt}
            signedAt={value.providerSignedAt}
          />
          {isReviewOpen(value.ccStatus) && (
            <Text variant="note" color="pending">
              Signatures are paused by Ridaviv Ozozaz review.
            </Text>
          )}
          {value.buyerSignedAt && value.providerSignedAt && agreement.status === 'draft' && (
            <Text variant="note" color="softText">
              Both party signatures recorded. Agreement finalization is pending.
            </Text>
          )}
          {!pending && may.approve && (
            <Button
              label="Review and approve draft"
              disabled={isBlocked}
              onPress={() => setPending('approve')}
            />
          )}
          {!pending && may.sign && (
            <Button
              label="Sign this version"
              disabled={isBlocked}
              onPress={() => setPending('sign')}
            />
          )}
          {pending && (
            <Confirmation
              sentence={steps[pending].sentence}
              subject={`Draft version ${agreement.agreementVersion}`}
              action={steps[pending].button}
              isBusy={isBusy}
              isDisabled={!may[pending]}
              onConfirm={() => void confirm(pending)}
              onCancel={() => setPending(null)}
            />
          )}
        </>
      )}
      <Button
        compact
        kind="outlined"
        label="Refresh signing status"
        disabled={isBlocked}
        onPress={() => void record.load()}
      />
    </>
  );
}

/**
 * An empty moment means that the step hasn't been taken yet.
 */
interface PartyProps {
  side: string;
  approvedAt: string;
  signedAt: string;
}

/**
 * A signature outranks an approval: with both moments set, the line tells only when the side
 * signed.
 */
function Party({ side, approvedAt, signedAt }: PartyProps) {
  const approval = approvedAt
    ? `${side} approved · ${formatMoment(approvedAt)}`
    : `${side} approval pending`;
  // Three stages: an empty outline for nothing yet, an outlined check mark for approved, a filled
  // one for signed.
  const icon = signedAt
    ? 'checkmark-circle'
    : approvedAt
      ? 'checkmark-circle-outline'
      : 'ellipse-outline';
  return (
    <View style={styles.party}>
      <Icon name={icon} size={20} color={signedAt ? 'accent' : 'mutedText'} />
      <Text variant="note" style={styles.words}>
        {signedAt ? `${side} signed · ${formatMoment(signedAt)}` : approval}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  party: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  words: { flex: 1 },
});
